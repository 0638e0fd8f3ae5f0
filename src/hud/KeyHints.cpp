#include "hud/KeyHints.h"

#include "app/ControlNames.h"
#include "app/LocalizationManager.h"
#include "app/OptionalParts.h"
#include "app/VorlanManager.h"
#include "engine/devices/InputMap.h"
#include "engine/objects/AssetLibrary.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/FrameTime.h"
#include "hud/SeeThrough.h"
#include "match/flow/GameManager.h"

namespace vorlan {

VORLAN_COMPONENT(KeyHintElement, Component, (key, meaning), ())
VORLAN_COMPONENT(KeyHints, Component, (element, hints, seconds), ())

void KeyHints::OnCreate() {
    for (size_t i = 0; i < hints.size(); ++i) elements.emplace_back(Instantiate(*element, &Object()));
}

static bool IsUsed(const KeyHint& hint) {
    if (!InputMap::Current().IsReady()) return false;
    constexpr float Up = 0.5f;
    const InputPlayer& player = InputMap::Current().Player(0);
    const bool isPressed = player.WentDown(hint.action) && (!hint.isUpwards || player.Axis("Vertical") > Up);
    return isPressed || player.Axis(hint.action) != 0;
}

void KeyHints::Learn() {
    for (size_t i = 0; i < hints.size(); ++i) elements[i]->isKnown |= IsUsed(hints[i]);
}

bool KeyHints::Describe(bool areShown) {
    bool isAnyLeft = false;
    for (size_t i = 0; i < hints.size(); ++i) {
        const std::string control = BoundControl(hints[i].action, hints[i].isUpwards ? Upwards : "");
        const bool isShown = areShown && !control.empty() && !elements[i]->isKnown;
        isAnyLeft |= isShown;
        SetShown(elements[i], isShown);
        SetText(elements[i]->key, control);
        SetText(elements[i]->meaning, LocalizationManager::GetLocalizedValue(hints[i].text));
    }
    return isAnyLeft;
}

// In lessons each key has its own.
void KeyHints::OnFrame() {
    const sim::Character* player = GameManager::GetLocalPlayer();
    const bool isNeeded = player && !player->CharacterInfo.GeneralInfo.IsDead &&
                          !GameManager::CurrentRuntimeConfig().GameConfig.TutorialEnabled() &&
                          GameManager::CurrentFrame()->Global().GameState.IsPlaying() &&
                          InputControlManager::GetInputType() != InputControlType::Touch;
    if (isNeeded && GameManager::CurrentFrame()->Global().GameState.Phase == sim::GamePhase::Gameplay) {
        shownFor += Time().delta;
        Learn();
    }
    Object().GetComponent<SeeThrough>()->isWanted = Describe(isNeeded) && shownFor < seconds;
    if (shownFor >= seconds && Object().GetComponent<CanvasGroup>()->alpha == 0) Object().SetActive(false);
}

}  // namespace vorlan
