/*
 * Checks what the service keeps in its database, how much of it, and for how long. The tests act
 * as players through a running service and move its clock by hand, then open settings.Database on
 * their own to count rows and bytes. Where an older database is needed, they stop the service,
 * take the schema back and restart. Cleaning up and passing on reports are set off by calling
 * DoChores, so a test decides when they happen.
 */
#include "base/Log.h"
#include "services/accounts/AccountsFixture.h"

#include <sqlite3.h>

#include <atomic>

namespace vorlan::accounts {
namespace {

using namespace std::chrono_literals;

// What players leave with the service, and how little room it may take.
using StorageTest = AccountsFixture;

// Takes two reports through the three things a board can do: fail, refuse and accept.
TEST_F(StorageTest, WhatPlayersSayIsPassedOnUntilSomebodyTakesIt) {
    const LogCapture log;
    std::vector<std::string> heard;
    bool isAwake = false;
    // Throwing stands for a board that can't be reached, false for one that refuses the report. A
    // report is noted as heard even if it is refused, so the list counts attempts that got
    // through, not reports that were accepted.
    settings.Board = [&](const SendFeedbackRequest& report) {
        if (!isAwake) throw std::runtime_error("the board is away");
        heard.push_back(report.Sections.at(0).Lines.at(0));
        return report.ListId == "list";
    };
    // The service has to start anew with the board that was just set.
    Restart();
    Player player = LogIn("one");
    player.Call(SendFeedbackRequest{"Feedback", "no list", {{"Suggestions", 0, {"Fewer hats!"}}}});
    player.Call(SendFeedbackRequest{"Feedback", "list", {{"Suggestions", 0, {"More hats!"}}}});
    for (int minute = 0; minute < 25; ++minute) {
        accounts->DoChores();
        clock.Advance(1min);
        // Set after the chores of the same pass, so the passes for minutes 0 to 6 meet a board
        // that is away and those for 7 to 24 one that answers. Both reports must get through in
        // these 18 passes, and only once each.
        isAwake = minute > 5;
    }
    EXPECT_EQ(player.ErrorOf(SendFeedbackRequest{std::string(20'000, '!')}), ErrorCode::General);
    EXPECT_THAT(heard, testing::ElementsAre("Fewer hats!", "More hats!"));
    clock.Advance(40 * 24h);
    accounts->DoChores();
    EXPECT_EQ(heard.size(), 2u) << "who has refused it isn't asked every day";
    Restart();
    accounts->DoChores();
    EXPECT_EQ(heard.back(), "Fewer hats!") << "an operator may have mended the board";
}

// The limit holds for all that one player leaves, so filling one table takes room from the others.
TEST_F(StorageTest, EverybodyKeepsLittle) {
    Player player = LogIn("one");
    const auto write = [&](const char* key, size_t size) {
        return player.ErrorOf(UpdateUserDataRequest{{{key, std::string(size, 'x')}}});
    };
    const auto event = [&](size_t size) {
        return player.ErrorOf(WritePlayerEventRequest{"Event", {{"text", std::string(size, 'x')}}});
    };
    // Together 190,000 characters, about three times what may stay. All are accepted, because new
    // events push out old ones.
    for (int i = 0; i < 100; ++i) ASSERT_EQ(event(1'900), ErrorCode::None);
    EXPECT_EQ(event(2'000), ErrorCode::General);
    EXPECT_EQ(write("Tutorial", 40'000), ErrorCode::None) << "old events make way";
    // With the 40,000 of Tutorial this would make 70,000, and unlike events a player's progress
    // isn't thrown away to make room.
    EXPECT_EQ(write("General", 30'000), ErrorCode::General);
    // About 120,000 characters of tokens. Whether a single one is accepted doesn't matter here,
    // only the sum that is taken below.
    for (int i = 0; i < 30; ++i)
        player.ErrorOf(AndroidDevicePushNotificationRegistrationRequest{std::to_string(i) + std::string(4'000, 'x')});
    size_t bytes = 0;
    Database(settings.Database).Read([&](Sql& sql) {
        for (const char* column :
            {"SELECT value FROM user_data", "SELECT body FROM event", "SELECT token FROM push_token"})
            sql.Each<std::string>(column, [&](const std::string& text) { bytes += text.size(); });
    });
    // Only one player has logged in, so the whole tables are his. The lower bound shows that
    // making room doesn't throw away much more than it must.
    EXPECT_LE(bytes, 64'000u);
    EXPECT_GT(bytes, 50'000u);
    // Having fought must not widen the limit: the same write is refused as before the match.
    accounts->NoteMatch(player.Id);
    accounts->Begin("match", {{player.Id, "", 0}});
    EXPECT_EQ(write("General", 30'000), ErrorCode::General) << "thousands of accounts may fight every day";
}

TEST_F(StorageTest, WhoeverReportsMuchStillSavesHisProgress) {
    Player player = LogIn("one");
    const auto report = [&] {
        return player.ErrorOf(
            SendFeedbackRequest{"Feedback", "list", {{"Suggestions", 0, {std::string(15'000, 'x')}}}});
    };
    // These are 90,000 characters, more than the 64,000 that the test above grants for everything
    // else, and still 50,000 of progress must fit in afterwards. Reports therefore may not use up
    // the room for user data; they have a limit of their own, which the seventh meets.
    for (int i = 0; i < 6; ++i) EXPECT_EQ(report(), ErrorCode::None);
    EXPECT_EQ(player.ErrorOf(UpdateUserDataRequest{{{"General", std::string(50'000, 'x')}}}), ErrorCode::None);
    EXPECT_EQ(report(), ErrorCode::General) << "nobody would read it";
}

TEST_F(StorageTest, WhoeverMightKeepMuchInAnOlderDatabaseStillMay) {
    // The reward marks "old" as somebody who has played a match, which "new" never does. That is
    // all that tells the two apart after the restart.
    LogIn("old").Function<GrantItemsAfterMatchResult>(
        "GrantItemsAfterMatch", GrantItemsAfterMatchRequest{{}, "main", {true}});
    LogIn("new");
    // Ends the running service before its tables are changed; the next start then finds a database
    // of an older version.
    accounts.reset();
    // What the later schema versions have added must go together with the version number, since
    // the restart goes by that number when it brings the database up to date.
    Database(settings.Database).Write([](Sql& sql) {
        sql.Run("ALTER TABLE player DROP COLUMN has_fought");
        sql.Run("ALTER TABLE answered_request DROP COLUMN change");
        sql.Run("ALTER TABLE fighter_statistic DROP COLUMN season");
        sql.Run("DROP INDEX unranked_match_begun");
        sql.Run("UPDATE schema_version SET version = 9");
        return true;
    });
    Restart();
    // The values make 64,001 characters, just above the usual limit.
    const UpdateUserDataRequest much{{{"General", std::string(64'000, 'x')}, {"Tutorial", "x"}}};
    EXPECT_EQ(LogIn("old").ErrorOf(much), ErrorCode::None);
    EXPECT_EQ(LogIn("new").ErrorOf(much), ErrorCode::General);
}

TEST_F(StorageTest, FightersOfAnOlderDatabaseKeepOnlyWhatTheyHaveReachedInThisSeason) {
    // Gives the player's id and that of his fighter, in the order in which `win` uses them.
    const auto join = [&](const std::string& device) {
        Player player = LogIn(device);
        const GrantCharacterFromTutorialRequest thor{{}, "character.thor", "main"};
        const auto result = player.Function<GrantCharacterFromTutorialResult>("GrantCharacterFromTutorial", thor);
        return std::pair(player.Id, result.GrantedCharacter.CharacterId);
    };
    const auto win = [&](const auto& player) {
        // Each match needs an id of its own, so that the second win isn't taken for the first.
        const std::string match = AccountsClient::NewRequestId();
        accounts->Begin(match, {{player.first, player.second, 0}, {"", "", 1}});
        clock.Advance(3min);
        accounts->End(match, {player.first}, 0);
    };
    const auto away = join("away"), here = join("here");
    win(away);
    // Falls between the two wins, so that of "away" belongs to the season before and that of
    // "here" to the current one.
    accounts->BeginSeason();
    win(here);
    // Asks whatever service `accounts` holds at the moment of the call, and so works before and
    // after the restart.
    const auto rating = [&](const auto& player) { return accounts->RecordOf(player.first).Fighters.at(0).Rating; };
    const int before = rating(here);
    accounts.reset();
    // Without this column the rows don't say to which season a rating belongs. The restart has to
    // find that out, keeping the rating of "here" and dropping that of "away".
    Database(settings.Database).Write([](Sql& sql) {
        sql.Run("ALTER TABLE fighter_statistic DROP COLUMN season");
        sql.Run("UPDATE schema_version SET version = version - 1");
        return true;
    });
    Restart();
    EXPECT_GT(before, 0);
    EXPECT_EQ(rating(here), before);
    EXPECT_EQ(rating(away), 0);
}

TEST_F(StorageTest, NobodyFillsTheDisk) {
    Player player = LogIn("one");
    const auto count = [this](const char* statement) {
        int64_t rows = 0;
        Database(settings.Database).Read([&](Sql& sql) { rows = std::get<0>(*sql.One<int64_t>(statement)); });
        return rows;
    };
    constexpr const char *Events = "SELECT COUNT(*) FROM event", *Answers = "SELECT COUNT(*) FROM answered_request",
                         *Reports = "SELECT COUNT(*) FROM feedback", *Matches = "SELECT COUNT(*) FROM ranked_match";
    // Makes 800 requests in 400 seconds of the service's time, far more than may stay of each
    // kind.
    for (int i = 0; i < 400; ++i) {
        player.Call(WritePlayerEventRequest{"Event", {}});
        player.Call(SendFeedbackRequest{"Feedback", "list"});
        clock.Advance(1s);
    }
    EXPECT_LE(count(Events), 100);
    EXPECT_LE(count(Reports), 20);
    EXPECT_LE(count(Answers), 601);
    // Gives the table of matches a row whose age can be tested; the match is never ended.
    accounts->Begin("match", {{player.Id, "", 0}});
    // The days add up: the first look comes after 29 days, the second after 60.
    for (const auto& [days, isKept] : {std::pair(29, true), {31, false}}) {
        clock.Advance(days * 24h);
        accounts->DoChores();
        for (const char* rows : {Events, Answers, Matches}) EXPECT_EQ(count(rows) > 0, isKept) << rows << days;
    }
    EXPECT_GT(count(Reports), 0) << "nobody has read them yet";
}

std::atomic<int> mostSteps = 0;  // that SQLite has needed for one statement

// SQLite calls this as a statement finishes. The last argument, 1, sets the statement's counter
// back to zero, so a prepared statement that runs repeatedly is measured for each run and not for
// their sum.
int CountSteps(unsigned, void*, void* statement, void*) {
    const int steps = sqlite3_stmt_status(static_cast<sqlite3_stmt*>(statement), SQLITE_STMTSTATUS_VM_STEP, 1);
    mostSteps = std::max(mostSteps.load(), steps);
    return 0;
}

// Has the form of an extension's entry point, which SQLite calls for each connection it opens. In
// this way the service's own connection is watched although the test can't reach it.
int WatchStatements(sqlite3* database, char**, const sqlite3_api_routines*) {
    return sqlite3_trace_v2(database, SQLITE_TRACE_PROFILE, CountSteps, nullptr);
}

// All who write wait meanwhile.
TEST_F(StorageTest, ChoresLookAtNothingThatIsStillYoung) {
    Database(settings.Database).Write([&](Sql& sql) {
        const auto add = [&](const std::string& row) {
            // Yields the numbers 1 to 2000 as `each`, so one INSERT ... SELECT makes 2,000 rows
            // that differ in i.
            sql.Run("WITH RECURSIVE each(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM each WHERE i < 2000) " + row);
        };
        const std::string now = std::to_string(clock.Now().time_since_epoch().count());
        add("INSERT INTO answered_request (player, request, answer, at) SELECT 'x', i, '', " + now + " FROM each");
        add("INSERT INTO event SELECT 'x', i, '', '', " + now + " FROM each");
        add("INSERT INTO feedback SELECT 'x', i, '', " + now + ", 9223372036854775807 FROM each");
        add("INSERT INTO unranked_match SELECT i, " + now + ", 0 FROM each");
        add("INSERT INTO ranked_match (id, player, team, reward, begun, state, rated, paid) SELECT i, 'x', 0, 0, " +
            now + ", 1, 0, 0 FROM each");
        return true;
    });
    const auto watch = reinterpret_cast<void (*)()>(WatchStatements);
    // Applies only to connections opened from here on, and so has to come before the restart.
    sqlite3_auto_extension(watch);
    Restart();
    // Forgets the statements of the start itself, which may take more steps than chores should.
    mostSteps = 0;
    accounts->DoChores();
    // The registration holds for the whole process and would go on to watch the databases of later
    // tests.
    sqlite3_cancel_auto_extension(watch);
    // Proves that the watch was at work; otherwise the next line would pass with nothing measured.
    EXPECT_GT(mostSteps, 0);
    // Reading through a table of 2,000 rows takes at least a step for each, so staying below 200
    // means that no statement went through all of them.
    EXPECT_LT(mostSteps, 200);
}

// A new player's steps are told once, and each match tells more. Nor does it help to call everything a first step.
TEST_F(StorageTest, FirstStepsStayAmongWhateverElseIsTold) {
    const auto names = [this](const Player& player) {
        std::map<std::string, int> count;
        Database(settings.Database).Read([&](Sql& sql) {
            sql.Each<std::string>(
                "SELECT name FROM event WHERE player = :1", [&](const std::string& name) { ++count[name]; }, player.Id);
        });
        return count;
    };
    Player player = LogIn("one"), chatty = LogIn("two");
    // The request id is made of name and number, so telling the same name again repeats the former
    // requests instead of making new ones.
    const auto tell = [](Player& who, const char* name, int times, size_t size) {
        for (int i = 0; i < times; ++i)
            who.Call(WritePlayerEventRequest{name, {{"Info", std::string(size, 'x')}}}, name + std::to_string(i));
    };
    tell(player, "FueFunnel", 60, 100);
    tell(player, "FueFunnel", 60, 100);  // again, since the answers were lost
    // Of these 110 only 100 stay, and they push out none of the 60 first steps.
    tell(player, "AfterMatchReport", 110, 300);
    EXPECT_EQ(names(player), (std::map<std::string, int>{{"AfterMatchReport", 100}, {"FueFunnel", 60}}));
    // Now bytes run short rather than rows: 76,000 characters are more than a player may keep, yet
    // the first steps stay.
    tell(player, "Long", 40, 1'900);
    EXPECT_EQ(names(player)["FueFunnel"], 60);
    tell(chatty, "FueFunnel", 110, 10);
    EXPECT_EQ(names(chatty)["FueFunnel"], 100);

    const auto ask = [&](const char* function, const boost::json::value& parameter, bool isToldOf) {
        // Uses Call, not Function, since a function's refusal would be thrown there. Here it
        // remains within the answer.
        chatty.Call(ExecuteCloudScriptRequest{
            .FunctionName = function, .GeneratePlayStreamEvent = isToldOf, .FunctionParameter = parameter});
    };
    for (const bool isToldOf : {false, true}) {
        ask("GetServerTime", boost::json::object(), isToldOf);
        ask("IncrementSilverCoins", {{"Amount", 5}}, isToldOf);
        ask("IncrementSilverCoins", {{"Amount", -5}}, isToldOf);  // is refused
    }
    // Of the six calls the three with isToldOf leave an event, the refused one among them.
    EXPECT_EQ(names(chatty)["ExecuteCloudScript"], 3);
}

TEST_F(StorageTest, AGameHearsWhatItsRequestHasChanged) {
    Player player = LogIn("one");
    const auto logs = [&](int amount) {
        std::vector<std::string> lines;
        // The log lines stand beside the function's own result, which is all that Function would
        // return.
        const auto result = player.Call(ExecuteCloudScriptRequest{
            .FunctionName = "IncrementSilverCoins", .FunctionParameter = {{"Amount", amount}}});
        for (const LogStatement& line : result.Logs) lines.push_back(line.Message);
        return lines;
    };
    EXPECT_THAT(logs(5), testing::ElementsAre("SC: 5"));
    EXPECT_THAT(logs(-5), testing::IsEmpty());
}

// Some repeat what was asked for.
TEST_F(StorageTest, NobodyFillsTheDiskWithAnswers) {
    Player player = LogIn("one");
    const auto ask = [&](size_t length) {
        // The answer to this function holds the tag again, so the length of the request decides
        // how much is stored for it.
        const AddPlayerTagsRequest request{{std::string(length, 'x')}};
        return player.ErrorOf(
            ExecuteCloudScriptRequest{.FunctionName = "AddPlayerTags", .FunctionParameter = WriteJson(request)});
    };
    EXPECT_EQ(ask(900'000), ErrorCode::General);
    // The rounds share one player and one table. The last adds just 32,000 characters of tags, so
    // reaching the lower bound there takes answers left from the round before.
    for (const size_t length : {15'000, 900, 100}) {
        for (int i = 0; i < 320; ++i, clock.Advance(1s)) ASSERT_EQ(ask(length), ErrorCode::None);
        size_t bytes = 0;
        Database(settings.Database).Read([&](Sql& sql) {
            sql.Each<std::string>(
                "SELECT answer FROM answered_request", [&](const std::string& answer) { bytes += answer.size(); });
        });
        EXPECT_LE(bytes, 80'000u) << length;
        EXPECT_GE(bytes, 45'000u) << "lost ones are asked for again";
    }
}

// Calls that are told of count as changes: whoever mixes them in could keep his answers off the swept ones.
TEST_F(StorageTest, NobodyGetsRoundTheSweepOfAnswers) {
    const ExecuteCloudScriptRequest toldOf{
        .FunctionName = "GetServerTime", .GeneratePlayStreamEvent = true, .FunctionParameter = boost::json::object()};
    // The two kinds of call alternate, so one more at the start swaps their places in the count. A
    // sweep that comes after every so many requests would otherwise be tried with only one of the
    // two orders.
    for (const int before : {0, 1}) {
        Player player = LogIn(std::to_string(before));
        for (int i = 0; i < before; ++i) player.Call(toldOf);
        for (int i = 0; i < 330; ++i) {
            player.Call(WritePlayerEventRequest{"Event", {}});
            player.Call(toldOf);
        }
        Database(settings.Database).Read([&](Sql& sql) {
            // Counts for this player alone, as the second round finds the first player's answers
            // in the same table.
            const auto count = sql.One<int64_t>("SELECT COUNT(*) FROM answered_request WHERE player = :1", player.Id);
            EXPECT_LE(std::get<0>(*count), 316);
        });
    }
}

}  // namespace
}  // namespace vorlan::accounts
