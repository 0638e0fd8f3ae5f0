/*
 * Stores events of players and limits how many stay. Each new one is checked, inserted and
 * followed by a deletion of the oldest of its group, which is either first steps or all others.
 * KeepLittle comes last, and like the deletion it must see the new row.
 */
#include "services/accounts/Events.h"

#include "services/accounts/Operations.h"
#include "services/accounts/PlayerData.h"

namespace vorlan::accounts {
namespace {

constexpr int EventsOfOne = 100;
constexpr size_t LongestEvent = 2'000;

EmptyResult WritePlayerEvent(Transaction& call, const WritePlayerEventRequest& request) {
    KeepEvent(call, request.EventName, request.Body);
    return {};
}

}  // namespace

void KeepEvent(Transaction& call, const std::string& name, const boost::json::value& body) {
    const std::string text = boost::json::serialize(body);
    if (name.empty() || name.size() > 100 || text.size() > LongestEvent)
        throw Error{ErrorCode::General, "An event has a name and at most 2 KB"};
    call.Db.Do("INSERT INTO event (player, change, name, body, at) VALUES (:1, :2, :3, :4, :5)", call.Player,
        call.Change, name, text, call.Milliseconds());
    // OFFSET skips the 100 newest, so the row found is the 101st, and it goes with all older ones.
    // With 100 or fewer the inner query gives NULL and nothing is deleted.
    constexpr const char *OldSteps =
                             "DELETE FROM event WHERE player = :1 AND name = :2 AND change <= "
                             "(SELECT change FROM event WHERE player = :3 AND name = :4 "
                             "ORDER BY change DESC LIMIT 1 OFFSET :5)",
                         *OldOthers =
                             "DELETE FROM event WHERE player = :1 AND name <> :2 AND change <= "
                             "(SELECT change FROM event WHERE player = :3 AND name <> :4 "
                             "ORDER BY change DESC LIMIT 1 OFFSET :5)";
    call.Db.Do(name == FirstStepEvent ? OldSteps : OldOthers, call.Player, FirstStepEvent, call.Player, FirstStepEvent,
        EventsOfOne);
    // Throws when not even the new event fits.
    KeepLittle(call);
}

void AddEventOperations(Operations& operations) { operations.Add(WritePlayerEvent); }

}  // namespace vorlan::accounts
