#include "match/flow/Rejoin.h"

#include "app/LocalizationManager.h"
#include "app/VorlanManager.h"
#include "match/flow/FrameSetup.h"
#include "match/flow/MatchManager.h"
#include "match/flow/UntilOrAfter.h"
#include "player/account/PlayFabManager.h"
#include "player/rooms/MatchmakingPhotonConnecter.h"
#include "player/rooms/PhotonExtensionMethods.h"

#include <algorithm>

namespace vorlan {

using PhotonExtensionMethods::Realtime;

std::string Rejoin::HowItEnded(const RoomInfo* room) {
    const std::string winners = PhotonExtensionMethods::GetWinners(room);
    const char* key = winners.empty() ? "messages.no_way_back.over" : "messages.no_way_back.winners";
    return LocalizationManager::FormatLocalizedValue(key, {winners});
}

static void TellEnd(const RoomInfo* room) {
    const auto isInMenu = [] { return VorlanManager::Instance()->InMenuScene(); };
    VorlanManager::Instance()->ShowToast({.text = Rejoin::HowItEnded(room), .isTrue = isInMenu}, ToastLocation::Top);
}

// In the menu; what is offered may be over at any moment.
Routine Rejoin::CRCheckRoomRejoinable() {
    constexpr double Patience = 30;  // seconds in which other news wait for an answer
    const FrameTime& time = Engine::Current().time;
    for (double start = time.unscaledElapsed;; co_await RealSeconds(isListed ? 0.5f : 2)) {
        const bool isElsewhere = match.IsMatchMaking() || Realtime().InRoom();
        if (isElsewhere) start = time.unscaledElapsed;
        isSettled = time.unscaledElapsed > start + Patience;
        const PlayFabManager* backend = PlayFabManager::Instance();
        FrameSetup* memory = FrameSetup::Instance();
        if (!isElsewhere && backend && backend->FullyLoggedIn() && memory && memory->FrameData().IsValid()) {
            co_await CRAskForPlace(memory->FrameData().Region);
        } else if (!match.IsLeaving()) {
            isOffered = isListed = false;
            misses = 0;
        }
    }
}

// Whether it is still kept in the region where the player last fought.
Routine Rejoin::CRAskForPlace(CloudRegionCode region) {
    auto* lists = match.Object().GetComponent<MatchmakingPhotonConnecter>();
    if (!lists) co_return;
    lists->Connect(region);
    // After a crash a new line takes the old one's place and frees his seat.
    if (newLines > 0 && Realtime().IsIdle()) {
        --newLines;
        Realtime().Connect(region, VorlanManager::Instance()->PhotonGameVersion(), LineUse::Return);
    }
    co_await UntilOrAfter(match.maxRejoinWaitTime, [=] { return lists->Connected(); });
    bool hasCome = false, wasOnHisWay = false;
    const Subscription news = lists->RoomListUpdated.Add([&] { hasCome = true; });
    // No room is of that kind, so the list has only the one that keeps his place.
    if (lists->GetCustomRoomList(DefaultLobby, Format("{0} = 0", {RoomKeys::Type})))
        co_await UntilOrAfter(match.maxRejoinWaitTime, [&] {
            wasOnHisWay |= match.SnapshotLoading() || Realtime().InRoom();
            return hasCome;
        });
    if (wasOnHisWay) co_return;  // for whoever is there no place is kept
    if (hasCome) co_return HearOfPlace(lists->GetRoomList());
    isListed = false;
    if (std::exchange(isOffered, false)) MatchManager::TellWhyLineEnded();
}

// What the service has made of it meanwhile. It books a moment after the end.
static Routine CRReadRating() {
    co_await RealSeconds(3);
    PlayFabManager::Instance()->UpdateLeaderboard(false);
}

// The service may still hold a line that has died, and tells of the place only when it has noticed, at the latest when the
// player has a new one. So whoever comes back before that gets in.
void Rejoin::HearOfPlace(const std::vector<RoomInfo>& rooms) {
    constexpr int MostMisses = 15, MostOnNewLine = 3;
    FrameSetup& memory = *FrameSetup::Instance();
    if (!memory.FrameData().IsValid()) return;  // somebody else has logged in meanwhile
    const auto room = std::ranges::find(rooms, memory.FrameData().LastRoom, &RoomInfo::Name);
    const bool isThere = room != rooms.end();
    const bool isOver = isThere && !PhotonExtensionMethods::GetRematchRoomName(&*room).empty();
    const bool hasNewLine = Realtime().ConnectedAndReady() && Realtime().CurrentRegion() == memory.FrameData().Region;
    misses = isThere ? 0 : misses + 1;
    if (isOver || misses >= (isListed ? 1 : hasNewLine ? MostOnNewLine : MostMisses)) {
        TellEnd(isThere ? &*room : nullptr);
        if (memory.FrameData().RoomType == RoomTypes::RankedMatch) match.StartRoutine(CRReadRating());
        memory.ResetFrameData();
        isOffered = false;
    }
    isListed = isThere && !isOver;
    isOffered |= isListed;
}

bool Rejoin::MayBeDue() const {
    FrameSetup* memory = FrameSetup::Instance();
    return isOffered || (!isSettled && memory && memory->FrameData().IsValid());
}

// The service confirms it soon, unless it hasn't noticed yet.
void Rejoin::OnLeft(bool hasLine) {
    newLines = 0;
    isOffered = hasLine;
    isListed = false;
    misses = 0;
}

void Rejoin::Forget() {
    if (auto* memory = FrameSetup::Instance()) memory->ResetFrameData();
    isOffered = isListed = false;
}

}  // namespace vorlan
