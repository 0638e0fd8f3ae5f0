/*
 * Checks that a news screen opened without a connection fills itself later. The line loses
 * everything at first, then nothing, and the screen isn't opened a second time in between.
 */
#include "menu/notices/TitleNewsManager.h"

#include "engine/objects/SceneFile.h"
#include "player/account/GameFixture.h"
#include "services/accounts/AccountsFixture.h"

namespace vorlan {
namespace {

using TitleNewsTest = accounts::AccountsFixture;

TEST_F(TitleNewsTest, WhoeverLooksForThemWithoutALineReadsThemOnceThereIsOne) {
    accounts::LossyLine line{.service = accounts};
    line.lossPercent = 100;
    GameFixture game(line, folder);
    SceneObject& menu = game.engine.Adopt(ReadObjectTree(ParseJson("menu", R"({"name": "Menu", "components": [
            {"type": "Rectangle"}, {"type": "Canvas"}, {"type": "MenuManager"}, {"type": "TitleNewsManager"}
        ], "children": [{"template": "menu/News"}]})")),
        nullptr);
    const auto isShown = [&](const char* part) { return menu.Find(part)->IsActive(); };
    // Opened while nothing gets through, so its question has to wait.
    menu.Find("News")->SetActive(true);
    game.Step(60 * 60);
    EXPECT_TRUE(isShown("News/NoLine"));
    line.lossPercent = 0;
    game.WaitUntilQuiet();
    EXPECT_FALSE(isShown("News/NoLine"));
    // Nobody has asked again since the line came back, so the rows come from the question that was
    // waiting.
    EXPECT_EQ(menu.Find("News/Articles/Row")->Children().size(), 3u);
}

}  // namespace
}  // namespace vorlan
