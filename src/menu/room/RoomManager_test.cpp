/*
 * Drives the room screen in an offline room and checks what the player's choices and button
 * presses lead to. The fixture builds the menu from scene templates, creates the room and lets the
 * game run a few steps. Most tests then choose a fighter or call a button's handler, step the game
 * so that the change can spread, and read the outcome from the local player's room properties or
 * from the labels on the seats.
 */
#include "menu/room/RoomManager.h"

#include "app/AssetBundleManager.h"
#include "engine/objects/SceneFile.h"
#include "menu/chat/PhotonChatManager.h"
#include "player/account/GameFixture.h"
#include "player/rooms/PhotonExtensionMethods.h"
#include "services/accounts/AccountsFixture.h"

namespace vorlan {
namespace {

using PhotonExtensionMethods::Realtime;

// A player alone in a room of his own.
struct RoomManagerTest : accounts::AccountsFixture {
    // Declared before the game because members are built in order and the game is constructed from
    // this line.
    accounts::LossyLine line{.service = accounts};
    GameFixture game{line, folder};

    // The order matters: the account's requests settle first, then the menu is built, and only
    // then is the room created, so the manager already exists when the player joins.
    RoomManagerTest() {
        PlayFabManager::Instance()->Object().AddComponent<AssetBundleManager>();
        NewObject("Chat").AddComponent<PhotonChatManager>();
        game.WaitUntilQuiet();
        SceneObject& menu = game.engine.Adopt(ReadObjectTree(ParseJson("menu", R"({"name": "Menu", "components": [
            {"type": "Rectangle"}, {"type": "Canvas"}, {"type": "MenuManager", "managers": ["RoomManager"]}
        ], "children": [{"template": "rooms/SeatStage"}, {"template": "rooms/Room"}]})")),
            nullptr);
        // The seats all share the one preview controller, looked up from the menu object that both
        // templates hang under.
        for (auto* seat : menu.GetComponentsInChildren<RoomPlayerSpotPortrait>(true))
            seat->characterPreview = menu.GetComponentInChildren<RoomCharacterPreviewController>();
        VorlanManager::onlineMode = false;
        Realtime().SetOfflineMode(true);
        Realtime().CreateRoom("den", {.MaxPlayers = 4, .Properties = {{"C0", 1}}});
        game.Step(10);
    }
    // The flag is static and outlives the fixture, so it is put back for whichever test runs next.
    ~RoomManagerTest() override { VorlanManager::onlineMode = true; }

    // Reads what the player has published in the room, not what the inventory holds; without a
    // request it gives an empty string, so a comparison fails instead of crashing.
    std::string Fighter() const {
        const auto request = PhotonExtensionMethods::GetCharacterConfig(Realtime().LocalPlayer().Properties);
        return request ? request->Character : "";
    }
};

TEST_F(RoomManagerTest, WhoeverIsChosenInTheStoreFightsInTheRoom) {
    const std::string player = PlayFabManager::Instance()->Account.PlayFabId;
    // The fighter must be among the player's belongings before he is selected, hence the refresh
    // and the wait that follow.
    ChangeDatabase("INSERT INTO item VALUES ('" + player + "', 'bought', 'character.cupid', -1)");
    PlayFabManager::Instance()->UpdateBelongings();
    game.WaitUntilQuiet();
    InventoryManager::Instance()->SetSelectedCharacter(sim::Characters::Cupid);
    game.Step(10);
    EXPECT_EQ(Fighter(), "Cupid");
}

TEST_F(RoomManagerTest, NobodyIsReadyWithoutAnOpponent) {
    InventoryManager::Instance()->SetSelectedCharacter(sim::Characters::Spartacus);
    game.Step(10);
    RoomManager& manager = *RoomManager::Instance();
    // Place 1 is emptied and opened again. No step runs before the first toggle, since stepping
    // would let a bot take the place.
    manager.OnRemovePlayer(1);
    manager.OnAddSpot(1);
    ASSERT_EQ(manager.CurrentRoom().Players().size(), 1u);
    manager.OnToggleReady();
    // A refused toggle leaves the key out altogether rather than storing false.
    EXPECT_FALSE(Realtime().LocalPlayer().Properties.contains(PlayerKeys::Ready));
    game.Step(10);  // where nobody can come a bot takes each open place
    manager.OnToggleReady();
    EXPECT_EQ(Realtime().LocalPlayer().Properties.at(PlayerKeys::Ready), PropertyValue(true));
}

// The arena would show him in another one.
TEST_F(RoomManagerTest, WhoLeavesHisFighterToChanceWearsWhatIsHis) {
    // The gear is drawn at random, so a single good draw would prove little.
    for (int i = 0; i < 40; ++i) {
        const auto look = InventoryActiveGear::GetRandomCharacterGear(sim::Characters::Spartacus, true);
        ASSERT_EQ(look.ColorPaletteIndex, 0);
        ASSERT_EQ(look.SkinItemId, "");
    }
}

TEST_F(RoomManagerTest, SeatsNameWhoFightsThereOnce) {
    InventoryManager::Instance()->SetSelectedCharacter(sim::Characters::Spartacus);
    game.Step(10);
    const auto& seats = RoomManager::Instance()->playerSpots;
    EXPECT_EQ(seats[0]->characterName->text, "Spartacus");
    EXPECT_TRUE(seats[0]->characterName->Object().IsActive());
    EXPECT_FALSE(seats[1]->characterName->Object().IsActive()) << "a bot is called like his fighter already";
    // The choice names Thor, yet the seat must show the text for a random fighter in place of his
    // name.
    CharacterInventory::CharacterChosen().Call({.gear = {.Character = sim::Characters::Thor}, .isRandom = true});
    game.Step(10);
    EXPECT_EQ(seats[0]->characterName->text, "menu.room.random") << "whom it will be stays a surprise";
}

// He may have been moved since he went to choose.
TEST_F(RoomManagerTest, AChoiceIsForThePlayerWhereverHeSitsByNow) {
    // Moves the player from seat 0 to seat 1 before he chooses. Fighter() reads his own
    // properties, so a choice kept only for the old seat would not be found.
    Realtime().SetLocalProperties({{PlayerKeys::RoomIndex, 1}});
    game.Step(10);
    CharacterInventory::CharacterChosen().Call({.gear = {.Character = sim::Characters::Thor}, .isRandom = true});
    game.Step(10);
    EXPECT_EQ(Fighter(), "Thor");
}

}  // namespace
}  // namespace vorlan
