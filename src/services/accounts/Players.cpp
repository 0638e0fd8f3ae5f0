/*
 * Reads a player's rows and assembles them into a PlayerProfileModel, or fetches just a name or an
 * identity. ProfileOf begins with the player row and lets AvatarOf choose a picture, first by the
 * legend in the player's public data and then by the fighter in his ledger. Tags and statistics
 * are appended last. The queries here read and change nothing.
 */
#include "services/accounts/Players.h"

#include "base/JsonText.h"
#include "services/accounts/Error.h"

#include <cctype>

namespace vorlan::accounts {
namespace {

// What a player tells of himself: whom he fights with most.
struct PublicProfile {
    std::string PrimaryLegend;
};
VORLAN_DESCRIBE(PublicProfile, (), (PrimaryLegend))

}  // namespace

static std::string Lower(std::string text) {
    // std::tolower is undefined for negative values, which a plain char may hold for bytes above
    // 127, hence the cast.
    for (char& letter : text) letter = char(std::tolower(static_cast<unsigned char>(letter)));
    return text;
}

// His client writes it, so it may be any text.
static PublicProfile PublicProfileOf(Transaction& call, const std::string& player) {
    const auto written = call.Db.One<std::string>(
        "SELECT value FROM user_data WHERE player = :1 AND scope = 0 AND key = 'PlayerProfile' AND public = 1", player);
    // A missing profile and one that doesn't parse into this record end alike, with an empty
    // PrimaryLegend, so that bad text costs a player his chosen picture and not the whole profile.
    if (!written) return {};
    try {
        return ParseRecord<PublicProfile>("PlayerProfile", std::get<0>(*written));
    } catch (const JsonError&) { return {}; }
}

// The one that he chose for his lessons, or else the one that everybody gets.
static const CatalogItem* FirstFighter(Transaction& call, const std::string& player) {
    // The default fighter sorts as 1 and any other as 0, so a granted fighter of another kind wins
    // over DefaultCharacter; `change` decides among equals.
    const auto granted = call.Db.One<std::string>(
        "SELECT what FROM ledger WHERE player = :1 AND reason = 'GrantCharacterFromTutorial' ORDER BY CASE what WHEN "
        ":2 THEN 1 ELSE 0 END, change LIMIT 1",
        player, call.Content.Rules.DefaultCharacter);
    return granted ? call.Content.FindItem(std::get<0>(*granted)) : nullptr;
}

static std::string AvatarOf(Transaction& call, const std::string& player) {
    const std::string legend = PublicProfileOf(call, player).PrimaryLegend;
    // A legend written as "Foo" is looked up as "character.foo". When the catalogue has no such
    // item, the fighter from the ledger takes over.
    const CatalogItem* fighter = call.Content.FindItem("character." + Lower(legend));
    if (!fighter) fighter = FirstFighter(call, player);
    return fighter ? fighter->ItemImageUrl : "";
}

PlayerProfileModel ProfileOf(Transaction& call, const std::string& player) {
    const auto row =
        call.Db.One<std::string, int64_t, int64_t>("SELECT name, created, dollars FROM player WHERE id = :1", player);
    if (!row) throw Error{ErrorCode::AccountNotFound, "There is no such account"};
    const auto& [name, created, dollars] = *row;
    PlayerProfileModel profile{.PlayerId = player,
        .DisplayName = name,
        .Created = TimeOf(created),
        .AvatarUrl = AvatarOf(call, player),
        .TotalValueToDateInUSD = uint32_t(dollars)};
    call.Db.Each<std::string>(
        "SELECT name FROM tag WHERE player = :1 ORDER BY name",
        [&](const std::string& tag) { profile.Tags.push_back({"title." + call.Content.Rules.TitleId + "." + tag}); },
        player);
    call.Db.Each<std::string, int64_t, int64_t>(
        "SELECT name, season, value FROM statistic WHERE player = :1 ORDER BY name, season",
        [&](const std::string& statistic, int64_t season, int64_t value) {
            // With Rules.Season at 3, a value from season 5 gets version 2.
            const int32_t version = int32_t(season) - call.Content.Rules.Season;  // the first one is 0
            profile.Statistics.push_back({statistic, version, int32_t(value)});
        },
        player);
    return profile;
}

std::string DisplayNameOf(Transaction& call, const std::string& player) {
    const auto row = call.Db.One<std::string>("SELECT name FROM player WHERE id = :1", player);
    return row ? std::get<0>(*row) : "";
}

std::optional<std::string> ProviderId(Transaction& call, const std::string& player, const std::string& provider) {
    const auto row =
        call.Db.One<std::string>("SELECT subject FROM identity WHERE player = :1 AND kind = :2", player, provider);
    // None means that the player has no identity of this kind.
    if (!row) return std::nullopt;
    return std::get<0>(*row);
}

}  // namespace vorlan::accounts
