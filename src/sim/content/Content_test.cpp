/*
 * Plays the same match of four bots twice, from the authored content and from that content written
 * to a pack and read back, and compares the checksums of each tick.
 */
#include "sim/content/Content.h"

#include "sim/content/MatchRequest.h"
#include "sim/frame/Frame.h"
#include "sim/kernel/AssetPack.h"

#include <gtest/gtest.h>

using namespace vorlan;
using namespace vorlan::sim;

static std::vector<uint64_t> ChecksumsOfAMatch(AssetList assets) {
    SimAssetDB::Init(std::move(assets));
    MatchSetup setup = PrepareMatch({.Bots = {"Spartacus:hard", "Thor:hard", "Anubis:hard", "Cupid:hard"}});
    auto frame = setup.FrameMaker()();
    frame->Start();
    std::vector<uint64_t> checksums;
    for (int tick = 1; tick <= 60 * 30; ++tick) {
        frame->Simulate({.Tick = tick}, true);
        frame->Reset();
        checksums.push_back(frame->CalculateChecksum());
    }
    SimAssetDB::Dispose();
    return checksums;
}

TEST(Content, GivesTheSameMatchFromThePack) {
    AssetList authored = LoadContent(VORLAN_CONTENT);
    AssetList packed = ReadAssetPack(WriteAssetPack(authored));
    // Either call may run first, but they never overlap, so each has the asset database for
    // itself.
    EXPECT_EQ(ChecksumsOfAMatch(std::move(authored)), ChecksumsOfAMatch(std::move(packed)));
}
