/*
 * Plays whole matches in a room without a network or a real clock, and checks who is paid, which
 * frames and checksums players are told, and how many ticks are kept. A test brings people in with
 * Enter, has the match offered and entered with Begin or by hand, and then lets Fight move the
 * clock and speak for those it names. The referee's judge counts ticks instead of simulating them,
 * and tests steer it through members of the fixture that it refers to. Its work is done at once
 * unless a test turns that off. "ann" enters first everywhere, so she can offer the matches.
 */
#include "services/rooms/HostedRoom.h"

#include "services/rooms/RoomKeys.h"
#include "sim/kernel/Serialize.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace vorlan;

namespace {

// The referee needs books to write in, but no test here looks at what it writes.
struct NoBooks : accounts::RankedMatches {
    void Begin(const std::string&, const std::vector<accounts::RankedPlayer>&) override {}
    void End(const std::string&, const std::vector<std::string>&, std::optional<int32_t>) override {}
};

// The judge answers Truth as well, so a player who tells Lie contradicts it.
constexpr uint64_t Truth = 7, Lie = 666;

// It refers to members of the fixture instead of owning them, so a test can hold it up, give the
// match an end, or see how far it has come while the referee owns it.
struct CountingJudge : JudgedMatch {
    std::atomic<int32_t>& last;
    std::mutex& busy;
    const std::optional<MatchEnd>& end;
    CountingJudge(std::atomic<int32_t>& lastTick, std::mutex& busyWithOthers, const std::optional<MatchEnd>& itsEnd)
        : last(lastTick), busy(busyWithOthers), end(itsEnd) {}
    Judgement PlayOn(const std::vector<sim::SimTickInput>& ticks) override {
        const std::lock_guard lock(busy);
        // Each tick has to follow the last without a gap or a repeat. The count outlives a judge,
        // so a test that starts another match sets it to the tick before the first new one.
        for (const sim::SimTickInput& tick : ticks) EXPECT_EQ(tick.Tick, ++last);
        // Rounded down to a multiple of 60 as in Fight, so that both speak of the same tick: at
        // tick 310 that is 300.
        return {end, {last / 60 * 60, Truth}};
    }
    sim::SimSnapshot Frame() const override { return {last, {1}}; }
};

// The content number 1 is also what the fixture's room is created with by default.
// OtherContentTest passes 2 instead.
struct OwnContent : MatchRules {
    sim::SimIdentity Identity() const override { return {1, ""}; }
    Correction CorrectionFor(const MatchOffer&, accounts::MatchRecord, const std::string&) const override { return {}; }
    std::vector<uint8_t> StandInFor(const MatchOffer&, const Contestant&) const override {
        return std::vector<uint8_t>(20);
    }
    PropertyTable OpenRoom(bool) override { return {}; }
    double SecondsUntilBots(const Contestant&) override { return 0; }
    PreparedMatch Prepare(const Room&, const std::vector<Contestant>&) override { return {}; }
};

// "ann" and "bob" fight in a room of friends.
struct HostedRoomTest : testing::Test {
    std::atomic<int32_t> judgedTick = 0;
    std::mutex busy;  // while somebody else has it, nothing is judged
    // Empty while the match goes on. The judge reads it anew each time it plays on, so a test can
    // end a running match.
    std::optional<MatchEnd> end;
    NoBooks books;
    bool canBePlayed = true;  // the match, by others
    // canBePlayed is read when the referee asks for a judge, so a test has to change it before
    // Begin.
    Referee referee{[this](const MatchOffer&) {
                        if (!canBePlayed) throw std::invalid_argument("nobody knows its arena");
                        return std::make_unique<CountingJudge>(judgedTick, busy, end);
                    },
        books};
    OwnContent rules;
    // Declared after all that it points to, since members are destroyed in reverse order and the
    // room has to go first.
    HostedRoom room;
    double now = 100;
    std::map<std::string, int> actors;
    std::map<std::string, sim::SimRelayPlace> places;
    std::vector<std::string> paid;                          // who has fought for long enough
    std::map<std::string, std::vector<std::string>> heard;  // the calls of others
    std::map<std::string, uint64_t> checksums;              // that players tell in the match
    std::set<uint64_t> agreed;                              // that they were told
    std::set<std::string> known;                            // who have said in this match how they fight

