/*
 * Tests that a match turns away states and player records that it can't go on with, by way of
 * Deserialize and Simulate rather than by calling the checks themselves. A forged state is a copy
 * of a good one with a single thing changed, so a refusal can be laid to that change. Honest
 * states are sent as well, to show that not everything is refused, and a refused one must leave
 * the running match as it was.
 */
#include "sim/content/ShippedContent.h"
#include "sim/rules/SurvivalGameMode.h"
#include "sim/rules/SurvivalSystem.h"
#include "sim/rules/TutorialSystem.h"
#include "sim/tuning/AttackData.h"

namespace vorlan::sim {
namespace {

// A snapshot comes from another player, who may send what he likes. This one is whole and well-formed in every way,
// but no match could go on from it.
struct Forgery {
    // Printed when the match accepts the forgery, to tell which entry of the table it was.
    const char* What;
    // A plain function pointer, so the lambdas in the table can't capture and must find what they
    // spoil in the frame itself.
    void (*Commit)(Frame& frame);
};

// Takes the first character that the frame lists, and needs at least one. The test with the cheat
// counts on this being the second player's fighter.
Character& Newest(Frame& frame) { return *frame.GetAllCharacters().begin(); }
// Its id belongs to an asset that exists but is of the wrong kind for a map or a game type, which
// is another case than an id that nobody has.
AssetRefAttackData AnyAttack() { return SimAssetDB::FindAll<AttackData>().front(); }

// The entries count on the match that the first test starts: it has fighters and ledges, and
// neither a tutorial nor waves.
const Forgery Forgeries[] = {
    {"an arena that this match isn't played on", [](Frame& frame) { frame.Global().Map._id = AnyAttack()._id; }},
    {"time that runs faster", [](Frame& frame) { frame.Global().DeltaTime *= 2; }},
    {"rules that are none", [](Frame& frame) { frame.Global().GameState.GameType_._id = AnyAttack()._id; }},
    {"a tutorial in a match", [](Frame& frame) { frame.SystemEnable<TutorialSystem>(); }},
    {"waves in a match", [](Frame& frame) { frame.SystemEnable<SurvivalSystem>(); }},
    {"rules of another match",
        [](Frame& frame) { frame.Global().GameState.GameMode_ = SimAssetDB::FindAll<SurvivalGameMode>().front(); }},
    {"a match without rules", [](Frame& frame) { frame.Global().GameState.GameMode_ = {}; }},
    {"a fighter whom nobody knows", [](Frame& frame) { Newest(frame).Fields.CharacterData_._id = 1 << 20; }},
    {"a fighter without a kind", [](Frame& frame) { Newest(frame).Fields.CharacterData_ = {}; }},
    {"a fighter who moves like another",
        [](Frame& frame) {
            // Both ids stay known ones and merely change owners, so only a comparison with each
            // fighter's own data can tell. The two must be different fighters, as the names in the
            // setup see to.
            auto [first, second] = std::pair(frame.GetCharacter({0, 2}), frame.GetCharacter({1, 2}));
            std::swap(first->CustomAnimator.id, second->CustomAnimator.id);
        }},
    {"a fighter larger than the arena",
        [](Frame& frame) { Newest(frame).DynamicBody.Shape.BoxExtents = {Fixed::Max(), 1}; }},
    {"a ledge on a layer that there isn't",
        [](Frame& frame) { (*frame.GetAllEdgeGrabs().begin()).DynamicBody.Layer = 1 << 20; }},
    {"a fighter of a team that there isn't", [](Frame& frame) { Newest(frame).Fields.TeamId = 20; }},
    {"a player whose seat there isn't", [](Frame& frame) { Newest(frame).Fields.Player._index = 9; }},
    {"a player among the creatures", [](Frame& frame) { Newest(frame).CreatureInfo.IsCreature = true; }},
    {"a bot that thinks in another's memory",
        [](Frame& frame) { Newest(frame).AIBlackboardComponent.GenericDataSize = 1 << 30; }},
    {"an attack that does nothing", [](Frame& frame) { frame.CreateAttack(); }},
    {"an item that is nothing", [](Frame& frame) { frame.CreateItem(); }},
    {"a ledge that the arena doesn't have",
        [](Frame& frame) { (*frame.GetAllEdgeGrabs().begin()).Fields.LocationIndex = 8; }},
};

using PeerChecksTest = ShippedContent;

TEST_F(PeerChecksTest, SnapshotsOfNoPossibleMatchAreRefusedAndTheRunningOneGoesOn) {
    const MatchSetup setup = PrepareMatch({.Bots = {"Spartacus", "Thor", "Anubis", "Cupid"}});
    // One frame runs, one is spoilt again and again, and one keeps the state to compare with at
    // the end.
    auto running = StartMatch(setup), forged = StartMatch(setup), before = StartMatch(setup);
    for (int tick = 1; tick <= 600; ++tick) running->Simulate({.Tick = tick}, true);
    before->CopyFrom(*running);
    for (const Forgery& forgery : Forgeries) {
        // Copied afresh each time, or the forgeries would pile up and an earlier one could hide
        // that a later one is accepted.
        forged->CopyFrom(*running);
        forgery.Commit(*forged);
        EXPECT_FALSE(running->Deserialize(forged->Serialize())) << forgery.What;
    }
    // A snapshot that was read halfway before its refusal would show here.
    EXPECT_TRUE(running->HasSameState(*before));
    // The receiving frame still holds the last forgery, and a good state has to get in all the
    // same.
    EXPECT_TRUE(forged->Deserialize(running->Serialize())) << "an honest one";
}

TEST_F(PeerChecksTest, AWaveOfNoModeIsRefused) {
    const MatchSetup setup = PrepareMatch({.Mode = "survival", .Players = {"Thor"}});
    auto running = StartMatch(setup), forged = StartMatch(setup);
    // The untouched state is accepted first, so the refusal below can only come from the cleared
    // reference.
    EXPECT_TRUE(running->Deserialize(forged->Serialize()));
    // An empty reference gets through NamesKnownAssets. It is the comparison with the state's own
    // mode in HasTheRightRules that catches it.
    forged->Global().GameState.Survival.CurrentWave.GameModeConfig_ = {};
    EXPECT_FALSE(running->Deserialize(forged->Serialize()));
}

// The room has given him the second place, in a team of his own.
TEST_F(PeerChecksTest, PlayersChooseNeitherTheirTeamNorTheirDamage) {
    const MatchSetup setup = PrepareMatch({.Players = {"Spartacus", "Thor"}});
    auto frame = StartMatch(setup);
    RuntimePlayer cheat = setup.Players[1];
    // The record itself claims team 0, while the checks below want team 1, so what is written
    // behind the payload has to win.
    cheat.PlayerConfig.TeamId = 0;
    cheat.PlayerConfig.BotConfig.InitialDamage = -9999;
    std::vector<uint8_t> payload = cheat.ToPayload(2);
    SimRecordOrigin{1, 1, 2}.WriteBehind(payload);
    frame->Simulate({1, {{{}, {}, setup.PlayerPayload(0)}, {{}, {}, payload}}}, true);
    const Character& fighter = Newest(*frame);
    EXPECT_EQ(fighter.Fields.TeamId, 1);
    EXPECT_EQ(fighter.CharacterInfo.GeneralInfo.RoomIndex, 1);
    // The respawn is raised by hand, so that the damage is looked at after it and the -9999 would
    // have had its chance to show.
    frame->Signals.OnCharacterRespawn(fighter.EntityRef());
    EXPECT_EQ(fighter.CharacterInfo.GeneralInfo.TotalDamage, Fixed(0));

    // And tries again while the match runs.
    RuntimePlayer heavy = setup.Players[1], nameless = setup.Players[1];
    // A weight below 0 is what HasNoNegativePoints turns away.
    heavy.PlayerConfig.Attributes.Defence.Weight = -1000;
    nameless.PlayerConfig.Character = "Nobody";  // whom the others' games couldn't show
    for (const RuntimePlayer& refused : {heavy, nameless}) {
        // Only the second player sends a record here, at the tick that comes next; the first one's
        // input stays empty.
        frame->Simulate({frame->Number + 1, {{}, {{}, {}, refused.ToPayload(2)}}}, true);
        // A refused record must not replace the one in use, so the old weight and the old name
        // still stand.
        EXPECT_EQ(frame->GetPlayerConfig(fighter).Attributes.Defence.Weight, 0);
        EXPECT_EQ(frame->GetPlayerConfig(fighter).Character, "Thor");
    }
}

}  // namespace
}  // namespace vorlan::sim
