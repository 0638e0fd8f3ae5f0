/*
 * Shows a rating with its division, and the way to the next division as a bar. UpdateStatistic
 * looks the rating up in a profile and passes it to UpdateValues, which shows number and bar at
 * once. The name and icon of the division wait for the best player's entry, because the highest
 * division by rating is followed by ones that go by place. There a further request may replace the
 * division once more.
 */
#include "menu/account/PlayerSeasonStatistics.h"

#include "app/LocalizationManager.h"
#include "app/Numbers.h"
#include "app/OptionalParts.h"
#include "app/Text.h"
#include "engine/objects/AuthoredType.h"
#include "menu/account/FillSlider.h"
#include "menu/account/PlayerProfileSeasonManager.h"
#include "menu/account/TopDivision.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(PlayerSeasonStatistics, Component,
    (debug, statistic, content, header, value, maxValue, icon, nextDivisionImage, percentileSlider), ())

void PlayerSeasonStatistics::UpdateStatistic(const accounts::PlayerProfileModel& profile, int version) {
    // A panel without a statistic's name hides its content and is done.
    SetShown(content, !statistic.empty());
    if (statistic.empty()) return;
    const auto found = std::ranges::find_if(profile.Statistics, [&](const accounts::StatisticModel& entry) {
        return entry.Version == version && EqualsIgnoreCase(entry.Name, statistic);
    });
    // A season without an entry counts as a rating of 0.
    const int rating = found == profile.Statistics.end() ? 0 : found->Value;
    SetSeason(version);
    // The -1 stands for no place, so the rating alone decides.
    UpdateValues(rating, rating, 1, profile.PlayerId, PlayFabManager::Instance()->GetDivision(rating, -1), {});
}

void PlayerSeasonStatistics::SetSeason(int version) {
    // Versions count from 0 and seasons from 1: version 0 looks for "menu.profile.seasons.season1"
    // and, without such a text, puts " 1" after the translated tag.
    const std::string number = std::to_string(version + 1), tag = PlayerProfileSeasonManager::HeaderSeasonTag();
    season = LocalizationManager::GetLocalizedValue(
        tag + number, LocalizationManager::GetLocalizedValue(tag) + " " + number);
    if (header) header->text = season;
}

void PlayerSeasonStatistics::UpdateValues(int rating, int reached, float timeInSeconds, const std::string& playFabId,
    const LeaderboardDivision* division, TopPlayer callback) {
    shownRating = rating;
    if (value) value->text = InThousands(rating);
    // Without a division only the number is shown, and the callback isn't called.
    if (!division) return;
    ShowWayToNext(*division, reached, timeInSeconds);
    SetShown(icon, false);
    // The pointer to the division is kept until the answer comes, so what it points to must live
    // that long.
    PlayFabManager::Instance()->GetGlobalHighestRating(
        true, [=, self = Ref(this)](const accounts::PlayerLeaderboardEntry& best) {
            if (!self) return;
            const LeaderboardDivision* next = PlayFabManager::Instance()->GetNextDivision(*division).first;
            // Places at the top count from the highest division by rating on.
            const bool isBest = next->isPosition && best.PlayFabId == playFabId;
            // This stands at once; the place found below may still replace it.
            self->ShowDivision(isBest ? *next : *division);
            if (next->isPosition) {
                self->ShowWayToNext(*division, reached, timeInSeconds);  // which ends at the best one
                if (!isBest) {
                    // The answer counts only while the same rating is shown, so leafing on to a
                    // season with another rating drops it.
                    FindTopDivision(playFabId, self->shownRating, [self, rating = self->shownRating](const auto& top) {
                        if (self && self->shownRating == rating) self->ShowDivision(top);
                    });
                }
            }
            if (callback) callback(best, isBest);
        });
}

void PlayerSeasonStatistics::ShowDivision(const LeaderboardDivision& division) {
    if (header) header->text = season + ": " + LocalizationManager::GetLocalizedValue(division.name);
    if (icon) icon->sprite = division.icon;
    SetShown(icon, true);
}

void PlayerSeasonStatistics::ShowWayToNext(const LeaderboardDivision& division, int reached, float timeInSeconds) {
    const auto [next, threshold] = PlayFabManager::Instance()->GetNextDivision(division);
    if (maxValue) maxValue->text = InThousands(threshold);
    if (nextDivisionImage) nextDivisionImage->sprite = next->icon;
    // UpdateValues can come here twice for one rating, and two routines would pull at the same
    // slider.
    StopRoutine(filling);
    filling =
        StartRoutine(CRFillSlider(percentileSlider, division.GetDivisionProgression(float(reached)), timeInSeconds));
}

}  // namespace vorlan
