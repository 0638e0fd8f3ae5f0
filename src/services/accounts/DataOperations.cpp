/*
 * Serves what the game loads for everybody and what is kept for one player. Rows of user_data with
 * scope 0 are written by the player, those with scope 1 through WriteReadOnlyText, and ReadData
 * reads both. After a player's write, KeepLittle adds up his texts and drops old events and
 * reports, or throws when that isn't enough.
 */
#include "services/accounts/Events.h"
#include "services/accounts/MergedText.h"
#include "services/accounts/Operations.h"
#include "services/accounts/PlayerData.h"
#include "services/accounts/Players.h"

#include <algorithm>
#include <array>

namespace vorlan::accounts {
namespace {

// "StoreInfo" is what older games noted of their sales. Nobody reads it any more.
constexpr std::array<std::string_view, 9> WritableKeys{
    "RS", "PAUC", "GameVersion", "RewardedAds", "Rewards", "PlayerProfile", "Tutorial", "General", "StoreInfo"};
// Both in bytes: the first for one value after merging, the second for all that KeepLittle counts
// of a player.
constexpr size_t LongestValue = 64'000, MostOfOne = 64'000;

}  // namespace

static GetTitleDataResult GetTitleData(Transaction& call, const GetTitleDataRequest&) {
    return {call.Content.TitleData};
}

static GetTitleNewsResult GetTitleNews(Transaction& call, const GetTitleNewsRequest& request) {
    const auto& news = call.Content.News;
    // A negative count gives no news, and one beyond the end gives all.
    return {{news.begin(), news.begin() + std::clamp<ptrdiff_t>(request.Count, 0, ptrdiff_t(news.size()))}};
}

static UserData ReadData(Transaction& call, const std::string& player, int scope) {
    UserData data;
    // As a number this is the least `public` that is read: 0 lets all rows of the caller through,
    // 1 just the public ones of somebody else.
    const int onlyPublic = player != call.Player;
    call.Db.Each<std::string, std::string, int64_t, int64_t>(
        "SELECT key, value, updated, public FROM user_data WHERE player = :1 AND scope = :2 AND public >= :3",
        [&](const std::string& key, const std::string& value, int64_t updated, int64_t isPublic) {
            data[key] = {value, TimeOf(updated), UserDataPermission(isPublic)};
        },
        player, scope, onlyPublic);
    return data;
}

static GetUserDataResult GetUserData(Transaction& call, const GetUserDataRequest& request) {
    GetUserDataResult result{ReadData(call, OrSelf(call, request.PlayFabId), 0)};
    if (!request.Keys.empty())
        std::erase_if(result.Data, [&](const auto& entry) { return !std::ranges::count(request.Keys, entry.first); });
    return result;
}

static GetUserDataResult GetUserReadOnlyData(Transaction& call, const GetUserReadOnlyDataRequest& request) {
    if (OrSelf(call, request.PlayFabId) != call.Player) throw Error{ErrorCode::General, "That is somebody else's data"};
    return {ReadData(call, call.Player, 1)};
}

// Another device may have changed the value meanwhile. If the request tells what its own device
// saw before, MergeTexts gets that text, the new one and the stored one. Without an earlier state
// or a stored row the new text is taken as it is.
static std::string Join(
    Transaction& call, const UpdateUserDataRequest& request, const std::string& key, const std::string& value) {
    const auto before = request.Before.find(key);
    if (before == request.Before.end()) return value;
    const auto now = call.Db.One<std::string>(
        "SELECT value FROM user_data WHERE player = :1 AND scope = 0 AND key = :2", call.Player, key);
    return now ? MergeTexts(before->second.value_or(""), value, std::get<0>(*now)) : value;
}

static EmptyResult UpdateUserData(Transaction& call, const UpdateUserDataRequest& request) {
    for (const auto& [key, value] : request.Data) {
        if (!std::ranges::count(WritableKeys, key)) throw Error{ErrorCode::General, "Players have no such data"};
        if (!value) {
            const auto before = request.Before.find(key);
            const bool isTakenAway = before == request.Before.end() || before->second;  // else it is another device's
            if (isTakenAway)
                call.Db.Do("DELETE FROM user_data WHERE player = :1 AND scope = 0 AND key = :2", call.Player, key);
            continue;
        }
        const std::string text = Join(call, request, key, *value);
        // Measured after merging, as the merged text can be longer than what was sent.
        if (text.size() > LongestValue) throw Error{ErrorCode::General, "That is more than 64 KB"};
        call.Db.Do(
            "INSERT INTO user_data (player, scope, key, value, updated, public) VALUES (:1, 0, :2, :3, :4, :5) "
            "ON CONFLICT (player, scope, key) "
            "DO UPDATE SET value = excluded.value, updated = excluded.updated, public = excluded.public",
            call.Player, key, text, call.Milliseconds(), int(request.Permission == UserDataPermission::Public));
    }
    // Comes after the loop, so that new texts are counted and deleted ones aren't.
    KeepLittle(call);
    return {};
}

// User data and push tokens are counted first and can't make way, so they alone may exceed the
// limit and fail the call. The room they leave goes to first steps, then to reports, then to other
// events, and each of these gives up its oldest rows. A player who has fought, or a call with
// BelievesPlayer set, has no limit here.
void KeepLittle(Transaction& call) {
    if (call.BelievesPlayer ||
        call.Db.One<int64_t>("SELECT has_fought FROM player WHERE id = :1 AND has_fought = 1", call.Player))
        return;
    const Error tooMuch{ErrorCode::General, "That is more than the service keeps for a player"};
    size_t bytes = 0;
    for (const char* texts : {"SELECT value FROM user_data WHERE player = :1 AND scope = 0",
             "SELECT token FROM push_token WHERE player = :1"})
        call.Db.Each<std::string>(texts, [&](const std::string& text) { bytes += text.size(); }, call.Player);
    if (bytes > MostOfOne) throw tooMuch;
    const auto makeWay = [&](const char* texts, const char* forget, const auto&... which) {
        // Stays -1 when all rows fit.
        int64_t tooOld = -1;
        call.Db.Each<int64_t, std::string>(
            texts,
            [&](int64_t change, const std::string& text) {
                // Rows come newest first, and from the first that doesn't fit all older ones go
                // too, even small ones. With 60,000 bytes counted and events of 3,000, 2,000 and
                // 500, the first makes 63,000 and the second would make 65,000, so the last two
                // are deleted and `bytes` stays at 63,000.
                if (bytes + text.size() > MostOfOne || tooOld >= 0) tooOld = std::max(tooOld, change);
                else bytes += text.size();
            },
            call.Player, which...);
        // The row that doesn't fit was written by this very call, which fails rather than drop
        // what it was asked to keep.
        if (tooOld == call.Change) throw tooMuch;
        if (tooOld >= 0) call.Db.Do(forget, call.Player, which..., tooOld);
    };
    makeWay("SELECT change, body FROM event WHERE player = :1 AND name = :2 ORDER BY change DESC",
        "DELETE FROM event WHERE player = :1 AND name = :2 AND change <= :3", FirstStepEvent);
    makeWay("SELECT change, report FROM feedback WHERE player = :1 ORDER BY change DESC",
        "DELETE FROM feedback WHERE player = :1 AND change <= :2");
    makeWay("SELECT change, body FROM event WHERE player = :1 AND name <> :2 ORDER BY change DESC",
        "DELETE FROM event WHERE player = :1 AND name <> :2 AND change <= :3", FirstStepEvent);
}

// A missing row reads as an empty JSON object, so callers can parse the result either way.
std::string ReadOnlyText(Transaction& call, const char* key) {
    const auto row = call.Db.One<std::string>(
        "SELECT value FROM user_data WHERE player = :1 AND scope = 1 AND key = :2", call.Player, key);
    return row ? std::get<0>(*row) : "{}";
}

// The size limit of UpdateUserData doesn't apply here, and KeepLittle doesn't count scope 1.
void WriteReadOnlyText(Transaction& call, const char* key, const std::string& text) {
    call.Db.Do(
        "INSERT INTO user_data (player, scope, key, value, updated, public) VALUES (:1, 1, :2, :3, :4, 0) "
        "ON CONFLICT (player, scope, key) DO UPDATE SET value = excluded.value, updated = excluded.updated",
        call.Player, key, text, call.Milliseconds());
}

void AddDataOperations(Operations& operations) {
    operations.Add(GetTitleData);
    operations.Add(GetTitleNews);
    operations.Add(GetUserData);
    operations.Add(GetUserReadOnlyData);
    operations.Add(UpdateUserData);
}

}  // namespace vorlan::accounts
