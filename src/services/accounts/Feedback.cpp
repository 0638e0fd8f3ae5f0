/*
 * Keeps reports of players and passes them on to a board, steered by the column `due`. A new
 * report is due at once, one that is being forwarded only later, and one that was taken or refused
 * at no time. ForwardFeedback claims what is due in one transaction, calls the board outside of
 * it, and notes each outcome in another.
 */
#include "services/accounts/Feedback.h"

#include "services/accounts/Operations.h"
#include "services/accounts/PlayerData.h"

#include <limits>

namespace vorlan::accounts {
namespace {

constexpr size_t LongestReport = 16'000;
constexpr int ReportsOfOne = 20;  // that are kept for a player
// Ten minutes in milliseconds. A report whose forwarding was cut short becomes due again after
// that.
constexpr int64_t TimeToForward = 600'000;
constexpr int64_t Forwarded = std::numeric_limits<int64_t>::max(), Refused = Forwarded - 1;  // due at no time

EmptyResult SendFeedback(Transaction& call, const SendFeedbackRequest& request) {
    const std::string report = ToJsonText(request);
    if (report.size() > LongestReport) throw Error{ErrorCode::General, "A report has at most 16 KB"};
    call.Db.Do("INSERT INTO feedback (player, change, report, at, due) VALUES (:1, :2, :3, :4, :5)", call.Player,
        call.Change, report, call.Milliseconds(), call.Milliseconds());
    // The 21st newest and all older ones go, whether forwarded or not.
    call.Db.Do(
        "DELETE FROM feedback WHERE player = :1 AND change <= "
        "(SELECT change FROM feedback WHERE player = :2 ORDER BY change DESC LIMIT 1 OFFSET :3)",
        call.Player, call.Player, ReportsOfOne);
    KeepLittle(call);
    return {};
}

struct KeptReport {
    std::string Player;
    int64_t Change;
    std::string Text;
};

}  // namespace

void ForwardFeedback(Database& database, const FeedbackBoard& board, UtcTime now) {
    const int64_t time = now.time_since_epoch().count();
    std::vector<KeptReport> reports;
    // Moving `due` ahead claims the reports, so another process that asks meanwhile doesn't get
    // them.
    database.Write([&](Sql& sql) {
        // Write may run this again, and reports from the first run would then be in the list
        // twice.
        reports.clear();
        sql.Each<std::string, int64_t, std::string>(
            "UPDATE feedback SET due = :1 WHERE due <= :2 RETURNING player, change, report",
            [&](const std::string& player, int64_t change, const std::string& report) {
                reports.push_back({player, change, report});
            },
            time + TimeToForward, time);
        return !reports.empty();
    });
    for (const KeptReport& kept : reports) {
        // One that is refused doesn't hold back the others.
        const bool isTaken = board(ParseRecord<SendFeedbackRequest>("feedback", kept.Text));
        database.Write([&](Sql& sql) {
            // The report may have been deleted meanwhile, and then there is nothing to commit.
            return sql.Do("UPDATE feedback SET due = :1 WHERE player = :2 AND change = :3",
                       isTaken ? Forwarded : Refused, kept.Player, kept.Change) == 1;
        });
    }
}

void OfferRefusedFeedback(Sql& sql) { sql.Do("UPDATE feedback SET due = 0 WHERE due = :1", Refused); }

// Refused and waiting reports stay, however old they are.
void ForgetFeedback(Sql& sql, int64_t before) {
    sql.Do("DELETE FROM feedback WHERE due = :1 AND at < :2", Forwarded, before);
}

void AddFeedbackOperations(Operations& operations) { operations.Add(SendFeedback); }

}  // namespace vorlan::accounts
