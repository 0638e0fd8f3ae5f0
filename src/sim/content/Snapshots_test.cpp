/*
 * Alters one thing at a time in a snapshot of a running match and checks that Deserialize refuses
 * the result. Each entry of Forgeries pairs a description, shown on failure, with a function that
 * spoils a frame.
 */
#include "sim/content/ShippedContent.h"
#include "sim/tuning/AttackData.h"

namespace vorlan::sim {
namespace {

// A snapshot comes from another player, who may send what he likes. This one is whole and well-formed in every way,
// but no match could go on from it.
struct Forgery {
    const char* What;
    // A plain function pointer, so the lambdas in the table can't capture anything and work on the
    // frame alone.
    void (*Commit)(Frame& frame);
};

Character& Newest(Frame& frame) { return *frame.GetAllCharacters().begin(); }
// Gives the id of an asset that exists but is of the wrong kind for a map or a game type, so
// checking that the id is known wouldn't be enough.
AssetRefAttackData AnyAttack() { return SimAssetDB::FindAll<AttackData>().front(); }

const Forgery Forgeries[] = {
    {"an arena that this match isn't played on", [](Frame& frame) { frame.Global().Map._id = AnyAttack()._id; }},
    {"time that runs faster", [](Frame& frame) { frame.Global().DeltaTime *= 2; }},
    {"rules that are none", [](Frame& frame) { frame.Global().GameState.GameType_._id = AnyAttack()._id; }},
    {"a match without rules", [](Frame& frame) { frame.Global().GameState.GameMode_ = {}; }},
    {"a fighter whom nobody knows", [](Frame& frame) { Newest(frame).Fields.CharacterData_._id = 1 << 20; }},
    {"a fighter without a kind", [](Frame& frame) { Newest(frame).Fields.CharacterData_ = {}; }},
    {"a fighter who moves like another",
        [](Frame& frame) {
            // Both ids remain valid after the swap; each just belongs to the other fighter.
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

using SnapshotsTest = ShippedContent;

TEST_F(SnapshotsTest, OfNoPossibleMatchAreRefusedAndTheRunningOneGoesOn) {
    const MatchSetup setup = PrepareMatch({.Bots = {"Spartacus", "Thor", "Anubis", "Cupid"}});
    // One frame runs the match, one is spoiled again and again, and one keeps the state to compare
    // with.
    auto running = StartMatch(setup), forged = StartMatch(setup), before = StartMatch(setup);
    for (int tick = 1; tick <= 600; ++tick) running->Simulate({.Tick = tick}, true);
    before->CopyFrom(*running);
    for (const Forgery& forgery : Forgeries) {
        // Copied afresh each time, so a refusal is due to this forgery and not to an earlier one.
        forged->CopyFrom(*running);
        forgery.Commit(*forged);
        EXPECT_FALSE(running->Deserialize(forged->Serialize())) << forgery.What;
    }
    // Compared after all the refusals: none of them may have left a half-read snapshot in the
    // running frame.
    EXPECT_TRUE(running->HasSameState(*before));
    // The counterpart: an unaltered snapshot must be accepted, or refusing everything would pass.
    EXPECT_TRUE(forged->Deserialize(running->Serialize())) << "an honest one";
}

}  // namespace
}  // namespace vorlan::sim
