/*
 * Checks on a built canvas that a ChildSizeFitter grows without shrinking again and that an
 * ElementSizeSyncer gives its elements one width.
 */
#include "ui/UiWidgetsTest.h"
#include "ui/spare/ChildSizeFitter.h"
#include "ui/spare/SmallWidgets.h"

namespace vorlan {
namespace {

TEST_F(UiWidgetsTest, SizesFollowTheirContent) {
    SceneObject& canvas =
        Show(R"({"name": "Box", "components": [{"type": "Rectangle"}, {"type": "ChildSizeFitter"}], "children": [
            {"name": "In", "components": [{"type": "Rectangle", "anchoredPosition": [50, 0, 0], "sizeDelta": [200, 80]}]}]},
        {"name": "A", "components": [{"type": "Rectangle", "sizeDelta": [80, 1]}, {"type": "LayoutElement"}]},
        {"name": "B", "scale": [2, 1, 1], "components": [{"type": "Rectangle", "sizeDelta": [100, 1]}, {"type": "LayoutElement"}]},
        {"name": "Same", "components": [{"type": "ElementSizeSyncer", "syncWidth": true, "elements": ["A", "B"]}]})");
    // The first fit comes from OnStart and the widths from OnFrame, so both must have run before
    // anything is read.
    Wait(1);
    const Rectangle& box = *canvas.Find("Box")->GetRectangle();
    EXPECT_EQ(box.sizeDelta, glm::vec2(200, 80));
    canvas.Find("Box/In")->GetRectangle()->sizeDelta = {10, 100};
    canvas.Find("Box")->GetComponent<ChildSizeFitter>()->CheckForChanges();
    // Across, 45 to 55 lies within the kept -50 to 150, so 200 stays; in height, 100 exceeds the
    // former 80.
    EXPECT_EQ(box.sizeDelta, glm::vec2(200, 100)) << "it never shrinks";
    // A sets 80, then B's 100 exceeds it and counts as 100 / 2 = 50 for both.
    for (const char* name : {"A", "B"}) EXPECT_EQ(canvas.Find(name)->GetComponent<LayoutElement>()->minWidth, 50);
}

}  // namespace
}  // namespace vorlan
