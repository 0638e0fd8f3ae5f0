/*
 * Runs the leaderboard page against an accounts service behind a line that can lose or delay
 * answers. Each test reads the page from its template, changes something on the service or the
 * line, steps the game on and looks at what the page shows. They cover a new season, a silent
 * service, the name of the region and answers that arrive too late.
 */
#include "menu/account/LeaderboardController.h"

#include "engine/objects/SceneFile.h"
#include "player/account/GameFixture.h"
#include "player/rooms/RealtimeServices.h"
#include "services/accounts/AccountsFixture.h"
#include "services/rooms/Regions.h"

namespace vorlan {
namespace {

using LeaderboardTest = accounts::AccountsFixture;

TEST_F(LeaderboardTest, WhoeverLooksAtItHearsOfANewSeason) {
    settings.IsForOnePlayer = true;  // ratings follow from what the game says
    Restart();
    accounts::LossyLine line{.service = accounts};
    GameFixture game(line, folder);
    game.WaitUntilQuiet();
    LeaderboardData::UpdateEloRating(30, {});
    game.WaitUntilQuiet();
    SceneObject& menu = game.engine.Adopt(ReadObjectTree(ParseJson("menu", R"({"name": "Menu", "components": [
            {"type": "Rectangle"}, {"type": "Canvas"}, {"type": "MenuManager"}
        ], "children": [{"template": "menu/Leaderboard"}]})")),
        nullptr);
    const LeaderboardData& own = PlayFabAccount::Instance().LeaderboardData;
    // The first pass sees the 30 from above. The season begun at its end makes the second pass
    // expect 0, both on the label and in the player's own data, which only opening the page again
    // brings up to date.
    for (const int rating : {30, 0}) {
        menu.Find("Leaderboard")->SetActive(true);
        game.WaitUntilQuiet();
        EXPECT_EQ(menu.Find("Leaderboard/Season/Rating")->GetComponent<Label>()->text, std::to_string(rating));
        EXPECT_EQ(own.RankedElo(), rating);
        menu.Find("Leaderboard")->SetActive(false);
        accounts->BeginSeason();
    }
}

TEST_F(LeaderboardTest, WhoeverLooksAtItWhileTheServiceIsSilentSeesItOnceItIsBack) {
    accounts::LossyLine line{.service = accounts};
    GameFixture game(line, folder);
    game.WaitUntilQuiet();
    SceneObject& menu = game.engine.Adopt(ReadObjectTree(ParseJson("menu", R"({"name": "Menu", "components": [
            {"type": "Rectangle"}, {"type": "Canvas"}, {"type": "MenuManager"}
        ], "children": [{"template": "menu/Leaderboard"}]})")),
        nullptr);
    SceneObject& page = *menu.Find("Leaderboard");
    const auto& board = *page.GetComponent<LeaderboardController>();
    // Set before the page opens, so that its very first load already fails.
    line.lossPercent = 100;
    page.SetActive(true);
    game.Step(60 * 60);
    EXPECT_TRUE(board.errorLoadingLeaderboard->IsActive());
    line.lossPercent = 0;
    // No toggle is touched, so the board can only come back through the page's own repeated tries.
    game.WaitUntilQuiet();
    EXPECT_FALSE(board.errorLoadingLeaderboard->IsActive());
    EXPECT_FALSE(board.leaderboard->Children().empty());
}

// Also after a fight against bots, which needs none.
TEST_F(LeaderboardTest, ShowsThePlayersInTheRegionOfHisChoice) {
    settings.TitleData[Regions::Key] = R"({"All": [{"Region": "eu"}, {"Region": "us"}]})";
    Restart();
    accounts::LossyLine line{.service = accounts};
    GameFixture game(line, folder);
    game.WaitUntilQuiet();
    SceneObject& menu = game.engine.Adopt(ReadObjectTree(ParseJson("menu", R"({"name": "Menu", "components": [
            {"type": "Rectangle"}, {"type": "Canvas"}, {"type": "MenuManager"}
        ], "children": [{"template": "menu/Leaderboard"}]})")),
        nullptr);
    RealtimeServices& services = RealtimeServices::Current();
    services.chosenRegion = CloudRegionCode::us;
    SceneObject& page = *menu.Find("Leaderboard");
    for (const bool wasAmongBots : {false, true}) {
        // The second pass starts in offline mode, and opening the page has to lead to the chosen
        // region all the same.
        services.rooms.SetOfflineMode(wasAmongBots);
        game.Step(10);
        page.SetActive(true);
        game.Step(60);
        EXPECT_EQ(page.GetComponent<LeaderboardController>()->localButtonText->text, "US");
        page.SetActive(false);
    }
}

// Whoever turns from one board to the other may hear of the first one last.
TEST_F(LeaderboardTest, APlaceAmongTheWorldsBestIsNoneInTheRegion) {
    settings.IsForOnePlayer = true;  // ratings follow from what the game says
    settings.TitleData[Regions::Key] = R"({"All": [{"Region": "us"}]})";
    Restart();
    Player champion = LogIn("champion");
    champion.Call(accounts::UpdatePlayerStatisticsRequest{{{"Global", 0}}});
    // A rating of 30 puts the champion ahead of the player on the world's board, so the player is
    // second there. The champion gets no value on the region's board, where the player is first.
    champion.Function<accounts::UpdateEloRatingRequestResult>(
        "UpdateEloRating", accounts::UpdateEloRatingRequest{"", 30});
    accounts::LossyLine line{.service = accounts};
    GameFixture game(line, folder);
    PlayFabManager::Instance()->regionLeaderboardsConfig = {{"us", "US"}};
    game.WaitUntilQuiet();
    SceneObject& menu = game.engine.Adopt(ReadObjectTree(ParseJson("menu", R"({"name": "Menu", "components": [
            {"type": "Rectangle"}, {"type": "Canvas"}, {"type": "MenuManager"}
        ], "children": [{"template": "menu/Leaderboard"}]})")),
        nullptr);
    menu.Find("Leaderboard")->SetActive(true);
    game.Step(60);
    auto& board = *menu.Find("Leaderboard")->GetComponent<LeaderboardController>();
    const Ref<Label>& place = board.playerRecord->positionText;
    EXPECT_EQ(place->text, "2");
    // Holds back the answers for the world's board, so that they are still on the way when the
    // region's board is chosen.
    line.longestDelay = 1000;
    board.OnGlobalToggle(true);
    game.Step();
    // All waiting answers are now due 60 frames on, while the requests that follow come without
    // delay. After 30 frames only the region's answers are in; after 60 more, the world's have
    // arrived too.
    for (accounts::LossyLine::Answer& answer : line.answers) answer.due = line.frame + 60;
    line.longestDelay = 0;
    board.OnLocalToggle(true);
    game.Step(30);
    EXPECT_EQ(place->text, "1");
    game.Step(60);
    // By now the late answer with place 2 has come, and it must not have replaced the 1.
    EXPECT_EQ(place->text, "1");
}

}  // namespace
}  // namespace vorlan
