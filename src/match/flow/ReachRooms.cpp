#include "match/flow/ReachRooms.h"

#include "app/VorlanManager.h"
#include "match/flow/UntilOrAfter.h"
#include "player/account/PlayFabManager.h"
#include "player/rooms/PhotonExtensionMethods.h"
#include "player/rooms/RealtimeServices.h"

namespace vorlan {

static bool IsInVain(const RoomClient& client) {
    return client.IsIdle() && (!VorlanManager::HasInternet() || PlayFabAccount::Instance().IsBanned());
}

// Right after the start the addresses may not be known yet, and right after a pause an old line may turn out to be dead, so it
// tries again. What the game opens by itself is also refused for a line that the player has just lost, but not for so long.
Routine CRReachRooms(Company company, CloudRegionCode region, LineUse use) {
    constexpr float ConnectingTimeout = 10, Pause = 1;  // of all tries, and between two
    RoomClient& client = PhotonExtensionMethods::Realtime();
    RealtimeServices& services = RealtimeServices::Current();
    const bool isOnline = VorlanManager::onlineMode = company == Company::People;
    const bool isElsewhere = region != CloudRegionCode::none && region != client.CurrentRegion();
    if (client.OfflineMode() == isOnline || (isOnline && isElsewhere)) client.Disconnect();
    if (!isOnline && !client.OfflineMode()) services.leftRegion = isElsewhere ? region : client.CurrentRegion();
    const double end = Engine::Current().time.unscaledElapsed + ConnectingTimeout;
    co_await UntilOrAfter(ConnectingTimeout, [&] { return client.IsIdle() || client.ConnectedAndReady(); });
    if (client.ConnectedAndReady()) co_return;
    if (!isOnline) co_return client.SetOfflineMode(true);
    const CloudRegionCode left = std::exchange(services.leftRegion, CloudRegionCode::none);
    if (region == CloudRegionCode::none) region = left != CloudRegionCode::none ? left : services.chosenRegion;
    int refusalsLeft = use == LineUse::Return ? 5 : 1;
    do {
        if (client.IsIdle()) client.Connect(region, VorlanManager::Instance()->PhotonGameVersion(), use);
        co_await UntilOrAfter(Pause, [&] { return client.ConnectedAndReady(); });
        refusalsLeft -= client.IsIdle() && client.IsReplaced();
        if (client.ConnectedAndReady() || refusalsLeft == 0 || IsInVain(client)) co_return;
    } while (Engine::Current().time.unscaledElapsed < end);
}

}  // namespace vorlan
