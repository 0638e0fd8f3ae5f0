#pragma once

#include "engine/canvas/Label.h"
#include "engine/controls/Selectable.h"
#include "engine/objects/SceneEvent.h"
#include "engine/pictures/Sprite.h"

#include <string>
#include <vector>

namespace vorlan {

struct DropdownOption {
    std::string text;
    Ref<Sprite> image;
};
VORLAN_DESCRIBE(DropdownOption, (), (text, image))

// A button that opens a list to choose from.
class Dropdown : public Selectable {
public:
    std::vector<DropdownOption> options;
    int value = 0;  // the chosen one; SetValue changes it
    Ref<Label> caption;
    // Made anew whenever it opens. Its first control is the line that is copied for each option, with a label "Text" and
    // an image "Icon" if it has them, and an object "Chosen" shown in the line of the current one.
    Ref<SceneObject> list;
    SceneEvent<int> onValueChanged;

    void SetOptions(std::vector<DropdownOption> newOptions);  // keeps the value where that is possible
    void SetValue(int newValue, bool notifies = true);
    void Open();
    void Close();
    bool IsOpen() const { return bool(opened); }

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnClick() override { Open(); }

private:
    void ShowCaption();
    void AddLine(const SceneObject& line, int index);
    void KeepOnScreen(SceneObject& shown) const;

    Ref<SceneObject> opened;
    std::vector<Subscription> listening;  // to its lines
};

}  // namespace vorlan
