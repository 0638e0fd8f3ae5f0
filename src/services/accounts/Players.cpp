#include "services/accounts/Players.h"

#include "base/JsonText.h"
#include "services/accounts/Error.h"

#include <cctype>
#include <map>

namespace vorlan::accounts {
namespace {

// What a player tells of himself: whom he fights with most, whom he has chosen now, and what his fighters wear.
struct PublicLook {
    std::string SkinItemId;
    int32_t ColorPaletteIndex = 0;
};
VORLAN_DESCRIBE(PublicLook, (), (SkinItemId, ColorPaletteIndex))

struct PublicProfile {
    std::string PrimaryLegend;
    std::string ChosenLegend;
    std::map<std::string, PublicLook> Looks;
};
VORLAN_DESCRIBE(PublicProfile, (), (PrimaryLegend, ChosenLegend, Looks))

}  // namespace

static std::string Lower(std::string text) {
    for (char& letter : text) letter = char(std::tolower(static_cast<unsigned char>(letter)));
    return text;
}

// His client writes it, so it may be any text.
static PublicProfile PublicProfileOf(Transaction& call, const std::string& player) {
    const auto written = call.Db.One<std::string>(
        "SELECT value FROM user_data WHERE player = :1 AND scope = 0 AND key = 'PlayerProfile' AND public = 1", player);
    if (!written) return {};
    try {
        return ParseRecord<PublicProfile>("PlayerProfile", std::get<0>(*written));
    } catch (const JsonError&) { return {}; }
}

// The one that he chose for his lessons, or else the one that everybody gets.
static const CatalogItem* FirstFighter(Transaction& call, const std::string& player) {
    const auto granted = call.Db.One<std::string>(
        "SELECT what FROM ledger WHERE player = :1 AND reason = 'GrantCharacterFromTutorial' ORDER BY CASE what WHEN "
        ":2 THEN 1 ELSE 0 END, change LIMIT 1",
        player, call.Content.Rules.DefaultCharacter);
    return granted ? call.Content.FindItem(std::get<0>(*granted)) : nullptr;
}

// The outfit or the colours that he wears, if they are the player's.
static const CatalogItem* LookOf(Transaction& call, const std::string& player, const CatalogItem& fighter,
    const std::map<std::string, PublicLook>& looks) {
    const std::string& name = call.Content.CustomData(fighter.ItemId).Characters;
    const auto worn = looks.find(name);
    if (worn == looks.end()) return nullptr;
    const auto& [outfit, colours] = worn->second;
    const CatalogItem* item =
        call.Content.FindItem(outfit.empty() ? "palette." + Lower(name) + "." + std::to_string(colours) : outfit);
    if (!item) return nullptr;
    const CatalogItemCustomData& data = call.Content.CustomData(item->ItemId);
    const bool isLook = data.Type == (outfit.empty() ? "ColorPalette" : "Skin") && data.Characters == name;
    const bool isHis =
        isLook && call.Db.One<int64_t>("SELECT 1 FROM item WHERE player = :1 AND item = :2", player, item->ItemId);
    return isHis ? item : nullptr;
}

static std::string AvatarOf(Transaction& call, const std::string& player) {
    const PublicProfile profile = PublicProfileOf(call, player);
    const CatalogItem* fighter = call.Content.FindItem("character." + Lower(profile.ChosenLegend));
    if (!fighter) fighter = call.Content.FindItem("character." + Lower(profile.PrimaryLegend));
    if (!fighter) fighter = FirstFighter(call, player);
    if (!fighter) return "";
    const CatalogItem* look = LookOf(call, player, *fighter, profile.Looks);
    return look ? look->ItemImageUrl : fighter->ItemImageUrl;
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
    if (!row) return std::nullopt;
    return std::get<0>(*row);
}

}  // namespace vorlan::accounts
