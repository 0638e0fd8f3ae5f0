/*
 * Plays both the service and the clock for an `AccountsClient`. Requests land in `sent`, the test
 * queues replies with `Answer`, and `Wait` moves the time on in frames of 16 milliseconds, so half
 * a minute passes without real waiting. Callbacks leave their names in `heard`, which shows who
 * was answered and in what order. Replacing `game` by another `Start` stands for a new run of the
 * program, with `stored` as all that is left of the last one.
 */
#include "services/accounts/AccountsClient.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>

namespace vorlan::accounts {
namespace {

using namespace std::chrono_literals;

// A service whose answers the test writes itself, in whatever order it likes.
struct Line : AccountsTransport {
    // References, because the client owns this object, while the test reads and fills the lists,
    // also across several clients.
    std::vector<CallMessage>& Sent;
    std::deque<AnswerMessage>& Answers;

    Line(std::vector<CallMessage>& sent, std::deque<AnswerMessage>& answers) : Sent(sent), Answers(answers) {}
    void Send(CallMessage call) override { Sent.push_back(std::move(call)); }
    std::optional<AnswerMessage> Receive() override {
        if (Answers.empty()) return std::nullopt;
        const AnswerMessage answer = Answers.front();
        Answers.pop_front();
        return answer;
    }
};

class AccountsClientTest : public testing::Test {
protected:
    // These three must stay above `game`, whose initializer already uses them.
    std::vector<CallMessage> sent;
    std::deque<AnswerMessage> answers;
    std::vector<KeptChange> stored;
    std::unique_ptr<AccountsClient> game = Start("");
    AccountsClient::TimePoint now{};
    bool hasLine = true;
    std::vector<std::string> heard;

