/*
 * Overwrites parts of Thor's bot section, compiles him anew and checks what becomes of it, either
 * in the compiled assets or in matches of 3600 ticks against Spartacus. A test that plays has to
 * fill SimAssetDB first, mostly with what ContentWith returns. Play then hands Thor and the label
 * of his current bot state to a callback after each tick that counts, and the callbacks gather the
 * numbers that are checked at the end.
 */
#include "base/Files.h"
#include "sim/bots/BotConfiguration.h"
#include "sim/bots/BotTargets.h"
#include "sim/bots/CharacterBotAttackAction.h"
#include "sim/bots/CharacterBotRecoveryAction.h"
#include "sim/bots/HFSM.h"
#include "sim/content/FighterCompiler.h"
#include "sim/content/ShippedContent.h"
#include "sim/tuning/CharacterStateData.h"

#include <gmock/gmock.h>

#include <set>

namespace vorlan::sim {
namespace {

using testing::Contains;
using testing::Not;

// The shipped content, but for what a test says of how bots play Thor.
struct AuthoredBotTest : testing::Test {
    ~AuthoredBotTest() override { SimAssetDB::Dispose(); }

    static JsonDocument ReadFighter(const std::string& name) {
        const std::string path = VORLAN_CONTENT "/fighters/" + name + ".json";
        JsonDocument document = ParseJson(path, ReadTextFile(path).value());
        document.RefuseUnknownKeys = true;
        return document;
    }

    // Keys at the top of the given JSON replace Thor's entries as a whole and aren't merged with
    // them: whoever gives "weights" with a block weight alone drops the shipped dodge weight too.
    // Entries that aren't given stay as shipped.
    static AssetList ContentWith(const std::string& bot) {
        JsonDocument common = ReadFighter("common"), thor = ReadFighter("thor");
        const JsonDocument said = ParseJson("bot", bot);
        for (const auto& entry : said.Root.as_object()) thor.Root.at("bot").as_object()[entry.key()] = entry.value();
        AssetList changed;
        FighterCompiler compiler(changed);
        compiler.AddStateGroup(JsonPlace(common));
        compiler.AddFighter(JsonPlace(thor));

        AssetList content = LoadContent(VORLAN_CONTENT);
        // The shipped assets that were compiled again have to go before the new ones are appended,
        // or two would share a Guid. The names are read first because the move below leaves empty
        // pointers in the list.
        std::set<std::string> names;
        for (const auto& asset : changed) names.insert(asset->Guid);
        std::erase_if(content, [&](const auto& asset) { return names.contains(asset->Guid); });
        std::ranges::move(changed, std::back_inserter(content));
        return content;
    }

    // What Thor thinks and does in a while against somebody else, tick by tick.
    void Play(int ticks, const std::function<void(Character& thor, const std::string& thought)>& see) {
        // Items are off, so that they don't sway what Thor does.
        const MatchSetup setup =
            PrepareMatch({.Mode = "time", .Bots = {"Thor", "Spartacus"}, .Difficulty = "hard", .Items = false});
        const auto match = setup.FrameMaker()();
        auto& frame = static_cast<Frame&>(*match);
        frame.Start();
        for (int tick = 1; tick <= ticks; ++tick) {
            frame.Simulate({.Tick = tick}, true);
            frame.Reset();
            for (Character& fighter : frame.GetAllCharacters()) {
                const HFSMState* state = fighter.HFSMAgent.Data.CurrentState();
                const bool isThor = fighter.Fields.CharacterData()->Guid == "ThorProperties";
                // Ticks outside of the Gameplay phase are skipped, so a callback may run fewer
                // times than there are ticks.
                if (!isThor || !state || frame.Global().GameState.Phase != GamePhase::Gameplay) continue;
                // Set before the callback, which may compare it with the stick of the same tick.
                toOpponent = GetTargetDirection(frame, fighter, TargetType::Opponent);
                see(fighter, state->Label);
            }
        }
    }

