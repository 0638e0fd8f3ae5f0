/*
 * Drives FrameRequests on a clock of its own: Pass moves time in quarter seconds and sorts the
 * calls of each Update into members asked and frames told, while Answer or Hear plays the
 * witnesses. What is due after a limit happens at the next step, so a silent witness is followed
 * 3.25 s after he was asked.
 */
#include "services/rooms/FrameRequests.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace vorlan;

namespace {

// Members 1 to 3 may know the frame, and are asked in this order.
struct FrameRequestsTest : testing::Test {
    FrameRequests requests;
    double now = 100;
    std::vector<int> witnesses{1, 2, 3};
    std::vector<int> asked;                      // in the order in which they were
    std::map<int, std::vector<uint8_t>> frames;  // that members were told, by their numbers

    void Pass(double seconds) {
        for (const double end = now + seconds; now < end;) {
            now += 0.25;
            for (const FrameRequests::Call& call : requests.Update(now, witnesses)) Take(call);
        }
    }
    void Take(const FrameRequests::Call& call) {
        if (call.What.Name == SnapshotChunk::AskCall) return asked.push_back(call.Actor);
        EXPECT_EQ(call.What.Caller, call.Actor) << "he has asked himself";
        const std::optional<SnapshotChunk> piece = ReadSnapshotChunk(call.What.Arguments);
        ASSERT_TRUE(piece);
        // Pieces are joined as they come, so a frame delivered twice would have 200,000 bytes and
        // fail the comparisons.
        frames[call.Actor].insert(frames[call.Actor].end(), piece->Data.begin(), piece->Data.end());
    }
    void Ask(int caller, std::shared_future<PackedFrame> referees = {}) {
        requests.Add(caller, caller, std::move(referees), now);
    }
    // All bytes have the same value, so a delivered frame shows who told it: a member by his
    // number, or the referee by 100.
    static PackedFrame FrameOf(uint8_t content) { return ToMessages({7, std::vector<uint8_t>(100'000, content)}); }
    void Answer(int member) {
        for (const std::vector<uint8_t>& piece : FrameOf(uint8_t(member))) requests.Hear(member, piece, now);
    }
};

TEST_F(FrameRequestsTest, WhoeverSaysNothingIsFollowedByTheNext) {
    Ask(9);
    Pass(1);
    Answer(2);  // unasked
    Pass(3);
    EXPECT_THAT(asked, testing::ElementsAre(1, 2));
    requests.Hear(2, FrameOf(2).front(), now);
    Pass(2.5);
    EXPECT_THAT(asked, testing::ElementsAre(1, 2)) << "he is at it";
    Pass(1);
    requests.Hear(3, FrameOf(3).back(), now);  // the rest is missing
    Pass(0.25);
    EXPECT_THAT(asked, testing::ElementsAre(1, 2, 3, 1));
    EXPECT_TRUE(frames.empty());
    Answer(1);
    Pass(10);
    EXPECT_EQ(frames.at(9), std::vector<uint8_t>(100'000, 1));
    EXPECT_EQ(asked.size(), 4u);
}

TEST_F(FrameRequestsTest, WhoeverHasLeftIsAskedNothing) {
    Ask(9);
    Pass(0.25);
    witnesses = {1, 3};
    // The request has already copied 1, 2, 3, so changing the witnesses alone would still lead it
    // to 2.
    requests.Forget(2);
    Pass(3.25);
    EXPECT_THAT(asked, testing::ElementsAre(1, 3));
}

TEST_F(FrameRequestsTest, OneAnswerServesAllWhoAsk) {
    for (int caller = 10; caller < 30; ++caller) Ask(caller);
    Pass(1);
    Answer(1);
    Pass(1);
    // Told at 101, the testimony is kept until 104, so this late caller gets it at 102.25 without
    // another call.
    Ask(30);
    Pass(1);
    EXPECT_EQ(frames.size(), 21u);
    EXPECT_EQ(asked.size(), 1u);
}

TEST_F(FrameRequestsTest, WhoeverHasToldAFalseFrameIsAskedAgainAfterAllOthers) {
    witnesses = {1, 2, 9};
    // For the third request both 1 and 2 are spent for caller 9, and 1, whose turn was longer ago,
    // comes first.
    for (const int expected : {1, 2, 1}) {
        Ask(9);
        Pass(0.25);
        EXPECT_EQ(asked.back(), expected);
        Answer(expected);
        Pass(5);
    }
    witnesses = {1, 9};
    Ask(9);
    Pass(0.25);
    EXPECT_EQ(asked.back(), 1);
    Pass(3.5);
    EXPECT_EQ(asked.back(), 9) << "his own game may still know";
}

// His game leaves the room when it can't play the frame.
TEST_F(FrameRequestsTest, TwoLiarsKeepNobodyFromComingBack) {
    for (const int expected : {1, 2, 3}) {
        Ask(9);
        Pass(0.25);
        EXPECT_EQ(asked.back(), expected);
        Answer(expected);
        Pass(5);
        requests.Forget(9);
    }
}

// No game waits for longer than 15 s, but its player may try again.
TEST_F(FrameRequestsTest, HoweverManySayNothingTheOthersAreAskedNextTime) {
    // At one witness every 3.25 s caller 8 gets to 5 of the 7 in 15 s. The silent ones are spent
    // for everybody, so caller 9 goes on from there.
    witnesses = {1, 2, 3, 4, 5, 6, 7};
    for (const int caller : {8, 9}) {
        Ask(caller);
        Pass(15);
        requests.Forget(caller);
    }
    EXPECT_THAT(asked, testing::IsSupersetOf(witnesses));
}

TEST_F(FrameRequestsTest, WhoeverTellsItBitByBitIsFollowedByTheNext) {
    Ask(9);
    Pass(0.25);
    for (int i = 0; i < 12; ++i) {
        // Each piece renews the 3 s of patience, and 12 are fewer than the 50 allowed, so it is
        // the limit of 10 s that ends his turn.
        requests.Hear(1, ToMessage({7, 100'000, false, {1}}), now);
        Pass(1);
    }
    EXPECT_THAT(asked, testing::Contains(2));
}

TEST_F(FrameRequestsTest, MembersAnswerWhenTheRefereeCantOrTakesLong) {
    std::promise<PackedFrame> failed, slow, slowest;
    Ask(7, failed.get_future());
    // An empty frame means that the referee can't tell it, so a member is asked in the next Update
    // and not after 3 s.
    failed.set_value({});
    Pass(0.25);
    EXPECT_EQ(asked.size(), 1u);
    requests.Forget(7);
    requests.Forget(1);
    Ask(8, slow.get_future());
    Ask(9, slowest.get_future());
    Pass(2.5);
    EXPECT_EQ(asked.size(), 1u);
    Pass(1);
    EXPECT_EQ(asked.size(), 2u);
    slow.set_value(FrameOf(100));
    Pass(0.25);
    Answer(1);
    Pass(0.25);
    EXPECT_EQ(frames.at(8), std::vector<uint8_t>(100'000, 100));
    EXPECT_EQ(frames.at(9), std::vector<uint8_t>(100'000, 1));
    EXPECT_FALSE(frames.contains(7)) << "he has left";
}

}  // namespace
