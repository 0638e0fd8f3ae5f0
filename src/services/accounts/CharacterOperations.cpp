/*
 * Answers the requests about a player's characters: reading them, taking uploaded experience and
 * talents, granting, unlocking, raising levels and stars, and resetting talents. Uploads are
 * claims, so UpdateCharacterData passes them through TakeLevel and TakeTalents, which hold them
 * against time, matches and tokens earned. The other changes check first, then take payment, then
 * change the character and save it, and build their answer with Accept last. Refusals are thrown
 * as errors by the upload and returned as results by the rest.
 */
#include "services/accounts/Characters.h"
#include "services/accounts/Holdings.h"
#include "services/accounts/Operations.h"
#include "services/accounts/Players.h"
#include "services/accounts/RankedResults.h"
#include "services/accounts/Rules.h"
#include "services/accounts/Statistics.h"

#include <algorithm>
#include <set>

namespace vorlan::accounts {

// Talent points come from the level and from the stars. A rarity without a sculpture configuration
// gives none for stars, but those for the level still count.
static int32_t TokensEarned(Transaction& call, const OwnedCharacter& character) {
    const auto* sculptures = GetSculptureConfig(call.Config().Sculptures, call.Content.Rarity(character.ItemId()));
    return TalentTreePointsFromLevel(character.Level, call.Config().Levels) +
           (sculptures ? TalentTreePointsFromStars(character.Level, *sculptures) : 0);
}

static GetAllUsersCharactersResult GetAllUsersCharacters(
    Transaction& call, const GetAllUsersCharactersRequest& request) {
    return {CharactersOf(call, OrSelf(call, request.PlayFabId))};
}

static GetCharacterDataResult GetCharacterData(Transaction& call, const GetCharacterDataRequest& request) {
    return DataOf(call, request.CharacterId);
}

static GetCharacterStatisticsResult GetCharacterStatistics(
    Transaction& call, const GetCharacterStatisticsRequest& request) {
    // Only the current season is read, so a character without rows in it gets an empty map.
    GetCharacterStatisticsResult result;
    call.Db.Each<std::string, int64_t>(
        "SELECT name, value FROM fighter_statistic WHERE fighter = :1 AND season = :2",
        [&](const std::string& name, int64_t value) { result.CharacterStatistics[name] = int32_t(value); },
        request.CharacterId, Season(call));
    return result;
}

// No more than pay on one day.
static int64_t MatchesToLearnFrom(Transaction& call) {
    if (call.BelievesPlayer) return MillisecondsOfDay;  // more than there is time for
    const MatchRewardRules& reward = call.Content.Rules.MatchReward;
    const int64_t midnight = call.Day() * MillisecondsOfDay;
    const auto [ranked] =
        *call.Db.One<int64_t>("SELECT COUNT(*) FROM ranked_match WHERE player = :1 AND begun >= :2 AND paid <> :3",
            call.Player, midnight, NeverPaid);
    const auto [unranked] = *call.Db.One<int64_t>(
        "SELECT COUNT(*) FROM unranked_match WHERE player = :1 AND begun >= :2", call.Player, midnight);
    // Ranked and unranked matches are capped apart, so a surplus of one can't fill up the other.
    // The unseen ones are an allowance for matches the service has no row of. With 12 ranked and 4
    // unranked played, caps of 10 and 5, and 3 unseen, it is 10 + min(3 + 4, 5) = 15.
    return std::min<int64_t>(ranked, reward.RankedMatchesPerDay) +
           std::min<int64_t>(reward.UnseenMatchesPerDay + unranked, reward.UnrankedMatchesPerDay);
}

// It takes matches, and they take time: nobody gains more than there was time for, however often he says so, nor more than
// the matches of the day can have taught.
static int32_t EarnExperience(Transaction& call, int64_t claimed) {
    const MatchRewardRules& reward = call.Content.Rules.MatchReward;
    const int64_t match = std::max<int64_t>(reward.SecondsBetween * 1000, 1);  // where matches needn't wait, too
    const int64_t mostOfMatch = call.Content.Rules.HighestMatchExperience;
    const int64_t now = call.Milliseconds();
    const auto [trained, day, today] = *call.Db.One<int64_t, int64_t, int64_t>(
        "SELECT trained_until, trained_day, trained_today FROM player WHERE id = :1", call.Player);
    // A time in the future would make the time passed negative, and nothing could be gained until
    // the clock had caught up. It counts as zero instead, which the next line raises to the
    // longest span allowed.
    const bool wasSetBack = trained > now;  // the clock
    // Time saved up is worth MatchesAtOnce matches at most, however long the player was away. This
    // holds for somebody who has never trained, too.
    const int64_t since = std::max(wasSetBack ? 0 : trained, now - reward.MatchesAtOnce * match);
    // The sum of another day is void, so the count starts anew without anything having to reset
    // it.
    const int64_t before = day == call.Day() ? today : 0;
    const int64_t mostToday = MatchesToLearnFrom(call) * mostOfMatch;
    // The least of the claim, the time and the rest of the day wins. With matches of 60000 ms
    // worth 100 each, 120000 ms allow 200, so a claim of 150 is granted in full if the day has
    // room.
    const int64_t gained = std::min({claimed, (now - since) * mostOfMatch / match, mostToday - before});
    // A claim that is zero or negative ends here and writes nothing. So does a highest experience
    // of zero, by which the update below would divide.
    if (gained <= 0) return 0;
    // Only the time that the gain has used up is spent. In the example, 150 move trained_until on
    // by 90000 ms, and the other 30000 ms stay for the next upload.
    call.Db.Do("UPDATE player SET trained_until = :1, trained_day = :2, trained_today = :3 WHERE id = :4",
        since + gained * match / mostOfMatch, call.Day(), before + gained, call.Player);
    return int32_t(gained);
}

// Clients upload all they hold after every match, perhaps from long ago. So levels and stars stay as the service knows
// them, and only what the experience has grown by since `before` counts.
static void TakeLevel(
    Transaction& call, OwnedCharacter& character, const std::string& text, const std::string* before) {
    const auto sent = ParseRecord<CharacterTitleDataLevel>(CharacterLevelKey, text);
    // Without `before` the growth is measured from what the service has stored. With it, going
    // from 500 to 800 claims 300, even if 2000 are stored already.
    const auto old = before ? ParseRecord<CharacterTitleDataLevel>(CharacterLevelKey, *before) : character.Level;
    const int64_t grown = int64_t(sent.TotalExperience) - old.TotalExperience;
    character.Level = WithExperience(character.Level, EarnExperience(call, grown), call.Config().Levels);
}

// No client writes anything larger.
static bool IsPlausible(const std::vector<CharacterTitleDataTalentTreeNode>& nodes) {
    constexpr size_t MostNodes = 200, LongestGuid = 100;
    constexpr int32_t MostUnlocks = 1000;
    return nodes.size() <= MostNodes && std::ranges::all_of(nodes, [](const auto& node) {
        return 0 <= node.TotalUnlockedCount && node.TotalUnlockedCount <= MostUnlocks &&
               node.Guid.size() <= LongestGuid;
    });
}

// Whoever knows an older tree would take back what was learned on another device.
static void TakeTalents(
    Transaction& call, OwnedCharacter& character, const std::string& text, const std::string* before) {
    const auto sent = ParseRecord<CharacterTitleDataTalentTree>(TalentTreeKey, text);
    // An upload without a list of nodes leaves the stored tree alone, whereas an empty list is a
    // tree like any other and goes through the checks.
    if (!sent.ClaimedNodes) return;
    // This compares the stored tree with the one the client started from. A client that sends no
    // `before` skips it, and only the checks below apply.
    if (before && !HaveSameTalents(character.Tree, ParseRecord<CharacterTitleDataTalentTree>(TalentTreeKey, *before)))
        throw Error{ErrorCode::General, "The talents have changed meanwhile"};
    std::set<std::string> guids;
    for (const auto& node : *sent.ClaimedNodes) guids.insert(node.Guid);
    // A set drops repeated ids, so a smaller size means that one came twice.
    if (guids.size() != sent.ClaimedNodes->size())
        throw Error{ErrorCode::General, "The talent tree has a talent twice"};
    // A stored tree may use more than is earned by today's configuration. Its own use is then the
    // limit: with 10 earned and 12 in use, a tree of 12 still passes and one of 13 doesn't.
    const int32_t tokens = std::max(TokensEarned(call, character), TokensUsed(character.Tree));
    // IsPlausible has to stand first, so that TokensUsed gets no negative or huge counts from a
    // client.
    if (!IsPlausible(*sent.ClaimedNodes) || TokensUsed(sent) > tokens)
        throw Error{ErrorCode::General, "The talent tree uses more tokens than were earned"};
    if (!CanBecome(call.Content.Talents, character.Tree, sent))
        throw Error{ErrorCode::General, "Nobody can learn these talents"};
    character.Tree = sent;
}

static EmptyResult UpdateCharacterData(Transaction& call, const UpdateCharacterDataRequest& request) {
    // All entries change this one copy, and it is saved once after the loop. If any of them
    // throws, Save isn't reached.
    auto character = FindCharacter(call, request.CharacterId);
    if (!character) throw Error{ErrorCode::General, "That character belongs to somebody else"};
    for (const auto& [key, text] : request.Data) {
        const auto found = request.Before.find(key);
        const std::string* before = found == request.Before.end() ? nullptr : &found->second;
        // Text that equals its `before` holds no change, so it is skipped unparsed and can't fail
        // on an outdated talent tree.
        if (before && *before == text) continue;
        if (key == CharacterLevelKey) TakeLevel(call, *character, text, before);
        else if (key == TalentTreeKey) TakeTalents(call, *character, text, before);
        else throw Error{ErrorCode::General, "Characters have no such data"};
    }
    Save(call, *character);
    return {};
}

// Gives a result its reason, and then nothing is changed.
template <class Result, class Detail>
static Result Refuse(Result result, Detail detail, const char* message) {
    // Result is a copy, and Success stays as it was. Callers must refuse before their first write,
    // as nothing is undone here.
    result.ErrorDetail = detail;
    result.Message = message;
    return result;
}

template <class Result>
static Result Accept(Transaction& call, const OwnedCharacter& character) {
    Result result;
    result.Success = true;
    // Data is looked up by id, not taken from `character`, so changes must be saved before Accept
    // is called.
    result.CharacterData = DataOf(call, character.Id);
    return result;
}

// Owning the item itself or the one for all characters is enough. Neither says that the character
// has been added yet, which callers ask of FindCharacterOfType.
static bool IsBought(Transaction& call, const std::string& itemId) {
    return Owns(call, itemId) || Owns(call, call.Content.Rules.AllCharactersItemId);
}

static MigrateCharactersResult MigrateCharacters(Transaction& call, const MigrateCharactersRequest&) {
    MigrateCharactersResult result;
    for (const CatalogItem& item : call.Content.Catalog) {
        // Characters that are there already are passed over, so a second call grants nothing more.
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
    // Only tutorial grants of some third character stand in the way. After one lesson character
    // was granted, another isn't free, but the same one still is, and the default fighter doesn't
    // use up the choice.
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
    // Asking again for a character that is there succeeds without a grant, and `isNew` tells the
    // client the difference.
    const bool isNew = !character;
    if (isNew) {
        const bool ownsItem = Owns(call, item->ItemId);
        if (!ownsItem && !IsFree(call, item->ItemId))
            return Refuse(result, Detail::CharacterNotGrantable, "This character isn't free");
        // Somebody who has the item but no character yet gets just the character, not the item a
        // second time.
        if (!ownsItem) Grant(call, *item);
        character = AddCharacter(call, *item);
    }
    // Accept makes a whole new result, so GrantedCharacter has to be filled in afterwards.
    result = Accept<GrantCharacterFromTutorialResult>(call, *character);
    result.GrantedCharacter = {character->Id, character->Type, isNew};
    return result;
}

// `star` is the one to be reached: 1 unlocks a character, and one with 2 stars asks for 3. Null
// means that it has no price, which both callers refuse as InsufficientFunds.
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
    // Whoever has bought the character pays no sculptures and needs no grant. For others TryTake
    // is the last check, so no refusal can follow once sculptures are taken.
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
    const std::string item = character->ItemId();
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
    const int32_t level = character->Level.Level + 1;
    // A client may name the level it wants. If a request for level 5 comes again after it was
    // reached, the next is 6, so it is refused instead of paying for another level.
    if (request.Level.value_or(level) != level)
        return Refuse(CharacterLevelUpResult(), Detail::NotEnoughExperience, "That isn't the next level any more");
    const auto* next = GetLevelUpConfig(call.Config().Levels, level);
    if (!next || !CanLevelUp(character->Level, call.Config().Levels))
        return Refuse(
            CharacterLevelUpResult(), Detail::NotEnoughExperience, "There is too little experience, or too few stars");
    if (!TryPay(call, next->Currency, next->Price))
        return Refuse(CharacterLevelUpResult(), Detail::InsufficientFunds, "There are too few coins");
    ++character->Level.Level;
    // Experience beyond the requirement carries over: 130 with 100 required leaves 30.
    // TotalExperience stays untouched, since TakeLevel measures growth by it.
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
    // Checked before TryPay, so nobody pays for resetting a tree in which nothing is claimed.
    if (TokensUsed(character->Tree) == 0)
        return Refuse(ResetTalentTreeResult(), Detail::TalentTreeEmpty, "No talent is claimed");
    if (!TryPay(call, SilverCoins, call.Content.Rules.TalentTreeResetPrice))
        return Refuse(ResetTalentTreeResult(), Detail::InsufficientFunds, "There are too few coins");
    // The list is emptied but stays present, so another reset reports TalentTreeEmpty rather than
    // TalentTreeNotFound.
    character->Tree.ClaimedNodes->clear();
    Save(call, *character);
    return Accept<ResetTalentTreeResult>(call, *character);
}

void AddCharacterOperations(Operations& operations) {
    operations.Add(GetAllUsersCharacters);
    operations.Add(GetCharacterData);
    operations.Add(GetCharacterStatistics);
    operations.Add(UpdateCharacterData);
    operations.AddFunction("MigrateCharacters", MigrateCharacters);
    // This name is also the reason that IsFree looks for in the ledger.
    operations.AddFunction("GrantCharacterFromTutorial", GrantCharacterFromTutorial);
    operations.AddFunction("UnlockCharacter", UnlockCharacter);
    operations.AddFunction("CharacterStarLevelUp", CharacterStarLevelUp);
    operations.AddFunction("CharacterLevelUp", CharacterLevelUp);
    operations.AddFunction("ResetTalentTree", ResetTalentTree);
}

}  // namespace vorlan::accounts
