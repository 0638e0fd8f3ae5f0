#pragma once

#include "engine/controls/Selectable.h"
#include "ui/MenuScreen.h"

#include <vector>

namespace vorlan {

// Something that opens by itself when its time has come: on Home, or where the player has just earned it.
class HomePopup {
public:
    virtual ~HomePopup() = default;
    virtual bool IsDue() const = 0;  // what stands behind it waits, also as long as there is nothing to open yet
    virtual void OpenOnHome() = 0;
    virtual bool ComesUnasked() const { return false; }  // so it waits for a quiet moment

    Ref<MenuScreen> earnedOn;  // it may come there too, even in the middle of the lessons
};

// The line in which all of that stands: celebrations, news, offers. One comes at a time, never over anything else.
class HomePopups : public Component {
public:
    Ref<Selectable> homeControl;           // as long as players can't press it, something lies over Home
    std::vector<Ref<SceneObject>> popups;  // objects with a HomePopup, the most pressing first

private:
    void OnStart() override { StartRoutine(CROpenOneByOne()); }
    Routine CROpenOneByOne();
    HomePopup* FindNext() const;
    bool IsHomeFree() const;
    bool IsQuiet() const;
    void OnFrame() override;

    bool isHomeFree = false;
    double freeSince = 0;  // in seconds, as players can use Home
};

}  // namespace vorlan
