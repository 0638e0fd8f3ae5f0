/*
 * Builds a small set of assets that makes up a playable match, spoils one thing at a time and
 * looks for the right words in the answer of FindFault. Every case goes through Fault, which
 * starts afresh, applies the change and only then hands the assets to the database. Changes can
 * therefore edit assets through the fixture's pointers or point a link at another guid. The
 * playable cases prove that the starting point itself has no fault, without which the others would
 * mean little.
 */
#include "sim/content/MatchChecks.h"

#include "sim/bots/BotConfiguration.h"
#include "sim/character/CharacterData.h"
#include "sim/combat/ItemConfiguration.h"
#include "sim/rules/LifeGameType.h"
#include "sim/rules/SurvivalGameMode.h"
#include "sim/rules/TimeGameType.h"
#include "sim/rules/TutorialStepData.h"
#include "sim/rules/VersusGameMode.h"
#include "sim/tuning/CharacterConfiguration.h"
#include "sim/tuning/EdgeGrabData.h"
#include "sim/tuning/GameData.h"
#include "sim/tuning/GameModifierConfiguration.h"
#include "sim/tuning/KnockbackConfiguration.h"
#include "sim/tuning/MapConfig.h"
#include "sim/tuning/PlayerAttributesConfiguration.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <functional>

namespace vorlan::sim {
namespace {

struct MatchChecksTest : testing::Test {
    // The asset database is shared by the whole program, so each test empties it for the next one.
    ~MatchChecksTest() override { SimAssetDB::Dispose(); }

    template <class Asset>
    Asset& Add(const std::string& guid) {
        // The list owns the asset. The reference stays good when the list grows, because only the
        // owning pointers move and not the assets themselves.
        auto asset = std::make_unique<Asset>();
        asset->Guid = guid;
        Asset& reference = *asset;
        assets.push_back(std::move(asset));
        return reference;
    }

    // A match that can be played.
    void Prepare() {
        // Links are set either by address or by guid. The guids can be written down before their
        // assets are in the database, since FindFault follows them only after Init.
        GameData& data = Add<GameData>("data");
        data.BotConfiguration = &Add<BotConfiguration>("bots");
        data.EdgeConfiguration = &Add<EdgeConfiguration>("edges");
        data.CharacterConfiguration = &Add<CharacterConfiguration>("characters");
        data.ModifierConfiguration = &Add<GameModifierConfiguration>("modifiers");
        data.AttributesConfiguration = &Add<PlayerAttributesConfiguration>("attributes");
        config.GameData = &data;

        // Exists so that a match can name a real map which isn't the arena's. A made-up name would
        // be reported as a missing map instead.
        Add<SimMapAsset>("otherMap");
        arena = &Add<MapConfig>("arena");
        arena->Map = &Add<SimMapAsset>("map");
        points = &Add<PointsData>("points");
        points->Points.resize(2);
        // One list serves all three links and the waypoints below. Clearing it breaks them all,
        // and the spawn points are reported because they are checked first.
        arena->SpawnPoints = arena->PatrolPoints = arena->ItemSpawnPoints = points;
        ledges = &Add<EdgeGrabData>("ledges");
        arena->EdgeGrabData = ledges;
        config.MapConfig = arena;
        config.Map = arena->Map;

        config.BotDifficulty = config.PlayerNotPresentConfig = &Add<BotDifficultyConfiguration>("easy");
        config.ItemConfig = &Add<ItemConfiguration>("items");
        config.KnockbackConfig = &Add<KnockbackConfiguration>("knockback");
        Add<VersusGameMode>("versus");
        config.GameModeData.GameMode = "versus";
        Add<TimeGameType>("time");
        // Survival matches refuse a game type of lives without a time limit.
        Add<LifeGameType>("lives").TotalTime = 60;
        config.GameModeData.GameType = "lives";

        survival = &Add<SurvivalGameMode>("survival");
        // One of the cases below puts a bot into this same team to provoke the clash.
        survival->CreatureTeamId = 8;
        survival->WaveConfiguration.MaxConcurrentCreatures = 1;
        survival->WaveConfiguration.Creatures.push_back({"creature", 2, 1, 1});
        tutorial = &Add<TutorialData>("tutorial");
        Add<TutorialStepWaypointData>("walk").Waypoints = points;
        Add<TutorialStepReadMessageData>("read");
        // The waypoint step comes first because a tutorial may not end with one.
        tutorial->Steps = {"walk", "read"};
        Add<PlayerData>("fighter");
    }

