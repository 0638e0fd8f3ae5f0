#include "services/accounts/Characters.h"

#include "services/accounts/Error.h"
#include "services/accounts/Holdings.h"
#include "services/accounts/Operations.h"
#include "services/accounts/Players.h"
#include "services/accounts/Rules.h"
#include "services/accounts/Secrets.h"
#include "services/accounts/Statistics.h"

#include <algorithm>
#include <set>

namespace vorlan::accounts {

static constexpr const char* LevelKey = "CharacterLevel";
static constexpr const char* TreeKey = "TalentTree";

static void Write(Transaction& call, const std::string& id, const char* key, const std::string& text) {
    call.Db.Do(
        "INSERT INTO fighter_data (fighter, key, value, updated) VALUES (:1, :2, :3, :4) "
        "ON CONFLICT (fighter, key) DO UPDATE SET value = excluded.value, updated = excluded.updated",
        id, key, text, call.Milliseconds());
}

static OwnedCharacter Load(Transaction& call, const std::string& id, const std::string& type) {
    OwnedCharacter character{id, type, DefaultCharacterLevel, {}};
    call.Db.Each<std::string, std::string>(
        "SELECT key, value FROM fighter_data WHERE fighter = :1",
        [&](const std::string& key, const std::string& value) {
            if (key == LevelKey) character.Level = ParseRecord<CharacterTitleDataLevel>(key, value);
            if (key == TreeKey) character.Tree = ParseRecord<CharacterTitleDataTalentTree>(key, value);
        },
        id);
    return character;
}

// Older accounts have characters under "char-" and the name.
static std::string OlderType(const std::string& itemId) {
    constexpr std::string_view prefix = "character.";
    return itemId.starts_with(prefix) ? "char-" + itemId.substr(prefix.size()) : itemId;
}
static std::string ItemOf(const std::string& type) {
    constexpr std::string_view older = "char-";
    return type.starts_with(older) ? "character." + type.substr(older.size()) : type;
}

static int32_t TokensEarned(Transaction& call, const OwnedCharacter& character) {
    const auto* sculptures = GetSculptureConfig(call.Config().Sculptures, call.Content.Rarity(ItemOf(character.Type)));
    return TalentTreePointsFromLevel(character.Level, call.Config().Levels) +
           (sculptures ? TalentTreePointsFromStars(character.Level, *sculptures) : 0);
}

// Operations.
static GetAllUsersCharactersResult GetAllUsersCharacters(
    Transaction& call, const GetAllUsersCharactersRequest& request) {
    return {CharactersOf(call, OrSelf(call, request.PlayFabId))};
}

static GetCharacterDataResult GetCharacterData(Transaction& call, const GetCharacterDataRequest& request) {
    return DataOf(call, request.CharacterId);
}

static GetCharacterStatisticsResult GetCharacterStatistics(
    Transaction& call, const GetCharacterStatisticsRequest& request) {
    GetCharacterStatisticsResult result;
    call.Db.Each<std::string, int64_t>(
        "SELECT name, value FROM fighter_statistic WHERE fighter = :1",
        [&](const std::string& name, int64_t value) { result.CharacterStatistics[name] = int32_t(value); },
        request.CharacterId);
    return result;
}

// It takes matches, and they take time: nobody gains more than there was time for, however often he says so.
static int32_t EarnExperience(Transaction& call, int64_t claimed) {
    const MatchRewardRules& reward = call.Content.Rules.MatchReward;
    const int64_t match = reward.SecondsBetween * 1000, mostOfMatch = call.Content.Rules.HighestMatchExperience;
    const int64_t now = call.Milliseconds();
    const int64_t trained =
        std::get<0>(*call.Db.One<int64_t>("SELECT trained_until FROM player WHERE id = :1", call.Player));
    const int64_t since = std::max(trained, now - reward.MatchesAtOnce * match);
    const int64_t gained = std::min(claimed, (now - since) * mostOfMatch / match);
    if (gained <= 0) return 0;
    call.Db.Do("UPDATE player SET trained_until = :1 WHERE id = :2", since + gained * match / mostOfMatch, call.Player);
    return int32_t(gained);
}

// Clients upload all they hold after every match, perhaps from long ago. So levels and stars stay as the service knows
// them, and only what the experience has grown by counts.
static EmptyResult UpdateCharacterData(Transaction& call, const UpdateCharacterDataRequest& request) {
    auto character = FindCharacter(call, request.CharacterId);
    if (!character) throw Error{ErrorCode::General, "That character belongs to somebody else"};
    for (const auto& [key, text] : request.Data) {
        const auto before = request.Before.find(key);
        const bool hasBefore = before != request.Before.end();
        if (hasBefore && before->second == text) continue;
        if (key == LevelKey) {
            const auto sent = ParseRecord<CharacterTitleDataLevel>(key, text);
            const auto old = hasBefore ? ParseRecord<CharacterTitleDataLevel>(key, before->second) : character->Level;
            const int64_t grown = int64_t(sent.TotalExperience) - old.TotalExperience;
            character->Level = WithExperience(character->Level, EarnExperience(call, grown), call.Config().Levels);
        } else if (key == TreeKey) {
            const auto sent = ParseRecord<CharacterTitleDataTalentTree>(key, text);
            if (!sent.ClaimedNodes) continue;
            std::set<std::string> guids;
            for (const auto& node : *sent.ClaimedNodes) guids.insert(node.Guid);
            if (guids.size() != sent.ClaimedNodes->size())
                throw Error{ErrorCode::General, "The talent tree has a talent twice"};
            if (std::ranges::any_of(*sent.ClaimedNodes,
                    [](const auto& node) {
                        return node.TotalUnlockedCount < 0 || node.TotalUnlockedCount > 1000 || node.Guid.size() > 100;
                    }) ||
                sent.ClaimedNodes->size() > 200 ||
                TokensUsed(sent) > std::max(TokensEarned(call, *character), TokensUsed(character->Tree)))
                throw Error{ErrorCode::General, "The talent tree uses more tokens than were earned"};
            if (!CanBecome(call.Content.Talents, character->Tree, sent))
                throw Error{ErrorCode::General, "Nobody can learn these talents"};
            character->Tree = sent;
        } else {
            throw Error{ErrorCode::General, "Characters have no such data"};
        }
    }
    Save(call, *character);
    return {};
}

// Server functions. `Refuse` gives a result its reason, and then nothing is changed.
template <class Result, class Detail>
static Result Refuse(Result result, Detail detail, const char* message) {
    result.ErrorDetail = detail;
    result.Message = message;
    return result;
}

template <class Result>
static Result Accept(Transaction& call, const OwnedCharacter& character) {
    Result result;
    result.Success = true;
    result.CharacterData = DataOf(call, character.Id);
    return result;
}

static bool IsBought(Transaction& call, const std::string& itemId) {
    return Owns(call, itemId) || Owns(call, call.Content.Rules.AllCharactersItemId);
}

static MigrateCharactersResult MigrateCharacters(Transaction& call, const MigrateCharactersRequest&) {
    MigrateCharactersResult result;
    for (const CatalogItem& item : call.Content.Catalog) {
        if (!call.Content.IsCharacter(item.ItemId) || !IsBought(call, item.ItemId) ||
            FindCharacterOfType(call, item.ItemId))
            continue;
        result.GrantedCharacters.push_back({AddCharacter(call, item).Id, item.ItemId, true});
    }
    result.Success = true;
    return result;
}

// Everybody gets the default fighter, and one of those that the lessons offer.
static bool IsFree(Transaction& call, const std::string& itemId) {
    if (itemId == call.Content.Rules.DefaultCharacter) return true;
    if (!std::ranges::count(call.Content.Rules.LessonCharacters, itemId)) return false;
    return !call.Db.One<std::string>(
        "SELECT what FROM ledger WHERE player = :1 AND reason = 'GrantCharacterFromTutorial' AND what <> :2 AND what "
        "<> :3",
        call.Player, call.Content.Rules.DefaultCharacter, itemId);
}

static GrantCharacterFromTutorialResult GrantCharacterFromTutorial(
    Transaction& call, const GrantCharacterFromTutorialRequest& request) {
    using Detail = GrantCharacterFromTutorialErrorDetail;
    GrantCharacterFromTutorialResult result;
    const CatalogItem* item = call.Content.FindItem(request.ItemId);
    if (!item || !call.Content.IsCharacter(item->ItemId))
        return Refuse(result, Detail::CharacterNotFound, "There is no such character");
    auto character = FindCharacterOfType(call, item->ItemId);
    const bool isNew = !character;
    if (isNew) {
        const bool ownsItem = Owns(call, item->ItemId);
        if (!ownsItem && !IsFree(call, item->ItemId))
            return Refuse(result, Detail::CharacterNotGrantable, "This character isn't free");
        if (!ownsItem) Grant(call, *item);
        character = AddCharacter(call, *item);
    }
    result = Accept<GrantCharacterFromTutorialResult>(call, *character);
    result.GrantedCharacter = {character->Id, character->Type, isNew};
    return result;
}

static const CharacterSculpturePriceConfig* PriceOfStar(Transaction& call, const std::string& itemId, int32_t star) {
    const auto* sculptures = GetSculptureConfig(call.Config().Sculptures, call.Content.Rarity(itemId));
    return sculptures ? GetSculpturePrice(*sculptures, star) : nullptr;
}

static CharacterStarLevelUpResult UnlockCharacter(Transaction& call, const UnlockCharacterRequest& request) {
    using Detail = CharacterStarLevelUpErrorDetail;
    const CatalogItem* item = call.Content.FindItem(request.ItemId);
    if (!item || !call.Content.IsCharacter(item->ItemId))
        return Refuse(CharacterStarLevelUpResult(), Detail::CharacterNotFound, "There is no such character");
    if (FindCharacterOfType(call, item->ItemId))
        return Refuse(CharacterStarLevelUpResult(), Detail::CharacterAlreadyOwned, "This character is yours already");
    if (!IsBought(call, item->ItemId)) {
        const auto* price = PriceOfStar(call, item->ItemId, 1);
        if (!price || !TryTake(call, "sculpture." + item->ItemId, price->SculpturesRequired))
            return Refuse(CharacterStarLevelUpResult(), Detail::InsufficientFunds, "There are too few sculptures");
        Grant(call, *item);
    }
    return Accept<CharacterStarLevelUpResult>(call, AddCharacter(call, *item));
}

static CharacterStarLevelUpResult CharacterStarLevelUp(Transaction& call, const CharacterStarLevelUpRequest& request) {
    using Detail = CharacterStarLevelUpErrorDetail;
    auto character = FindCharacter(call, request.CharacterId);
    if (!character)
        return Refuse(CharacterStarLevelUpResult(), Detail::CharacterNotFound, "There is no such character");
    const std::string item = ItemOf(character->Type);
    const auto* price = PriceOfStar(call, item, character->Level.Stars + 1);
    if (!price || !TryTake(call, "sculpture." + item, price->SculpturesRequired))
        return Refuse(CharacterStarLevelUpResult(), Detail::InsufficientFunds, "There are too few sculptures");
    ++character->Level.Stars;
    Save(call, *character);
    return Accept<CharacterStarLevelUpResult>(call, *character);
}

static CharacterLevelUpResult CharacterLevelUp(Transaction& call, const CharacterLevelUpRequest& request) {
    using Detail = CharacterLevelUpErrorDetail;
    auto character = FindCharacter(call, request.CharacterId);
    if (!character) return Refuse(CharacterLevelUpResult(), Detail::CharacterNotFound, "There is no such character");
    const auto* next = GetLevelUpConfig(call.Config().Levels, character->Level.Level + 1);
    if (!next || !CanLevelUp(character->Level, call.Config().Levels))
        return Refuse(
            CharacterLevelUpResult(), Detail::NotEnoughExperience, "There is too little experience, or too few stars");
    if (!TryPay(call, next->Currency, next->Price))
        return Refuse(CharacterLevelUpResult(), Detail::InsufficientFunds, "There are too few coins");
    ++character->Level.Level;
    character->Level.CurrentExperience -= next->ExperienceRequired;
    Save(call, *character);
    return Accept<CharacterLevelUpResult>(call, *character);
}

static ResetTalentTreeResult ResetTalentTree(Transaction& call, const ResetTalentTreeRequest& request) {
    using Detail = ResetTalentTreeErrorDetail;
    auto character = FindCharacter(call, request.CharacterId);
    if (!character) return Refuse(ResetTalentTreeResult(), Detail::CharacterNotFound, "There is no such character");
    if (!character->Tree.ClaimedNodes)
        return Refuse(ResetTalentTreeResult(), Detail::TalentTreeNotFound, "This character has no talent tree");
    if (TokensUsed(character->Tree) == 0)
        return Refuse(ResetTalentTreeResult(), Detail::TalentTreeEmpty, "No talent is claimed");
    if (!TryPay(call, SilverCoins, call.Content.Rules.TalentTreeResetPrice))
        return Refuse(ResetTalentTreeResult(), Detail::InsufficientFunds, "There are too few coins");
    character->Tree.ClaimedNodes->clear();
    Save(call, *character);
    return Accept<ResetTalentTreeResult>(call, *character);
}

static GetUserInventoryAndCharactersResult GetUserInventoryAndCharacters(
    Transaction& call, const GetUserInventoryAndCharactersRequest& request) {
    GetUserInventoryAndCharactersResult result;
    result.PlayFabId = OrSelf(call, request.PlayFabId);
    result.Inventory = Inventory(call, result.PlayFabId);
    for (const CharacterResult& character : CharactersOf(call, result.PlayFabId))
        result.Characters.push_back(
            {character.CharacterName, character.CharacterType, DataOf(call, character.CharacterId)});
    if (result.PlayFabId == call.Player) result.VirtualCurrency = Balances(call);
    result.Success = true;
    return result;
}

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
    return Load(call, std::get<0>(*row), std::get<1>(*row));
}

