/*
 * Holds the tables of the account service as a list of steps, each a text of SQL, and cuts them
 * into single statements for SQLite or PostgreSQL. Most tables name the player in their key, but
 * no foreign key ties them to him: whoever deletes a player has to clear the other tables too.
 * Some rules are kept by the database itself. A balance can't fall below 0 or exceed what a signed
 * 32-bit number holds, and a stack of items can't stay at 0 uses, so the row must go with the last
 * one.
 */
#include "services/accounts/Schema.h"

#include <string_view>

namespace vorlan::accounts {
namespace {

// Times are milliseconds since 1970, days count from there too. No column is ever null. What was released stays as it
// is: a change of the tables is a new step. Small rows stand in the order of their keys, so that what belongs to a player
// lies together: "WITHOUT ROWID", as SQLite says.
constexpr std::string_view Steps[] = {R"(
CREATE TABLE player (
    id TEXT PRIMARY KEY,                     -- 16 hexadecimal digits
    changes BIGINT NOT NULL,                 -- counted up by each call that changes something, which locks the player
    log_ins BIGINT NOT NULL DEFAULT 0,
    created BIGINT NOT NULL,
    name TEXT NOT NULL DEFAULT '',
    language TEXT NOT NULL DEFAULT '',
    banned BIGINT NOT NULL DEFAULT 0,
    dollars BIGINT NOT NULL DEFAULT 0,
    contact_email TEXT NOT NULL DEFAULT '',
    username TEXT NOT NULL DEFAULT '',
    email TEXT NOT NULL DEFAULT '',
    password TEXT NOT NULL DEFAULT '') WITHOUT ROWID;      -- hashed

CREATE TABLE identity (                      -- the ways into an account
    kind TEXT NOT NULL,
    subject TEXT NOT NULL,                   -- of devices hashed, since it alone opens the account
    player TEXT NOT NULL,
    PRIMARY KEY (kind, subject)) WITHOUT ROWID;
CREATE INDEX identity_player ON identity (player);

CREATE TABLE ticket (
    player TEXT NOT NULL,
    slot BIGINT NOT NULL,                    -- a new log-in takes the place of the oldest
    hash TEXT NOT NULL,
    used BIGINT NOT NULL,                    -- the day
    PRIMARY KEY (player, slot)) WITHOUT ROWID;

CREATE TABLE recovery (                      -- of forgotten passwords
    player TEXT PRIMARY KEY,
    hash TEXT NOT NULL,
    expires BIGINT NOT NULL) WITHOUT ROWID;

CREATE TABLE tag (
    player TEXT NOT NULL,
    name TEXT NOT NULL,
    PRIMARY KEY (player, name)) WITHOUT ROWID;

CREATE TABLE friend (                        -- in both directions
    player TEXT NOT NULL,
    other TEXT NOT NULL,
    PRIMARY KEY (player, other)) WITHOUT ROWID;

CREATE TABLE balance (
    player TEXT NOT NULL,
    code TEXT NOT NULL,
    amount BIGINT NOT NULL CHECK (amount BETWEEN 0 AND 2147483647),
    PRIMARY KEY (player, code)) WITHOUT ROWID;

CREATE TABLE item (
    player TEXT NOT NULL,
    id TEXT NOT NULL,
    item TEXT NOT NULL,
    uses BIGINT NOT NULL CHECK (uses <> 0),  -- how many there are, -1 for items that don't stack
    PRIMARY KEY (player, id)) WITHOUT ROWID;

CREATE TABLE ledger (                        -- every change of a balance or of an amount of items
    player TEXT NOT NULL,
    change BIGINT NOT NULL,                  -- the player's count of changes then
    what TEXT NOT NULL,
    amount BIGINT NOT NULL,
    reason TEXT NOT NULL,
    request TEXT NOT NULL,
    at BIGINT NOT NULL,
    PRIMARY KEY (player, change, what)) WITHOUT ROWID;

CREATE TABLE purchase (                      -- of what is sold once, or once a day
    player TEXT NOT NULL,
    store TEXT NOT NULL,
    item TEXT NOT NULL,
    day BIGINT NOT NULL,
    PRIMARY KEY (player, store, item)) WITHOUT ROWID;

CREATE TABLE answered_request (              -- so that a call that comes again is answered again, and not done again
    player TEXT NOT NULL,
    request TEXT NOT NULL,
    answer TEXT NOT NULL,
    at BIGINT NOT NULL,
    PRIMARY KEY (player, request));
CREATE INDEX answered_request_at ON answered_request (at);

CREATE TABLE fighter (
    id TEXT PRIMARY KEY,
    player TEXT NOT NULL,
    type TEXT NOT NULL,
    name TEXT NOT NULL,
    version BIGINT NOT NULL,
    UNIQUE (player, type));

CREATE TABLE fighter_data (
    fighter TEXT NOT NULL,
    key TEXT NOT NULL,
    value TEXT NOT NULL,
    updated BIGINT NOT NULL,
    PRIMARY KEY (fighter, key));

CREATE TABLE fighter_statistic (
    fighter TEXT NOT NULL,
    name TEXT NOT NULL,
    value BIGINT NOT NULL,
    PRIMARY KEY (fighter, name)) WITHOUT ROWID;

CREATE TABLE user_data (
    player TEXT NOT NULL,
    scope BIGINT NOT NULL,                   -- 0 written by the player, 1 only read by the player
    key TEXT NOT NULL,
    value TEXT NOT NULL,
    updated BIGINT NOT NULL,
    public BIGINT NOT NULL,
    PRIMARY KEY (player, scope, key));

CREATE TABLE statistic (
    player TEXT NOT NULL,
    name TEXT NOT NULL,
    season BIGINT NOT NULL,
    value BIGINT NOT NULL,
    updated BIGINT NOT NULL,
    PRIMARY KEY (player, name, season)) WITHOUT ROWID;
CREATE INDEX statistic_order ON statistic (name, season, value DESC, updated, player);

CREATE TABLE statistic_count (               -- how many players have a value: nobody counts a million rows for a place
    name TEXT NOT NULL,
    season BIGINT NOT NULL,
    value BIGINT NOT NULL,
    part BIGINT NOT NULL,                    -- several, so that those who change the same value don't wait for each other
    players BIGINT NOT NULL,
    PRIMARY KEY (name, season, value, part)) WITHOUT ROWID;

CREATE TABLE reward (                        -- what matches have paid
    player TEXT PRIMARY KEY,
    matches BIGINT NOT NULL,
    wins BIGINT NOT NULL,
    last BIGINT NOT NULL,
    day BIGINT NOT NULL,
    matches_today BIGINT NOT NULL) WITHOUT ROWID;

CREATE TABLE coin_grant (                    -- what clients have added themselves
    player TEXT NOT NULL,
    code TEXT NOT NULL,
    day BIGINT NOT NULL,
    amount BIGINT NOT NULL,
    PRIMARY KEY (player, code)) WITHOUT ROWID;

CREATE TABLE tutorial_chest (
    player TEXT NOT NULL,
    item TEXT NOT NULL,
    answer TEXT NOT NULL,
    PRIMARY KEY (player, item));

CREATE TABLE ranked_match (
    id TEXT NOT NULL,
    player TEXT NOT NULL,
    team BIGINT NOT NULL,
    reward BIGINT NOT NULL,                  -- what the player's team gains if it wins
    begun BIGINT NOT NULL,
    state BIGINT NOT NULL,                   -- 0 runs, 1 draw, 2 won, 3 lost
    rated BIGINT NOT NULL,                   -- the change of the rating that was applied for leaving
    rating_done BIGINT NOT NULL,
    paid BIGINT NOT NULL,
    PRIMARY KEY (id, player)) WITHOUT ROWID;
CREATE INDEX ranked_match_player ON ranked_match (player, begun);

CREATE TABLE event (
    player TEXT NOT NULL,
    change BIGINT NOT NULL,
    name TEXT NOT NULL,
    body TEXT NOT NULL,
    at BIGINT NOT NULL,
    PRIMARY KEY (player, change));

CREATE TABLE push_token (
    player TEXT NOT NULL,
    token TEXT NOT NULL,
    PRIMARY KEY (player, token)) WITHOUT ROWID;
)",
    R"(
CREATE TABLE season (                        -- those that an operator has begun, after the first
    number BIGINT PRIMARY KEY,
    begun BIGINT NOT NULL);

CREATE TABLE feedback (                      -- what players say about the game
    player TEXT NOT NULL,
    change BIGINT NOT NULL,
    report TEXT NOT NULL,
    at BIGINT NOT NULL,
    due BIGINT NOT NULL,                     -- when it is to be passed on
    PRIMARY KEY (player, change));
CREATE INDEX feedback_due ON feedback (due);
)",
    R"(
ALTER TABLE ranked_match ADD COLUMN fighter TEXT NOT NULL DEFAULT '';
ALTER TABLE ranked_match DROP COLUMN rating_done;
)",
    R"(
