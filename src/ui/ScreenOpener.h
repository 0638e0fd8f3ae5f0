#pragma once

#include "engine/objects/SceneObject.h"

#include <string>

namespace vorlan {

// Leads from one screen of the menu to another by its name. Each screen is a template of its own and can't point at others.
// Over a match, where there is no menu, popups are made when they are first asked for, and close with what has opened them.
class ScreenOpener : public Component {
public:
    void Open(std::string name);  // a screen slides in, a popup lies over this one

private:
    void OnDisable() override;
    SceneObject* FindPopupOverMatch(const std::string& name);

    Ref<SceneObject> overMatch;
};

}  // namespace vorlan