OwnedCharacter AddCharacter(Transaction& call, const CatalogItem& item) {
    const OwnedCharacter character{
        RandomText().substr(0, 16), item.ItemId, DefaultCharacterLevel, {.ClaimedNodes{std::in_place}}};
    call.Db.Do("INSERT INTO fighter (id, player, type, name, version) VALUES (:1, :2, :3, :4, 0)", character.Id,
        call.Player, item.ItemId, item.DisplayName);
    Save(call, character);
    return character;
}

void Save(Transaction& call, const OwnedCharacter& character) {
    Write(call, character.Id, LevelKey, ToJsonText(character.Level));
    Write(call, character.Id, TreeKey, ToJsonText(character.Tree));
    call.Db.Do("UPDATE fighter SET version = version + 1 WHERE id = :1", character.Id);
}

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

MatchRecord MatchRecordOf(Transaction& call) {
    MatchRecord record{.Rating = Rating(call, call.Player)};
    for (const ItemInstance& item : Inventory(call, call.Player)) record.Items.push_back(item.ItemId);
    for (const CharacterResult& owned : CharactersOf(call, call.Player)) {
        const OwnedCharacter character = Load(call, owned.CharacterId, owned.CharacterType);
        MatchRecord::Fighter& fighter = record.Fighters.emplace_back(
            MatchRecord::Fighter{character.Id, ItemOf(character.Type), character.Level, character.Tree});
        fighter.Rating = FighterRating(call, character.Id);
        AddLooks(call.Content, record.Items, fighter);
    }
    return record;
}

void AddCharacterOperations(Operations& operations) {
    operations.Add(GetAllUsersCharacters);
    operations.Add(GetCharacterData);
    operations.Add(GetCharacterStatistics);
    operations.Add(UpdateCharacterData);
    operations.AddFunction("MigrateCharacters", MigrateCharacters);
    operations.AddFunction("GrantCharacterFromTutorial", GrantCharacterFromTutorial);
    operations.AddFunction("UnlockCharacter", UnlockCharacter);
    operations.AddFunction("CharacterStarLevelUp", CharacterStarLevelUp);
    operations.AddFunction("CharacterLevelUp", CharacterLevelUp);
    operations.AddFunction("ResetTalentTree", ResetTalentTree);
    operations.AddFunction("GetUserInventory", GetUserInventoryAndCharacters);
}

}  // namespace vorlan::accounts
