/*
 * Reads the friends of the player and caches them by their PlayFabId. GetFriendsList wraps
 * ReadFriends and adds one Facebook log-in with a second attempt, and RefreshFriendList repeats
 * the whole after a failure.
 */
#include "engine/objects/FrameTime.h"
#include "player/account/PlayFabManager.h"

namespace vorlan {

void PlayFabManager::GetFriendsList(bool forceCall, std::function<void(const Friends&)> success, OnError error) {
    // Facebook's friends need a fresh log-in there now and then: once for each call, or it would never end.
    ReadFriends(forceCall, success, [=, this](const accounts::Error& failure) {
        // Without a provider there is nothing to log in to, so the error goes straight to the
        // caller.
        const bool isFacebooks = failure.Code == accounts::ErrorCode::FacebookAPIError && facebookManager.provider;
        if (isFacebooks)
            facebookManager.Login([=, this](const auto&) { ReadFriends(forceCall, success, error); }, error);
        else if (error) error(failure);
    });
}

void PlayFabManager::RefreshFriendList() {
    GetFriendsList(true, {}, [this, player = Account.PlayFabId](const accounts::Error&) {
        if (Account.PlayFabId == player) ReadAgainLater("the friends", [this] { RefreshFriendList(); });
    });
}

void PlayFabManager::ReadFriends(bool forceCall, std::function<void(const Friends&)> success, OnError error) {
    // If the last refresh was at 100 seconds and the minimum is 30, the cache serves until just
    // before 130.
    const bool isFresh =
        cachedFriends && Time().unscaledElapsed < friendsLastRefreshTime + minimumFriendsRefreshInSeconds;
    // Without a success callback nobody would receive the cached list, so such a call asks the
    // service.
    if (!forceCall && success && isFresh) return success(*cachedFriends);
    const std::string player = Account.PlayFabId;
    client->Call(
        accounts::GetFriendsListRequest{},
        [=, this](const accounts::GetFriendsListResult& result) {
            if (Account.PlayFabId != player) return;
            // Starts from an empty map, so that friends who have been removed disappear.
            cachedFriends.emplace();
            for (const accounts::FriendInfo& each : result.Friends)
                cachedFriends->insert_or_assign(each.FriendPlayFabId, each);
            friendsLastRefreshTime = Time().unscaledElapsed;
            OnFriendsRetrieved.Call(*cachedFriends);
            if (success) success(*cachedFriends);
        },
        error);
}

}  // namespace vorlan
