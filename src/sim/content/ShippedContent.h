/*
 * Loads the shipped content once for a whole test suite, disposes of it afterwards and starts
 * frames from a match setup.
 */
#pragma once

#include "sim/content/Content.h"
#include "sim/content/MatchRequest.h"
#include "sim/frame/Frame.h"
#include "sim/kernel/SimAssetDB.h"

#include <gtest/gtest.h>

namespace vorlan::sim {

// For tests that play with the game's own fighters and arenas.
class ShippedContent : public testing::Test {
protected:
    static void SetUpTestSuite() { SimAssetDB::Init(LoadContent(VORLAN_CONTENT)); }
    static void TearDownTestSuite() { SimAssetDB::Dispose(); }

    static std::unique_ptr<Frame> StartMatch(const MatchSetup& setup) {
        std::unique_ptr<SimFrameBase> frame = setup.FrameMaker()();
        frame->Start();
        // Ownership passes to the new pointer. The cast holds only as long as FrameMaker makes a
        // Frame.
        return std::unique_ptr<Frame>(static_cast<Frame*>(frame.release()));
    }
};

}  // namespace vorlan::sim
