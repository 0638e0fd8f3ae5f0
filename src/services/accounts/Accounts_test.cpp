/*
 * Runs the accounts service against a real SQLite file and a clock that tests move by hand, and
 * checks what players, rooms and operators get to see. Players made by LogIn send typed requests
 * and get back a result, a thrown Error or, through ErrorOf, its code. Ranked matches come in from
 * the other side: Begin and End are called on the service itself, as a room would, and the
 * player's own claims are then measured against them. ChangeDatabase alters the same file over a
 * connection of its own, which is how bans and failures are staged. A Player keeps a pointer to
 * the service, so after Restart or accounts.reset() a test has to log in again before it calls
 * anything.
 */
#include "base/Files.h"
#include "base/Log.h"
#include "services/accounts/AccountsFixture.h"
#include "services/accounts/EmbeddedAccounts.h"

#include <fcntl.h>
#include <sys/resource.h>
#include <unistd.h>

#include <csignal>
#include <thread>

namespace vorlan::accounts {
namespace {

using namespace std::chrono_literals;

// Adds nothing to the fixture; GoogleTest names the suite after the class given to TEST_F, and
// this gives these tests a name of their own.
class AccountsTest : public AccountsFixture {};

TEST_F(AccountsTest, ADeviceFindsItsAccountAgainAfterARestart) {
    Player first = LogIn("one"), other = LogIn("two");
    EXPECT_NE(first.Id, other.Id);
    // The line break is sent on purpose: the name is read back below as "Nika", so it is cleaned
    // before it is stored.
    first.Call(UpdateUserTitleDisplayNameRequest{"Nika\n"});
    // From here on "first" and "other" point to a service that is gone. Their ids may still be
    // read, but calls need a new login.
    Restart();
    EXPECT_EQ(LogIn("one").Id, first.Id);
    // A call without operation, ticket or body is answered with an error, not an exception, and
    // the missing ticket is what gets reported.
    EXPECT_EQ(accounts->Handle({}).Error.Code, ErrorCode::NotLoggedIn);
    const Player again = LogIn("one");
    // "again" is const, so the call is made on a copy, which carries the same id and ticket.
    EXPECT_EQ(Player(again).Call(GetAccountInfoRequest()).AccountInfo.TitleInfo.DisplayName, "Nika");
    // With false for creating an account, an unknown device gets an error instead of a new
    // account.
    EXPECT_EQ(LogIn("one").ErrorOf(LoginWithCustomIDRequest{"device nobody", false}), ErrorCode::AccountNotFound);
}

TEST_F(AccountsTest, ATicketOpensItsAccountAloneAndForThirtyDays) {
    Player player = LogIn("one");
    // The fourth ticket is the hard one: its first 18 characters belong to one valid ticket and
    // the rest to another, so both parts exist but not together. The last is a valid ticket with
    // one character too many, which must not be cut off and accepted.
    for (const std::string& wrong : {std::string(), std::string("nonsense"), std::string(5000, '1'),
             LogIn("two").Ticket.substr(0, 18) + player.Ticket.substr(18), player.Ticket + "0"})
        EXPECT_EQ((Player{accounts.get(), player.Id, wrong}.ErrorOf(GetUserInventoryRequest())), ErrorCode::NotLoggedIn)
            << wrong.substr(0, 80);
    // The thirty days count from the last use, not from the login. Calls on day 29 and day 58 both
    // succeed, though day 58 is long past thirty days after the login; then 31 days without a call
    // end the ticket.
    clock.Advance(29 * 24h);
    EXPECT_EQ(player.ErrorOf(GetUserInventoryRequest()), ErrorCode::None);
    clock.Advance(29 * 24h);
    EXPECT_EQ(player.ErrorOf(GetUserInventoryRequest()), ErrorCode::None);
    clock.Advance(31 * 24h);
    EXPECT_EQ(player.ErrorOf(GetUserInventoryRequest()), ErrorCode::NotLoggedIn);
}

TEST_F(AccountsTest, ABanEndsTheSessionUntilItIsLifted) {
    Player player = LogIn("one");
    // The service isn't told of the change and has to find it in the database at the next call,
    // with a ticket that was good a moment ago.
    ChangeDatabase("UPDATE player SET banned = 1 WHERE id = '" + player.Id + "'");
    EXPECT_EQ(player.ErrorOf(GetUserInventoryRequest()), ErrorCode::NotLoggedIn);
    EXPECT_EQ(player.ErrorOf(GetPhotonAuthenticationTokenRequest()), ErrorCode::NotLoggedIn);
    // Only the login tells the player that he is banned; calls with his ticket just say that he
    // isn't logged in.
    EXPECT_EQ(player.ErrorOf(LoginWithCustomIDRequest{"device one", true}), ErrorCode::AccountBanned);
    ChangeDatabase("UPDATE player SET banned = 0");
    // The old ticket works again without a new login, so a ban suspends a session and doesn't
    // delete it.
    EXPECT_EQ(player.ErrorOf(GetUserInventoryRequest()), ErrorCode::None);
}

TEST_F(AccountsTest, ADatabaseInTroubleEndsNothingAndTellsNoSecrets) {
    // Made before the failures, so that what the service logs about them can be examined.
    const LogCapture log;
    Player player = LogIn("one");
    // RAISE(ABORT) makes SQLite refuse any update of the email column, while reads and other
    // writes go on working. That lets the login pass and stops the registration halfway.
    ChangeDatabase("CREATE TRIGGER full BEFORE UPDATE OF email ON player BEGIN SELECT RAISE(ABORT, 'full'); END");
    EXPECT_EQ(player.ErrorOf(AddUsernamePasswordRequest{"Nika", "secret!", "a@b.cd"}), ErrorCode::Unavailable);
    EXPECT_THAT(log.text, testing::HasSubstr("AddUsernamePassword failed"));
    // Encoded Argon2 hashes begin with "$argon2". A failed statement may be logged, but not the
    // password hash that was to be written with it.
    EXPECT_THAT(log.text, testing::Not(testing::HasSubstr("$argon2")));
    // Chores have no caller who could be given an error, so a missing table has to end in the log
    // and not in an exception that leaves DoChores.
    ChangeDatabase("DROP TABLE answered_request");
    accounts->DoChores();
    EXPECT_THAT(log.text, testing::HasSubstr("Tidying up failed"));
}

TEST_F(AccountsTest, AGameOpensItsOwnOnceTheyCanBeOpened) {
    const LogCapture log;
    // SQLite creates a missing file but not a missing folder, so this path can't be opened until
    // the folder "later" exists.
    settings.Database = (folder / "later" / "accounts.sqlite").string();
    EmbeddedAccounts own(settings, clock);
    // Send doesn't wait, so the answer is polled for each millisecond. The loop has no time limit:
    // an answer that never came would hang the test, which is why a failure to open must be
    // answered as well.
    const auto logIn = [&] {
        own.Send({.Operation = "LoginWithCustomID", .Body = R"({"CustomId":"device one","CreateAccount":true})"});
        for (;; std::this_thread::sleep_for(1ms))
            if (const auto answer = own.Receive()) return answer->Error.Code;
    };
    EXPECT_EQ(logIn(), ErrorCode::General);
    std::filesystem::create_directories(folder / "later");
    // The same object succeeds now, so it tries again to open the database at a later call instead
    // of remembering the first failure.
    EXPECT_EQ(logIn(), ErrorCode::None);
}

TEST_F(AccountsTest, AGameBeginsAnewWhenItsOwnAreBroken) {
    const LogCapture log;
    // The fixture's service has to let go of the file before it is overwritten, or it would go on
    // using it.
    accounts.reset();
    // Plain text in place of a database: the file exists and can be read, but SQLite can't use it.
    ASSERT_TRUE(WriteFile(settings.Database, "no accounts"));
    EmbeddedAccounts own(settings, clock);
    own.Send({.Operation = "LoginWithCustomID", .Body = R"({"CustomId":"device one","CreateAccount":true})"});
    std::optional<AnswerMessage> answer;
    while (!answer) answer = own.Receive();
    EXPECT_EQ(answer->Error.Code, ErrorCode::None);
    // The unusable file is moved aside, not deleted, so whatever can still be rescued from it
    // remains.
    EXPECT_EQ(ReadTextFile(settings.Database + ".broken"), "no accounts");
}

TEST_F(AccountsTest, NothingIsWrittenOnceACopyWasPutBack) {
    const LogCapture log;
    // Closed first, so that the copy is taken of a file that nobody is writing to. It dates from
    // before the login below and doesn't know that player.
    accounts.reset();
    const std::string copy = settings.Database + ".copy";
    std::filesystem::copy_file(settings.Database, copy);
    Restart();
    Player player = LogIn("one");
    // The rename gives the path to another file, while the running service still has the replaced
    // one open. What it wrote there would seem to succeed and vanish when it closes, so it must
    // notice the exchange and refuse.
    std::filesystem::rename(copy, settings.Database);
    EXPECT_EQ(player.ErrorOf(UpdateUserTitleDisplayNameRequest{"Nika"}), ErrorCode::Unavailable) << "and then lost";
    Restart();
    // After the restart the service works on the copy. The device logs in anew, as its account was
    // made after the copy was taken.
    EXPECT_EQ(LogIn("one").ErrorOf(UpdateUserTitleDisplayNameRequest{"Nika"}), ErrorCode::None);
}

TEST_F(AccountsTest, ADatabaseThatCantBeOpenedEndsNothing) {
    accounts.reset();
    try {
        const Database nowhere((folder / "nowhere/accounts.sqlite").string());
        // Reached only if the constructor didn't throw, which would mean that a database was
        // opened in a folder that doesn't exist.
        ADD_FAILURE();
    } catch (const std::exception& error) {  // to see the first of its kind the sanitizer needs a free file as well
        EXPECT_THAT(error.what(), testing::HasSubstr("nowhere/accounts.sqlite"));
    }
    // POSIX gives out the lowest free descriptor, so opening and closing a file tells which number
    // comes next.
    const int next = open("/dev/null", O_RDONLY);
    close(next);
    rlimit before{};
    getrlimit(RLIMIT_NOFILE, &before);
    // More descriptors than opening one database may need: the last attempts have to succeed.
    constexpr int Most = 16;
    int opened = 0;
    // Descriptors must stay below the limit. If "next" is 5, the first round allows nothing new,
    // as 5 is not below 5, and the fourth allows 5, 6 and 7. So opening fails at each stage at
    // which a file can be missing, until there are enough.
    for (int files = 0; files < Most; ++files) {
        const rlimit few{.rlim_cur = rlim_t(next + files), .rlim_max = before.rlim_max};
        setrlimit(RLIMIT_NOFILE, &few);
        try {
            Database database(settings.Database);
            ++opened;
        } catch (const std::exception&) {}
    }
    // Put back before anything is checked, since the limit holds for the whole process and the
    // tests after this one need files too.
    setrlimit(RLIMIT_NOFILE, &before);
    // Both ends matter: with no success the limit was never high enough, and with 16 it never
    // stood in the way, so no failure would have been tried.
    EXPECT_TRUE(opened > 0 && opened < Most) << opened;
}

TEST_F(AccountsTest, AFullDiskEndsNothing) {
    const LogCapture log;
    Player player = LogIn("one");
    const UpdateUserDataRequest much{{{"RS", std::string(60'000, '!')}}, {}};
    // Writing past the size limit raises SIGXFSZ, which by default ends the process. Ignored, it
    // lets the write fail with an error, much like on a full disk.
    std::signal(SIGXFSZ, SIG_IGN);
    rlimit before{};
    getrlimit(RLIMIT_FSIZE, &before);
    // No file of this process can now grow beyond the present size of the database. The first
    // writes still find room, and nine times 60,000 characters use it up.
    const rlimit full{.rlim_cur = std::filesystem::file_size(settings.Database), .rlim_max = before.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
    std::vector<ErrorCode> errors;
    for (int i = 0; i < 9; ++i) errors.push_back(player.ErrorOf(much));
    // Long enough for at least one emptying to happen while there is no room, which must not end
    // the service either.
    std::this_thread::sleep_for(1200ms);  // the log is emptied each second
    setrlimit(RLIMIT_FSIZE, &before);
    EXPECT_EQ(errors.front(), ErrorCode::None);
    // The first and the last result are checked and not those between, as the round in which room
    // runs out depends on the size of the files.
    EXPECT_EQ(errors.back(), ErrorCode::Unavailable);
    // The service recovers by itself once there is room, without a restart.
    EXPECT_EQ(player.ErrorOf(much), ErrorCode::None);
}

TEST_F(AccountsTest, APurchaseIsPaidOnceHoweverOftenItIsSent) {
    Player player = LogIn("one");
    const PurchaseItemRequest chest{"main", "store.chests", "chest.wood", "SC", 400};
    // Both calls carry the same request id, as when a client repeats a call whose answer got lost.
    // The second gets the answer of the first, down to the id of the chest.
    const auto first = player.Call(chest, "the same"), second = player.Call(chest, "the same");
    EXPECT_EQ(first.Items.at(0).ItemInstanceId, second.Items.at(0).ItemInstanceId);
    // A player starts with 500 SC, so one payment of 400 leaves 100; two would not have been
    // possible.
    EXPECT_EQ(player.Balance("SC"), 100);
    EXPECT_EQ(player.Amount("chest.wood"), 1);
    // Sent without that id it is a new purchase, and 100 SC don't pay for it.
    EXPECT_EQ(player.ErrorOf(chest), ErrorCode::InsufficientFunds);

    PurchaseItemRequest forged = chest;
    // The price in a request must be that of the store and is never taken as the amount to pay. A
    // price of -400 would otherwise add money.
    for (const int32_t price : {0, 1, -400}) {
        forged.Price = price;
        EXPECT_EQ(player.ErrorOf(forged), ErrorCode::General) << price;
    }
    EXPECT_EQ(player.Balance("SC"), 100);
}

TEST_F(AccountsTest, APurchaseIsPaidOnceAlsoAfterTheClockWasSetBack) {
    Player player = LogIn("one");
    // Leaves 310 answered requests, a second apart, so that there are enough old answers for some
    // to be forgotten.
    for (int change = 0; change < 310; ++change, clock.Advance(1s))
        player.Call(UpdateUserTitleDisplayNameRequest{"Nika"});
    // Without a WHERE this sets each balance of each player, which gives enough QC for the sixteen
    // conversions.
    ChangeDatabase("UPDATE balance SET amount = 100");
    // New answers now bear earlier times than the 310 before them. If the earliest were simply
    // dropped, a new answer could be forgotten at once and its repetition be paid again.
    clock.Advance(-1h);
    for (int purchase = 1; purchase <= 16; ++purchase) {  // after one of them old answers are forgotten
        for (int tries = 0; tries < 2; ++tries)
            player.Function<ConvertPremiumToFreemiumCoinsResult>(
                "ConvertPremiumToFreemiumCoins", ConvertPremiumToFreemiumCoinsRequest{{}, 1}, std::to_string(purchase));
        // Each id is sent twice but costs 1 QC: after the third it is 97, not 94. Checking in each
        // round shows at which one a repetition was paid.
        EXPECT_EQ(player.Balance("QC"), 100 - purchase);
    }
}

// A player was told that nothing was taken, and then the first message of the same request comes.
TEST_F(AccountsTest, WhatWasRefusedStaysRefused) {
    Player player = LogIn("one");
    // A price of -1 gets the request refused, and that refusal is kept under its id. With the
    // right price and the same id it is refused again, though by itself it would be fine.
    PurchaseItemRequest purchase{"main", "store.chests", "chest.wood", "SC", -1};
    EXPECT_THROW(player.Call(purchase, "the same"), Error);
    purchase.Price = 400;
    EXPECT_THROW(player.Call(purchase, "the same"), Error);
    // Functions report a refusal in their result and not as an Error, and that kind has to be
    // remembered too. Converting 5 of 10 QC would succeed under a new id.
    const auto convert = [&](int amount) {
        return player.Function<ConvertPremiumToFreemiumCoinsResult>(
            "ConvertPremiumToFreemiumCoins", ConvertPremiumToFreemiumCoinsRequest{{}, amount}, "another");
    };
    EXPECT_FALSE(convert(-1).Success);
    EXPECT_FALSE(convert(5).Success);
    // The balances that a new player starts with: neither request took anything, the first time or
    // the second.
    EXPECT_EQ(player.Balance("SC"), 500);
    EXPECT_EQ(player.Balance("QC"), 10);
}

TEST_F(AccountsTest, TwoDevicesOfAPlayerAddToOneRecord) {
    // A device sends what it last knew (before) and what it has now (after); the service applies
    // the difference to what is stored (now). Won went from 5 to 6, so a stored 8 becomes 9.
    // Entries of lists are matched by ItemId: x gains 1, y is dropped, z is added and w, which the
    // device didn't know, stays. A number that fell, like Today from 5 to 0, is taken as it is
    // instead of being subtracted. Sums end at 2147483647, even where the difference itself would
    // overflow 64 bits.
    const struct {
        const char *before, *after, *now, *both;
    } cases[] = {
        {R"({"Won":5,"Date":"a"})", R"({"Won":6,"Date":"a"})", R"({"Won":8,"Date":"b"})", R"({"Won":9,"Date":"b"})"},
        {R"({"Values":null})", R"({"Values":{"Won":1}})", R"({"Values":{"Won":2}})", R"({"Values":{"Won":3}})"},
        {R"({"All":[{"ItemId":"x","Fill":1},{"ItemId":"y"}]})", R"({"All":[{"ItemId":"x","Fill":2},{"ItemId":"z"}]})",
            R"({"All":[{"ItemId":"w"},{"ItemId":"x","Fill":3},{"ItemId":"y"}]})",
            R"({"All":[{"ItemId":"w"},{"ItemId":"x","Fill":4},{"ItemId":"z"}]})"},
        {R"({"Today":5})", R"({"Today":0})", R"({"Today":1})", R"({"Today":0})"},
        {R"({"Won":0})", R"({"Won":2147483647})", R"({"Won":2})", R"({"Won":2147483647})"},  // all that games can read
        {R"({"Won":-1})", R"({"Won":9223372036854775807})", R"({"Won":2})", R"({"Won":2147483647})"},
        {R"({"Done":false})", R"({"Done":true})", R"({"Done":false,"New":1})", R"({"Done":true,"New":1})"},
        {"1.0", "1.2", "1.1", "1.2"},
        {"{}", "{}", "nonsense", "nonsense"},
    };
    Player player = LogIn("one");
    for (const auto& [before, after, now, both] : cases) {
        // Without a value from before, a request replaces what is stored, so each case starts from
        // its own "now" and not from the result of the last.
        player.Call(UpdateUserDataRequest{{{"RS", now}}});
        player.Call(UpdateUserDataRequest{{{"RS", after}}, {}, {{"RS", before}}});
        EXPECT_EQ(player.Call(GetUserDataRequest()).Data.at("RS").Value, both) << after;
    }
    // One that has just been unpacked knows of none yet.
    player.Call(UpdateUserDataRequest{{{"RS", std::nullopt}}, {}, {{"RS", std::nullopt}}});
    // To delete what one never knew of is no change, so the record of the other device survives.
    EXPECT_TRUE(player.Call(GetUserDataRequest()).Data.contains("RS"));
    // Here the device names the stored value as known, so the deletion is meant and takes effect.
    player.Call(UpdateUserDataRequest{{{"RS", std::nullopt}}, {}, {{"RS", "nonsense"}}});
    EXPECT_FALSE(player.Call(GetUserDataRequest()).Data.contains("RS"));
}

TEST_F(AccountsTest, AFighterIsUnlockedAndLevelledUpWithWhatWasEarned) {
    Player player = LogIn("one");
    const auto thor = player.Function<GrantCharacterFromTutorialResult>(
        "GrantCharacterFromTutorial", GrantCharacterFromTutorialRequest{{}, "character.thor", "main"});
    ASSERT_TRUE(thor.Success);
    EXPECT_EQ(thor.CharacterData.Data.size(), 2u);
    EXPECT_FALSE(player
            .Function<GrantCharacterFromTutorialResult>(
                "GrantCharacterFromTutorial", GrantCharacterFromTutorialRequest{{}, "character.cupid", "main"})
            .Success);

    // What a client uploads: levels are none of its business, and experience only grows, within reason.
    const std::string id = thor.GrantedCharacter.CharacterId;
    // Sends no values from before, so these are plain uploads, not differences to be added.
    const auto upload = [&](const char* level, const char* tree = "{}") {
        return player.ErrorOf(UpdateCharacterDataRequest{id, {{"CharacterLevel", level}, {"TalentTree", tree}}});
    };
    // Reads the record back from the service, since an accepted upload may be stored otherwise
    // than it was sent.
    const auto level = [&] {
        CharacterTitleDataLevel record;
        const auto data = player.Call(GetCharacterDataRequest{id, player.Id});
        ReadJson(JsonPlace(ParseJson("level", data.Data.at("CharacterLevel").Value)), record);
        return record;
    };
    // The upload is accepted though it claims level 50 and five stars: the service keeps its own
    // level and takes over just the experience.
    EXPECT_EQ(upload(R"({"Level":50,"Stars":5,"TotalExperience":150})"), ErrorCode::None);
    EXPECT_EQ(level().Level, 1);
    EXPECT_EQ(level().CurrentExperience, 80);  // no more than the next level asks for
    EXPECT_EQ(level().TotalExperience, 150);
    // A lower total is no error but has no effect, so a device with an old record can't take
    // experience away.
    EXPECT_EQ(upload(R"({"TotalExperience":20})"), ErrorCode::None);
    EXPECT_EQ(level().TotalExperience, 150);

    const CharacterLevelUpRequest levelUp{{}, id, {}};
    EXPECT_TRUE(player.Function<CharacterLevelUpResult>("CharacterLevelUp", levelUp).Success);
    EXPECT_EQ(level().Level, 2);
    // The level costs 100 of the 500 SC.
    EXPECT_EQ(player.Balance("SC"), 400);
    const auto refused = player.Function<CharacterLevelUpResult>("CharacterLevelUp", levelUp);
    EXPECT_FALSE(refused.Success);
    // There would be SC enough for another level; the experience is what's lacking, and the player
    // is told so.
    EXPECT_EQ(refused.ErrorDetail, CharacterLevelUpErrorDetail::NotEnoughExperience);

    // Level 2 and the first star have earned two tokens.
    EXPECT_EQ(upload("{}", R"({"ClaimedNodes":[{"Guid":"attack.fists","TotalUnlockedCount":3}]})"), ErrorCode::General);
    // Two fit the two tokens exactly, while the three tried before were one too many.
    EXPECT_EQ(upload("{}", R"({"ClaimedNodes":[{"Guid":"attack.fists","TotalUnlockedCount":2}]})"), ErrorCode::None);
    // An empty tree is accepted and yet takes nothing back: talents once learned stay, as the next
    // check shows.
    EXPECT_EQ(upload("{}", "{}"), ErrorCode::None);
    EXPECT_THAT(player.Call(GetCharacterDataRequest{id, player.Id}).Data.at("TalentTree").Value,
        testing::HasSubstr("TotalUnlockedCount"));
    // Another device, which knows nothing of that talent, learns one, too.
    const UpdateCharacterDataRequest other{id, {{"TalentTree", R"({"ClaimedNodes":[{"Guid":"defence.shield"}]})"}},
        UserDataPermission::Public, {{"TalentTree", "{}"}}};
    // The talent is added to the two already learned, not put in their place, which makes three
    // for two tokens. Taken alone it would have been affordable.
    EXPECT_EQ(player.ErrorOf(other), ErrorCode::General);
    // A fighter can be changed by his owner alone, and the request is refused even though it
    // contains no data.
    EXPECT_EQ(LogIn("two").ErrorOf(UpdateCharacterDataRequest{id, {}}), ErrorCode::General);
}

TEST_F(AccountsTest, NobodyLearnsFasterThanHeCanPlay) {
    Player player = LogIn("one");
    const auto thor = player.Function<GrantCharacterFromTutorialResult>(
        "GrantCharacterFromTutorial", GrantCharacterFromTutorialRequest{{}, "character.thor", "main"});
    const std::string id = thor.GrantedCharacter.CharacterId;
    UpdateCharacterDataRequest boast{id, {{"CharacterLevel", R"({"TotalExperience":1500})"}}};
    // With an empty record from before, each upload means 1500 more, not a total of 1500. Ten of
    // them claim 15,000.
    boast.Before = {{"CharacterLevel", "{}"}};
    const auto experienceAfter = [&](UtcTime::duration time) {
        // Time passes once, before the ten uploads, so repeating them at the same moment must not
        // earn more.
        clock.Advance(time);
        for (int again = 0; again < 10; ++again) player.Call(boast);
        const auto data = player.Call(GetCharacterDataRequest{id, player.Id}).Data;
        return ParseRecord<CharacterTitleDataLevel>("level", data.at("CharacterLevel").Value).TotalExperience;
    };
    // The two values are computed from left to right, which matters because each call moves the
    // clock and adds experience. At first 20 matches of 150 are believed, that is 3000, and 750
    // seconds later ten more at 75 seconds each, that is 1500. The ranges leave some room above
    // that.
    const int before = experienceAfter(0s), after = experienceAfter(10 * 75s);
    EXPECT_TRUE(before >= 3000 && before < 4000) << before << ", not of 20 matches that he played without a line";
    EXPECT_TRUE(after >= before + 1500 && after < before + 2500) << after - before << ", not of 10 more";
}

TEST_F(AccountsTest, EachKindOfMatchPaysSoOftenADay) {
    Player player = LogIn("one");
    const std::string fighter = player
                                    .Function<GrantCharacterFromTutorialResult>("GrantCharacterFromTutorial",
                                        GrantCharacterFromTutorialRequest{{}, "character.thor", "main"})
                                    .GrantedCharacter.CharacterId;
    // Limits count by day, so the test must not cross midnight by accident. If it is 10:00, this
    // adds 14 hours. The second day has room as well: its 351 matches of 3 minutes take about 17.5
    // hours and begin around 3:30.
    clock.Advance(24h - clock.Now().time_since_epoch() % 24h);  // to the beginning of a day
    CharacterTitleDataLevel learned;
    std::vector<std::string> present;  // at the end of ranked ones
    MatchRewardLimit limit{};
    // Plays and claims this many won matches and returns how many were paid. A ranked one is begun
    // and ended on the service, too, with "present" as those still there at its end; while that is
    // empty, the player counts as having left.
    const auto claim = [&](int matches, bool areRanked = false) {
        int paid = 0;
        for (int match = 0; match < matches; ++match) {
            const std::string id = AccountsClient::NewRequestId();
            if (areRanked) accounts->Begin(id, {{player.Id, "", 0}});
            clock.Advance(3min);
            if (areRanked) accounts->End(id, present, 0);
            const GrantItemsAfterMatchRequest win{{}, "main", {.Won = true, .RankedMatch = areRanked}};
            const auto reward = player.Function<GrantItemsAfterMatchResult>("GrantItemsAfterMatch", win);
            // Nothing is paid exactly when a limit is named, so a player always learns why he got
            // nothing.
            EXPECT_EQ(reward.SoftCurrency == 0, reward.Limit != MatchRewardLimit::None);
            paid += reward.SoftCurrency > 0;
            limit = reward.Limit;
            // Experience is claimed for each match, paid or not. The record is then replaced by
            // what the service made of it, so an unpaid match leaves the total where it was.
            learned.TotalExperience += 150;
            player.Call(UpdateCharacterDataRequest{fighter, {{"CharacterLevel", ToJsonText(learned)}}});
            const auto data = player.Call(GetCharacterDataRequest{fighter, player.Id}).Data;
            learned = ParseRecord<CharacterTitleDataLevel>("level", data.at("CharacterLevel").Value);
        }
        return paid;
    };
    // Nobody but the player himself vouches for these matches, and 40 of them are paid a day.
    EXPECT_EQ(claim(60), 40);
    EXPECT_EQ(limit, MatchRewardLimit::Bots);
    EXPECT_EQ(learned.TotalExperience, 40 * 150);
    // Three matches are vouched for by the service's side, and so three more are paid although the
    // 40 are used up.
    for (int match = 0; match < 3; ++match, clock.Advance(1s)) accounts->NoteMatch(player.Id);
    EXPECT_EQ(claim(10), 3) << "those against others";
    EXPECT_EQ(learned.TotalExperience, 43 * 150);
    clock.Advance(24h);
    EXPECT_EQ(claim(1), 1) << "on another day";
    // With the 1 before, this makes 40: ranked matches that he left fall under the same limit as
    // those that nobody saw.
    EXPECT_EQ(claim(50, true), 39) << "those that he has left are like unseen ones";
    for (int match = 0; match < 200; ++match, clock.Advance(1s)) accounts->NoteMatch(player.Id);
    const int before = learned.TotalExperience;
    // Of 200 matches that were noted, 80 more are paid: those against others have a limit of their
    // own, which is named differently.
    EXPECT_EQ(claim(90), 80);
    EXPECT_EQ(limit, MatchRewardLimit::Unranked);
    EXPECT_EQ(learned.TotalExperience, before + 80 * 150);
    // From now on he stays to the end, so his ranked matches count as such.
    present = {player.Id};
    EXPECT_EQ(claim(210, true), 200) << "whatever the others have paid";
    EXPECT_EQ(limit, MatchRewardLimit::Ranked);
    // The 80 and the 200 that were paid, at 150 each; the 20 unpaid ones added nothing.
    EXPECT_EQ(learned.TotalExperience, before + 280 * 150);
}

// Nobody can be cheated there.
TEST_F(AccountsTest, WhoeverPlaysAloneOnHisDeviceIsPaidAllDayLong) {
    settings.IsForOnePlayer = true;
    // The setting is handed to the service when it is made, hence the restart before anyone logs
    // in.
    Restart();
    Player player = LogIn("one");
    const std::string fighter = player
                                    .Function<GrantCharacterFromTutorialResult>("GrantCharacterFromTutorial",
                                        GrantCharacterFromTutorialRequest{{}, "character.thor", "main"})
                                    .GrantedCharacter.CharacterId;
    clock.Advance(24h - clock.Now().time_since_epoch() % 24h);
    CharacterTitleDataLevel learned;
    // At 3 minutes each the 200 matches take 10 hours and stay within one day, so no new day can
    // hide a limit.
    for (int match = 1; match <= 200; ++match) {
        clock.Advance(3min);
        const GrantItemsAfterMatchRequest win{{}, "main", {.Won = true}};
        ASSERT_GT(player.Function<GrantItemsAfterMatchResult>("GrantItemsAfterMatch", win).SoftCurrency, 0) << match;
        // Unlike in the test before, the total is not read back in between. Had a single upload
        // been cut, it would differ from 200 * 150 = 30,000 at the end.
        learned.TotalExperience += 150;
        player.Call(UpdateCharacterDataRequest{fighter, {{"CharacterLevel", ToJsonText(learned)}}});
    }
    const auto data = player.Call(GetCharacterDataRequest{fighter, player.Id}).Data;
    EXPECT_EQ(ParseRecord<CharacterTitleDataLevel>("level", data.at("CharacterLevel").Value).TotalExperience,
        learned.TotalExperience);
}

TEST_F(AccountsTest, WhoFightsForAMomentEarnsLittle) {
    Player player = LogIn("one");
    const auto silver = [&](std::optional<int32_t> seconds) {
        // Enough time for a match since the last claim, so that the length given in the request is
        // what decides.
        clock.Advance(5min);
        const GrantItemsAfterMatchRequest win{{}, "main", {.Won = true, .TimeInSeconds = seconds}};
        return player.Function<GrantItemsAfterMatchResult>("GrantItemsAfterMatch", win).SoftCurrency;
    };
    // About an eighth of the 50 to 70 that a win brings elsewhere in these tests, as 15 seconds
    // are an eighth of 120.
    EXPECT_THAT(silver(15), testing::AllOf(testing::Ge(6), testing::Le(9)));
    // No length given, exactly two minutes and an absurdly long match are all paid in full, while
    // a negative length below brings nothing.
    for (const auto seconds : {std::optional<int32_t>(), {120}, {1'000'000}})
        EXPECT_THAT(silver(seconds), testing::Ge(50));
    EXPECT_EQ(silver(-5), 0);
}

TEST_F(AccountsTest, CoinsThatADeviceAsksForAgainAfterWeeksArePaidOnce) {
    Player player = LogIn("one");
    for (int visit = 0; visit < 2; ++visit) {
        const auto result =
            player.Function<IncrementCoinsRequestResult>("IncrementSilverCoins", IncrementCoinsRequest{20}, "the same");
        EXPECT_TRUE(result.Success);
        // 500 and 20, on both visits: the second comes 20 days later, after the chores, and still
        // gets the first answer instead of another 20. The ticket lasts as well, as it was used
        // within thirty days.
        EXPECT_EQ(result.TotalAmount, 520);
        clock.Advance(20 * 24h);
        accounts->DoChores();
    }
}

TEST_F(AccountsTest, WhoeverHasBoughtAFighterKeepsHisSculptures) {
    Player player = LogIn("one");
    // Twelve times 500, the largest amount that is granted at once, and the 500 from the start
    // make 6500 SC. The two purchases cost 5700.
    for (int half = 0; half < 12; ++half) {
        player.Function<IncrementCoinsRequestResult>("IncrementSilverCoins", IncrementCoinsRequest{500});
        clock.Advance(12h);
    }
    player.Call(PurchaseItemRequest{"main", "store.sales", "bundle.sculptures.thor", "SC", 2700});
    player.Call(PurchaseItemRequest{"main", "store.characters", "character.thor", "SC", 3000});
    EXPECT_TRUE(player
            .Function<CharacterStarLevelUpResult>(
                "UnlockCharacter", UnlockCharacterRequest{{{}, "", "main"}, "Thor", "character.thor"})
            .Success);
    // The sculptures could have served to unlock him, but the fighter himself was bought, so
    // unlocking leaves them alone.
    EXPECT_EQ(player.Amount("sculpture.character.thor"), 10);
}

TEST_F(AccountsTest, TheFirstRematchIsPaidHoweverShortItWas) {
    Player player = LogIn("one");
    // Time that passed before the first match counts in the player's favour, which is why the
    // second may follow after 20 seconds. Without it a claim that soon would bring nothing.
    clock.Advance(3min);  // of lessons
    for (int match = 0; match < 2; ++match) {
        const GrantItemsAfterMatchRequest win{{}, "main", {.Won = true}};
        EXPECT_GT(player.Function<GrantItemsAfterMatchResult>("GrantItemsAfterMatch", win).SoftCurrency, 0);
        clock.Advance(20s);
    }
}

TEST_F(AccountsTest, WinsBringChestsWhichOpenInTheirTime) {
    Player player = LogIn("one");
    const GrantItemsAfterMatchRequest win{{}, "main", {.Won = true}};
    const auto reward = [&] { return player.Function<GrantItemsAfterMatchResult>("GrantItemsAfterMatch", win); };
    std::vector<std::string> chests;
    for (int match = 0; match < 5; ++match) {
        const auto result = reward();
        EXPECT_THAT(result.SoftCurrency, testing::AllOf(testing::Ge(50), testing::Le(70)));
        chests.push_back(result.GrantedChestInstanceId);
        // The second claim comes without any time in between. It must not be paid, nor spoil the
        // next one, 76 seconds later.
        EXPECT_EQ(reward().SoftCurrency, 0) << "two rewards within a moment";
        clock.Advance(76s);
    }
    // Five wins, four chests: when the slots are full a win is still paid, but the id of its chest
    // is empty.
    EXPECT_THAT(chests, testing::Contains("").Times(1)) << "there are four slots";
    // With the 76 seconds before, about 556 have passed: room for seven matches of 75 seconds,
    // which take 525, and not for an eighth. So claims held up by a broken connection are paid
    // together.
    clock.Advance(8min);
    for (int match = 0; match < 7; ++match) EXPECT_GT(reward().SoftCurrency, 0) << "played while the line was gone";
    EXPECT_EQ(reward().SoftCurrency, 0);

    const StartTimerForChestInSlotRequest start{"main", chests[1]};
    const OpenContainerRequest open{{}, chests[1], "main"};
    // A chest whose timer was never started opens by neither operation, so the one for containers
    // in general is no way round the wait.
    EXPECT_FALSE(player.Function<OpenContainerInSlotResult>("OpenContainerInSlot", open).Success);
    EXPECT_FALSE(player.Function<OpenContainerResult>("OpenContainer", open).Success);
    EXPECT_TRUE(player.Function<StartTimerForChestInSlotResult>("StartTimerForChestInSlot", start).Success);
    const StartTimerForChestInSlotRequest other{"main", chests[0]};
    // One timer runs at a time; a second chest has to wait for the first.
    EXPECT_FALSE(player.Function<StartTimerForChestInSlotResult>("StartTimerForChestInSlot", other).Success);
    EXPECT_FALSE(player.Function<OpenContainerInSlotResult>("OpenContainerInSlot", open).Success);
    clock.Advance(15min + 1s);  // the first ones are those that take the shortest time
    const int32_t before = player.Balance("SC");
    const auto opened = player.Function<OpenContainerInSlotResult>("OpenContainerInSlot", open);
    // Stops here on failure, since the last of the granted currencies is read below and would not
    // exist.
    ASSERT_TRUE(opened.Success);
    EXPECT_EQ(opened.GeneralData.ChestSlots.size(), 3u);
    EXPECT_EQ(player.Balance("SC"), before + opened.GrantedCurrencies.back().Amount);
    // The player had none of these items before, so what he owns now must be what the chest is
    // said to have held.
    for (const auto& item : opened.GrantedItems) EXPECT_EQ(player.Amount(item.ItemId), item.Amount);
    // An opened chest is gone and can't be emptied twice.
    EXPECT_FALSE(player.Function<OpenContainerInSlotResult>("OpenContainerInSlot", open).Success);
}

TEST_F(AccountsTest, ARankedMatchCountsOnceAndAsItEnded) {
    settings.IsForOnePlayer = false;
    Player winner = LogIn("one"), leaver = LogIn("two");
    // The delta is what the client claims; the result is the rating that the service holds. A
    // delta of 0 serves to read it.
    const auto rate = [](Player& player, int32_t delta) {
        return player.Function<UpdateEloRatingRequestResult>("UpdateEloRating", UpdateEloRatingRequest{"", delta});
    };
    EXPECT_EQ(rate(winner, 30).EloRating, 0) << "without a match";
    // Team 1, the later leaver's, wins the first two matches and loses the third. The claims of
    // 999 and their repetition must not matter: the rating follows from how End says the matches
    // ended.
    for (int match = 0; match < 3; ++match) {
        const std::string id = "match " + std::to_string(match);
        accounts->Begin(id, {{winner.Id, "", 0}, {leaver.Id, "", 1}});
        accounts->End(id, {winner.Id, leaver.Id}, match == 2 ? 0 : 1);
        rate(winner, 999), rate(leaver, 999), rate(leaver, 999);
    }
    const int32_t before = rate(leaver, 0).EloRating;
    EXPECT_GT(before, 0);

    accounts->Begin("last", {{winner.Id, "", 0}, {leaver.Id, "", 1}});
    EXPECT_LT(rate(leaver, -16).EloRating, before) << "who leaves has lost";
    EXPECT_EQ(rate(leaver, 16).EloRating, before) << "and who comes back has not";
    EXPECT_THROW(rate(winner, 16), Error) << "not judged yet: asked again by the client";
    clock.Advance(3min);
    // His team wins but he isn't among those present, so for him it counts as a defeat. The winner
    // was there, but on the losing side.
    accounts->End("last", {winner.Id}, 1);
    // Nobody has to ask for it: his game may have been killed.
    const auto rating = [](Player& player) {
        return player.Call(GetPlayerStatisticsRequest{{"Global"}}).Statistics.at(0).Value;
    };
    const int32_t after = rating(leaver);
    EXPECT_LT(after, before) << "he wasn't there when his team won";
    // Claiming points again after the match was judged no longer takes the loss back.
    EXPECT_EQ(rate(leaver, 16).EloRating, after);

    const auto reward = winner.Function<GrantItemsAfterMatchResult>(
        "GrantItemsAfterMatch", GrantItemsAfterMatchRequest{{}, "main", {.Won = true, .RankedMatch = true}});
    EXPECT_LE(reward.SoftCurrency, 63) << "a lost ranked match, whatever the client says";
    const auto other = leaver.Function<GrantItemsAfterMatchResult>(
        "GrantItemsAfterMatch", GrantItemsAfterMatchRequest{{}, "main", {.Won = true}});
    EXPECT_NE(other.GrantedChestItemId, "") << "who left has won another match since";
}

TEST_F(AccountsTest, AShortVictoryIsNotPaidLikeAnOldDefeat) {
    Player player = LogIn("one");
    // The player is in team 0, so he loses the first match, of 3 minutes, and wins the second, of
    // 20 seconds. He claims a reward for neither until both are over.
    for (const auto& [id, time, winner] : {std::tuple("never asked for", 180s, 1), {"given up soon", 20s, 0}}) {
        accounts->Begin(id, {{player.Id, "", 0}});
        clock.Advance(time);
        accounts->End(id, {player.Id}, winner);
    }
    player.Function<GrantItemsAfterMatchResult>(
        "GrantItemsAfterMatch", GrantItemsAfterMatchRequest{{}, "main", {.Won = true, .RankedMatch = true}});
    int64_t wins = 0;
    // The count isn't part of the reward's answer, so it is read from the database. One win means
    // that the claim was matched with the latest match and not with the older defeat.
    Database(settings.Database).Read([&](Sql& sql) {
        wins = std::get<0>(*sql.One<int64_t>("SELECT wins FROM reward WHERE player = :1", player.Id));
    });
    EXPECT_EQ(wins, 1);
}

TEST_F(AccountsTest, WhatWasEarnedWhileTheClockRanAheadBlocksNothing) {
    Player player = LogIn("one");
    const auto thor = player.Function<GrantCharacterFromTutorialResult>(
        "GrantCharacterFromTutorial", GrantCharacterFromTutorialRequest{{}, "character.thor", "main"});
    const GrantItemsAfterMatchRequest win{{}, "main", {.Won = true}};
    using Time = std::chrono::minutes;
    // Each step sets the clock ahead or back, and the last match even ends a day before it began.
    // From the start the times after each match are 24:03, 1:06, 0:19 and 0:22 hours, so the later
    // rounds meet records that lie in the future. Those must not hold up experience or rewards.
    for (const auto& [step, matchTime] :
        {std::pair<Time, Time>{24h, 3min}, {-23h, 3min}, {-50min, 3min}, {24h, 3min - 24h}}) {
        SCOPED_TRACE(testing::Message() << step.count() << " minutes, then a match of " << matchTime.count());
        clock.Advance(step);
        const int before = accounts->RecordOf(player.Id).Fighters.at(0).Level.TotalExperience;
        UpdateCharacterDataRequest trained{
            thor.GrantedCharacter.CharacterId, {{"CharacterLevel", R"({"TotalExperience":50})"}}};
        // Makes it 50 more instead of a total of 50, which would have no effect from the second
        // round on.
        trained.Before = {{"CharacterLevel", "{}"}};
        player.Call(trained);
        EXPECT_EQ(accounts->RecordOf(player.Id).Fighters.at(0).Level.TotalExperience, before + 50);
        EXPECT_GT(player.Function<GrantItemsAfterMatchResult>("GrantItemsAfterMatch", win).SoftCurrency, 0);
        const std::string match = AccountsClient::NewRequestId();
        accounts->Begin(match, {{player.Id, "", 0}});
        clock.Advance(matchTime);
        accounts->End(match, {player.Id}, 0);
        const GrantItemsAfterMatchRequest rankedWin{{}, "main", {.Won = true, .RankedMatch = true}};
        // An ordinary win brings at most 70, so 75 or more shows that this ranked match was found
        // and counted as won, despite the clock.
        EXPECT_GE(player.Function<GrantItemsAfterMatchResult>("GrantItemsAfterMatch", rankedWin).SoftCurrency, 75)
            << "which is more than any other brings";
    }
}

TEST_F(AccountsTest, AChestBegunWhileTheClockRanAheadOpensInItsTime) {
    Player player = LogIn("one");
    const std::string chest = player
                                  .Function<GrantItemsAfterMatchResult>(
                                      "GrantItemsAfterMatch", GrantItemsAfterMatchRequest{{}, "main", {.Won = true}})
                                  .GrantedChestInstanceId;
    clock.Advance(24h * 365);
    // The ticket has run out after a year, so he logs in again before he starts the timer.
    player = LogIn("one");
    player.Function<StartTimerForChestInSlotResult>(
        "StartTimerForChestInSlot", StartTimerForChestInSlotRequest{"main", chest});
    clock.Advance(-24h * 365);
    const OpenContainerRequest open{{}, chest, "main"};
    // The waits add up to 0, 14 and 16 minutes after the clock was set right, and the chest takes
    // 15. It must neither open at once nor wait for the year in which it was begun.
    for (const auto wait : {0min, 14min, 2min}) {
        clock.Advance(wait);
        player = LogIn("one");
        EXPECT_EQ(player.Function<OpenContainerInSlotResult>("OpenContainerInSlot", open).Success, wait == 2min);
    }
}

// Of two servers with one database each knows its own.
TEST_F(AccountsTest, AMatchThatAServerNeverEndedIsADraw) {
    settings.IsForOnePlayer = false;
    const std::string other = LogIn("two").Id;
    // Logs in for each call, because the service is made anew between them and a kept Player would
    // point to the old one.
    const auto rate = [this](int32_t delta) {
        return LogIn("one")
            .Function<UpdateEloRatingRequestResult>("UpdateEloRating", UpdateEloRatingRequest{"", delta})
            .EloRating;
    };
    const std::vector<RankedPlayer> players{{LogIn("one").Id, "", 0}, {other, "", 1}};
    // One victory first, so that the rating is above zero and has room to fall.
    accounts->Begin("first", players);
    accounts->End("first", {players[0].PlayFabId, other}, 0);
    const int32_t before = rate(0);
    for (const bool isOwn : {true, false}) {
        SCOPED_TRACE(isOwn);
        clock.Advance(std::chrono::seconds(1));
        accounts->Begin(isOwn ? "own" : "other", players);
        EXPECT_LT(rate(-16), before) << "his line broke";
        settings.Server = isOwn ? "" : "other";
        Restart();
        // Ends the matches that this server had left running. For its own, the loss noted when his
        // line broke is taken back; the match of the other server may still go on, so there the 16
        // points stay lost, and are not taken twice.
        accounts->EndRunningMatches();
        EXPECT_EQ(rate(-16), isOwn ? before : before - 16);
    }
}

TEST_F(AccountsTest, ABetterBotIsWorthMore) {
    std::vector<int32_t> won;
    for (const int32_t rating : {0, 400}) {
        Player player = LogIn(std::to_string(rating));
        // The opponent is a bot: it has no account id and brings its rating along. A new player
        // for each bot keeps the two victories comparable, as both begin at the same rating.
        accounts->Begin(player.Id, {{.Team = 1, .Rating = rating, .CharacterRating = rating}, {player.Id, "", 0}});
        accounts->End(player.Id, {player.Id}, 0);
        won.push_back(player.Call(GetPlayerStatisticsRequest{{"Global"}}).Statistics.at(0).Value);
    }
    EXPECT_GT(won[1], won[0]);
}

// Whatever a client says of its fighter, this is what others meet.
TEST_F(AccountsTest, RoomsHearWhatAPlayerMayBringIntoAMatch) {
    Player player = LogIn("one");
    player.Function<GrantCharacterFromTutorialResult>(
        "GrantCharacterFromTutorial", GrantCharacterFromTutorialRequest{{}, "character.spartacus", "main"});
    // Puts a palette straight into his inventory, so that there is something to find that he
    // didn't get from the service.
    ChangeDatabase(
        "INSERT INTO item (player, id, item, uses) VALUES ('" + player.Id + "', 'x', 'palette.spartacus.2', -1)");
    const MatchRecord record = accounts->RecordOf(player.Id);
    ASSERT_EQ(record.Fighters.size(), 1u);
    const MatchRecord::Fighter& fighter = record.Fighters[0];
    EXPECT_EQ(fighter.ItemId, "character.spartacus");
    EXPECT_EQ(fighter.Level.Level, 1);
    // The 2 comes from the end of the item's name, "palette.spartacus.2".
    EXPECT_EQ(fighter.ColorPalettes, std::vector<int32_t>{2});
    EXPECT_TRUE(fighter.Skins.empty());
    // An unknown player gives an empty record, not an exception.
    EXPECT_TRUE(accounts->RecordOf("nobody").Fighters.empty());

    // The same talent is named twice with different counts. Such a tree is refused as a whole
    // instead of one of the two being chosen.
    const std::string twice =
        R"({"ClaimedNodes":[{"Guid":"a","TotalUnlockedCount":1},{"Guid":"a","TotalUnlockedCount":0}]})";
    EXPECT_EQ(player.ErrorOf(UpdateCharacterDataRequest{fighter.Id, {{"TalentTree", twice}}}), ErrorCode::General);
}

TEST_F(AccountsTest, AResultWaitsForADatabaseThatIsAway) {
    const LogCapture log;
    Player winner = LogIn("one");
    accounts->Begin("match", {{winner.Id, "", 0}});
    ChangeDatabase("CREATE TRIGGER away BEFORE UPDATE ON ranked_match BEGIN SELECT RAISE(ABORT, 'away'); END");
    // End keeps trying while the trigger makes its updates fail, so it needs a thread of its own:
    // the test has to remove the trigger meanwhile.
    std::thread referee([&] { accounts->End("match", {winner.Id}, 0); });
    // Time for at least a first attempt to fail. After that join returns only once End is through,
    // and the rating shows that the result wasn't dropped.
    std::this_thread::sleep_for(100ms);
    ChangeDatabase("DROP TRIGGER away");
    referee.join();
    EXPECT_GT(winner.Call(GetPlayerStatisticsRequest{{"Global"}}).Statistics.at(0).Value, 0);
}

TEST_F(AccountsTest, TheLeaderboardStartsWithTheBestAndEndsWithTheReference) {
    std::vector<Player> players;
    for (const char* name : {"a", "b", "c"}) {
        players.push_back(LogIn(name));
        // Enters each into the list with a rating of zero, a second apart, so that they didn't
        // join at the same time.
        players.back().Call(UpdatePlayerStatisticsRequest{{{"Global", 0}}});
        clock.Advance(1s);
    }
    accounts->Begin("m", {{players[1].Id, "", 0}, {players[2].Id, "", 1}});
    accounts->End("m", {players[1].Id, players[2].Id}, 0);
    players[1].Function<UpdateEloRatingRequestResult>("UpdateEloRating", UpdateEloRatingRequest{"", 16});

    const auto board = players[0].Call(GetLeaderboardRequest{.StatisticName = "Global"}).Leaderboard;
    std::vector<std::string> order;
    for (const auto& entry : board) order.push_back(entry.PlayFabId);
    // The winner leads and the one who never played comes before the loser. The last is the
    // reference account, which is part of the list without having logged in.
    EXPECT_EQ(order, (std::vector{players[1].Id, players[0].Id, players[2].Id, std::string("0000000000000001")}));
    // A list of one around a player holds just himself, and his position there must agree with the
    // whole list. This is asked for the reference account as well.
    for (size_t place = 0; place < order.size(); ++place)
        EXPECT_EQ(
            players[0].Call(GetLeaderboardAroundPlayerRequest{order[place], "Global", 1}).Leaderboard.at(0).Position,
            int32_t(place));
    // A player may enter himself with zero, but a rating of 5000 has to be earned, and a statistic
    // needs a name.
    EXPECT_EQ(players[0].ErrorOf(UpdatePlayerStatisticsRequest{{{"Global", 5000}}}), ErrorCode::General);
    EXPECT_EQ(players[0].ErrorOf(UpdatePlayerStatisticsRequest{{{"", 0}}}), ErrorCode::General);
}

TEST_F(AccountsTest, ANewSeasonBeginsAtZeroAndProfilesKeepTheLast) {
    settings.IsForOnePlayer = true;  // ratings follow from what the player says
    Restart();
    Player player = LogIn("one");
    player.Call(UpdatePlayerStatisticsRequest{{{"Global", 0}}});
    player.Function<UpdateEloRatingRequestResult>("UpdateEloRating", UpdateEloRatingRequest{"", 16});
    // Seasons count from 1 and the versions of statistics from 0: season 2 is version 1 below.
    EXPECT_EQ(accounts->BeginSeason(), 2);
    // The new season has to be in the database and not just in memory.
    Restart();
    player = LogIn("one");
    EXPECT_TRUE(player.Call(GetPlayerStatisticsRequest{{"Global"}}).Statistics.empty());
    const auto board = player.Call(GetLeaderboardRequest{.StatisticName = "Global"}).Leaderboard;
    ASSERT_EQ(board.size(), 1u) << "the reference account alone";
    // Enters him into the new season, without which his profile would have no value for it.
    player.Call(UpdatePlayerStatisticsRequest{{{"Global", 0}}});
    const auto known = player.Call(GetPlayerProfileRequest()).PlayerProfile.Statistics;
    ASSERT_EQ(known.size(), 2u);
    EXPECT_EQ(known[0].Value, 16);
    EXPECT_EQ(known[0].Version, 0);
    EXPECT_EQ(known[1].Version, 1);
}

// Else they would decide whom he meets, and what he wins by that.
TEST_F(AccountsTest, FightersBeginAnewWithASeasonToo) {
    Player player = LogIn("one");
    const std::string fighter = player
                                    .Function<GrantCharacterFromTutorialResult>("GrantCharacterFromTutorial",
                                        GrantCharacterFromTutorialRequest{{}, "character.thor", "main"})
                                    .GrantedCharacter.CharacterId;
    // Begins the match and lets 3 minutes pass but leaves it running, so that a season can begin
    // before End is called.
    const auto win = [&](const std::string& match) {
        accounts->Begin(match, {{player.Id, fighter, 0}, {"", "", 1}});
        clock.Advance(3min);
    };
    // Returns the ratings of the player and of his fighter, and checks on the way that the client
    // is told the same as the rooms. A fighter without a rating yet isn't listed, which counts as
    // 0.
    const auto ratings = [&] {
        const MatchRecord record = accounts->RecordOf(player.Id);
        const auto told = player.Call(GetCharacterStatisticsRequest{fighter}).CharacterStatistics;
        EXPECT_EQ(told.contains("Global") ? told.at("Global") : 0, record.Fighters.at(0).Rating);
        return std::pair(record.Rating, record.Fighters.at(0).Rating);
    };
    for (const char* match : {"first", "second"}) {
        win(match);
        accounts->End(match, {player.Id}, 0);
    }
    const int before = ratings().first;
    EXPECT_GT(before, 20);
    // He has fought with this one fighter alone, so both ratings have grown alike.
    EXPECT_EQ(ratings(), std::pair(before, before));
    win("between");
    accounts->BeginSeason();
    EXPECT_EQ(ratings(), std::pair(0, 0));
    accounts->End("between", {player.Id}, 0);
    const int won = ratings().first;
    EXPECT_GT(won, 0);
    EXPECT_LT(won, before) << "a match that was running counts for the new season, by itself";
    EXPECT_EQ(ratings().second, won);
}

TEST_F(AccountsTest, NonsenseChangesNothing) {
    Player player = LogIn("one");
    // Sends raw text past the typed requests, which could not express most of these bodies.
    const auto send = [&](const char* operation, const std::string& body, const std::string& requestId = "id") {
        return accounts->Handle({0, operation, player.Ticket, requestId, body}).Error.Code;
    };
    const std::string purchase = R"({"StoreId":"store.chests","ItemId":"chest.wood","VirtualCurrency":"SC","Price":)";
    // Negative, too large for an integer, too large for a double, text, null, a fraction and a
    // list: none may be rounded or converted into a price.
    for (const std::string price : {"-1", "99999999999999999999999", "4e2000", "\"400\"", "null", "400.5", "[400]"})
        EXPECT_NE(send("PurchaseItem", purchase + price + "}"), ErrorCode::None) << price;
    EXPECT_EQ(send("PurchaseItem", purchase + "400}", ""), ErrorCode::General) << "without an id";
    // Deeply nested input must be refused before reading it recursively uses up the stack.
    EXPECT_EQ(send("PurchaseItem", std::string(100'000, '[')), ErrorCode::General);
    EXPECT_EQ(send("DROP TABLE player", "{}"), ErrorCode::General);
    // Quotes and SQL are an ordinary name: it is accepted and stored as text, and the calls below
    // show that the table is still there.
    EXPECT_EQ(
        send("UpdateUserTitleDisplayName", R"({"DisplayName":"'); DROP TABLE player; --"})", "name"), ErrorCode::None);
    // The largest amount granted at once is 500, so 501 is just beyond it. A refusal shows as a
    // total of -1.
    for (const int32_t amount : {-1, 501, 2'000'000'000}) {
        const auto result =
            player.Function<IncrementCoinsRequestResult>("IncrementSilverCoins", IncrementCoinsRequest{amount});
        EXPECT_EQ(result.TotalAmount, -1);
    }
    // Nothing, less than nothing, and one more than the 10 QC that he has.
    for (const int32_t amount : {0, -5, 11})
        EXPECT_FALSE(player
                .Function<ConvertPremiumToFreemiumCoinsResult>(
                    "ConvertPremiumToFreemiumCoins", ConvertPremiumToFreemiumCoinsRequest{{}, amount})
                .Success);
    EXPECT_EQ(player.Balance("SC"), 500);
    EXPECT_EQ(player.Balance("QC"), 10);
}

TEST_F(AccountsTest, OneAddressMakesOnlySoManyAccounts) {
    settings.NewAccountsAtOnce = 3;
    Restart();
    for (const char* device : {"a", "b", "c"}) LogIn(device, "café");
    EXPECT_THROW(LogIn("d", "café"), Error);
    // Logging in to an account that exists isn't limited, even when its address has used up its
    // new ones.
    EXPECT_NO_THROW(LogIn("a", "café"));
    EXPECT_NO_THROW(LogIn("d", "elsewhere"));
    // One new account becomes possible every 10 seconds, and not several at once. The refused
    // attempts with "g" cost nothing, or "f" would find no room in the second round.
    for (const char* device : {"e", "f"}) {
        clock.Advance(10s);
        EXPECT_NO_THROW(LogIn(device, "café"));
        EXPECT_THROW(LogIn("g", "café"), Error);
    }
}

TEST_F(AccountsTest, PlayersAreKnownByTheFighterWhomTheyName) {
    Player one = LogIn("one"), two = LogIn("two");
    // One player writes his profile and the other reads it, so this is the portrait that others
    // get to see.
    auto avatar = [&](const std::string& written) {
        one.Call(UpdateUserDataRequest{{{"PlayerProfile", written}}, UserDataPermission::Public});
        return two.Call(GetPlayerProfileRequest{.PlayFabId = one.Id}).PlayerProfile.AvatarUrl;
    };
    EXPECT_EQ(avatar(R"({"PrimaryLegend": "WukongJunior"})"), "portraits/wukongjunior_1");
    // The name becomes part of a path, so one that leads elsewhere, a number, broken JSON and an
    // empty text all give no portrait, and no error either.
    for (const char* rubbish : {R"({"PrimaryLegend": "../secret"})", R"({"PrimaryLegend": 7})", "[", ""})
        EXPECT_EQ(avatar(rubbish), "") << rubbish;
    for (const char* fighter : {"character.thor", "character.spartacus"})
        one.Function<GrantCharacterFromTutorialResult>(
            "GrantCharacterFromTutorial", GrantCharacterFromTutorialRequest{{}, fighter, "main"});
    // Where the profile names nobody, a fighter whom he owns takes the place: Thor, who was
    // granted first.
    EXPECT_EQ(avatar("{}"), "portraits/thor_1") << "before his first match";
}

TEST_F(AccountsTest, FriendsKnowEachOtherAndStrangersSeeOnlyWhatIsPublic) {
    Player one = LogIn("one"), two = LogIn("two");
    one.Call(UpdateUserDataRequest{{{"RS", "{}"}, {"Tutorial", "{}"}}, UserDataPermission::Private});
    // Writing a record again can change who may see it: RS becomes public and Tutorial stays
    // private.
    one.Call(UpdateUserDataRequest{{{"RS", "[1]"}}, UserDataPermission::Public});
    EXPECT_EQ(one.Call(GetUserDataRequest()).Data.size(), 2u);
    const auto seen = two.Call(GetUserDataRequest{.PlayFabId = one.Id}).Data;
    ASSERT_EQ(seen.size(), 1u);
    EXPECT_EQ(seen.at("RS").Value, "[1]");
    one.Call(UpdateUserDataRequest{{{"RS", std::nullopt}}, {}});
    EXPECT_TRUE(two.Call(GetUserDataRequest{.PlayFabId = one.Id}).Data.empty());
    // The keys that a client may write are limited, and an unknown one is refused, not stored.
    EXPECT_EQ(one.ErrorOf(UpdateUserDataRequest{{{"Money", "1"}}, {}}), ErrorCode::General);
    EXPECT_EQ(two.ErrorOf(GetUserReadOnlyDataRequest{one.Id}), ErrorCode::General);

    EXPECT_TRUE(one.Function<FriendRequestResult>("SendFriendRequest", FriendRequest{two.Id}).Success);
    // One request makes both friends at once, without being accepted, so the request in return
    // finds the friendship there.
    const auto again = two.Function<FriendRequestResult>("SendFriendRequest", FriendRequest{one.Id});
    EXPECT_EQ(again.ErrorDetail, FriendRequestErrorDetail::AlreadyFriends);
    EXPECT_EQ(two.Call(GetFriendsListRequest()).Friends.at(0).FriendPlayFabId, one.Id);
    EXPECT_THROW(one.Function<FriendRequestResult>("SendFriendRequest", FriendRequest{one.Id}), Error);
    // Either of them can end it, and it ends for both.
    two.Function<RemoveFriendRequestResult>("RemoveFriend", RemoveFriendRequest{one.Id});
    EXPECT_TRUE(one.Call(GetFriendsListRequest()).Friends.empty());

    // Strangers fill his list, and he still finds room for whom he chooses.
    const auto befriend = [](Player& who, const Player& whom) {
        return who.Function<FriendRequestResult>("SendFriendRequest", FriendRequest{whom.Id}).Success;
    };
    Player three = LogIn("three");
    EXPECT_TRUE(befriend(one, two));
    // With the friend whom he chose himself, 199 strangers fill his list of 200. The fixture
    // allows 1000 new accounts at once, or these logins would be refused.
    for (int i = 0; i < 199; ++i) {
        clock.Advance(1s);
        Player stranger = LogIn(std::to_string(i));
        EXPECT_TRUE(befriend(stranger, one));
    }
    // A full list turns strangers away, but when he asks himself, room is made for the one he
    // chose.
    EXPECT_THROW(befriend(three, one), Error);
    EXPECT_TRUE(befriend(one, three));
    EXPECT_EQ(one.Call(GetFriendsListRequest()).Friends.size(), 200u);
    for (Player* each : {&two, &three}) EXPECT_EQ(each->Call(GetFriendsListRequest()).Friends.size(), 1u);
    // The stranger who came last had to go, and lost the friendship on his side as well. The
    // friend whom the player had chosen earlier was kept.
    EXPECT_TRUE(LogIn("198").Call(GetFriendsListRequest()).Friends.empty());
}

}  // namespace
}  // namespace vorlan::accounts
