/*
 * Checks how a bot judges an opponent's blow and how it keeps its distance. The fixture puts the
 * bot at 4 and its enemy at 6, and gives the enemy's attack state a hit window of ticks 10 to 15.
 * The tests then set the enemy's state and tick by hand, and either ask a decision node for its
 * answer or run an action node and read the BotInput it leaves behind.
 */
#include "sim/bots/BotArena.h"
#include "sim/tuning/AttackData.h"

namespace vorlan::sim {
namespace {

class PatienceNodesTest : public BotArena {
protected:
    // An enemy on the right, in a blow that hits from his 10th tick to his 15th.
    PatienceNodesTest() {
        AddState(CharacterStateType::NormalAttack);
        AddState(CharacterStateType::Walk);
        AddState(CharacterStateType::Land);
        Edit<CharacterStateData>("NormalAttack").AttackData = "Blow";
        AttackBoxData& box = Add<AttackData>("Blow").AttackBox.emplace_back();
        box.FrameData.StartFrame = 10;
        box.FrameData.EndFrame = 15;
        Start();
        bot = &AddFighter(0, 4);
        enemy = &AddFighter(1, 6);
        Info(*bot).Targets.Opponent = enemy->EntityRef();
    }

    Character *bot, *enemy;
};

TEST_F(PatienceNodesTest, KnowsABlowThatComesFromOneThatIsSpent) {
    Enter(*enemy, CharacterStateType::NormalAttack);
    // The rows probe the borders of the window: tick 7 already counts as noticed with NoticedAfter
    // 7, tick 15 still strikes, and tick 16, one past EndFrame, turns the blow from striking to
    // spent.
    struct {
        int32_t Tick;
        bool Strikes, IsNoticed, IsSpent;
    } moments[] = {{1, true, false, false}, {7, true, true, false}, {15, true, true, false}, {16, false, false, true}};
    for (const auto& moment : moments) {
        enemy->CharacterState.FramesAlive = moment.Tick;
        EXPECT_EQ(Decide(*bot, "IsOpponentStriking"), moment.Strikes) << moment.Tick;
        EXPECT_EQ(Decide(*bot, "IsOpponentStriking", R"({"NoticedAfter": 7})"), moment.IsNoticed) << moment.Tick;
        EXPECT_EQ(Decide(*bot, "IsOpponentSpent"), moment.IsSpent) << moment.Tick;
        EXPECT_FALSE(Decide(*bot, "IsOpponentStriking", R"({"Range": 1})")) << "he is too far away";
    }
    Enter(*enemy, CharacterStateType::Walk);
    EXPECT_FALSE(Decide(*bot, "IsOpponentStriking") || Decide(*bot, "IsOpponentSpent"));
}

TEST_F(PatienceNodesTest, GoesUpOnlyWhereItArrivesInTime) {
    enemy->CharacterInfo.ActiveState = CharacterStateType::Land;
    // Of these 40 ticks of lag, 24 are left at tick 16 and 4 at tick 36, which is why the same
    // height of 3 passes once and fails once.
    enemy->CharacterInfo.LagInfo.Land = 40;
    const auto isOpen = [&](CharacterStateType state, int32_t tick, Fixed height) {
        Enter(*enemy, state);
        enemy->CharacterState.FramesAlive = tick;
        enemy->Transform2D.Position.Y = height;
        return Decide(*bot, "IsOpponentOpenAbove");
    };
    EXPECT_TRUE(isOpen(CharacterStateType::Land, 16, 3));
    EXPECT_FALSE(isOpen(CharacterStateType::Land, 16, 9)) << "the way is too long";
    EXPECT_FALSE(isOpen(CharacterStateType::Land, 36, 3)) << "he can strike again by then";
    EXPECT_FALSE(isOpen(CharacterStateType::NormalAttack, 12, 3)) << "he still strikes";
}

TEST_F(PatienceNodesTest, StepsBackOrShieldsItselfAtTheEdge) {
    Act(*bot, "KeepOutOfReach", R"({"Distance": 3})");
    EXPECT_EQ(Info(*bot).BotInput.Directional.X, -1);

    Info(*bot).BotInput = {};
    Act(*bot, "KeepOutOfReach", R"({"Distance": 1.5})");
    EXPECT_EQ(Info(*bot).BotInput.Directional.X, 0) << "far enough";

    // The edge at 3 lies one unit behind the bot at 4, so a distance of 3 can't be gained by
    // walking back and the shield has to do.
    EdgeGrab& edge = *frame->CreateEdgeGrab();
    edge.Transform2D.Position = {3, 0};
    edge.Fields.FaceDir = 1;
    Act(*bot, "KeepOutOfReach", R"({"Distance": 3})");
    EXPECT_EQ(Info(*bot).BotInput.Directional.X, 0);
    EXPECT_TRUE(Info(*bot).BotInput.Defend.IsDown());

    Info(*bot).BotInput = {};
    Act(*bot, "KeepOutOfReach", R"({"Distance": 3, "GoesPast": true})");
    EXPECT_EQ(Info(*bot).BotInput.Directional.X, 1) << "past him";
    EXPECT_FALSE(Info(*bot).BotInput.Defend.IsDown());

    enemy->Transform2D.Position.X = 3.8_fp;
    Act(*bot, "KeepOutOfReach", R"({"Distance": 3, "GoesPast": true})");
    EXPECT_EQ(Info(*bot).BotInput.Directional.X, 1) << "on, once it is past him: the edge lies behind it";
}

}  // namespace
}  // namespace vorlan::sim
