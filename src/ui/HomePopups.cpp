#include "ui/HomePopups.h"

#include "app/TutorialProgress.h"
#include "engine/controls/EventSystem.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/SceneObject.h"

namespace vorlan {

VORLAN_COMPONENT(HomePopups, Component, (homeControl, popups), ())

HomePopup* HomePopups::FindDue() const {
    for (const Ref<SceneObject>& object : popups) {
        HomePopup* popup = object->GetComponent<HomePopup>();
        if (popup->IsDue()) return popup;
    }
    return nullptr;
}

Routine HomePopups::CROpenOneByOne() {
    constexpr float Breath = 0.3f;  // in seconds, until the last one has gone and the next may come
    while (true) {
        co_await Until(
            [this] { return !TutorialProgress::TutorialActive && FindDue() && EventSystem::CanReach(*homeControl); });
        co_await RealSeconds(Breath);
        HomePopup* due = EventSystem::CanReach(*homeControl) ? FindDue() : nullptr;
        if (due) due->OpenOnHome();
    }
}

}  // namespace vorlan
