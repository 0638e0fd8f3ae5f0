/*
 * Runs single bot nodes by name in small duels and checks what they leave in the bot's combat
 * info. Each test edits its assets first and only then starts the arena, so the nodes find a
 * finished setup. Nodes that draw random numbers are run over many seeds and the set of their
 * results is compared, which shows both what can come out and what does not. The last part tests
 * how a bot gets its graph, blackboard and difficulty, and what a repeated setup resets or keeps.
 */
#include "sim/bots/AIBlackboard.h"
#include "sim/bots/AIConfig.h"
#include "sim/bots/BotArena.h"
#include "sim/bots/CharacterBotAttackAction.h"
#include "sim/bots/HFSMHelper.h"
#include "sim/combat/Shields.h"
#include "sim/tuning/PlayerAttributesConfiguration.h"

#include <set>

namespace vorlan::sim {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using PrimaryStates = CharacterBotCombatPrimaryStates;
using Results = CharacterBotCombatAttackingResults;

// bot and opponent stay null until Duel has run, so Combat and the samplers built on Outcomes need
// it first. The helpers that edit assets work without it and are called before it.
class CombatNodesTest : public BotArena {
protected:
    BotDifficultyCombatConfiguration& Normal() { return Edit<BotDifficultyConfiguration>("Normal").CombatConfig; }
    CharacterBotCombatAttackingData& Attacks() { return Edit<CharacterBotData>("Knowledge").CombatData.AttackingData; }
    // Makes two assets that belong together: the state "JabState", whose StateName is plain "Jab",
    // and the action "Jab" that links to it. Tests look up the action by the bare name and the
    // state by the name with its suffix.
    void AddPunch(const std::string& name, CharacterStateType type = CharacterStateType::NormalAttack) {
        Add<CharacterStateData>(name + "State").StateName = name;
        Edit<CharacterStateData>(name + "State").StateType = type;
        Add<CharacterBotNormalAttackAction>(name).State = name + "State";
    }
    // The bot stands at 0 and the opponent at distance on the X axis, so a negative distance puts
    // him on the left. Only the bot gets a target.
    void Duel(Fixed distance = 3) {
        Start();
        bot = &AddFighter(0, 0);
        opponent = &AddFighter(1, distance);
        Info(*bot).Targets.Opponent = opponent->EntityRef();
    }
    CharacterBotCombatInfo& Combat() { return Info(*bot).CombatInfo; }

    // Everything that a node chooses in many tries.
    template <class Value>
    std::set<Value> Outcomes(const char* node, const char* fields, std::function<Value()> read) {
        // A std::set is sorted, so ElementsAre must list enum values in their declared order and
        // names alphabetically.
        std::set<Value> seen;
        for (int32_t seed = 0; seed < 300; ++seed) {
            // Fixed seeds make every run draw the same numbers. The bot itself is not reset
            // between tries, so a node sees what the previous try wrote.
            frame->RNG().Seed(seed);
            Act(*bot, node, fields);
            seen.insert(read());
        }
        return seen;
    }
    std::set<PrimaryStates> Wishes() {
        return Outcomes<PrimaryStates>("DetermineCombatPrimaryState", "{}", [&] { return Combat().PrimaryState; });
    }
    std::set<Results> Aims() {
        return Outcomes<Results>(
            "DetermineCombatAttackingResult", "{}", [&] { return Combat().AttackingInfo.ResultToReach; });
    }
    // A try that chooses no action is recorded as an empty name, so a set holding only "" means
    // that nothing was chosen under any seed.
    std::set<std::string> Choices(const char* fields = "{}") {
        return Outcomes<std::string>("SetCombatAttackAction", fields, [&] {
            const CharacterBotAttackAction* action = Combat().AttackingInfo.AttackAction();
            return action ? action->Guid : "";
        });
    }

