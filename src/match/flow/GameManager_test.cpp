/*
 * Plays a whole match in one process, with one local fighter, some bots and a guest who is only a
 * member of the room, and then checks how the game manager and match manager react to what the
 * room tells them. The fixture's constructor builds the scene, opens the room "den" and steps the
 * engine until the match has ended or the local player is out. From there the tests change
 * properties, phases or lines by hand. What a client sends shows its effect only after further
 * steps. Several settings are static, so they are set before the components exist.
 */
#include "match/flow/GameManager.h"

#include "app/AssetBundleManager.h"
#include "app/VorlanManager.h"
#include "engine/objects/Engine.h"
#include "engine/platform/Preferences.h"
#include "match/flow/FrameSetup.h"
#include "match/flow/GameEventHandler.h"
#include "match/flow/LocalMatch.h"
#include "match/flow/MatchManager.h"
#include "match/flow/SimRunner.h"
#include "player/account/PlayFabCloudScriptManager.h"
#include "player/account/PlayFabManager.h"
#include "player/rooms/PhotonExtensionMethods.h"
#include "player/rooms/RealtimeServices.h"
#include "sim/kernel/Serialize.h"

#include <gtest/gtest.h>

#include <limits>

using namespace vorlan;

namespace {

// An accounts' service that never answers.
struct SilentAccounts : accounts::AccountsTransport {
    void Send(accounts::CallMessage) override {}
    // Gives no answer, not even a failure, so a reward that is asked for at the end stays pending
    // for the rest of the test.
    std::optional<accounts::AnswerMessage> Receive() override { return std::nullopt; }
};

// Another player in the room, at a device of his own.
struct Guest {
    Engine& engine;
    RoomClient client;

    // Each request needs the one before it to be done, hence a step after each: he must be
    // connected to join, and in the room before his team is told there. The room "den" must exist
    // and be open.
    Guest(Engine& itsEngine, const std::string& name, int team)
        : engine(itsEngine), client([name](CloudRegionCode) {
              return RealtimeServices::Current().ConnectInside(GameServiceNumber::Rooms, name);
          }) {
        client.Connect(CloudRegionCode::eu, {});
        Step();
        client.JoinRoom("den");
        Step();
        client.SetLocalProperties({{"TeamId", team}});
        Step();
    }
    // The engine doesn't know this client, so he takes in what the room sends only here. Tests
    // that just need him to say something can do with engine.Step() alone.
    void Step() {
        client.Update(engine.time.unscaledElapsed);
        engine.Step();
    }
    // The step lets the local client hear of it, so OnPhotonPlayerDisconnected has run when this
    // returns.
    void Leave() {
        client.LeaveRoom();
        Step();
    }
};

// Opens the phase and the room's type to the tests, which can so put the match into a state
// without playing through all that leads there.
struct TestedMatch : MatchManager {
    using MatchManager::phase;
    using MatchManager::roomType;
};

// A match that two players of a room have just finished; nobody pressed anything, so the bot has won.
struct RoomTest : testing::Test {
    // Declared first and so destroyed last: the guest and the subscription below are gone before
    // it.
    Engine engine;
    LogCapture log;
    GameManager* manager = nullptr;
    TestedMatch* match = nullptr;
    RoomClient* room = nullptr;
    // Empty until the room has been created, since his constructor joins it at once.
    std::optional<Guest> guest;
    int rematches = 0;
    Subscription rematchStarting;

