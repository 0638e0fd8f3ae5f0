#include "match/judge/ContentRules.h"

#include "match/flow/RankedResult.h"
#include "match/judge/MatchJudge.h"
#include "player/rooms/PhotonExtensionMethods.h"
#include "sim/content/ShippedContent.h"

#include <gtest/gtest.h>

#include <map>

using namespace vorlan;

namespace {

struct ContentRulesTest : sim::ShippedContent {
    RankedConfig ranked{.ReplaceWithBotsEnabled = true,
        .BotConfig = {{.TimeToReplaceMin = 12,
            .TimeToReplaceMax = 18,
            .MaxEloValue = 5000,
            .BotEloMaxDifference = 30,
            .LevelConfig = {.LowerLevelDifference = 2, .HigherLevelDifference = 3},
            .Difficulty = "hard"}}};
    // The lambda returns the member itself and not a copy, so a test may change ranked and the
    // rules see it at their next call.
    ContentRules rules{[this]() -> const RankedConfig& { return ranked; }};

    // He has a Thor of level 20, with one talent and a second dress, and a helmet.
    const accounts::MatchRecord owner{.Rating = 300,
        .Fighters = {{.Id = "own",
            .ItemId = "character.thor",
            .Level = {.Level = 20, .Stars = 2},
            .Talents = {.ClaimedNodes = {{{"attack.fists", 3}}}},
            .Rating = 250,
            .Skins = {1},
            .ColorPalettes = {2}}},
        .Items = {"helmet"}};