    // The rules are given for kind 0 alone, the referee for every kind.
    explicit HostedRoomTest(int kind = 0, uint64_t content = 1)
        : room({.Name = "den", .Options = {.Properties = {{RoomKeys::Type, kind}}}, .Visitor = {{}, content}}, 1,
              {.Rules = kind == 0 ? &rules : nullptr, .Referee = &referee}) {
        TaskThread::DoesAllAtOnce = true;  // else half an hour would pass before the referee looks up
    }
    // The switch is static, so it would otherwise stay on for whatever test runs next.
    ~HostedRoomTest() override { TaskThread::DoesAllAtOnce = false; }

    void Enter(const std::string& name, bool watches = false) {
        const auto hear = [this, name](const RoomNotice& notice) {
            if (const auto* call = std::get_if<notice::ProcedureCalled>(&notice)) heard[name].push_back(call->Name);
        };
        const auto hearMatch = [this](const std::vector<uint8_t>& bytes) {
            sim::SimRelayMessage message;
            ASSERT_TRUE(sim::FromBytes(bytes, message));
            // Tick 0 is left out. What was collected stays, so a single lie agreed on during a
            // match fails a test that expects Truth alone.
            if (message.Agreed.Tick > 0) agreed.insert(message.Agreed.Checksum);
            EXPECT_EQ(message.DumpTick, 0);
        };
        const RoomMember player{.Properties = {{PlayerKeys::Spectator, watches}}};
        // The right side of the assignment is evaluated first, so actors is still empty when the
        // first one enters, and he counts as the creator.
        actors[name] = room.Enter(name, player, {hear, hearMatch}, actors.empty());
        // The first name in the map, "ann", writes this for everybody. She gets 0 herself and
        // whoever comes next gets 1.
        room.SetProperties(actors.begin()->second, {actors[name], {{"RoomIndex", int(actors.size()) - 1}}});
    }
    // Moves the clock in steps of a quarter second, so 20 seconds are 80 rounds. Whoever isn't
    // named stays in the match but is silent. Everybody named must have a place, and the match
    // must exist at the start of each round, or the next one would use a null pointer.
    void Fight(const std::vector<std::string>& names, double seconds) {
        sim::SimClientMessage message{.Payload = {.Payload = std::vector<uint8_t>(20)}};
        for (const double end = now + seconds; now < end;) {
            now += 0.25;
            const int32_t compared = room.Match()->Relay.ClosedTicks().Last() / 60 * 60;
            for (const std::string& name : names) {
                // 1 in the first message of each name and 0 after that. A name put into known
                // beforehand therefore never says how he fights.
                message.PayloadNumber = known.insert(name).second;
                message.Checksum = {compared, checksums.contains(name) ? checksums[name] : Truth};
                room.Match()->Relay.Receive(places.at(name), sim::ToBytes(message), now);
            }
            room.Match()->Relay.Update(now);
            room.Follow(now);
            for (const std::string& fighter : room.TakeFighters()) paid.push_back(fighter);
        }
    }
    // Everybody left in actors enters and is counted, so whoever has gone for good must be taken
    // out of the map first. value() throws if somebody gets no place.
    void Begin() {
        known.clear();
        room.OfferMatch(actors.at("ann"), {.Session = {.PlayerCount = int32_t(actors.size())}});
        for (const auto& [name, actor] : actors) places[name] = room.EnterMatch(actor, {}).value();
    }
};

struct RankedRoomTest : HostedRoomTest {
    RankedRoomTest() : HostedRoomTest(3) {}
};

struct OtherContentTest : HostedRoomTest {
    OtherContentTest() : HostedRoomTest(0, 2) {}
};

// 20 seconds are too few to be paid and about 40 are enough. Ann is heard for 100 in the end and
// still appears once.
TEST_F(HostedRoomTest, AMatchCountsForWhoeverStaysInIt) {
    Enter("ann");
    Enter("bob");
    Begin();
    Fight({"ann", "bob"}, 20);
    EXPECT_THAT(paid, testing::IsEmpty());
    Fight({"ann"}, 20);
    EXPECT_THAT(paid, testing::ElementsAre("ann"));
    Fight({"ann", "bob"}, 60);
    EXPECT_THAT(paid, testing::ElementsAre("ann", "bob")) << "each once";
}

// Their games find them in the frame, and don't say again how they fight.
TEST_F(HostedRoomTest, AMatchCountsForWhoeverComesLateOrComesBack) {
    for (const char* name : {"ann", "bob", "cid"}) Enter(name);
    // Begin would clear this and let cid enter at once, so the match is offered by hand.
    known = {"cid"};
    room.OfferMatch(actors["ann"], {.Session = {.PlayerCount = 3}});
    for (const char* name : {"ann", "bob"}) places[name] = room.EnterMatch(actors[name], {}).value();
    Fight({"ann", "bob"}, 15);
    room.Leave(actors["bob"], true);
    Enter("bob");
    for (const char* name : {"bob", "cid"}) places[name] = room.EnterMatch(actors[name], {}).value();
    Fight({"ann", "bob", "cid"}, 40);
    EXPECT_THAT(paid, testing::UnorderedElementsAre("ann", "bob", "cid"));
}

// He has left the match before he was in it.
TEST_F(HostedRoomTest, AMatchDoesntCountForWhoeverComesBackToWatch) {
    for (const char* name : {"ann", "bob", "cid"}) Enter(name);
    room.OfferMatch(actors["ann"], {.Session = {.PlayerCount = 3}});
    for (const char* name : {"ann", "bob"}) places[name] = room.EnterMatch(actors[name], {}).value();
    // Without a kept place he comes back as somebody new, unlike bob in the test above.
    room.Leave(actors["cid"], false);
    Fight({"ann", "bob"}, 15);
    known.insert("cid");
    Enter("cid");
    places["cid"] = room.EnterMatch(actors["cid"], {}).value();
    Fight({"ann", "bob", "cid"}, 40);
    EXPECT_THAT(paid, testing::UnorderedElementsAre("ann", "bob"));
}

// They would have won at once.
TEST_F(HostedRoomTest, PartnersDontFightOnceTheirOnlyOpponentHasLeftOnTheWay) {
    for (const char* name : {"ann", "bob", "cid"}) Enter(name);
    room.SetProperties(actors["ann"], {0, {{RoomKeys::MaxPlayablePlayers, 4}}});
    room.SetProperties(actors["cid"], {actors["cid"], {{PlayerKeys::TeamId, 0}}});
    room.Leave(actors.extract("bob").mapped(), false);
    room.OfferMatch(actors["ann"], {.Session = {.PlayerCount = 2}});
    places["ann"] = room.EnterMatch(actors["ann"], {}).value();
    // The match stands while cid, who has a place to fight in, hasn't entered it.
    Fight({"ann"}, 10);
    places["cid"] = room.EnterMatch(actors["cid"], {}).value();  // loads longer
    // Exactly one round: Follow calls the match off at its end, and a second round would find
    // none.
    Fight({"cid"}, 0.25);
    EXPECT_FALSE(room.Match());
}

// She might be a stranger who came first.
TEST_F(HostedRoomTest, WhoeverLeadsAMatchNeedsntTellItsFrame) {
    for (const char* name : {"ann", "bob", "cid"}) Enter(name);
    Begin();
    Fight({"ann", "bob", "cid"}, 5);
    room.Call(actors["bob"], {.ActorNumber = request::Master, .Name = SnapshotChunk::AskCall});
    // Ann is heard in this round but was never asked. The service answers by itself, and the
    // judge's frame of one byte fits into one piece.
    Fight({"ann", "cid"}, 0.25);
    EXPECT_THAT(heard["bob"], testing::ElementsAre(SnapshotChunk::Call));
    EXPECT_THAT(heard["ann"], testing::IsEmpty());
}

// Or whoever leads it could say so as soon as somebody has lost his line, who would have nothing to come back to.
TEST_F(HostedRoomTest, AMatchIsOverForWhoeverIsAwayWhenItReallyIs) {
    for (const char* name : {"ann", "bob"}) Enter(name);
    Begin();
    Fight({"ann", "bob"}, 5);
    // Ann's word is hidden at first in both runs. Only the ticks of the half second after it let
    // the judge confirm an end or not.
    const auto endFor = [this](const char* absent) {
        room.Leave(actors[absent], true);
        room.SetProperties(actors["ann"], {0, {{RoomKeys::RematchRoomName, "next"}}});
        EXPECT_FALSE(room.Listed().Properties.contains(RoomKeys::RematchRoomName));
        Fight({"ann"}, 0.5);
        return room.Listed().Properties.contains(RoomKeys::RematchRoomName);
    };
    EXPECT_FALSE(endFor("bob"));
    EXPECT_FALSE(room.IsOver());
    end = {300, 0};
    EXPECT_TRUE(endFor("bob"));
}

TEST_F(HostedRoomTest, PlayersAreBelievedWhereTheRefereeCantPlayTheirMatch) {
    canBePlayed = false;
    for (const char* name : {"ann", "bob", "cid"}) Enter(name);
    Begin();
    Fight({"ann", "bob", "cid"}, 5);
    // With no judge the question is passed on to ann, who leads, while in the test above the
    // service answered it.
    room.Call(actors["cid"], {.ActorNumber = request::Master, .Name = SnapshotChunk::AskCall});
    Fight({"ann", "bob", "cid"}, 1);
    EXPECT_THAT(heard["ann"], testing::ElementsAre(SnapshotChunk::AskCall));
    room.Leave(actors["bob"], true);
    room.SetProperties(actors["ann"], {0, {{RoomKeys::RematchRoomName, "next"}}});
    Fight({"ann", "cid"}, 1);
    EXPECT_TRUE(room.IsOverForAll());
}

TEST_F(HostedRoomTest, MostPlayersAreRightWhereTheRefereeCantPlayTheirMatch) {
    canBePlayed = false;
    for (const char* name : {"ann", "bob", "cid"}) Enter(name);
    // Two against one, with no judge to ask.
    checksums["cid"] = Lie;
    Begin();
    Fight({"ann", "bob", "cid"}, 5);
    EXPECT_THAT(agreed, testing::ElementsAre(Truth));
}

// Or whoever's line has hung for a moment would be sent for another frame, again and again.
TEST_F(HostedRoomTest, LiarsDontDecideWhatIsTrue) {
    Enter("ann");
    std::vector<std::string> liars;
    for (int i = 0; i < 19; ++i) {
        liars.push_back("liar " + std::to_string(i));
        checksums[liars.back()] = Lie;
        Enter(liars.back());
    }
    std::vector<std::string> all = liars;
    all.push_back("ann");
    Begin();
    Fight(all, 3);
    // Ann is silent for seven rounds while 1, 2 or all 19 liars speak alone, and then all are
    // heard again.
    for (const size_t count : {1, 2, 19}) {
        Fight({liars.begin(), liars.begin() + ptrdiff_t(count)}, 1.75);
        Fight(all, 5);
    }
    EXPECT_THAT(agreed, testing::ElementsAre(Truth));
}

// Whoever enters the next one would begin from there.
TEST_F(HostedRoomTest, NobodyIsToldTheFrameOfTheMatchBefore) {
    for (const char* name : {"ann", "bob", "cid", "dan"}) Enter(name);
    room.OfferMatch(actors["ann"], {.Session = {.PlayerCount = 4}});
    for (const char* name : {"bob", "cid"}) places[name] = room.EnterMatch(actors[name], {}).value();
    Fight({"bob", "cid"}, 6);
    // No round follows before both fighters leave, so the question is still unanswered when their
    // match goes.
    room.Call(actors["ann"], {.Name = SnapshotChunk::AskCall});
    for (const char* name : {"bob", "cid"}) room.Leave(actors.extract(name).mapped(), false);
    // The next match has a new judge, whose first tick is 1 again.
    judgedTick = 0;
    Begin();
    Fight({"ann", "dan"}, 5);
    EXPECT_THAT(heard["ann"], testing::IsEmpty());
}

// To look into a fault again. All enter it anew, each at his seat, and the referee plays on from there.
TEST_F(HostedRoomTest, HostTurnsAMatchOfDevelopersBackToAMomentThatHeHasKept) {
    for (const char* name : {"ann", "bob"}) Enter(name);
    for (const char* name : {"ann", "bob"})  // his own word alone counts for each
        room.SetProperties(actors["ann"], {actors[name], {{PlayerKeys::Develops, true}}});
    Begin();
    Fight({"ann", "bob"}, 20);
    const auto load = [this](const char* who, int32_t tick) {
        // A copy, because Match() returns a reference that would change along with the room.
        const std::shared_ptr<RoomMatch> before = room.Match();
        room.OfferMatch(actors[who], {.Start = ToMessages({tick, std::vector<uint8_t>(60'000)})});
        return room.Match() != before;
    };
    EXPECT_FALSE(load("ann", 610)) << "somebody has a released game";
    for (const char* name : {"ann", "bob"})
        room.SetProperties(actors[name], {actors[name], {{PlayerKeys::Develops, true}}});
    EXPECT_FALSE(load("bob", 610));
    EXPECT_FALSE(load("ann", -610));
    // Only this load and the one before it count against the limit of three moments in two
    // seconds. The first two fail earlier, in LoadMoment.
    EXPECT_TRUE(load("ann", 610));

    const std::map<std::string, sim::SimRelayPlace> seats = places;
    judgedTick = 610;
    // In the opposite order to Begin, so equal seats can't come from the order of entering.
    for (const char* name : {"bob", "ann"}) {
        places[name] = room.EnterMatch(actors[name], {}).value();
        EXPECT_EQ(places[name].ClosedTick, 610);
        EXPECT_EQ(places[name].Seat, seats.at(name).Seat);
    }
    Fight({"ann", "bob"}, 5);
    // Five seconds at 60 ticks each bring it to about 910.
    EXPECT_NEAR(room.Match()->Relay.ClosedTicks().Last(), 610 + 5 * 60, 30);
    room.Call(actors["bob"], {.ActorNumber = request::Master, .Name = SnapshotChunk::AskCall});
    // The question makes the judge catch up with the newest closed tick.
    EXPECT_EQ(judgedTick, room.Match()->Relay.ClosedTicks().Last());
}

TEST_F(HostedRoomTest, AMatchWithoutAnEndKeepsOnlyItsNewestTicks) {
    Enter("ann");
    Enter("bob");
    Begin();
    Fight({"ann", "bob"}, 1'800);
    const sim::SimTickStore& ticks = room.Match()->Relay.ClosedTicks();
    EXPECT_GT(ticks.Last(), 100'000);
    // Half an hour has 108,000 ticks, and about the last ten minutes of them are kept.
    EXPECT_NEAR(double(ticks.Read(0, ticks.Last()).size()), 36'000, 400);
    Fight({}, 2);  // so that nobody else knows the frame
    room.Call(actors["ann"], {.ActorNumber = actors["bob"], .Name = SnapshotChunk::AskCall});
    EXPECT_EQ(judgedTick, ticks.Last());
}

// Then the referee is always as far as the match.
TEST_F(HostedRoomTest, WhoeverLiesAllTheTimeFillsNoMemory) {
    Enter("ann");
    Enter("bob");
    Begin();
    checksums["bob"] = Lie;
    Fight({"ann", "bob"}, 1'800);
    const sim::SimTickStore& ticks = room.Match()->Relay.ClosedTicks();
    EXPECT_NEAR(double(ticks.Read(0, ticks.Last()).size()), 36'000, 400);
}

TEST_F(HostedRoomTest, AMatchThatTheRefereeCantFollowFillsNoMemory) {
    Enter("ann");
    Enter("bob");
    Begin();
    // Has to come before the lock. Done at once, the judge's work would lock the same mutex again
    // on this thread and never get on.
    TaskThread::DoesAllAtOnce = false;
    const std::lock_guard lock(busy);
    Fight({"ann", "bob"}, 1'800);
    const sim::SimTickStore& ticks = room.Match()->Relay.ClosedTicks();
    EXPECT_GT(ticks.Last(), 100'000);
    // More than the usual 36,000 may wait for the judge, but not all 108,000.
    EXPECT_LT(ticks.Read(0, ticks.Last()).size(), 73'000);
}

// The service would see another match than they.
TEST_F(OtherContentTest, FriendsTellEachOtherTheFrame) {
    // Compared as a string, since two char pointers would compare addresses.
    for (const char* name : {"ann", "eve", "bob", "cid"}) Enter(name, name == std::string("eve"));
    Begin();
    Fight({"ann", "bob", "cid", "eve"}, 5);
    room.Call(actors["cid"], {.ActorNumber = request::Master, .Name = SnapshotChunk::AskCall});
    // Ann gets the question first, and bob within these four seconds.
    Fight({"ann", "bob", "eve"}, 4);
    for (const std::vector<uint8_t>& piece : ToMessages({1, {1}}))
        room.Call(actors["bob"], {.ActorNumber = actors["cid"], .Name = SnapshotChunk::Call, .Arguments = piece});
    Fight({"ann", "bob", "eve"}, 1);
    EXPECT_THAT(heard["ann"], testing::ElementsAre(SnapshotChunk::AskCall));
    EXPECT_THAT(heard["bob"], testing::ElementsAre(SnapshotChunk::AskCall)) << "since she said nothing";
    EXPECT_THAT(heard["cid"], testing::ElementsAre(SnapshotChunk::Call));
    EXPECT_THAT(heard["eve"], testing::IsEmpty()) << "who only watches";
    // The judge was never given a tick, since the content numbers differ.
    EXPECT_EQ(judgedTick, 0);
}

// The bound for friends has to hold for kind 3 too, where the room has no rules.
TEST_F(RankedRoomTest, WhoStaysForeverKeepsOnlyTheNewestTicks) {
    Enter("ann");
    Enter("bob");
    Begin();
    Fight({"ann", "bob"}, 1'800);
    const sim::SimTickStore& ticks = room.Match()->Relay.ClosedTicks();
    EXPECT_NEAR(double(ticks.Read(0, ticks.Last()).size()), 36'000, 400);
}

}  // namespace
