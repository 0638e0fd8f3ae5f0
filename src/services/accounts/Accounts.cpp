/*
 * Answers the calls of players about their accounts and books matches, seasons and chores in the
 * database. Handle turns failures into errors of the answer, while Answer serves log-ins and
 * recovery first, finds the player by his ticket and leads the prepared call to Read or Change.
 * Change locks the player's row, looks for an earlier answer to the same request and otherwise
 * runs the work and stores its outcome with it. Ranked matches are booked through Book, which
 * waits for a database that fails, and lock players in the same way.
 */
#include "services/accounts/Accounts.h"

#include "base/JsonText.h"
#include "base/Log.h"
#include "net/WebRequest.h"
#include "services/accounts/Characters.h"
#include "services/accounts/Events.h"
#include "services/accounts/RankedResults.h"
#include "services/accounts/Statistics.h"

#include <algorithm>

namespace vorlan::accounts {
namespace {

// A lost answer is asked for again after many others. So they are kept for a while, but no account fills the disk with them.
constexpr int AnswersOfOne = 300;
// Four answers of the greatest length fit, 4 x 16'000 = 64'000, so a sweep doesn't take away the
// answer that was just stored.
constexpr size_t AnswerBytesOfOne = 64'000, LongestAnswer = 16'000, ShortAnswer = 1'000;
// Up to fifteen answers may pile up beyond the limits before a sweep. Change sweeps at once after
// one longer than ShortAnswer, so these stay small.
constexpr int64_t ChangesBetweenSweeps = 16;

}  // namespace

// The database would also tell with which values it failed, and those may be secrets.
static void LogFailure(const std::string& what, const std::exception& error) {
    const auto* failure = dynamic_cast<const soci::soci_error*>(&error);
    LogError("{0} failed: {1}", what, failure ? failure->get_error_message() : error.what());
}

Accounts::Accounts(const AccountsSettings& settings, const Clock& clock)
    : settings(settings),
      clock(clock),
      content(settings.Content, settings.TitleData),
      database(settings.Database),
      logIns(database, content, clock, settings.Verifiers, settings.NewAccountsAtOnce),
      operations(logIns),
      tokens(settings.SharedKey, clock),
      recovery(database, clock, settings.Postman, settings.Address) {
    RankReferenceAccount();
    // Without a board DoChores forwards no feedback either.
    if (!settings.Board) return;
    database.Write([](Sql& sql) {
        OfferRefusedFeedback(sql);
        return true;
    });
}

// Errors meant for the player and unreadable JSON are told as they are. The text of any other
// exception goes to the log, and the player hears only that the service is in trouble.
AnswerMessage Accounts::Handle(const CallMessage& call, const std::string& address) {
    AnswerMessage answer{.Number = call.Number};
    try {
        answer.Body = Answer(call, address);
    } catch (const Error& error) { answer.Error = error; } catch (const JsonError& error) {
        answer.Error = {ErrorCode::General, error.what()};
    } catch (const std::exception& error) {
        LogFailure(call.Operation, error);
        answer.Error = {ErrorCode::Unavailable, "The service is in trouble"};
    }
    return answer;
}

std::string Accounts::Answer(const CallMessage& call, const std::string& address) {
    // Log-in and recovery come before the ticket is looked at, as whoever needs them may not have
    // one. LogIn gives nothing for other operations.
    if (const auto result = logIns.LogIn(call.Operation, call.Body, address)) return ToJsonText(*result);
    if (call.Operation == SendAccountRecoveryEmailRequest::Call::Name) {
        recovery.SendLetter(ParseRecord<SendAccountRecoveryEmailRequest>(call.Operation, call.Body).Email, address);
        return "{}";
    }
    const std::string player = logIns.PlayerOf(call.Ticket);
    if (call.Operation == GetContentDownloadUrlRequest::Call::Name) return ContentUrl(call.Body);
    if (call.Operation == GetPhotonAuthenticationTokenRequest::Call::Name)
        return ToJsonText(GetPhotonAuthenticationTokenResult{tokens.Issue(player)});
    const PreparedCall prepared = Prepare(call, {player, address});
    // Calls that must happen once go through the stored answers, the others are simply run again
    // when repeated.
    return HappensOnce(prepared.Kind) ? Change(prepared, call, player) : Read(prepared, call, player);
}

static std::optional<AnswerMessage> FindAnswer(Sql& sql, const std::string& player, const std::string& requestId) {
    const auto answered = sql.One<std::string, int64_t>(
        "SELECT answer, error FROM answered_request WHERE player = :1 AND request = :2", player, requestId);
    if (!answered) return std::nullopt;
    const auto& [text, code] = *answered;
    // With code 0 the text is the answer's body, otherwise the error's message. Body then holds
    // the message too, but Change throws the error before it would return it.
    return AnswerMessage{.Error = {ErrorCode(code), code ? text : ""}, .Body = text};
}

// Another service vouches for a player once. Whoever asks again, since the answer was lost, is answered alike.
PreparedCall Accounts::Prepare(const CallMessage& call, const Caller& caller) try {
    return operations.Prepare(call.Operation, call.Body, caller);
} catch (const Error&) {
    bool isAnswered = false;
    database.Read([&](Sql& sql) { isAnswered = FindAnswer(sql, caller.Player, call.RequestId).has_value(); });
    if (!isAnswered) throw;
    // The empty call has nothing to run. It leads Answer to Change, which finds the stored answer
    // before it would run anything.
    return {CallKind::Change, {}};
}

// Takes no lock and leaves Change at its default, which is enough for reading. LockPlayer adds
// both.
Transaction Accounts::MakeTransaction(Sql& sql, const CallMessage& call, const std::string& player) const {
    return {.Db = sql,
        .Content = content,
        .Environment = settings.Environment,
        .Now = clock.Now(),
        .Player = player,
        .Reason = call.Operation,
        .RequestId = call.RequestId,
        .BelievesPlayer = settings.IsForOnePlayer};
}

// The newest stay, whatever the clock has done meanwhile.
static void ForgetAnswers(Transaction& call) {
    // Goes from the newest answer to older ones and keeps the change number of the last that fits
    // both limits. After four answers of 16'000 bytes the sum is 64'000 and still fits; a fifth of
    // 500 makes 64'500, so it and all older ones go. Without any answers oldest stays 0 and
    // nothing is deleted.
    int count = 0;
    size_t bytes = 0;
    int64_t oldest = 0;
    call.Db.Each<int64_t, std::string>(
        "SELECT change, answer FROM answered_request WHERE player = :1 ORDER BY change DESC",
        [&](int64_t change, const std::string& answer) {
            bytes += answer.size();
            if (++count <= AnswersOfOne && bytes <= AnswerBytesOfOne) oldest = change;
        },
        call.Player);
    call.Db.Do("DELETE FROM answered_request WHERE player = :1 AND change < :2", call.Player, oldest);
}

// Counting up the player's changes holds back his other calls, in other processes too.
Transaction Accounts::LockPlayer(Sql& sql, const CallMessage& call, const std::string& player) const {
    const auto row =
        sql.One<int64_t>("UPDATE player SET changes = changes + 1 WHERE id = :1 RETURNING changes", player);
    // The ticket may be good while its account is gone; then no row is updated.
    if (!row) throw Error{ErrorCode::NotLoggedIn, "Please log in"};
    Transaction transaction = MakeTransaction(sql, call, player);
    transaction.Change = std::get<0>(*row);
    return transaction;
}

// A refused request leaves nothing behind. One that may be asked again is thrown, and then nobody remembers it.
static AnswerMessage AnswerOnce(const PreparedCall& prepared, Transaction& transaction) {
    AnswerMessage answer;
    // Going back to a savepoint undoes the work but keeps the player's lock and his new change
    // number, which the stored refusal still needs.
    transaction.Db.Do("SAVEPOINT request");
    try {
        answer.Body = prepared.Run(transaction);
        // Checked inside the try, so that work with too long an answer is undone like any other
        // refusal.
        if (answer.Body.size() > LongestAnswer) throw Error{ErrorCode::General, "That is too much at once"};
    } catch (const Error& error) {
        // These pass, so Change stores no answer and the same request id may be tried again later.
        if (error.Code == ErrorCode::TooManyCalls || error.Code == ErrorCode::Unavailable) throw;
        answer.Error = error;
    }
    // IsRefused undoes the work without an error: the body is still answered. Going back leaves
    // the savepoint in place, so it is released either way.
    if (transaction.IsRefused || answer.Error.Code != ErrorCode::None) transaction.Db.Do("ROLLBACK TO request");
    transaction.Db.Do("RELEASE request");
    return answer;
}

// Of refused calls, too. Whoever has no room left for an event goes on without it.
static void TellOfCall(const PreparedCall& prepared, Transaction& transaction) {
    if (prepared.Event.empty()) return;
    // The call before may have set this, and AnswerOnce would then undo the event as well.
    transaction.IsRefused = false;
    const auto tell = [&](Transaction& call) {
        KeepEvent(call, ExecuteCloudScriptRequest::Call::Name, boost::json::object{{"FunctionName", prepared.Event}});
        return std::string();
    };
    // The answer is dropped, and with it most refusals. The two errors that AnswerOnce lets pass
    // still reach the caller.
    AnswerOnce({CallKind::Report, tell}, transaction);
}

std::string Accounts::Read(const PreparedCall& prepared, const CallMessage& call, const std::string& player) {
    // The event is written in a transaction of its own before the reading, so a read that fails
    // has been told of too. Calls without an event take no lock.
    if (!prepared.Event.empty())
        database.Write([&](Sql& sql) {
            Transaction transaction = LockPlayer(sql, call, player);
            TellOfCall(prepared, transaction);
            if (transaction.Change % ChangesBetweenSweeps == 0) ForgetAnswers(transaction);  // it counts as a change
            return true;
        });
    std::string result;
    database.Read([&](Sql& sql) {
        Transaction transaction = MakeTransaction(sql, call, player);
        result = prepared.Run(transaction);
    });
    return result;
}

// What was answered once is answered alike, refusals too: who was told that nothing was paid may rely on it, even if an
// earlier message of the same request comes late.
std::string Accounts::Change(const PreparedCall& prepared, const CallMessage& call, const std::string& player) {
    // The id is the key under which the answer is found again, so a change can't do without one.
    if (call.RequestId.empty() || call.RequestId.size() > 64) throw Error{ErrorCode::General, "The request has no id"};
    AnswerMessage answer;
    database.Write([&](Sql& sql) {
        // The lock comes before the search. Otherwise two copies of one request that arrive
        // together could both find no answer, and both would run.
        Transaction transaction = LockPlayer(sql, call, player);
        if (auto answered = FindAnswer(sql, player, call.RequestId)) {
            answer = std::move(*answered);
            return false;
        }
        answer = AnswerOnce(prepared, transaction);
        TellOfCall(prepared, transaction);
        const Error& error = answer.Error;
        // One column holds either the body or the error's message, and the code tells which.
        // FindAnswer takes 0 for success, so ErrorCode::None has to stay 0.
        sql.Do(
            "INSERT INTO answered_request (player, request, answer, error, at, change) VALUES (:1, :2, :3, :4, :5, :6)",
            player, call.RequestId, error.Code == ErrorCode::None ? answer.Body : error.Message, int(error.Code),
            transaction.Milliseconds(), transaction.Change);
        if (transaction.Change % ChangesBetweenSweeps == 0 || answer.Body.size() > ShortAnswer)
            ForgetAnswers(transaction);
        return true;
    });
    // Thrown after Write rather than within it, so that the refusal is stored first.
    if (answer.Error.Code != ErrorCode::None) throw answer.Error;
    return answer.Body;
}

std::string Accounts::ContentUrl(const std::string& body) const {
    const auto request = ParseRecord<GetContentDownloadUrlRequest>(GetContentDownloadUrlRequest::Call::Name, body);
    // These characters can stand in an address without escaping: "maps/a_1.png" passes, "a b"
    // doesn't.
    const bool isName = std::ranges::all_of(request.Key, [](unsigned char each) {
        return std::isalnum(each) || std::string_view("._-/").find(char(each)) != std::string_view::npos;
    });
    if (settings.Address.empty() || !isName) throw Error{ErrorCode::General, "There is no such content"};
    return ToJsonText(GetContentDownloadUrlResult{WithPath(settings.Address, "/content/" + request.Key)});
}

// Runs at the start and again after each new season. The account is added first, since LockPlayer
// throws when there is no row for it.
void Accounts::RankReferenceAccount() {
    const std::string& player = content.Rules.ReferenceAccount;
    logIns.AddAccount(player);
    database.Write([&](Sql& sql) {
        Transaction transaction = LockPlayer(sql, {}, player);
        SetStatistic(transaction, content.Rules.GlobalStatistic, -1);
        return true;
    });
}

// Nobody tells of a match twice. So a database that is away for a moment is waited for.
void Accounts::Book(const std::function<bool(Sql&)>& work) {
    constexpr int MostTries = 30;
    for (int tries = 1;; ++tries) {
        try {
            return database.Write(work);
        } catch (const soci::soci_error& error) {
            // The last failure goes to the caller, and the match isn't booked.
            if (tries == MostTries) throw;
            LogFailure("Booking a ranked match", error);
        }
        std::this_thread::sleep_for(std::chrono::seconds(1));
    }
}

void Accounts::Begin(const std::string& matchId, const std::vector<RankedPlayer>& players) {
    Book([&](Sql& sql) {
        BeginRankedMatch(sql, content, Ranked(), clock.Now(), settings.Server, matchId, players);
        return true;
    });
}

void Accounts::End(
    const std::string& matchId, const std::vector<std::string>& present, std::optional<int32_t> winningTeam) {
    Book([&](Sql& sql) {
        // Players are locked through this callback, which also counts up their changes. The
        // match's id serves as the request's id.
        EndRankedMatch(sql, matchId, present, winningTeam, [&](const std::string& player) {
            return LockPlayer(sql, {.Operation = "RankedMatch", .RequestId = matchId}, player);
        });
        return true;
    });
}

void Accounts::EndRunningMatches() {
    std::map<std::string, std::vector<std::string>> matches;
    // The list is read to its end first, as each End opens a write of its own. Asking by
    // settings.Server leaves the matches of other servers alone.
    database.Read([&](Sql& sql) { matches = RunningRankedMatches(sql, settings.Server); });
    for (const auto& [id, players] : matches) {
        // One match that can't be ended doesn't keep the rest from it.
        try {
            // All its players count as present, and no team wins.
            End(id, players, std::nullopt);
        } catch (const std::exception& error) { LogFailure("Ending a ranked match", error); }
    }
}

MatchRecord Accounts::RecordOf(const std::string& playFabId) {
    MatchRecord record;
    database.Read([&](Sql& sql) {
        Transaction call = MakeTransaction(sql, {}, playFabId);
        record = MatchRecordOf(call);
    });
    return record;
}

std::optional<std::string> Accounts::SpeakerName(const std::string& playFabId) {
    std::optional<std::string> name;
    database.Read([&](Sql& sql) {
        // A banned player gets no name, just like one who doesn't exist.
        const auto row = sql.One<std::string>("SELECT name FROM player WHERE id = :1 AND banned = 0", playFabId);
        if (row) name = std::get<0>(*row);
    });
    return name;
}

void Accounts::NoteMatch(const std::string& playFabId) {
    database.Write([&](Sql& sql) {
        // A row that is already there stays, so noting a match again doesn't set paid back to 0.
        sql.Do("INSERT INTO unranked_match (player, begun, paid) VALUES (:1, :2, 0) ON CONFLICT DO NOTHING", playFabId,
            clock.Now().time_since_epoch().count());
        return true;
    });
}

// Failures are logged and not passed on, so the caller needn't handle them, and the next run finds
// the same rows again.
void Accounts::DoChores() {
    try {
        database.Write([&](Sql& sql) {
            // In milliseconds, as the times in these tables are: 30 days are 2'592'000'000.
            const int64_t old = clock.Now().time_since_epoch().count() - settings.DaysKept * MillisecondsOfDay;
            // A request repeated after its answer is gone runs as a new one, so DaysKept must be
            // longer than clients go on repeating.
            sql.Do("DELETE FROM answered_request WHERE at < :1", old);
            sql.Do("DELETE FROM event WHERE at < :1", old);
            sql.Do("DELETE FROM ranked_match WHERE begun < :1", old);
            sql.Do("DELETE FROM unranked_match WHERE begun < :1", old);
            ForgetFeedback(sql, old);
            return true;
        });
        // Gets the database rather than the transaction above, which has ended by now.
        if (settings.Board) ForwardFeedback(database, settings.Board, clock.Now());
    } catch (const std::exception& error) { LogFailure("Tidying up", error); }
}

int32_t Accounts::BeginSeason() {
    int32_t season = 0;
    database.Write([&](Sql& sql) {
        // Read and counted up in the same write as the new row: after season 4 comes 5.
        season = CurrentSeason(sql, content.Rules) + 1;
        sql.Do("INSERT INTO season (number, begun) VALUES (:1, :2)", season, clock.Now().time_since_epoch().count());
        return true;
    });
    // Follows the write, since it opens writes of its own.
    RankReferenceAccount();
    return season;
}

}  // namespace vorlan::accounts
