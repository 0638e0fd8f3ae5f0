/*
 * Carries out the calls with which a player reads accounts and changes his own: name, language,
 * device tokens and tags. Each operation gets the transaction of the call, which names the caller
 * and the time, and throws an Error to refuse. Reading may concern another player, while the
 * changes here are written for call.Player. AddAccountOperations makes them known to the table
 * through which calls are found.
 */
#include "services/accounts/Operations.h"
#include "services/accounts/PlayerData.h"
#include "services/accounts/Players.h"

#include <algorithm>

namespace vorlan::accounts {
namespace {

constexpr int64_t MostDevices = 10;  // that are told of

}  // namespace

static GetAccountInfoResult GetAccountInfo(Transaction& call, const GetAccountInfoRequest& request) {
    const std::string& player = OrSelf(call, request.PlayFabId);
    const auto row = call.Db.One<std::string, std::string, std::string, int64_t, int64_t>(
        "SELECT name, username, email, created, banned FROM player WHERE id = :1", player);
    // Also reached when the request names a player who doesn't exist.
    if (!row) throw Error{ErrorCode::AccountNotFound, "There is no such account"};
    const auto& [name, username, email, created, banned] = *row;
    GetAccountInfoResult result;
    UserAccountInfo& info = result.AccountInfo;
    info = {.PlayFabId = player,
        .Username = username,
        .Created = TimeOf(created),
        .TitleInfo = {
            .DisplayName = name, .isBanned = banned != 0, .TitlePlayerAccount = {player, "title_player_account"}}};
    // A provider that isn't linked gives no id, and its part of the answer stays as it was.
    if (const auto id = ProviderId(call, player, "facebook")) info.FacebookInfo = {*id};
    if (const auto id = ProviderId(call, player, "google")) info.GoogleInfo = {*id};
    if (const auto id = ProviderId(call, player, "steam")) info.SteamInfo = {*id};
    // The email address is told to nobody but its owner.
    if (player == call.Player) info.PrivateInfo = {email};
    return result;
}

static GetPlayerProfileResult GetPlayerProfile(Transaction& call, const GetPlayerProfileRequest& request) {
    return {ProfileOf(call, OrSelf(call, request.PlayFabId))};
}

// The backend's name wins at the next log-in, so whatever a player may type is accepted. What can't be shown is left out.
static UpdateUserTitleDisplayNameResult UpdateUserTitleDisplayName(
    Transaction& call, const UpdateUserTitleDisplayNameRequest& request) {
    std::string name = request.DisplayName;
    // This comes before the count, so a name of nothing but control characters ends up empty and
    // is refused.
    std::erase_if(name, [](unsigned char each) { return each < ' ' || each == 0x7f; });
    // Bytes of the form 10xxxxxx continue a letter and aren't counted: "é" is c3 a9, of which only
    // c3 counts, so it is one letter. The limit of 64 is thus in code points, and the text may
    // have up to four times as many bytes.
    const auto letters =
        std::ranges::count_if(name, [](unsigned char each) { return (each & 0xc0) != 0x80; });  // UTF-8
    if (name.empty() || letters > 64) throw Error{ErrorCode::General, "A name has 1 to 64 characters"};
    call.Db.Do("UPDATE player SET name = :1 WHERE id = :2", name, call.Player);
    return {name};
}

static EmptyResult SetProfileLanguage(Transaction& call, const SetProfileLanguageRequest& request) {
    // The request names whose language it is, but the update goes by the caller, so the two have
    // to agree.
    if (request.Entity.Id != call.Player) throw Error{ErrorCode::General, "That is somebody else's language"};
    if (request.Language.size() > 16) throw Error{ErrorCode::General, "There is no such language"};
    call.Db.Do("UPDATE player SET language = :1 WHERE id = :2", request.Language, call.Player);
    return {};
}

static EmptyResult AndroidDevicePushNotificationRegistration(
    Transaction& call, const AndroidDevicePushNotificationRegistrationRequest& request) {
    if (request.DeviceToken.empty() || request.DeviceToken.size() > 4096)
        throw Error{ErrorCode::General, "That is no device token"};
    const auto count = call.Db.One<int64_t>("SELECT COUNT(*) FROM push_token WHERE player = :1", call.Player);
    // The player's tokens all go at once, not just the oldest: with ten stored, the eleventh call
    // leaves only the new one. A device that still exists is told of again once it registers anew.
    if (std::get<0>(*count) >= MostDevices)  // most of them are gone by then
        call.Db.Do("DELETE FROM push_token WHERE player = :1", call.Player);
    // A token that is already stored stays as it is, so registering at every start does no harm.
    call.Db.Do("INSERT INTO push_token (player, token) VALUES (:1, :2) ON CONFLICT DO NOTHING", call.Player,
        request.DeviceToken);
    KeepLittle(call);
    return {};
}

// A tag that players may not give themselves doesn't fail the call. It is listed in ErroredTags,
// Success is still true, and the other tags are stored.
static AddPlayerTagsRequestResult AddPlayerTags(Transaction& call, const AddPlayerTagsRequest& request) {
    AddPlayerTagsRequestResult result;
    for (const std::string& tag : request.Tags) {
        // The staff's tags are for an operator to give.
        const bool isFree = tag == "WelcomePackBuyer" || tag == "Supporter" || tag == "StoreOpened";
        if (isFree)
            call.Db.Do("INSERT INTO tag (player, name) VALUES (:1, :2) ON CONFLICT DO NOTHING", call.Player, tag);
        else result.ErroredTags.push_back(tag);
    }
    result.Success = true;
    return result;
}

static GetServerTimeResult GetServerTime(Transaction& call, const GetServerTimeRequest&) {
    GetServerTimeResult result;
    result.Success = true;
    // The time at which the transaction was made, so it agrees with whatever else the call does.
    result.Time = call.Now;
    return result;
}

// The operations are static, so a new one can't be reached until it is added here. The last two
// are functions and are given their names.
void AddAccountOperations(Operations& operations) {
    operations.Add(GetAccountInfo);
    operations.Add(GetPlayerProfile);
    operations.Add(UpdateUserTitleDisplayName);
    operations.Add(SetProfileLanguage);
    operations.Add(AndroidDevicePushNotificationRegistration);
    operations.AddFunction("AddPlayerTags", AddPlayerTags);
    operations.AddFunction("GetServerTime", GetServerTime);
}

}  // namespace vorlan::accounts