ALTER TABLE answered_request ADD COLUMN error BIGINT NOT NULL DEFAULT 0;  -- then the answer says why
CREATE INDEX event_at ON event (at);
CREATE INDEX ranked_match_begun ON ranked_match (begun);
)",
    R"(
ALTER TABLE player ADD COLUMN trained_until BIGINT NOT NULL DEFAULT 0;  -- experience is earned up to that time
)",
    R"(
ALTER TABLE friend ADD COLUMN came BIGINT NOT NULL DEFAULT 0;  -- when he chose the player, 0 if the player chose him
)",
    R"(
ALTER TABLE ranked_match ADD COLUMN server TEXT NOT NULL DEFAULT '';  -- where it is played
CREATE INDEX ranked_match_running ON ranked_match (server) WHERE state = 0;
)",
    R"(
CREATE TABLE unranked_match (                -- those that the room service has told of
    player TEXT NOT NULL,
    begun BIGINT NOT NULL,
    paid BIGINT NOT NULL,
    PRIMARY KEY (player, begun)) WITHOUT ROWID;
ALTER TABLE reward ADD COLUMN unseen_today BIGINT NOT NULL DEFAULT 0;
ALTER TABLE player ADD COLUMN trained_day BIGINT NOT NULL DEFAULT 0;
ALTER TABLE player ADD COLUMN trained_today BIGINT NOT NULL DEFAULT 0;
)",
    R"(
