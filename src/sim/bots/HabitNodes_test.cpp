/*
 * Exercises the nodes that learn an opponent's blows, with one bot and one enemy whose states and
 * attacks are built by hand. The fixture sets up the blackboard in which WatchBlows keeps its
 * counts between ticks; Watch then ages the enemy's state tick by tick, so that the counts fill as
 * they would in a fight. The tests read the outcome through the decisions, through the stick that
 * StayBeforeBlows pushes, or from the blackboard itself. Within a test the counts carry over, so
 * the order of the Watch calls matters.
 */
#include "sim/bots/AIBlackboard.h"
#include "sim/bots/BotArena.h"
#include "sim/tuning/AttackData.h"

namespace vorlan::sim {
namespace {

constexpr CharacterStateType Blows[] = {CharacterStateType::NormalAttack, CharacterStateType::SpecialAttack,
    CharacterStateType::SpecialAttackCounter, CharacterStateType::SpecialAttackCharge};
constexpr CharacterStateType Shot = CharacterStateType::SpecialAttackStopOnHit;
constexpr CharacterStateType Smash = CharacterStateType::SpecialAttackAbsorb;

class HabitNodesTest : public BotArena {
protected:
    // An enemy on the right, whose blows reach 1.5 ahead from his 10th tick to his 15th.
    HabitNodesTest() {
        // Names and types have to match those that RegisterHabitNodes lists for WatchBlows, as the
        // nodes find their values by name.
        Add<AIBlackboard>("Board").Entries = {{AIBlackboardValueType::Integer, "UsualBlow"},
            {AIBlackboardValueType::Integer, "UsualTimes"}, {AIBlackboardValueType::Integer, "OtherBlow"},
            {AIBlackboardValueType::Integer, "OtherTimes"}, {AIBlackboardValueType::Integer, "LastBlow"},
            {AIBlackboardValueType::Boolean, "StrikesFar"}};
        Add<AIBlackboardInitializer>("Values").Blackboard = "Board";
        for (CharacterStateType type : Blows) AddBlow(type);
        // Has a real attack too, so that only the check on the state type keeps WatchBlows from
        // counting it.
        AddBlow(CharacterStateType::Throw);
        AddState(CharacterStateType::Walk);
        AddState(Shot);
        Edit<CharacterStateData>(EnumName(Shot)).AttackData = "Arrow";
        Add<AttackData>("Arrow").General.HitType = AttackType::Projectile;
        AddAttack("Blow", 1);
        AddState(Smash);
        Edit<CharacterStateData>(EnumName(Smash)).AttackData = "LongBlow";
        AddAttack("LongBlow", 2);
        Edit<GameData>("GameData").BlackboardInitializer = "Values";
        // Goes with the entries above: five 32-bit integers take 20 bytes, the boolean takes 1.
        context->BlackboardDataSize = 20;
        context->BlackboardByteSize = 1;
        Start();
        bot = &AddFighter(0, 0);
        enemy = &AddFighter(1, 5);
        Info(*bot).Targets.Opponent = enemy->EntityRef();
        frame->BotMemory().CreateBlackboardMemory(*bot);
        SimAssetDB::Find<AIBlackboardInitializer>("Values")->Initialise(*frame, *bot);
    }

    // The reach is the offset plus half the box: 1 + 0.5 = 1.5 for Blow and 2 + 0.5 = 2.5 for
    // LongBlow, on either side of the 2 beyond which WatchBlows calls a blow far.
    void AddAttack(const char* name, Fixed ahead) {
        AttackData& attack = Add<AttackData>(name);
        attack.Transform.Position.Offset.X = ahead;
        attack.Transform.ShapeConfig.BoxExtents = {0.5_fp, 0.5_fp};
        AttackBoxData& box = attack.AttackBox.emplace_back();
        box.FrameData.StartFrame = 10;
        box.FrameData.EndFrame = 15;
    }
    void AddBlow(CharacterStateType type) {
        AddState(type);
        Edit<CharacterStateData>(EnumName(type)).AttackData = "Blow";
    }
    // Each round of 20 ticks counts as one blow, since WatchBlows counts at tick 4 alone; LastBlow
    // is renewed in every tick of a blow.
    void Watch(CharacterStateType type, int times = 1) {
        Enter(*enemy, type);
        for (int i = 0; i < times; ++i)
            for (int32_t tick = 1; tick <= 20; ++tick) {
                enemy->CharacterState.FramesAlive = tick;
                Act(*bot, "WatchBlows");
            }
    }
    bool KnowsHim() { return Decide(*bot, "KnowsBlows", R"({"Times": 3})"); }

