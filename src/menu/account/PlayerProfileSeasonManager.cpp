/*
 * Shows a player's ranked statistics for one season at a time and, if wanted, a list of the
 * earlier ones. UpdateSeason keeps a copy of the profile and finds its lowest and highest version;
 * the buttons then move `currentVersion` between these two.
 */
#include "menu/account/PlayerProfileSeasonManager.h"

#include "engine/objects/AuthoredType.h"
#include "menu/account/PlayerProfileManager.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(PlayerProfileSeasonManager, Component,
    (debug, headerSeasonTag, singleRanked, coopRanked, showAllSeasons, seasonElementWrapper, seasonElement, backButton,
        nextButton),
    (OnBackClicked, OnNextClicked))

std::string PlayerProfileSeasonManager::HeaderSeasonTag() {
    const PlayerProfileManager* shown = PlayerProfileManager::Instance();
    // Works without a profile page too, with the same key that `headerSeasonTag` has by default.
    return shown && shown->playerSeasons ? shown->playerSeasons->headerSeasonTag : "menu.profile.seasons.season";
}

void PlayerProfileSeasonManager::UpdateSeason(const accounts::PlayerProfileModel& newProfile) {
    profile = newProfile;
    // The iterators point into the member, so the copy above must come first. For an empty list
    // both are the end and must not be read, hence the checks below.
    const auto [lowest, highest] =
        std::ranges::minmax_element(profile.Statistics, {}, &accounts::StatisticModel::Version);
    const bool isEmpty = profile.Statistics.empty();
    lowestVersion = isEmpty ? 0 : lowest->Version;
    highestVersion = isEmpty ? 0 : highest->Version;
    UpdateSeasons(highestVersion);
    if (showAllSeasons) ShowAllSeasons();
}

void PlayerProfileSeasonManager::UpdateSeasons(int version) {
    currentVersion = version;
    for (const auto& panel : {singleRanked, coopRanked})
        if (panel) panel->UpdateStatistic(profile, version);
    UpdateButtons();
}

void PlayerProfileSeasonManager::ShowAllSeasons() {
    for (SceneObject* old : seasonElementWrapper->Children()) Destroy(old);
    // The highest version is left out, as the panels open with it. Versions 3 to 6 give rows for
    // 5, 4 and 3; a single version gives none.
    for (int version = highestVersion - 1; version >= lowestVersion; --version) {
        SceneObject& season = Instantiate(*seasonElement, seasonElementWrapper.Get());
        season.SetActive(true);
        season.GetComponent<PlayerSeasonStatistics>()->UpdateStatistic(profile, version);
    }
}

void PlayerProfileSeasonManager::UpdateButtons() {
    if (backButton) backButton->interactable = lowestVersion < currentVersion;
    if (nextButton) nextButton->interactable = currentVersion < highestVersion;
}

void PlayerProfileSeasonManager::OnBackClicked() {
    // The limits are checked here as well as on the buttons, so a click at the end can't leave the
    // range.
    if (currentVersion != lowestVersion) UpdateSeasons(currentVersion - 1);
}

void PlayerProfileSeasonManager::OnNextClicked() {
    if (currentVersion != highestVersion) UpdateSeasons(currentVersion + 1);
}

}  // namespace vorlan