    std::string Fault(const std::function<void()>& change) {
        // The list was moved away by the call before, so it is cleared to a known state. Config
        // and session are reset too, or bots and other changes of one case would reach the next.
        assets.clear();
        config = {};
        session = {};
        Prepare();
        // Has to run between Prepare, which sets the pointers it uses, and Init, which takes the
        // assets.
        change();
        SimAssetDB::Init(std::move(assets));
        return FindFault(config, session);
    }
    PlayerConfig& AddBot() {
        // Both names are valid, so a caller only spoils the one it is about. The reference holds
        // until another bot is added.
        PlayerConfig& bot = config.GameConfig.Bots.emplace_back();
        bot.Character = "Thor";
        bot.CharacterData = "fighter";
        return bot;
    }

    RuntimeConfig config;
    SimSessionConfig session;
    std::vector<std::unique_ptr<SimAsset>> assets;
    MapConfig* arena;
    PointsData* points;
    EdgeGrabData* ledges;
    SurvivalGameMode* survival;
    TutorialData* tutorial;
};

TEST_F(MatchChecksTest, LetsPlayableMatchesPass) {
    // 19 is the highest team that passes; 20 is refused in the cases below.
    EXPECT_EQ(Fault([&] { AddBot().TeamId = 19; }), "");
    EXPECT_EQ(Fault([&] { config.GameModeData.GameMode = "survival"; }), "");
    EXPECT_EQ(Fault([&] { config.GameConfig.Tutorial = "tutorial"; }), "");
}

TEST_F(MatchChecksTest, NamesWhatWouldBreakOrNeverEnd) {
    // Switches the mode first and then applies the change. The inner function keeps its own copy
    // of change, because the parameter is gone by the time Fault calls it.
    auto inSurvival = [&](std::function<void()> change) {
        return [this, change] {
            config.GameModeData.GameMode = "survival";
            change();
        };
    };
    // Each case pairs one change with a part of the message it must bring. A link to an asset of
    // the wrong type, such as the fighter "points", has to be reported just like a link to
    // nothing.
    const std::pair<std::function<void()>, std::string> cases[] = {
        {[&] { config.GameData = "nothing"; }, "game data"},
        {[&] { config.KnockbackConfig = "items"; }, "knock-back"},  // of another type
        {[&] { config.GameModeData.GameType = ""; }, "game type"},
        {[&] { config.Map = "otherMap"; }, "another map"},
        {[&] { points->Points.clear(); }, "spawn points"},
        {[&] { ledges->Locations.resize(9); }, "too many ledges"},
        {[&] { AddBot().TeamId = 20; }, "no team"},
        {[&] { AddBot().CharacterData = "points"; }, "fighter"},
        {[&] { AddBot().Character = "Nobody"; }, "nobody knows"},
        {[&] {
             // 20 players alone are still a valid session; otherwise the answer would be about its
             // numbers. The bot makes 21, which is too many.
             session.PlayerCount = 20;
             AddBot();
         },
            "no room"},
        {[&] { session.ChecksumInterval = 0; }, "numbers"},
        {inSurvival([&] { config.GameModeData.GameType = "time"; }), "lives"},
        {inSurvival([&] { survival->WaveConfiguration.Creatures[0].MaxConcurrentEntities = 0.5_fp; }), "creature"},
        {inSurvival([&] { survival->WaveConfiguration.Creatures.clear(); }), "kinds"},
        {inSurvival([&] { AddBot().TeamId = 8; }), "team of the creatures"},
        {[&] {
             // The same two steps as in the playable tutorial, only turned round, so the order
             // alone is the fault.
             config.GameConfig.Tutorial = "tutorial";
             tutorial->Steps = {"read", "walk"};
         },
            "last waypoint"},
    };
    for (const auto& [change, expected] : cases) EXPECT_THAT(Fault(change), testing::HasSubstr(expected));
}

}  // namespace
}  // namespace vorlan::sim
