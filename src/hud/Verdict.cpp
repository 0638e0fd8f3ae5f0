/*
 * Puts into words why a match ended as it did, reading a frame without changing it. WhatDecided
 * asks WhoHasLeft first; if that has nothing to tell and no time is left, it measures the winner
 * against the other living teams and names the first reason that holds. An empty string means that
 * there is nothing to say.
 */
#include "hud/Verdict.h"

#include "app/LocalizationManager.h"
#include "app/Text.h"
#include "hud/CharacterPortrait.h"
#include "match/flow/GameManager.h"
#include "match/flow/MatchManager.h"
#include "sim/frame/AbstractGameType.h"

namespace vorlan {

// No bot takes the place of whoever has given up. A ranked match that one has won belongs to whoever stayed all the same.
static bool HasLeftTheWin(const sim::Character& character) {
    const sim::CharacterInfo& info = character.CharacterInfo;
    const MatchManager* match = MatchManager::Instance();
    const bool isRanked = match && match->IsRankedMatch();
    // Where ExecuteHFSM is off, the player counts as gone in any match. In a ranked one it is
    // enough that he isn't game over yet, even while a bot plays on.
    return !info.CharacterBotInfo.ExecuteHFSM || (isRanked && !info.GeneralInfo.IsGameOver);
}

std::string WhoHasLeft(const sim::Frame& frame) {
    // A match set up with bots names no leavers, whatever its characters look like.
    if (!frame.RuntimeConfig().GameConfig.Bots.empty()) return "";
    std::vector<std::string> left;
    for (const sim::Character& character : frame.GetAllCharacters()) {
        const bool isReplaced = !character.Fields.Player.IsNone() && character.CharacterInfo.CharacterBotInfo.IsBot &&
                                !GameManager::IsLocalPlayer(&character);  // whoever reads this has only been late
        if (isReplaced && HasLeftTheWin(character)) left.push_back(NameOf(frame.GetPlayerConfig(character)));
    }
    if (left.empty()) return "";
    if (left.size() > 1) return LocalizationManager::GetLocalizedValue("match.decided.all_left");
    return LocalizationManager::FormatLocalizedValue("match.decided.left", {left[0]});
}

static std::string WhatDecidedOnTime(const sim::Frame& frame) {
    const sim::GameState& state = frame.Global().GameState;
    const bool doFallsCount = state.GameType()->GetGameType() == sim::GameTypes::Time;
    const sim::TeamData& winner = state.GameType()->GetWinningTeam(frame);
    const sim::TeamScore score = GetScore(frame, winner, doFallsCount);
    // With no other living team to compare, all three stay true and the answer is knockouts.
    bool hasMorePoints = true, hasMoreDamage = true, hasMostKnockouts = true;
    for (const sim::TeamData& other : state.Teams) {
        if (!other.IsFilled() || !other.TeamAlive || other.TeamId == winner.TeamId) continue;
        const sim::TeamScore others = GetScore(frame, other, doFallsCount);
        hasMorePoints &= score.Points > others.Points;
        hasMoreDamage &= score > others;
        hasMostKnockouts &= GetTotalKills(frame, winner) >= GetTotalKills(frame, other);
    }
    // The weakest lead is asked about first. Points 5 against 5 with the score still greater give
    // damage, a score that isn't greater gives seat. With more points, 3 kills against 3 are still
    // knockouts, 2 against 3 are falls.
    const char* reason = !hasMoreDamage ? "seat" : !hasMorePoints ? "damage" : hasMostKnockouts ? "knockouts" : "falls";
    return LocalizationManager::GetLocalizedValue(std::string("match.decided.") + reason);
}

std::string WhatDecided(const sim::Frame& frame) {
    const std::string left = WhoHasLeft(frame);
    return !left.empty() || frame.Global().GameState.TimeLeft > 0 ? left : WhatDecidedOnTime(frame);
}

}  // namespace vorlan
