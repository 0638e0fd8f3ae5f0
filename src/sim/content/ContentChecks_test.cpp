/*
 * Feeds small pieces of broken JSON to the content code and expects the fault that the author
 * would read. Lists of plain assets go through ReadPlainAssets, SimAssetDB and FindFaults, whole
 * fighters through FighterCompiler. A fault may arrive as a thrown JsonError or, for the lists, as
 * a returned text; it ends up in one string, in which the test looks for the expected part. Both
 * suites share a fixture that registers the asset types before a case and empties the global
 * database after it.
 */
#include "sim/content/ContentChecks.h"

#include "sim/content/Content.h"
#include "sim/content/FighterCompiler.h"
#include "sim/content/SimulationAssets.h"
#include "sim/kernel/SimAssetDB.h"
#include "sim/rules/LifeGameType.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace vorlan::sim {
namespace {

JsonDocument Parse(std::string text) {
    // Faults begin with this name, as in test.json:3, so the expected texts depend on it.
    JsonDocument document = ParseJson("test.json", std::move(text));
    // Makes a misspelt key in a case an error of its own. Otherwise the case could be refused for
    // another reason than the one it is about, or not at all.
    document.RefuseUnknownKeys = true;
    return document;
}

struct BrokenContent {
    // Becomes the name of the test through NameOf, so no two in a table may turn into the same
    // one.
    const char* What;
    const char* Text;
    const char* Fault;  // as the author reads it
};
// GoogleTest takes only letters, digits and underscores in such names, so each other character
// becomes an underscore: "a box without an end" gives a_box_without_an_end, and a comma followed
// by a space gives two underscores.
std::string NameOf(const testing::TestParamInfo<BrokenContent>& test) {
    std::string name = test.param.What;
    std::ranges::replace_if(name, [](char letter) { return !std::isalnum(letter); }, '_');
    return name;
}

struct ContentChecksTest : testing::TestWithParam<BrokenContent> {
    // The types must be registered before the body reads JSON that names them. GoogleTest builds a
    // new fixture for each case, so this runs again every time.
    ContentChecksTest() { RegisterSimulationAssets(); }
    // The database is global and would hand its assets on to the next case. This also runs when
    // reading threw before Init was reached, and after the fighter cases, which don't call Init.
    ~ContentChecksTest() override { SimAssetDB::Dispose(); }
};

// Lists of assets, as in the content's files.
using AssetChecksTest = ContentChecksTest;

// A case passes when either stage finds the fault. Expected texts that start with test.json come
// from reading, those that start with a GUID, such as "Hen:", from FindFaults. If nothing is
// wrong, the string stays empty and the expected part isn't found, so the test fails.
TEST_P(AssetChecksTest, Refuses) {
    std::string faults;
    try {
        AssetList assets;
        ReadPlainAssets(Parse(GetParam().Text), assets);
        // Has to come before FindFaults, which gets no arguments and reads what lies in the
        // database.
        SimAssetDB::Init(std::move(assets));
        faults = FindFaults();
    } catch (const JsonError& error) { faults = error.what(); }
    // A part is enough, since FindFaults gathers several faults: the graph that asks for Grownded
    // also lacks a default state, and both lines come back.
    EXPECT_THAT(faults, testing::HasSubstr(GetParam().Fault));
}

// Some cases sit right at a limit. At 60 ticks a second, 300 seconds are 300 * 60 = 18000 frames,
// so the perk with 17999 is one short. The arena's ledge has its top at -0.4 + 0.5 = 0.1, just
// above the ground, whose surface lies at -1 + 1 = 0. Others rely on the type's own values: the
// knockback configuration sets no field, and its dividers are refused as they are.
INSTANTIATE_TEST_SUITE_P(Content, AssetChecksTest,
    testing::Values(BrokenContent{"a box that is never opened", R"([
            {"type": "AttackData", "guid": "Fist", "AttackBox": [{"FrameData": {"EndFrame": 4}}]}])",
                        "test.json:2: [0]: AttackBox: boxes start at frame 1"},
        BrokenContent{
            "damage that heals", R"([{"type": "AttackData", "guid": "Fist", "Force": {"Value": -5}}])", "Force.Value"},
        BrokenContent{"a fight without lives", R"([{"type": "LifeGameType", "guid": "Lifes", "Lifes": 0}])", "Lifes"},
        BrokenContent{"a kind by a number that there isn't", R"([
            {"type": "AttackData", "guid": "Fist", "General": {"HitType": 99}}])",
            "test.json:2: [0].General.HitType: this number"},
        BrokenContent{"a box without an end", R"([
            {"type": "AttackData", "guid": "Fist", "AttackBox": [{"FrameData": {"StartFrame": 1}}]}])",
            "OverwriteDurationInFrames"},
        BrokenContent{"an absorber that keeps nobody", R"([
            {"type": "AttackData", "guid": "Maw", "General": {"HitType": "Absorb"}}])",
            "SpecialAttackAbsorbed"},
        BrokenContent{"a mirror that launches", R"([
            {"type": "AttackData", "guid": "Mirror", "General": {"HitType": "Reflector"},
                "Event": {"NoKnockBack": true}}])",
            "NoFreezeFrames"},
        BrokenContent{"attacks that create each other", R"([
            {"type": "AttackData", "guid": "Hen", "Event": {"CreateAttackOnHit": "Egg"}},
            {"type": "AttackData", "guid": "Egg", "Event": {"CreateAttackOnHit": "Hen"}}])",
            "Hen: Event.CreateAttackOnHit"},
        BrokenContent{"a link to nothing", R"([
            {"type": "AttackData", "guid": "Hen", "Event": {"CreateAttackOnHit": "Egg"}}])",
            "there is no \"Egg\""},
        BrokenContent{"two of one name", R"([
            {"type": "EffectConfig", "guid": "Dust"},
            {"type": "EffectConfig", "guid": "Dust"}])",
            "test.json:3: [1].guid: there is another"},
        BrokenContent{"a mine that waits for a button", R"([
            {"type": "ItemSpec", "guid": "Mine", "Type": "Place", "Trigger": "Input"}])",
            "Trigger"},
        BrokenContent{"a mine whose blast goes with its owner", R"([
            {"type": "AttackData", "guid": "Blast"},
            {"type": "ItemSpec", "guid": "Mine", "Type": "Place", "Trigger": "SelfExecuting", "AttackData": "Blast"}])",
            "Mine: AttackData"},
        BrokenContent{
            "items that rise", R"([{"type": "ItemConfiguration", "guid": "Items", "Gravity": -6}])", "Gravity"},
        BrokenContent{"a division by zero", R"([{"type": "KnockbackConfiguration", "guid": "Knockback"}])",
            "CurrentDamageDivider"},
        BrokenContent{"a perk that nothing sets off", R"([
            {"type": "PlayerModifierConfiguration", "guid": "Perk", "Trigger": "OnDodge", "MaxActiveCount": 1,
                "Modifier": {"Modifier": {"FramesAlive": 60}}}])",
            "Trigger"},
        BrokenContent{"a permanent perk that ends", R"([
            {"type": "LifeGameType", "guid": "Lifes", "TotalTime": 300},
            {"type": "PlayerModifierConfiguration", "guid": "Perk", "MaxActiveCount": 1,
                "Modifier": {"Modifier": {"FramesAlive": 17999}}}])",
            "Perk: Modifier.FramesAlive"},
        BrokenContent{"a key written twice", R"([
            {"type": "AIBlackboard", "guid": "Board", "Entries": [{"Key": "Mood"}, {"Type": "FP", "Key": "Mood"}]}])",
            "test.json:2: [0]: Entries: there are two of the key Mood"},
        BrokenContent{"a first value for a key that there isn't", R"([
            {"type": "AIBlackboard", "guid": "Board", "Entries": [{"Key": "Mood"}]},
            {"type": "AIBlackboardInitializer", "guid": "Values", "Blackboard": "Board",
                "InitialValues": [{"Key": "Moon"}]}])",
            "Values: InitialValues: the blackboard has no Moon"},
        BrokenContent{"a graph that begins nowhere", R"([
            {"type": "CustomAnimatorGraph", "guid": "Moves", "layers": [{"states": [{"name": "Idle"}]}]}])",
            "Moves: no state is the default one"},
        BrokenContent{"a way that waits for a misspelt variable", R"([
            {"type": "CustomAnimatorGraph", "guid": "Moves", "layers": [{"states": [{"name": "Idle", "transitions": [
                {"destinationStateName": "Idle", "conditions": [{"variableName": "Grownded"}]}]}]}]}])",
            "Moves: state Idle asks for a variable that there isn't: Grownded"},
        BrokenContent{"a lunge whose clip stays where it is", R"([
            {"type": "CustomAnimatorGraph", "guid": "Moves", "rootMotion": true, "layers": [{"states": [
                {"name": "Lunge", "isDefault": true, "motions": [{"animatorData": {"clipName": "Lunge"}}]}]}]},
            {"type": "CharacterStateData", "guid": "Lunge", "StateName": "Lunge",
                "AnimationData": {"frames": [{}, {"time": 1, "position": [2, 0, 0]}]}},
            {"type": "CharacterStateManager", "guid": "States", "States": ["Lunge"]},
            {"type": "PlayerData", "guid": "Lunger", "StateManager": "States", "AnimatorGraph": "Moves"}])",
            "Lunger: AnimatorGraph: the frames of Lunge carry nobody"},
        BrokenContent{"an effect that ends before its modifier", R"([
            {"type": "EffectConfig", "guid": "Frost"},
            {"type": "AttackData", "guid": "Ice", "OnHitOtherModifiers": {"Enabled": true, "Effects": ["Frost"]}}])",
            "Ice: the effect Frost"},
        BrokenContent{"an arena that pulls its guests over the edge", R"([
            {"type": "SimMapAsset", "guid": "Map", "StaticColliders": [
                {"Layer": 8, "Position": [0, -1], "Extents": [8, 1]}]},
            {"type": "PointsData", "guid": "Points", "Points": [{}, {}, {}]},
            {"type": "EdgeGrabData", "guid": "Ledges", "shapeConfig": {"ShapeType": "Box", "BoxExtents": [0.35, 0.5]},
                "Locations": [{"Location": [-8.35, -0.4], "FaceDir": 1, "BottomBorderPosition": [-8.5, -4], "Paths": [
                    {"Path": "Middle", "Location": [-7, 1.5]}, {"Path": "High", "Location": [-6, 4]}]}]},
            {"type": "MapConfig", "guid": "Arena", "Map": "Map", "SpawnPoints": "Points", "PatrolPoints": "Points",
                "ItemSpawnPoints": "Points", "EdgeGrabData": "Ledges"}])",
            "Arena: EdgeGrabData: the top of a ledge must lie below the floor"}),
    NameOf);

