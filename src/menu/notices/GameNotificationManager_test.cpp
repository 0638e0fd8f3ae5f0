#include "menu/notices/GameNotificationManager.h"

#include "base/Files.h"
#include "player/account/GameFixture.h"
#include "services/accounts/AccountsFixture.h"

#include <sys/stat.h>

#include <cstdlib>

namespace vorlan {
namespace {

// On a desktop that writes down what it is told.
struct GameNotificationManagerTest : accounts::AccountsFixture {
    accounts::LossyLine line{.service = accounts};
    GameFixture game{line, folder};
    // Copied before the constructor changes the variable, so that the destructor can put it back.
    const std::string path = std::getenv("PATH");

    GameNotificationManagerTest() {
        const std::filesystem::path desktop = folder / "systemd-run";
        WriteFile(desktop, "#!/bin/sh\nfor word; do echo \"$word\"; done >>${0%/*}/told\n");
        chmod(desktop.c_str(), 0700);
        // With this folder as the whole search path, the real program can't be found in its place.
        // The script gets by with what the shell has built in.
        setenv("PATH", folder.c_str(), 1);
        ScheduledNotifications::HasDesktop = true;
    }
    ~GameNotificationManagerTest() override {
        ScheduledNotifications::HasDesktop = false;
        setenv("PATH", path.c_str(), 1);
    }
    // Nothing was told if the file doesn't exist, hence the empty text.
    std::string Told() const { return ReadTextFile(folder / "told").value_or(""); }
};

TEST_F(GameNotificationManagerTest, DesktopsShowWhatStillWaitsWithAPicture) {
    auto& reminders = NewObject("Reminders").AddComponent<GameNotificationManager>();
    const UtcTime tomorrow = game.engine.time.Utc() + std::chrono::days(1);
    // Both carry the id "same", so "New" takes the place of "Old".
    for (const char* text : {"Old", "New"}) reminders.SendNotification("Fight", text, tomorrow, "same");
    // The empty id leaves this one beside the other. It brings its own icon, where the first falls
    // back on the game's.
    reminders.SendNotification("Gift", "For you", tomorrow, "", "gifts", "gift-icon", "/pictures/gift.png", 1);
    game.engine.Quit();
    const std::filesystem::path icon = Platform::Current().contentFolder / "icon.png";
    EXPECT_TRUE(exists(icon));
    const std::string told = Told();
    EXPECT_THAT(told, testing::HasSubstr("\n" + icon.string() + "\nFight\nNew\n0\n0\n-1\n"));
    EXPECT_THAT(told, testing::Not(testing::HasSubstr("Old")));
    EXPECT_THAT(told, testing::HasSubstr("\ngift-icon\nGift\nFor you\n0\n1\nimage-path\ns\n/pictures/gift.png\n-1\n"));
}

TEST_F(GameNotificationManagerTest, NobodyIsRemindedOfWhatWasCleared) {
    auto& reminders = NewObject("Reminders").AddComponent<GameNotificationManager>();
    // Due tomorrow, so it would still be waiting at the quit if it weren't cleared.
    reminders.SendNotification("Fight", "Now", game.engine.time.Utc() + std::chrono::days(1));
    reminders.ClearAllNotifications();
    game.engine.Quit();
    EXPECT_EQ(Told(), "");
}

}  // namespace
}  // namespace vorlan
