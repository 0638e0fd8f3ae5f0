/*
 * Plays matches at this device one after another. StartMatch turns the request into a setup, has
 * the views loaded in a routine and then starts the simulation. OnGameStart sends in the data of
 * the players and begins to wait for the end, after which PlayNext starts the whole round again. A
 * recorded match goes straight to the simulation and is followed by none.
 */
#include "match/flow/LocalMatch.h"

#include "app/EngineDB.h"
#include "engine/objects/AuthoredType.h"
#include "match/flow/GameManager.h"
#include "match/flow/MatchManager.h"
#include "match/flow/MatchViews.h"
#include "match/flow/SimRunner.h"

#include <numeric>

namespace vorlan {

VORLAN_COMPONENT(LocalMatch, SimCallbacks, (pauseBetweenMatches), ())

void LocalMatch::OnStart() {
    // MatchManager sets this when a room is joined; then the match comes from the room, and none
    // may be started here.
    if (MatchManager::SkipSimLocalDebugger) return SetEnabled(false);
    EngineDB::Init();
    StartMatch();
}

void LocalMatch::StartMatch() {
    if (Recorded) return void(SimRunner::StartGame(*Recorded));
    // Kept in a member, because the routine and OnGameStart still read it after this method has
    // returned.
    setup = sim::PrepareMatch(Request);
    SimStartParameters start;
    start.RuntimeConfig = setup.RuntimeConfig;
    start.SessionConfig = setup.Session;
    if (auto* match = MatchManager::Instance(); match && !setup.Players.empty()) match->playerConfig = setup.Players[0];
    start.LocalSeats.resize(setup.Players.size());
    // Seats are the indices of the players in the setup: two players get the seats 0 and 1.
    // OnGameStart counts on the same numbers.
    std::iota(start.LocalSeats.begin(), start.LocalSeats.end(), 0);
    // Otherwise a load still under way would start its match on top of the new one.
    StopRoutine(loading);
    loading = StartRoutine(CRStartGame(std::move(start)));
}

Routine LocalMatch::CRStartGame(SimStartParameters start) {
    std::vector<sim::PlayerConfig> players;
    for (const sim::RuntimePlayer& player : setup.Players) players.push_back(player.PlayerConfig);
    co_await CRLoadMatchViews(start.RuntimeConfig, std::move(players));
    SimRunner::StartGame(std::move(start));
}

void LocalMatch::OnGameStart(sim::SimGame& game) {
    StopRoutine(nextMatch);  // this one may have been started by others
    if (Recorded) return;
    nextMatch = StartRoutine(CRNextMatch());
    if (setup.RuntimeConfig.GameConfig.TutorialEnabled()) return;  // there players choose their fighter in the match
    for (int seat = 0; seat < int(setup.Players.size()); ++seat) game.SendPlayerData(seat, setup.PlayerPayload(seat));
}

Routine LocalMatch::CRNextMatch() {
    // Either a left match or its end stops the wait. SimRunning is asked first, so that the frame
    // is read while there is a match.
    co_await Until(
        [] { return !GameManager::SimRunning() || GameManager::CurrentFrame()->Global().GameState.EndgameSent; });
    if (!GameManager::SimRunning()) co_return;  // somebody left it
    co_await Seconds(pauseBetweenMatches);
    PlayNext();
}

void LocalMatch::PlayNext() {
    // The rest of the request stays, so the matches differ by their seed.
    ++Request.Seed;
    StartMatch();
}

}  // namespace vorlan
