/*
 * Shows one leaderboard at a time, along with the player's own record. The toggles, OnEnable and
 * OnFrame all lead to GetLeaderboard, which logs in if needed and then sends two requests, one for
 * the rows and one for the player's own place. Their answers may come late and in any order, so
 * each is checked against a name: loadingLeaderboard for rows and errors, shownLeaderboard for the
 * player's place. A failed load is tried again for as long as its board is still wanted.
 */
#include "menu/account/LeaderboardController.h"

#include "app/LocalizationManager.h"
#include "app/OptionalParts.h"
#include "app/Text.h"
#include "engine/objects/AuthoredType.h"
#include "match/flow/ReachRooms.h"
#include "player/rooms/PhotonExtensionMethods.h"

#include <utility>

namespace vorlan {

using PhotonExtensionMethods::Realtime;

VORLAN_COMPONENT(LeaderboardController, Component,
    (debug, loadMask, errorLoadingLeaderboard, nobody, globalButton, localButton, localButtonText, leaderboard,
        playerRecord, gap, leaderboardRecord),
    (OnGlobalToggle, OnLocalToggle))

// The board of the world needs no connection to a region, so it stands at once.
void LeaderboardController::OnEnable() {
    // If the local board was selected before, OnFrame now takes the region for another one and
    // loads its board again.
    shownRegion = CloudRegionCode::none;
    if (selectedLeaderboard != LeaderboardTypes::Local) OnShowGlobalLeaderboard();
    if (!Realtime().InRoom()) StartRoutine(CRReachRooms(Company::People, CloudRegionCode::none, LineUse::Return));
}

// The region has a name, and a board, once the player is connected to one.
void LeaderboardController::OnFrame() {
    const bool isConnected = HasLineTo(CloudRegionCode::none);
    localButton->Object().SetActive(isConnected);
    if (selectedLeaderboard == LeaderboardTypes::Local && Realtime().IsIdle()) {  // he may play on another device
        globalButton->SetIsOn(true);
        localButton->SetIsOn(false);
    }
    if (!isConnected) return;
    const std::string region(EnumName(Realtime().CurrentRegion()));
    localButtonText->text = ToUpper(LocalizationManager::GetLocalizedValueWithPrefix("menu.region", region, region));
    // OnShowLocalLeaderboard stores the region, so a change of region loads the board once and not
    // in every frame.
    const bool isAnother = shownRegion != Realtime().CurrentRegion();
    if (selectedLeaderboard == LeaderboardTypes::Local && isAnother) OnShowLocalLeaderboard();
}

void LeaderboardController::OnGlobalToggle(bool isOn) {
    if (isOn) OnShowGlobalLeaderboard();
}

void LeaderboardController::OnLocalToggle(bool isOn) {
    if (isOn) OnShowLocalLeaderboard();
}

void LeaderboardController::OnShowGlobalLeaderboard() {
    selectedLeaderboard = LeaderboardTypes::Global;
    GetLeaderboard(PlayFabManager::Instance()->globalLeaderboard);
}

void LeaderboardController::OnShowLocalLeaderboard() {
    selectedLeaderboard = LeaderboardTypes::Local;
    shownRegion = Realtime().CurrentRegion();
    const std::string region(EnumName(shownRegion));
    PlayFabAccount::Instance().LeaderboardData.UpdateLocalStatistics(region);  // the player is looked for here, too
    const RegionLeaderboard* local = PlayFabManager::Instance()->GetRegionLeaderboard(region);
    GetLeaderboard(local ? local->leaderboard : "");
}

void LeaderboardController::GetLeaderboard(const std::string& name) {
    // From here on, rows and errors for any other name are dropped, even if their requests are
    // still on the way.
    loadingLeaderboard = name;
    PlayFabManager& backend = *PlayFabManager::Instance();
    auto fail = [self = Ref(this), name](const accounts::Error& error) {
        if (self && self->loadingLeaderboard == name) self->ShowError(error);
    };
    if (!backend.LoggedIn()) {
        return backend.AnonymousLogin(
            [self = Ref(this), name] {
                // The login may take a while. The board is asked for again only if no other has
                // been chosen meanwhile.
                if (self && self->loadingLeaderboard == name) self->GetLeaderboard(name);
            },
            fail);
    }
    // While the error is shown, a new try runs without the load mask.
    loadMask->SetActive(!errorLoadingLeaderboard->IsActive());
    // Rows of another board go at once, while rows of the same board stay until ShowRows fills
    // them again. The name has to be stored before GetPlayerStatistic is called, whose answer is
    // checked against it.
    const bool isAnother = std::exchange(shownLeaderboard, name) != name;
    for (SceneObject* row : isAnother ? leaderboard->Children() : std::vector<SceneObject*>()) Destroy(row);
    // Both places belong to earlier answers; kept, they could show a gap between places on two
    // different boards.
    lastPlace = ownPlace = std::nullopt;
    SetShown(nobody, false);
    ShowGap();
    constexpr int Rows = 100;
    backend.GetLeaderboard(
        name, Rows,
        [self = Ref(this), name](const accounts::GetLeaderboardResult& result) {
            if (self) self->ShowRows(name, result);
        },
        fail);
    GetPlayerStatistic(name);
}

void LeaderboardController::GetPlayerStatistic(const std::string& name) {
    if (!playerRecord) return;
    const std::string& own = PlayFabAccount::Instance().PlayFabId;
    PlayFabManager::Client().Call(
        accounts::GetLeaderboardAroundPlayerRequest{.PlayFabId = own, .StatisticName = name, .MaxResultsCount = 1},
        [self = Ref(this), own, name](const accounts::GetLeaderboardResult& result) {
            // loadingLeaderboard wouldn't do here, as ShowRows clears it when the rows come first.
            if (!self || self->shownLeaderboard != name) return;
            for (const accounts::PlayerLeaderboardEntry& entry : result.Leaderboard) {
                if (entry.PlayFabId != own) continue;
                self->playerRecord->Initialise(entry);
                if (LeaderboardRecord::HasPlace(entry)) self->ownPlace = entry.Position;
                PlayFabManager& backend = *PlayFabManager::Instance();
                const bool isRating = name == backend.globalLeaderboard;
                // The service holds another rating than the game does, so the game's own has to be
                // brought up to date.
                if (isRating && entry.StatValue != backend.Account.LeaderboardData.RankedElo())
                    backend.UpdateLeaderboard(true);  // a new season has begun meanwhile
            }
            self->ShowGap();
        });
}

// A newer request may have overtaken this answer. Rows that stand already are filled anew, so that keys find the one where
// they left it.
void LeaderboardController::ShowRows(const std::string& name, const accounts::GetLeaderboardResult& result) {
    if (name != loadingLeaderboard) return;
    const std::vector<SceneObject*> rows = leaderboard->Children();
    size_t used = 0;
    for (const accounts::PlayerLeaderboardEntry& entry : result.Leaderboard) {
        if (!LeaderboardRecord::HasPlace(entry)) continue;
        // With three rows standing and five entries, three rows are filled again and two are
        // copied. With two entries, the third row is destroyed after the loop.
        SceneObject& row = used < rows.size() ? *rows[used] : Instantiate(*leaderboardRecord, leaderboard.Get());
        ++used;
        row.SetActive(true);
        row.GetComponent<LeaderboardRecord>()->Initialise(entry);
        if (playerRecord && entry.PlayFabId == PlayFabAccount::Instance().PlayFabId) playerRecord->Initialise(entry);
        // The last entry with a place decides, so the entries have to come in order of place.
        lastPlace = entry.Position;
    }
    for (; used < rows.size(); ++used) Destroy(rows[used]);
    // Nothing is awaited any more, which also ends a pending CRLoadAgain for this board.
    loadingLeaderboard.clear();
    loadMask->SetActive(false);
    errorLoadingLeaderboard->SetActive(false);
    SetShown(nobody, !lastPlace);
    ShowGap();
}

// Places count from 0. With a last row at 99, a player at 100 follows directly and no gap is
// shown; at 101 somebody stands between. Until both answers are there, the gap stays hidden.
void LeaderboardController::ShowGap() { SetShown(gap, lastPlace && ownPlace && *ownPlace > *lastPlace + 1); }

void LeaderboardController::ShowError(const accounts::Error& error) {
    loadMask->SetActive(false);
    errorLoadingLeaderboard->SetActive(true);
    ::vorlan::LogError("The leaderboard can't be loaded: {0}", error.GenerateErrorReport());
    // loadingLeaderboard keeps its name after an error, and CRLoadAgain uses that to see whether
    // the board is still wanted.
    StartRoutine(CRLoadAgain(loadingLeaderboard));
}

// The name is taken by value because the routine outlives this call, and loadingLeaderboard may
// change during the wait.
Routine LeaderboardController::CRLoadAgain(std::string name) {
    co_await RealSeconds(PlayFabManager::Instance()->poolingRate);
    if (loadingLeaderboard == name) GetLeaderboard(name);
}

}  // namespace vorlan
