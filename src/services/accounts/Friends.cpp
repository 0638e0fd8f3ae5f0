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

static void Part(Transaction& call, const std::string& other) {
    constexpr const char* Forget = "DELETE FROM friend WHERE player = :1 AND other = :2";
    call.Db.Do(Forget, call.Player, other);
    call.Db.Do(Forget, other, call.Player);
}

static bool HasRoom(Transaction& call, const std::string& player) {
    const auto count = call.Db.One<int64_t>("SELECT COUNT(*) FROM friend WHERE player = :1", player);
    return std::get<0>(*count) < MostFriends;
}

// Strangers can't keep out whom the player chooses himself: the last of them makes way.
static bool MakeRoom(Transaction& call) {
    if (HasRoom(call, call.Player)) return true;
    const auto last = call.Db.One<std::string>(
        "SELECT other FROM friend WHERE player = :1 AND came > 0 ORDER BY came DESC LIMIT 1", call.Player);
    if (last) Part(call, std::get<0>(*last));
    return last.has_value();
}

// Nobody has to agree: both are friends at once. A result of any kind makes the game say that it worked.
static FriendRequestResult SendFriendRequest(Transaction& call, const FriendRequest& request) {
    const std::string& other = request.FriendPlayFabId;
    if (other == call.Player || !call.Db.One<std::string>("SELECT id FROM player WHERE id = :1", other))
        throw Error{ErrorCode::AccountNotFound, "There is no such player"};
    const bool areFriends =
        call.Db.One<std::string>("SELECT other FROM friend WHERE player = :1 AND other = :2", call.Player, other)
            .has_value();
    if (!areFriends && (!MakeRoom(call) || !HasRoom(call, other)))
        throw Error{ErrorCode::General, "That are too many friends"};
    FriendRequestResult result;
    result.FriendDisplayName = DisplayNameOf(call, other);
    constexpr const char* Befriend =
        "INSERT INTO friend (player, other, came) VALUES (:1, :2, :3) ON CONFLICT DO NOTHING";
    result.Success = call.Db.Do(Befriend, call.Player, other, int64_t(0)) == 1;
    call.Db.Do(Befriend, other, call.Player, int64_t(call.Now.time_since_epoch().count()));
    if (!result.Success) result.ErrorDetail = FriendRequestErrorDetail::AlreadyFriends;
    return result;
}

static RemoveFriendRequestResult RemoveFriend(Transaction& call, const RemoveFriendRequest& request) {
    Part(call, request.FriendPlayFabId);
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
