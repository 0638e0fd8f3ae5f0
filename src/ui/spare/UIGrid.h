#pragma once

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/controls/Slider.h"

#include <string>
#include <vector>

namespace vorlan {

// A row of a UIGrid. Everything but the name is optional.
class UIGridRecord : public Component {
public:
    Ref<Label> name;
    Ref<Label> value;
    Ref<Image> icon;
    Ref<Image> background;
    Ref<Slider> slider;  // shows values that are whole numbers

    void Initialise(const std::string& newName, const std::string& newValue, Sprite* image, glm::vec4 colour);
};

// Lists names with their values, in rows of two colours in turn.
class UIGrid : public Component {
public:
    Ref<SceneObject> wrapper;  // of the rows, and of nothing else
    glm::vec4 unEvenBackgroundColor{1};
    glm::vec4 evenBackgroundColor{1};
    Ref<UIGridRecord> record;  // copied for each row

    void Clear();
    void CreateRecord(const std::string& key, const std::string& value, Sprite* image);
    const std::vector<Ref<UIGridRecord>>& Records() const { return records; }

private:
    std::vector<Ref<UIGridRecord>> records;
};

}  // namespace vorlan
