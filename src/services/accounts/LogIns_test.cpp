/*
 * Tries out logging in through the whole service: with names and passwords, under a crowd of
 * callers, with a forgotten password and with tokens of outside providers. Each test drives the
 * fixture's `accounts` as clients would, mostly through `Player`, whose `Call` expects success and
 * whose `ErrorOf` gives the error code. Tests that need a postman or verifiers put them into
 * `settings` and call `Restart` before they count on them. The steps of a test build on each
 * other: limits, links and passwords left by one decide what the next one gets.
 */
#include "base/Log.h"
#include "services/accounts/AccountsFixture.h"

#include <atomic>
#include <thread>

namespace vorlan::accounts {
namespace {

using namespace std::chrono_literals;

using LogInsTest = AccountsFixture;

TEST_F(LogInsTest, ANameAndAPasswordOpenTheAccountOnAnyDevice) {
    Player player = LogIn("one");
    const auto add = [](std::string name, std::string password, std::string email) {
        return AddUsernamePasswordRequest{name, password, email};
    };
    // Each of these breaks one rule and keeps the others, so the code tells which check has
    // refused it.
    EXPECT_EQ(player.ErrorOf(add("n", "secret!", "a@b.cd")), ErrorCode::InvalidUsername);
    EXPECT_EQ(player.ErrorOf(add("Nika", "short", "a@b.cd")), ErrorCode::InvalidPassword);
    EXPECT_EQ(player.ErrorOf(add("Nika", "secret!", "nowhere")), ErrorCode::InvalidEmailAddress);
    EXPECT_EQ(player.ErrorOf(add("Nika", "secret!", "a@b.cd")), ErrorCode::None);
    EXPECT_EQ(player.ErrorOf(add("Nika", "secret!", "a@b.cd")), ErrorCode::None) << "the answer may have been lost";
    // The account has this name, but the password doesn't fit, so it is no repetition and is
    // refused as a second username.
    EXPECT_EQ(player.ErrorOf(add("Nika", "another", "a@b.cd")), ErrorCode::UsernameNotAvailable);
    Player other = LogIn("two");
    // The names differ from Nika's in case alone, here and in the address below.
    EXPECT_EQ(other.ErrorOf(add("nika", "secret!", "c@d.ef")), ErrorCode::UsernameNotAvailable);
    EXPECT_EQ(other.ErrorOf(add("Mara", "secret!", "A@b.cd")), ErrorCode::EmailAddressNotAvailable);

    // Has neither an id nor a ticket, as a client before its log-in.
    Player nobody{accounts.get(), "", ""};
    for (const char* name : {"NIKA", "A@b.cd"})
        EXPECT_EQ(nobody.Call(LoginWithPlayFabRequest{name, "secret!"}).PlayFabId, player.Id) << name;
    EXPECT_EQ(nobody.ErrorOf(LoginWithPlayFabRequest{"Nobody", "secret!"}), ErrorCode::AccountNotFound);
    const auto guess = [&](const std::string& password) {
        return nobody.ErrorOf(LoginWithPlayFabRequest{"Nika", password});
    };
    // The first of these costs a try and the other four are given back, so the right password
    // still gets through.
    for (int i = 0; i < 5; ++i) EXPECT_EQ(guess("the same"), ErrorCode::InvalidUsernameOrPassword);
    EXPECT_EQ(guess("secret!"), ErrorCode::None) << "the game had only repeated one call";
    // The success above has wiped out the failures. Five different passwords now use up all five
    // tries.
    for (int i = 0; i < 5; ++i) EXPECT_EQ(guess(std::to_string(i)), ErrorCode::InvalidUsernameOrPassword);
    // The limit is asked before the password is looked at, so even the right one is refused from
    // this address.
    EXPECT_EQ(guess("secret!"), ErrorCode::General) << "he goes through them all";
    // Failures are counted for each address by itself, so the owner gets in from his while the
    // guesser has to wait.
    EXPECT_EQ(
        accounts->Handle({0, "LoginWithPlayFab", "", "", R"({"Username":"Nika","Password":"secret!"})"}, "the owner's")
            .Error.Code,
        ErrorCode::None);

    // The last way in stays.
    for (int i = 0; i < 2; ++i) player.Call(UnlinkCustomIDRequest{"device one"});
    // The player above could give up his device, even twice, because his username leads in. This
    // one has nothing but the device.
    EXPECT_EQ(other.ErrorOf(UnlinkCustomIDRequest{"device two"}), ErrorCode::General);
    // The row had been deleted before the error was thrown: finding the same account shows that
    // this was undone.
    EXPECT_EQ(LogIn("two").Id, other.Id);
}

// More keep hashing busy than may wait for it, some of them from one address.
TEST_F(LogInsTest, NobodyKeepsOthersFromLoggingIn) {
    LogIn("one").Call(AddUsernamePasswordRequest{"Nika", "secret!", "a@b.cd"});
    // Calls `Handle` directly, as the address has to differ from caller to caller.
    const auto logIn = [this](const char* password, const std::string& address) {
        const std::string body = ToJsonText(LoginWithPlayFabRequest{"Nika", password});
        return accounts->Handle({0, "LoginWithPlayFab", "", "", body}, address).Error.Code;
    };
    std::atomic<bool> isOver = false;
    // Counts the calls that got a verdict on the password and those turned away because too many
    // were waiting.
    std::atomic<int> judged = 0, unjudged = 0;
    std::vector<std::thread> crowd;
    // Fourteen threads share ten addresses, so places 0 to 3 have two callers each and the others
    // one.
    for (int i = 0; i < 14; ++i)
        crowd.emplace_back([&, address = "crowded place " + std::to_string(i % 10)] {
            for (; !isOver; std::this_thread::sleep_for(1ms))
                ++(logIn("secret!", address) == ErrorCode::TooManyCalls ? unjudged : judged);
        });
    while (judged < 12 || unjudged < 100) std::this_thread::sleep_for(1ms);  // all of them have had a turn
    // The crowd is still busy here. Each home is a new address, and none of them may be turned
    // away.
    for (int i = 0; i < 4; ++i) EXPECT_EQ(logIn("secret!", "home " + std::to_string(i)), ErrorCode::None);
    isOver = true;
    // They use variables of this test and have to end before it does; a `std::thread` that nobody
    // joined would end the program.
    for (std::thread& each : crowd) each.join();
    // If calls that were turned away counted as wrong passwords, this address would have none of
    // its five tries left.
    EXPECT_EQ(logIn("secret!", "crowded place 0"), ErrorCode::None) << "a try that nobody judged is no wrong password";
}

TEST_F(LogInsTest, AForgottenPasswordIsReplacedOnceByWhoeverReadsTheLetter) {
    Player player = LogIn("one");
    EXPECT_EQ(player.ErrorOf(SendAccountRecoveryEmailRequest{"a@b.cd"}), ErrorCode::General) << "without a mail server";
    std::string to, letter;
    int letters = 0;
    settings.Address = "https://vorlan.example/";  // as browsers show it
    // Plays the mail server: it fails for the first letter and works from the second on, keeping
    // what it was given.
    settings.Postman = [&](const std::string& whom, const std::string&, const std::string& text) {
        to = whom, letter = text;
        const bool hasWorked = ++letters > 1;
        // It takes a while, and he presses once more.
        if (hasWorked) Player{accounts.get(), "", ""}.Call(SendAccountRecoveryEmailRequest{"a@b.cd"});
        return hasWorked;
    };
    // The settings take effect with the restart, so the player logs in anew.
    Restart();
    player = LogIn("one");
    player.Call(AddUsernamePasswordRequest{"Nika", "forgotten", "a@b.cd"});
    Player nobody{accounts.get(), "", ""};
    // Four wrong addresses in a row must not use up what the right one needs afterwards.
    for (const char* typo : {"b@b.cd", "c@b.cd", "d@b.cd", "e@b.cd"})  // a whole school asks from one network
        EXPECT_EQ(nobody.ErrorOf(SendAccountRecoveryEmailRequest{typo}), ErrorCode::AccountNotFound);
    EXPECT_EQ(nobody.ErrorOf(SendAccountRecoveryEmailRequest{"A@b.cd"}), ErrorCode::General)
        << "the mail server is away";
    // The first of these sends the second letter, and during that the postman asks once more by
    // himself. Neither that call nor the three that follow may send another, so the count stays at
    // 2.
    for (int tries = 0; tries < 4; ++tries) nobody.Call(SendAccountRecoveryEmailRequest{"A@b.cd"});
    EXPECT_EQ(letters, 2) << "whoever has lost the answer asks again";
    EXPECT_EQ(to, "a@b.cd");

    const size_t link = letter.find("https://vorlan.example/");
    // The address has 23 characters with its last slash. Skipping 22 keeps that slash, so the path
    // begins with "/password". The link ends where its line does, at the "\r".
    const std::string path = letter.substr(link + 22, letter.find('\r', link) - link - 22);
    EXPECT_THAT(path, testing::StartsWith("/password?"));
    // Keeps "code=" in front, as the form below sends it; `substr(5)` takes it off where the bare
    // code is wanted.
    const std::string code = path.substr(path.find("code="));
    EXPECT_THAT(accounts->AnswerPasswordPage({"GET", path}).Body, testing::HasSubstr(code.substr(5)));
    // The code decodes to a quote and a bracket, which would end an attribute in HTML. The page
    // has to refuse it.
    EXPECT_EQ(accounts->AnswerPasswordPage({"GET", "/password?code=%22%3E"}).Status, 400);
    EXPECT_EQ(accounts->AnswerPasswordPage({"POST", "/password", "code=00&password=new+one%21"}).Status, 400);

    // So many log in meanwhile that it may have to be tried again.
    std::atomic<bool> isSet = false;
    // A `std::jthread` joins when it is destroyed, so clearing the vector further down waits for
    // all of them.
    std::vector<std::jthread> others;
    for (int other = 0; other < 12; ++other)
        others.emplace_back([&, other] {
            // The address changes with every guess, so the limit on wrong passwords never stops
            // them and each one asks for a hash.
            for (int guess = 0; !isSet; ++guess, std::this_thread::sleep_for(1ms))
                accounts->Handle({0, "LoginWithPlayFab", "", "", R"({"Username":"Nika","Password":"guess"})"},
                    std::to_string(other) + " " + std::to_string(guess));
        });
    // 503 means that it was too busy to hash. The code has to survive that, or trying again would
    // fail for good.
    int status = 503;
    while (status == 503)
        status = accounts->AnswerPasswordPage({"POST", "/password", code + "&password=new+one%21"}).Status;
    isSet = true;
    others.clear();
    EXPECT_EQ(status, 200);
    // The new password ends the sessions that were open before.
    EXPECT_EQ(player.ErrorOf(GetUserInventoryRequest()), ErrorCode::NotLoggedIn);
    // A session begun with the new password. It shows below whether pressing the button again does
    // anything.
    Player back{accounts.get(), player.Id, nobody.Call(LoginWithPlayFabRequest{"nika", "new one!"}).SessionTicket};
    const auto pressAgain = [&](const std::string& password) {
        return accounts->AnswerPasswordPage({"POST", "/password", code + "&password=" + password}).Status;
    };
    EXPECT_EQ(pressAgain("new+one%21"), 200) << "browsers show the last answer";
    EXPECT_EQ(back.ErrorOf(GetUserInventoryRequest()), ErrorCode::None) << "nothing has happened once more";
    // A used code still answers for the password that it has set, but can't set another.
    EXPECT_EQ(pressAgain("another"), 400);
    clock.Advance(11min);
    EXPECT_EQ(pressAgain("new+one%21"), 400) << "it tells nobody for long whether he guesses right";
    // The device leads to a new account now, so the links went together with the old password.
    EXPECT_NE(LogIn("one").Id, player.Id) << "a thief's device may be linked, too";
}

TEST_F(LogInsTest, AnotherServicesWordOpensTheAccountThatItWasLinkedTo) {
    Player player = LogIn("one"), other = LogIn("two");
    // Without a verifier for Steam both linking and logging in are refused, even though the token
    // is one that the verifier below accepts.
    EXPECT_EQ(player.ErrorOf(LinkSteamAccountRequest{"ticket of Nika"}), ErrorCode::General) << "without a verifier";
    EXPECT_EQ(player.ErrorOf(LoginWithSteamRequest{"ticket of Nika"}), ErrorCode::General);
    // A token is good when it begins with "ticket of ", which has 10 characters; the rest is the
    // subject, so "ticket of Nika" stands for "Nika".
    const auto verify = [](const std::string& token) {
        if (!token.starts_with("ticket of ")) throw Error{ErrorCode::General, "forged"};
        return token.substr(10);
    };
    // Accepts each token once, like a code that is used up by redeeming it. The set is behind a
    // shared pointer, so that copies of this function remember the same tokens.
    const auto verifyOnce = [known = std::make_shared<std::set<std::string>>()](const std::string& token) {
        if (!known->insert(token).second) throw Error{ErrorCode::General, "used before"};
        return token;
    };
    settings.Verifiers = {{"steam", verify}, {"facebook", verify}, {"google", verifyOnce}};
    Restart();
    player = LogIn("one"), other = LogIn("two");
    // The ticket is good, but nobody has linked it and the request doesn't ask for a new account.
    EXPECT_EQ(player.ErrorOf(LoginWithSteamRequest{"ticket of Nika"}), ErrorCode::AccountNotFound);
    player.Call(LinkSteamAccountRequest{"ticket of Nika"});
    // The bare subject is no token: knowing somebody's id there isn't enough.
    EXPECT_EQ(player.ErrorOf(LinkSteamAccountRequest{"Nika"}), ErrorCode::General);
    // Who calls doesn't matter for a log-in: the ticket decides, and it leads to the first player.
    EXPECT_EQ(other.Call(LoginWithSteamRequest{"ticket of Nika"}).PlayFabId, player.Id);
    EXPECT_EQ(player.Call(GetAccountInfoRequest()).AccountInfo.SteamInfo->SteamId, "Nika");

    EXPECT_EQ(other.ErrorOf(LinkSteamAccountRequest{"ticket of Nika"}), ErrorCode::General) << "it is somebody else's";
    other.Call(LinkSteamAccountRequest{.SteamTicket = "ticket of Nika", .ForceLink = true});
    // The forced link has moved the identity, so the ticket now opens the other account.
    EXPECT_EQ(player.Call(LoginWithSteamRequest{"ticket of Nika"}).PlayFabId, other.Id);
    other.Call(UnlinkSteamAccountRequest());
    EXPECT_EQ(player.ErrorOf(LoginWithSteamRequest{"ticket of Nika"}), ErrorCode::AccountNotFound);
    // The verifier is the same as for Steam, but this subject was never linked, and the request
    // asks for a new account.
    EXPECT_EQ(player.Call(LoginWithFacebookRequest{"ticket of Mara", true}).NewlyCreated, true);

    // Both calls carry the same second argument. The verifier would refuse the token the second
    // time, so the repetition has to be answered without asking it again.
    for (int tries = 0; tries < 2; ++tries) player.Call(LinkGoogleAccountRequest{"Nika"}, "the answer was lost");
    // Sent as a new request, the same token reaches the verifier and is refused as used.
    EXPECT_EQ(player.ErrorOf(LinkGoogleAccountRequest{"Nika"}), ErrorCode::General);
}

}  // namespace
}  // namespace vorlan::accounts
