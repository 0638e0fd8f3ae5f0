#include "match/flow/ReachRooms.h"

#include "app/ServiceWatch.h"
#include "app/VorlanManager.h"
#include "match/flow/UntilOrAfter.h"
#include "player/account/PlayFabManager.h"
#include "player/rooms/PhotonExtensionMethods.h"
#include "player/rooms/RealtimeServices.h"

namespace vorlan {

static bool IsInVain(const RoomClient& client) {
    return client.IsIdle() &&
           (client.IsCutOff() || !VorlanManager::HasInternet() || PlayFabAccount::Instance().IsBanned());
}

bool HasLineTo(CloudRegionCode region) {
    const RoomClient& client = PhotonExtensionMethods::Realtime();
    const bool isAmongPeople = client.Connected() && !client.OfflineMode();
    return isAmongPeople && (region == CloudRegionCode::none || region == client.CurrentRegion());
}

// Right after the start the addresses may not be known yet, and right after a pause an old line may turn out to be dead, so it
// tries again. What the game opens by itself is also refused for a line that the player has just lost, but not for so long.
Routine CRReachRooms(Company company, CloudRegionCode region, LineUse use, std::function<bool()> isWanted) {
    constexpr float Pause = 1;  // between two tries
    RoomClient& client = PhotonExtensionMethods::Realtime();
    RealtimeServices& services = RealtimeServices::Current();
    const ServiceWatch& web = ServiceWatch::Current();
    const bool isOnline = VorlanManager::onlineMode = company == Company::People;
    CloudRegionCode own = std::exchange(services.leftRegion, CloudRegionCode::none);
    if (HasLineTo(CloudRegionCode::none)) own = client.CurrentRegion();
    if (!isOnline) services.leftRegion = region != CloudRegionCode::none ? region : own;
    if (region == CloudRegionCode::none) region = own != CloudRegionCode::none ? own : services.chosenRegion;
    if (client.OfflineMode() == isOnline || (isOnline && region != client.CurrentRegion())) client.Disconnect();
    const double end = Engine::Current().time.unscaledElapsed + ConnectingTimeout;
    co_await UntilOrAfter(
        ConnectingTimeout, [&] { return client.IsIdle() || client.ConnectedAndReady() || !isWanted(); });
    if (client.ConnectedAndReady() || !isWanted()) co_return;
    if (!isOnline) co_return client.SetOfflineMode(true);
    int refusalsLeft = use == LineUse::Return ? 5 : 1;
    do {
        if (client.IsIdle()) client.Connect(region, VorlanManager::Instance()->PhotonGameVersion(), use);
        co_await UntilOrAfter(Pause, [&] { return client.ConnectedAndReady() || !isWanted(); });
        if (client.IsCutOff())  // the server may be out, or the network let nothing but the web through
            co_await UntilOrAfter(5, [&web] { return web.IsSure() || !web.HasWay(); });
        refusalsLeft -= client.IsIdle() && client.IsReplaced();
        if (client.ConnectedAndReady() || refusalsLeft == 0 || IsInVain(client)) co_return;
    } while (isWanted() && Engine::Current().time.unscaledElapsed < end);
}

}  // namespace vorlan
