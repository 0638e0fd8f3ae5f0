/*
 * Draws what bots are up to on the developer GUI, through three components of the same build. In
 * OnCreate each looks up its way to the character, or removes itself outside development builds.
 * In OnGui each passes that character to WatchedBot, which returns null unless the bot may be
 * shown, and then draws from the bot's own data. Nothing here changes the simulation.
 */
#include "match/view/BotThoughts.h"

#include "engine/canvas/DeveloperGui.h"
#include "engine/drawing/Camera.h"
#include "engine/objects/AuthoredType.h"
#include "engine/platform/Platform.h"
#include "match/flow/GameManager.h"
#include "match/flow/MatchManager.h"
#include "match/view/DebugLines.h"
#include "match/view/SimToView.h"
#include "sim/bots/BotTargets.h"
#include "sim/bots/HFSM.h"

#include <cmath>
#include <numbers>

namespace vorlan {

VORLAN_COMPONENT(CharacterAIController, Component, (debug), ())
VORLAN_COMPONENT(CharacterBotRecoveryDebug, Component, (debug), ())
VORLAN_COMPONENT(HFSMDebugComponent, Component, (debug), ())

static constexpr glm::vec4 Red{1, 0.2f, 0.15f, 1}, Yellow{1, 0.85f, 0.1f, 1}, Green{0.2f, 0.9f, 0.3f, 1};

// The bot that somebody may look into just now: it would tell its opponents what comes next. Strangers take some for people,
// also in a rematch.
static const sim::Character* WatchedBot(const sim::Character* character, bool isMeant) {
    // Either the component's own flag or the stored switch is enough, but neither overrides the
    // checks below.
    if (!character || !(isMeant || ShowBotThoughts.Get())) return nullptr;
    const bool isThinking =
        character->CharacterInfo.CharacterBotInfo.IsBot && !character->CharacterInfo.GeneralInfo.IsDead;
    // The room answers for matches it controls. The mark in the bot's configuration still hides it
    // when the room no longer does.
    const bool isAmongStrangers = MatchManager::IsMatchManagerControlledRoom() ||
                                  GameManager::CurrentFrame()->GetPlayerConfig(*character).BotConfig.HideBotInformation;
    return isThinking && !isAmongStrangers ? character : nullptr;
}

static void DrawCircle(DeveloperGui& gui, glm::vec2 middle, float radius, glm::vec4 colour) {
    constexpr int Sides = 20;
    const auto corner = [&](int side) {
        const float angle = float(side) * 2 * std::numbers::pi_v<float> / Sides;
        return middle + radius * glm::vec2(std::cos(angle), std::sin(angle));
    };
    // Twenty sides of 18 degrees each; corner 20 lies at a full turn, back on corner 0, which
    // closes the ring.
    for (int side = 0; side < Sides; ++side) DrawLine(gui, corner(side), corner(side + 1), colour);
}

void CharacterAIController::OnCreate() {
    if (!Platform::Current().isDevelopmentBuild) return Destroy(this);
    characterEventHandler = Object().GetComponent<CharacterEventHandler>();
}

void CharacterAIController::OnGui(DeveloperGui& gui) {
    // A missing handler passes as a null character, which WatchedBot turns down, so nothing is
    // drawn.
    const sim::Character* bot = WatchedBot(characterEventHandler ? characterEventHandler->Character() : nullptr, debug);
    if (!bot) return;
    const auto target = sim::GetTargetPosition(*GameManager::CurrentFrame(), *bot, sim::TargetType::None);
    const bool hasOpponent = bot->CharacterInfo.CharacterBotInfo.Targets.HasOpponent();
    DrawLine(gui, Object().transform.Position(), ToView(target), hasOpponent ? Red : Yellow);
}

void CharacterBotRecoveryDebug::OnCreate() {
    if (!Platform::Current().isDevelopmentBuild) return Destroy(this);
    // Unlike the other two it also looks in the parents, so it may sit on a child of the
    // character's object. Without a handler it has nothing to show and removes itself.
    eventHandler = Object().GetComponentInParents<CharacterEventHandler>();
    if (eventHandler) return;
    LogInfo("Character eventhandler not found! Destroying the debug script");
    Destroy(this);
}

void CharacterBotRecoveryDebug::OnGui(DeveloperGui& gui) {
    const sim::Character* bot = WatchedBot(eventHandler ? eventHandler->Character() : nullptr, debug);
    if (!bot || bot->CharacterInfo.CharacterBotInfo.BotState != sim::CharacterBotState::Recovering) return;
    const sim::CharacterBotRecoveryInfo& plan = bot->CharacterInfo.CharacterBotInfo.RecoveryInfo;
    // The count goes along with the array because only the calculated inputs have positions worth
    // drawing. Each gives one line from its start to its end.
    for (const auto& input : sim::Used(plan.Inputs, plan.TotalCalculatedInputs)) {
        const sim::CharacterBotRecoveryInputPositionInfo& way = input.CalculatedPositions;
        DrawLine(gui, ToView(way.StartPosition), ToView(way.EndPosition), Green);
    }
    DrawCircle(gui, ToView(plan.PathLocation), 0.5f, Yellow);
}

void HFSMDebugComponent::OnCreate() {
    if (!Platform::Current().isDevelopmentBuild) return Destroy(this);
    _templateRoot = Object().GetComponent<EntityTemplateRoot>();
}

sim::EntityRef HFSMDebugComponent::EntityRef() const {
    return _templateRoot ? _templateRoot->EntityRef : sim::EntityRef::None();
}

// Reads the copy that OnGui took last. It is therefore empty until the bot has been watched once,
// and keeps the last graph when watching stops.
std::string HFSMDebugComponent::HFSMGuid() const {
    const sim::HFSMRoot* root = _hfsmData.Root();
    return root ? root->Guid : "";
}

void HFSMDebugComponent::OnGui(DeveloperGui& gui) {
    const sim::Character* bot = WatchedBot(_templateRoot ? _templateRoot->Character() : nullptr, debug);
    const Camera* camera = Camera::Main();
    if (!bot || !camera) return;
    _hfsmData = bot->HFSMAgent.Data;
    std::string text;
    // Runs from the innermost state out through its parents and puts each before the text so far.
    // A state B inside A gives "B 1.5" first, then "A 9.0" on the line above it. The time of each
    // is found under its level.
    for (const sim::HFSMState* state = _hfsmData.CurrentState(); state; state = state->ParentLink.Instance()) {
        const float seconds = _hfsmData.Times.at(size_t(state->Level)).ToFloat();
        text = Format("{0} {1:0.0}", {state->Label, seconds}) + (text.empty() ? "" : "\n") + text;
    }
    const glm::vec3 place = camera->WorldToScreen(Object().transform.Position() + glm::vec3(0.8f, 0.6f, 0));
    // Only a place with positive depth is in front of the camera; for others the screen position
    // would mean nothing.
    if (place.z > 0) gui.Note(gui.FromScreen(place), text);
}

}  // namespace vorlan
