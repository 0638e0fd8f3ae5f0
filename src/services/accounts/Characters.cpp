/*
 * Keeps each fighter as a row in the fighter table, with its level and talents as JSON text under
 * two keys in fighter_data. The find functions look up the fighter row first and let Load fill in
 * the rest. What they return is a copy, so a change lasts only after Save, which writes both keys
 * and raises the version that DataOf reports. MatchRecordOf joins the fighters with the player's
 * items and ratings.
 */
#include "services/accounts/Characters.h"

#include "base/JsonText.h"
#include "services/accounts/Error.h"
#include "services/accounts/Holdings.h"
#include "services/accounts/Secrets.h"
#include "services/accounts/Statistics.h"

namespace vorlan::accounts {

// The conflict clause needs a unique index over fighter and key. A second write for the same pair
// replaces the value and its time and adds no row.
static void Write(Transaction& call, const std::string& id, const char* key, const std::string& text) {
    call.Db.Do(
        "INSERT INTO fighter_data (fighter, key, value, updated) VALUES (:1, :2, :3, :4) "
        "ON CONFLICT (fighter, key) DO UPDATE SET value = excluded.value, updated = excluded.updated",
        id, key, text, call.Milliseconds());
}

// Starts from the default level and an empty tree, so a fighter without a row for one of the keys
// still gets a value for it; other keys are passed over. The owner isn't checked here, so callers
// find the fighter by its player first.
static OwnedCharacter Load(Transaction& call, const std::string& id, const std::string& type) {
    OwnedCharacter character{id, type, DefaultCharacterLevel, {}};
    call.Db.Each<std::string, std::string>(
        "SELECT key, value FROM fighter_data WHERE fighter = :1",
        [&](const std::string& key, const std::string& value) {
            if (key == CharacterLevelKey) character.Level = ParseRecord<CharacterTitleDataLevel>(key, value);
            if (key == TalentTreeKey) character.Tree = ParseRecord<CharacterTitleDataTalentTree>(key, value);
        },
        id);
    return character;
}

// Older accounts have characters under "char-" and the name.
static std::string OlderType(const std::string& itemId) {
    constexpr std::string_view prefix = "character.";
    // "character.Mage" becomes "char-Mage". A text without the prefix comes back as it is, and the
    // query then compares the same type twice.
    return itemId.starts_with(prefix) ? "char-" + itemId.substr(prefix.size()) : itemId;
}
// The way back from OlderType: a stored "char-Mage" gives "character.Mage", which the catalogue
// knows. Use this and not Type for lookups in the content.
std::string OwnedCharacter::ItemId() const {
    constexpr std::string_view older = "char-";
    return Type.starts_with(older) ? "character." + Type.substr(older.size()) : Type;
}

// The player is part of the condition, so the id of somebody else's fighter gives none, just like
// an unknown id.
std::optional<OwnedCharacter> FindCharacter(Transaction& call, const std::string& id) {
    const auto row =
        call.Db.One<std::string>("SELECT type FROM fighter WHERE id = :1 AND player = :2", id, call.Player);
    if (!row) return std::nullopt;
    return Load(call, id, std::get<0>(*row));
}

std::optional<OwnedCharacter> FindCharacterOfType(Transaction& call, const std::string& itemId) {
    const auto row = call.Db.One<std::string, std::string>(
        "SELECT id, type FROM fighter WHERE player = :1 AND (type = :2 OR type = :3)", call.Player, itemId,
        OlderType(itemId));
    if (!row) return std::nullopt;
    // Passes on the type as stored, which may be the older form and differ from the itemId asked
    // for.
    return Load(call, std::get<0>(*row), std::get<1>(*row));
}

// The fighter row has to be there before Save, whose UPDATE would otherwise match nothing. It
// begins with version 0 and so leaves here with version 1.
OwnedCharacter AddCharacter(Transaction& call, const CatalogItem& item) {
    const OwnedCharacter character{
        RandomText().substr(0, 16), item.ItemId, DefaultCharacterLevel, {.ClaimedNodes{std::in_place}}};
    call.Db.Do("INSERT INTO fighter (id, player, type, name, version) VALUES (:1, :2, :3, :4, 0)", character.Id,
        call.Player, item.ItemId, item.DisplayName);
    Save(call, character);
    return character;
}

// One call raises the version by one, though it writes two keys.
void Save(Transaction& call, const OwnedCharacter& character) {
    Write(call, character.Id, CharacterLevelKey, ToJsonText(character.Level));
    Write(call, character.Id, TalentTreeKey, ToJsonText(character.Tree));
    call.Db.Do("UPDATE fighter SET version = version + 1 WHERE id = :1", character.Id);
}

// Takes the fighter of any player, as the query has no owner in it, and throws for an unknown id.
GetCharacterDataResult DataOf(Transaction& call, const std::string& id) {
    const auto row = call.Db.One<int64_t>("SELECT version FROM fighter WHERE id = :1", id);
    if (!row) throw Error{ErrorCode::General, "There is no such character"};
    GetCharacterDataResult result{.CharacterId = id, .DataVersion = uint32_t(std::get<0>(*row))};
    call.Db.Each<std::string, std::string, int64_t>(
        "SELECT key, value, updated FROM fighter_data WHERE fighter = :1",
        [&](const std::string& key, const std::string& value, int64_t updated) {
            result.Data[key] = {value, TimeOf(updated), UserDataPermission::Public};
        },
        id);
    return result;
}

std::vector<CharacterResult> CharactersOf(Transaction& call, const std::string& player) {
    std::vector<CharacterResult> characters;
    call.Db.Each<std::string, std::string, std::string>(
        "SELECT id, name, type FROM fighter WHERE player = :1 ORDER BY id",
        [&](const std::string& id, const std::string& name, const std::string& type) {
            // The type goes out as stored, so older characters still show "char-" here.
            characters.push_back({id, name, type});
        },
        player);
    return characters;
}

// Looks are items of their own, and each names its fighter.
static void AddLooks(
    const ServiceContent& content, const std::vector<std::string>& items, MatchRecord::Fighter& fighter) {
    const std::string& name = content.CustomData(fighter.ItemId).Characters;
    for (const std::string& item : items) {
        const CatalogItemCustomData& look = content.CustomData(item);
        if (look.Characters != name) continue;
        if (look.Type == "Skin") fighter.Skins.push_back(look.SkinIndex);
        if (look.Type == "ColorPalette") fighter.ColorPalettes.push_back(look.ColorPaletteIndex);
    }
}

// The items are gathered before the fighters because AddLooks searches them for each fighter.
MatchRecord MatchRecordOf(Transaction& call) {
    MatchRecord record{.Rating = Rating(call, call.Player)};
    for (const ItemInstance& item : Inventory(call, call.Player)) record.Items.push_back(item.ItemId);
    for (const CharacterResult& owned : CharactersOf(call, call.Player)) {
        const OwnedCharacter character = Load(call, owned.CharacterId, owned.CharacterType);
        // The reference holds only until the next emplace_back, so the rating and looks are filled
        // in within the same round.
        MatchRecord::Fighter& fighter = record.Fighters.emplace_back(
            MatchRecord::Fighter{character.Id, character.ItemId(), character.Level, character.Tree});
        fighter.Rating = FighterRating(call, character.Id);
        AddLooks(call.Content, record.Items, fighter);
    }
    return record;
}

}  // namespace vorlan::accounts
