// Into a search for others to fight, and from any match back to the menu.

#include "app/AssetBundleManager.h"
#include "app/LocalizationManager.h"
#include "app/OptionalParts.h"
#include "app/VorlanManager.h"
#include "engine/objects/SceneObject.h"
#include "match/flow/FrameSetup.h"
#include "match/flow/GameManager.h"
#include "match/flow/LoadingScreenManager.h"
#include "match/flow/MatchManager.h"
#include "match/flow/ReachRooms.h"
#include "match/flow/UntilOrAfter.h"
#include "player/account/PlayFabManager.h"
#include "player/rooms/PhotonExtensionMethods.h"

namespace vorlan {

using namespace PhotonExtensionMethods;

// Starts a search for a quick or ranked match, sets it out again when the line breaks, and leads
// back to the menu. Search clears what was under way and hands the routine to SetOut, which keeps
// it in startRoutine so that it can be stopped. OnCancelSearching settles the rating first, then
// lets CRCancelSearching leave the room, shut down the simulation and load the menu. The phase
// tells how far this has come and keeps a new search from starting on the way out.
int MatchManager::PlayerElo() { return PlayFabAccount::Instance().LeaderboardData.RankedElo(); }

void MatchManager::JoinOrCreateQuickMatch() { Search(RoomTypes::QuickMatch); }

void MatchManager::JoinOrCreateRankedMatch() { Search(RoomTypes::RankedMatch); }

void MatchManager::Search(RoomTypes type) {
    if (IsMatchMaking() || IsLeaving()) return;  // the button was pressed twice
    StopStarting();
    ChangeMind();
    roomType = type;
    SetOut(search.CRFindRoom(LineUse::Play));
}

// The old routine is stopped before its handle is overwritten, or nothing here could stop it any
// more.
void MatchManager::SetOut(Routine way) {
    phase = MatchPhase::Searching;
    StopCountdownRoutine();
    search.Stop();
    StopRoutine(startRoutine);
    startRoutine = StartRoutine(std::move(way));
}

// The line has broken, not his wish to fight. Whoever warms up needs none for that.
void MatchManager::SearchOn() {
    if (Realtime().IsReplaced()) return GiveWay();
    if (const auto* root = VorlanManager::Instance(); root && IsWarmingUp())
        root->ShowToast({.text = LocalizationManager::GetLocalizedValue("toasts.room.search_goes_on.text"),
                            .isTrue = [this] { return IsWarmingUp(); }},
            ToastLocation::Top);
    // Unlike Search this leaves roomType alone, so he goes on looking for the same kind of match.
    SetOut(search.CRFindRoom(LineUse::Return));
}

void MatchManager::GiveWay() {
    TellWhyLineEnded();
    OnCancelSearching();
}

// Returns alike when he is in the lobby, when the line is lost and when time runs out, so the
// caller has to look which it was.
Routine MatchManager::CRJoinLobby(CloudRegionCode region, LineUse use) {
    RoomClient& room = Realtime();
    room.LeaveRoom();
    co_await CRReachRooms(Company::People, region, use);
    if (!room.InsideLobby()) room.JoinLobby();
    co_await UntilOrAfter(maxRejoinWaitTime, [&] { return room.InsideLobby() || !room.ConnectedAndReady(); });
}

// Once a match is offered the room counts as full, even with one of two seats taken.
bool MatchManager::RoomIsFull() const {
    return Realtime().OfferedMatch() || GetPlayablePlayerCount() == GetMaxPlayablePlayers(Realtime().CurrentRoom());
}

void MatchManager::OnCancelSearching() {
    if (IsLeaving()) return;
    // Worked out before the rating and the phase are changed below.
    const bool keepsPlace =  // in a match that goes on
        !HasEnded() && LeadsWayBackHere() && FrameSetup::Instance()->FrameData().IsValid();
    if (keepsPlace) rejoin.OnLeft(Realtime().ConnectedAndReady());
    OnDisconnectedUpdateEloRating();
    // Has to follow the rating, since UpdateEloRating sets the phase to Rated and would overwrite
    // this.
    phase = MatchPhase::Leaving;
    newRewards = {};
    // Not kept in startRoutine, because the routine calls StopStarting, which stops whatever is in
    // there.
    StartRoutine(CRCancelSearching(keepsPlace));
}

void MatchManager::GiveUp(const std::string& howItEnded) {
    // The given reason is shown on the panel alone; the toast has its own text.
    if (SnapshotLoading() && roomSnapshotErrorPanel) {
        const std::string text = LocalizationManager::GetLocalizedValue("messages.no_way_back.text");
        SetText(roomSnapshotErrorText, howItEnded.empty() ? text : howItEnded);
        roomSnapshotErrorPanel->SetActive(true);
    } else {
        ShowToast(unableToConnectToRoom);
    }
    OnCancelSearching();
}

// He may still be on his way into a room, and leaves that one too.
Routine MatchManager::CRCancelSearching(bool keepsPlace) {
    SetShown(cancelOverlay, true);
    StopStarting();
    RoomClient& room = Realtime();
    room.LeaveRoom(keepsPlace);
    co_await UntilOrAfter(2, [&] { return room.IsIdle() || room.MayEnterRoom(); });
    ShutdownSim();
    if (auto* screen = LoadingScreenManager::Instance()) screen->StopLoadingScreen();
    co_await CRLoadMenu();
    SetShown(cancelOverlay, false);
    // Set last, after the menu has loaded, so that Search and StartRematch refuse to begin until
    // then.
    phase = MatchPhase::None;
    roomType = RoomTypes::None;
}

void MatchManager::StopStarting() {
    rematch.Forget();
    StopCountdownRoutine();
    search.Stop();
    StopRoutine(startRoutine);
    StopRoutine(timeOutRoutine);
    for (const auto& overlay : {loadingOverlay, roomSnapshotOverlay}) SetShown(overlay, false);
}

Routine MatchManager::CRLoadMenu() {
    const VorlanManager& root = *VorlanManager::Instance();
    // Without a menu to go back to, the game quits.
    if (root.MenuConfig.menuScene.empty()) co_return Engine::Current().Quit();
    if (root.InMenuScene()) co_return CancelSceneLoad();  // an arena may be on its way
    AssetBundleManager& content = *AssetBundleManager::Instance();
    const bool isComplete = content.AllBundlesLoaded();  // or else a lesson was played before the rest was there
    if (!isComplete) content.ResetNonTutorialBundles();
    // Stays empty if no scene is handed over, hence the check before waiting for it.
    std::shared_ptr<SceneLoad> load;
    co_await content.CRLoadSceneAsync(isComplete ? root.MenuConfig.menuScene : content.splashScreenScene,
        [&load](const auto& scene) { load = scene; });
    if (load) co_await load;
    if (isComplete) co_return;
    // The splash screen has taken over by now, so the overlay goes before the wait for the menu,
    // not after it as in CRCancelSearching.
    SetShown(cancelOverlay, false);
    co_await Until([] { return VorlanManager::Instance()->InMenuScene(); });
}

}  // namespace vorlan
