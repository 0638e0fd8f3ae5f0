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

static int CurrentSeason() {
    const auto& profile = PlayFabAccount::Instance().PlayerProfile;
    if (!profile || profile->Statistics.empty()) return 0;
    return std::ranges::max(profile->Statistics, {}, &accounts::StatisticModel::Version).Version;
}

void EndGamePlayerSeasonStatistics::UpdateValues(int eloAfterCalculation, int eloBeforeCalculation) {
    SetSeason(CurrentSeason());
    const int gained = eloAfterCalculation - eloBeforeCalculation;
    newEloText->text = InThousands(eloAfterCalculation);
    earnedText->text = gained == 0 ? "" : Format(earnedTextFormat, {gained > 0 ? "+" : "-", std::abs(gained)});
    earnedText->colour = gained > 0 ? increasedColor : decreasedColor;

    const LeaderboardDivision* division = PlayFabManager::Instance()->GetDivision(eloBeforeCalculation, -1);
    if (!division) return;
    ShowWhatComes(false);
    PlayerSeasonStatistics::UpdateValues(eloBeforeCalculation, eloAfterCalculation,
        audioToPlay ? audioToPlay->Length() : 1, PlayFabAccount::Instance().PlayFabId, division,
        [this](const accounts::PlayerLeaderboardEntry& best, bool isBest) {
            ShowWhatComes(isBest && best.StatValue > 0);
        });
}

void EndGamePlayerSeasonStatistics::ShowWhatComes(bool isBest) {
    bestPlayerWrapper->SetActive(isBest);
    nextDivisionWrapper->SetActive(!isBest);
}

}  // namespace vorlan
