/*
 * Plays through the room menu the way a player would. The fixture sets up bots, teams and arenas
 * and builds a menu from a JSON tree that mixes small controls with the room templates. The tests
 * then press buttons or call the managers, step the game and read the room's settings and the
 * controls. The steps between an act and its check give requests and routines time to run. Some of
 * the state is static and outlives a test, so the fixture's destructor and the filming test put
 * such values back.
 */
#include "app/AssetBundleManager.h"
#include "engine/objects/SceneFile.h"
#include "match/flow/LocalMatch.h"
#include "match/flow/MatchManager.h"
#include "menu/chat/PhotonChatManager.h"
#include "menu/lobby/LobbyManager.h"
#include "menu/room/ArenaSelectManager.h"
#include "menu/room/spare/CustomRoomAddPlayerPanel.h"
#include "player/account/GameFixture.h"
#include "player/rooms/PhotonExtensionMethods.h"
#include "player/rooms/RealtimeServices.h"
#include "services/accounts/AccountsFixture.h"

namespace vorlan {
namespace {

using PhotonExtensionMethods::Realtime;

// A friend whose chat client the test drives by hand. It ignores whatever it is told, because only
// the status it sends matters here.
struct SilentFriend final : ChatCallbacks {
    ChatClient client{*this};
    void OnStatusUpdate(const std::string&, int, const std::string&) override {}
    void OnPrivateMessage(const chat::PrivateMessage&) override {}
    void OnBefriended(const std::string&) override {}
};

// The shipped room, and what else authors may put there.
struct SpareRoomsTest : accounts::AccountsFixture {
    // Members are built in the order they stand: Jonas has his account before the game starts, and
    // the game is handed a line that must exist already.
    accounts::LossyLine line{.service = accounts};
    Player jonas = LogIn("jonas");
    GameFixture game{line, folder};
    SceneObject* menu = nullptr;