    Character* bot = nullptr;
    Character* opponent = nullptr;
};

TEST_F(CombatNodesTest, WantsWhatItsDifficultyAndTheOpponentAllow) {
    // Weight 0 takes Approaching out of the roll, so it can appear further down only because it
    // was forced.
    Normal().CombatStyle.ApproachingWeight = 0;
    Duel();
    EXPECT_THAT(Wishes(), ElementsAre(PrimaryStates::Idle, PrimaryStates::Attacking));
    opponent->Transform2D.Position.X = 1;  // exactly at the distance that counts as near
    EXPECT_THAT(Wishes(), ElementsAre(PrimaryStates::Attacking));

    // A copy, so the state from before the forced choice can be compared with the one after it.
    SimRNG before = frame->RNG();
    Act(*bot, "SetCombatPrimaryState", R"({"PrimaryState": "Approaching"})");
    // With the flag raised, the next determination keeps the state that is already set, lowers the
    // flag again and draws no number.
    Combat().ChangePrimaryState = true;
    Act(*bot, "DetermineCombatPrimaryState");
    EXPECT_EQ(Combat().PrimaryState, PrimaryStates::Approaching);
    EXPECT_FALSE(Combat().ChangePrimaryState);
    EXPECT_EQ(frame->RNG().State, before.State);  // what is forced is not rolled
    // The flag works once: the next call rolls as before and Approaching is gone again.
    EXPECT_THAT(Wishes(), ElementsAre(PrimaryStates::Attacking));
}

TEST_F(CombatNodesTest, ACharacterCanRefuseAWish) {
    // At distance 1 Attacking is the only wish left, as the test above shows. Once the character
    // disables it the result is None, with no fallback to Idle.
    Attacks().DisabledPrimaryStates = {PrimaryStates::Attacking};
    Duel(1);
    EXPECT_THAT(Wishes(), ElementsAre(PrimaryStates::None));
}

TEST_F(CombatNodesTest, UnlocksWhatDifficultyAndGameAllow) {
    // A level needs both sides. Punish has both, and Zoning has the game's consent only for Idle.
    // Edgeguarding is granted by the difficulty but not by the game, and FollowUp by the game but
    // with 0 from the difficulty.
    Normal().ContentLevels = {{BotCombatContentLevels::Punish, 1}, {BotCombatContentLevels::Zoning, 1},
        {BotCombatContentLevels::Edgeguarding, 1}, {BotCombatContentLevels::FollowUp, 0}};
    BotCombatConfiguration& game = Edit<BotConfiguration>("Bots").Combat;
    game.ContentLevels = {BotCombatContentLevels::Punish, BotCombatContentLevels::FollowUp};
    game.PrimaryStateConfig = {{PrimaryStates::Idle, {BotCombatContentLevels::Zoning}}};
    Duel();
    auto has = [&](const char* level) {
        return Decide(
            *bot, "HasCombatContentLevelDecision", (R"({"ContentLevel": ")" + std::string(level) + "\"}").c_str());
    };
    Combat().PrimaryState = PrimaryStates::Idle;
    Act(*bot, "GetCombatContentLevels");
    EXPECT_TRUE(has("Punish") && has("Zoning"));
    EXPECT_FALSE(has("Edgeguarding") || has("FollowUp") || has("None"));

    // The levels are stored, so a changed primary state shows only after they have been collected
    // again. Zoning is listed for Idle alone and drops out here.
    Combat().PrimaryState = PrimaryStates::Attacking;
    Act(*bot, "GetCombatContentLevels");
    EXPECT_FALSE(has("Zoning"));
}

TEST_F(CombatNodesTest, AimsAtWhatTheDamageCallsFor) {
    // The state has to exist before the arena starts, because the opponent is put into it at the
    // end of the test.
    AddState(CharacterStateType::Dizzy);
    // -1 switches the faulty choice off, so the sets below show the plain rule. The next test uses
    // 1 to make every choice faulty.
    Normal().AttackConfig.ResultFaultyCalculation = -1;
    Duel(5);
    // A reference, so each assignment below changes the opponent's real damage.
    Fixed& damage = opponent->CharacterInfo.GeneralInfo.TotalDamage;
    // Distance 5 still allows Zoning, distance 3 no longer does.
    EXPECT_THAT(Aims(), ElementsAre(Results::DealDamage, Results::Zoning));
    opponent->Transform2D.Position.X = 3;
    EXPECT_THAT(Aims(), ElementsAre(Results::DealDamage));
    // At 100 both aims are possible, at 121 only Knockout is left.
    damage = 100;
    EXPECT_THAT(Aims(), ElementsAre(Results::DealDamage, Results::Knockout));
    damage = 121;
    EXPECT_THAT(Aims(), ElementsAre(Results::Knockout));
    // Damage goes back to 0 first, so the Knockout that follows comes from the dizzy state and not
    // from the damage.
    damage = 0;
    Enter(*opponent, CharacterStateType::Dizzy);
    EXPECT_THAT(Aims(), ElementsAre(Results::Knockout));
}

