/*
 * Shows the tutorial step that the simulation is in and sends the player's answers back to it.
 * Each frame reads the tutorial state, switches the panels, fills their texts, then listens to the
 * keys and lights the matching touch button. The step is never advanced here: choosing a fighter
 * sends player data and continuing sends a command, and the panels follow when the simulation's
 * state has changed. The one thing remembered between frames is that a fighter was chosen.
 */
#include "match/view/hud/TutorialHud.h"

#include "app/LocalizationManager.h"
#include "app/OptionalParts.h"
#include "engine/devices/InputMap.h"
#include "engine/objects/AuthoredType.h"
#include "input/InputControlManager.h"
#include "match/flow/GameManager.h"
#include "match/view/hud/KeyHints.h"
#include "sim/content/MatchRequest.h"

namespace vorlan {

VORLAN_COMPONENT(TutorialHud, Component,
    (TutorialChooseCharacter, TutorialJumpTwice, TutorialReadMessage, TutorialExecuteAction, TutorialKnockoutBorders,
        TutorialKnockoutBot, TutorialReadMessageText, TutorialReadMessageContinueText, TutorialActionText,
        TutorialProgressText, TutorialJumpText, TutorialChooseCharacterTimer, characterTexts, characters),
    (OnChooseCharacter, OnContinueTutorial))

using Messages = sim::TutorialReadMessageTypes;
using Actions = sim::TutorialActionTypes;
using Steps = sim::TutorialStepTypes;

// Asks for the binding each time, so a lesson names the right control after a change of device.
static std::string Key(const std::string& action) { return "<color=#FFD65A>" + BoundControl(action) + "</color>"; }

static std::string Lesson(std::string_view key) {
    return LocalizationManager::GetLocalizedValueWithPrefix("match.lessons", key);
}

static std::string TextOf(Messages message) {
    // These two have no text, so no key is looked up for them.
    const bool hasText = message != Messages::None && message != Messages::Movement;
    return hasText ? Lesson(Format("message.{0}", {EnumName(message)})) : "";
}

static std::string TextOf(Actions action) {
    return Format(Lesson(action == Actions::Defend ? "defend" : "execute"), {Key(std::string(EnumName(action)))});
}

void TutorialHud::OnFrame() {
    const bool isRunning =
        GameManager::SimRunning() && GameManager::CurrentRuntimeConfig().GameConfig.TutorialEnabled();
    const sim::Frame* frame = isRunning ? GameManager::CurrentFrame() : nullptr;
    // Without a running tutorial a default state stands in, so that the panels below are still set
    // and not left over from the last match.
    const sim::TutorialInfo lessons = frame ? frame->Global().TutorialInfo : sim::TutorialInfo{};
    const sim::TutorialStepInfo& step = lessons.CurrentStepInfo;

    const bool isChoosing = frame && frame->Global().GameState.Phase == sim::GamePhase::ChooseCharacter;
    // The choice waits until the fighters have come in. With a start at frame 100, a timer of 2
    // seconds and 60 frames a second it opens at frame 220.
    const bool haveAllComeIn = isChoosing && frame->Number >= step.StartFrame + int(TutorialChooseCharacterTimer *
                                                                                    float(frame->SimulationRate()));
    // Forgotten as soon as the phase is over, so that the next choice can be shown.
    characterChosen = characterChosen && isChoosing;
    SetShown(TutorialChooseCharacter, haveAllComeIn && !characterChosen);
    SetShown(TutorialJumpTwice, step.StepType == Steps::Waypoints);
    SetShown(TutorialReadMessage, step.StepType == Steps::ReadMessage);
    // Depends on the action and not on the kind of step, so this panel can be open beside another.
    SetShown(TutorialExecuteAction, step.ExecuteActionType != Actions::None);
    SetShown(TutorialKnockoutBorders, step.StepType == Steps::KnockoutBorders);
    SetShown(TutorialKnockoutBot, step.StepType == Steps::KnockoutBot);
    if (!frame) return;

    const bool isJumping = lessons.AllowedInput.Jump;
    SetText(TutorialJumpText, Format(Lesson(isJumping ? "jump" : "walk"), {Key(isJumping ? "Jump" : "Horizontal")}));
    SetText(TutorialReadMessageText, TextOf(step.ReadMessageType));
    SetText(TutorialReadMessageContinueText,
        Format(Lesson(step.ReadMessageType == Messages::KnockoutBot ? "begin" : "continue"), {Key("Jump")}));
    if (step.ExecuteActionType != Actions::None) SetText(TutorialActionText, TextOf(step.ExecuteActionType));
    // A step that is done once needs no count; one of three repeats reads like "1/3".
    SetText(TutorialProgressText, step.TotalIterations > 1
                                      ? std::to_string(step.StepIteration) + "/" + std::to_string(step.TotalIterations)
                                      : "");
    // Has to come after the panels are switched, because the keys count only for those that are
    // active.
    ListenToKeys();
    LightButton(lessons);
}

// On a phone the button that a lesson speaks of pulses.
void TutorialHud::LightButton(const sim::TutorialInfo& lessons) {
    InputControlManager* inputs = InputControlManager::Instance();
    if (!inputs) return;
    const sim::TutorialStepInfo& step = lessons.CurrentStepInfo;
    std::optional<sim::InputActions> action;
    sim::InputActions named{};
    // The two enums are matched by name. An action without a namesake leaves the value empty, and
    // that is passed on as well, so the highlight follows the step each frame.
    if (EnumFromName(EnumName(step.ExecuteActionType), named)) action = named;
    // Waypoint steps are taught by jumping as soon as that is allowed, so Jump wins over the
    // action found by name.
    if (step.StepType == Steps::Waypoints && lessons.AllowedInput.Jump) action = sim::InputActions::Jump;
    inputs->HighlightForTutorial(action);
}

// The keys that choose a fighter.
static constexpr const char* ChoiceKeys[] = {"NormalAttack", "SpecialAttack", "HeavyAttack"};

void TutorialHud::ListenToKeys() {
    InputMap& inputs = InputMap::Current();
    if (!inputs.IsReady()) return;
    const InputPlayer& player = inputs.Player(0);
    // Jump counts as the answer only while the message is open; otherwise it is left to the game.
    if (TutorialReadMessage && TutorialReadMessage->IsActive() && player.WentDown("Jump")) OnContinueTutorial();
    if (!TutorialChooseCharacter || !TutorialChooseCharacter->IsActive()) return;
    // Keys and fighters are paired by position and the shorter list sets the end, so a fourth
    // fighter gets no key.
    for (size_t i = 0; i < std::min(std::size(ChoiceKeys), characters.size()); ++i) {
        if (i < characterTexts.size()) SetText(characterTexts[i], Key(ChoiceKeys[i]) + " " + characters[i]);
        // Returns at the first key, so two pressed in the same frame still choose one fighter.
        if (player.WentDown(ChoiceKeys[i])) return OnChooseCharacter(characters[i]);
    }
}

void TutorialHud::OnChooseCharacter(std::string name) {
    if (!GameManager::SimRunning()) return;
    // Closes the panel from the next frame on, without waiting for the simulation to leave the
    // phase.
    characterChosen = true;
    // Prepares a whole tutorial match with this one fighter just to get a player payload in the
    // form the simulation takes.
    const sim::MatchSetup setup = sim::PrepareMatch({.Mode = "tutorial", .Players = {std::move(name)}});
    GameManager::Game()->SendPlayerData(0, setup.PlayerPayload(0));
}

void TutorialHud::OnContinueTutorial() {
    if (GameManager::SimRunning())
        GameManager::Game()->SendCommand(0, sim::WriteCommand(sim::PlayerCommands::ContinueTutorialCommand));
}

}  // namespace vorlan
