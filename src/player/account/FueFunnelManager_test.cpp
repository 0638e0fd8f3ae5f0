/*
 * Tests the funnel twice: by the text its events leave in the log, and by the events that a
 * service's database holds after three games over a bad line. The games share one folder and one
 * line, so each goes on from what the one before has saved.
 */
#include "player/account/FueFunnelManager.h"

#include "player/account/GameFixture.h"
#include "services/accounts/AccountsFixture.h"

namespace vorlan {
namespace {

using FirstStepsTest = accounts::AccountsFixture;

int CountOf(std::string_view part, std::string_view text) {
    int count = 0;
    // The search goes on one character after each hit, so overlapping hits count too.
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
    for (int match = 0; match < 30; ++match) {
        FueFunnelManager::Match();
        FueFunnelManager::MatchEnd();
    }
    // The 21st match begins at a stored count of 20 and is still reported. Its end finds 21 and
    // isn't, hence one fewer below.
    EXPECT_EQ(CountOf("FueFunnelType = Match,", log.text), 21);
    EXPECT_EQ(CountOf("FueFunnelType = MatchEnd,", log.text), 20);

    // A step taken while the funnel is off must leave no mark, or it could not be reported once
    // the funnel is on again.
    FueFunnelManager::FueFunnelEnabled.Set(false);
    FueFunnelManager::TutorialMenuOpened();
    FueFunnelManager::FueFunnelEnabled.Set(true);
    FueFunnelManager::TutorialMenuOpened();
    EXPECT_EQ(CountOf("Info = MenuOpened", log.text), 1);
}

// Also when the game ends before he has a line again.
TEST_F(FirstStepsTest, ReachTheServiceOnceThoughTheLineIsBad) {
    accounts::LossyLine line{.service = accounts};
    const auto play = [&](int lossPercent, int steps) {
        GameFixture game(line, folder);
        // Signing in happens without losses, so that only the funnel's events meet the bad line.
        line.lossPercent = 0;
        NewObject("Funnel").AddComponent<FueFunnelManager>();
        game.WaitUntilQuiet();
        FueFunnelManager::OnPlayerDataSynced();
        line.lossPercent = lossPercent;
        for (int step = 0; step < steps; ++step) FueFunnelManager::TutorialUI("chest", float(step));
        game.Step(60 * 60);
        // The next game opens these preferences from the same folder.
        Preferences::Current().Save();
    };
    play(100, 5);
    // Repeats steps 0 to 4 from the first game and adds 5 to 9. The last game repeats all ten
    // without losses, so what is still waiting can arrive.
    play(60, 10);
    play(0, 10);
    std::vector<std::string> told;
    accounts::Database(settings.Database).Read([&](accounts::Sql& sql) {
        sql.Each<std::string>("SELECT body FROM event WHERE name = 'FueFunnel'", [&](const std::string& body) {
            told.push_back(std::string(boost::json::parse(body).at("Info").as_string()));
        });
    });
    // The order of arrival doesn't matter here, but a step that was stored twice would still fail
    // the comparison.
    std::ranges::sort(told);
    EXPECT_THAT(told, testing::ElementsAre("chest-0", "chest-1", "chest-2", "chest-3", "chest-4", "chest-5", "chest-6",
                          "chest-7", "chest-8", "chest-9"));
}

}  // namespace
}  // namespace vorlan
