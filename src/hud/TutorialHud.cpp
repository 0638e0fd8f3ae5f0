/*
 * Turns the tutorial state of each simulation frame into what the player sees: the choice of a
 * fighter, a message to read, or one plate with a lesson. The simulation decides when a step is
 * over; here that is noticed by comparing its id with the one last asked for. The player's choice
 * and his wish to go on travel back as player data and as a command. Outside the tutorial the same
 * component gives tips instead, in the first match and until he has come back from enough falls.
 */
#include "hud/TutorialHud.h"

#include "app/LocalizationManager.h"
#include "app/OptionalParts.h"
#include "app/VorlanManager.h"
#include "engine/devices/InputMap.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/Engine.h"
#include "engine/objects/FrameTime.h"
#include "engine/platform/Preferences.h"
#include "hud/GivesWay.h"
#include "input/InputControlManager.h"
#include "match/flow/GameManager.h"
#include "match/view/CameraController.h"
#include "match/view/EntityTemplateRoot.h"
#include "menu/tutorial/TutorialManager.h"
#include "sim/frame/PlayerInput.h"

#include <optional>
#include <utility>

namespace vorlan {

VORLAN_COMPONENT(TutorialHud, Component,
    (TutorialChooseCharacter, TutorialWalk, TutorialJumpTwice, TutorialReadMessage, TutorialExecuteAction,
        TutorialKnockoutBorders, TutorialKnockoutBot, TutorialReadMessageText, TutorialReadMessageSign,
        TutorialReadMessageContinue, TutorialChooseCharacterTimer, tip, hints),
    (OnChooseCharacter, OnContinueTutorial))

using Messages = sim::TutorialReadMessageTypes;
using Actions = sim::TutorialActionTypes;
using Steps = sim::TutorialStepTypes;

static std::string Lesson(std::string_view key) {
    return LocalizationManager::GetLocalizedValueWithPrefix("match.lessons", key);
}

static std::string Translate(const char* key) { return LocalizationManager::GetLocalizedValue(key); }

// What to press stands in the middle.
static std::string TextOf(const LessonLine& line) {
    // These two sentences are put together from two halves around the {0} for the key; other lines
    // bring their whole text from the lessons.
    if (line.text == "defend")
        return Translate("tutorial.execute.defend") + " {0} " + Translate("tutorial.execute.anattack");
    if (line.text == "execute")
        return Translate("tutorial.execute.execute") + " {0} " + Translate("tutorial.execute.onenemy");
    return Lesson(line.text);
}

// Thumbs have no keys to be named: words say where they push.
static void Show(LessonPlate& plate, const LessonLine& line, const std::string& count = "") {
    // For an upward push on a touch screen the {0} is filled with a word here. Otherwise it stays
    // in the text and reaches the plate along with the action.
    const bool hasWords = line.isUpwards && InputControlManager::GetInputType() == InputControlType::Touch;
    const std::string text = TextOf(line);
    plate.Show(hasWords ? Format(text, {Lesson("upwards")}) : text, std::string(line.action), count, line.isUpwards);
}

static std::string TextOf(Messages message) {
    // Indexed by the number of the message type, so the order has to follow the enum. An empty key
    // gives an empty text without a lookup.
    constexpr const char* Keys[] = {"", "", "normalattack", "heavyattack", "specialattack", "defend",
        "knockout_borders", "knockout_borders_after", "knockout_bot"};
    const std::string key = Keys[size_t(message)];
    return key.empty() ? "" : LocalizationManager::GetLocalizedValueWithPrefix("tutorial.readmessage", key);
}

static Ref<SceneObject> RingOf(const sim::TutorialStepInfo& step) {
    for (const EntityTemplateRoot* view : Engine::Current().Running<EntityTemplateRoot>())
        if (view->EntityRef == step.CurrentWaypoint) return &view->Object();
    return nullptr;
}

void TutorialHud::OnFrame() {
    const bool isRunning =
        GameManager::SimRunning() && GameManager::CurrentRuntimeConfig().GameConfig.TutorialEnabled();
    const sim::Frame* frame = isRunning ? GameManager::CurrentFrame() : nullptr;
    const sim::TutorialInfo lessons = frame ? frame->Global().TutorialInfo : sim::TutorialInfo{};
    const sim::TutorialStepInfo& step = lessons.CurrentStepInfo;

    const bool isChoosing = frame && frame->Global().GameState.Phase == sim::GamePhase::ChooseCharacter;
    // The delay is counted in simulation frames from the start of the step: 5.5 seconds at a rate
    // of 60 are 330 frames.
    const bool haveAllComeIn = isChoosing && frame->Number >= step.StartFrame + int(TutorialChooseCharacterTimer *
                                                                                    float(frame->SimulationRate()));
    // Forgotten as soon as the phase ends, so that another choice can be offered later.
    characterChosen = characterChosen && isChoosing;
    ShowChoice(haveAllComeIn && !characterChosen);
    SetShown(TutorialReadMessage, step.StepType == Steps::ReadMessage);
    SetShown(TutorialKnockoutBorders, frame && CameraController::ShowsKnockoutBorders(*frame));
    // Has to run before Ask, which overwrites the step and line that are compared here.
    TickOff(lessons);
    const Ref<LessonPlate> plate = frame ? PlateFor(*frame) : nullptr;
    if (plate) plate->Object().GetComponent<GivesWay>()->subject = RingOf(step);
    // At most one of the plates stays up: the ticked one until its time is over, then the one for
    // the current step.
    for (const auto& each : {TutorialWalk, TutorialJumpTwice, TutorialExecuteAction, TutorialKnockoutBot})
        if (each) each->Object().SetActive(each == (tickLeft > 0 ? ticked : plate));
    if (!frame) return GiveTips();

    ShowMessage(step);
    Ask(*frame, plate);
    ListenToKeys();
}

Ref<LessonPlate> TutorialHud::PlateFor(const sim::Frame& frame) const {
    const sim::TutorialInfo& lessons = frame.Global().TutorialInfo;
    const sim::TutorialStepInfo& step = lessons.CurrentStepInfo;
    // Waypoints come first and are told apart by whether jumping is allowed yet. For a knockout
    // the plate goes away while the player watches his enemy fly.
    if (step.StepType == Steps::Waypoints) return lessons.AllowedInput.Jump ? TutorialJumpTwice : TutorialWalk;
    if (step.ExecuteActionType != Actions::None) return TutorialExecuteAction;
    const sim::Character* player = GameManager::GetLocalPlayer();
    const bool watches = player && WatchesHisEnemyFly(frame, *player);
    return step.StepType == Steps::KnockoutBot && !watches ? TutorialKnockoutBot : nullptr;
}

// Nothing waits for these, and the first of them praises as well.
static bool EndsTicks(Steps step) {
    return step == Steps::SpawnBots || step == Steps::ReadMessage || step == Steps::KnockoutBorders ||
           step == Steps::None;
}

// What has been done is ticked off before the next line comes.
void TutorialHud::TickOff(const sim::TutorialInfo& lessons) {
    constexpr float TimeToSee = 0.8f;
    tickLeft -= Time().delta;
    // Such a step drops a tick that is still showing, and forgets the last line so that it isn't
    // ticked later.
    if (EndsTicks(lessons.CurrentStepInfo.StepType)) {
        tickLeft = 0;
        asked = {};
    }
    // Nothing to tick if nothing was asked, or if the step asked for is still the current one.
    if (!asked.plate || asked.step == lessons.CurrentStepId) return;
    ticked = asked.plate;
    // The old line is shown once more, now without its count, before it gets its tick. Clearing
    // what was asked keeps the next frame from ticking it again.
    Show(*ticked, asked.line);
    ticked->TickOff();
    tickLeft = TimeToSee;
    asked = {};
}

void TutorialHud::ShowMessage(const sim::TutorialStepInfo& step) {
    if (step.StepType != Steps::ReadMessage) return;
    SetText(TutorialReadMessageText, TextOf(step.ReadMessageType));
    sim::InputActions move{};
    const std::string subject(EnumName(step.ReadMessageType));
    // A message is about a move if its enumerator has the same name as an input action. That name
    // then also selects the key on the sign.
    const bool isAboutMove = EnumFromName(subject, move);
    SetShown(TutorialReadMessageSign, isAboutMove);
    if (TutorialReadMessageSign && isAboutMove) TutorialReadMessageSign->Show("", subject);
    if (!TutorialReadMessageContinue) return;
    const bool isLast = step.ReadMessageType == Messages::KnockoutBot;
    const char* key = isLast ? "tutorial.readmessage.button_text" : "general.continue";
    TutorialReadMessageContinue->Show("{0} " + Translate(key), "Jump");
}

// To move and to jump is never wrong where it is allowed.
static bool HasPressedSomethingElse(const sim::Frame& frame, std::string_view wanted) {
    if (!InputMap::Current().IsReady()) return false;
    using Buttons = boost::describe::describe_enumerators<sim::InputActions>;
    bool hasPressed = false;
    // Goes through all input actions by name. Directions are always allowed, Jump only while the
    // simulation enables it, and the wanted action never counts as something else.
    boost::mp11::mp_for_each<Buttons>([&](auto action) {
        const bool mayPress = action.value == sim::InputActions::Directional ||
                              (action.value == sim::InputActions::Jump && sim::ActionIsEnabled(frame, action.value));
        hasPressed |= !mayPress && action.name != wanted && InputMap::Current().Player(0).WentDown(action.name);
    });
    return hasPressed;
}

// On a phone, what the line speaks of pulses.
void TutorialHud::Ask(const sim::Frame& frame, const Ref<LessonPlate>& plate) {
    const sim::TutorialInfo& lessons = frame.Global().TutorialInfo;
    const sim::TutorialStepInfo& step = lessons.CurrentStepInfo;
    std::optional<sim::InputActions> toLight;
    if (plate) {
        const LessonLine line = WhatToDo(frame, GameManager::GetLocalPlayer());
        // Stored on each frame, even while the last tick still covers the new line, so that a step
        // finished in that time is noticed too.
        asked = {plate, lessons.CurrentStepId, line};
        if (HasPressedSomethingElse(frame, line.action)) plate->Urge();
        if (tickLeft <= 0)
            Show(*plate, line, line.isCounted ? Format("{0}/{1}", {step.StepIteration, step.TotalIterations}) : "");
        sim::InputActions action = sim::InputActions::Directional;
        EnumFromName(line.action, action);
        toLight = action;
    }
    // Also called without a plate: the empty value then says that nothing is to be lit.
    if (InputControlManager* inputs = InputControlManager::Instance()) inputs->HighlightForTutorial(toLight);
}

static constexpr const char* TimesRisenBack = "TimesRisenBack";

static bool KnowsWayBack() {
    constexpr int Enough = 2;
    return Preferences::Current().GetInt(TimesRisenBack) >= Enough;
}

void TutorialHud::NoticeWayBack(const sim::Frame& frame, const sim::Character& player) {
    // A return counts once he has risen from a fall and then touches ground. Dying in between
    // cancels it, and the exchange clears the mark so that standing on the ground doesn't count
    // again.
    if (player.CharacterInfo.GeneralInfo.IsDead) hasRisen = false;
    else if (RisesFromFall(frame, player)) hasRisen = true;
    else if (player.CollisionInfo.below && std::exchange(hasRisen, false))
        Preferences::Current().SetInt(TimesRisenBack, Preferences::Current().GetInt(TimesRisenBack) + 1);
}

void TutorialHud::GiveTips() {
    constexpr float TimeToRead = 2.5f;
    const bool isFirstMatch = TutorialManager::GuidesNow();
    const bool isNew = isFirstMatch || !KnowsWayBack();
    const bool isFighting =
        GameManager::SimRunning() && GameManager::CurrentFrame()->Global().GameState.Phase == sim::GamePhase::Gameplay;
    // Without a player to advise, the steps below find no tip, and a return half made is
    // forgotten.
    const sim::Character* player = isNew && isFighting ? GameManager::GetLocalPlayer() : nullptr;
    if (player) NoticeWayBack(*GameManager::CurrentFrame(), *player);
    else hasRisen = false;
    auto next = player ? TipFor(*GameManager::CurrentFrame(), *player) : std::nullopt;
    // After the first match only tips that save him from a fall are left, until he knows the way
    // back.
    if (next && !isFirstMatch && next->urgency != Urgency::Saving) next = std::nullopt;
    // A fall is over before anybody has read what helps. All else goes with its reason. Nothing had saved who flew out above.
    const bool isLost = player && player->CharacterInfo.RespawnInfo.IsRespawning && player->Transform2D.Position.Y < 0;
    const bool mayReadOn = isLost && lastTip.urgency == Urgency::Saving;
    // While a tip applies, its time is set to the full 2.5 seconds again on each frame. It runs
    // down only after he is lost with a saving tip as the last one; in other cases it drops to 0
    // at once.
    tipLeft = mayReadOn ? tipLeft - Time().delta : 0;
    if (next) {
        lastTip = *next;
        tipLeft = TimeToRead;
    }
    // Only the text changes. The urgency stays at Saving, so the remaining time goes on running on
    // the next frame.
    if (isLost && !next) lastTip.text = "next_fall";
    if (!tip || !hints || (!next && tipLeft <= 0)) return;
    Show(*tip, lastTip);
    hints->Ask(*tip, lastTip.urgency);
}

// It is a menu, for controllers too.
void TutorialHud::ShowChoice(bool isShown) {
    if (!TutorialChooseCharacter) return;
    // Looks at the old state before it is changed. So the settings are updated on each frame that
    // the choice is shown, and once more on the frame that hides it.
    if (isShown || TutorialChooseCharacter->IsActive()) VorlanManager::UpdateGamepadInputSettings(!isShown);
    TutorialChooseCharacter->SetActive(isShown);
}

// Seconds before a key goes on: whoever was jumping when a message came shall see it.
static constexpr float TimeToLook = 0.6f;

void TutorialHud::ListenToKeys() {
    InputMap& inputs = InputMap::Current();
    if (!inputs.IsReady() || VorlanManager::IsPaused) return;
    const InputPlayer& player = inputs.Player(0);
    const bool isReading = TutorialReadMessage && TutorialReadMessage->IsActive();
    // Starts again at 0 with each message. A pause returns above, so it neither adds time nor lets
    // a key through.
    readingFor = isReading ? readingFor + Time().delta : 0;
    if (readingFor > TimeToLook && player.WentDown("Jump")) OnContinueTutorial();
}

// He fights as the tutorial has him, and the chosen fighter stays his.
void TutorialHud::OnChooseCharacter(std::string name) {
    if (!GameManager::SimRunning()) return;
    characterChosen = true;
    sim::RuntimePlayer player;
    if (TutorialManager* tutorial = TutorialManager::Instance()) {
        // The tutorial's own player is the base, and the name and character below are written over
        // it. A name that matches no fighter leaves the tutorial's chosen one as it was.
        if (const TutorialInGame* lessons = tutorial->CurrentTutorialInGame()) player = lessons->runtimePlayer;
        tutorial->chosenCharacter = sim::FindCharacters(name).value_or(tutorial->chosenCharacter);
    }
    player.PlayerConfig.UserName = name;
    player.PlayerConfig.SetCharacterData(name);
    GameManager::Game()->SendPlayerData(0, player.ToPayload(1));
}

void TutorialHud::OnContinueTutorial() {
    // A command needs a running game to go to, so a press outside of one does nothing.
    if (GameManager::SimRunning())
        GameManager::Game()->SendCommand(0, sim::WriteCommand(sim::PlayerCommands::ContinueTutorialCommand));
}

}  // namespace vorlan
