/*
 * Plays the search for opponents against a service for rooms inside the process, with a second
 * client as the other person. The fixture builds a match with short search pauses and empty
 * arenas; each test then steps the game and that client together, frame by frame. One test counts
 * how often the player follows somebody who leaves at once, the other sees to it that a tutorial
 * offered by another host neither starts nor keeps him in the room.
 */
#include "app/AssetBundleManager.h"
#include "app/EngineDB.h"
#include "base/Files.h"
#include "match/flow/MatchManager.h"
#include "match/judge/ContentRules.h"
#include "player/account/GameFixture.h"
#include "player/rooms/MatchmakingPhotonConnecter.h"
#include "player/rooms/PhotonExtensionMethods.h"
#include "player/rooms/RealtimeServices.h"
#include "services/accounts/AccountsFixture.h"
#include "sim/content/MatchRequest.h"

namespace vorlan {
namespace {

// Opens one room after the other that the player has to like, and goes as soon as he comes.
struct Deserter final : RoomCallbacks {
    RoomClient client{[](CloudRegionCode) {
        return RealtimeServices::Current().ConnectInside(GameServiceNumber::Rooms, "deserter");
    }};
    Subscription news = client.Add(*this);
    // A copy of what the player's own room publishes, so rating, range and strength fit his filter
    // without being worked out here.
    PropertyTable bait;
    int deserted = 0;

    explicit Deserter(const Room& playersRoom) : bait(playersRoom.Properties) {
        // The copied name would be that of the player's room, which his search leaves out.
        bait[RoomKeys::Name] = "bait";
        bait[RoomKeys::HostPlayerId] = "";  // of equals the other one moves
        // Comes last in the constructor, because OnConnectedToMaster makes the room from the
        // finished bait.
        client.Connect(CloudRegionCode::eu, VorlanManager::Instance()->PhotonGameVersion());
    }
    void OnConnectedToMaster() override {
        RoomOptions options{.Properties = bait};
        for (const auto& [key, value] : bait) options.LobbyKeys.push_back(key);
        client.CreateRoom("bait " + std::to_string(deserted), std::move(options), "myLobby");
    }
    void OnPhotonPlayerConnected(const RoomMember&) override {
        ++deserted;
        client.LeaveRoom();
    }
};

struct OpponentSearchTest : accounts::AccountsFixture {
    accounts::LossyLine line{.service = accounts};
    GameFixture game{line, folder};
    MatchManager* match = nullptr;

    OpponentSearchTest() {
        RealtimeServices::MakeRules = [] { return std::make_unique<ContentRules>(MatchManager::Ranked, 1); };
        EngineDB::Init();
        SceneObject& matches = NewObject("Matches");
        matches.AddComponent<AssetBundleManager>();
        // Has to sit on the same object as the MatchManager, where CRSearchForRankedRoom looks for
        // it; without it he would never search.
        matches.AddComponent<MatchmakingPhotonConnecter>();
        match = &matches.AddComponent<MatchManager>();
        match->minWaitTimeForSearching = 0.5f;
        match->maxWaitTimeForSearching = 1.5f;
        match->preGameConfigDefaults =
            sim::PrepareMatch({.Players = {"Spartacus"}, .Bots = {"Thor:easy"}}).RuntimeConfig;
        VorlanManager::Instance()->defaultBotDifficulty = {"EasyBot"};
        for (const std::string arena : {"ruin", "fang", "lake", "shrine"}) {  // with nothing to look at
            VorlanManager::Instance()->arenas.push_back({.name = arena, .scene = {arena}});
            WriteFile(folder / "content/scenes" / (arena + ".scene.json"), "{}");
        }
        game.engine.assets.Open(folder / "content");
        game.WaitUntilQuiet();
    }
    // MakeRules is static and would otherwise reach into the tests that follow.
    ~OpponentSearchTest() override { RealtimeServices::MakeRules = nullptr; }
};

TEST_F(OpponentSearchTest, NobodyIsLedFromRoomToRoomByWhoDoesntWantToFight) {
    match->JoinOrCreateRankedMatch();
    const RoomClient& rooms = PhotonExtensionMethods::Realtime();
    for (int frame = 0; frame < 600 && !rooms.InRoom(); ++frame) game.Step();
    // Stops the test here if he has no room, since the next line dereferences it.
    ASSERT_TRUE(rooms.InRoom());
    Deserter deserter(*rooms.CurrentRoom());
    for (int frame = 0; frame < 60 * 60; ++frame) {
        game.Step();
        deserter.client.Update(game.engine.time.unscaledElapsed);
    }
    // As many as MostMoves in OpponentSearch.cpp, so the two change together. More would mean that
    // a move had refilled movesLeft; fewer, that he gave up early.
    EXPECT_EQ(deserter.deserted, 3);
    EXPECT_TRUE(match->MainGameStarted()) << "bots have come to him, if nobody else has";
}

// Nobody who watches them finds a way out.
TEST_F(OpponentSearchTest, NobodyIsGivenLessonsByOthers) {
    RoomClient host(
        [](CloudRegionCode) { return RealtimeServices::Current().ConnectInside(GameServiceNumber::Rooms, "host"); });
    // Both sides need their turn in each frame, or the messages of one would wait unanswered.
    const auto step = [&](int frames) {
        for (int frame = 0; frame < frames; ++frame) {
            game.Step();
            host.Update(game.engine.time.unscaledElapsed);
        }
    };
    sim::MatchSetup lesson = sim::PrepareMatch({.Players = {"Spartacus"}, .Bots = {"Thor:easy"}});
    // The fixture prepares its default match from the same players and bots, so this link is what
    // sets the offered one apart.
    lesson.RuntimeConfig.GameConfig.Tutorial = sim::TutorialDataLink{"Tutorial"};
    host.Connect(CloudRegionCode::eu, VorlanManager::Instance()->PhotonGameVersion());
    step(10);
    host.CreateRoom("den", {.Properties = {{RoomKeys::Type, int(RoomTypes::CustomRoom)},
                                {RoomKeys::Arena, PhotonExtensionMethods::AsJson(ArenaRoomConfig{"ruin"})}}});
    step(10);
    host.OfferMatch({lesson.RuntimeConfig.ToByteArray(), lesson.Session, 1});
    step(10);
    match->JoinRoom("eu|CustomRoom|den", "", {}, {});
    step(300);
    EXPECT_FALSE(SimRunner::Default());
    EXPECT_FALSE(PhotonExtensionMethods::Realtime().InRoom());
}

}  // namespace
}  // namespace vorlan
