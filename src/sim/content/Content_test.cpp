#include "sim/content/Content.h"

#include "sim/content/ContentChecks.h"
#include "sim/kernel/SimAssetDB.h"

#include <gtest/gtest.h>

using namespace vorlan;
using namespace vorlan::sim;

class ContentTest : public testing::Test {
protected:
    static void SetUpTestSuite() {
        RegisterSimulationAssets();
        SimAssetDB::Init(LoadContent(VORLAN_CONTENT));
    }
    static void TearDownTestSuite() { SimAssetDB::Dispose(); }
};

TEST_F(ContentTest, EveryLinkLeadsSomewhere) { EXPECT_EQ(FindBrokenLinks(), ""); }
TEST_F(ContentTest, HasNoTraps) { EXPECT_EQ(FindContentFaults(), ""); }
