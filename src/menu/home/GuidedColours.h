#pragma once

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"

#include <optional>
#include <vector>

namespace vorlan {

// A picture or a text of a guided control, with the colour that it has when nobody guides.
template <class Element>
struct TutorialSelectableItem {
    Ref<Element> item;
    glm::vec4 enabledColor;
    glm::vec4 shownColor;  // as it was left: whoever has changed it since means its own colour
};

// Dims what is on a control, or colours it anew, and gives everything its own colours back.
class GuidedColours {
public:
    struct Look {
        std::optional<float> imageAlpha, textAlpha;
        std::optional<glm::vec4> imageColour;  // of all pictures, in place of their own

        bool IsUsual() const { return !imageAlpha && !textAlpha && !imageColour; }
    };

    void Show(const SceneObject& base, const Look& look);  // in each frame
    void GiveBack();

private:
    std::vector<TutorialSelectableItem<Image>> childImages;
    std::vector<TutorialSelectableItem<Label>> childTexts;
};

}  // namespace vorlan
