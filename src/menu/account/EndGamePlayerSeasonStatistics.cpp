/*
 * Shows the new rating after a match, the signed change, and a bar that moves from the old rating
 * to the new one. The bar first moves within the division of the old rating. If the new rating
 * belongs to another division, a routine waits for that movement to end and then shows the new
 * one.
 */
#include "menu/account/EndGamePlayerSeasonStatistics.h"

#include "app/Numbers.h"
#include "engine/objects/AuthoredType.h"

#include <algorithm>
#include <cstdlib>

namespace vorlan {

VORLAN_COMPONENT(EndGamePlayerSeasonStatistics, PlayerSeasonStatistics,
    (newEloText, earnedText, earnedTextFormat, increasedColor, decreasedColor, audioToPlay, nextDivisionWrapper,
        bestPlayerWrapper),
    ())

void EndGamePlayerSeasonStatistics::UpdateValues(int eloAfterCalculation, int eloBeforeCalculation) {
    const int season = LeaderboardData::CurrentSeason();
    SetSeason(season);
    // The callback keeps the season and ratings of this call. When account data arrives and the
    // season is still the same, it does nothing; otherwise the whole display is filled again with
    // the same two ratings.
    accountRead = PlayFabManager::Instance()->OnAccountInfoRetrieved.Add([=, this] {
        if (LeaderboardData::CurrentSeason() != season)
            UpdateValues(eloAfterCalculation, eloBeforeCalculation);  // it has just begun
    });
    const int gained = eloAfterCalculation - eloBeforeCalculation;
    newEloText->text = InThousands(eloAfterCalculation);
    // From 100 to 92 the default format gives "(-8)". A change of 0 takes the minus sign and the
    // colour of a loss.
    earnedText->text = Format(earnedTextFormat, {gained > 0 ? "+" : "-", std::abs(gained)});
    earnedText->colour = gained > 0 ? increasedColor : decreasedColor;

    const LeaderboardDivision* division = PlayFabManager::Instance()->GetDivision(eloBeforeCalculation, -1);
    if (!division) return;
    ShowWay(eloBeforeCalculation, eloAfterCalculation, *division);
    // A routine left from an earlier call would later put its own division over this one.
    StopRoutine(movingOn);
    movingOn = StartRoutine(CRShowNewDivision(eloAfterCalculation, *division));
}

float EndGamePlayerSeasonStatistics::TimeOnTheWay() const { return audioToPlay ? audioToPlay->Length() : 1; }

void EndGamePlayerSeasonStatistics::ShowWay(int from, int to, const LeaderboardDivision& division) {
    // The next division is shown until the answer says that the player is the best, with a rating
    // above 0.
    ShowWhatComes(false);
    PlayerSeasonStatistics::UpdateValues(from, to, TimeOnTheWay(), PlayFabAccount::Instance().PlayFabId, &division,
        [this](const accounts::PlayerLeaderboardEntry& best, bool isBest) {
            ShowWhatComes(isBest && best.StatValue > 0);
        });
}

// Once the bar has reached the end of the last one, or has lost all of it.
Routine EndGamePlayerSeasonStatistics::CRShowNewDivision(int rating, const LeaderboardDivision& last) {
    constexpr float TimeToSeeTheEnd = 0.6f;
    const LeaderboardDivision* division = PlayFabManager::Instance()->GetDivision(rating, -1);
    // Addresses are compared, not contents. The reference is also used after the wait, so the old
    // division must stay in place until then.
    if (!division || division == &last) co_return;
    // Without a sound this is 1 + 0.6 = 1.6 seconds.
    co_await Seconds(TimeOnTheWay() + TimeToSeeTheEnd);
    // Falling into a lower division is shown without a cheer.
    if (division->min > last.min) VorlanManager::PlayAudio("event:/crowd/cheer", this);
    // Both ends are the same rating, as the movement has already been shown.
    ShowWay(rating, rating, *division);
}

void EndGamePlayerSeasonStatistics::ShowWhatComes(bool isBest) {
    bestPlayerWrapper->SetActive(isBest);
    nextDivisionWrapper->SetActive(!isBest);
}

}  // namespace vorlan
