/*
 * Decides what a player's record may hold, and makes rooms, bots and prepared matches out of
 * authored assets. CorrectionFor hands out a function that rebuilds a record from its owner's
 * account, and StandInFor sends a record that it makes itself through the same function. For
 * strangers, OpenRoom draws an arena and a seed into the room's properties, SecondsUntilBots tells
 * how long to wait, and Prepare reads those properties back and fills free places through MakeBot.
 * The draws share one generator, so what a seed yields depends on the order of the calls.
 */
#include "match/judge/ContentRules.h"

#include "base/Log.h"
#include "match/flow/RankedResult.h"
#include "player/rooms/PhotonExtensionMethods.h"
#include "sim/bots/BotConfiguration.h"
#include "sim/frame/AbstractGameType.h"
#include "sim/kernel/SimRelayMessages.h"
#include "sim/tuning/GameData.h"
#include "sim/tuning/MapConfig.h"

#include <boost/algorithm/string/predicate.hpp>

#include <algorithm>
#include <cctype>
#include <limits>

namespace vorlan {

using namespace PhotonExtensionMethods;

// Assets are found by name: "Thor" leads to "ThorGrowth". Callers take null for a fighter that
// doesn't exist, and must check for it.
static const sim::FighterGrowth* GrowthOf(const std::string& character) {
    return sim::SimAssetDB::Find<sim::FighterGrowth>(character + "Growth");
}

static const sim::Matchmaking& Known() { return sim::Matchmaking::Authored(); }

// Up to `end`, which isn't among them.
static int Draw(int first, int end, std::mt19937& random) {
    // Draw(3, 6) gives 3, 4 or 5. An empty or reversed range gives its first number, as the
    // distribution must not get a lower bound above its upper one.
    return end <= first ? first : std::uniform_int_distribution(first, end - 1)(random);
}

template <class List>
static const auto& DrawFrom(const List& list, std::mt19937& random) {
    // For an empty list Draw returns 0, and at() then throws instead of reading beyond the end.
    return list.at(size_t(Draw(0, int(list.size()), random)));
}

// --- What players bring ---

static sim::PlayerConfig Grow(sim::PlayerConfig config, const sim::FighterGrowth& growth,
    const accounts::CharacterTitleDataLevel& level, const accounts::CharacterTitleDataTalentTree& talents) {
    std::vector<sim::ClaimedTalent> claimed;
    // An account without claimed nodes grows by level and stars alone.
    if (talents.ClaimedNodes)
        for (const auto& [guid, steps] : *talents.ClaimedNodes) claimed.push_back({guid, steps});
    return growth.Grow(std::move(config), level.Level, level.Stars, claimed);
}

// He chooses the fighter and the look, of those that he owns. Who has no fighter yet may try one. All else that counts
// is known.
static std::vector<uint8_t> CorrectRecord(std::span<const uint8_t> record, const accounts::MatchRecord& owner,
    const std::string& fighterId, bool countsProgress) {
    constexpr size_t Behind = sim::SimRecordOrigin::ByteCount;
    // The record ends in an origin of fixed length, which is cut off before the player is read. A
    // shorter record is refused first, since the subtraction below would wrap around.
    if (record.size() < Behind) return {};
    auto player = sim::RuntimePlayer::FromByteArray(record.first(record.size() - Behind));
    const sim::FighterGrowth* growth = player ? GrowthOf(player->PlayerConfig.Character) : nullptr;
    if (!growth) return {};
    // This is the fighter on trial: the one he asks for, at the default level. It stays only for
    // an owner without any fighters; whoever owns some must name one of them.
    accounts::MatchRecord::Fighter fighter{.ItemId = growth->ItemId, .Level = accounts::DefaultCharacterLevel};
    const auto owned = std::ranges::find(owner.Fighters, fighterId, &accounts::MatchRecord::Fighter::Id);
    if (owned != owner.Fighters.end()) fighter = *owned;
    else if (!owner.Fighters.empty()) return {};
    // The id names an owned fighter, while the record names a character. Both must mean the same
    // item, or he could bring one fighter with the progress of another.
    if (growth->ItemId != fighter.ItemId) return {};

    sim::PlayerConfig& config = player->PlayerConfig;
    config = Grow(std::move(config), *growth, fighter.Level, fighter.Talents);
    // Where progress doesn't count, what Grow has given is wiped again. This has to follow Grow,
    // which would otherwise put it back.
    if (!countsProgress) {
        config.CharacterLevel = config.CharacterStars = 0;
        config.Attributes = {};
        config.Empowerments = {};
        config.Modifiers.clear();
    }
    config.EloRating = owner.Rating;
    config.CharacterEloRating = fighter.Rating;
    config.Debug = false;
    config.BotConfig = {};
    // A look that he doesn't own falls back to the default instead of costing him his place: no
    // skin, palette 0, and below an empty gear slot. A foreign fighter, in contrast, empties the
    // whole record.
    if (std::ranges::count(fighter.Skins, config.SkinIndex.Value) == 0) config.SkinIndex = {};
    if (std::ranges::count(fighter.ColorPalettes, config.ColorPaletteIndex) == 0) config.ColorPaletteIndex = 0;
    sim::PlayerConfigGear& gear = config.GearConfig;
    for (std::string* item : {&gear.HeadGearItemId, &gear.WeaponGearItemId, &gear.BackGearItemId})
        if (std::ranges::count(owner.Items, *item) == 0) item->clear();
    // ToPayload writes a new origin behind the player, so nothing remains of the one that was
    // sent.
    return player->ToPayload(0);
}

MatchRules::Correction ContentRules::CorrectionFor(
    const MatchOffer& match, accounts::MatchRecord owner, const std::string& fighterId) const {
    const auto config = sim::RuntimeConfig::FromByteArray(match.RuntimeConfig);
    // Progress counts only if the configuration can be read and overrides no attributes.
    const bool countsProgress = config && config->GameConfig.AttributesOverrideConfiguration.IsNone();
    // The function owns copies of the account and the id, so it may be kept and called after this
    // call has ended. It leaves an empty vector in place of a refused record.
    return [owner = std::move(owner), fighterId, countsProgress](std::vector<uint8_t>& record) {
        record = CorrectRecord(record, owner, fighterId, countsProgress);
        if (record.empty()) LogWarning("Somebody brings a fighter who isn't his, {0}, and stays out.", fighterId);
    };
}

// --- Matches of strangers ---

// What bots go by.
static sim::PlayerConfig AsPlayer(const Contestant& contestant) {
    const PropertyTable& table = contestant.Member.Properties;
    sim::PlayerConfig player;
    player.TeamId = TryGetProperty<int>(table, PlayerKeys::TeamId).value_or(0);
    // The account's rating goes before the one in the player's own properties, which counts only
    // without a record.
    player.EloRating =
        contestant.Record ? contestant.Record->Rating : TryGetProperty<int>(table, PlayerKeys::Rating).value_or(0);
    const auto request = TryGetRecord<RoomCharacterRequest>(table, PlayerKeys::Character);
    if (!request) return player;
    player.Character = request->Character;
    player.ColorPaletteIndex = request->Gear.ColorPaletteIndex;
    player.SkinIndex.HasValue = !request->Gear.SkinItemId.empty();
    if (!contestant.Record) {
        player.CharacterEloRating = request->Rating;
        player.CharacterLevel = TryGetRecord<PhotonPlayerRpgValues>(table, PlayerKeys::RpgValues)
                                    .value_or(PhotonPlayerRpgValues())
                                    .CharacterLevel;
    } else if (const sim::FighterGrowth* growth = GrowthOf(request->Character)) {
        // Accounts list fighters by item and requests name a character; the growth asset links the
        // two. If no fighter matches, rating and level stay at their defaults, and the player's
        // word isn't taken instead.
        for (const accounts::MatchRecord::Fighter& fighter : contestant.Record->Fighters) {
            if (fighter.ItemId != growth->ItemId) continue;
            player.CharacterEloRating = fighter.Rating;
            player.CharacterLevel = fighter.Level.Level;
        }
    }
    return player;
}

// Of whom no account tells fights as a beginner.
std::vector<uint8_t> ContentRules::StandInFor(const MatchOffer& match, const Contestant& contestant) const {
    const PropertyTable& table = contestant.Member.Properties;
    const auto request = TryGetRecord<RoomCharacterRequest>(table, PlayerKeys::Character);
    const sim::FighterGrowth* growth = request ? GrowthOf(request->Character) : nullptr;
    // Without a readable request for a known fighter there is nobody to stand in for, and the
    // empty result says so.
    if (!growth) return {};
    sim::PlayerConfig player = AsPlayer(contestant);
    player.SetCharacterData(request->Character);
    player.UserName = TryGetProperty<std::string>(table, PlayerKeys::PlayerName).value_or("");
    player.GearConfig = {request->Gear.HeadGearItemId, request->Gear.WeaponItemId, request->Gear.BackItemId};
    std::vector<uint8_t> record = sim::RuntimePlayer{std::move(player)}.ToPayload(contestant.Member.ActorNumber);
    // A missing account becomes an empty one, whose lack of fighters lets CorrectRecord hand out
    // the trial fighter.
    const accounts::MatchRecord owner = contestant.Record ? *contestant.Record : accounts::MatchRecord();
    const auto fighter = std::ranges::find(owner.Fighters, growth->ItemId, &accounts::MatchRecord::Fighter::ItemId);
    CorrectionFor(match, owner, fighter == owner.Fighters.end() ? "" : fighter->Id)(record);
    return record;
}

// Takes the first asset whose name matches the bracket's without regard to case, so "hard" and
// "Hard" are the same. An unknown name is logged, and the bot still gets one of the authored
// difficulties, drawn at random.
static sim::BotDifficultyConfigurationLink DifficultyOf(const RankedConfigBotConfig& bracket, std::mt19937& random) {
    for (const auto* difficulty : sim::SimAssetDB::FindAll<sim::BotDifficultyConfiguration>())
        if (boost::iequals(difficulty->Difficulty, bracket.Difficulty)) return difficulty;
    LogError("Difficulty {0} not found for bracket: {1}-{2}! Please check the server-side ranked configuration!",
        bracket.Difficulty, bracket.MinEloValue, bracket.MaxEloValue);
    return DrawFrom(Known().RankedMatch.GameData->BotConfiguration->BotDynamicDifficulties, random);
}

// With a difference of 30, a player of 300 meets bots from 270 to 329, as Draw leaves out the
// upper end. A difference of 0 stands for 50, a negative one counts as positive, and a rating
// below 0 becomes 0.
static int DrawRating(const RankedConfigBotConfig& bracket, int playersRating, std::mt19937& random) {
    const int difference = bracket.BotEloMaxDifference != 0 ? std::abs(bracket.BotEloMaxDifference) : 50;
    return std::max(Draw(playersRating - difference, playersRating + difference, random), 0);
}

// With differences of 2 and 3, a player of level 20 meets levels 18 to 22, since the end of 23
// isn't drawn. For level 49 the end is held at 50, so 47 to 49 remain.
static int DrawLevel(const RankedConfigBotLevelConfig& rule, int playersLevel, std::mt19937& random) {
    constexpr int HighestLevel = 50;
    const int lowest = std::max(playersLevel - rule.LowerLevelDifference, 0);
    return Draw(lowest, std::min(playersLevel + rule.HigherLevelDifference, HighestLevel), random);
}

// Nobody meets the same stranger again soon, with another fighter and other trophies.
std::string ContentRules::DrawNewName() {
    // Half of the pairs of first and last names are remembered, say 300 of 20 times 30. The other
    // half stays free, so that the loop below can find a new one.
    const size_t mostRemembered = Known().FirstNames.size() * Known().LastNames.size() / 2;
    for (;;) {
        const bool hasNumber = Draw(0, 2, random) == 0;
        const std::string name = Known().DrawName(hasNumber, Draw(0, 2, random) == 0, random);
        std::string words = name;
        // The same words with another number are no new name, so digits and spaces go before
        // comparing. The parameter is unsigned because isdigit must not get a negative letter.
        std::erase_if(words, [](unsigned char letter) { return letter == ' ' || std::isdigit(letter); });
        if (std::ranges::count(lastNames, words) > 0) continue;
        lastNames.push_back(words);
        if (lastNames.size() > mostRemembered) lastNames.pop_front();
        return name;
    }
}

sim::PlayerConfig ContentRules::MakeBot(
    int place, const RankedConfigBotConfig& bracket, const sim::PlayerConfig& player) {
    auto fighters = sim::SimAssetDB::FindAll<sim::FighterGrowth>();
    // The list is this function's own, so the assets themselves stay. At least one fighter must
    // remain, or DrawFrom throws.
    std::erase_if(fighters, [](const sim::FighterGrowth* each) {
        return std::ranges::count(Known().DisabledFighters, each->Character) > 0;
    });
    const sim::FighterGrowth& fighter = *DrawFrom(fighters, random);
    const sim::BotDifficultyConfigurationLink difficulty = DifficultyOf(bracket, random);
    const auto [fewest, beyondMost] = difficulty->RpgLevel.MinMaxEmpowerments;
    // The level is drawn before GrowBot, which makes the bot from it.
    const int level = DrawLevel(bracket.LevelConfig, player.CharacterLevel, random);
    sim::PlayerConfig bot = fighter.GrowBot({}, level, Draw(fewest, beyondMost, random), random);
    bot.SetCharacterData(fighter.Character);
    // The last palette is left out: of 4 palettes, only 0 to 2 come up.
    bot.ColorPaletteIndex = Draw(0, sim::PalettesOfFighter - 1, random);
    // A bot's place is also its team, which is how Prepare tells the free places.
    bot.IndexInRoom = bot.TeamId = place;
    bot.TotalValueToDate = uint32_t(Draw(0, 5000, random));
    bot.UserName = DrawNewName();
    bot.EloRating = DrawRating(bracket, player.EloRating, random);
    bot.CharacterEloRating = DrawRating(bracket, player.CharacterEloRating, random);
    bot.BotConfig.Difficulty = difficulty;
    bot.BotConfig.HideBotInformation = true;
    return bot;
}

PropertyTable ContentRules::OpenRoom(bool isRanked) {
    const sim::Matchmaking& known = Known();
    // Braces are evaluated in order, so the arena is drawn before the seed. The seed keeps all 32
    // bits of the generator and may therefore be negative.
    return {{RoomKeys::Arena, AsJson(ArenaRoomConfig{DrawFrom(known.Arenas, random)})},
        {RoomKeys::MaxPlayablePlayers, isRanked ? known.RankedMatchPlaces : known.QuickMatchPlaces},
        {RoomKeys::Seed, int32_t(random())}};
}

double ContentRules::TotalCountdown() const { return Known().totalCountdownInSeconds; }

double ContentRules::SecondsUntilBots(const Contestant& first) {
    const RankedConfigBotConfig* bracket = ranked().GetBotConfig(AsPlayer(first).EloRating);
    // Infinity means that bots never come: they are switched off, or no bracket fits the rating.
    if (!ranked().ReplaceWithBotsEnabled || !bracket) return std::numeric_limits<double>::infinity();
    if (bracket->ForcedReplaceWithBots()) return 0;
    // A maximum below the minimum is raised to it, as the distribution needs ordered bounds.
    return std::uniform_real_distribution(double(bracket->TimeToReplaceMin),
        double(std::max(bracket->TimeToReplaceMin, bracket->TimeToReplaceMax)))(random);
}

static void SetGameType(sim::RuntimeConfig& config, const std::string& name) {
    // An empty name, or one that no asset has, leaves the game type as authored.
    for (const auto* type : sim::SimAssetDB::FindAll<sim::AbstractGameType>())
        if (!name.empty() && boost::iequals(type->Name, name)) config.GameModeData.GameType = type;
}

PreparedMatch ContentRules::Prepare(const Room& room, const std::vector<Contestant>& contestants) {
    // OpenRoom sets no type, and a room without one counts as a quick match.
    const bool isRanked = TryGetProperty<int>(room.Properties, RoomKeys::Type) == int(RoomTypes::RankedMatch);
    const int places = isRanked ? Known().RankedMatchPlaces : Known().QuickMatchPlaces;
    // This is a copy, so the seed, arena and bots set below don't reach the authored configuration
    // from which later matches start.
    sim::RuntimeConfig config = isRanked ? Known().RankedMatch : Known().QuickMatch;
    config.Seed = TryGetProperty<int>(room.Properties, RoomKeys::Seed).value_or(0);
    config.MapConfig = TryGetRecord<ArenaRoomConfig>(room.Properties, RoomKeys::Arena)->Arena + "MapConfig";
    // The map is read through the link just set, so these two lines must keep their order.
    config.Map = config.MapConfig->Map;

    std::vector<sim::PlayerConfig> players;
    for (const Contestant& contestant : contestants) players.push_back(AsPlayer(contestant));
    std::vector<sim::PlayerConfig>& bots = config.GameConfig.Bots;
    // The first contestant sets the bracket and the measure for the bots. There must be one, or
    // at() throws.
    if (const RankedConfigBotConfig* bracket = ranked().GetBotConfig(players.at(0).EloRating)) {
        if (isRanked) SetGameType(config, bracket->GameType);
        // Each place whose number no player has as his team gets a bot. With 4 places and one
        // player in team 1, bots take 0, 2 and 3.
        for (int place = 0; place < places && ranked().ReplaceWithBotsEnabled; ++place)
            if (std::ranges::count(players, place, &sim::PlayerConfig::TeamId) == 0)
                bots.push_back(MakeBot(place, *bracket, players[0]));
    }
    // The bots lie within config, so they must get their final look before ToByteArray writes it.
    sim::DressApart(bots, players);

    RankedRoomRatings ratings;
    std::vector<accounts::RankedPlayer> ratedBots;
    for (const sim::PlayerConfig& each : players)
        ratings.properties.push_back({each.TeamId, each.EloRating, each.CharacterEloRating});
    // Bots follow the players in the order in which the configuration holds them. Both lists must
    // get the same numbers, since one goes into the room's properties and the other is returned as
    // the rated bots.
    for (const sim::PlayerConfig& bot : bots) {
        ratings.properties.push_back({bot.TeamId, bot.EloRating, bot.CharacterEloRating});
        ratedBots.push_back({.Team = bot.TeamId, .Rating = bot.EloRating, .CharacterRating = bot.CharacterEloRating});
    }
    sim::SimSessionConfig session = Known().DeterministicConfig;
    // Only people count as players here; bots are told separately as BotCount.
    session.PlayerCount = int32_t(players.size());
    return {{.RuntimeConfig = config.ToByteArray(), .Session = session, .BotCount = int32_t(bots.size())},
        {{RoomKeys::ReplacedWithBots, int(!bots.empty())}, {RoomKeys::TeamRatings, AsJson(ratings)}},
        std::move(ratedBots)};
}

}  // namespace vorlan
