#include "match/flow/LocalMatch.h"

#include "app/EngineDB.h"
#include "engine/objects/AuthoredType.h"
#include "match/flow/GameManager.h"
#include "match/flow/SimRunner.h"

namespace vorlan {

VORLAN_COMPONENT(LocalMatch, SimCallbacks, (pauseBetweenMatches), ())

Routine LocalMatch::CRPlay() {
    EngineDB::Init();
    while (true) {
        setup = sim::PrepareMatch(Request);
        SimStartParameters start;
        start.RuntimeConfig = setup.RuntimeConfig;
        start.SessionConfig = setup.Session;
        start.LocalPlayerCount = int(setup.Players.size());
        SimRunner::StartGame(std::move(start));
        co_await Until(
            [] { return !GameManager::SimRunning() || GameManager::CurrentFrame()->Global().GameState.EndgameSent; });
        if (!GameManager::SimRunning()) co_return;  // somebody left it
        co_await Seconds(pauseBetweenMatches);
        ++Request.Seed;
    }
}

void LocalMatch::OnGameStart(sim::SimGame& game) {
    if (setup.RuntimeConfig.GameConfig.TutorialEnabled()) return;  // there players choose their fighter in the match
    for (int seat = 0; seat < int(setup.Players.size()); ++seat) game.SendPlayerData(seat, setup.PlayerPayload(seat));
}

}  // namespace vorlan
