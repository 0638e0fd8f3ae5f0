/*
 * Runs a local TLS server as the board and sends it feedback through the accounts service, first
 * while it fails and then while it works. It checks which cards arrive, how their text is ordered,
 * and that the log tells the refusal but not the key.
 */
#include "services/accounts/CardBoard.h"

#include "base/Log.h"
#include "net/HttpServer.h"
#include "services/accounts/AccountsFixture.h"

namespace vorlan::accounts {
namespace {

using CardBoardTest = AccountsFixture;

TEST_F(CardBoardTest, WhatPlayersSayGoesToTheListsThatAreThereAndItsKeyIsNeverTold) {
    const LogCapture log;
    int status = 0;
    std::vector<std::string> cards;
    const HttpServer board({.Key = LoadTlsKey(folder)}, [&](const HttpRequest& request) -> HttpAnswer {
        const auto card = boost::json::parse(request.Body).as_object();
        const auto text = [&](const char* key) { return std::string(card.at(key).as_string()); };
        if (text("idList") == "5f0") return {401, "", "text/plain"};
        if (status == 200) cards.push_back(text("idList") + "/" + text("desc"));
        return {status, "", "text/plain"};
    });
    const std::string address =
        "https://localhost:" + std::to_string(board.Port()) + "/cards?key=secret#" + LoadTlsKey(folder).Fingerprint;
    settings.Board = CardBoard(address, {{"Locked", "5f0"}, {"Reviews", "5f1"}, {"Review Fights (FB)", "5f2"}});
    Restart();
    Player player = LogIn("one");
    // Two of these names aren't in the map, so no card may come of them, and "Locked" is answered
    // with 401.
    for (const char* list : {"Locked", "Reviews", "Review Menus (FB)", "5f3", "Review Fights (FB)"})
        player.Call(SendFeedbackRequest{"Feedback", list, {{"Second", 1, {"b"}}, {"First", 0, {"a"}}}});
    status = 500;
    accounts->DoChores();
    EXPECT_THAT(cards, testing::IsEmpty());
    // What met the 500 is tried again only in a later round of chores.
    clock.Advance(std::chrono::minutes(11));
    status = 200;
    accounts->DoChores();
    // The slash is the one the server puts between list and text.
    const std::string text = "/**First**\na\n**Second**\nb\n";
    EXPECT_THAT(cards, testing::UnorderedElementsAre("5f1" + text, "5f2" + text));
    EXPECT_THAT(log.text, testing::HasSubstr("it said 401"));
    EXPECT_THAT(log.text, testing::Not(testing::HasSubstr("secret")));
}

}  // namespace
}  // namespace vorlan::accounts