ALTER TABLE reward ADD COLUMN ranked_today BIGINT NOT NULL DEFAULT 0;
)",
    R"(
ALTER TABLE player ADD COLUMN has_fought BIGINT NOT NULL DEFAULT 0;  -- so long ago that he may keep more than others
UPDATE player SET has_fought = 1 WHERE id IN (SELECT player FROM reward);
)",
    R"(
ALTER TABLE answered_request ADD COLUMN change BIGINT NOT NULL DEFAULT 0;  -- the player's count of changes then
)",
    R"(
CREATE INDEX unranked_match_begun ON unranked_match (begun);
DROP INDEX feedback_due;
CREATE INDEX feedback_due ON feedback (due, at);
)",
    R"(
ALTER TABLE fighter_statistic ADD COLUMN season BIGINT NOT NULL DEFAULT 0;  -- what was reached in another one is over
UPDATE fighter_statistic SET season = (
    SELECT COALESCE(MAX(statistic.season), 0) FROM fighter JOIN statistic ON statistic.player = fighter.player
    WHERE fighter.id = fighter_statistic.fighter);  -- the last one of his player
)"};

}  // namespace

// The place of a step in the result is the version it starts from: the first one builds the tables
// from nothing, and a database that has taken three goes on with the fourth. So steps may only be
// added at the end. The choice of database changes the text of some statements, but neither their
// number nor their order, and a version means the same for both. The column types, TEXT and
// BIGINT, are ones that both accept.
std::vector<std::vector<std::string>> SchemaSteps(bool forPostgres) {
    // Built anew on each call, with strings of its own, so the caller may keep or change the
    // result as he likes.
    std::vector<std::vector<std::string>> steps;
    // The loop copies the view, not the text, so cutting pieces off its front leaves Steps as it
    // is. A step that adds a column to a table with rows needs a default, because NOT NULL asks
    // for a value in the old rows as well. Where the default isn't right for them, an UPDATE
    // follows in the same step: has_fought becomes 1 for players with a row in reward, and a
    // fighter's statistics get the last season of his player, or 0 if he has none.
    for (std::string_view step : Steps) {
        // A list of its own for each step keeps the borders between versions visible, so that a
        // caller can run the statements of one step together and note the new version after them.
        // The reference is only used until the next step is added, which may move the lists.
        auto& statements = steps.emplace_back();
        // Cuts at every semicolon without reading the SQL, so none may stand inside a comment, a
        // quoted text or the body of a trigger: the statement would break in two there. What
        // follows the last semicolon is dropped, and a statement without one would be lost without
        // a word. A comment behind a semicolon, such as "-- hashed" after the table of players,
        // lands at the front of the next statement, where it does no harm because its line end
        // comes along.
        for (size_t end; (end = step.find(";")) != step.npos; step.remove_prefix(end + 1)) {
            // Compared letter by letter, with one space in front. Another spelling, a line break
            // between the words or a comment before the semicolon would leave the clause in the
            // text for PostgreSQL, which doesn't know it.
            constexpr std::string_view Order = " WITHOUT ROWID";
            // The semicolon itself is left out. Line breaks and comments stay in, since both
            // databases skip them. The view points into the text of the step, which lasts as long
            // as the program.
            const std::string_view statement = step.substr(0, end);
            // True only for tables that end with the clause. Those without it, such as fighter or
            // user_data, and all indexes and changes of tables are the same for both databases.
            const bool leaves = forPostgres && statement.ends_with(Order);
            // For PostgreSQL the 14 characters of the clause are cut off: "PRIMARY KEY (kind,
            // subject)) WITHOUT ROWID" ends with "subject))" then, and the bracket that closes the
            // table stays. Otherwise 0 characters go and the statement is copied whole.
            statements.emplace_back(statement.substr(0, statement.size() - (leaves ? Order.size() : 0)));
        }
    }
    // Inside a step the order of the statements counts as well: has_fought must exist before the
    // UPDATE that fills it, and the old index feedback_due must be dropped before the new one can
    // take its name.
    return steps;
}

}  // namespace vorlan::accounts
