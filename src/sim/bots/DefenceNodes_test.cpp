/*
 * Runs the defence nodes by name on one bot facing one enemy and checks what they leave behind.
 * Tests add or edit their assets first, then StartAgainst places both fighters, and Act and Decide
 * run single nodes at the current tick. Expected hits and chosen reactions sit in DodgeInfo and
 * key presses in BotInput, so a test fills DodgeInfo by hand where it runs no node that would do
 * so.
 */
#include "sim/bots/BotArena.h"
#include "sim/bots/CharacterBotAttackAction.h"
#include "sim/bots/CharacterBotRecoveryAction.h"
#include "sim/tuning/AttackData.h"
#include "sim/tuning/PointsData.h"

#include <set>

namespace vorlan::sim {
namespace {

using Reactions = CharacterBotCombatDodgeActionType;

class DefenceNodesTest : public BotArena {
protected:
    CharacterBotCombatTriggeredData& Answers() { return Edit<CharacterBotData>("Knowledge").CombatData.TriggeredData; }
    // The bot stands at x 4 and the enemy at 4 + distance, so -3 puts him at 1, on its left. Both
    // pointers are null until then: Combat, Dodge and AddAttack need this call first.
    void StartAgainst(Fixed distance) {
        Start();
        bot = &AddFighter(0, 4, 1);
        enemy = &AddFighter(1, Fixed(4) + distance, 1);
    }
    CharacterBotCombatInfo& Combat() { return Info(*bot).CombatInfo; }
    CharacterBotCombatDodgeInfo& Dodge() { return Combat().DodgeInfo; }
    Attack& AddAttack(const char* data, FixedVector2 position) {
        Attack& attack = *frame->CreateAttack();
        attack.Fields.Source = enemy->EntityRef();
        attack.Fields.AttackData_.Set(SimAssetDB::Find<AttackData>(data));
        attack.Transform2D.Position = position;
        return attack;
    }
    // The reaction is drawn at random, so 200 fixed seeds collect what can come out. Comparing
    // whole sets then shows a missing reaction as well as an unwanted one.
    std::set<Reactions> Reacts() {
        std::set<Reactions> seen;
        for (int32_t seed = 0; seed < 200; ++seed) {
            frame->RNG().Seed(seed);
            Act(*bot, "SetCombatDodgeExecuteBlock", R"({"ShieldBrokenValue": 10})");
            seen.insert(Dodge().ExecutionType);
        }
        return seen;
    }

