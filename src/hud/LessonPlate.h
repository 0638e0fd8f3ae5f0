#pragma once

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"

#include <map>
#include <string>

namespace vorlan {

// One line that says what to do: words around the sign of an action and the key that does it. It may do without any part.
class LessonPlate : public Component {
public:
    Ref<Label> before, after;
    Ref<Image> icon;
    std::map<std::string, Ref<Sprite>> icons;  // by action; without one there is no sign
    std::map<std::string, glm::vec4> colours;  // of the signs: those of the buttons on phones
    bool hasSignAndKey = false;                // for lines that don't name the action
    Ref<SceneObject> keyCap;                   // phones have none: there the button itself lights up
    Ref<Label> key;
    Ref<Label> progress;
    Ref<SceneObject> tick;

    // "{0}" in the text is the place of the action.
    void Show(
        const std::string& text, const std::string& action, const std::string& count = "", bool isUpwards = false);
    void TickOff();  // what it has asked for is done
    void Urge();     // the sign and the key jump at whoever presses something else

private:
    void OnFrame() override;
    void NameKey();

    std::string action;  // the one that it names
    std::string way;     // to which the stick is held for it
    float urging = 0;    // for so many seconds more
};

}  // namespace vorlan
