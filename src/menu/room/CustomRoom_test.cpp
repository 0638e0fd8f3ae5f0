/*
 * Plays groups of friends, each with a client and a custom room of his own, against one embedded
 * service, and checks what they see of each other. Friends owns the service, the clock and the
 * random numbers, and its Wait moves everybody on in small steps, so what one friend does reaches
 * the others after some waiting. Unless they are near, their messages also pass a slow line that
 * is given the seeded random numbers. Tests of a race go through many seeds and count how often it
 * ended either way, since a race that has one outcome throughout would prove nothing.
 */
#include "menu/room/CustomRoom.h"

#include "net/Patience.h"
#include "net/SlowConnection.h"
#include "player/rooms/PhotonExtensionMethods.h"
#include "services/rooms/RoomService.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace vorlan;
using testing::ElementsAre;

namespace {

// To a server that hangs up on whoever says too much.
class WatchedConnection : public GameConnection {
public:
    // The clock is kept by reference, so its owner has to outlive the connection. Here it is the
    // time that Friends::Wait moves on.
    WatchedConnection(std::unique_ptr<GameConnection> itsLine, const double& itsTime)
        : line(std::move(itsLine)), time(itsTime) {}
    State CurrentState() const override { return isLost ? State::Lost : line->CurrentState(); }
    void Send(GameMessage message) override {
        // A loss is for good: nothing sets the flag back, the message that was too much is dropped
        // with all later ones, and CurrentState tells Lost from then on.
        isLost |= !patience.Hears(message.channel, time);
        if (!isLost) line->Send(std::move(message));
    }
    std::optional<GameMessage> Receive() override { return line->Receive(); }

private:
    std::unique_ptr<GameConnection> line;
    const double& time;
    Patience patience;
    bool isLost = false;
};

// The order of the members matters. The friends' connections refer to the service, the clock and
// the random numbers, so these are declared first and destroyed last. Friend 0 creates the room
// and so is its host and first master.
struct Friends {
    struct Friend {
        RoomClient client;
        CustomRoom room;
        explicit Friend(RoomClient::Connector connector) : client(std::move(connector)), room(client) {
            // The room refers to the client, which is therefore declared before it. Connecting
            // waits for the body, when both are there.
            client.Connect(CloudRegionCode::eu, "1");
        }
    };

    EmbeddedService service{std::make_unique<RoomService>()};
    double time = 0;
    std::mt19937 random;
    const bool areNear;  // to the service, which hears most from them
    std::vector<std::unique_ptr<Friend>> friends;

    explicit Friends(int count, unsigned seed = 1, bool areNear = false) : random(seed), areNear(areNear) {
        for (int i = 0; i < count; ++i) Add();
        Wait(1);
        // Eight people may be in the room while it has four places, which leaves space for some
        // who watch.
        friends[0]->client.CreateRoom("den", {.MaxPlayers = 8, .Properties = {{"C0", 1}}});
        Wait(1);
        for (int i = 1; i < count; ++i) friends[size_t(i)]->client.JoinRoom("den");
        Wait(3);
    }

    // A friend lives behind a pointer, so references to him and his client stay good when a later
    // Add makes the vector grow. Somebody added in the middle of a test is still connecting and
    // needs a Wait before he can join.
    Friend& Add() {
        const std::string name = "friend " + std::to_string(friends.size());
        Friend& added = *friends.emplace_back(std::make_unique<Friend>([this, name](CloudRegionCode) {
            // What a friend says goes through the slow line first and then through the watched
            // one, so patience is measured where the words arrive and not where they are spoken.
            auto line = std::make_unique<WatchedConnection>(service.Connect(name), time);
            return areNear ? std::unique_ptr<GameConnection>(std::move(line))
                           : std::make_unique<SlowConnection>(std::move(line), time, random);
        }));
        added.client.SetLocalProperties({{"UserId", name}});
        return added;
    }
    // Time passes in whole steps of 0.02 seconds: Wait(0.01) makes one step, Wait(0.03) two and
    // Wait(0) none. In a step the service comes first, then for each friend his client and after
    // it his room.
    void Wait(double seconds) {
        for (const double end = time + seconds; time < end;) {
            service.Update(time += 0.02);
            for (auto& each : friends) {
                each->client.Update(time);
                each->room.Update(0.02);
            }
        }
    }
    CustomRoom& Room(size_t number) { return friends.at(number)->room; }