    // The input is cleared first, so 0 means that the node left the stick alone.
    Fixed StickAt(Fixed distance) {
        enemy->Transform2D.Position.X = distance;
        Info(*bot).BotInput = {};
        Act(*bot, "StayBeforeBlows");
        return Info(*bot).BotInput.Directional.X;
    }

    Character *bot, *enemy;
};

TEST_F(HabitNodesTest, KnowsWhoAlwaysStrikesAlike) {
    Watch(CharacterStateType::Walk, 5);
    Watch(CharacterStateType::NormalAttack, 2);
    EXPECT_FALSE(KnowsHim());
    Watch(CharacterStateType::NormalAttack);
    EXPECT_TRUE(KnowsHim());
    EXPECT_FALSE(Decide(*bot, "KnowsBlows")) << "those who never learn";

    // Counts of 3 and 3 differ by 0, but together they make the 6 that two habits need.
    for (int i = 0; i < 3; ++i) Watch(CharacterStateType::SpecialAttack);
    EXPECT_TRUE(KnowsHim()) << "he has two, and uses them in turn";
    Watch(CharacterStateType::Throw);
    EXPECT_TRUE(KnowsHim()) << "that was seen already when he grabbed";
    // Both places are taken by other blows, so each count loses 5 and drops from 3 to 0.
    Watch(CharacterStateType::SpecialAttackCounter);
    EXPECT_FALSE(KnowsHim()) << "he can do something else";
}

TEST_F(HabitNodesTest, NoticesWhoHasStoppedStriking) {
    frame->Number = 100;
    Watch(CharacterStateType::NormalAttack);
    EXPECT_FALSE(Decide(*bot, "IsOpponentQuiet"));
    frame->Number = 200;
    EXPECT_TRUE(Decide(*bot, "IsOpponentQuiet"));
    Watch(CharacterStateType::Walk);
    EXPECT_TRUE(Decide(*bot, "IsOpponentQuiet"));
}

TEST_F(HabitNodesTest, NeverKnowsWhoVaries) {
    // Four blows compete for two places: a third one finds both taken and wipes them, so no count
    // gets past 1.
    for (int i = 0; i < 20; ++i) {
        for (CharacterStateType blow : Blows) Watch(blow);
        EXPECT_FALSE(KnowsHim());
    }
}

TEST_F(HabitNodesTest, RemembersWhoStrikesFar) {
    const auto strikesFar = [&] { return AIBlackboard::Get<bool>(*frame, *bot, "StrikesFar"); };
    Watch(CharacterStateType::NormalAttack, 5);
    Watch(Shot, 5);
    EXPECT_FALSE(strikesFar()) << "nobody escapes what flies by keeping away";
    // Finds both places at 5 and merely lowers them to 0, yet its reach sets the flag, which
    // happens before the places are looked at.
    Watch(Smash);
    for (CharacterStateType blow : Blows) Watch(blow, 3);
    EXPECT_TRUE(strikesFar()) << "he can do so again, whatever else he does";
    Act(*bot, "ForgetBlows");
    EXPECT_FALSE(strikesFar());
}

TEST_F(HabitNodesTest, StaysJustOutOfReachOfTheUsualBlow) {
    EXPECT_EQ(StickAt(9), 0) << "nothing is known yet";
    // Twice, as FindUsualBlow ignores what was seen once. The goal is then 1.5 + 0.5 = 2, and with
    // 0.4 of room the stick rests at gaps from 1.6 to 2.4.
    Watch(CharacterStateType::NormalAttack, 2);
    EXPECT_EQ(StickAt(4), 1);
    EXPECT_EQ(StickAt(2.2_fp), 0);
    EXPECT_EQ(StickAt(1), -1);
}

TEST_F(HabitNodesTest, ComesCloseToWhoAlsoShoots) {
    Watch(CharacterStateType::NormalAttack, 2);
    Watch(Shot, 2);
    EXPECT_EQ(StickAt(2.2_fp), 1) << "the other blow reaches that far, but a shot would hit him there";
}

TEST_F(HabitNodesTest, FearsOnlyWhatReachesIt) {
    Enter(*enemy, CharacterStateType::NormalAttack);
    const auto isComing = [&](int32_t tick, Fixed distance) {
        enemy->CharacterState.FramesAlive = tick;
        enemy->Transform2D.Position.X = distance;
        return Decide(*bot, "IsBlowComing");
    };
    EXPECT_FALSE(isComing(3, 1)) << "nobody sees it so soon";
    EXPECT_TRUE(isComing(8, 1));
    EXPECT_FALSE(isComing(8, 4)) << "out of reach";
    EXPECT_FALSE(isComing(16, 1)) << "it is over";
}

}  // namespace
}  // namespace vorlan::sim
