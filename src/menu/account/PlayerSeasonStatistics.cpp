#include "menu/account/PlayerSeasonStatistics.h"
#include "app/OptionalParts.h"

#include "app/LocalizationManager.h"
#include "app/Numbers.h"
#include "app/Text.h"
#include "engine/objects/AuthoredType.h"
#include "menu/account/FillSlider.h"
#include "menu/account/PlayerProfileSeasonManager.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(PlayerSeasonStatistics, Component,
    (debug, statistic, content, header, value, maxValue, icon, nextDivisionImage, percentileSlider), ())

void PlayerSeasonStatistics::UpdateStatistic(const accounts::PlayerProfileModel& profile, int version) {
    SetShown(content, !statistic.empty());
    if (statistic.empty()) return;
    const auto found = std::ranges::find_if(profile.Statistics, [&](const accounts::StatisticModel& entry) {
        return entry.Version == version && EqualsIgnoreCase(entry.Name, statistic);
    });
    const int rating = found == profile.Statistics.end() ? 0 : found->Value;
    ShowHeader(version);
    const LeaderboardDivision* division = PlayFabManager::Instance()->GetDivision(rating, -1);
    const float progression = division && rating > 0 ? division->GetDivisionProgression(float(rating)) : 0;
    UpdateValues(rating, progression, 1, profile.PlayerId, division, {});
}

void PlayerSeasonStatistics::ShowHeader(int version) {
    if (!header) return;
    const std::string season = std::to_string(version + 1), tag = PlayerProfileSeasonManager::HeaderSeasonTag();
    header->text = LocalizationManager::GetLocalizedValue(
        tag + season, LocalizationManager::GetLocalizedValue(tag) + " " + season);
}

void PlayerSeasonStatistics::UpdateValues(int rating, float progression, float timeInSeconds,
    const std::string& playFabId, const LeaderboardDivision* division, TopPlayer callback) {
    StopRoutine(filling);
    filling = StartRoutine(CRFillSlider(percentileSlider, progression, timeInSeconds));
    if (value) value->text = InThousands(rating);
    if (!division) return;
    if (maxValue) maxValue->text = InThousands(division->End());
    const LeaderboardDivision* next = PlayFabManager::Instance()->GetNextDivision(*division).first;
    if (nextDivisionImage && next) nextDivisionImage->sprite = next->icon;
    SetShown(icon, false);
    PlayFabManager::Instance()->GetGlobalHighestRating(
        true, [self = Ref(this), division, playFabId, callback](const accounts::PlayerLeaderboardEntry& best) {
            if (!self) return;
            const bool isBest = best.PlayFabId == playFabId;
            self->ShowIcon(*division, isBest);
            if (callback) callback(best, isBest);
        });
}

// The best player of all stands already where the next division begins.
void PlayerSeasonStatistics::ShowIcon(const LeaderboardDivision& division, bool isBest) {
    if (!icon) return;
    const LeaderboardDivision* next = PlayFabManager::Instance()->GetNextDivision(division).first;
    icon->sprite = isBest && next ? next->icon : division.icon;
    icon->Object().SetActive(true);
}

}  // namespace vorlan
