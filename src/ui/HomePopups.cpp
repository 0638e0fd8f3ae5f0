#include "ui/HomePopups.h"

#include "app/TutorialProgress.h"
#include "engine/controls/EventSystem.h"
#include "engine/devices/Devices.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/Engine.h"
#include "ui/TrailTweenToTarget.h"

#include <algorithm>
#include <utility>

namespace vorlan {

VORLAN_COMPONENT(HomePopups, Component, (homeControl, popups), ())

bool HomePopups::IsHomeFree() const { return !TutorialProgress::TutorialActive && EventSystem::CanReach(*homeControl); }

// Popups take a screen's controls away, and other covers lie over its middle.
static bool IsUncovered(const MenuScreen& screen) {
    const Ref<CanvasGroup>& page = screen.screenConfig.canvasGroup;
    const Screen& window = Engine::Current().screen;
    const SceneObject* middle = EventSystem::ObjectAt(glm::vec2(window.width, window.height) / 2.0f);
    return page && page->interactable && (!middle || middle->IsInside(page->Object()));
}

void HomePopups::OnFrame() {
    if (!std::exchange(isHomeFree, IsHomeFree())) freeSince = Time().unscaledElapsed;
}

// Whoever has pressed something since he saw Home is busy there, until he comes back.
bool HomePopups::IsQuiet() const { return Devices::Current().LastPress() <= freeSince; }

HomePopup* HomePopups::FindNext() const {
    const MenuScreen* screen = MenuScreen::Current();
    for (const Ref<SceneObject>& object : popups) {
        HomePopup* popup = object->GetComponent<HomePopup>();
        if (!popup->IsDue()) continue;
        if (IsHomeFree()) return popup->ComesUnasked() && !IsQuiet() ? nullptr : popup;
        if (screen && popup->earnedOn == screen) return IsUncovered(*screen) ? popup : nullptr;
    }
    return nullptr;
}

// Coins fly to their balance, which isn't to be seen any more behind a popup.
static bool IsCounting() {
    return std::ranges::any_of(
        Engine::Current().Running<TrailTweenToTarget>(), [](const auto* trail) { return trail->IsFlying(); });
}

Routine HomePopups::CROpenOneByOne() {
    constexpr float Breath = 0.3f;  // in seconds, until the last one has gone and the next may come
    while (true) {
        co_await Until([this] { return FindNext() && !IsCounting(); });
        co_await RealSeconds(Breath);
        if (HomePopup* next = FindNext()) next->OpenOnHome();
    }
}

}  // namespace vorlan
