/*
 * Places fighters and ledges by hand and runs the edge nodes by name to check their distances and
 * limits. The arena has to be started before an edge is added, because edges are created in the
 * frame. Where the side matters, FaceDir is set to point at the arena: -1 for the edge at 8, 1 for
 * the one at -8. Results come back as a decision or through the bot's input, recovery info and
 * edge guard info.
 */
#include "sim/bots/BotArena.h"
#include "sim/bots/CharacterBotAttackAction.h"
#include "sim/bots/CharacterBotRecoveryAction.h"
#include "sim/kernel/SimLayerMask.h"

namespace vorlan::sim {
namespace {

using testing::HasSubstr;

class EdgeNodesTest : public BotArena {
protected:
    EdgeGrab& AddEdge(FixedVector2 position) {
        EdgeGrab& edge = *frame->CreateEdgeGrab();
        edge.Transform2D.Position = position;
        return edge;
    }
};

TEST_F(EdgeNodesTest, KnowsTheNearestAndTheFarthestEdge) {
    Start();
    Character& bot = AddFighter(0, 2);
    Act(bot, "GetClosestEdgeGrab");  // without any it keeps what it has
    EXPECT_TRUE(Info(bot).RecoveryInfo.EdgeGrab.IsNone());
    EXPECT_FALSE(Decide(bot, "IsEdgeGrabInRange"));

    EntityRefEdgeGrab left = AddEdge({-8, 0}).EntityRef(), right = AddEdge({8, 0}).EntityRef();
    Act(bot, "GetClosestEdgeGrab");
    EXPECT_EQ(Info(bot).RecoveryInfo.EdgeGrab, right);
    Act(bot, "GetFurthestEdgeGrab");
    EXPECT_EQ(Info(bot).RecoveryInfo.EdgeGrab, left);
    // The stored edge is now the left one, 10 away, but the range is measured to the nearest, and
    // exactly 6 is still inside.
    EXPECT_TRUE(Decide(bot, "IsEdgeGrabInRange", R"({"MaxRadius": 6})"));
    EXPECT_FALSE(Decide(bot, "IsEdgeGrabInRange", R"({"MaxRadius": 5.9})"));
}

TEST_F(EdgeNodesTest, IsAtAnEdgeBesideOrBelowIt) {
    Start();
    Character& bot = AddFighter(0, 0);
    AddEdge({8, 0});
    struct {
        FixedVector2 Position;
        bool IsThere;
    } places[] = {{{8, 5}, true}, {{6, 0}, true}, {{10, -3}, true}, {{6, 1}, false}};
    // Without parameters the limits stay zero, and yet 2 units aside count as near. The last place
    // is just 1 higher than the second and fails, while straight above the edge even 5 units do no
    // harm.
    for (const auto& place : places) {
        bot.Transform2D.Position = place.Position;
        EXPECT_EQ(Decide(bot, "IsDistanceToEdgeGrabInRange"), place.IsThere) << place.Position.X.ToInt();
    }
}

TEST_F(EdgeNodesTest, SeesWhenItIsAboutToRunOutAfterSomebody) {
    Start();
    Character& bot = AddFighter(0, 7.5_fp);
    Character& opponent = AddFighter(1, 10);
    Info(bot).Targets.Opponent = opponent.EntityRef();
    AddEdge({8, 0}).Fields.FaceDir = -1;
    // The opponent is (10 - 8) * -1 = -2 inwards, thus outside, and the bot 0.5 inwards, within
    // the default Range of 1.
    EXPECT_TRUE(Decide(bot, "IsOpponentBeyondEdgeGrab"));
    opponent.Transform2D.Position.X = 6;
    EXPECT_FALSE(Decide(bot, "IsOpponentBeyondEdgeGrab"));
    opponent.Transform2D.Position.X = 10;
    for (const Fixed x : {6.5_fp, 8.5_fp}) {  // too far from it, and over it already
        bot.Transform2D.Position.X = x;
        EXPECT_FALSE(Decide(bot, "IsOpponentBeyondEdgeGrab"));
    }
}

TEST_F(EdgeNodesTest, DashesOnlyWhereTheGroundIsLongEnough) {
    CharacterStateData& dash = Add<CharacterStateData>("Dash");
    dash.AnimationData.frameCount = 40;
    dash.Movement = {{.FrameData = {.StartFrame = 0, .EndFrame = 14}, .Velocity = {12, 0}, .Active = true}};  // 3 units
    Add<CharacterBotNormalAttackAction>("DashAction").State = "Dash";
    Start();
    Character& bot = AddFighter(0, 0);
    Character& opponent = AddFighter(1, 7);
    Info(bot).Targets.Opponent = opponent.EntityRef();
    Info(bot).CombatInfo.AttackingInfo.AttackAction_.Set(SimAssetDB::Find<CharacterBotAttackAction>("DashAction"));
    AddEdge({8, 0}).Fields.FaceDir = -1;
    AddEdge({-8, 0}).Fields.FaceDir = 1;
    // From x 4 the edge is 4 away and the dash of 3 fits, from 6 only 2 remain. On a platform the
    // way counts double, 6 against the same 4.
    struct {
        Fixed X;
        int Layer;
        bool LeadsOff;
    } places[] = {{4, SimLayer::Ground, false}, {6, SimLayer::Ground, true}, {4, SimLayer::Platform, true}};
    for (const auto& place : places) {
        bot.Transform2D.Position.X = place.X;
        bot.CollisionInfo.verticalLayer = place.Layer;
        EXPECT_EQ(Decide(bot, "LeadsCombatAttackOffArena"), place.LeadsOff) << place.X.ToInt() << " " << place.Layer;
    }
    bot.Transform2D.Position.X = 4;
    bot.CollisionInfo.verticalLayer = SimLayer::Ground;
    bot.CharacterState.CurrentState_.Set(SimAssetDB::Find<CharacterStateData>("Dash"));
    // What is left of the running dash is added to the chosen one: 3 + 3 = 6, and the edge is 4
    // away.
    EXPECT_TRUE(Decide(bot, "LeadsCombatAttackOffArena")) << "the running one takes him to the edge";
    // The movement ends with frame 14, so from 15 on the running dash adds nothing.
    bot.CharacterState.FramesAlive = 15;
    EXPECT_FALSE(Decide(bot, "LeadsCombatAttackOffArena"));

    opponent.Transform2D.Position.X = 0;  // away from the edge
    // The right edge is only 1 away, but he dashes left, where the edge is 15 away.
    bot.Transform2D.Position.X = 7;
    EXPECT_FALSE(Decide(bot, "LeadsCombatAttackOffArena"));
}

TEST_F(EdgeNodesTest, DoesNotDropThroughAPlatformOutside) {
    // A state without movement adds no way, which leaves the drop through the platform to decide.
    Add<CharacterStateData>("Stamp");
    CharacterBotNormalAttackAction& press = Add<CharacterBotNormalAttackAction>("StampAction");
    press.State = "Stamp";
    press.Directional = {0, -1};
    Start();
    Character& bot = AddFighter(0, 0);
    Info(bot).Targets.Opponent = AddFighter(1, 10).EntityRef();
    Info(bot).CombatInfo.AttackingInfo.AttackAction_.Set(SimAssetDB::Find<CharacterBotAttackAction>("StampAction"));
    AddEdge({8, 0}).Fields.FaceDir = -1;
    bot.CollisionInfo.verticalLayer = SimLayer::Platform;
    // At 7 the room to the edge is 1, at 9 it is -1 and the drop would end outside.
    for (const Fixed x : {7, 9}) {
        bot.Transform2D.Position.X = x;
        EXPECT_EQ(Decide(bot, "LeadsCombatAttackOffArena"), x > 8) << x.ToInt();
    }
}

TEST_F(EdgeNodesTest, RisesBesideTheArenaAndStaysOverIt) {
    Start();
    Character& bot = AddFighter(0, 8, -5);
    AddEdge({8, 0}).Fields.FaceDir = -1;
    Info(bot).BotInput = {.Directional = {-1, 1}, .SpecialAttack = true};
    // He is 5 below the edge with no room beside it, less than the 0.3 at which the node steers
    // outwards. It changes the horizontal direction alone and keeps the rise.
    Act(bot, "MindArenaOnWayBack");
    EXPECT_EQ(Info(bot).BotInput.Directional, FixedVector2(1, 1));
    EXPECT_TRUE(Info(bot).BotInput.SpecialAttack);

    bot.Transform2D.Position = {7, 3};
    Info(bot).BotInput = {.Directional = {1, 1}, .Defend = true};
    // No longer low, and 7 - 8 = -1 puts him over the arena, so the dodge is taken back.
    Act(bot, "MindArenaOnWayBack");
    EXPECT_FALSE(Info(bot).BotInput.Defend);
}

TEST_F(EdgeNodesTest, GuardsWithADodgeWhereItCanNotJump) {
    Add<CharacterBotRecoveryActionDodge>("Dodge");
    Edit<CharacterBotData>("Knowledge").RecoveryData.DodgeState = "Dodge";
    Start();
    Character& bot = AddFighter(0, 0);
    Character& opponent = AddFighter(1, -3);
    Info(bot).Targets.Opponent = opponent.EntityRef();
    Act(bot, "DetermineEdgeGuardRecoveryAction");
    Act(bot, "ExecuteEdgeGuardRecoveryAction");
    EXPECT_TRUE(Info(bot).BotInput.Defend);
    // The direction holds the opponent's side, not his distance of 3, and points up although he is
    // level with the bot.
    EXPECT_EQ(Info(bot).BotInput.Directional, FixedVector2(-1, 1));
}

TEST_F(EdgeNodesTest, GivesUpAGuardWithoutAMoveOrAnOpponent) {
    Start();
    Character& bot = AddFighter(0, 0);
    Character& opponent = AddFighter(1, -3);
    Info(bot).Targets.Opponent = opponent.EntityRef();
    Info(bot).EdgeGuardInfo.IsEdgeGuarding = true;
    Act(bot, "ResetEdgeGuardingIfNeeded");
    EXPECT_TRUE(Decide(bot, "IsEdgeGuarding"));
    LogCapture log;
    // No move is configured here, so this node finds none and ends the guard itself.
    Act(bot, "DetermineEdgeGuardRecoveryAction");
    EXPECT_FALSE(Decide(bot, "IsEdgeGuarding"));
    EXPECT_THAT(log.text, HasSubstr("Blowing off edge guard because no action could be used"));

    // The guard has just been cleared; without setting it again the last check would prove
    // nothing.
    Info(bot).EdgeGuardInfo.IsEdgeGuarding = true;
    frame->DestroyCharacter(&opponent);
    Act(bot, "ResetEdgeGuardingIfNeeded");
    EXPECT_FALSE(Decide(bot, "IsEdgeGuarding"));
}

}  // namespace
}  // namespace vorlan::sim