TEST_F(CombatNodesTest, AFaultyBotAimsAtSomethingElse) {
    // Distance 3 and an unhurt opponent call for DealDamage, so a choice that is always faulty
    // must land on one of the other two results and never on DealDamage.
    Normal().AttackConfig.ResultFaultyCalculation = 1;
    Duel();
    EXPECT_THAT(Aims(), ElementsAre(Results::Knockout, Results::Zoning));
}

TEST_F(CombatNodesTest, ChoosesAttacksByWeightAndPlace) {
    for (const char* name : {"Jab", "Kick", "Never", "Dive"}) AddPunch(name);
    // Neither the Result of this entry nor the bot's ResultToReach is set here. Both keep their
    // defaults, and the entry is expected to be found with them.
    CharacterBotCombatAttackingResultData& damage = Attacks().ResultData.emplace_back();
    damage.LinkedGroundedStates = {{3, "Jab"}, {1, "Kick"}, {0, "Never"}};
    damage.LinkedAirStates = {{1, "Dive"}};
    Normal().AttackConfig.AirAttackProbabilities = {1, -1, 1};  // never while both stand
    Duel();
    // "Never" has weight 0 and is not drawn, and "Dive" is an air attack, which is shut out while
    // both stand.
    EXPECT_THAT(Choices(), ElementsAre("Jab", "Kick"));
    EXPECT_TRUE(Decide(*bot, "CombatAttackStateIsInCorrectGroundedState"));
    // A forced side skips the probabilities: "Dive" is chosen although the -1 still holds. As the
    // bot stands on the ground, the check for the correct grounded state then fails.
    EXPECT_THAT(Choices(R"({"ForcedAction": "Air"})"), ElementsAre("Dive"));
    EXPECT_FALSE(Decide(*bot, "CombatAttackStateIsInCorrectGroundedState"));
    // With the opponent in the air the air attacks join the draw, but they do not replace the
    // grounded ones.
    opponent->CollisionInfo.below = false;
    EXPECT_THAT(Choices(), ElementsAre("Dive", "Jab", "Kick"));
    EXPECT_THAT(Choices(R"({"ForcedAction": "Grounded"})"), ElementsAre("Jab", "Kick"));

    // The draw reaches the running sums 3, 4, 4 and 5 in this order.
    for (auto [low, high, name] : {std::tuple{0, 3, "Jab"}, {3, 4, "Kick"}, {4, 5, "Dive"}}) {
        // Repeats the draws of the node in its own order: one unit number first, then the weighted
        // roll. If the node drew more or fewer numbers, the roll tested here would no longer be
        // the one it uses. A roll of 3.5 passes Jab's sum of 3 and stops at Kick's 4. The bounds
        // are strict, so no roll lies exactly on a sum.
        Draw([&](SimRNG rng) {
            rng.NextUnit();
            Fixed roll = rng.NextFixed(0, 5);
            // Taking the generator by value lets the condition try out numbers without using them
            // up.
            return roll > Fixed(low) && roll < Fixed(high);
        });
        Act(*bot, "SetCombatAttackAction");
        EXPECT_EQ(Combat().AttackingInfo.AttackAction()->Guid, name);
    }
}

TEST_F(CombatNodesTest, PressesNothingThatRests) {
    Add<PlayerAttributesConfiguration>("Attributes");
    Edit<GameData>("GameData").AttributesConfiguration = "Attributes";
    AddPunch("Shot", CharacterStateType::SpecialAttack);
    Edit<CharacterStateData>("ShotState").General.CooldownExecutionType = CooldownExecutionType::SpecialUp;
    Edit<CharacterData>("Fighter").CooldownExecutions = {{CooldownExecutionType::SpecialUp, 1, 0}};
    Add<CharacterBotSpecialAttackAction>("Shoot").State = "ShotState";
    Attacks().ResultData.emplace_back().LinkedGroundedStates = {{1, "Shoot"}};
    Duel();
    EXPECT_THAT(Choices(), ElementsAre("Shoot"));
    // One recorded use sets the only linked attack to rest, so every following try ends without an
    // action.
    bot->Fields.CharacterData()->RecordCooldown(*frame, *bot, CooldownExecutionType::SpecialUp);
    EXPECT_THAT(Choices(), ElementsAre(""));
}