    // With staysToEnd false it returns as soon as the local player is out, which leaves the match
    // running if others still fight.
    explicit RoomTest(std::vector<std::string> bots = {"Thor:easy"}, bool staysToEnd = true) {
        // Offline, HasRivals would say yes to everything, and the tests of rematches would prove
        // nothing.
        VorlanManager::onlineMode = true;
        // Set before the components are added, so that PlayFabManager finds this service when it
        // opens one.
        PlayFabManager::OpenService = [] { return std::make_unique<SilentAccounts>(); };
        LocalMatch::Request = {.Players = {"Spartacus"}, .Bots = std::move(bots)};
        SceneObject& application = NewObject("Application");
        // Two arenas, so that drawing again could come out differently from what the room has
        // kept.
        application.AddComponent<VorlanManager>().arenas = {{.name = "ruin"}, {.name = "shrine"}};
        application.AddComponent<AssetBundleManager>();
        match = &application.AddComponent<TestedMatch>();
        application.AddComponent<PlayFabManager>().enableGameAnalytics = true;
        application.AddComponent<PlayFabCloudScriptManager>();
        SceneObject& scene = NewObject("Match");
        manager = &scene.AddComponent<GameManager>();
        rematchStarting = manager->RematchStarting.Add([this] { ++rematches; });
        scene.AddComponent<GameEventHandler>();
        // Far longer than a test lasts: the next match mustn't begin by itself while a test still
        // looks at the end of this one.
        scene.AddComponent<LocalMatch>().pauseBetweenMatches = 1e6f;
        room = &PhotonExtensionMethods::Realtime();
        room->Connect(CloudRegionCode::eu, {});
        engine.Step();
        // C0 holds the room's type and C1 the arena. RankedEndTest overwrites the first, and
        // RematchKeepsAnArenaThatWasDrawn reads the second back through GetArena.
        room->CreateRoom("den", {.MaxPlayers = 8,
                                    .Properties = {{"C0", 1}, {"C1", R"({"Arena": "ruin", "IsRandom": true})"},
                                        {RoomKeys::NextRoomName, "next"}}});
        engine.Step();
        // He joins team 1, while the local player is in team 0. The simulation has no fighter for
        // him, as the request above names only Spartacus and the bots.
        guest.emplace(engine, "b", 1);
        PlayUntil([&] { return staysToEnd ? manager->gameEnded : IsOut(); });
    }
    ~RoomTest() override {
        // Runners and the online mode outlive the fixture, so both are put back for the next test.
        SimRunner::ShutdownAll(true);
        VorlanManager::onlineMode = false;
    }
    // Gives up after 43,200 steps, twelve minutes at 60 a second, and doesn't fail by itself. That
    // is why tests assert gameEnded before they go on. A condition that already holds costs no
    // step.
    void PlayUntil(const std::function<bool()>& isDone) {
        for (int frame = 0; frame < 60 * 60 * 12 && !isDone(); ++frame) engine.Step();
    }
    // The end is worked out once, when the lambda is made. Only the engine is stepped, so a guest
    // hears nothing meanwhile.
    void PlayFor(double seconds) {
        PlayUntil([&, end = engine.time.unscaledElapsed + seconds] { return engine.time.unscaledElapsed >= end; });
    }
    // Somebody must be played here first, or the wait could be over before he has entered the
    // fight.
    static bool IsOut() { return GameManager::GetLocalPlayer() && GameManager::AllLocalCharactersDead(); }
};

// Others still fight when the player is out, since he never defends himself.
struct OutFirstTest : RoomTest {
    OutFirstTest() : RoomTest({"Thor:easy", "Anubis:easy", "Cupid:easy"}, false) {}
};

TEST_F(OutFirstTest, OnlyWhoStaysToTheEndIsPaid) {
    ASSERT_TRUE(IsOut());
    // Past the end the reward would be pending, as BooksAreKeptOfTheMatch shows, so the test means
    // something only while the match still runs.
    ASSERT_FALSE(manager->gameEnded);
    match->OnCancelSearching();
    EXPECT_FALSE(manager->isRewardPending);
}

// Says of every player that he isn't there, whereupon the simulation lets a bot play for him. The
// test checks this by IsBot.
struct HangingLine : SimInputProvider {
    std::pair<sim::Input, sim::SimInputFlags> PollInput(int) override {
        return {{}, sim::SimInputFlags::PlayerNotPresent};
    }
};

TEST_F(RoomTest, WhoeverWinsWhileABotStandsInForHimHasWon) {
    // The fixture's match is over, so a fresh one is needed before anybody can lose his line in
    // it.
    FindFirst<LocalMatch>()->PlayNext();
    NewObject("Line").AddComponent<HangingLine>();
    PlayFor(10);
    // The test writes into the running frame itself. The reference is good only until the next
    // step, so all changes are made before PlayUntil.
    sim::Frame& frame = static_cast<sim::Frame&>(GameManager::Game()->Current());
    ASSERT_TRUE(frame.Global().GameState.IsPlaying());
    for (sim::Character& character : frame.GetAllCharacters()) {
        EXPECT_TRUE(character.CharacterInfo.CharacterBotInfo.IsBot);
        if (GameManager::IsLocalPlayer(&character)) continue;
        // With one life left, the death signalled next is his last. Everybody but the local player
        // falls this way, so the bot in his place wins for him.
        character.CharacterInfo.GeneralInfo.Lifes = 1;
        frame.Signals.OnCharacterDeath(character.EntityRef());
    }
    PlayUntil([&] { return manager->gameEnded; });
    EXPECT_TRUE(manager->gameEndData.HasWon());
}

// Whoever has a released game isn't let into a match of developers, and never sees what was loaded there.
TEST_F(OutFirstTest, AMomentThatWasLoadedInARoomEndsNoMatchAfterIt) {
    match->phase = MatchPhase::None;
    RoomClient& host = guest->client;
    // Both get the same mark, since otherwise the local client would be kept out of the host's
    // match and nothing would be loaded that could linger.
    for (RoomClient* client : {room, &host}) client->SetLocalProperties({{PlayerKeys::Develops, true}});
    room->SetMasterClient(host.LocalPlayer().ActorNumber);
    for (int i = 0; i < 3; ++i) guest->Step();
    MatchOffer offer{.Session = SimRunner::Default()->Parameters().SessionConfig};
    // Offered twice: without a start, so that the host can enter, and then with one. The local
    // client must have received the second offer before it leaves the room, which the assertion
    // below makes sure of.
    host.OfferMatch(offer);
    host.EnterMatch();
    offer.Start = ToMessages({600, {1}});
    host.OfferMatch(offer);
    for (int i = 0; i < 3; ++i) guest->Step();
    ASSERT_FALSE(room->OfferedMatch()->Start.empty());
    room->LeaveRoom();
    PlayFor(0.1);
    // The local match counts as running again only after the room is left. A moment still
    // remembered from there would end it within the following second.
    match->phase = MatchPhase::Running;
    PlayFor(1);
    EXPECT_TRUE(GameManager::SimRunning());
}

TEST_F(RoomTest, BooksAreKeptOfTheMatch) {
    ASSERT_TRUE(manager->gameEnded);
    EXPECT_TRUE(match->HasEnded());
    EXPECT_TRUE(manager->isRewardPending);
    EXPECT_EQ(manager->gameEndData.result, MatchResult::Lost);
    EXPECT_GT(manager->StatisticsValues().deaths, 0);
    EXPECT_GT(manager->StatisticsValues().totalDamageRecieved, 0);
    EXPECT_EQ(manager->StatisticsValues().CharacterChosen, sim::Characters::Spartacus);
    // The room's name serves as the match's id in the report, which is read from the captured log.
    EXPECT_NE(log.text.find("AfterMatchReport, parameters: MatchId = den, MatchType = Friendly"), std::string::npos)
        << log.text;
}

// Friends read there where they meet again, and the service that they belong together.
TEST_F(OutFirstTest, WhoeverLeadsNextTellsTheEndWhenTheHostIsLostJustThen) {
    const auto next = [this] { return PhotonExtensionMethods::GetRematchRoomName(room->CurrentRoom()); };
    // While the guest is master, CloseRoom does nothing here, so the rematch room has no name yet
    // when the match ends.
    room->SetMasterClient(guest->client.LocalPlayer().ActorNumber);
    PlayUntil([&] { return manager->gameEnded; });
    engine.Step();
    ASSERT_EQ(next(), "");
    EXPECT_TRUE(room->LocalPlayer().Properties.contains(PlayerKeys::HasSeenEnd));
    guest->Leave();
    // His leaving makes the local client master. OnMasterClientSwitched finds the match ended, its
    // simulation still there and no name set, and so closes the room with the spare name, "den"
    // plus a plus sign.
    EXPECT_EQ(next(), "den+");
}

struct RankedEndTest : OutFirstTest {
    RankedEndTest() {
        // The type is changed in the room and in the match manager while the match still runs, so
        // that its end is already treated as that of a ranked one.
        room->SetRoomProperties({{"C0", int(RoomTypes::RankedMatch)}});
        match->roomType = RoomTypes::RankedMatch;
        match->phase = MatchPhase::Running;
        PlayUntil([&] { return manager->gameEnded; });
    }
};

// The game may die before both teams have told how it ended.
TEST_F(RankedEndTest, KeepsAtOnceWhatItHasToTellTheAccounts) {
    ASSERT_TRUE(manager->gameEnded);
    // The service never answers, so what is still to be told can be found only among the stored
    // preferences.
    const std::string kept = Preferences::Current().GetString("KeptChanges");
    EXPECT_NE(kept.find("GrantItemsAfterMatch"), std::string::npos) << kept;
    const auto& played = PlayFabAccount::Instance().TitleData.RankedStatistics.Values;
    ASSERT_TRUE(played);
    // No team has told its result yet, and still the match is already counted, as lost for now.
    EXPECT_EQ(std::tuple(played->Ranked, played->Lost), std::tuple(1, 1));
    EXPECT_NE(kept.find("UpdateUserData"), std::string::npos) << kept;
}

TEST_F(RankedEndTest, CountsAMatchOnceWhateverItsResultTurnsOutToBe) {
    // Both teams say that they have lost, which makes a draw. Each result goes to the room as a
    // property and comes back through OnPhotonCustomRoomPropertiesChanged into endGameTeamResult,
    // hence the steps below.
    GameManager::UpdateTeamWin(0, false);
    GameManager::UpdateTeamWin(1, false);
    for (int frame = 0; frame < 10; ++frame) engine.Step();
    ASSERT_TRUE(manager->gameEndData.isRated);
    const auto& played = *PlayFabAccount::Instance().TitleData.RankedStatistics.Values;
    // The first count, one ranked and one lost, is corrected instead of added to: still one
    // ranked, now none lost and one drawn.
    EXPECT_EQ(std::tuple(played.Ranked, played.Lost, played.Draw), std::tuple(1, 0, 1));
    EXPECT_EQ(played.Deaths, manager->StatisticsValues().deaths);
}

TEST(GameEndData, TellsNoDifferenceToAnotherSeason) {
    using enum MatchResult;
    // An empty change means that the two ratings can't be compared. Going from 1000 to 1016 is a
    // win's 16, but a winner who falls from 16 to 15, or a loser who drops from 1000 to 0, has a
    // rating of another season.
    const struct {
        MatchResult result;
        int before, after;
        std::optional<int> change;
    } cases[] = {{Won, 1000, 1016, 16}, {Won, 1000, 16, {}}, {Won, 16, 15, {}}, {Lost, 1000, 984, -16},
        {Lost, 1000, 0, {}}, {Lost, 0, 0, 0}, {Draw, 1000, 1000, 0}, {Draw, 20, 0, {}}};
    for (const auto& [result, before, after, change] : cases)
        EXPECT_EQ((GameEndData{
                      .result = result, .isRated = true, .eloBeforeCalculation = before, .eloAfterCalculation = after}
                          .RatingChange()),
            change)
            << before << " " << after;
}

TEST_F(RoomTest, WhoComesBackTooLateHearsOfTheEnd) {
    ASSERT_TRUE(manager->gameEnded);
    SimStartParameters again = SimRunner::Default()->Parameters();
    const sim::SimFrameBase& last = SimRunner::Default()->Game()->Verified();
    // The new run begins at a frame in which all is decided already. The end must therefore be
    // recognised from the state, as nothing will happen any more that could announce it.
    again.Snapshot = sim::SimSnapshot{last.Number, last.Serialize()};
    manager->gameEnded = false;  // on a device that wasn't there
    SimRunner::Default()->Start(std::move(again));
    for (int frame = 0; frame < 10; ++frame) engine.Step();
    EXPECT_TRUE(manager->gameEnded);
    EXPECT_TRUE(match->HasEnded());
}

TEST_F(RoomTest, RematchBeginsWhenAllHaveAskedForIt) {
    ASSERT_TRUE(manager->gameEnded);
    int wishes = 0;
    const Subscription wanted = manager->RematchWanted.Add([&](const RoomMember&) { ++wishes; });
    guest->client.SetLocalProperties({{"Rematch", true}});
    engine.Step();
    // The guest's wish is announced, but CheckForRematch wants one from each player who stays, and
    // the local one hasn't spoken.
    EXPECT_EQ(rematches, 0);
    room->SetLocalProperties({{"Rematch", true}});
    engine.Step();
    // The local player's own change comes back through the same callback, so his wish is counted
    // too.
    EXPECT_EQ(wishes, 2);
    EXPECT_EQ(rematches, 1);
    // Starting takes the wish back; left standing, it could count for a later rematch that he
    // never asked for.
    EXPECT_FALSE(PhotonExtensionMethods::GetRematch(room->LocalPlayer().Properties));
}

TEST_F(RoomTest, WhoLeavesNoLongerHoldsUpTheRematch) {
    ASSERT_TRUE(manager->gameEnded);
    room->SetLocalProperties({{"Rematch", true}});
    engine.Step();
    EXPECT_EQ(rematches, 0);
    guest->Leave();
    // One player is enough here, since the bot still gives him a rival in the other team, and he
    // has already asked.
    EXPECT_EQ(rematches, 1);
}

TEST_F(RoomTest, ARematchWaitsForNobodyWhoHasWatched) {
    room->SetOpen(true);  // it was closed after the match
    engine.Step();
    Guest watcher(engine, "c", 7);
    room->SetPlayerProperties(watcher.client.LocalPlayer().ActorNumber, {{"Spectator", true}});
    watcher.client.SetLocalProperties({{"Rematch", true}});  // and never sets out
    engine.Step();
    // The routine works on this object, which must live through all the steps below.
    Rematch rematch(*match);
    match->StartRoutine(rematch.CRMoveToRoom());
    for (int frame = 0; frame < 60; ++frame) engine.Step();
    // Being in no room is fine too, as he may be on his way. Only staying in the old one would
    // mean that the watcher is waited for.
    EXPECT_FALSE(room->InRoom() && room->CurrentRoom()->Name == "den");
}

TEST_F(RoomTest, NobodyWaitsForWhoHasGoneOn) {
    ASSERT_TRUE(manager->gameEnded);
    int gone = 0;
    const Subscription going = manager->PlayerLeftAfterMatch.Add([&](const RoomMember&) { ++gone; });
    const int other = guest->client.LocalPlayer().ActorNumber;
    // The property has three states: true asks for a rematch, false says that he has gone on, and
    // none that he hasn't decided.
    room->SetPlayerProperties(other, {{"Spectator", true}, {"Rematch", false}});
    engine.Step();
    EXPECT_EQ(gone, 0) << "a watcher isn't missed";
    // Empty values remove both properties, which makes him a fighter who is still undecided, and
    // so the local wish alone starts nothing.
    room->SetPlayerProperties(other, {{"Spectator", {}}, {"Rematch", {}}});
    room->SetLocalProperties({{"Rematch", true}});
    engine.Step();
    EXPECT_EQ(rematches, 0);
    // Now he no longer belongs to those who stay, so the local wish suffices. As a fighter he is
    // also reported as gone, once.
    guest->client.SetLocalProperties({{"Rematch", false}});
    engine.Step();
    EXPECT_EQ(rematches, 1);
    EXPECT_EQ(gone, 1);
}

TEST_F(RoomTest, PartnersHaveNoRivalsForARematch) {
    // A copy, so that taking out the bots doesn't touch the match itself.
    sim::RuntimeConfig config = GameManager::CurrentRuntimeConfig();
    config.GameConfig.Bots.clear();
    // Without bots it takes two players and two teams: here two players in teams 0 and 1.
    EXPECT_TRUE(GameManager::HasRivals(config));
    guest->client.SetLocalProperties({{"TeamId", 0}});
    engine.Step();
    // Both are in team 0 now, and one team alone has nobody to fight. The bot of team 1 below
    // makes it two again.
    EXPECT_FALSE(GameManager::HasRivals(config));
    config.GameConfig.Bots = {{.TeamId = 1}};
    EXPECT_TRUE(GameManager::HasRivals(config));
}

// What the player sends waits as long as he has no network.
struct Tunnel : GameConnection {
    // Static, because the lines are made by RealtimeServices::OpenLine, where a test can't get at
    // a single one. The flags hold for all of them.
    static inline bool IsInside = false, IsEndless = false;
    std::unique_ptr<GameConnection> line;
    std::vector<GameMessage> waiting;