    SpareRoomsTest() {
        VorlanManager& root = *VorlanManager::Instance();
        root.MenuConfig.theme = game.engine.assets.Load<UITheme>("ui/theme");
        root.trainingBotDifficulty = "TrainingBot";
        root.defaultBotDifficulty = "EasyBot";
        // The order counts: the dropdown's value 1 means "HardBot". "TrainingBot" is left out, so
        // it can only come from trainingBotDifficulty.
        root.enabledBotDifficulties = {{.BotDifficulty = "EasyBot"}, {.BotDifficulty = "HardBot"}};
        // Team 0 keeps its defaults and team 1 is red, which the label with teamId 1 has to take
        // over.
        root.teamConfiguration = {{}, {.textColor = {1, 0, 0, 1}}};
        root.defaultArena = "ruin";
        root.arenas = {{.name = "ruin"}, {.name = "lake"}};
        PlayFabManager::Instance()->Object().AddComponent<AssetBundleManager>();
        NewObject("Matches").AddComponent<MatchManager>();
        NewObject("Chat").AddComponent<PhotonChatManager>();
        game.WaitUntilQuiet();
        // Buttons name their target object and method as text, and "with" is the argument.
        // "Nobody" exists twice: at the top it is a button that empties seat 1, while
        // "Panel/Nobody" is the notice that no friend is online.
        menu = &game.engine.Adopt(ReadObjectTree(ParseJson("menu", R"({"name": "Menu", "components": [
            {"type": "Rectangle"}, {"type": "Canvas"},
            {"type": "MenuManager", "managers": ["Lobby", "RoomManager"], "mainMenu": "Home"}
        ], "children": [
            {"name": "Home", "components": [{"type": "Rectangle"}, {"type": "CanvasGroup"}, {"type": "MenuScreen"}]},
            {"name": "Training", "components": [{"type": "Rectangle"}, {"type": "VorlanButton",
                "onClick": [{"object": "Lobby", "call": "OnCreateLobbyOffline", "with": true}]}]},
            {"name": "Nobody", "components": [{"type": "Rectangle"}, {"type": "VorlanButton",
                "onClick": [{"object": "RoomManager", "call": "ResetCharacter", "with": 1}]}]},
            {"name": "Difficulty", "components": [{"type": "Rectangle"}, {"type": "Dropdown"}]},
            {"name": "FriendlyFire", "components": [{"type": "Rectangle"}, {"type": "ThemedEnabledIndicator"}]},
            {"name": "Levels", "components": [{"type": "Rectangle"}, {"type": "ThemedEnabledIndicator"}]},
            {"name": "Items", "components": [{"type": "Rectangle"}, {"type": "ThemedEnabledIndicator"}]},
            {"name": "Team", "components": [{"type": "Rectangle"}, {"type": "Label"},
                {"type": "RoomTextItem", "teamId": 1}]},
            {"template": "rooms/Friend"},
            {"name": "Panel", "components": [{"type": "Rectangle"}, {"type": "CustomRoomAddPlayerPanel",
                "roomManager": "RoomManager", "playersWrapper": "Panel/Friends", "playerItem": "Friend",
                "addBotButton": "Panel/Bot", "noFriendsOnline": "Panel/Nobody"}
            ], "children": [
                {"name": "Friends", "components": [{"type": "Rectangle"}]},
                {"name": "Nobody", "components": [{"type": "Rectangle"}]},
                {"name": "Bot", "components": [{"type": "Rectangle"},
                    {"type": "VorlanButton", "onClick": [{"object": "Panel", "call": "OnAddBot"}]}]}]},
            {"template": "rooms/Lobby"}, {"template": "rooms/SeatStage"},
            {"template": "rooms/Room", "components": [{"type": "RoomManager", "roomSettings": {
                "difficultyDropdown": "Difficulty", "friendlyFireIndicator": "FriendlyFire",
                "rpgEnabledIndicator": "Levels", "itemsEnabledIndicator": "Items"}}]}]})")),
            nullptr);
        // The preview is looked up once the whole tree stands, and the seats share the one that is
        // found.
        for (auto* seat : menu->GetComponentsInChildren<RoomPlayerSpotPortrait>(true))
            seat->characterPreview = menu->GetComponentInChildren<RoomCharacterPreviewController>();
        game.Step(10);
    }
    // Both values are static. Without this a test that pressed "Training" would leave the next one
    // in training mode.
    ~SpareRoomsTest() override {
        VorlanManager::onlineMode = true;
        GamePreferences::TrainingMode = false;
    }
    // Takes a name or a path such as "Panel/Bot". The object must exist and carry a Control, since
    // the result is a reference.
    template <class Control>
    Control& Find(const char* name) const {
        return *menu->Find(name)->GetComponent<Control>();
    }
    // The 60 steps let what the click has started take effect before anything is checked.
    void Press(const char* name) {
        Find<VorlanButton>(name).InvokeOnClick();
        game.Step(60);
    }
    const RoomProperties& Rules() const { return RoomManager::Instance()->CurrentRoom().Settings(); }
};

// The same choice of arena is made before and after "Training" is pressed, and only the second may
// open a room. The second half presses "Training" again but opens an ordinary room, which must
// drop both the training mode and its bot.
TEST_F(SpareRoomsTest, AnArenaOpensTheRoomToTrainIn) {
    // The preference is written before the listeners are called, so whoever reads it in answer
    // finds the new arena.
    const auto choose = [&](const char* arena) {
        Preferences::Current().SetString(ArenaSelectManager::PLAYER_PREFS_ARENA, arena);
        ArenaSelectManager::ArenaSelected().Call(*VorlanManager::Instance()->GetArenaConfig(arena));
        game.Step(60);
    };
    choose("lake");
    EXPECT_FALSE(Realtime().InRoom()) << "he has only said where he will fight next";
    Press("Training");
    choose("lake");
    ASSERT_TRUE(Realtime().InRoom());
    EXPECT_EQ(PhotonExtensionMethods::GetArena(Realtime().CurrentRoom())->Arena, "lake");
    EXPECT_TRUE(GamePreferences::TrainingMode);
    EXPECT_EQ(Rules().BotDifficultyGuid, "TrainingBot");
    EXPECT_FALSE(Find<Dropdown>("Difficulty").interactable);

    LobbyManager::Instance()->OnLeaveRoom();
    game.Step(60);
    Press("Training");
    LobbyManager::Instance()->OpenOwnRoom();  // he has changed his mind
    game.Step(60 * 5);
    ASSERT_TRUE(Realtime().InRoom());
    EXPECT_FALSE(GamePreferences::TrainingMode);
    // Back to defaultBotDifficulty, so nothing of the training bot has stuck.
    EXPECT_EQ(Rules().BotDifficultyGuid, "EasyBot");
}

// With cinematicMode on, choosing an arena loads its scene through LocalMatch and no room is
// opened. The arenas are replaced because those of the fixture name no scene.
TEST_F(SpareRoomsTest, WhoeverFilmsIsInTheArenaAsSoonAsHeHasChosenIt) {
    VorlanManager& root = *VorlanManager::Instance();
    root.cinematicMode = true;
    root.arenas = {{.name = "lake", .scene = {"lake"}}};
    ArenaSelectManager::ArenaSelected().Call(root.arenas[0]);
    // Stops at the first step in which the scene is there. After 600 steps it gives up, and the
    // expectation below reports it.
    for (int i = 0; i < 600 && game.engine.ActiveScene().name != "lake"; ++i) game.Step();
    EXPECT_EQ(game.engine.ActiveScene().name, "lake");
    EXPECT_EQ(LocalMatch::Request.Arena, "lake");
    EXPECT_FALSE(Realtime().InRoom());
    // The runner and the request don't belong to the fixture, so they are ended and emptied here
    // for the tests that follow.
    SimRunner::ShutdownAll(true);
    LocalMatch::Request = {};
}

// Changes two rules and checks that they reach the room, the saved preferences and the indicators.
// Friendly fire is switched by a call without a value, so one call must turn it on from off.
// Levels aren't touched and must still be off.
TEST_F(SpareRoomsTest, TheRulesAreShownAndChosenWithoutPopups) {
    LobbyManager::Instance()->CreateRoom(Company::Bots);
    game.Step(60);
    Find<Dropdown>("Difficulty").SetValue(1);
    RoomManager::Instance()->OnFriendlyFireChanged();
    game.Step(60);
    EXPECT_EQ(Rules().BotDifficultyGuid, "HardBot");
    EXPECT_EQ(GamePreferences::Load().difficulty, "HardBot");
    EXPECT_TRUE(Find<ThemedEnabledIndicator>("FriendlyFire").isEnabled);
    EXPECT_FALSE(Find<ThemedEnabledIndicator>("Levels").isEnabled);
    EXPECT_EQ(Find<ThemedEnabledIndicator>("Items").isEnabled, LoadItemSettings().enabled);
    EXPECT_EQ(Find<Label>("Team").colour, glm::vec4(1, 0, 0, 1));
}

// Seat 1 holds the bot and seat 0 the player. Emptying a seat takes away the character but not its
// occupant, which is why Find(1) can still be asked afterwards, and a room with such a seat may
// not be ready.
TEST_F(SpareRoomsTest, WhoeverIsChosenCanBeSentAway) {
    LobbyManager::Instance()->CreateRoom(Company::Bots);
    game.Step(60);
    const CustomRoom& room = RoomManager::Instance()->CurrentRoom();
    ASSERT_TRUE(room.MayBeReady());
    Press("Nobody");
    EXPECT_FALSE(room.Find(1)->HasCharacter());
    EXPECT_FALSE(room.MayBeReady());
    RoomManager::Instance()->ResetCharacter(0);
    game.Step(60);
    EXPECT_FALSE(room.LocalPlayer()->HasCharacter());
}

// Follows one friend through three states: offline he isn't listed, online he can be invited, and
// while playing he disappears from the list again.
TEST_F(SpareRoomsTest, APlaceIsOfferedToTheFriendsWhoHaveTime) {
    jonas.Function<accounts::FriendRequestResult>(
        "SendFriendRequest", accounts::FriendRequest{.FriendPlayFabId = PlayFabAccount::Instance().PlayFabId});
    PlayFabManager::Instance()->RefreshFriendList();
    LobbyManager::Instance()->CreateRoom(Company::People);
    game.Step(60 * 20);
    const SceneObject& friends = *menu->Find("Panel/Friends");
    EXPECT_EQ(friends.ChildCount(), 0);
    EXPECT_TRUE(menu->Find("Panel/Nobody")->IsActive());
    SilentFriend his;
    // He connects under the id of Jonas's account, the same id the invitation is checked against
    // below.
    his.client.Connect(RealtimeServices::Current().ConnectInside(GameServiceNumber::Chat, jonas.Id), "");
    his.client.AddFriends({PlayFabAccount::Instance().PlayFabId});
    his.client.SetOnlineStatus(int(ChatPlayerStatus::Online), "");
    game.Step(60 * 3);
    ASSERT_EQ(friends.ChildCount(), 1);
    EXPECT_FALSE(menu->Find("Panel/Nobody")->IsActive());
    friends.Child(0).GetComponent<FriendListRecord>()->button->InvokeOnClick();
    game.Step(60);
    EXPECT_TRUE(PhotonChatManager::Instance()->Invitations.IsWaitingFor(jonas.Id));
    his.client.SetOnlineStatus(int(ChatPlayerStatus::Playing), "");
    game.Step(60 * 3);
    EXPECT_EQ(friends.ChildCount(), 0);

    // The panel fills the seat it is linked to, so the link must be set before the button is
    // pressed. Spot 1 is the seat whose occupant is then checked to be a bot.
    auto& panel = Find<CustomRoomAddPlayerPanel>("Panel");
    panel.linkedPlayerSpot = RoomManager::Instance()->playerSpots.at(1);
    Press("Panel/Bot");
    ASSERT_TRUE(RoomManager::Instance()->CurrentRoom().Find(1));
    EXPECT_TRUE(RoomManager::Instance()->CurrentRoom().Find(1)->IsAI());
}

}  // namespace
}  // namespace vorlan