TEST_F(CombatNodesTest, StrikesUpwardsAtWhoeverStandsAbove) {
    AddPunch("Forward");
    AddPunch("Upward");
    Edit<CharacterBotNormalAttackAction>("Upward").Directional = {0, 1};
    CharacterBotCombatAttackingResultData& damage = Attacks().ResultData.emplace_back();
    // Both weigh the same, so only the direction can decide. "Upward" points to (0, 1), "Forward"
    // keeps its default. The links sit in the air list although the bot itself stands on the
    // ground.
    damage.LinkedAirStates = {{.Weight = 1, .Action = "Forward"}, {.Weight = 1, .Action = "Upward"}};
    Duel();
    Act(*bot, "SetCombatUpwardAttackAction");  // he is level with him
    EXPECT_EQ(Combat().AttackingInfo.AttackAction(), nullptr);
    opponent->Transform2D.Position.Y = 2;
    Act(*bot, "SetCombatUpwardAttackAction");
    // ASSERT ends the test here on null, before the next line would dereference it.
    ASSERT_NE(Combat().AttackingInfo.AttackAction(), nullptr);
    EXPECT_EQ(Combat().AttackingInfo.AttackAction()->Guid, "Upward");
}

TEST_F(CombatNodesTest, AGrabIsWorthMoreAgainstAShield) {
    AddState(CharacterStateType::Block);
    Add<CharacterBotGrabAttackAction>("Grab");
    // The multiplier counts only while the opponent is blocking: the weight factor is 1 before he
    // enters Block and 3 afterwards.
    Normal().AttackConfig.GrabDefensiveEnemyMultiplier = 3;
    Duel(-3);
    const auto* grab = SimAssetDB::Find<CharacterBotAttackAction>("Grab");
    EXPECT_EQ(grab->GetWeightMultiplier(*frame, *bot, opponent), 1);
    Enter(*opponent, CharacterStateType::Block);
    EXPECT_EQ(grab->GetWeightMultiplier(*frame, *bot, opponent), 3);
}

TEST_F(CombatNodesTest, PressesTheButtonTowardsTheOpponentAndNothingElse) {
    AddPunch("Jab");
    // The direction is written as if the opponent stood on the right. He stands at -3, so X is
    // expected mirrored to -0.7 while Y stays 1.
    Edit<CharacterBotAttackAction>("Jab").Directional = {0.7_fp, 1};
    Duel(-3);
    // Sets the action directly, so neither weights nor random numbers play a part.
    Combat().AttackingInfo.AttackAction_.Set(SimAssetDB::Find<CharacterBotAttackAction>("Jab"));
    // A button left over from before. It must be gone afterwards, which shows that the action
    // replaces the whole input and does not add to it.
    Info(*bot).BotInput.Jump = true;
    Act(*bot, "ExecuteCombatAction");
    const Input& input = Info(*bot).BotInput;
    EXPECT_EQ(input.Directional, FixedVector2(-0.7_fp, 1));
    EXPECT_TRUE(input.NormalAttack);
    EXPECT_FALSE(input.Jump);
    EXPECT_FALSE(Decide(*bot, "HasExecutedCombatAction"));
    // Execution is judged by the state the character is in, not by the pressed button, so the
    // answer turns true only once the bot is in the state of its action.
    bot->CharacterState.CurrentState_.Set(SimAssetDB::Find<CharacterStateData>("JabState"));
    EXPECT_TRUE(Decide(*bot, "HasExecutedCombatAction"));
}

