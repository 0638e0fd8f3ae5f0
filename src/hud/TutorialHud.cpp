#include "hud/TutorialHud.h"

#include "app/LocalizationManager.h"
#include "app/OptionalParts.h"
#include "app/VorlanManager.h"
#include "engine/devices/InputMap.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/FrameTime.h"
#include "hud/KeyHints.h"
#include "input/InputControlManager.h"
#include "match/flow/GameManager.h"
#include "menu/tutorial/TutorialManager.h"

#include <boost/algorithm/string/trim.hpp>

namespace vorlan {

VORLAN_COMPONENT(TutorialHud, Component,
    (TutorialChooseCharacter, TutorialWalk, TutorialJumpTwice, TutorialReadMessage, TutorialExecuteAction,
        TutorialKnockoutBorders, TutorialKnockoutBot, TutorialReadMessageText, TutorialReadMessageContinueText,
        TutorialChooseCharacterTimer),
    (OnChooseCharacter, OnContinueTutorial))

using Messages = sim::TutorialReadMessageTypes;
using Actions = sim::TutorialActionTypes;
using Steps = sim::TutorialStepTypes;

// On a phone there is none: what it does is pressed itself.
static std::string Key(const std::string& action) {
    if (InputControlManager::GetInputType() == InputControlType::Touch) return "";
    return "<color=#FFD65A>" + BoundControl(action) + "</color>";
}

static std::string Lesson(std::string_view key) {
    return LocalizationManager::GetLocalizedValueWithPrefix("match.lessons", key);
}

static std::string TextOf(Messages message) {
    const bool hasText = message != Messages::None && message != Messages::Movement;
    return hasText ? Lesson(Format("message.{0}", {EnumName(message)})) : "";
}

static void Tell(
    const Ref<SceneObject>& plate, std::string_view lesson, const std::string& action, const std::string& count = "") {
    if (plate && plate->IsActive()) plate->GetComponent<LessonPlate>()->Show(Lesson(lesson), action, count);
}

void TutorialHud::OnFrame() {
    const bool isRunning =
        GameManager::SimRunning() && GameManager::CurrentRuntimeConfig().GameConfig.TutorialEnabled();
    const sim::Frame* frame = isRunning ? GameManager::CurrentFrame() : nullptr;
    const sim::TutorialInfo lessons = frame ? frame->Global().TutorialInfo : sim::TutorialInfo{};
    const sim::TutorialStepInfo& step = lessons.CurrentStepInfo;

    const bool isChoosing = frame && frame->Global().GameState.Phase == sim::GamePhase::ChooseCharacter;
    const bool haveAllComeIn = isChoosing && frame->Number >= step.StartFrame + int(TutorialChooseCharacterTimer *
                                                                                    float(frame->SimulationRate()));
    characterChosen = characterChosen && isChoosing;
    ShowChoice(haveAllComeIn && !characterChosen);
    SetShown(TutorialWalk, step.StepType == Steps::Waypoints && !lessons.AllowedInput.Jump);
    SetShown(TutorialJumpTwice, step.StepType == Steps::Waypoints && lessons.AllowedInput.Jump);
    SetShown(TutorialReadMessage, step.StepType == Steps::ReadMessage);
    SetShown(TutorialExecuteAction, step.ExecuteActionType != Actions::None);
    SetShown(TutorialKnockoutBorders, step.StepType == Steps::KnockoutBorders);
    SetShown(TutorialKnockoutBot, step.StepType == Steps::KnockoutBot);
    if (!frame) return;

    SetText(TutorialReadMessageText, TextOf(step.ReadMessageType));
    SetText(TutorialReadMessageContinueText,
        boost::trim_copy(
            Format(Lesson(step.ReadMessageType == Messages::KnockoutBot ? "begin" : "continue"), {Key("Jump")})));
    Tell(TutorialWalk, "walk", "Horizontal");
    Tell(TutorialJumpTwice, "jump", "Jump");
    const std::string count = Format("{0}/{1}", {step.StepIteration, step.TotalIterations});
    Tell(TutorialExecuteAction, step.ExecuteActionType == Actions::Defend ? "defend" : "execute",
        std::string(EnumName(step.ExecuteActionType)), step.TotalIterations > 1 ? count : "");
    Tell(TutorialKnockoutBot, "fight", "");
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
    if (EnumFromName(EnumName(step.ExecuteActionType), named)) action = named;
    if (step.StepType == Steps::Waypoints && lessons.AllowedInput.Jump) action = sim::InputActions::Jump;
    inputs->HighlightForTutorial(action);
}

// It is a menu, for controllers too.
void TutorialHud::ShowChoice(bool isShown) {
    if (!TutorialChooseCharacter) return;
    if (isShown || TutorialChooseCharacter->IsActive()) VorlanManager::UpdateGamepadInputSettings(!isShown);
    TutorialChooseCharacter->SetActive(isShown);
}

// Seconds before a key goes on: whoever was jumping when a message came shall see it.
static constexpr float TimeToLook = 0.6f;

void TutorialHud::ListenToKeys() {
    InputMap& inputs = InputMap::Current();
    if (!inputs.IsReady()) return;
    const InputPlayer& player = inputs.Player(0);
    const bool isReading = TutorialReadMessage && TutorialReadMessage->IsActive();
    readingFor = isReading ? readingFor + Time().delta : 0;
    if (readingFor > TimeToLook && player.WentDown("Jump")) OnContinueTutorial();
}

// He fights as the tutorial has him, and the chosen fighter stays his.
void TutorialHud::OnChooseCharacter(std::string name) {
    if (!GameManager::SimRunning()) return;
    characterChosen = true;
    sim::RuntimePlayer player;
    if (TutorialManager* tutorial = TutorialManager::Instance()) {
        if (const TutorialInGame* lessons = tutorial->CurrentTutorialInGame()) player = lessons->runtimePlayer;
        tutorial->chosenCharacter = sim::FindCharacters(name).value_or(tutorial->chosenCharacter);
    }
    player.PlayerConfig.UserName = name;
    player.PlayerConfig.SetCharacterData(name);
    GameManager::Game()->SendPlayerData(0, player.ToPayload(1));
}

void TutorialHud::OnContinueTutorial() {
    if (GameManager::SimRunning())
        GameManager::Game()->SendCommand(0, sim::WriteCommand(sim::PlayerCommands::ContinueTutorialCommand));
}

}  // namespace vorlan