    Character* bot = nullptr;
    Character* enemy = nullptr;
};

TEST_F(DefenceNodesTest, BlocksOnlyOnTheGroundBehindAStrongShield) {
    StartAgainst(2);
    Fixed& shield = bot->CharacterInfo.GeneralInfo.ShieldAmount;
    // Exactly the ShieldBrokenValue of 10 that Reacts passes still allows a block, 9 no longer
    // does.
    shield = 10;
    EXPECT_EQ(Reacts(), (std::set{Reactions::Block, Reactions::Dodge, Reactions::Counter}));
    shield = 9;
    EXPECT_EQ(Reacts(), (std::set{Reactions::Dodge, Reactions::Counter}));
    shield = 10;
    bot->CollisionInfo.below = false;
    EXPECT_EQ(Reacts(), (std::set{Reactions::Dodge, Reactions::Counter}));
}

// He comes down by himself, and strikes those who leap at him.
TEST_F(DefenceNodesTest, LeapsAtNobodyWhoIsInTheAir) {
    StartAgainst(0);
    Info(*bot).Targets.Opponent = enemy->EntityRef();
    const auto jumps = [&](Fixed height, bool stands) {
        enemy->Transform2D.Position.Y = Fixed(1) + height;
        enemy->CollisionInfo.below = stands;
        // Else a jump pressed by an earlier call would still be set.
        Info(*bot).BotInput = {};
        Act(*bot, "MoveTowardsOpponentUsingAttackAction");
        return bool(Info(*bot).BotInput.Jump);
    };
    EXPECT_TRUE(jumps(1, true)) << "on a low platform";
    EXPECT_FALSE(jumps(1, false));
    EXPECT_FALSE(jumps(3, true)) << "that needs a good moment";
}

TEST_F(DefenceNodesTest, ReactsAfterItsDelayAndJustInTime) {
    Answers().DodgeConfig.DodgeConfig = "Roll";
    Add<CharacterBotRecoveryActionDodge>("Roll").LinkedState = "RollState";
    Add<CharacterStateData>("RollState").Invurnable.frameData.StartFrame = 3;
    StartAgainst(2);
    Dodge().CalculateReactionTimeAtFrame = 100;
    Dodge().CalculatedReactionTimeInFrames = 12;
    Dodge().WillGetHitAtFrame = 140;
    // Reacting becomes possible at 100 + 12 = 112. The roll is invulnerable from frame 3 on, so
    // with the hit due at 140, tick 137 is the last one in time and 138 leaves only 2 ticks. From
    // 127, 13 ticks before the hit, the dodge must not wait any longer. The rows sit on both sides
    // of each limit.
    struct {
        int32_t Tick;
        bool CanReact, MustReact, IsTooLate;
    } moments[] = {{111, false, false, false}, {112, true, false, false}, {126, true, false, false},
        {127, true, true, false}, {137, true, true, false}, {138, true, true, true}};
    for (const auto& moment : moments) {
        frame->Number = moment.Tick;
        EXPECT_EQ(Decide(*bot, "CanExecuteDodgeThisFrameDecision"), moment.CanReact) << moment.Tick;
        EXPECT_EQ(Decide(*bot, "NeedsExecuteDodgeThisFrameDecision"), moment.MustReact) << moment.Tick;
        EXPECT_EQ(Decide(*bot, "PassedDodgeWaitingTimeDecision"), moment.IsTooLate) << moment.Tick;
    }
    // A hit frame of 0 stands for no expected hit: nothing forces a dodge, and the waiting time
    // counts as passed.
    Dodge().WillGetHitAtFrame = 0;
    EXPECT_FALSE(Decide(*bot, "NeedsExecuteDodgeThisFrameDecision"));
    EXPECT_TRUE(Decide(*bot, "PassedDodgeWaitingTimeDecision"));
}

TEST_F(DefenceNodesTest, DodgesThroughTheAttackElseThroughTheAttacker) {
    Add<AttackData>("Blow");
    StartAgainst(-3);
    Dodge().CharacterThatWillHit = enemy->EntityRef();
    Act(*bot, "ExecuteDodgeTowardsTarget");
    // No attack is known yet, so the way leads to the enemy: 1 - 4 = -3.
    EXPECT_EQ(Info(*bot).BotInput.Directional, FixedVector2(-3, 0));
    Dodge().AttackThatWillHit = AddAttack("Blow", {6, 1}).EntityRef();
    // The enemy is still set, but the attack takes precedence: 6 - 4 = 2, away from him.
    Act(*bot, "ExecuteDodgeTowardsTarget");
    EXPECT_EQ(Info(*bot).BotInput.Directional, FixedVector2(2, 0));
    EXPECT_TRUE(Info(*bot).BotInput.Defend);
}

TEST_F(DefenceNodesTest, CountersBlowsAndReflectsShots) {
    Add<CharacterStateData>("WaitState").StateType = CharacterStateType::SpecialAttackCounter;
    Add<CharacterBotSpecialAttackAction>("Wait").State = "WaitState";
    Add<CharacterStateData>("MirrorState").AttackData = "MirrorAttack";
    AttackData& mirror = Add<AttackData>("MirrorAttack");
    mirror.General.HitType = AttackType::Reflector;
    mirror.Reflector.reflectTypes = {ReflectorTypes::Projectile};
    Add<CharacterBotSpecialAttackAction>("Mirror").State = "MirrorState";
    Add<AttackData>("Blow");
    Add<AttackData>("Shot").General.HitType = AttackType::Projectile;
    // Wait comes first, so a shot answered with Mirror shows that the kind of attack decides and
    // not the order.
    Answers().CounterData.CounterGroundedConfig = {"Wait", "Mirror"};
    Edit<BotDifficultyConfiguration>("Normal").CombatConfig.DodgeConfig.CounterActionProbability = 1;
    StartAgainst(2);

    auto answerTo = [&](const char* attack, Reactions reaction) -> std::string {
        // Keeps an action chosen by an earlier call from being taken for the answer to this one.
        Dodge() = {};
        Dodge().ExecutionType = reaction;
        Dodge().AttackThatWillHit = AddAttack(attack, {6, 1}).EntityRef();
        Act(*bot, "DetermineCombatDodgeAction");
        const CharacterBotAttackAction* action = Dodge().ActionToBeExecuted();
        return action ? action->Guid : "";
    };
    EXPECT_EQ(answerTo("Blow", Reactions::Counter), "Wait");
    EXPECT_EQ(answerTo("Shot", Reactions::Counter), "Mirror");
    EXPECT_EQ(answerTo("Shot", Reactions::Dodge), "");
    bot->CollisionInfo.below = false;  // it knows none for the air, and dodges
    EXPECT_EQ(answerTo("Blow", Reactions::Counter), "");
}

TEST_F(DefenceNodesTest, SeesAttackersNearby) {
    AddState(CharacterStateType::SpecialAttackCharge);
    AddState(CharacterStateType::Walk);
    StartAgainst(1);
    frame->Number = 50;
    Enter(*enemy, CharacterStateType::Walk);
    EXPECT_FALSE(Decide(*bot, "CloseEnemyInAttackingStateDecision"));
    Enter(*enemy, CharacterStateType::SpecialAttackCharge);
    // The decision also notes what it expects: a hit at 50 + 5 = 55, and who will land it.
    EXPECT_TRUE(Decide(*bot, "CloseEnemyInAttackingStateDecision"));
    EXPECT_EQ(Dodge().WillGetHitAtFrame, 55);
    EXPECT_EQ(Dodge().CharacterThatWillHit, EntityRefCharacter(enemy->EntityRef()));
    // A distance of exactly 1 was still close, 1.01 is not.
    enemy->Transform2D.Position.X += 0.01_fp;
    EXPECT_FALSE(Decide(*bot, "CloseEnemyInAttackingStateDecision"));
}

TEST_F(DefenceNodesTest, PunishesUntilTheAttackerHasRecovered) {
    StartAgainst(2);
    AddContentLevel(Combat().ContentLevels, BotCombatContentLevels::Punish);
    Combat().AttackBlockedInfo = {.BlockedAtFrame = 90, .AttackEndFrame = 100, .BlockedAttacker = enemy->EntityRef()};
    frame->Number = 99;
    Act(*bot, "CheckAndResetCombatBlockedInfo");
    EXPECT_TRUE(Decide(*bot, "CanCombatPunishEnemy"));
    Act(*bot, "SetCombatPunishOpponent");
    EXPECT_EQ(Info(*bot).Targets.Opponent, EntityRefCharacter(enemy->EntityRef()));
    // The decision does not mind the end frame itself: at 100 it still says yes, until the check
    // has cleared the info. So the check has to run before it.
    frame->Number = 100;
    EXPECT_TRUE(Decide(*bot, "CanCombatPunishEnemy"));
    Act(*bot, "CheckAndResetCombatBlockedInfo");
    EXPECT_FALSE(Decide(*bot, "CanCombatPunishEnemy"));
}

TEST_F(DefenceNodesTest, EvadesToWhereTheNewcomerIsNot) {
    Add<MapConfig>("Map").SpawnPoints = "Spawns";
    Add<PointsData>("Spawns").Points = {{{-6, 1}, 1}, {{0, 1}, 1}, {{6, 1}, 1}};
    StartAgainst(2);  // to the same place as the last point
    Combat().SpawnedOpponent = enemy->EntityRef();
    auto places = [&](const char* distance) {
        std::set<int> seen;
        for (int32_t seed = 0; seed < 100; ++seed) {
            frame->RNG().Seed(seed);
            Act(*bot, "DeterminePointWhenEvading", distance);
            seen.insert(Info(*bot).Targets.Position.X.ToInt());
        }
        return seen;
    };
    // From the newcomer at 6 the points are 12, 6 and 0 away, and exactly 6 is enough. Counted
    // from the bot at 4, the point at 0 would be too near.
    EXPECT_EQ(places(R"({"MinimumDistance": 6})"), (std::set{-6, 0}));
    // No point is that far away, and then all of them are allowed rather than none.
    EXPECT_EQ(places(R"({"MinimumDistance": 100})"), (std::set{-6, 0, 6}));
}

}  // namespace
}  // namespace vorlan::sim
