/*
 * Gathers touches, keys and controllers into one sim::Input for a tick, and keeps the touch
 * controls in step with the match. OnFrame settles the kind of input first, then shows or hides
 * the controls and updates their sprites, names and paleness. DeliverInput relies on the kind
 * found there and reads either the virtual buttons or the input map. Events of the simulation tell
 * it between frames when an item is in reach or a local fighter is out.
 */
#include "input/InputControlManager.h"

#include "app/OptionalParts.h"
#include "app/VorlanManager.h"
#include "base/Log.h"
#include "engine/devices/InputMap.h"
#include "engine/devices/VirtualButtons.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/FrameTime.h"
#include "engine/platform/Platform.h"
#include "engine/platform/Preferences.h"
#include "match/flow/GameManager.h"
#include "match/flow/LoadingScreenManager.h"
#include "match/flow/MatchManager.h"
#include "match/view/CameraController.h"
#include "sim/frame/Events.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(InputControlManager, Component,
    (touchJoystick, rayCastersToDisableWhenConfiguring, touchControlsSceneObject, normalAttackButton,
        normalAttackSprite, itemUseSprite, grabButton, grabSprite, dropItemSprite, deadZone, touchButtons),
    ())

static sim::FixedVector2 ToFixed(glm::vec2 stick) {
    return {sim::Fixed::FromFloat(stick.x), sim::Fixed::FromFloat(stick.y)};
}

// Both ways of playing share this; they differ in the held function, which answers for an action
// by its name.
template <class Held>
static sim::Input MakeInput(glm::vec2 direction, Held held) {
    sim::Input input{};
    input.Directional = ToFixed(direction);
    input.Jump = held("Jump");
    input.SpecialAttack = held("SpecialAttack");
    input.NormalAttack = held("NormalAttack");
    input.Defend = held("Defend");
    input.Grab = held("Grab");
    input.HeavyAttack = held("HeavyAttack");
    return input;
}

static bool IsLesson() {
    return GameManager::SimRunning() && GameManager::CurrentRuntimeConfig().GameConfig.TutorialEnabled();
}

InputControlType InputControlManager::GetInputType() {
    // A lesson doesn't count as played with a controller, even if one is connected. On a desktop
    // it becomes Keyboard, and HandInput reads the controller all the same.
    const bool hasController = VorlanManager::ControllerConnected() && GameManager::SimRunning() && !IsLesson();
    if (hasController) return InputControlType::Controller;
    return Platform::Current().isMobile ? InputControlType::Touch : InputControlType::Keyboard;
}

void InputControlManager::OnCreate() {
    instance = this;
    if (!InputMap::Current().IsReady()) LogError("There are no controls: input/bindings is missing.");
    // Sets the canvases to their state for play, below the HUD and catching the pointer.
    ToggleAllRayCasters(true);
    // The flag lasts until the next ShowItemActions, so the event has to come again for as long as
    // the item is in reach.
    itemFound = sim::EventCharacterCanPickupItem::OnRaised.Add([this](const sim::EventCharacterCanPickupItem& event) {
        const sim::Character* own = GameManager::GetLocalPlayer();
        if (own && own->EntityRef() == event.Character) canTakeItem = true;
    });
    // Whoever has fallen, the question is put anew for all local fighters: one of two being out
    // doesn't hide the controls.
    fighterLost = sim::EventCharacterGameOver::OnRaised.Add(
        [this](const sim::EventCharacterGameOver&) { allLocalPlayersDead = GameManager::AllLocalCharactersDead(); });
}

void InputControlManager::OnFrame() {
    // Comes first, since ShowsTouchControls and later DeliverInput go by this value.
    inputType = GetInputType();
    SetShown(touchControlsSceneObject, ShowsTouchControls());
    ShowItemActions();
    ShowNames();
    ChangeButtonBackgroundOpacity();
}

void InputControlManager::ChangeButtonBackgroundOpacity() {
    const bool isShown = touchControlsSceneObject && touchControlsSceneObject->IsActiveInHierarchy();
    // Done once, and not before the controls can be seen in a lesson.
    if (tutorialButtonOpacity || !isShown || !IsLesson()) return;
    tutorialButtonOpacity = true;
    for (const Ref<ActionButtonController>& button : touchButtons)
        if (button) button->TurnPale();
}

// Attacks use an item or take it up, grabs let it fall.
void InputControlManager::ShowItemActions() {
    const sim::Character* own = GameManager::GetLocalPlayer();
    const bool holdsItem = own && own->CharacterItemInfo.IsHoldingItem();
    // The exchange stands first so that the flag is cleared in any case, also while an item is
    // held or in a lesson. Behind a short-circuit it could linger and show the item sprite too
    // late.
    const bool usesItem = (std::exchange(canTakeItem, false) || holdsItem) && !IsLesson();
    if (normalAttackButton) normalAttackButton->sprite = usesItem ? itemUseSprite : normalAttackSprite;
    if (grabButton) grabButton->sprite = holdsItem ? dropItemSprite : grabSprite;
}

static constexpr const char* MatchesWithNames = "MatchesWithNames";
static constexpr float TimeToLearn = 14;  // seconds for which one of the first matches names its buttons

bool InputControlManager::KnowsControls() {
    constexpr int Enough = 3;
    return Preferences::Current().GetInt(MatchesWithNames) >= Enough;
}

