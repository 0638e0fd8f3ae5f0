/*
 * Shows what a match did to the player's rating: the new number, the gain or loss in its colour,
 * and the progress within the division he had before. The base class does the progress and later
 * reports whether he is the best, which decides between the next division and the sign for the
 * best player.
 */
#include "ui/menu/account/EndGamePlayerSeasonStatistics.h"

#include "engine/objects/AuthoredType.h"

#include <cstdlib>

namespace vorlan {

VORLAN_COMPONENT(EndGamePlayerSeasonStatistics, PlayerSeasonStatistics,
    (newEloText, earnedText, earnedTextFormat, increasedColor, decreasedColor, audioToPlay, nextDivisionWrapper,
        nextDivisionImage, bestPlayerWrapper),
    ())

void EndGamePlayerSeasonStatistics::UpdateValues(int eloAfterCalculation, int eloBeforeCalculation) {
    const int gained = eloAfterCalculation - eloBeforeCalculation;
    newEloText->text = std::to_string(eloAfterCalculation);
    // Sign and amount are separate arguments, so from 1200 to 1180 gives "-" and 20.
    earnedText->text = Format(earnedTextFormat, {gained > 0 ? "+" : "-", std::abs(gained)});
    earnedText->colour = gained > 0 ? increasedColor : decreasedColor;

    const LeaderboardDivision* division = PlayFabManager::Instance()->GetDivision(eloBeforeCalculation, -1);
    if (!division) return;
    // Shows the next division until the answer comes.
    ShowWhatComes(*division, false);
    PlayerSeasonStatistics::UpdateValues(eloBeforeCalculation,
        division->GetDivisionProgression(float(eloAfterCalculation)), audioToPlay ? audioToPlay->Length() : 1,
        PlayFabAccount::Instance().PlayFabId, division,
        [this, division](const accounts::PlayerLeaderboardEntry&, bool isBest) { ShowWhatComes(*division, isBest); });
}

void EndGamePlayerSeasonStatistics::ShowWhatComes(const LeaderboardDivision& division, bool isBest) {
    bestPlayerWrapper->SetActive(isBest);
    nextDivisionWrapper->SetActive(!isBest);
    const LeaderboardDivision* next = PlayFabManager::Instance()->GetNextDivision(division).first;
    if (next) nextDivisionImage->sprite = next->icon;
}

}  // namespace vorlan
