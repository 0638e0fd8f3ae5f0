#include "player/account/FueFunnelManager.h"

#include "engine/objects/Engine.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace vorlan {
namespace {

int CountOf(std::string_view part, std::string_view text) {
    int count = 0;
    for (size_t at = text.find(part); at != text.npos; at = text.find(part, at + 1)) ++count;
    return count;
}

TEST(FueFunnelManager, ReportsEachFirstStepOnceAndNoneBeforeThePlayerIsKnown) {
    Engine engine;
    LogCapture log;
    NewObject("Funnel").AddComponent<FueFunnelManager>();
    FueFunnelManager::TutorialUI("chest", 1.5f);
    EXPECT_THAT(log.text, testing::Not(testing::HasSubstr("FueFunnel")));
    FueFunnelManager::OnPlayerDataSynced();
    FueFunnelManager::TutorialUI("chest", 1.5f);
    EXPECT_EQ(CountOf("Info = chest-1.5", log.text), 1);
    for (int match = 0; match < 30; ++match) FueFunnelManager::Match();
    EXPECT_EQ(CountOf("FueFunnelType = Match", log.text), 21);

    FueFunnelManager::FueFunnelEnabled.Set(false);
    FueFunnelManager::TutorialMenuOpened();
    FueFunnelManager::FueFunnelEnabled.Set(true);
    FueFunnelManager::TutorialMenuOpened();
    EXPECT_EQ(CountOf("Info = MenuOpened", log.text), 1);
}

}  // namespace
}  // namespace vorlan