// In lessons all the time.
void InputControlManager::ShowNames() {
    const bool isPlaying = GameManager::SimRunning() && !VorlanManager::IsPaused &&
                           GameManager::CurrentFrame()->Global().GameState.IsPlaying();
    const bool isNaming = IsLesson() || !KnowsControls();
    if (isPlaying && isNaming && !IsLesson()) {
        const bool hadTime = namedFor <= TimeToLearn;
        namedFor += Time().delta;
        Preferences& preferences = Preferences::Current();
        // Counts in the one frame that crosses the limit: from 13.99 to 14.01 adds a match, from
        // 14.01 onwards nothing. A match left sooner doesn't count.
        if (hadTime && namedFor > TimeToLearn)
            preferences.SetInt(MatchesWithNames, preferences.GetInt(MatchesWithNames) + 1);
    }
    // Full until half a second before the end, then fading: at 13.75 seconds it is (14 - 13.75) *
    // 2 = 0.5. Lessons don't advance the time, so they don't use it up.
    const float alpha = isNaming ? std::clamp((TimeToLearn - namedFor) * 2, 0.0f, 1.0f) : 0;
    for (const Ref<ActionButtonController>& button : touchButtons)
        if (button && button->name) button->name->alpha = alpha;
}

bool InputControlManager::ShowsTouchControls() const {
    const VorlanManager* game = VorlanManager::Instance();
    // In the menu there is no match to ask about; the controls appear there just to be configured.
    if (game && game->InMenuScene()) return isConfiguringTouchControls;
    const bool isPlaying = inputType == InputControlType::Touch && !VorlanManager::IsPaused && !allLocalPlayersDead;
    // Must come before the lines that read the current frame, as there may be none while no
    // simulation runs. Configuring shows the controls even when paused or without touch input.
    if (!GameManager::SimRunning() || !(isConfiguringTouchControls || isPlaying)) return false;
    if (GameManager::CurrentFrame()->Global().GameState.Phase == sim::GamePhase::GameOver) return false;
    if (CameraController::ShowsKnockoutBorders(*GameManager::CurrentFrame())) return false;
    const bool isLeaving = MatchManager::Instance() && MatchManager::Instance()->IsLeaving();
    const LoadingScreenManager* loading = LoadingScreenManager::Instance();
    const bool isCovered = loading && loading->LoadingScreenVisible();
    return GameManager::GetLocalPlayer() && !isLeaving && !isCovered;  // who only watches has no fighter
}

// While the player chooses their size the controls lie over all popups, and do nothing.
void InputControlManager::ToggleAllRayCasters(bool enabled) {
    if (touchJoystick) touchJoystick->SetEnabled(enabled);
    for (const Ref<ActionButtonController>& button : touchButtons)
        if (button) button->SetEnabled(enabled);
    constexpr int BelowHud = -1, AbovePopups = 50;
    for (const Ref<Canvas>& canvas : rayCastersToDisableWhenConfiguring) {
        if (!canvas) continue;
        canvas->catchesPointer = enabled;
        // The order decides what is drawn on top, and catchesPointer what takes the touches, so
        // both change together.
        canvas->order = enabled ? BelowHud : AbovePopups;
    }
}

void InputControlManager::HighlightForTutorial(std::optional<sim::InputActions> action) {
    for (const Ref<ActionButtonController>& button : touchButtons) {
        if (!button) continue;
        // An empty action equals none of the buttons' actions, so passing nullopt puts out
        // whatever is lit.
        if (button->linkedAction == action) button->HighlightForTutorial();
        else button->StopHighlightForTutorial();
    }
}

glm::vec2 InputControlManager::NullifyWhenInDeadzone(glm::vec2 stick) const {
    // The bounds themselves are outside the zone, and what passes isn't rescaled: with 0.3, a
    // stick at (0.2, 0.9) gives (0, 0.9), and 0.3 stays 0.3.
    auto nullify = [this](float axis) { return axis > -deadZone && axis < deadZone ? 0 : axis; };
    return {nullify(stick.x), nullify(stick.y)};
}

sim::Input InputControlManager::DeliverInput() const {
    if (VorlanManager::IsPaused) return {};  // all that he has works the menu
    return inputType == InputControlType::Touch ? TouchInput() : HandInput();
}

sim::Input InputControlManager::TouchInput() const {
    const VirtualButtons& buttons = VirtualButtons::Current();
    const glm::vec2 stick = touchJoystick ? touchJoystick->Value() : glm::vec2(0);
    // These are the buttons that JoystickDigitalController sets down and up by the names of their
    // actions.
    return MakeInput(NullifyWhenInDeadzone(stick), [&](const char* name) { return buttons.Held(name); });
}

// Keys and, unless it is switched off, a controller. Its second stick strikes heavily, whichever way it goes.
sim::Input InputControlManager::HandInput() const {
    InputPlayer player = InputMap::Current().Player(0);
    // Can switch a map off but never on, so one that was already disabled stays so.
    for (JoystickMap& map : player.joystickMaps) map.enabled &= VorlanManager::ControllerSupport();
    const glm::vec2 move(player.Axis("Horizontal"), player.Axis("Vertical"));
    const glm::vec2 heavy = NullifyWhenInDeadzone({player.Axis("HeavyAttackX"), player.Axis("HeavyAttackY")});
    // Comparing with exact zero works because the dead zone has replaced small values by 0.
    const bool isHeavy = heavy != glm::vec2(0);
    // The second stick takes over the direction as well: moving (1, 0) while striking (0, -1)
    // sends (0, -1) with a heavy attack.
    sim::Input input =
        MakeInput(isHeavy ? heavy : NullifyWhenInDeadzone(move), [&](const char* name) { return player.Held(name); });
    // Adds to what is held and never takes away, so the button for a heavy attack works with that
    // stick at rest.
    if (isHeavy) input.HeavyAttack = true;
    return input;
}

}  // namespace vorlan
