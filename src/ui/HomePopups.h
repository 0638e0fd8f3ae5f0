#pragma once

#include "engine/controls/Selectable.h"

#include <vector>

namespace vorlan {

// Something that opens by itself on Home when its time has come.
class HomePopup {
public:
    virtual ~HomePopup() = default;
    virtual bool IsDue() const = 0;
    virtual void OpenOnHome() = 0;
};

// Lets what opens by itself come one at a time, and never over anything else.
class HomePopups : public Component {
public:
    Ref<Selectable> homeControl;           // as long as players can't press it, something lies over Home
    std::vector<Ref<SceneObject>> popups;  // objects with a HomePopup, the most pressing first

private:
    void OnStart() override { StartRoutine(CROpenOneByOne()); }
    Routine CROpenOneByOne();
    HomePopup* FindDue() const;
};

}  // namespace vorlan
