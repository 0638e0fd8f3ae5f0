#include "match/flow/GameManager.h"

#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/SceneLoad.h"
#include "match/flow/SimRunner.h"

namespace vorlan {

VORLAN_COMPONENT(GameManager, Component, (), ())

static const sim::GameState& State() { return GameManager::CurrentFrame()->Global().GameState; }

void GameManager::OnStart() { VorlanManager::UpdateGamepadInputSettings(true); }

sim::SimGame* GameManager::Game() {
    const SimRunner* runner = SimRunner::Default();
    return runner ? runner->Game() : nullptr;
}

sim::Frame* GameManager::CurrentFrame() { return &static_cast<sim::Frame&>(Game()->Current()); }

sim::GameTypes GameManager::CurrentGameType() { return State().GameType()->GetGameType(); }

float GameManager::TimeLeft() { return State().TimeLeft.ToFloat(); }
float GameManager::EndgameTimeLeft() { return State().EndgameTimeLeft.ToFloat(); }
sim::Fixed GameManager::MatchTime() { return State().Time; }

std::vector<int> GameManager::Teams() {
    std::vector<int> teams;
    for (int i = 0; i < State().TeamsCount; ++i) {
        const sim::TeamData& team = State().Teams[size_t(i)];
        if (team.IsFilled()) teams.push_back(team.TeamId);
    }
    return teams;
}

bool GameManager::IsLocalPlayer(const sim::Character* character) {
    if (!character || !SimRunning() || character->CharacterInfo.CharacterBotInfo.IsBot) return false;
    const sim::SimPlayerRef player = character->Fields.Player;
    return !player.IsNone() && Game()->IsLocalPlayer(player.Seat());
}

const sim::Character* GameManager::GetLocalPlayer() {
    if (!SimRunning()) return nullptr;
    for (const sim::Character& character : std::as_const(*CurrentFrame()).GetAllCharacters()) {
        if (IsLocalPlayer(&character)) return &character;
    }
    return nullptr;
}

bool GameManager::AllLocalCharactersDead() {
    for (const sim::Character& character : std::as_const(*CurrentFrame()).GetAllCharacters()) {
        if (IsLocalPlayer(&character) && !character.CharacterInfo.GeneralInfo.IsGameOver) return false;
    }
    return true;
}

const sim::Character* GameManager::GetPlayerByIndex(int roomIndex) {
    for (const sim::Character& character : std::as_const(*CurrentFrame()).GetAllCharacters()) {
        if (character.CharacterInfo.GeneralInfo.RoomIndex == roomIndex) return &character;
    }
    return nullptr;
}

bool GameManager::LocalPlayerHasWon(const sim::EventGameEnded& event) {
    if (!SimRunning()) return false;
    const sim::Frame& frame = *CurrentFrame();
    for (sim::EntityRefCharacter member : sim::GetTeamData(frame, event.GameEndData).Characters) {
        if (IsLocalPlayer(frame.GetCharacter(member))) return true;
    }
    return false;
}

void GameManager::LeaveMatch() { LeaveMatch("Menu"); }

void GameManager::LeaveMatch(std::string sceneToGo) {
    if (!IsLeaving()) leaveRoutine = StartRoutine(CRLeaveMatch(std::move(sceneToGo)));
}

Routine GameManager::CRLeaveMatch(std::string sceneToGo) {
    co_await NextFrame();
    if (SimRunner::Default()) {
        SimRunner::ShutdownAll();
        co_await Seconds(1);
    }
    co_await LoadSceneAsync(sceneToGo);
}

}  // namespace vorlan