TEST_F(CombatNodesTest, PlansOneZoningAttackAtATime) {
    AddPunch("Arrow");
    CharacterBotCombatAttackingResultData& zoning = Attacks().ResultData.emplace_back();
    zoning.Result = Results::Zoning;
    zoning.LinkedGroundedStates = {{1, "Arrow"}};
    Duel();
    frame->Number = 100;
    const CharacterBotCombatZoningInfo& plan = Combat().IdleInfo.ZoningInfo;
    // All three maxima must lead to frame 101, one after the current 100, so even a maximum of 0
    // does not plan for the frame that is running.
    for (const char* delay : {"0", "1", "2"}) {
        // Without the reset the plan of the previous round would stand, as the end of the test
        // shows.
        Act(*bot, "ResetCombatZoningAttack");
        Act(*bot, "DetermineCombatZoningAttack", (R"({"MaxZoningAttackDelay": )" + std::string(delay) + "}").c_str());
        EXPECT_EQ(plan.ExecuteAtFrame, 101) << delay;
    }
    // The old plan for 101 survives a second call at frame 200. Being overdue, it still counts as
    // due.
    frame->Number = 200;
    Act(*bot, "DetermineCombatZoningAttack");
    EXPECT_EQ(plan.ExecuteAtFrame, 101);
    EXPECT_TRUE(Decide(*bot, "NeedsExecuteZoneAttack"));
}

TEST_F(CombatNodesTest, AnswersWithoutOpponentAttackOrKnowledge) {
    // Takes away the knowledge before the start. The opponent is destroyed after it, so the bot's
    // target no longer leads to a character and the pointer must not be used again.
    Edit<PlayerData>("Fighter").BotData = {};
    Duel();
    frame->DestroyCharacter(opponent);
    LogCapture log;
    // No result is compared here: the actions only have to return. The decisions further down must
    // all answer false, and at least one node has to log the error.
    for (const char* action : {"DetermineCombatPrimaryState", "GetCombatContentLevels",
             "DetermineCombatAttackingResult", "SetCombatAttackAction", "DetermineCombatAttackActionToOpponentOnEdge",
             "DetermineCombatZoningAttack", "SetCombatAttackingChainedAction", "SetCombatAttackActionBeforeDirection",
             "ExecuteCombatAction", "ExecuteCombatAttackingBeforeState", "ExecuteCombatAttackingAfterState",
             "ExecuteCombatZoningAttack", "ResetCombatOpponentIfRequired"})
        Act(*bot, action);
    for (const char* decision : {"HasExecutedCombatAction", "HasCombatAttackingChainedStateDecision",
             "CheckCanExecuteCombatAttackAction", "CheckCanExecuteCombatAttackActionAfter", "HasCombatOpponent"})
        EXPECT_FALSE(Decide(*bot, decision)) << decision;
    EXPECT_THAT(log.text, HasSubstr("this will cause an error!"));
}

TEST_F(CombatNodesTest, RemembersTheBlockedAttackerWhoStaysOpenLongest) {
    AddState(CharacterStateType::NormalAttack);
    Duel();
    Attack& attack = *frame->CreateAttack();
    const CharacterBotCombatBlockedInfo& blocked = Combat().AttackBlockedInfo;
    frame->Number = 100;
    SetAttackBlocked(*frame, *bot, attack, *opponent);
    EXPECT_EQ(blocked.BlockedAtFrame, 0);  // in no state: nothing to punish

    // Now the attacker is in a state that can be punished, so the block is recorded together with
    // the frame on which his attack ends.
    Enter(*opponent, CharacterStateType::NormalAttack);
    SetAttackBlocked(*frame, *bot, attack, *opponent);
    EXPECT_EQ(blocked.BlockedAtFrame, 100);
    EXPECT_EQ(blocked.AttackEndFrame, 100);
    // One frame later with one frame alive gives the same end, 101 - 1 = 100. Only a later end
    // replaces the record, so BlockedAtFrame stays 100.
    frame->Number = 101;
    attack.Fields.FramesAlive = 1;  // ends on the same tick as the first
    SetAttackBlocked(*frame, *bot, attack, *opponent);
    EXPECT_EQ(blocked.BlockedAtFrame, 100);
}

// --- Becoming a bot ---------------------------------------------------------------------------------------------------

