#include "services/rooms/HostedRoom.h"

#include "services/rooms/RoomKeys.h"
#include "sim/kernel/Serialize.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace vorlan;

namespace {

struct NoBooks : accounts::RankedMatches {
    void Begin(const std::string&, const std::vector<accounts::RankedPlayer>&) override {}
    void End(const std::string&, const std::vector<std::string>&, std::optional<int32_t>) override {}
};

struct CountingJudge : JudgedMatch {
    std::atomic<int32_t>& last;
    std::mutex& busy;
    explicit CountingJudge(std::atomic<int32_t>& lastTick, std::mutex& busyWithOthers)
        : last(lastTick), busy(busyWithOthers) {}
    Judgement PlayOn(const std::vector<sim::SimTickInput>& ticks) override {
        const std::lock_guard lock(busy);
        for (const sim::SimTickInput& tick : ticks) EXPECT_EQ(tick.Tick, ++last);
        return {};
    }
    sim::SimSnapshot Frame() const override { return {last, {}}; }
};

// "ann" and "bob" fight in a room of friends.
struct HostedRoomTest : testing::Test {
    std::atomic<int32_t> judgedTick = 0;
    std::mutex busy;  // while somebody else has it, nothing is judged
    NoBooks books;
    Referee referee{[this](const MatchOffer&) { return std::make_unique<CountingJudge>(judgedTick, busy); }, books};
    HostedRoom room;
    double now = 100;
    std::map<std::string, int> actors;
    std::map<std::string, sim::SimRelayPlace> places;
    std::vector<std::string> paid;  // who has fought for long enough

    explicit HostedRoomTest(int kind = 0)
        : room({.Name = "den", .Options = {.Properties = {{RoomKeys::Type, kind}}}}, 1, {.Referee = &referee}) {}

    void Enter(const std::string& name) {
        actors[name] =
            room.Enter(name, {}, {[](const RoomNotice&) {}, [](const std::vector<uint8_t>&) {}}, actors.empty());
        room.SetProperties(actors.begin()->second, {actors[name], {{"RoomIndex", int(actors.size()) - 1}}});
    }
    void Fight(const std::vector<std::string>& names, double seconds) {
        const sim::SimClientMessage record{.PayloadNumber = 1, .Payload = {.Payload = std::vector<uint8_t>(20)}};
        for (const double end = now + seconds; now < end;) {
            now += 0.25;
            for (const std::string& name : names)
                room.Match()->Relay.Receive(places.at(name), sim::ToBytes(record), now);
            room.Match()->Relay.Update(now);
            room.Follow(now);
            for (const std::string& fighter : room.TakeFighters()) paid.push_back(fighter);
        }
    }
    void Begin() {
        room.OfferMatch(actors.at("ann"), {.Session = {.PlayerCount = 2}});
        for (const auto& [name, actor] : actors) places[name] = room.EnterMatch(actor, {}).value();
    }
};

struct RankedRoomTest : HostedRoomTest {
    RankedRoomTest() : HostedRoomTest(3) {}
};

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

TEST_F(HostedRoomTest, AMatchWithoutAnEndKeepsOnlyItsNewestTicks) {
    TaskThread::DoesAllAtOnce = true;  // else half an hour would pass before the referee looks up
    Enter("ann");
    Enter("bob");
    Begin();
    Fight({"ann", "bob"}, 1'800);
    const sim::SimTickStore& ticks = room.Match()->Relay.ClosedTicks();
    EXPECT_GT(ticks.Last(), 100'000);
    EXPECT_NEAR(double(ticks.Read(0, ticks.Last()).size()), 36'000, 400);
    Fight({}, 2);  // so that nobody else knows the frame
    room.Call(actors["ann"], {.ActorNumber = actors["bob"], .Name = SnapshotChunk::AskCall});
    EXPECT_EQ(judgedTick, ticks.Last());
    TaskThread::DoesAllAtOnce = false;
}

TEST_F(HostedRoomTest, AMatchThatTheRefereeCantFollowFillsNoMemory) {
    Enter("ann");
    Enter("bob");
    Begin();
    const std::lock_guard lock(busy);
    Fight({"ann", "bob"}, 1'800);
    const sim::SimTickStore& ticks = room.Match()->Relay.ClosedTicks();
    EXPECT_GT(ticks.Last(), 100'000);
    EXPECT_LT(ticks.Read(0, ticks.Last()).size(), 73'000);
}

TEST_F(RankedRoomTest, WhoStaysForeverKeepsOnlyTheNewestTicks) {
    Enter("ann");
    Enter("bob");
    Begin();
    Fight({"ann", "bob"}, 1'800);
    const sim::SimTickStore& ticks = room.Match()->Relay.ClosedTicks();
    EXPECT_NEAR(double(ticks.Read(0, ticks.Last()).size()), 36'000, 400);
}

}  // namespace
