#include "sim/content/ContentChecks.h"

#include "sim/character/CharacterStateData.h"
#include "sim/combat/AttackData.h"
#include "sim/combat/PlayerModifierConfiguration.h"
#include "sim/kernel/SimAssetDB.h"

#include <gtest/gtest.h>

using namespace vorlan::sim;

template <class Asset>
static std::string FaultsOf(void (*write)(Asset&)) {
    std::vector<std::unique_ptr<SimAsset>> assets;
    auto asset = std::make_unique<Asset>();
    asset->Guid = "Trap";
    write(*asset);
    assets.push_back(std::move(asset));
    SimAssetDB::Init(std::move(assets));
    std::string faults = FindContentFaults();
    SimAssetDB::Dispose();
    return faults;
}

TEST(ContentChecksTest, NameTheAssetAndTheReason) {
    EXPECT_EQ(FaultsOf<AttackData>([](AttackData& attack) {
        attack.AttackBox.resize(1);
        attack.AttackBox[0].FrameData = {1, 0};
    }),
        "Trap: a box without an end needs a duration\n");
    EXPECT_EQ(FaultsOf<AttackData>([](AttackData& attack) { attack.Event.CreateAttackOnHit = "Trap"; }),
        "Trap: its hits create attacks without an end\n");
    EXPECT_EQ(
        FaultsOf<CharacterStateData>([](CharacterStateData& state) { state.StateType = CharacterStateType::Jump; }),
        "Trap: a jump or air dodge begins at the end of a movement window\n");
    EXPECT_EQ(FaultsOf<PlayerModifierConfiguration>([](PlayerModifierConfiguration& perk) {
        perk.MaxActiveCount = 1;
        perk.Modifier.Modifier.FramesAlive = 60;
    }),
        "Trap: what is permanent outlasts a match\n");
}