    int toOpponent = 0;  // from Thor: 1 to the right, -1 to the left
};

// The view points into the state's data, so it holds until SimAssetDB is disposed of after the
// test. It is empty while there is no state.
std::string_view StateOf(const Character& fighter) {
    const CharacterStateData* state = fighter.CharacterState.CurrentState();
    return state ? state->StateName : std::string_view();
}

// Beside the arena, where a blow would have left him.
void PutOff(Character& fighter) {
    // Without a velocity he starts from rest, and without ground below him he counts as being in
    // the air.
    fighter.Transform2D.Position = {-13, 5};
    fighter.CharacterInfo.GeneralInfo.Velocity = {};
    fighter.CollisionInfo.below = false;
}

// AttackUp becomes the one attack on the ground for all three purposes, so that blows can be
// counted by its name. AirUp is there because the compiler demands an attack in the air as well.
TEST_F(AuthoredBotTest, PreparesItsBlowsAndFollowsThrough) {
    const std::string up = R"({"ground": {"AttackUp": 1}, "air": {"AirUp": 1}})";
    SimAssetDB::Init(ContentWith(R"({"damage": )" + up + R"(, "knockout": )" + up + R"(, "zoning": )" + up + R"(,
        "presses": {"AttackUp": {
            "ExecuteBefore": {"StatesToBeIn": ["Run"], "Directional": [-1, 0]},
            "ExecuteAfter": {"ExecuteWhenInStateTypes": ["NormalAttack"], "ExecutedWhenInStates": ["Run"],
                "Directional": [-1, 0]}}}})"));
    std::string last;
    int blows = 0, fromRun = 0, following = 0, away = 0;
    Play(60 * 60, [&](Character& thor, const std::string& thought) {
        const CharacterBotInfo& bot = thor.CharacterInfo.CharacterBotInfo;
        following += thought == "FollowThrough";
        // The signs differ when the stick points away from the opponent: -1 on the stick with him
        // at 1 gives -1.
        away += thought == "FollowThrough" && bot.BotInput.Directional.X * toOpponent < 0;
        // A blow counts on the tick that enters the state, not on those that stay in it. This
        // needs the state of the tick before, so it is replaced further down.
        if (StateOf(thor) == "AttackUp" && last != "AttackUp") {
            ++blows;
            fromRun += last == "Run";
        }
        last = StateOf(thor);
    });
    EXPECT_GE(blows, 5);
    EXPECT_GE(fromRun, blows - 1) << "he may just have run off a platform";
    EXPECT_GT(away, following / 2) << "he may have passed him";
    // Ten ticks for each blow on average, so at least 50 for the five blows demanded above.
    EXPECT_GE(following, blows * 10) << "ticks";
}

// With one special and one path to choose from, any other that turns up must come from somewhere
// else than the author's list.
TEST_F(AuthoredBotTest, ComesBackWithWhatItsAuthorLists) {
    SimAssetDB::Init(
        ContentWith(R"({"recovery": ["SpecialSide"], "PathData": {"Paths": [{"Path": "High", "Percentage": 1}]}})"));
    std::set<std::string_view> states;
    std::set<CharacterBotRecoveryPaths> paths;
    int tick = 0;
    Play(60 * 60, [&](Character& thor, const std::string& thought) {
        // Puts him off on the first tick seen and on each 180th after it, at most 20 times in 3600
        // ticks.
        if (tick++ % 180 == 0) PutOff(thor);
        if (thought != "KeepPath") return;
        states.insert(StateOf(thor));
        paths.insert(thor.CharacterInfo.CharacterBotInfo.RecoveryInfo.CurrentPath);
    });
    EXPECT_THAT(states, testing::AllOf(Contains("SpecialSide"), Not(Contains("SpecialUp"))));
    // Fails on an empty set too, so he must have been on his way back at least once.
    EXPECT_THAT(paths, testing::ElementsAre(CharacterBotRecoveryPaths::High));
}

TEST_F(AuthoredBotTest, ChangesItsPathOnceOnTheWayWhereItsDifficultyUnlocksThat) {
    for (const bool isUnlocked : {false, true}) {
        AssetList content = LoadContent(VORLAN_CONTENT);
        // Changes the configuration of each difficulty in the content, not just of the one that is
        // played.
        for (auto& asset : content)
            if (auto* hard = dynamic_cast<BotDifficultyConfiguration*>(asset.get()); hard && isUnlocked)
                hard->RecoveryConfig.ContentLevels = {{BotRecoveryContentLevels::ChangePathDuringRecovery, 1}};
        SimAssetDB::Init(std::move(content));
        int tick = 0, changes = 0, ways = 0;
        std::string last;
        auto path = CharacterBotRecoveryPaths::None;
        Play(60 * 60, [&](Character& thor, const std::string& thought) {
            if (tick++ % 180 == 0) PutOff(thor);
            const auto now = thor.CharacterInfo.CharacterBotInfo.RecoveryInfo.CurrentPath;
            // Counts entries into KeepPath. A way back that is interrupted by one ChangePath and
            // then resumed counts twice, which is why half as many changes are enough below.
            ways += thought == "KeepPath" && last != "KeepPath";
            if (thought == "ChangePath" && last == "KeepPath") {
                ++changes;
                // Here `path` is still that of the tick before, as it is replaced after this
                // check.
                EXPECT_NE(now, path);
            }
            path = now;
            last = thought;
        });
        EXPECT_GE(ways, 10);
        if (isUnlocked) EXPECT_GE(changes, ways / 2) << ways;
        else EXPECT_EQ(changes, 0);
    }
}

TEST_F(AuthoredBotTest, KnowsWhatItsAuthorWrites) {
    SimAssetDB::Init(ContentWith(R"({"recovery": ["SpecialUp", "SpecialDown"], "airCounters": ["Special"],
        "weights": {"block": 0, "dodge": 2}, "DisabledPrimaryStates": ["Idle"],
        "presses": {"SpecialDown": {"ToTrigger": {"Directional": [1, -1], "SpecialAttack": true}}}})"));
    const CharacterBotData& bot = *SimAssetDB::Find<CharacterBotData>("Thor/Bot");
    const CharacterBotCombatTriggeredData& answers = bot.CombatData.TriggeredData;
    EXPECT_EQ(answers.BlockConfig.Weight, 0);
    EXPECT_EQ(answers.DodgeConfig.Weight, 2);
    // No counter weight is written, so it is 1 because there is a counter in the air.
    EXPECT_EQ(answers.CounterData.Weight, 1);
    EXPECT_EQ(answers.CounterData.CounterAirConfig.at(0)->State->StateName, "Special");
    EXPECT_THAT(bot.CombatData.AttackingData.DisabledPrimaryStates,
        testing::ElementsAre(CharacterBotCombatPrimaryStates::Idle));
    const auto stickOf = [&](size_t special) {
        // Mirrors the sideways part for a way back to the left: (1, 1) becomes (-1, 1), and (1,
        // -1) becomes (-1, -1).
        return bot.RecoveryData.RecoveryStates.at(special)->GetInput(-1).Directional;
    };
    EXPECT_EQ(stickOf(0), FixedVector2(-1, 1));
    EXPECT_EQ(stickOf(1), FixedVector2(-1, -1));
}

// The text stays empty when nothing is refused, and then the expectations fail.
TEST_F(AuthoredBotTest, RefusesPressesThatNobodyMakes) {
    const auto faultOf = [](const std::string& presses) {
        try {
            ContentWith(R"({"presses": )" + presses + "}");
        } catch (const JsonError& error) { return std::string(error.what()); }
        return std::string();
    };
    using testing::HasSubstr;
    EXPECT_THAT(faultOf(R"({"Jab9": {}})"), HasSubstr("bot.presses.Jab9: bots have no such attack"));
    EXPECT_THAT(faultOf(R"({"Jab1": {"ToTrigger": {"SpecialAttack": true}}})"), HasSubstr("recovery"));
    EXPECT_THAT(faultOf(R"({"Jab1": {"ExecuteBefore": {"StatesToBeIn": ["Rum"]}}})"), HasSubstr("no state Rum"));
}

}  // namespace
}  // namespace vorlan::sim