    // Sends a claim through the correction as a client's bytes would go, and reads the result
    // back. No value means that the record was refused.
    std::optional<sim::PlayerConfig> Corrected(sim::PlayerConfig claimed, const std::string& fighter = "own") const {
        std::vector<uint8_t> record = sim::RuntimePlayer{std::move(claimed)}.ToPayload(3);
        const sim::MatchSetup match = sim::PrepareMatch({.Players = {"Thor"}});
        rules.CorrectionFor({.RuntimeConfig = match.RuntimeConfig.ToByteArray()}, owner, fighter)(record);
        if (record.empty()) return std::nullopt;
        const std::span<const uint8_t> bytes(record);
        // The origin that ToPayload puts behind the player has to be cut off before reading.
        return sim::RuntimePlayer::FromByteArray(bytes.first(bytes.size() - sim::SimRecordOrigin::ByteCount))
            ->PlayerConfig;
    }
};

TEST_F(ContentRulesTest, PlayersChooseAmongWhatTheyOwn) {
    // Of these claims only the name, the fighter and the helmet are to survive. The others go
    // beyond the account or name things that he doesn't own.
    sim::PlayerConfig boaster;
    boaster.SetCharacterData("Thor");
    boaster.UserName = "Ada";
    boaster.Attributes = sim::AllAttributes(36);
    boaster.Modifiers = {"HeavyShield", "SecondWind"};
    boaster.Empowerments = {1, 1, 1};
    boaster.CharacterLevel = boaster.EloRating = 5000;
    boaster.SkinIndex = std::optional(0);
    boaster.ColorPaletteIndex = 3;
    boaster.GearConfig = {"helmet", "hammer", ""};
    const sim::PlayerConfig is = Corrected(boaster).value();
    EXPECT_EQ(is.UserName, "Ada");
    // The level gives 20 / 4 = 5 and 2 more are added, then the talent's three steps bring 3 * 6 =
    // 18, which makes 25. Air speed has no talent and stays at 7. The claimed 36 shows in neither.
    EXPECT_EQ(is.Attributes.Attack.DamageGround, sim::Fixed(20) / 4 + 2 + 3 * 6);
    EXPECT_EQ(is.Attributes.Agility.AirSpeed, sim::Fixed(20) / 4 + 2);
    // Progress counts in this match, as the level of 20 below shows, so it is growing by the
    // account that drops the claimed modifiers and empowerments, not the wiping for matches
    // without progress.
    EXPECT_TRUE(is.Modifiers.empty());
    EXPECT_EQ(is.Empowerments.Attack, 0);
    EXPECT_EQ(std::tuple(is.CharacterLevel, is.EloRating, is.CharacterEloRating), std::tuple(20, 300, 250));
    // He owns skin 1 and palette 2 but asks for skin 0 and palette 3, so he is left without a skin
    // and with palette 0.
    EXPECT_FALSE(is.SkinIndex.HasValue);
    EXPECT_EQ(is.ColorPaletteIndex, 0);
    EXPECT_EQ(is.GearConfig.HeadGearItemId, "helmet");
    // The hammer isn't among his items. Its slot is emptied, while the helmet beside it stays.
    EXPECT_EQ(is.GearConfig.WeaponGearItemId, "");

    boaster.SkinIndex = std::optional(1);
    boaster.ColorPaletteIndex = 2;
    EXPECT_TRUE(Corrected(boaster)->SkinIndex.HasValue);
    EXPECT_EQ(Corrected(boaster)->ColorPaletteIndex, 2);
    // Since he has fighters, an id that isn't among them is refused and not taken for a trial.
    EXPECT_FALSE(Corrected(boaster, "somebody else's"));
    // The id still means Thor, and the item of Anubis is another one.
    boaster.SetCharacterData("Anubis");
    EXPECT_FALSE(Corrected(boaster));
}

TEST_F(ContentRulesTest, WhoDoesntComeLeavesHisFighterToABot) {
    const sim::MatchSetup match = sim::PrepareMatch({.Players = {"Thor"}});
    const MatchOffer offer{.RuntimeConfig = match.RuntimeConfig.ToByteArray()};
    RoomMember member{.ActorNumber = 1, .Properties = {{"PlayerName", "Ada"}}};
    // Nobody can stand in until the member's properties tell which fighter he wants.
    EXPECT_TRUE(rules.StandInFor(offer, {member, &owner}).empty());
    member.Properties["Character"] = R"({"Character": "Thor", "Gear": {"HeadGearItemId": "helmet"}})";
    // The same request is made with the account and without it. Without it nothing tells of a
    // level or a helmet, so the fighter begins at level 1 with an empty slot.
    for (const accounts::MatchRecord* record : {&owner, static_cast<const accounts::MatchRecord*>(nullptr)}) {
        const std::vector<uint8_t> standIn = rules.StandInFor(offer, {member, record});
        const std::span<const uint8_t> bytes(standIn);
        const auto player =
            sim::RuntimePlayer::FromByteArray(bytes.first(bytes.size() - sim::SimRecordOrigin::ByteCount));
        ASSERT_TRUE(player);
        const sim::PlayerConfig& fighter = player->PlayerConfig;
        EXPECT_EQ(std::pair(fighter.UserName, fighter.Character), std::pair(std::string("Ada"), std::string("Thor")));
        EXPECT_FALSE(fighter.CharacterData.IsNone());
        EXPECT_EQ(fighter.CharacterLevel, record ? 20 : 1);
        EXPECT_EQ(fighter.GearConfig.HeadGearItemId, record ? "helmet" : "");
    }
}

TEST_F(ContentRulesTest, EveryArenaAndEveryColourButTheLastIsDrawn) {
    const RoomMember member{.ActorNumber = 1, .Properties = {{"Character", R"({"Character": "Thor"})"}}};
    std::map<std::string, int> arenas;
    std::map<int, int> colours;
    // Four arenas in 80 matches come up about 20 times each. The rules are seeded at random in
    // each run, so the bounds of 3 and 5 lie far below the average to leave room for chance.
    for (int match = 0; match < 80; ++match) {
        Room room;
        room.Properties = rules.OpenRoom(true);
        // OpenRoom leaves the type to the caller; 3 makes Prepare take the room for a ranked one.
        room.Properties["C0"] = 3;
        ++arenas[std::get<std::string>(room.Properties.at("C1"))];
        const PreparedMatch prepared = rules.Prepare(room, {{member, &owner}});
        const sim::PlayerConfig bot =
            sim::RuntimeConfig::FromByteArray(prepared.Offer.RuntimeConfig)->GameConfig.Bots[0];
        if (bot.Character != "Thor") ++colours[bot.ColorPaletteIndex];  // he may have to look different
    }
    for (const auto& [arena, count] : arenas) EXPECT_GT(count, 3) << arena;
    EXPECT_EQ(arenas.size(), 4u);
    for (const auto& [colour, count] : colours) EXPECT_GT(count, 5) << colour;
    // There are three colours because MakeBot leaves out the last palette.
    EXPECT_EQ(colours.size(), 3u);
}

TEST_F(ContentRulesTest, StrangersGetAMatchThatCanBePlayed) {
    for (const bool isRanked : {false, true}) {
        SCOPED_TRACE(isRanked);
        Room room;
        room.Properties = rules.OpenRoom(isRanked);
        room.Properties["C0"] = isRanked ? 3 : 2;
        const int places = std::get<int32_t>(room.Properties.at("MaxPlayablePlayers"));
        const RoomMember member{
            .ActorNumber = 1, .Properties = {{"TeamId", 1}, {"Character", R"({"Character": "Thor"})"}}};
        const double seconds = rules.SecondsUntilBots({member, &owner});
        EXPECT_TRUE(seconds >= 12 && seconds <= 18) << seconds;

        const PreparedMatch match = rules.Prepare(room, {{member, &owner}});
        EXPECT_EQ(match.Offer.Session.PlayerCount, 1);
        EXPECT_EQ(match.Offer.BotCount, places - 1);
        // Even without ticks this reads the configuration and starts the first frame.
        JudgeMatch(match.Offer)->PlayOn({});  // it can be played
        // The player's team 1 is in the set from the start, so a bot in his place fails below, as
        // do two bots in the same place. Together with the count after the loop, this shows that
        // each place is filled once.
        std::set<int> teams{1};
        const auto config = sim::RuntimeConfig::FromByteArray(match.Offer.RuntimeConfig);
        for (const sim::PlayerConfig& bot : config->GameConfig.Bots) {
            EXPECT_TRUE(teams.insert(bot.TeamId).second);
            // The account has a rating of 300 and a level of 20. Ratings are drawn from 270 to 329
            // and levels from 18 to 22, so a tolerance of 2 is enough although the bracket allows
            // a higher difference of 3.
            EXPECT_NEAR(bot.EloRating, 300, 30);
            EXPECT_NEAR(bot.CharacterLevel, 20, 2);
            EXPECT_EQ(bot.BotConfig.Difficulty.Guid, "HardBot");
        }
        EXPECT_EQ(int(teams.size()), places);
        EXPECT_EQ(match.Told.at("ReplacedWithBots"), PropertyValue(1));
        // Clients and the accounts service reckon with the same numbers.
        const auto ratings = PhotonExtensionMethods::TryGetRecord<RankedRoomRatings>(match.Told, RoomKeys::TeamRatings);
        ASSERT_TRUE(ratings);
        ASSERT_EQ(ratings->properties.size(), 1 + match.Bots.size());
        for (size_t i = 0; i < match.Bots.size(); ++i) {
            const sim::PlayerConfig& bot = config->GameConfig.Bots.at(i);
            const std::tuple numbers(bot.TeamId, bot.EloRating, bot.CharacterEloRating);
            // The only player stands first in the ratings, so bot i is found at 1 + i.
            const RankedRoomRating& told = ratings->properties[1 + i];
            EXPECT_EQ(std::tuple(told.teamId, told.rating, told.characterRating), numbers);
            const accounts::RankedPlayer& booked = match.Bots[i];
            EXPECT_EQ(std::tuple(booked.Team, booked.Rating, booked.CharacterRating), numbers);
        }
    }
}

// Operators switch bots off, and authors a fighter.
TEST_F(ContentRulesTest, NoBotComesWhoIsSwitchedOff) {
    Room room;
    room.Properties = rules.OpenRoom(false);
    const RoomMember member{.ActorNumber = 1, .Properties = {{"Character", R"({"Character": "Thor"})"}}};
    // Each call prepares the same room anew, and so goes by the settings of that moment.
    const auto bots = [&] {
        const MatchOffer offer = rules.Prepare(room, {{member, &owner}}).Offer;
        EXPECT_EQ(offer.Session.InputDelay, sim::Matchmaking::Authored().DeterministicConfig.InputDelay);
        return sim::RuntimeConfig::FromByteArray(offer.RuntimeConfig)->GameConfig.Bots;
    };
    // The authored asset is shared, so what is changed here would reach other tests too if the
    // content weren't set up again at the end.
    auto& matchmaking = const_cast<sim::Matchmaking&>(sim::Matchmaking::Authored());
    matchmaking.DeterministicConfig.InputDelay = 5;
    for (const auto* fighter : sim::SimAssetDB::FindAll<sim::FighterGrowth>())
        if (fighter->Character != "Cupid") matchmaking.DisabledFighters.push_back(fighter->Character);
    // A member who tells no team counts as team 0, which leaves 3 of the 4 places of a quick match
    // to bots.
    ASSERT_EQ(bots().size(), 3u);
    for (const sim::PlayerConfig& bot : bots()) EXPECT_EQ(bot.Character, "Cupid");
    ranked.ReplaceWithBotsEnabled = false;
    EXPECT_TRUE(bots().empty());
    SetUpTestSuite();  // as they are
}

TEST_F(ContentRulesTest, NobodyMeetsTheSameStrangerAgainSoon) {
    Room room;
    room.Properties = rules.OpenRoom(false);
    room.Properties["C0"] = 2;
    const RoomMember member{.ActorNumber = 1, .Properties = {{"Character", R"({"Character": "Thor"})"}}};
    std::set<std::string> met;
    // With 3 bots in each, 60 matches need 180 different names. DrawNewName remembers half of the
    // possible pairs, so this is certain only while the authored names make at least 358 pairs:
    // 179 remembered and the one just drawn.
    for (int match = 0; match < 60; ++match) {
        const PreparedMatch prepared = rules.Prepare(room, {{member, &owner}});
        const auto config = sim::RuntimeConfig::FromByteArray(prepared.Offer.RuntimeConfig);
        for (const sim::PlayerConfig& bot : config->GameConfig.Bots) {
            // The number is cut off, as the same words with another number would be the same
            // stranger. Without a digit find_first_of gives npos, and the name stays whole.
            const std::string name = bot.UserName.substr(0, bot.UserName.find_first_of("0123456789"));
            EXPECT_TRUE(met.insert(name).second) << name;
        }
    }
}

}  // namespace
