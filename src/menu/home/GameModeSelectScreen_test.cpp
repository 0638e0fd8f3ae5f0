/*
 * Checks that the region dropdown shows the connected region until one has been chosen, and the
 * chosen one from then on, even while the connection is elsewhere.
 */
#include "menu/home/GameModeSelectScreen.h"

#include "player/account/GameFixture.h"
#include "player/rooms/RealtimeServices.h"
#include "services/accounts/AccountsFixture.h"
#include "services/rooms/Regions.h"

namespace vorlan {
namespace {

using GameModeSelectScreenTest = accounts::AccountsFixture;

TEST_F(GameModeSelectScreenTest, ShowsWhereItWillSearch) {
    // The order matters: "eu" becomes option 0 and "us" option 1.
    settings.TitleData[Regions::Key] = R"({"All": [{"Region": "eu"}, {"Region": "us"}]})";
    Restart();
    accounts::LossyLine line{.service = accounts};
    GameFixture game(line, folder);
    game.WaitUntilQuiet();
    SceneObject& page = NewObject("GameMode");
    // Kept inactive while it is put together, because OnEnable uses the dropdown at once.
    page.SetActive(false);
    Dropdown& region = page.AddComponent<Dropdown>();
    page.AddComponent<GameModeSelectScreen>().serverSelectDropdown = region;
    page.SetActive(true);
    RealtimeServices& services = RealtimeServices::Current();
    services.rooms.Connect(CloudRegionCode::us, "");
    game.Step(10);
    EXPECT_EQ(region.value, 1) << "where he is, until he has chosen";
    services.chosenRegion = CloudRegionCode::eu;  // before he went to a friend
    game.Step();
    EXPECT_EQ(region.value, 0);
}

}  // namespace
}  // namespace vorlan