    std::unique_ptr<AccountsClient> Start(const std::string& lastPlayer) {
        auto client = std::make_unique<AccountsClient>(std::make_unique<Line>(sent, answers), "VORLAN", "device");
        client->OpenKeptChanges(lastPlayer, stored, [this](const auto& changes) { stored = changes; });
        return client;
    }
    void Keep(const auto& request) { game->Call(request, {}, {}, Delivery::Kept()); }
    // Time moves before each update, and the default is exactly one frame. A frame takes in
    // answers before it sends, so the next change goes out in the same frame in which the last one
    // is answered.
    void Wait(std::chrono::milliseconds time = 16ms) {
        for (const auto end = now + time; now < end;) {
            now += 16ms;
            game->Update(now, hasLine);
        }
    }
    // `call` is an index into `sent`. The reply is only queued; the client hears it in the next
    // `Wait`.
    void Answer(size_t call, std::string body = "{}", ErrorCode error = ErrorCode::None) {
        answers.push_back({sent.at(call).Number, {error, "no"}, std::move(body)});
    }
    template <class Request>
    void Call(const Request& request, const std::string& name) {
        // A success leaves the bare name, a failure the name and the error code: 1 for an
        // unreadable answer, 2 for no answer, 3 for a session that is over.
        game->Call(
            request, [=, this](const auto&) { heard.push_back(name); },
            [=, this](const Error& error) { heard.push_back(name + " " + std::to_string(int(error.Code))); });
    }
    void LogIn(const std::string& player = "A", const std::string& ticket = "T") {
        game->Call(LoginWithCustomIDRequest{"device", true});
        Wait();
        Answer(sent.size() - 1, R"({"PlayFabId":")" + player + R"(","SessionTicket":")" + ticket + R"("})");
        Wait();
        // Kept changes go out in the second frame above and are cleared here too, so tests see
        // them only when they are repeated ten seconds later.
        sent.clear();
    }
    std::vector<std::string> Operations() {
        std::vector<std::string> names;
        for (const auto& call : sent) names.push_back(call.Operation);
        return names;
    }
};

TEST_F(AccountsClientTest, ChangesGoOutOneByOneAndWhatIsReadMeanwhileIsReadAgain) {
    LogIn();
    Call(GetUserInventoryRequest(), "inventory");
    Wait();
    Call(UpdateUserTitleDisplayNameRequest{"one"}, "first");
    Call(UpdateUserTitleDisplayNameRequest{"two"}, "second");
    Wait();
    EXPECT_THAT(Operations(), testing::ElementsAre("GetUserInventory", "UpdateUserTitleDisplayName"));
    // This read was sent at a count of no changes, and two have been asked for since. It is
    // therefore dropped and asked again once both are answered.
    Answer(0, R"({"VirtualCurrency":{"SC":1}})");  // from before the change
    Wait();
    EXPECT_THAT(heard, testing::IsEmpty());
    Answer(1);
    Wait();
    EXPECT_THAT(sent.back().Body, testing::HasSubstr("two"));
    Answer(2);
    Wait();
    EXPECT_THAT(Operations(), testing::ElementsAre("GetUserInventory", "UpdateUserTitleDisplayName",
                                  "UpdateUserTitleDisplayName", "GetUserInventory"));
    Answer(3);
    // The repeated read has a number of its own, so the old one matches nothing any more.
    Answer(0);  // a late copy
    Wait();
    EXPECT_THAT(heard, testing::ElementsAre("first", "second", "inventory"));
}

TEST_F(AccountsClientTest, ReportsWaitForALineAndNothingWaitsForThem) {
    LogIn();
    for (const char* event : {"first", "second"}) Keep(WritePlayerEventRequest{event, {}});
    Call(UpdateUserTitleDisplayNameRequest{"Nika"}, "name");
    Call(GetUserInventoryRequest(), "inventory");
    Wait();
    // The second event waits for the first, and the inventory for the name; the name waits for
    // neither event.
    ASSERT_THAT(Operations(), testing::ElementsAre("WritePlayerEvent", "UpdateUserTitleDisplayName"));
    Answer(1);
    Wait(32ms);
    Answer(2);
    Wait();
    EXPECT_THAT(heard, testing::ElementsAre("name", "inventory"));

    game = Start("A");
    LogIn();
    Wait(10s);  // until it is sent again
    for (const char* event : {"first", "second"}) {
        EXPECT_THAT(sent.back().Body, testing::HasSubstr(event));
        Answer(sent.size() - 1);
        Wait(32ms);
    }
    // Each event went out once after the clearing: the second was sent as soon as the first was
    // answered.
    EXPECT_EQ(sent.size(), 2u);
    EXPECT_THAT(stored, testing::IsEmpty());
}

TEST_F(AccountsClientTest, AChangeIsSentUnderOneIdUntilItIsAnsweredOrHalfAMinuteIsOver) {
    LogIn();
    Call(UpdateUserTitleDisplayNameRequest{"one"}, "lost");
    Call(GetTitleDataRequest(), "title");
    Wait(35s);
    EXPECT_THAT(heard, testing::UnorderedElementsAre("title 2", "lost 2"));
    // The unanswered read was sent three times as well; what remains are the tries of the change
    // at 0, 10 and 20 seconds.
    std::erase_if(sent, [](const auto& call) { return call.Operation == "GetTitleData"; });
    EXPECT_EQ(sent.size(), 3u);
    EXPECT_TRUE(std::ranges::all_of(sent, [&](const auto& call) { return call.RequestId == sent[0].RequestId; }));

    sent.clear();
    Call(UpdateUserTitleDisplayNameRequest{"two"}, "busy");
    Wait();
    Answer(0, "", ErrorCode::TooManyCalls);
    // The pause after a first refusal is one second, so the repeated call is there to be answered.
    Wait(2s);
    Answer(1);
    Wait();
    EXPECT_EQ(heard.back(), "busy");
}

TEST_F(AccountsClientTest, WhatWaitsForAHopelessChangeFailsWithItAndSoonerWithoutALine) {
    LogIn();
    // With a line the first change is given up after 30 seconds, without one after 3. The rest
    // fail with it, though they were never sent.
    for (const auto patience : {31s, 4s}) {
        heard.clear();
        for (const char* name : {"first", "second"}) Call(UpdateUserTitleDisplayNameRequest{name}, name);
        Call(GetUserInventoryRequest(), "inventory");
        Wait(patience);
        EXPECT_THAT(heard, testing::UnorderedElementsAre("first 2", "second 2", "inventory 2"));
        hasLine = false;
    }
}

TEST_F(AccountsClientTest, WhatIsKeptGoesOutForItsPlayerBeforeHeReadsAnything) {
    Keep(UpdateUserTitleDisplayNameRequest{"first"});  // before anybody is here
    // Takes the place of the first, which hasn't been sent, so only one name goes out after the
    // log-in.
    Keep(UpdateUserTitleDisplayNameRequest{"Nika"});
    LogIn();
    Wait(10s);  // until it is sent again
    EXPECT_THAT(Operations(), testing::ElementsAre("UpdateUserTitleDisplayName"));
    EXPECT_THAT(sent.at(0).Body, testing::HasSubstr("Nika"));
    Call(GetUserInventoryRequest(), "inventory");
    Wait(35s);
    // Only the read fails. The kept change goes on being sent, and its silence is what ends the
    // read.
    EXPECT_THAT(heard, testing::ElementsAre("inventory 2")) << "nobody waits for a service that is away";
    EXPECT_TRUE(game->IsSilent());
    const std::string id = sent.at(0).RequestId;
    EXPECT_TRUE(std::ranges::all_of(sent, [&](const auto& call) { return call.RequestId == id; }));

    game = Start("A");
    LogIn("B", "other");
    Wait(20s);
    // The change in the store is A's, so B's log-in doesn't send it.
    EXPECT_THAT(sent, testing::IsEmpty());
    Keep(UpdateUserTitleDisplayNameRequest{"Mara"});
    Wait();
    Answer(0);
    LogIn();
    Call(GetUserInventoryRequest(), "inventory");
    Wait(10s);
    // The inventory isn't among them yet, as it waits for the change, which still has the id from
    // the earlier run.
    ASSERT_EQ(sent.size(), 1u);
    EXPECT_EQ(sent.at(0).RequestId, id);
    Answer(0);
    Wait(32ms);
    EXPECT_EQ(sent.back().Operation, "GetUserInventory");
    EXPECT_THAT(stored, testing::IsEmpty());
}

TEST_F(AccountsClientTest, ARefusedConnectionIsTriedEveryFiveSeconds) {
    LogIn();
    Keep(UpdateUserTitleDisplayNameRequest{"one"});
    for (size_t answered = 0, second = 0; second < 60; ++second) {
        Wait(1s);
        for (; answered < sent.size(); ++answered) Answer(answered, "", ErrorCode::Unavailable);
    }
    // The pauses grow from one second to five, and each answer comes up to a second late, which
    // leaves room for about a dozen tries in a minute.
    EXPECT_THAT(sent.size(), testing::AllOf(testing::Ge(10u), testing::Le(14u)));
}

// A match isn't judged yet, say.
TEST_F(AccountsClientTest, WhatTheServiceCantDoYetHoldsNobodyBack) {
    LogIn();
    Keep(ExecuteCloudScriptRequest{.FunctionName = "UpdateEloRating"});
    Wait();
    // For a kept script call this answer means postponed: it gives up its place in the queue of
    // changes, so the name and then the inventory can pass.
    Answer(0, "", ErrorCode::TooManyCalls);
    Wait();
    Call(UpdateUserTitleDisplayNameRequest{"one"}, "name");
    Call(GetUserInventoryRequest(), "inventory");
    Wait();
    Answer(1);
    Wait(32ms);
    Answer(2);
    Wait();
    EXPECT_THAT(heard, testing::ElementsAre("name", "inventory"));
    Wait(5s);
    // Nothing else was left to send, so the last call is the postponed one again, under its old
    // id.
    EXPECT_EQ(sent.back().RequestId, sent.front().RequestId);
}

TEST_F(AccountsClientTest, ATicketThatHasRunOutIsRenewedForTheSamePlayer) {
    LogIn();
    Call(GetUserInventoryRequest(), "inventory");
    Wait();
    Answer(0, "", ErrorCode::NotLoggedIn);
    Wait();
    EXPECT_THAT(sent.at(1).Body, testing::HasSubstr("\"CreateAccount\":false"));
    Answer(1, R"({"PlayFabId":"A","SessionTicket":"new"})");
    Wait(32ms);
    EXPECT_EQ(sent.at(2).Ticket, "new");
    Answer(2, "", ErrorCode::NotLoggedIn);
    Wait();
    // The device now leads to B, so A's question isn't asked with that ticket but fails, and
    // nobody is logged in.
    Answer(3, R"({"PlayFabId":"B","SessionTicket":"other"})");
    Wait(32ms);
    EXPECT_THAT(heard, testing::ElementsAre("inventory 3"));
    EXPECT_FALSE(game->IsClientLoggedIn());
}

// A page may be gone by the time its question fails.
TEST_F(AccountsClientTest, WhoThrowsWhenTheSessionIsOverKeepsNobodyElseFromHearing) {
    LogIn();
    game->Call(GetUserInventoryRequest(), {}, [](const Error&) { throw std::logic_error("gone"); });
    Call(GetUserInventoryRequest(), "inventory");
    Wait();
    for (size_t call : {0, 1}) Answer(call, "", ErrorCode::NotLoggedIn);
    Wait();
    // Both calls wait for this one renewal, so its failure puts two entries into the queue of
    // failures. The first callback throws out of `Update`; the second is called in the next frame.
    Answer(2, "", ErrorCode::AccountNotFound);
    EXPECT_THROW(Wait(), std::logic_error);
    Wait();
    EXPECT_THAT(heard, testing::ElementsAre("inventory 3"));
}

TEST_F(AccountsClientTest, WhoLogsInMeanwhileIsntAskedForWhatAnotherWanted) {
    LogIn();
    int sessionsEnded = 0;
    game->OnSessionEnded = [&] { ++sessionsEnded; };
    Call(GetUserInventoryRequest(), "inventory");
    game->Call(LoginWithPlayFabRequest{"Guest", "secret"});
    Wait();
    // Asks for a renewal, which waits in turn behind the guest's log-in and goes out only when
    // that is answered.
    Answer(0, "", ErrorCode::NotLoggedIn);
    Wait();
    Answer(1, R"({"PlayFabId":"B","SessionTicket":"other"})");
    Wait(32ms);
    // By now the ticket is no longer the refused one, so this result changes nothing for B.
    Answer(2, R"({"PlayFabId":"A","SessionTicket":"new"})");  // the device is still A's
    Wait(32ms);
    EXPECT_THAT(heard, testing::ElementsAre("inventory 3"));
    EXPECT_EQ(sent.size(), 3u);
    EXPECT_EQ(game->PlayFabId(), "B");
    EXPECT_EQ(sessionsEnded, 0);
}

TEST_F(AccountsClientTest, NobodyIsAnsweredInsideTheCall) {
    game->Call(GetTitleDataRequest(), [this](const auto&) {
        Call(GetTitleDataRequest(), "inner");
        heard.push_back("outer");
    });
    Wait();
    Answer(0);
    Wait();
    // A body that can't be read reaches the caller as an error, not as an empty result.
    Answer(1, "nonsense");
    Wait();
    EXPECT_THAT(heard, testing::ElementsAre("outer", "inner 1"));
}

}  // namespace
}  // namespace vorlan::accounts