// A whole fighter with one thing changed: the shared states of all fighters and two attacks.
using FighterChecksTest = ContentChecksTest;

// Ends with the compiler: neither Init nor FindFaults is called, so a case here has to be refused
// by a JsonError. A fighter that compiles leaves the string empty, and the test fails.
TEST_P(FighterChecksTest, Refuses) {
    std::string fault;
    try {
        AssetList assets;
        FighterCompiler compiler(assets);
        compiler.AddFighter(JsonPlace(Parse(GetParam().Text)));
    } catch (const JsonError& error) { fault = error.what(); }
    EXPECT_THAT(fault, testing::HasSubstr(GetParam().Fault));
}

// The teleport lifts by 0.5 where the body has 0.9, and the hang lies 0.3 to the side where the
// body has 0.4. Both are refused, so the numbers of the body count as half sizes, from its middle.
// The jab that loops is the second state and stands on the third line, hence states[1] and
// test.json:3; moving it changes the expected text. The state for NormalAttack is limited to the
// ground, so the fault is about the air.
INSTANTIATE_TEST_SUITE_P(Content, FighterChecksTest,
    testing::Values(BrokenContent{"no states", R"({"name": "Thor"})", "test.json:1: a fighter needs states"},
        BrokenContent{"a jab that loops", R"({"name": "Thor", "states": [
            {"name": "Idle", "ticks": 60, "looped": true},
            {"name": "Jab", "type": "NormalAttack", "ticks": 20, "looped": true}]})",
            "test.json:3: states[1].looped"},
        BrokenContent{"a counter that never rests, though it says so", R"({"name": "Thor", "states": [
            {"name": "Wait", "type": "SpecialAttackCounter", "ticks": 30,
                "General": {"CooldownExecutionType": "SpecialDown"}}]})",
            "has to rest"},
        BrokenContent{"a jump without a take-off", R"({"name": "Thor", "states": [
            {"name": "Jump", "type": "Jump", "ticks": 30}]})",
            "take-off"},
        BrokenContent{"a state that stands on its owner", R"({"name": "Thor", "states": [
            {"name": "Dive", "ticks": 30, "Collision": {"Enabled": true, "CollisionMaskVertical": ["Character"]}}]})",
            "stand on itself"},
        BrokenContent{"a turn without an end", R"({"name": "Thor", "states": [
            {"name": "Spin", "ticks": 30, "Rotation": [{"FaceDirFlipAtEnd": true}]}]})",
            "states[0].Rotation: FaceDirFlipAtEnd"},
        BrokenContent{"an air jump without a limit", R"({"name": "Thor", "bot": {}, "states": [
            {"name": "AirJump", "type": "JumpAir", "ticks": 30, "Movement": [{"FrameData": {"EndFrame": 1}}]}]})",
            "how often JumpAir"},
        BrokenContent{"a teleport into the ground", R"({"name": "Thor", "bot": {}, "body": [0.4, 0.9], "states": [
            {"name": "Step", "ticks": 30, "Teleport": {"Enabled": true,
                "Position": {"Offset": [0, 0.5], "OnLayer": {"LayerMask": ["Ground"]}}}}]})",
            "half the body's height"},
        BrokenContent{"a place inside the wall", R"({"name": "Thor", "bot": {}, "body": [0.4, 0.9], "hang": [0.3, 0.8],
            "states": [{"name": "Idle", "ticks": 60, "looped": true}]})",
            "hangs in the wall"},
        BrokenContent{"a button that nothing answers", R"({"name": "Thor", "bot": {}, "states": [
            {"name": "Jab", "type": "NormalAttack", "ticks": 20, "on": "Ground",
                "enter": [{"request": "NormalAttack"}]}]})",
            "no state answers NormalAttack in the air"},
        BrokenContent{"a grab that never holds", R"({"name": "Thor", "bot": {}, "states": [
            {"name": "Grab", "type": "Grab", "ticks": 30, "enter": [{"request": "Grab"}],
                "attack": {"size": [1, 1], "frames": [6, 10], "General": {"HitType": "Grab"}}}]})",
            "GrabHold"}),
    NameOf);

}  // namespace
}  // namespace vorlan::sim
