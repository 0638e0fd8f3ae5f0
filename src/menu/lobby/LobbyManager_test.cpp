/*
 * Drives the menu's LobbyManager through a simulated game and checks in which room and region the
 * player ends up. RegionLine::Dead holds the regions that give no answer and RegionLine::Way the
 * seconds that an answer takes, OpenRoom puts another client into a room, and Wait and game.Step
 * let time pass. To interrupt a way, a test starts it, steps some frames and starts another. A
 * match to go back to is simulated by valid data in a FrameSetup, which also holds back the way to
 * the friends' next room. Dead and Way outlive a single pass, so loops that change them set them
 * again.
 */
#include "menu/lobby/LobbyManager.h"

#include "app/AssetBundleManager.h"
#include "app/EngineDB.h"
#include "app/ServiceWatch.h"
#include "match/flow/FrameSetup.h"
#include "menu/lobby/LobbyBrowserManager.h"
#include "menu/lobby/LobbyFixture.h"
#include "player/rooms/MatchmakingPhotonConnecter.h"
#include "player/rooms/PhotonExtensionMethods.h"
#include "services/rooms/RoomKeys.h"

namespace vorlan {
namespace {

using LobbyManagerTest = LobbyFixture;

// What a FrameSetup remembers of a match that goes on without him: room "last" in eu. The player's
// id is read at the call, so the data belongs to whoever is the last player then.
static FrameSetupData LastMatch() {
    return {.PlayerId = PlayFabAccount::LastPlayer(),
        .LastRoom = "last",
        .LastClientId = "his",
        .Region = CloudRegionCode::eu,
        .RoomType = RoomTypes::CustomRoom};
}

// Home is his until then, and nobody calls him away from what he reads there.
TEST_F(LobbyManagerTest, WhoeverHasLostHisRoomComesBackOnceItsRegionAnswers) {
    LobbyManager& lobby = *LobbyManager::Instance();
    const RoomClient& own = RealtimeServices::Current().rooms;
    lobby.CreateRoom(Company::People);
    Wait();
    ASSERT_TRUE(own.InRoom());
    const std::string room = own.CurrentRoom()->Name;
    // The region in which he sits dies under him, which breaks his line and costs him the room. It
    // is read from the client, because the test doesn't choose it.
    RegionLine::Dead = {own.CurrentRegion()};
    coveredFrames = 0;
    Wait(60);
    // The popup opens before the region answers again, so the way back becomes possible while he
    // is reading.
    menu->Find("Popup")->SetActive(true);
    Wait(10);
    RegionLine::Dead.clear();
    Wait(20);
    // The region has answered for 20 seconds by now. No frame was covered and he is in no room, so
    // it is the popup that holds him back, and closing it is enough.
    EXPECT_EQ(coveredFrames, 0);
    EXPECT_FALSE(own.InRoom());
    menu->Find("Popup")->SetActive(false);
    Wait(5);
    ASSERT_TRUE(own.InRoom());
    EXPECT_EQ(own.CurrentRoom()->Name, room);
}

TEST_F(LobbyManagerTest, WhoeverHasLostHisRoomIsAtOnceWhereHeWantsToBeInstead) {
    LobbyManager& lobby = *LobbyManager::Instance();
    const RoomClient& own = RealtimeServices::Current().rooms;
    OpenRoom("a");
    const std::function<void()> ways[] = {
        [&] { lobby.OpenOwnRoom(); }, [] { MatchManager::Instance()->JoinRoom("eu|CustomRoom|a", "", {}, {}); }};
    for (const auto& way : ways) {
        // This leads him to us without making it his choice, as SwitchToRegion would. His own room
        // must therefore open in eu afterwards, just like the friend's, which names eu itself.
        lobby.InitialiseAndConnect(CloudRegionCode::us, Company::People, {}, {});
        Wait();
        lobby.CreateRoom(Company::People);
        Wait();
        ASSERT_TRUE(own.InRoom());
        RegionLine::Dead = {CloudRegionCode::us};
        // Three seconds are less than the default timeout of ten, so he is still trying to come
        // back to the dead region when the new wish arrives.
        Wait(3);
        way();
        // The new way must not wait for the old one to time out, so two seconds have to do.
        Wait(2);
        EXPECT_TRUE(own.InRoom());
        EXPECT_EQ(own.CurrentRegion(), CloudRegionCode::eu);
        // The next pass begins by connecting to us, which has to answer again for that.
        RegionLine::Dead.clear();
        lobby.OnLeaveRoom();
        Wait();
    }
}

// Each answer takes a second, so that he turns round at another point each time.
TEST_F(LobbyManagerTest, WhoeverChangesHisMindOnHisWayGetsWhereHeWantsToBeNow) {
    LobbyManager& lobby = *LobbyManager::Instance();
    const RoomClient& own = RealtimeServices::Current().rooms;
    for (const char* room : {"a", "b"}) OpenRoom(room);
    // The text holds region, room type and room name, parted by bars. This way goes through
    // MatchManager, while joinListed below gives LobbyManager the bare name.
    const auto follow = [](const std::string& friendsRoom, bool watches = false) {
        MatchManager::Instance()->JoinRoom("eu|CustomRoom|" + friendsRoom, "", {}, {}, watches);
    };
    const auto openOwn = [&] {
        lobby.OnLeaveRoom();  // he may have arrived already
        lobby.OpenOwnRoom();
    };
    const auto joinListed = [&](const std::string& room) {
        lobby.OnLeaveRoom();
        lobby.JoinRoom(room, {}, {});
    };
    // After four seconds on the way to his own room he leaves silently, and the room with bots is
    // asked for in the callback of leaving. The frames of the loop below are counted from there,
    // so the friend calls at different points of that change.
    const auto turnToBots = [&] {
        lobby.OpenOwnRoom();
        Wait(4);
        lobby.LeaveRoomAnd([&] { lobby.CreateRoom(Company::Bots); }, true);
    };
    const std::function<void()> followA = [&] { follow("a"); }, followB = [&] { follow("b"); };
    const std::function<void()> watchA = [&] { follow("a", true); }, watchB = [&] { follow("b", true); };
    // Each row is a pair of wishes of which the second has to win. An empty room name stands for
    // his own room, whose name the test can't know, so there the host's id is compared instead.
    const struct {
        const char* turn;
        std::function<void()> first, then;
        std::string room;      // or else his own
        bool watches = false;  // there
    } turns[] = {{"to another friend", followA, followB, "b"}, {"from his own room", openOwn, followB, "b"},
        {"to his own room", followA, openOwn, ""}, {"to a listed room", followA, [&] { joinListed("b"); }, "b"},
        {"to the same room", followA, [&] { joinListed("a"); }, "a"}, {"from watching", watchA, followB, "b"},
        {"from watching to his own room", watchA, openOwn, ""}, {"to watching", followA, watchB, "b", true},
        {"from bots", turnToBots, followB, "b"}};
    RegionLine::Way = 1;
    for (const auto& [turn, first, then, room, watches] : turns) {
        // Fifteen points from 0 to 280 frames, so the turn falls before, between and after the
        // answers that the first way waits for.
        for (int frames = 0; frames < 300; frames += 20) {
            first();
            game.Step(frames);
            then();
            Wait(12);
            ASSERT_TRUE(own.InRoom()) << turn << " " << frames;
            const std::string host = PhotonExtensionMethods::GetHostPlayerId(*own.CurrentRoom());
            if (room.empty()) EXPECT_EQ(host, PlayFabAccount::Instance().PlayFabId) << turn << " " << frames;
            else EXPECT_EQ(own.CurrentRoom()->Name, room) << turn << " " << frames;
            // Whether he watches belongs to the player and not to the room, so it could be carried
            // along from the first way. After "from watching" he must be a fighter in b, after "to
            // watching" a spectator there.
            EXPECT_EQ(PhotonExtensionMethods::IsSpectator(own.LocalPlayer()), watches) << turn << " " << frames;
            lobby.OnLeaveRoom();
            Wait(3);
        }
    }
}

TEST_F(LobbyManagerTest, WhoeverFollowsAFriendGetsThereThoughHisDeviceSleepsForAMoment) {
    const RoomClient& own = RealtimeServices::Current().rooms;
    OpenRoom("a");
    LobbyManager::Instance()->OpenOwnRoom();
    Wait();
    // Answers become slow only now, after his own room has opened, so that just the way to the
    // friend is drawn out.
    RegionLine::Way = 1;
    MatchManager::Instance()->JoinRoom("eu|CustomRoom|a", "", {}, {});
    Wait();
    // Falling asleep and waking follow each other with no frame between them. LobbyManager hears
    // of both through OnPause and must not give up the way to the friend.
    for (const bool isAsleep : {true, false}) game.engine.Pause(isAsleep);
    Wait(5);
    ASSERT_TRUE(own.InRoom());
    EXPECT_EQ(own.CurrentRoom()->Name, "a");
}

// The last one is thrown out by a new password, or goes while his room can't be reached.
TEST_F(LobbyManagerTest, NobodyComesBackToTheFriendsOfWhoeverWasHereBefore) {
    const RoomClient& own = RealtimeServices::Current().rooms;
    // A reference into the account, so assigning to it changes who is playing at once, without any
    // login.
    std::string& player = PlayFabAccount::Instance().PlayFabId;
    OpenRoom("a");
    for (const bool isThrownOut : {true, false}) {
        LobbyManager::Instance()->JoinRoom("a", {}, {});
        Wait();
        ASSERT_TRUE(own.InRoom());
        // In the first pass the player changes before the line breaks, in the second after it,
        // while the way back is already under way. Either way the room was lost by somebody else
        // than the one who is here when the region answers.
        if (isThrownOut) player = "another";
        RegionLine::Dead = {own.CurrentRegion()};
        Wait();
        if (!isThrownOut) player = "a third";
        RegionLine::Dead.clear();
        Wait(10);
        EXPECT_FALSE(own.InRoom());
    }
}

TEST_F(LobbyManagerTest, ThePlayerMeetsOthersInTheRegionOfHisChoiceOrWhereAFriendIs) {
    LobbyManager& lobby = *LobbyManager::Instance();
    const RoomClient& own = RealtimeServices::Current().rooms;
    const auto openNext = [&](Company company) {
        lobby.OnLeaveRoom();
        Wait();
        lobby.CreateRoom(company);
        Wait();
    };
    lobby.SwitchToRegion(CloudRegionCode::us, {});
    Wait();
    // A room with bots lies between the choice and the next room among people, to show that
    // playing offline doesn't make him forget the region.
    lobby.CreateRoom(Company::Bots);
    Wait();
    openNext(Company::People);
    EXPECT_EQ(own.CurrentRegion(), CloudRegionCode::us);
    MatchManager::Instance()->JoinRoom("asia|CustomRoom|his", "", {}, {});
    Wait();
    // He was led to asia by the friend's invitation and his choice is still us, yet the room opens
    // where he is now. The same holds after another round with bots below.
    lobby.CreateRoom(Company::People);
    Wait();
    EXPECT_TRUE(own.InRoom());
    EXPECT_EQ(own.CurrentRegion(), CloudRegionCode::asia);
    openNext(Company::Bots);
    openNext(Company::People);
    EXPECT_EQ(own.CurrentRegion(), CloudRegionCode::asia);
    openNext(Company::Bots);
    lobby.OnLeaveRoom();
    ServiceWatch::Current().Follow("http://127.0.0.1:1");  // nobody answers there
    Wait();
    ASSERT_FALSE(VorlanManager::HasInternet());
    // The choice is made while there is no internet, so it can't lead to a connection now. It has
    // to be remembered all the same and replace asia once there is a line.
    lobby.SwitchToRegion(CloudRegionCode::us, {});
    Wait();
    ServiceWatch::Current().Follow("");
    lobby.CreateRoom(Company::People);
    Wait();
    EXPECT_EQ(own.CurrentRegion(), CloudRegionCode::us);
}

// After a match.
static const Room Last{{.Name = "last", .Properties = {{"NextRoomName", "next"}}}};

TEST_F(LobbyManagerTest, TheWayFromAMatchToFriendsLeavesThePlayerAloneAtHisOtherDevice) {
    // Another client under the player's own id, as if he was playing at a second device. MeetAgain
    // must not push it out of its room, and once it has gone the same call gets him into one.
    RoomClient& computer = OpenRoom(PlayFabAccount::Instance().PlayFabId);
    LobbyManager::Instance()->MeetAgain(Last, CloudRegionCode::eu);
    Wait(7);
    EXPECT_TRUE(computer.InRoom());
    computer.Disconnect();
    LobbyManager::Instance()->MeetAgain(Last, CloudRegionCode::eu);
    Wait();
    EXPECT_TRUE(RealtimeServices::Current().rooms.InRoom());
}

TEST_F(LobbyManagerTest, WhoeverHasNoLineAfterAMatchFindsHisFriendInTheirNextRoomOnceHeHasOne) {
    const RoomClient& own = RealtimeServices::Current().rooms;
    RegionLine::Dead = {CloudRegionCode::asia};
    LobbyManager::Instance()->MeetAgain(Last, CloudRegionCode::asia);
    OpenRoom("next", CloudRegionCode::asia);
    // Longer than the default timeout of ten seconds, so a first attempt can fail before the
    // region answers and he has to try again by himself.
    Wait(14);
    RegionLine::Dead.clear();
    Wait(10);
    ASSERT_TRUE(own.InRoom());
    EXPECT_EQ(own.CurrentRoom()->Name, "next");
    // Two players prove that he found the friend's room and didn't make one of the same name for
    // himself alone.
    EXPECT_EQ(own.CurrentRoom()->PlayerCount, 2);
}

// At Home he is offered his place until then, and gets to it without being led anywhere else.
TEST_F(LobbyManagerTest, WhoeverHasLostHisLineInAMatchFindsHisFriendInTheirNextRoomOnceItIsOver) {
    const RoomClient& own = RealtimeServices::Current().rooms;
    FrameSetup& memory = NewObject("Memory").AddComponent<FrameSetup>();
    memory.FrameData() = LastMatch();
    OpenRoom("next");
    LobbyManager::Instance()->MeetAgain(Last, CloudRegionCode::eu);
    // The next room is open and its region answers, so nothing but the valid frame data keeps him
    // out for these 30 seconds.
    Wait(30);
    EXPECT_FALSE(own.InRoom());
    memory.ResetFrameData();
    Wait(3);
    ASSERT_TRUE(own.InRoom());
    EXPECT_EQ(own.CurrentRoom()->Name, "next");
}

// Until then he may look round, and isn't called away.
TEST_F(LobbyManagerTest, WhoeverLooksRoundWhileHisMatchGoesOnWithoutHimFindsHisFriendAfterwards) {
    const RoomClient& own = RealtimeServices::Current().rooms;
    FrameSetup& memory = NewObject("Memory").AddComponent<FrameSetup>();
    memory.FrameData() = LastMatch();
    OpenRoom("next");
    LobbyManager::Instance()->MeetAgain(Last, CloudRegionCode::eu);
    Wait(5);
    menu->Find("Home")->SetActive(false);
    Wait(5);
    // The match ends while Home is hidden. That alone must not move him; he goes once Home is
    // shown again.
    memory.ResetFrameData();
    Wait(5);
    EXPECT_FALSE(own.InRoom());
    menu->Find("Home")->SetActive(true);
    Wait(3);
    ASSERT_TRUE(own.InRoom());
    EXPECT_EQ(own.CurrentRoom()->Name, "next");
}

// He reads that he is too late, and would stay at Home.
TEST_F(LobbyManagerTest, WhoeverIsTooLateForTheMatchThatHeHasLostFindsHisFriendInTheirNextRoom) {
    const RoomClient& own = RealtimeServices::Current().rooms;
    NewObject("Memory").AddComponent<FrameSetup>().FrameData() = LastMatch();
    OpenRoom("next");
    LobbyManager::Instance()->MeetAgain(Last, CloudRegionCode::eu);
    Wait(3);
    // No room "last" is open, so the way back into the match finds nothing. The meeting asked for
    // before must survive this failed attempt and take him to "next".
    LobbyManager::Instance()->RejoinLastMatch();
    Wait(10);
    ASSERT_TRUE(own.InRoom());
    EXPECT_EQ(own.CurrentRoom()->Name, "next");
}

TEST_F(LobbyManagerTest, WhoeverComesWhenHisFriendsHaveBegunHasARoomOfHisOwn) {
    RoomClient& own = RealtimeServices::Current().rooms;
    OpenRoom("next").SetOpen(false);
    for (const bool hasLine : {false, true}) {
        // The first pass starts without a connection. The second has the one that the first left
        // behind, because leaving the room at its end keeps the line.
        EXPECT_EQ(own.Connected(), hasLine);
        LobbyManager::Instance()->MeetAgain(Last, CloudRegionCode::eu);
        Wait(15);
        ASSERT_TRUE(own.InRoom());
        EXPECT_NE(own.CurrentRoom()->Name, "next");
        own.LeaveRoom();
        Wait();
    }
}

TEST_F(LobbyManagerTest, WhoeverFindsAFriendWithBotsInTheirNextRoomMeetsTheOthersBesideIt) {
    const RoomClient& own = RealtimeServices::Current().rooms;
    OpenRoom("next").SetOpen(false);
    Room fought = Last;
    fought.Name = "fought";
    // He is listed among the players of the fought match, which gives him the right to make a room
    // beside a closed one. Its name is the old room's with a plus sign, so "fought" becomes
    // "fought+" and the others can find it under the same name.
    fought.Players = {{.Properties = {{PlayerKeys::UserId, PlayFabAccount::Instance().PlayFabId}}}};
    LobbyManager::Instance()->MeetAgain(fought, CloudRegionCode::eu);
    Wait(3);
    ASSERT_TRUE(own.InRoom());
    EXPECT_EQ(own.CurrentRoom()->Name, "fought+");
    LobbyManager::Instance()->OnLeaveRoom();
    Wait();
    LobbyManager::Instance()->MeetAgain(Last, CloudRegionCode::eu);  // where he has only watched
    // Last lists no players, so here he counts as one who has watched and has to wait. The time is
    // kept short, as after 15 seconds the test above finds him in a room of his own.
    Wait(3);
    EXPECT_FALSE(own.InRoom()) << "that is for those to make who have fought";
    OpenRoom("last+");
    Wait(3);
    ASSERT_TRUE(own.InRoom());
    EXPECT_EQ(own.CurrentRoom()->Name, "last+");
}

TEST_F(LobbyManagerTest, WhoeverMeetsHisFriendsAgainIsInHisTeamHoweverSlowTheirHostIs) {
    const RoomClient& own = RealtimeServices::Current().rooms;
    for (const GameTypes kind : {GameTypes::Teams, GameTypes::FreeForAll}) {
        const std::string name(EnumName(kind));
        RoomClient& host = OpenRoom(name);
        // The game type is told through the room's settings, from which a newcomer learns whether
        // teams matter there.
        host.SetRoomProperties(
            {{RoomKeys::Settings, PhotonExtensionMethods::AsJson(RoomProperties{.GameType = kind})}});
        Room fought = Last;
        fought.Properties["NextRoomName"] = name;
        fought.Players = {{.Properties = {{PlayerKeys::UserId, PlayFabAccount::Instance().PlayFabId},
                               {PlayerKeys::RoomIndex, 2}, {PlayerKeys::TeamId, 3}}}};
        LobbyManager::Instance()->MeetAgain(fought, CloudRegionCode::eu);
        Wait(4);
        ASSERT_TRUE(own.InRoom() && host.IsMasterClient());
        // The slow host gives him place 1 in team 1 after he has already come in, as it would with
        // a stranger. It must still be the master client for that.
        host.SetPlayerProperties(own.LocalPlayer().ActorNumber, {{PlayerKeys::RoomIndex, 1}, {PlayerKeys::TeamId, 1}});
        Wait(2);
        // Read from the host's side, so it is what the others see. With teams he takes his old
        // team back, from 1 to 3. In a free-for-all the old team means nothing and the host's 1
        // stands.
        EXPECT_EQ(PhotonExtensionMethods::GetTeamId(*host.OtherPlayers().front()), kind == GameTypes::Teams ? 3 : 1);
        LobbyManager::Instance()->OnLeaveRoom();
        Wait();
    }
}

TEST_F(LobbyManagerTest, WhoeverComesBackFromBotsLooksOnlyOnceForARegionThatHasDied) {
    LobbyManager& lobby = *LobbyManager::Instance();
    const RoomClient& own = RealtimeServices::Current().rooms;
    lobby.InitialiseAndConnect(CloudRegionCode::us, Company::People, {}, {});  // where a friend has led him
    Wait();
    lobby.CreateRoom(Company::Bots);
    Wait();
    lobby.OnLeaveRoom();
    Wait();
    RegionLine::Dead = {CloudRegionCode::us};
    lobby.OpenOwnRoom();
    // Long enough for the default timeout of ten seconds, after which he gets a room without a
    // line.
    Wait(12);
    ASSERT_TRUE(own.OfflineMode());
    lobby.OnLeaveRoom();
    Wait();
    // The second attempt gets only the usual wait. It must not look for us again but go to eu,
    // which was his region before he was led away.
    lobby.OpenOwnRoom();
    Wait();
    EXPECT_TRUE(own.InRoom());
    EXPECT_EQ(own.CurrentRegion(), CloudRegionCode::eu);
    EXPECT_FALSE(own.OfflineMode());
}

TEST_F(LobbyManagerTest, WhereNobodyAnswersThePlayerWaitsAsLongAsItsAuthorWants) {
    const FrameTime& time = game.engine.time;
    RegionLine::Dead = {CloudRegionCode::us};
    for (const int seconds : {3, 5}) {
        // The timeout comes from an authored object here, so this also covers that the field is
        // read from the scene's data.
        const std::string authored =
            R"({"name": "Other", "components": [{"type": "LobbyManager", "connectingTimeout": )" +
            std::to_string(seconds) + "}]}";
        SceneObject& other = game.engine.Adopt(ReadObjectTree(ParseJson("lobby", authored)), nullptr);
        const double start = time.unscaledElapsed;
        double end = 0;
        LobbyManager::Instance()->InitialiseAndConnect(
            CloudRegionCode::us, Company::People, {}, [&] { end = time.unscaledElapsed; });
        Wait(8);
        // For 3 seconds anything from 1.9 to 4.1 passes, which rules out the default of ten. If
        // the failure action was never called, end stays 0 and the check fails too.
        EXPECT_NEAR(end - start, seconds, 1.1);
        Destroy(&other);
        RealtimeServices::Current().rooms.Disconnect();
        Wait();
    }
    // The timeout in use lies outside the component and would stay at the 5 of the last pass, so
    // the menu's own value is put back for whatever runs next.
    ConnectingTimeout = LobbyManager::Instance()->connectingTimeout;
}

// The room's page may be open already, and would have none.
TEST_F(LobbyManagerTest, WhoeverGetsNoRoomAmongOthersHasOneOfHisOwn) {
    RoomClient& own = RealtimeServices::Current().rooms;
    LobbyManager::Instance()->InitialiseAndConnect(CloudRegionCode::none, Company::People, {}, {});
    Wait();
    // Rooms are opened and left until the service refuses. The loop ends when the line is gone or
    // when there is no room to leave.
    while (own.ConnectedAndReady()) {  // until he has opened too many
        own.CreateRoom("a", {});
        while (!own.ConnectedAndReady()) game.Step();
        if (!own.LeaveRoom()) break;
        while (!own.ConnectedAndReady()) game.Step();
    }
    LobbyManager::Instance()->OpenOwnRoom();
    Wait();
    EXPECT_TRUE(own.InRoom());
    // It is a room without others, and he is marked as waiting for a line.
    EXPECT_TRUE(LobbyManager::Instance()->AwaitsLine());
}

TEST_F(LobbyManagerTest, WhoeverLooksForAFaultReadsWhatIsKnownOfTheRoom) {
    const LogCapture log;
    LobbyManager::Instance()->debug = true;
    LobbyManager::Instance()->CreateRoom(Company::People);
    Wait();
    // The text is compared literally, including the space before the line break.
    EXPECT_THAT(log.text, testing::HasSubstr("Key = C0, Value = 1 \n"));
    EXPECT_THAT(log.text, testing::HasSubstr("Key = Start, Value = false"));
}

// Also when he hears of it while he looks at the list, or comes out of a match.
TEST_F(LobbyManagerTest, ABannedPlayerEntersNoRoom) {
    OpenRoom("a");
    LobbyManager& lobby = *LobbyManager::Instance();
    const auto isLetIn = [&](const std::function<void()>& way) {
        way();
        Wait();
        return RealtimeServices::Current().rooms.InRoom();
    };
    PlayFabAccount::Instance().isBanned = true;
    EXPECT_FALSE(isLetIn([&] { lobby.CreateRoom(Company::People); }));
    EXPECT_FALSE(isLetIn([&] { lobby.MeetAgain(Last, CloudRegionCode::eu); }));
    EXPECT_FALSE(isLetIn([&] { lobby.JoinRoom("a", {}, {}); }));
    PlayFabAccount::Instance().isBanned = false;
    // The same room lets him in once the ban is lifted, which shows that the refusals above came
    // from the ban and not from the room.
    EXPECT_TRUE(isLetIn([&] { lobby.JoinRoom("a", {}, {}); }));
}

// Or one that is too slow for an answer.
TEST_F(LobbyManagerTest, WhoeverWantsBackIntoHisMatchBeforeHeHasALineMayTryAgain) {
    FrameSetup& memory = NewObject("Memory").AddComponent<FrameSetup>();
    memory.FrameData() = LastMatch();
    // A dead region, one that takes seven seconds to answer, and one that answers at once. The
    // data is set only once before the loop, so the first two passes must leave it whole for the
    // next.
    const std::pair<std::set<CloudRegionCode>, double> lines[] = {{{CloudRegionCode::eu}, 0}, {{}, 7}, {{}, 0}};
    for (const auto& [dead, way] : lines) {
        RegionLine::Dead = dead;
        RegionLine::Way = way;
        MatchManager::Instance()->RejoinLastMatch();
        Wait(45);
        // It stays valid in the first two passes. In the third the region can tell that no room
        // "last" exists, so the match is over and the data goes.
        EXPECT_EQ(memory.FrameData().IsValid(), !dead.empty() || way > 0) << way;
    }
}

// Each answer takes a second, so that he turns round at another point each time. Only his own room may tell that it is over.
TEST_F(LobbyManagerTest, WhoeverWantsBackIntoHisMatchGetsThereWhateverElseWasAboutToOpen) {
    MatchManager& match = *MatchManager::Instance();
    const RoomClient& own = RealtimeServices::Current().rooms;
    FrameSetup& memory = NewObject("Memory").AddComponent<FrameSetup>();
    OpenRoom("last");
    OpenRoom("a");
    // This friend's room is in a match of its own, so the way there could lead into a different
    // fight.
    RoomClient& fighting = OpenRoom("b");
    fighting.SetRoomProperties({{RoomKeys::Arena, PhotonExtensionMethods::AsJson(ArenaRoomConfig{"ruin"})}});
    fighting.OfferMatch({});
    Wait();
    const std::function<void()> ways[] = {[&] { match.JoinRoom("eu|CustomRoom|a", "", {}, {}); },
        [&] { match.JoinRoom("eu|CustomRoom|b", "", {}, {}); }, [] { LobbyManager::Instance()->OpenOwnRoom(); }};
    RegionLine::Way = 1;
    for (const auto& way : ways) {
        for (int frames = 0; frames < 120; frames += 20) {  // by then it has been asked for
            memory.FrameData() = LastMatch();
            way();
            game.Step(frames);
            match.RejoinLastMatch();
            // Stops in the very frame in which the data is cleared, or after 1200 frames. If
            // entering "a" cleared it, the loop would end with him in "a" and the name below would
            // be wrong.
            for (int frame = 0; frame < 60 * 20 && memory.FrameData().IsValid(); ++frame) game.Step();
            ASSERT_TRUE(own.InRoom()) << frames;
            EXPECT_EQ(own.CurrentRoom()->Name, "last") << frames;
            Wait(5);
        }
    }
}

// While he is there again the service keeps no place for him, as if it was over. That may be told in the same long frame.
TEST_F(LobbyManagerTest, WhoeverComesBackHearsNothingFalseOfItsEnd) {
    EngineDB::Init();  // so that all have the same content
    MatchManager& match = *MatchManager::Instance();
    match.Object().AddComponent<MatchmakingPhotonConnecter>();
    FrameSetup& memory = NewObject("Memory").AddComponent<FrameSetup>();
    memory.FrameData() = LastMatch();
    RoomClient& rival = OpenRoom("last");
    rival.SetRoomProperties({{RoomKeys::Arena, PhotonExtensionMethods::AsJson(ArenaRoomConfig{"nowhere"})}});
    rival.OfferMatch({});
    RegionLine::Way = 0.4;
    for (int frames = 20; frames < 50; frames += 3) {
        match.RejoinLastMatch();
        game.Step(frames);
        // One frame that lasts a whole second. With answers after 0.4 seconds, two in a row can
        // fall into it, so the return and the news of the lost place may arrive together.
        game.engine.Step(1);
        Wait(6);
        ASSERT_TRUE(match.RejoinRoomFound()) << frames;
    }
}

// He may be at its door already. Whoever has lost his place there comes as somebody new.
TEST_F(LobbyManagerTest, WhoeverTurnsFromHisMatchToAFriendOnTheWayMayStillComeBack) {
    struct Door : RoomCallbacks {
        std::vector<int> visitors;
        void OnPhotonPlayerConnected(const RoomMember& player) override { visitors.push_back(player.ActorNumber); }
    };
    MatchManager& match = *MatchManager::Instance();
    RoomClient& own = RealtimeServices::Current().rooms;
    FrameSetup& memory = NewObject("Memory").AddComponent<FrameSetup>();
    OpenRoom("a");
    RoomClient& rival = OpenRoom("last");
    LobbyManager::Instance()->JoinRoom("last", {}, {});
    Wait();
    rival.OfferMatch({});
    Wait();
    // Leaving in this manner keeps his place, so he can come back under the same actor number.
    own.LeaveRoom(true);
    Wait();
    Door door;
    // Subscribed after his first visit, so the list holds returns alone.
    const Subscription news = rival.Add(door);
    RegionLine::Way = 1;
    for (int frames = 0; frames < 120; frames += 20) {
        memory.FrameData() = LastMatch();
        match.RejoinLastMatch();
        game.Step(frames);
        match.JoinRoom("eu|CustomRoom|a", "", {}, {});
        Wait(12);
        ASSERT_TRUE(own.InRoom()) << frames;
        EXPECT_EQ(own.CurrentRoom()->Name, "a") << frames;
        LobbyManager::Instance()->OnLeaveRoom();
        Wait(3);
    }
    // At least two returns must have been seen, or the comparison below would prove nothing.
    EXPECT_GT(door.visitors.size(), 1u);
    // All numbers must equal the first: 2, 2, 2 gives a count of 3 for 3 visits, while 2, 3 would
    // give 1 for 2 and show that he came as somebody new.
    EXPECT_EQ(std::ranges::count(door.visitors, door.visitors.front()), ptrdiff_t(door.visitors.size()));
}

TEST_F(LobbyManagerTest, WhoeverFollowsAFriendInPlaceOfGoingBackIntoHisMatchKeepsHisPlaceThere) {
    OpenRoom("a");
    FrameSetup& memory = NewObject("Memory").AddComponent<FrameSetup>();
    memory.FrameData() = LastMatch();
    MatchManager& match = *MatchManager::Instance();
    // Both wishes come in the same frame. No room "last" is open, so a return that went on
    // regardless would find the match over and clear the data, which the last check would notice.
    match.RejoinLastMatch();
    match.JoinRoom("eu|CustomRoom|a", "", {}, {});
    Wait(5);
    const RoomClient& own = RealtimeServices::Current().rooms;
    ASSERT_TRUE(own.InRoom());
    EXPECT_EQ(own.CurrentRoom()->Name, "a");
    EXPECT_TRUE(memory.FrameData().IsValid());
}

// Or a stranger's room would take him into one that has no way out.
TEST_F(LobbyManagerTest, NobodyIsLedIntoAnyOtherSceneThanAnArena) {
    NewObject("Bundles").AddComponent<AssetBundleManager>();
    for (const char* scene : {"Menu", "RANDOM", "nowhere"}) {
        RoomClient& host = OpenRoom(scene);
        host.SetRoomProperties(
            {{RoomKeys::Arena, PhotonExtensionMethods::AsJson(ArenaRoomConfig{scene})}, {RoomKeys::Start, true}});
        Wait();
        // Captured anew in each pass after the host is ready, so the text holds just what this
        // visit caused.
        const LogCapture log;
        LobbyManager::Instance()->JoinRoom(scene, {}, {});
        Wait(5);
        EXPECT_EQ(log.text.find("Loading scene"), log.text.npos) << log.text;
        // It isn't enough that no scene loads; he must not stay in such a room either.
        EXPECT_FALSE(RealtimeServices::Current().rooms.InRoom());
    }
}

// There he has only watched, and his friend wants to fight with him.
TEST_F(LobbyManagerTest, WhoeverIsCalledAwayFromARoomMayFightInTheNext) {
    OpenRoom("a");
    OpenRoom("b");
    const RoomClient& own = RealtimeServices::Current().rooms;
    LobbyBrowserManager::Instance()->JoinRoom("a", true);
    Wait();
    ASSERT_TRUE(PhotonExtensionMethods::IsSpectator(own.LocalPlayer()));
    // He asks for no watching here, and the mark from room "a" must be gone by the time he is in
    // "b".
    MatchManager::Instance()->JoinRoom("eu|CustomRoom|b", "", {}, {});
    Wait();
    ASSERT_EQ(own.CurrentRoom()->Name, "b");
    EXPECT_FALSE(PhotonExtensionMethods::IsSpectator(own.LocalPlayer()));
}

}  // namespace
}  // namespace vorlan