    explicit Tunnel(std::unique_ptr<GameConnection> itsLine) : line(std::move(itsLine)) {}
    // Inside the tunnel the state remains that of the line beneath, so the client isn't told that
    // nothing gets through.
    State CurrentState() const override { return IsEndless ? State::Lost : line->CurrentState(); }
    // Messages always wait for the next Receive, which passes them on in their order before it
    // takes one in. Inside the tunnel they pile up.
    void Send(GameMessage message) override { waiting.push_back(std::move(message)); }
    std::optional<GameMessage> Receive() override {
        if (IsInside) return std::nullopt;
        for (GameMessage& message : std::exchange(waiting, {})) line->Send(std::move(message));
        return line->Receive();
    }
};

struct TunnelLines {
    TunnelLines() {
        RealtimeServices::OpenLine = [](GameServiceNumber service, CloudRegionCode) {
            return std::make_unique<Tunnel>(RealtimeServices::Current().ConnectInside(service, "a"));
        };
    }
    ~TunnelLines() { RealtimeServices::OpenLine = nullptr; }
};

// The order of the bases matters: TunnelLines must have replaced the lines before RoomTest
// connects, and takes them back only after RoomTest is gone.
struct TunnelTest : TunnelLines, RoomTest {
    TunnelTest() {
        // Goes through a copy of the members, since setting properties may change those in the
        // room. They get the places 0, 1 and so on.
        for (int place = 0; const RoomMember& fighter : std::vector(room->CurrentRoom()->Players))
            room->SetPlayerProperties(fighter.ActorNumber, {{PlayerKeys::RoomIndex, place++}});
        PhotonExtensionMethods::SetStarted(true);
        engine.Step();
    }
    void SetOutForRematch() {
        // The fixture played its match on this device alone. Its mode is changed in place, so that
        // the rematch treats it as one among several devices.
        const_cast<SimStartParameters&>(SimRunner::Default()->Parameters()).Mode = sim::SimGameMode::Multiplayer;
        guest->client.SetLocalProperties({{"Rematch", true}});
        room->SetLocalProperties({{"Rematch", true}});
        while (rematches == 0) guest->Step();
        // No match manager runs for the guest, so the test takes back his wish for him, as
        // starting does for the local player.
        guest->client.SetLocalProperties({{"Rematch", {}}, {"SceneLoaded", false}});
    }
    void LoseLine() {
        // One step is enough to notice the loss. The flag is static and would end every later line
        // too, so it is cleared at once.
        Tunnel::IsEndless = true;
        engine.Step();
        Tunnel::IsEndless = false;
    }
};

TEST_F(TunnelTest, WhoeverHasNoLineForSomeSecondsStillReachesTheRematch) {
    ASSERT_TRUE(manager->gameEnded);
    bool isThere = false;
    // The name is read now and kept by value, because the old room is left along the way.
    const auto wait = [&, next = PhotonExtensionMethods::GetRematchRoomName(room->CurrentRoom())](int seconds) {
        for (int frame = 0; frame < 60 * seconds; ++frame) {
            guest->Step();
            isThere |= room->InRoom() && room->CurrentRoom()->Name == next;
        }
    };
    SetOutForRematch();
    while (room->ConnectedAndReady()) guest->Step();  // until he wants to leave the old room
    // His request to leave is now stuck for seven seconds, though the line still counts as up. Two
    // more seconds must do to catch up and arrive.
    Tunnel::IsInside = true;
    wait(7);
    Tunnel::IsInside = false;
    wait(2);
    EXPECT_TRUE(isThere);
}

// She is there before those who have fought, and doesn't say that she is no rival of theirs.
TEST_F(TunnelTest, WhoeverHasWatchedTakesNobodysSeatInTheRematch) {
    room->SetOpen(true);  // it was closed after the match
    engine.Step();
    Guest eve(engine, "eve", 7);
    eve.client.SetLocalProperties({{"UserId", "eve"}});
    eve.Step();
    ASSERT_TRUE(PhotonExtensionMethods::IsSpectator(eve.client.LocalPlayer()));
    const std::string next = PhotonExtensionMethods::GetRematchRoomName(room->CurrentRoom());
    const auto isThere = [&] { return eve.client.InRoom() && eve.client.CurrentRoom()->Name == next; };
    SetOutForRematch();
    eve.Leave();
    // The next room may not exist yet, so she tries again each round, and each time drops the mark
    // of a watcher before she gets in.
    for (int frame = 0; frame < 60 * 10 && !isThere(); ++frame, eve.Step()) {
        if (!eve.client.InRoom()) eve.client.SetLocalProperties({{"Spectator", {}}});
        eve.client.JoinRoom(next);
        guest->Step();
    }
    ASSERT_TRUE(isThere());
    // Gives the others a second to mark her again, as she has come in without it.
    for (int frame = 0; frame < 60; ++frame) eve.Step();
    EXPECT_TRUE(PhotonExtensionMethods::IsSpectator(eve.client.LocalPlayer()));
}

// Whether it has begun for him or not.
struct LostLineTest : TunnelTest, testing::WithParamInterface<MatchPhase> {};

TEST_P(LostLineTest, WhoeverLosesHisLineMeetsHisFriendsAfterTheirMatch) {
    match->phase = GetParam();
    LoseLine();
    // OnConnectionFail leaves at once here, since the match isn't between two rooms.
    EXPECT_TRUE(match->IsLeaving());
    EXPECT_TRUE(match->lastRoom);
}

INSTANTIATE_TEST_SUITE_P(, LostLineTest, testing::Values(MatchPhase::Entering, MatchPhase::Running));

TEST_F(TunnelTest, WhoeverLosesHisLineBetweenTheRoomsOfARematchMeetsHisFriendsAllTheSame) {
    room->SetMasterClient(guest->client.LocalPlayer().ActorNumber);  // who will make the new one
    guest->Step();
    SetOutForRematch();
    while (!room->MayEnterRoom()) guest->Step();
    LoseLine();
    // Between rooms OnConnectionFail leaves nothing itself: the rematch has to notice the loss,
    // which may take some steps.
    for (int frame = 0; frame < 60 && !match->IsLeaving(); ++frame) engine.Step();
    EXPECT_TRUE(match->IsLeaving());
    EXPECT_TRUE(match->lastRoom);
}

TEST_F(RoomTest, RematchKeepsAnArenaThatWasDrawn) {
    ASSERT_TRUE(manager->gameEnded);
    const auto next = PhotonExtensionMethods::GetArena(room->CurrentRoom());
    ASSERT_TRUE(next);
    EXPECT_EQ(next->Arena, "ruin");
    EXPECT_TRUE(next->IsRandom);
}

TEST_F(RoomTest, BotsTakeTheFightersOfTheirPlaces) {
    RoomProperties settings;
    // No bot sits at place 2, so this entry is passed over. The one for place 1 finds the bot
    // although it comes second.
    settings.roomAISpots = {{.roomIndex = 2, .characterRequest = {.Character = "Cupid", .IsRandom = true}},
        {.roomIndex = 1,
            .characterRequest = {.Character = "anubis", .IsRandom = true, .Gear = {.ColorPaletteIndex = 2}}}};
    PhotonExtensionMethods::SetRoomProperties(settings);
    engine.Step();
    // A reference into the running configuration, so the later checks see what each further change
    // has done to the same bot.
    const sim::PlayerConfig& bot = match->currentRuntimeConfig->GameConfig.Bots.at(0);
    EXPECT_EQ(bot.Character, "Anubis");
    EXPECT_EQ(bot.ColorPaletteIndex, 2);
    // SetBot refuses a fighter that doesn't exist, and the bot keeps the one he had.
    settings.roomAISpots[1].characterRequest.Character = "../Nobody";
    PhotonExtensionMethods::SetRoomProperties(settings);
    engine.Step();
    EXPECT_EQ(bot.Character, "Anubis");
    // A number where a list belongs: the settings can't be read, and nothing may change or throw.
    room->SetRoomProperties({{"RoomProperties", "{\"roomAISpots\": 5}"}});
    engine.Step();
    EXPECT_EQ(bot.Character, "Anubis");
}

TEST_F(RoomTest, TeamThatIsGoneHasLostARankedMatch) {
    match->roomType = RoomTypes::RankedMatch;
    room->SetOpen(true);  // it was closed after the match
    engine.Step();
    Guest partner(engine, "c", 1), watcher(engine, "d", 7);
    // Before the match runs, no team can lose it, though the watcher was the last of his team 7.
    match->phase = MatchPhase::Gathering;
    watcher.Leave();
    EXPECT_TRUE(manager->endGameTeamResult.empty());
    match->phase = MatchPhase::Running;
    // The partner is still there for team 1, so it isn't gone yet.
    guest->Leave();
    EXPECT_TRUE(manager->endGameTeamResult.empty());
    partner.Leave();
    // The loss is written to the room first and reaches endGameTeamResult only when the change
    // comes back.
    engine.Step();
    ASSERT_TRUE(manager->endGameTeamResult.contains(1));
    EXPECT_FALSE(manager->endGameTeamResult[1].hasWon);
}

TEST_F(RoomTest, MatchIsListedUntilAPlayerHasLeft) {
    match->phase = MatchPhase::Running;
    room->SetOpen(true);  // it was closed after the match
    engine.Step();
    Guest watcher(engine, "c", 7);
    room->SetPlayerProperties(watcher.client.LocalPlayer().ActorNumber, {{"Spectator", true}});
    watcher.Step();
    // A watcher's leaving keeps the room listed; that of a fighter, below, makes it private.
    watcher.Leave();
    EXPECT_FALSE(PhotonExtensionMethods::IsPrivate(*room->CurrentRoom()));
    guest->Leave();
    EXPECT_TRUE(PhotonExtensionMethods::IsPrivate(*room->CurrentRoom()));
}

// Notes each number of watchers that the room is told, in order, so a test can see how often it
// was and what came last.
struct ToldCounts final : RoomCallbacks {
    std::vector<int> Watchers;
    void OnPhotonCustomRoomPropertiesChanged(const PropertyTable& changed) override {
        if (const auto* watchers = FindProperty<int32_t>(changed, RoomKeys::SpectatorsAmount))
            Watchers.push_back(*watchers);
    }
};

// The service would hang up on a host who told of each of them.
TEST_F(RoomTest, StrangersWhoLookInAllTheTimeAreCountedNowAndThen) {
    match->phase = MatchPhase::Running;
    room->SetOpen(true);  // it was closed after the match
    ToldCounts told;
    const Subscription news = guest->client.Add(told);
    // A deque leaves its elements where they are as it grows, so the clients needn't be moved.
    std::deque<RoomClient> strangers;
    for (int i = 0; i < 20; ++i) {
        RoomClient& stranger = strangers.emplace_back([i](CloudRegionCode) {
            return RealtimeServices::Current().ConnectInside(GameServiceNumber::Rooms, "stranger " + std::to_string(i));
        });
        // Set before he connects, so that he is a watcher from the moment he comes in.
        stranger.SetLocalProperties({{PlayerKeys::Spectator, true}});
        stranger.Connect(CloudRegionCode::eu, {});
    }
    const auto play = [&](int frames, bool lookIn) {
        for (int frame = 0; frame < frames; ++frame, guest->Step())
            for (RoomClient& stranger : strangers) {
                stranger.Update(engine.time.unscaledElapsed);
                // LeaveRoom is false when he is in no room, so each stranger leaves in one round
                // and tries to come back in another.
                if (!stranger.LeaveRoom() && lookIn) stranger.JoinRoom("den");
            }
    };
    play(120, true);
    // Twenty strangers come and go for 120 steps, yet the room may be told at most nine times.
    EXPECT_LE(told.Watchers.size(), 9u) << "in two seconds";
    play(60, false);
    ASSERT_FALSE(told.Watchers.empty());
    // Saving messages mustn't swallow the last one: when all have gone, the room has to say zero.
    EXPECT_EQ(told.Watchers.back(), 0);
}

TEST_F(RoomTest, RatingsOfTheRoomTellWhatThereIsToWin) {
    match->roomType = RoomTypes::RankedMatch;
    RankedRoomRatings ratings{{{.teamId = 0, .rating = 1200, .characterRating = 1200}, {1, 900, 1000}}};
    room->SetRoomProperties({{"RP", PhotonExtensionMethods::AsJson(ratings)}});
    engine.Step();
    ASSERT_TRUE(manager->rankedResult);
    // The stronger team can win 8 and the weaker 24, together 32, just as equals share them with
    // 16 each.
    EXPECT_EQ(manager->rankedResult->eloRewards, (std::map<int, int>{{0, 8}, {1, 24}}));
    EXPECT_EQ(RankedResult({{0, 1000}, {1, 1000}}).eloRewards, (std::map<int, int>{{0, 16}, {1, 16}}));
    // Halfway between the two ratings: 1100 and 1000 give 1050.
    EXPECT_EQ((RankedRoomRating{0, 1100, 1000}).CalculatedRating(), 1050);
    constexpr int Most = std::numeric_limits<int>::max();  // somebody jokes
    // Adding two such numbers as int would overflow. Both teams are equally strong, so each must
    // still get 16.
    const RankedRoomRatings wild{{{0, Most, Most - 1}, {1, Most, Most - 1}}};
    EXPECT_EQ(RankedResult(wild.Ratings()).eloRewards, (std::map<int, int>{{0, 16}, {1, 16}}));
}

TEST_F(RoomTest, RatingsThatCameBeforeTheMatchBeganCount) {
    match->roomType = RoomTypes::RankedMatch;
    RankedRoomRatings ratings{{{0, 1000, 1000}, {1, 1000, 1000}}};
    room->SetRoomProperties({{"RP", PhotonExtensionMethods::AsJson(ratings)}});
    GameManager::UpdateTeamWin(1, false);
    // ForgetLastMatch clears both, but reads the ratings again from the room's properties. A
    // team's result belongs to the match before and stays forgotten.
    FindFirst<LocalMatch>()->PlayNext();
    EXPECT_TRUE(manager->rankedResult);
    EXPECT_TRUE(manager->endGameTeamResult.empty());
}

// Whoever has left others may fight bots until he returns.
TEST_F(RoomTest, EndsNoWayBackIntoAnotherMatch) {
    auto& memory = NewObject("Memory").AddComponent<FrameSetup>();
    // This match is played in "den", so its end forgets only a way back to there and keeps the one
    // to another room.
    for (const auto& [left, isKept] : {std::pair{"den", false}, {"another", true}}) {
        memory.FrameData() = {.LastRoom = left, .LastClientId = "his", .RoomType = RoomTypes::CustomRoom};
        // Beginning the next match also resets gameEnded, without which the loop below would stop
        // at once in the second round.
        FindFirst<LocalMatch>()->PlayNext();
        for (int frame = 0; frame < 60 * 60 * 12 && !manager->gameEnded; ++frame) engine.Step();
        ASSERT_TRUE(manager->gameEnded);
        EXPECT_EQ(memory.FrameData().IsValid(), isKept) << left;
    }
}

// Strangers go on waiting for others.
TEST_F(RoomTest, AMatchThatWasCalledOffLeavesNoWayBack) {
    auto& memory = NewObject("Memory").AddComponent<FrameSetup>();
    room->SetRoomProperties({{RoomKeys::Type, int(RoomTypes::QuickMatch)}});
    // Two are expected, but the guest never enters, so the offer is withdrawn after a while.
    room->OfferMatch({.Session = {.PlayerCount = 2}});
    engine.Step();
    room->EnterMatch();
    engine.Step();
    match->phase = MatchPhase::Entering;
    match->roomName = "den";
    memory.FrameData() = {.LastRoom = "den", .LastClientId = "his", .RoomType = RoomTypes::QuickMatch};
    PlayUntil([&] { return !room->OfferedMatch(); });
    EXPECT_EQ(match->phase, MatchPhase::Gathering);
    EXPECT_FALSE(memory.FrameData().IsValid());
}

struct Questions final : RoomCallbacks {
    int count = 0;
    void OnRpc(const RoomMember&, const std::string&, std::span<const uint8_t>) override { ++count; }
};

// Nobody else follows the match here.
TEST_F(RoomTest, SnapshotComesFromWhoeverWasAskedAndIsStillThere) {
    auto& memory = NewObject("Memory").AddComponent<FrameSetup>();
    room->SetOpen(true);  // it was closed after the match
    engine.Step();
    Guest other(engine, "c", 1);
    Questions questions;
    const Subscription news = other.client.Add(questions);
    room->OfferMatch({.Session = {.PlayerCount = 3}});
    engine.Step();
    other.Step();
    other.client.EnterMatch();
    other.Step();
    const auto answer = [&] {
        // A whole snapshot in one piece: its three bytes are the total size, and it is marked as
        // the last.
        const SnapshotChunk whole{.Tick = 5, .TotalSize = 3, .Last = true, .Data = {1, 2, 3}};
        other.client.Rpc("ReceiveSnap", room->LocalPlayer().ActorNumber, ToMessage(whole));
        engine.Step();
    };
    memory.GetCurrentSnapshot();
    PlayFor(1);
    // The first question went to the guest, so this answer comes from somebody who wasn't asked
    // and is dropped.
    answer();
    EXPECT_FALSE(memory.Snapshot()) << "somebody else was asked";
    guest->Leave();
    PlayFor(1);
    other.Step();
    // With the guest gone the question is put to the next one, once, and the same answer is now
    // accepted.
    EXPECT_EQ(questions.count, 1);
    EXPECT_TRUE(memory.IsOnItsWay());
    answer();
    PlayFor(1);
    ASSERT_TRUE(memory.Snapshot());
    EXPECT_EQ(memory.Snapshot()->Data.size(), 3u);
    EXPECT_FALSE(memory.IsOnItsWay());
}

TEST_F(RoomTest, FightsWhileARoomFillsAreNoMatch) {
    room->SetRoomProperties({{"C0", int(RoomTypes::QuickMatch)}});
    match->roomType = RoomTypes::QuickMatch;
    // While the room gathers, a local fight is only a pastime. The same call in the phase Entering
    // begins a match that counts.
    match->phase = MatchPhase::Gathering;
    FindFirst<LocalMatch>()->PlayNext();
    EXPECT_FALSE(match->GameRunning());
    EXPECT_FALSE(match->IsAnActualMatch());
    match->phase = MatchPhase::Entering;
    FindFirst<LocalMatch>()->PlayNext();
    EXPECT_TRUE(match->GameRunning());
    EXPECT_TRUE(match->IsAnActualMatch());
}

TEST_F(RoomTest, LeavingEndsTheMatchAndWithoutAMenuTheGame) {
    manager->LeaveMatch();
    // Leaving twice must do no more than leaving once.
    manager->LeaveMatch();
    EXPECT_TRUE(match->IsLeaving());
    // Leaving takes a while, so it gets up to 70 steps, a little over a second.
    for (int frame = 0; frame < 70 && !engine.IsQuitting(); ++frame) engine.Step();
    EXPECT_FALSE(GameManager::SimRunning());
    EXPECT_TRUE(engine.IsQuitting());
}

}  // namespace
