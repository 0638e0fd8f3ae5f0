/*
 * Offers the regions in a dropdown, shows the player's rating and passes on his wish for a ranked
 * or quick match to the starting overlay. The list is made anew whenever the screen is enabled,
 * while each frame compares the shown region with the one where a search would take place. A
 * choice goes to LobbyManager, and the dropdown follows once the region of searches has changed.
 */
#include "menu/home/GameModeSelectScreen.h"

#include "app/LocalizationManager.h"
#include "app/Numbers.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "menu/lobby/LobbyManager.h"
#include "player/account/PlayFabManager.h"
#include "player/rooms/PhotonExtensionMethods.h"
#include "player/rooms/RealtimeServices.h"
#include "player/rooms/RegionConnection.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(GameModeSelectScreen, Component,
    (debug, toHideInSingleplayer, toHideInMultiplayer, rankedElo, startingOverlay, serverSelectKeyPrefix,
        serverSelectDropdown),
    (OnRegionSelectedClick, OnRankedClick, OnQuickMatchClick))

void GameModeSelectScreen::OnEnable() {
    // Options are added in this same order, since the dropdown's number is used as an index into
    // regions.
    regions = OfferedRegions();
    std::vector<DropdownOption> options;
    for (const CloudRegionCode region : regions) {
        const std::string code(EnumName(region));
        options.push_back({LocalizationManager::GetLocalizedValueWithPrefix(serverSelectKeyPrefix, code, code), {}});
    }
    serverSelectDropdown->SetOptions(std::move(options));
    UpdateServerSelect();
    // Meanwhile a new season may have begun, and he meets others by his rating.
    if (PlayFabManager::Instance()->LoggedIn()) PlayFabManager::Instance()->UpdateLeaderboard(true);
}

// Where he will meet strangers. He may have been to a friend's room elsewhere since he chose.
static CloudRegionCode RegionOfSearches() {
    const CloudRegionCode chosen = RealtimeServices::Current().chosenRegion;
    return chosen == CloudRegionCode::none ? PhotonExtensionMethods::Realtime().CurrentRegion() : chosen;
}

void GameModeSelectScreen::UpdateServerSelect() {
    shownRegion = RegionOfSearches();
    // A region that isn't offered leaves the dropdown as it was. It is still remembered as shown,
    // so OnFrame doesn't try again in each frame.
    const auto shown = std::ranges::find(regions, shownRegion);
    if (shown != regions.end()) serverSelectDropdown->SetValue(int(shown - regions.begin()), false);
}

void GameModeSelectScreen::OnFrame() {
    if (shownRegion != RegionOfSearches()) UpdateServerSelect();
    if (rankedElo) rankedElo->text = InThousands(PlayFabAccount::Instance().LeaderboardData.RankedElo());
    for (const Ref<SceneObject>& object : toHideInSingleplayer) object->SetActive(VorlanManager::onlineMode);
    for (const Ref<SceneObject>& object : toHideInMultiplayer) object->SetActive(!VorlanManager::onlineMode);
}

void GameModeSelectScreen::OnRegionSelectedClick(int option) {
    // A negative option turns into a huge number here, so one comparison keeps out both ends.
    if (size_t(option) >= regions.size()) return;
    LobbyManager::Instance()->SwitchToRegion(regions[size_t(option)], {});
}

void GameModeSelectScreen::OnRankedClick() { startingOverlay->JoinRankedMatch(); }

void GameModeSelectScreen::OnQuickMatchClick() { startingOverlay->JoinQuickMatch(); }

}  // namespace vorlan