    // The map goes by place, so two views are the same text if the rules and the seated players
    // are the same. As text, a difference can be read in the failure message.
    static std::string View(const CustomRoom& room) {
        std::string text = PhotonExtensionMethods::AsJson(room.Settings());
        for (const auto& [place, player] : room.Players()) text += "\n" + PhotonExtensionMethods::AsJson(player);
        return text;
    }
};

// All fighters made here ask for colour 1, so two of the same name are sure to clash.
RoomCharacterRequest Fighter(const char* name) { return {.Character = name, .Gear = {.ColorPaletteIndex = 1}}; }

TEST(CustomRoom, FriendsSitDownChooseAndStartTogether) {
    Friends friends(2);
    CustomRoom &host = friends.Room(0), &guest = friends.Room(1);
    ASSERT_TRUE(host.LocalPlayer() && guest.LocalPlayer());
    EXPECT_EQ(guest.LocalPlayer()->roomIndex, 1);
    // Two places are open in a new room, and its host and one guest fill both.
    EXPECT_THAT(host.FreePlaces(), ElementsAre());
    for (int place : {2, 3}) host.OpenPlace(place);
    host.AddBot(2, Fighter("Thor"));
    host.SelectCharacter(0, Fighter("Spartacus"), {});
    guest.SelectCharacter(1, Fighter("Anubis"), {});
    // Follows Anubis at once, with no time between them for an answer, so this checks that the
    // later wish wins.
    guest.SelectCharacter(1, Fighter("Cupid"), std::optional(2));
    guest.SelectCharacter(2, Fighter("Cupid"), {});  // isn't his to change
    guest.ClosePlace(3);
    guest.SetReady(true);  // nobody has settled his fighter yet
    friends.Wait(2);
    EXPECT_EQ(guest.Find(1)->characterRequest.Character, "Cupid");
    EXPECT_EQ(host.Find(1)->skinIndex.Value, 2);
    EXPECT_EQ(guest.Find(2)->characterRequest.Character, "Thor");
    EXPECT_FALSE(host.Find(1)->isReady);

    guest.SetReady(true);
    host.SetReady(true);
    friends.Wait(1);
    // The host opened place 3 and nobody sat down there, and the guest's ClosePlace counts for
    // nothing. Once both are ready it is expected to be free no longer.
    EXPECT_THAT(guest.FreePlaces(), ElementsAre());
    EXPECT_TRUE(host.IsCounting() && guest.IsCounting());
    // Read from the guest's copy of the room, so the closing has to have travelled. Taking back
    // his readiness must open the room again.
    EXPECT_FALSE(friends.friends[1]->client.CurrentRoom()->Open);
    guest.SetReady(false);
    friends.Wait(1);
    EXPECT_FALSE(host.IsCounting());
    EXPECT_TRUE(friends.friends[1]->client.CurrentRoom()->Open);
    guest.SetReady(true);
    friends.Wait(1);
    friends.friends[0]->client.LeaveRoom();  // the master goes while it counts
    friends.Wait(1);
    EXPECT_FALSE(guest.LocalPlayer()->isReady);  // the free seat would keep all waiting
    // The guest leads now and may fill the seat that the host has left, which lets him get ready
    // again.
    guest.AddBot(0, Fighter("Thor"));
    guest.SetReady(true);
    // Leaves time for the whole countdown of 3 seconds and the messages around it.
    friends.Wait(5);
    EXPECT_TRUE(PhotonExtensionMethods::IsStarted(friends.friends[1]->client.CurrentRoom()));
}

TEST(CustomRoom, FriendsWithTheSameFighterWearOtherColours) {
    Friends friends(3);
    for (int place : {0, 1, 2}) friends.Room(size_t(place)).SelectCharacter(place, Fighter("Thor"), {});
    friends.Room(0).OpenPlace(3);
    friends.Room(0).AddBot(3, Fighter("Thor"));
    friends.Wait(1);
    std::set<int> colours;
    for (const auto& [place, player] : friends.Room(2).Players()) colours.insert(player.colorPaletteIndex);
    // Four seats asked for the same colour, so four different ones mean that three players wear
    // something else. The third friend's view is taken, who neither leads nor was there first.
    EXPECT_EQ(colours.size(), 4u);
    EXPECT_EQ(friends.Room(0).LocalPlayer()->colorPaletteIndex, 1) << "who was there first keeps his";
    EXPECT_EQ(friends.Room(1).LocalPlayer()->characterRequest.Gear.ColorPaletteIndex, 1) << "it is for this room alone";
}

TEST(CustomRoom, NobodyGetsReadyAgainstHimself) {
    Friends friends(1);
    CustomRoom& room = friends.Room(0);
    room.SelectCharacter(0, Fighter("Thor"), {});
    friends.Wait(1);
    EXPECT_FALSE(room.MayBeReady());
    room.AddBot(1, Fighter("Thor"));
    friends.Wait(1);
    EXPECT_TRUE(room.MayBeReady());
    // Puts the bot into team 0 with the host, so one team is all there is and nobody could be
    // fought.
    room.ChangeTeamId(1, 0);
    EXPECT_FALSE(room.MayBeReady());
    for (int place : {2, 3}) room.OpenPlace(place);
    // The expected order runs on from the number of the place: 3, 0, 1, 2 for place 2. For place 1
    // below it would be 2, 3, 0, 1, but 0 drops out, as the host in team 0 would then have no
    // opponent.
    EXPECT_THAT(room.PossibleTeams(2), ElementsAre(3, 0, 1, 2));
    room.ClosePlace(2);
    room.ClosePlace(3);
    EXPECT_THAT(room.PossibleTeams(1), ElementsAre(2, 3, 1));  // two places are open, and both are in team 0
}

// His match is on his device alone, and a friend would wait for it.
TEST(CustomRoom, NobodyBeginsAloneWhenAFriendIsComingIn) {
    int begun = 0, met = 0;
    for (unsigned seed = 0; seed < 60; ++seed) {
        Friends friends(1, seed);
        RoomClient &host = friends.friends[0]->client, &guest = friends.Add().client;
        friends.Room(0).AddBot(1, Fighter("Thor"));
        friends.Room(0).SelectCharacter(0, Fighter("Spartacus"), {});
        friends.Wait(1);
        friends.Room(0).SetReady(true);
        // Seeds 0 to 59 let the guest knock up to about 0.6 seconds after the host is ready, so
        // his joining meets the closing of the room at different moments. Seeds 1 and 2 wait
        // equally long but differ in their random numbers.
        friends.Wait(0.01 * seed);
        guest.JoinRoom("den");
        for (int i = 0; i < 200 && !friends.Room(0).HasBegun(); ++i) friends.Wait(0.02);
        // Taken at the moment the match begins, while the check below comes 2 seconds later, when
        // a guest still on his way would have arrived.
        const bool beginsAlone = friends.Room(0).HasBegun() && host.OtherPlayers().empty();
        friends.Wait(2);
        begun += beginsAlone;
        met += guest.InRoom();
        EXPECT_FALSE(beginsAlone && guest.InRoom()) << seed;
    }
    // Both outcomes must turn up more than three times among the 60 seeds, or the check in the
    // loop would pass without having met the race.
    EXPECT_GT(begun, 3);
    EXPECT_GT(met, 3);
}

TEST(CustomRoom, TeamsStayAsTheyWereChosen) {
    Friends friends(2);
    CustomRoom &host = friends.Room(0), &guest = friends.Room(1);
    // Waits before it looks and takes the view of the friend added last, so the teams must have
    // reached somebody who isn't the host.
    const auto teams = [&] {
        friends.Wait(1);
        std::vector<int> all;
        for (const auto& [place, player] : friends.friends.back()->room.Players()) all.push_back(player.teamId);
        return all;
    };
    for (int place : {2, 3}) host.OpenPlace(place);
    host.AddBot(2, Fighter("Thor"));
    host.ChangeGameType(GameTypes::Teams);
    EXPECT_THAT(teams(), ElementsAre(0, 1, 2));
    EXPECT_THAT(host.FreePlaces(), ElementsAre(3));
    host.ChangeTeamId(0, 3);
    host.ChangeTeamId(2, 3);
    guest.ChangeTeamId(1, 0);
    EXPECT_THAT(teams(), ElementsAre(3, 0, 3));
    Friends::Friend& another = friends.Add();
    friends.Wait(1);
    another.client.JoinRoom("den");
    EXPECT_THAT(teams(), ElementsAre(3, 0, 3, 3)) << "whoever comes moves nobody, and has the team of his seat";
    // He has to be out of the room before pop_back destroys him, and the reference to him is good
    // for nothing after that.
    another.client.LeaveRoom();
    friends.Wait(1);
    friends.friends.pop_back();
    guest.ChangeGameType(GameTypes::FreeForAll);  // isn't his to choose
    EXPECT_THAT(teams(), ElementsAre(3, 0, 3));
    host.ChangeGameType(GameTypes::FreeForAll);
    // Back in all against all, the host goes from 3 to 0 and the bot from 3 to 2, the numbers of
    // their places, while the guest stays in team 0.
    EXPECT_THAT(teams(), ElementsAre(0, 0, 2)) << "the guest has chosen his himself";
    EXPECT_TRUE(guest.MayChangeTeam(1));
}

TEST(CustomRoom, WhoFindsNoPlaceWatches) {
    Friends friends(4);
    Friends::Friend& fifth = friends.Add();
    friends.Wait(1);
    fifth.client.JoinRoom("den");
    friends.Wait(2);
    EXPECT_FALSE(fifth.room.LocalPlayer());
    EXPECT_TRUE(PhotonExtensionMethods::IsSpectator(fifth.client.LocalPlayer()));
    friends.Room(0).Kick(1);
    friends.Wait(2);
    // The kicked friend's place stays empty although the fifth is still there: a watcher isn't
    // seated just because a place falls free.
    EXPECT_EQ(friends.Room(0).Players().size(), 3u);
    for (size_t i = 0; i < 4; ++i) friends.friends[i]->client.LeaveRoom();
    friends.Wait(2);
    EXPECT_TRUE(fifth.room.LocalPlayer());  // there is nobody left to watch
}

TEST(CustomRoom, BotsGiveWayToFriendsUntilTheHostIsReady) {
    Friends friends(1);
    CustomRoom& host = friends.Room(0);
    host.SelectCharacter(0, Fighter("Thor"), {});
    for (int place : {1, 2, 3}) {
        host.OpenPlace(place);
        // With the host at 0 and bots at 1 to 3 all places are taken, so the second friend can get
        // a seat only if a bot gives way. After SetReady the bots stay, and the third has to
        // watch.
        host.AddBot(place, Fighter("Cupid"));
    }
    Friends::Friend &second = friends.Add(), &third = friends.Add();
    friends.Wait(1);
    second.client.JoinRoom("den");
    friends.Wait(2);
    EXPECT_TRUE(second.room.LocalPlayer());
    host.SetReady(true);
    friends.Wait(1);
    third.client.JoinRoom("den");
    friends.Wait(2);
    EXPECT_FALSE(third.room.LocalPlayer());
}

TEST(CustomRoom, BotsGiveWayToAllWhoAreOnTheirWay) {
    Friends friends(1);
    CustomRoom& host = friends.Room(0);
    for (int place : {1, 2}) {
        host.OpenPlace(place);
        host.AddBot(place, Fighter("Cupid"));
    }
    // The number is a total and doesn't add up over the calls. For two friends the bot at 1 goes
    // and place 3 opens, which leaves the host and the bot at 2. Counted anew three times, it
    // would have cost the second bot its seat too.
    for (int change = 0; change < 3; ++change) host.ExpectFriends(2);
    EXPECT_THAT(host.PlacesForFriends(), ElementsAre(1, 3));
    EXPECT_EQ(host.Players().size(), 2u);
}

TEST(CustomRoom, BeginsWithTwoPlacesAndGrowsWithItsFriends) {
    Friends friends(1);
    CustomRoom& host = friends.Room(0);
    host.SelectCharacter(0, Fighter("Thor"), {});
    friends.Wait(1);
    EXPECT_THAT(host.FreePlaces(), ElementsAre(1));
    for (int place : {1, 2}) {
        Friends::Friend& guest = friends.Add();
        friends.Wait(1);
        guest.client.JoinRoom("den");
        friends.Wait(2);
        ASSERT_TRUE(guest.room.LocalPlayer());
        EXPECT_EQ(guest.room.LocalPlayer()->roomIndex, place);
        // As soon as a guest sits at 1, place 2 is next for a friend, and after the second guest
        // it is 3. So the room opens places one at a time as they are needed.
        EXPECT_EQ(guest.room.PlacesForFriends().front(), place + 1);
    }
}

// Where nobody else can come bots take the free places in the next moment.
TEST(CustomRoom, ItsHostSitsDownAtOnceHoweverMuchHasHappenedJustBefore) {
    // The friend is near, since a slow line might not bring the answers within the few steps of
    // 0.06 seconds. The watched line still counts what he says, so four rooms in about half a
    // second also try the server's patience.
    Friends friends(1, 1, true);
    RoomClient& host = friends.friends[0]->client;
    for (int room = 0; room < 4; ++room) {
        host.LeaveRoom();
        friends.Wait(0.06);
        host.CreateRoom(std::to_string(room), {.MaxPlayers = 8, .Properties = {{"C0", 1}}});
        friends.Wait(0.06);
        ASSERT_TRUE(host.InRoom());
        EXPECT_TRUE(friends.Room(0).LocalPlayer()) << room;
    }
}

// Strangers, each a moment in the room and always somebody else.
struct Restless {
    Friends& friends;
    std::vector<std::unique_ptr<RoomClient>> all;

