/*
 * Drives the bot's nodes for choosing, judging and approaching a target, partly by their
 * registered names and partly by calling the target functions directly. A test prepares its data
 * first, then calls Start, adds fighters and writes straight into their records between steps.
 * What came of it is read from the bot's targets, its combat info and its input. Where a test
 * reads the input, it clears it before the step, so that an earlier press can't pass for a new
 * one.
 */
#include "sim/bots/BotTargets.h"
#include "sim/bots/BotArena.h"
#include "sim/tuning/PlayerAttributesConfiguration.h"

namespace vorlan::sim {
namespace {

class BotTargetsTest : public BotArena {};

TEST_F(BotTargetsTest, ChoosesAmongThoseWhoCanBeFoughtOrKeepsItsOpponent) {
    Start();
    Character& bot = AddFighter(0, 0);
    AddFighter(0, 1);
    Character& first = AddFighter(1, 2);
    AddFighter(1, 3).CharacterInfo.GeneralInfo.IsDead = true;
    Character& second = AddFighter(2, 4);
    // Indexed by the roll. Roll 0 keeps whoever was the opponent, which shows as the bot's own
    // reference because the loop stores that beforehand; 1 and 2 pick the two living fighters in
    // the order they were added. The dead one and the one added with the bot's own first number
    // must not turn up.
    EntityRefCharacter wanted[] = {bot.EntityRef(), first.EntityRef(), second.EntityRef()};

    for (int roll : {0, 1, 2}) {
        Info(bot).Targets.Opponent = bot.EntityRef();
        // The predicate gets its generator by value, so trying a draw in it spends nothing. Its
        // range has to be the one the node draws from, or the roll wouldn't carry over.
        Draw([&](SimRNG rng) { return rng.NextInt(0, 3) == roll; });
        // A copy moved on by one draw. Equal states afterwards prove that the node drew exactly
        // once.
        SimRNG once = frame->RNG();
        once.NextInt(0, 3);
        Act(bot, "DetermineEnemy");
        EXPECT_EQ(Info(bot).Targets.Opponent, wanted[roll]);
        EXPECT_EQ(frame->RNG().State, once.State);
    }

    // Nobody left: still one draw, so that peers stay in step.
    first.CharacterInfo.GeneralInfo.IsDead = second.CharacterInfo.GeneralInfo.IsDead = true;
    SimRNG once = frame->RNG();
    once.NextInt(0, 1);
    Act(bot, "DetermineEnemy");
    EXPECT_EQ(frame->RNG().State, once.State);
    EXPECT_FALSE(Decide(bot, "IsThereAnValidOpponent"));
}

TEST_F(BotTargetsTest, AnOpponentWhoSpawnedLaterIsNoPrey) {
    Start();
    Character& bot = AddFighter(0, 0);
    Character& spawned = AddFighter(1, 2);
    spawned.CharacterInfo.GeneralInfo.InvurnableFrames = 90;
    spawned.CharacterInfo.GeneralInfo.InvurnableFromState = CharacterStateType::Spawn;
    EXPECT_FALSE(Decide(bot, "IsThereAnValidOpponent"));
    EXPECT_TRUE(Decide(bot, "HasOnlyRespawningOpponents"));
    Draw([](SimRNG rng) { return rng.NextInt(0, 2) == 1; });
    Act(bot, "DetermineSpawningEnemy");
    EXPECT_EQ(Info(bot).CombatInfo.SpawnedOpponent, EntityRefCharacter(spawned.EntityRef()));

    // One fighter without spawn protection is enough to make "only" untrue.
    AddFighter(2, 5);
    EXPECT_FALSE(Decide(bot, "HasOnlyRespawningOpponents"));
}

TEST_F(BotTargetsTest, WalksFromFarAwayUntilItIsNear) {
    Start();
    Character& bot = AddFighter(0, 0);
    Character& opponent = AddFighter(1, 3);
    Info(bot).Targets.Opponent = opponent.EntityRef();
    auto stickAt = [&](Fixed distance) {
        opponent.Transform2D.Position.X = distance;
        Info(bot).BotInput = {};
        // Beyond the hard limit of 2 the stick goes over, within the soft limit of 0.5 it lets go,
        // and in between it depends on what the bot did before. The expectations below therefore
        // build on each other and can't be reordered.
        MoveToTarget(*frame, bot, opponent.Transform2D.Position, 0.5_fp, 2, 0.5_fp);
        return Info(bot).BotInput.Directional.X;
    };
    EXPECT_EQ(stickAt(1), 0);  // between both: stays
    EXPECT_EQ(stickAt(3), 1);
    EXPECT_EQ(stickAt(1), 1);  // between both: walks on
    EXPECT_EQ(stickAt(0.4_fp), 0);
    // 0.4 is within the soft limit, so here it is the opponent's side that moves the stick and not
    // the distance; it is also more than RunStep, 0.2.
    EXPECT_EQ(stickAt(-0.4_fp), -1);  // turns round
}

TEST_F(BotTargetsTest, JumpsUpToItsTargetAndDropsThroughPlatforms) {
    AddState(CharacterStateType::Jump);
    Start();
    // The target is 1 away sideways, within the hard limit of 2, so height alone decides. With an
    // offset of 0.5, a target 2 above asks for a jump unless the bot is in one already, 0.4 above
    // is near enough, and 2 below pulls the stick down on a platform but not on the ground.
    struct {
        Fixed Height;
        int Layer;
        bool IsJumping, Jumps;
        int Stick;
    } cases[] = {{2, SimLayer::Ground, false, true, 0}, {2, SimLayer::Ground, true, false, 0},
        {0.4_fp, SimLayer::Ground, false, false, 0}, {-2, SimLayer::Platform, false, false, -1},
        {-2, SimLayer::Ground, false, false, 0}};
    Character& bot = AddFighter(0, 0);
    for (const auto& c : cases) {
        bot.CollisionInfo.verticalLayer = c.Layer;
        Enter(bot, c.IsJumping ? CharacterStateType::Jump : CharacterStateType::None);
        Info(bot).BotInput = {};
        MoveToTarget(*frame, bot, {1, c.Height}, 0, 2, 0.5_fp);
        EXPECT_EQ(bool(Info(bot).BotInput.Jump), c.Jumps);
        EXPECT_EQ(Info(bot).BotInput.Directional.Y, c.Stick);
    }
}

TEST_F(BotTargetsTest, KeepsItsSecondJumpUntilThatLeadsToTheOpponent) {
    AddState(CharacterStateType::Jump);
    // A jump in the air gains 3 here: worth it for a falling bot when the opponent is at 2, but
    // too much when he is at 1.
    Edit<PlayerData>("Fighter").Movement.JumpAirHeight = 3;
    Add<PlayerAttributesConfiguration>("Attributes");
    Edit<GameData>("GameData").AttributesConfiguration = "Attributes";
    Start();
    Character &bot = AddFighter(0, 0), &opponent = AddFighter(1, 0);
    Info(bot).Targets.Opponent = opponent.EntityRef();
    bot.CollisionInfo.below = false;
    Enter(bot, CharacterStateType::Jump);
    const auto jumps = [&](Fixed speed, Fixed height) {
        bot.CharacterInfo.GeneralInfo.Velocity.Y = speed;
        opponent.Transform2D.Position.Y = height;
        Info(bot).BotInput = {};
        Act(bot, "JumpUpToOpponent");
        return bool(Info(bot).BotInput.Jump);
    };
    EXPECT_TRUE(jumps(1, 1)) << "holds the first one";
    EXPECT_TRUE(jumps(-1, 2));
    EXPECT_FALSE(jumps(-1, 1)) << "it would end high above him";
    EXPECT_FALSE(jumps(1, -1)) << "it is there";
}

TEST_F(BotTargetsTest, TheSensitivityWidensHeightsOnly) {
    Start();
    Character& bot = AddFighter(0, 0);
    auto isReached = [&](Fixed x, Fixed y) {
        Info(bot).Targets.Position = {x, y};
        return Decide(bot, "TargetReachedDecision", R"({"TargetType": "Position"})");
    };
    // The decision is given no offsets, so these are the limits it has by itself: 0.3 sideways is
    // already too far, while in height 0.4 still counts and 0.6 doesn't.
    EXPECT_FALSE(isReached(0.3_fp, 0));
    EXPECT_TRUE(isReached(0, 0.4_fp));
    EXPECT_FALSE(isReached(0, 0.6_fp));
}

TEST_F(BotTargetsTest, AnOpponentWhoIsGoneCountsAsNone) {
    Start();
    Character& bot = AddFighter(0, 0);
    Character& opponent = AddFighter(1, -3);
    Info(bot).Targets.Opponent = opponent.EntityRef();
    // To the right, while the opponent is to the left, so that the answers show which of the two
    // was used.
    Info(bot).Targets.Position = {7, 0};
    EXPECT_TRUE(Decide(bot, "HasCombatOpponent"));
    EXPECT_FALSE(IsFacingOpponent(*frame, bot));
    EXPECT_EQ(GetTargetDirection(*frame, bot, TargetType::None), -1);

    // The bot's reference isn't reset, so the functions have to notice by themselves that it leads
    // to nobody.
    frame->DestroyCharacter(&opponent);
    EXPECT_FALSE(Decide(bot, "HasCombatOpponent"));
    EXPECT_TRUE(IsFacingOpponent(*frame, bot));
    EXPECT_EQ(GetTargetPosition(*frame, bot, TargetType::Opponent), FixedVector2(7, 0));
    EXPECT_FALSE(Decide(bot, "IsCloseEnoughToOpponentOnVerticalAxis"));
    // The stored position 7 is well within 100, so this fails for want of an opponent and not
    // because of the distance.
    EXPECT_FALSE(Decide(bot, "EnemyInRange", R"({"Range": 100})"));
}

TEST_F(BotTargetsTest, WithoutPatrolPointsTheTargetStays) {
    Add<MapConfig>("Map").PatrolPoints = "Points";
    // Added without any points, so there is a list but nothing in it to draw.
    Add<PointsData>("Points");
    Start();
    Character& bot = AddFighter(0, 0);
    Info(bot).Targets.Position = {3, 1};
    Act(bot, "GetRandomPatrolPoint");
    EXPECT_EQ(Info(bot).Targets.Position, FixedVector2(3, 1));
}

}  // namespace
}  // namespace vorlan::sim
