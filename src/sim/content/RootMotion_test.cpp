/*
 * Tests that the movement in a fighter's clip carries him through the arena, and that the content
 * checks tell what his graph lacks. Each test runs with three graphs: the one he gets when his
 * file names none, his own, and his own with rootMotionAppliesPhysics set. The fixture loads the
 * content together with an extra fighter, alters some assets, hands them to the asset database and
 * begins a match against Thor. The same distances are expected whichever graph is used.
 */
#include "base/Files.h"
#include "base/TemporaryFolder.h"
#include "sim/character/CharacterData.h"
#include "sim/content/Content.h"
#include "sim/content/ContentChecks.h"
#include "sim/content/SparringMatch.h"
#include "sim/kernel/SimCollider.h"
#include "sim/tuning/CustomAnimatorGraph.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace vorlan::sim {
namespace {

enum class Graph { MadeFromHisStates, HisOwn, HisOwnByVelocity };

// A fighter whose clip carries him forward, on the ruin with a wall at its right end.
class RootMotionTest : public testing::TestWithParam<Graph>, protected SparringMatch {
protected:
    RootMotionTest() {
        const std::filesystem::path content = VORLAN_CONTENT, here = content.parent_path() / "src/sim/content";
        // Lives only as long as the constructor, so the fighter's file has to be written and
        // loaded before that ends.
        const TemporaryFolder folder;
        const std::filesystem::path fighter = folder.Path / "Lunger.json";
        std::string text = ReadTextFile(here / "RootMotion_test.json").value();
        const std::string_view name = R"("AnimatorGraph": "Lunging",)";
        // The text must match the file to the letter: if it weren't found, erase would throw.
        if (GetParam() == Graph::MadeFromHisStates) text.erase(text.find(name), name.size());
        WriteFile(fighter, text);
        AssetList assets = LoadContent(content, {fighter, here / "RootMotionGraph_test.json"});
        // The assets are altered while this list still owns them; further down they are moved into
        // the database.
        for (auto& asset : assets) {
            if (asset->Guid == "LungerProperties")
                static_cast<PlayerData&>(*asset).Form.clear();  // so he can be chosen
            if (asset->Guid == "ruinMap")
                static_cast<SimMapAsset&>(*asset).StaticColliders.push_back(
                    {.Position = {7.8_fp, 1}, .Extents = {0.2_fp, 1}});
            if (asset->Guid == "Lunging")
                static_cast<CustomAnimatorGraph&>(*asset).rootMotionAppliesPhysics =
                    GetParam() == Graph::HisOwnByVelocity;
        }
        SimAssetDB::Init(std::move(assets));
        Begin("Lunger", "Thor");
        // Puts Thor far to the left, out of the way of the lunges.
        Place(1, {-7, 0.95_fp}, 1);
    }
    // The database is shared by the whole program, so each test has to give its assets back before
    // the next one fills it.
    ~RootMotionTest() override { SimAssetDB::Dispose(); }

    // Returns the way he went with its sign, so a lunge to the left comes out below 0.
    double Lunge(double from, int faceDir) {
        Place(0, {Fixed::FromFloat(float(from)), 0.95_fp}, faceDir);
        // Lets him settle after being placed, so that the press finds him ready.
        Play(20, {});
        Play(3, Press({0, 0}, &Input::NormalAttack));
        EXPECT_EQ(State(), "Lunge");
        Play(60, {});
        EXPECT_EQ(State(), "Idle");
        EXPECT_TRUE(Stands());
        return X() - from;
    }
    std::string_view Clip() {
        // Asks the graph which clips it would show and takes the first of the blend, which must
        // have at least one entry.
        const CustomAnimatorGraph& graph = *Of(0).Fields.CharacterData()->AnimatorGraph.Instance();
        const BlendList shown = graph.GenerateBlendList(Of(0).CustomAnimator);
        const AnimatorRuntimeBlendData& first = shown.Entries[0];
        return graph.GetState(first.stateId)->motions[size_t(first.animationIndex)].animatorData.clipName;
    }
};

TEST_P(RootMotionTest, CarriesHimWhereHeLooksAsFarAsTheArenaLets) {
    EXPECT_NEAR(Lunge(0, 1), 2, 0.1);
    EXPECT_NEAR(Lunge(0, -1), -2, 0.1);
    // Two units from 6.2 would end at 8.2, but the wall stops him near 7.17.
    EXPECT_NEAR(Lunge(6.2, 1), 0.97, 0.05) << "there is a wall";
    EXPECT_EQ(Clip(), "Idle");
    Play(5, Press({-1, 0}));
    EXPECT_EQ(Clip(), "Run");
}

TEST_P(RootMotionTest, RestsWhileABlowFreezesHim) {
    Place(0, {0, 0.95_fp}, 1);
    Place(1, {1.3_fp, 0.95_fp}, -1);
    Play(20, {});
    // Plays on to the very tick in which the blow lands and the freeze begins.
    TicksUntil([this] { return Of(0).CustomAnimator.freeze; }, Press({0, 0}, &Input::NormalAttack));
    const double place = X();
    // He must have been under way already, or standing still during the freeze would prove
    // nothing.
    EXPECT_GT(place, 0.05);
    int frozen = 0;
    for (; Of(0).CustomAnimator.freeze; ++frozen) {
        // Compared exactly, as even the smallest drift would be a movement.
        EXPECT_EQ(X(), place);
        Play({});
    }
    // A freeze of a tick or two would hardly have put the loop to the test.
    EXPECT_GT(frozen, 2);
}

TEST_P(RootMotionTest, WhatHisGraphDoesNotHaveIsTold) {
    const std::string faults = FindFaults();
    if (GetParam() == Graph::MadeFromHisStates) {
        EXPECT_EQ(faults, "");
        return;
    }
    // His own graph leaves out the jump and an answer to the grab, and both must be told. Spawn
    // must not be listed among the missing answers.
    EXPECT_THAT(
        faults, testing::HasSubstr("Character: Djinn, AnimatorState could not be found for StateName: Jump. Probably"));
    EXPECT_THAT(faults, testing::HasSubstr("no transition answers Grab"));
    EXPECT_THAT(faults, testing::Not(testing::HasSubstr("answers Spawn")));
}

INSTANTIATE_TEST_SUITE_P(
    Graphs, RootMotionTest, testing::Values(Graph::MadeFromHisStates, Graph::HisOwn, Graph::HisOwnByVelocity));

}  // namespace
}  // namespace vorlan::sim