    Restless(Friends& itsFriends, int count) : friends(itsFriends) {
        for (int i = 0; i < count; ++i) {
            // Strangers connect straight to the service, without a slow or a watched line, so
            // their own chatter can't get them cut off. The connector keeps this object's address,
            // so it has to stay where it is while its clients live.
            all.push_back(std::make_unique<RoomClient>(
                [this, i](CloudRegionCode) { return friends.service.Connect("stranger " + std::to_string(i)); }));
            all.back()->Connect(CloudRegionCode::eu, "1");
        }
    }
    void LiveFor(double seconds) {
        constexpr const char* Fighters[] = {"Thor", "Cupid", "Anubis"};
        // The friends' Wait is the step of this loop, so both sides move on by the same clock.
        for (const double end = friends.time + seconds; friends.time < end; friends.Wait(0.02))
            for (auto& client : all) {
                client->Update(friends.time);
                // One draw settles what a stranger in the room does in this step: one time in 50
                // he leaves, which makes a stay of about a second, and otherwise he asks for one
                // of three fighters. He writes his table that often to keep the host busy.
                const unsigned choice = unsigned(friends.random());
                if (client->MayEnterRoom()) client->JoinRoom("den");
                else if (client->InRoom() && choice % 50 == 0) client->LeaveRoom();
                else if (client->InRoom())
                    client->SetLocalProperties(
                        {{"CharacterRequest", PhotonExtensionMethods::AsJson(Fighter(Fighters[choice % 3]))}});
            }
    }
};

TEST(CustomRoom, StrangersDontTalkItsHostToDeath) {
    Friends friends(2, 1, true);
    CustomRoom &host = friends.Room(0), &guest = friends.Room(1);
    Restless strangers(friends, 45);
    strangers.LiveFor(30);
    host.SelectCharacter(0, Fighter("Spartacus"), {});
    guest.SelectCharacter(1, Fighter("Spartacus"), {});
    strangers.LiveFor(2);
    // A host or guest whose line was lost for talking too much would have no seat here, and his
    // last choice wouldn't have come through.
    ASSERT_TRUE(host.LocalPlayer() && guest.LocalPlayer());
    EXPECT_EQ(host.LocalPlayer()->characterRequest.Character, "Spartacus");
    EXPECT_EQ(guest.LocalPlayer()->characterRequest.Character, "Spartacus");
}

TEST(CustomRoom, NobodyFightsAsWhomHeNoLongerWantsToBe) {
    int begun = 0;
    for (unsigned seed = 0; seed < 30; ++seed) {
        Friends friends(3, seed);
        const RoomClient& host = friends.friends[0]->client;
        for (int place : {0, 1, 2}) friends.Room(size_t(place)).SelectCharacter(place, Fighter("Thor"), {});
        friends.Wait(2);
        for (int place : {0, 1, 2}) friends.Room(size_t(place)).SetReady(true);
        // Ends about a second before the countdown of 3 seconds does, so the changes that follow
        // fall into its last part.
        friends.Wait(2);
        for (int change = 0; change < 200 && !PhotonExtensionMethods::IsStarted(host.CurrentRoom()); ++change) {
            // Places 1 and 2 take turns, and the fighter changes after every two rounds. So each
            // guest asks for Cupid and Anubis by turns, and no wish repeats his last one.
            const int place = 1 + change % 2;
            friends.Room(size_t(place)).SelectCharacter(place, Fighter(change % 4 < 2 ? "Cupid" : "Anubis"), {});
            friends.Wait(0.02);
        }
        begun += PhotonExtensionMethods::IsStarted(host.CurrentRoom());
        // Guests ask for a fighter in their own tables, so a request still there is one that
        // nobody has settled. None may be left over when the match starts.
        for (const RoomMember& member : host.CurrentRoom()->Players)
            EXPECT_FALSE(member.Properties.contains(PlayerKeys::CharacterRequest)) << seed;
    }
    EXPECT_GT(begun, 3);
}

// The game itself says at the door whom he would like to play.
TEST(CustomRoom, WhoeverHasChosenAnotherFighterOnHisWayInIsThatOne) {
    for (unsigned seed = 0; seed < 30; ++seed) {
        Friends friends(2, seed);
        RoomClient& guest = friends.Add().client;
        const auto choose = [&](const char* fighter) {
            guest.SetLocalProperties(
                {{PlayerKeys::CharacterRequest, PhotonExtensionMethods::AsJson(Fighter(fighter))}});
        };
        choose("Thor");
        friends.Wait(1);
        guest.JoinRoom("den");
        while (!guest.InRoom()) friends.Wait(0.02);
        choose("Cupid");
        // With odd seeds Cupid and Anubis are asked for in the same moment. With even ones up to
        // 0.28 seconds lie between them, in which the first may already be on its way.
        if (seed % 2 == 0) friends.Wait(0.01 * seed);
        choose("Anubis");
        // For every third seed the host goes while the wish is open, so another friend has to lead
        // and settle it. That is why friend 0 isn't among the viewers below.
        if (seed % 3 == 0) friends.friends[0]->client.LeaveRoom();  // whoever settles it
        friends.Wait(3);
        for (size_t viewer : {1, 2}) {
            const auto& players = friends.Room(viewer).Players();
            // He is looked up by his number in the room, as his place isn't what this test is
            // about.
            const auto seat = std::ranges::find_if(
                players, [&](const auto& entry) { return entry.second.player == guest.LocalPlayer().ActorNumber; });
            ASSERT_NE(seat, players.end()) << seed;
            EXPECT_EQ(seat->second.characterRequest.Character, "Anubis") << seed;
        }
    }
}

TEST(CustomRoom, SurvivesItsHost) {
    Friends friends(2);
    CustomRoom &host = friends.Room(0), &guest = friends.Room(1);
    host.ChangeGameType(GameTypes::Teams);
    host.OpenPlace(2);
    host.AddBot(2, Fighter("Thor"));
    friends.Wait(1);
    friends.friends[0]->client.LeaveRoom();
    friends.Wait(1);
    // The guest leads now. With nobody expected, his call must leave the seats, the bot and the
    // game type he has taken over as they were.
    guest.ExpectFriends(0);
    friends.Wait(1);
    EXPECT_EQ(guest.LocalPlayer()->roomIndex, 1);
    EXPECT_EQ(guest.Find(2)->characterRequest.Character, "Thor");
    EXPECT_EQ(guest.Settings().GameType, GameTypes::Teams);
    EXPECT_THAT(guest.FreePlaces(), ElementsAre(0));
}

TEST(CustomRoom, HasASeatForItsHostWhenHeIsBackWhoeverHasLedItMeanwhile) {
    Friends friends(2);
    RoomClient& host = friends.friends[0]->client;
    host.Disconnect();
    friends.Wait(1);
    CustomRoom& guest = friends.Room(1);
    guest.SelectCharacter(1, Fighter("Thor"), {});
    for (int place : {0, 2, 3}) {
        guest.OpenPlace(place);
        guest.AddBot(place, Fighter("Cupid"));
    }
    friends.Wait(1);
    // The host is back about 2 seconds after this, within the countdown of 3. Longer waits in
    // between would let the match begin without him.
    guest.SetReady(true);
    friends.Wait(1);
    EXPECT_TRUE(guest.IsCounting());
    // Leading the room doesn't make it his: host is still the one who created it, and so Kick
    // works for him further down.
    EXPECT_FALSE(guest.IsHost());
    host.Connect(CloudRegionCode::eu, "1");
    friends.Wait(1);
    host.JoinRoom("den");
    friends.Wait(2);
    EXPECT_TRUE(host.IsMasterClient());
    ASSERT_TRUE(friends.Room(0).LocalPlayer());
    EXPECT_FALSE(guest.IsCounting());
    friends.Room(0).Kick(1);
    friends.Wait(1);
    EXPECT_FALSE(friends.friends[1]->client.InRoom());
}

// Strangers come in as soon as a place is free.
TEST(CustomRoom, HasASeatForItsHostAlsoWhereOthersHaveTakenAllOfThem) {
    Friends friends(4);
    RoomClient& host = friends.friends[0]->client;
    host.Disconnect();
    RoomClient& last = friends.Add().client;
    friends.Wait(1);
    last.JoinRoom("den");
    friends.Wait(1);
    // Makes sure that the newcomer really has the host's old place, or the return below would find
    // a free one and test nothing.
    ASSERT_EQ(friends.Room(1).Players().size(), 4u);
    host.Connect(CloudRegionCode::eu, "1");
    friends.Wait(1);
    host.JoinRoom("den");
    friends.Wait(2);
    EXPECT_TRUE(host.IsMasterClient());
    EXPECT_TRUE(friends.Room(0).LocalPlayer());
    EXPECT_TRUE(PhotonExtensionMethods::IsSpectator(last.LocalPlayer())) << "who came last";
    EXPECT_EQ(friends.Room(1).Players().size(), 4u);
}

// Whose room it is comes in though it is closed.
TEST(CustomRoom, NobodyBeginsAloneWhenItsHostIsComingBack) {
    int begun = 0, met = 0;
    for (unsigned seed = 0; seed < 60; ++seed) {
        Friends friends(2, seed);
        RoomClient &host = friends.friends[0]->client, &guest = friends.friends[1]->client;
        host.Disconnect();
        friends.Wait(1);
        host.Connect(CloudRegionCode::eu, "1");
        friends.Room(1).SelectCharacter(1, Fighter("Thor"), {});
        // The bot gives the guest an opponent, without whom he couldn't get ready alone.
        friends.Room(1).AddBot(0, Fighter("Cupid"));
        friends.Wait(1);
        friends.Room(1).SetReady(true);
        // The host knocks 2.9 to about 3.5 seconds after the guest got ready, so his return falls
        // around the end of the 3 second countdown.
        friends.Wait(2.9 + 0.01 * seed);
        host.JoinRoom("den");
        for (int i = 0; i < 50 && !friends.Room(1).HasBegun(); ++i) friends.Wait(0.02);
        const bool beginsAlone = friends.Room(1).HasBegun() && guest.OtherPlayers().empty();
        friends.Wait(2);
        begun += beginsAlone;
        met += host.InRoom();
        EXPECT_FALSE(beginsAlone && host.InRoom()) << seed;
    }
    EXPECT_GT(begun, 3);
    EXPECT_GT(met, 3);
}

TEST(CustomRoom, HasPlacesForAllEvenIfItsHostGoesAtOnce) {
    int met = 0;
    for (unsigned seed = 0; seed < 20; ++seed) {
        Friends friends(1, seed);
        // Writes an empty value over the rules and hides the room, as if its host had gone before
        // he had set it up. The guest then has to open places and show the room himself.
        friends.friends[0]->client.SetRoomProperties({{"RoomProperties", {}}, {"Private", 1}});
        friends.friends[0]->client.SetVisible(false);
        Friends::Friend& guest = friends.Add();
        friends.Wait(1);
        guest.client.JoinRoom("den");
        friends.friends[0]->client.LeaveRoom();
        friends.Wait(2);
        if (!guest.client.InRoom()) continue;  // it was gone before he came
        ++met;
        EXPECT_TRUE(guest.room.LocalPlayer());
        EXPECT_TRUE(guest.client.CurrentRoom()->Visible);
        EXPECT_FALSE(PhotonExtensionMethods::IsPrivate(*guest.client.CurrentRoom()));
    }
    EXPECT_GT(met, 3);
}

TEST(CustomRoom, IgnoresWhatNobodyCanBe) {
    Friends friends(2);
    friends.friends[1]->client.SetLocalProperties({{"TeamId", 77}, {"ColorPalette", -5},
        {"CharacterRequest", PhotonExtensionMethods::AsJson(Fighter("../Nobody"))}});
    friends.friends[0]->client.SetRoomProperties(
        {{"RoomProperties", "{\"playerSpots\": [0, 1, 900000], \"GameType\": 77}"}});
    friends.Wait(2);
    const RoomPlayer* player = friends.Room(0).Find(1);
    ASSERT_TRUE(player);
    // Team 77 falls back to the number of his place, 1, and colour -5 to 0. The name that is no
    // fighter's counts as none chosen.
    EXPECT_EQ(player->teamId, 1);
    EXPECT_EQ(player->colorPaletteIndex, 0);
    EXPECT_FALSE(player->HasCharacter());
    // Place 900000 is dropped and 0 and 1 remain. The unknown game type becomes all against all.
    EXPECT_EQ(friends.Room(1).Settings().playerSpots.size(), 2u);
    EXPECT_EQ(friends.Room(1).Settings().GameType, GameTypes::FreeForAll);
    // The count is the largest 32-bit int, so adding the one bot to it in that type would
    // overflow. The room must be full all the same.
    const char* crowded = R"({"PlayablePlayersCount": 2147483647, "playerSpots": [0, 1], "roomAISpots": [{}]})";
    EXPECT_TRUE(PhotonExtensionMethods::RoomIsFull(
        PhotonExtensionMethods::GetRoomProperties({{"RoomProperties", crowded}}).value()));
}

// The list leaves out a room that tells more there than any game would, and the service lets nobody write without an end.
TEST(CustomRoom, TellsTheListWhoSitsThereWhateverTheyCallThemselves) {
    Friends friends(1);
    for (int guests = 1; guests < 4; ++guests) {
        RoomClient& guest = friends.Add().client;
        guest.SetLocalProperties({{PlayerKeys::PlayerName, std::string(15'000, 'x')}});
        friends.Wait(1);
        guest.JoinRoom("den");
        friends.Wait(2);
    }
    const PropertyTable& told = friends.friends[1]->client.CurrentRoom()->Properties;
    const std::string& occupants = std::get<std::string>(told.at(RoomKeys::Occupants));
    // Three line breaks part four people, the host and three guests. Uncut, the guests' names
    // alone would take 45,000 characters.
    EXPECT_EQ(std::ranges::count(occupants, '\n'), 3);
    EXPECT_LT(occupants.size(), 300u);
}

TEST(CustomRoom, TheListNamesThoseWhoSitThereWhateverTheirHostTells) {
    const auto named = [](const std::string& told) {
        return PhotonExtensionMethods::GetOccupants({.Properties = {{RoomKeys::Occupants, told}}});
    };
    using Names = std::vector<std::string>;
    // The number in front is cut off, an empty place is left out, and a bot gets the key of its
    // text.
    EXPECT_EQ(named("1. Ada\n2. -\n4. AI"), (Names{"Ada", "menu.room.bot"}));
    // Just the leading number goes, so the dot in the name stays. The blank line is skipped, a tab
    // becomes a space, and the control character and the mark that turns the writing direction
    // vanish. 900 letters are cut to 64, and the last line isn't listed.
    EXPECT_EQ(named("1. Dr. No\n\nBig\tBad \x07\u202eEve\n" + std::string(900, 'x') + "\n5. Fay"),
        (Names{"Dr. No", "Big Bad Eve", std::string(64, 'x')}));
}

// Whatever they do at once, all see the same in the end.
TEST(CustomRoom, AllSeeTheSame) {
    const auto first = unsigned(testing::UnitTest::GetInstance()->random_seed());
    for (unsigned seed = first; seed < first + 10; ++seed) {
        Friends friends(4, seed);
        // Changes and slow lines draw from the same generator, so a seed repeats both together,
        // and one more draw anywhere shifts all that follow.
        auto draw = [&](int count) { return int(friends.random() % unsigned(count)); };
        const char* fighters[] = {"Spartacus", "Thor", "Anubis", "Cupid"};
        for (int change = 0; change < 200; ++change) {
            const size_t who = size_t(draw(int(friends.friends.size())));
            // Anybody may try anything here, also what is the master's alone, so calls that must
            // do nothing are mixed in with the others.
            CustomRoom& room = friends.Room(who);
            const int place = draw(4), value = draw(4);
            switch (draw(10)) {
                case 0:
                    room.AddBot(place, Fighter(fighters[value]));
                    break;
                case 1:
                    room.RemoveBot(place);
                    break;
                case 2:
                    room.OpenPlace(place);
                    break;
                case 3:
                    room.ClosePlace(place);
                    break;
                case 4:
                    room.ChangeTeamId(place, value);
                    break;
                case 5:
                    room.SetReady(value > 1);
                    break;
                case 6:
                    room.ChangeSettings([&](RoomProperties& rules) { rules.FriendlyFire = value > 1; });
                    break;
                // Takes three of the ten numbers, so choosing a fighter is the most frequent
                // change.
                default:
                    room.SelectCharacter(place, Fighter(fighters[value]), {});
                    break;
            }
            if (change == 100) friends.friends[0]->client.LeaveRoom();
            if (change == 150) friends.friends[0]->client.JoinRoom("den");
            // Two out of three changes follow the last one without a pause, so that several are
            // under way at once.
            if (draw(3) == 0) friends.Wait(0.1);
        }
        friends.Wait(5);
        const std::string view = Friends::View(friends.Room(1));
        for (size_t i = 2; i < 4; ++i) ASSERT_EQ(Friends::View(friends.Room(i)), view) << "seed " << seed;
        // The first friend has left and asked to come back, and may have been refused. He is
        // compared only if he is in the room, while friend 1 stays throughout and gives the view
        // to compare with.
        if (friends.friends[0]->client.InRoom()) ASSERT_EQ(Friends::View(friends.Room(0)), view) << "seed " << seed;
    }
}

}  // namespace
