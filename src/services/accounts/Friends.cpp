#include "services/accounts/Operations.h"
#include "services/accounts/Players.h"

namespace vorlan::accounts {
namespace {

constexpr int MostFriends = 200;  // the list is read as a whole

}  // namespace

static GetFriendsListResult GetFriendsList(Transaction& call, const GetFriendsListRequest&) {
    GetFriendsListResult result;
    call.Db.Each<std::string, std::string>(
        "SELECT other, username FROM friend JOIN player ON id = other WHERE player = :1 ORDER BY other LIMIT :2",
        [&](const std::string& other, const std::string& username) {
            FriendInfo& info = result.Friends.emplace_back();
            info.FriendPlayFabId = other;
            info.Username = username;
            info.Profile = ProfileOf(call, other);
            info.TitleDisplayName = info.Profile.DisplayName;
            if (const auto id = ProviderId(call, other, "facebook")) info.FacebookInfo = {*id};
            if (const auto id = ProviderId(call, other, "steam")) info.SteamInfo = {*id};
        },
        call.Player, MostFriends);
    return result;
}

static void CheckRoom(Transaction& call, const std::string& player) {
    const auto count = call.Db.One<int64_t>("SELECT COUNT(*) FROM friend WHERE player = :1", player);
    if (std::get<0>(*count) >= MostFriends) throw Error{ErrorCode::General, "That are too many friends"};
}

// Nobody has to agree: both are friends at once. A result of any kind makes the game say that it worked.
static FriendRequestResult SendFriendRequest(Transaction& call, const FriendRequest& request) {
    const std::string& other = request.FriendPlayFabId;
    if (other == call.Player || !call.Db.One<std::string>("SELECT id FROM player WHERE id = :1", other))
        throw Error{ErrorCode::AccountNotFound, "There is no such player"};
    for (const std::string& player : {call.Player, other}) CheckRoom(call, player);
    FriendRequestResult result;
    result.FriendDisplayName = DisplayNameOf(call, other);
    constexpr const char* Befriend = "INSERT INTO friend (player, other) VALUES (:1, :2) ON CONFLICT DO NOTHING";
    result.Success = call.Db.Do(Befriend, call.Player, other) == 1;
    call.Db.Do(Befriend, other, call.Player);
    if (!result.Success) result.ErrorDetail = FriendRequestErrorDetail::AlreadyFriends;
    return result;
}

static RemoveFriendRequestResult RemoveFriend(Transaction& call, const RemoveFriendRequest& request) {
    constexpr const char* Forget = "DELETE FROM friend WHERE player = :1 AND other = :2";
    call.Db.Do(Forget, call.Player, request.FriendPlayFabId);
    call.Db.Do(Forget, request.FriendPlayFabId, call.Player);
    RemoveFriendRequestResult result;
    result.Success = true;
    return result;
}

void AddFriendOperations(Operations& operations) {
    operations.Add(GetFriendsList);
    operations.AddFunction("SendFriendRequest", SendFriendRequest);
    operations.AddFunction("RemoveFriend", RemoveFriend);
}

}  // namespace vorlan::accounts