class BotSetupTest : public BotArena {
protected:
    // Builds the smallest setup a bot can start with: a graph with the single state "First" and a
    // blackboard with one integer that begins at 3. Tests derived from this still call Start
    // themselves, after their own edits.
    BotSetupTest() {
        Edit<GameData>("GameData").BotHFSM = "Graph";
        Edit<GameData>("GameData").BlackboardInitializer = "Values";
        Add<HFSMRoot>("Graph").StatesLinks = {"First"};
        Add<HFSMState>("First");
        Add<AIBlackboard>("Board").Entries = {{AIBlackboardValueType::Integer, "PickupCount"}};
        Add<AIBlackboardInitializer>("Values").Blackboard = "Board";
        Edit<AIBlackboardInitializer>("Values").InitialValues = {{"PickupCount", {.asInteger = 3}}};
        // Each difficulty gets a config of its own, "HardValues" for "Hard", so the config on the
        // agent tells which difficulty was applied.
        for (const char* difficulty : {"Easy", "Normal", "Hard"})
            Edit<BotDifficultyConfiguration>(difficulty).DifficultyConfig =
                Add<AIConfig>(difficulty + std::string("Values")).Guid;
        context->BlackboardDataSize = 8;
    }
    static std::string Difficulty(Character& bot) { return Info(bot).Difficulty()->Guid; }
};

TEST_F(BotSetupTest, StartsAnewAtEveryRespawnWithTheSameDifficulty) {
    Start();
    Character& bot = AddFighter(0, 0);
    Info(bot).ExecuteHFSM = true;
    SetupHFSM(*frame, bot, SimAssetDB::Find<BotDifficultyConfiguration>("Hard"));
    EXPECT_TRUE(Info(bot).IsBot);
    EXPECT_EQ(bot.HFSMAgent.Config()->Guid, "HardValues");
    EXPECT_EQ(bot.HFSMAgent.Data.CurrentState()->Guid, "First");

    // Raises the counter from 3 to 8, so the 3 expected below proves that the setup restored the
    // initial value.
    Act(bot, "IncreaseBlackboardInt", R"({"IncrementAmount": 5})");
    AIBlackboardComponent place = bot.AIBlackboardComponent;
    // Repeated setups must reuse the blackboard's place, hence the comparison of its size with the
    // copy taken before. Each round passes on the difficulty that the bot already has.
    for (int respawn = 0; respawn < 100; ++respawn) SetupHFSM(*frame, bot, Info(bot).Difficulty());
    EXPECT_EQ(Difficulty(bot), "Hard");
    EXPECT_EQ(AIBlackboard::Get<int32_t>(*frame, bot, "PickupCount"), 3);
    EXPECT_EQ(bot.AIBlackboardComponent.GenericDataSize, place.GenericDataSize);
    EXPECT_TRUE(Info(bot).ExecuteHFSM);
}

TEST_F(BotSetupTest, WithoutKnowledgeOfItsCharacterItStandsIdle) {
    Edit<PlayerData>("Fighter").BotData = {};
    Edit<PlayerData>("Fighter").Template = Characters::Thor;
    Start();
    Character& bot = AddFighter(0, 0);
    // Switched on beforehand, so the false expected below must come from the failed setup.
    Info(bot).ExecuteHFSM = true;
    LogCapture log;
    SetupHFSM(*frame, bot, nullptr);
    EXPECT_THAT(log.text, HasSubstr("Character Thor has no BotData configured!"));
    EXPECT_FALSE(Info(bot).ExecuteHFSM);
    EXPECT_FALSE(bot.HFSMAgent.Data.Root_.IsNone());  // so that nobody sets it up again
}

TEST_F(BotSetupTest, DifficultiesStepWithinTheirList) {
    // Exists as an asset but is not part of the list of difficulties the node steps through.
    Add<BotDifficultyConfiguration>("Training");
    Start();
    Character& bot = AddFighter(0, 0);
    // The ends hold: "Hard" cannot rise and "Easy" cannot fall. "Training" lies outside the list,
    // so a step up enters at its first entry and a step down changes nothing.
    struct {
        const char* From;
        bool Harder;
        const char* To;
    } steps[] = {{"Easy", true, "Normal"}, {"Normal", true, "Hard"}, {"Hard", true, "Hard"}, {"Hard", false, "Normal"},
        {"Easy", false, "Easy"}, {"Training", true, "Easy"}, {"Training", false, "Training"}, {"", true, "Hard"}};
    for (const auto& step : steps) {
        Info(bot).Difficulty_.Set(SimAssetDB::Find<BotDifficultyConfiguration>(step.From));
        // Leaving the parameter out means a step down.
        Act(bot, "ChangeBotDifficultyLevel", step.Harder ? R"({"Increase": true})" : "{}");
        EXPECT_EQ(Difficulty(bot), step.To) << step.From;
    }
}

}  // namespace
}  // namespace vorlan::sim
