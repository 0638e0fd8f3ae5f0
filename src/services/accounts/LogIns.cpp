/*
 * Turns a log-in call into a session ticket, and a ticket back into its player. A device's id or a
 * provider's token becomes an `Identity`, which leads to a player through the `identity` table or,
 * if the caller wishes, to a new one; a name and password go through `OwnerOf` instead. Both paths
 * end in `HandOutTicket`, within a write to the database. Verifying tokens and checking passwords
 * come before that write begins. The limits on new accounts and wrong passwords are members of
 * `LogIns`, shared by all calls.
 */
#include "services/accounts/LogIns.h"

#include "base/JsonText.h"
#include "services/accounts/Chests.h"
#include "services/accounts/Secrets.h"
#include "services/accounts/Transaction.h"

#include <sodium.h>

#include <algorithm>
#include <cstdio>

namespace vorlan::accounts {
namespace {

// A player has up to 16 tickets at once, and the seventeenth log-in ends the session of the first.
constexpr int64_t TicketSlots = 16, TicketDays = 30;  // since a ticket was last used
constexpr size_t ShortestId = 8;

}  // namespace

// Changes the letters A to Z alone, whatever the locale: 'A' is 65 and 'a' is 97. Storing and
// looking up both use it, so that "NIKA" and "nika" are one name.
static std::string InLowerCase(std::string text) {
    std::ranges::transform(
        text, text.begin(), [](char each) { return each >= 'A' && each <= 'Z' ? char(each + 32) : each; });
    return text;
}

// Players tell it to their friends: it is short, and digits are neither misheard nor mistaken for each other.
static std::string NewPlayerId(Sql& sql) {
    std::string id;
    // An id that is taken isn't thrown away but gets another digit until it is free, so ids grow
    // beyond eight digits only where they collide. It has to run in the write that also creates
    // the player, or somebody else could take the id in between.
    do id += char('0' + randombytes_uniform(10));
    while (id.size() < ShortestId || sql.One<int64_t>("SELECT changes FROM player WHERE id = :1", id));
    return id;
}

template <class Request>
static std::optional<Request> ReadIf(const std::string& operation, const std::string& body) {
    // The body is parsed only when the name fits, so `LogIn` can try one request type after
    // another.
    if (operation != Request::Call::Name) return std::nullopt;
    return ParseRecord<Request>(operation, body);
}

Identity Identity::OfDevice(const std::string& kind, const std::string& id) {
    // Both linking and logging in come through here, so an id that can't be linked can't open an
    // account either.
    if (id.size() < 8 || id.size() > 200) throw Error{ErrorCode::General, "A device's id has 8 to 200 characters"};
    return {kind, HashOf(id)};
}
// Names and addresses stay readable, unlike device ids: they open nothing without a password.
Identity Identity::OfUsername(const std::string& username) { return {"username", InLowerCase(username)}; }
Identity Identity::OfEmail(const std::string& email) { return {"email", InLowerCase(email)}; }

// `database`, `content` and `clock` are kept as references and have to outlive this object. Five
// wrong passwords are allowed for a guesser, while `wrongPasswords` has room for one of each
// guess, which makes it a memory of those judged lately.
LogIns::LogIns(Database& database, const ServiceContent& content, const Clock& clock,
    std::map<std::string, IdentityVerifier> verifiers, double newAccountsAtOnce)
    : database(database),
      content(content),
      clock(clock),
      verifiers(std::move(verifiers)),
      newAccounts(newAccountsAtOnce, std::chrono::seconds(10)),
      passwordFailures(5, std::chrono::minutes(1)),
      wrongPasswords(1, std::chrono::minutes(1)) {}

std::optional<LoginResult> LogIns::LogIn(
    const std::string& operation, const std::string& body, const std::string& address) {
    // At most one of these matches. A provider's token is verified before `Enter` is called, so a
    // bad one neither creates an account nor counts as a new one.
    if (const auto request = ReadIf<LoginWithCustomIDRequest>(operation, body))
        return Enter(Identity::OfDevice("custom", request->CustomId), request->CreateAccount, address);
    if (const auto request = ReadIf<LoginWithAndroidDeviceIDRequest>(operation, body))
        return Enter(Identity::OfDevice("android", request->AndroidDeviceId), request->CreateAccount, address);
    if (const auto request = ReadIf<LoginWithIOSDeviceIDRequest>(operation, body))
        return Enter(Identity::OfDevice("ios", request->DeviceId), request->CreateAccount, address);
    // No account is ever created this way: a name has to be registered first.
    if (const auto request = ReadIf<LoginWithPlayFabRequest>(operation, body))
        return EnterWithPassword(*request, address);
    if (const auto request = ReadIf<LoginWithFacebookRequest>(operation, body))
        return Enter(Verify("facebook", request->AccessToken), request->CreateAccount, address);
    if (const auto request = ReadIf<LoginWithGoogleAccountRequest>(operation, body))
        return Enter(Verify("google", request->ServerAuthCode), request->CreateAccount, address);
    if (const auto request = ReadIf<LoginWithSteamRequest>(operation, body))
        return Enter(Verify("steam", request->SteamTicket), request->CreateAccount, address);
    return std::nullopt;
}

Identity LogIns::Verify(const std::string& provider, const std::string& token) const {
    const auto verifier = verifiers.find(provider);
    if (verifier == verifiers.end()) throw Error{ErrorCode::General, "This service doesn't know " + provider};
    // The kind is part of the identity, so the same subject at two providers leads to two
    // different places.
    return {provider, verifier->second(token)};
}

// The answer may be out of date as soon as the read is over. Whoever writes because of it has to
// ask again within the write, as `Enter` does.
std::string LogIns::Find(const Identity& identity) const {
    std::string player;
    database.Read([&](Sql& sql) {
        if (const auto row = sql.One<std::string>(
                "SELECT player FROM identity WHERE kind = :1 AND subject = :2", identity.Kind, identity.Subject))
            player = std::get<0>(*row);
    });
    return player;
}

bool LogIns::HasUsername(const std::string& player) const {
    bool hasUsername = false;
    database.Read([&](Sql& sql) {
        hasUsername =
            sql.One<std::string>("SELECT username FROM player WHERE id = :1 AND username <> ''", player).has_value();
    });
    return hasUsername;
}

LoginResult LogIns::Enter(const Identity& identity, bool mayCreate, const std::string& address) {
    const std::string known = Find(identity);
    // Both checks concern unknown identities alone: a known one gets in however many new accounts
    // its address has made. A call that may not create any is refused before it uses up a part of
    // that allowance.
    if (known.empty() && !mayCreate) throw Error{ErrorCode::AccountNotFound, "There is no such account"};
    if (known.empty() && !newAccounts.Take(address, clock.Now()))
        throw Error{ErrorCode::TooManyNewAccounts, "Too many new accounts"};

    LoginResult result;
    database.Write([&](Sql& sql) {
        result = {.PlayFabId = known};
        if (known.empty()) {
            // Two first log-ins at once meet here: the second waits, and then finds what the first has made.
            const std::string created = NewPlayerId(sql);
            // Exactly one of two such log-ins inserts its row. The other changes nothing and
            // leaves the id that it drew unused.
            result.NewlyCreated = sql.Do(
                                      "INSERT INTO identity (kind, subject, player) VALUES (:1, :2, :3) "
                                      "ON CONFLICT DO NOTHING",
                                      identity.Kind, identity.Subject, created) == 1;
            // Reads whose row it is now. If the first made 12345678, the second gets that id here,
            // too, with `NewlyCreated` false. There is a row in either case, so `value()` finds
            // one.
            const auto row = sql.One<std::string>(
                "SELECT player FROM identity WHERE kind = :1 AND subject = :2", identity.Kind, identity.Subject);
            result.PlayFabId = std::get<0>(row.value());
            // Without this condition the loser would leave behind a player whom no identity leads
            // to.
            if (result.NewlyCreated) Create(sql, created);
        }
        HandOutTicket(sql, result);
        return true;
    });
    return result;
}

// Players enter either of the two that they have registered with, and no name has an "@".
std::string LogIns::OwnerOf(const std::string& nameOrEmail, const std::string& password, const std::string& address) {
    const bool isEmail = nameOrEmail.find('@') != std::string::npos;
    const Identity identity = isEmail ? Identity::OfEmail(nameOrEmail) : Identity::OfUsername(nameOrEmail);
    // An unknown name doesn't end here: it has to go through the limit below as well. Known
    // players are counted by their id, so that guessing by name and by address draws on the same
    // five tries.
    const std::string player = Find(identity);
    // Guessing gets slow for whoever does it, not for the owner, who sits elsewhere.
    const std::string guesser = (player.empty() ? identity.Subject : player) + "\n" + address;
    // The try is taken before the password is judged, so that many guesses at once can't all slip
    // through. It is given back below when it turns out not to count.
    if (!passwordFailures.Take(guesser, clock.Now()))
        throw Error{ErrorCode::General, "Too many wrong passwords: wait for a minute"};

    std::string hash;
    database.Read([&](Sql& sql) {
        if (const auto row = sql.One<std::string>("SELECT password FROM player WHERE id = :1", player))
            hash = std::get<0>(*row);
    });
    // Empty for an unknown name and for a player without a password alike. The try stays spent.
    if (hash.empty()) throw Error{ErrorCode::AccountNotFound, "There is no such account"};
    // The game asks again when an answer takes long, and nobody learns anything by that. It isn't worth another hash, unless
    // the account has a new password.
    const std::string guess = guesser + "\n" + HashOf(hash + password);
    // This only asks and takes nothing. As the stored hash is part of `guess`, a changed password
    // makes every earlier guess a new one.
    const bool isKnown = wrongPasswords.IsSpent(guess, clock.Now());
    try {
        if (isKnown || !IsPassword(password, hash, address)) {
            // The first time a wrong password is judged, `Take` succeeds and the try stays spent.
            // When it was spent already, the try goes back: the same wrong password sent five
            // times costs one of five. It also holds when two equal calls were hashed side by
            // side, as one of them comes second here.
            if (!wrongPasswords.Take(guess, clock.Now())) passwordFailures.GiveBack(guesser);
            throw Error{ErrorCode::InvalidUsernameOrPassword, "The username or password is wrong"};
        }
    } catch (const Error& error) {
        // The error thrown above passes here, too, but has another code and so isn't given back
        // twice.
        if (error.Code == ErrorCode::TooManyCalls) passwordFailures.GiveBack(guesser);  // nobody has judged it
        throw;
    }
    // The right password wipes out the failures from this address; those from other addresses
    // stay.
    passwordFailures.Forget(guesser);
    return player;
}

LoginResult LogIns::EnterWithPassword(const LoginWithPlayFabRequest& request, const std::string& address) {
    // The slow check is finished before the write begins, so that others needn't wait for it.
    LoginResult result{.PlayFabId = OwnerOf(request.Username, request.Password, address)};
    database.Write([&](Sql& sql) {
        HandOutTicket(sql, result);
        return true;
    });
    return result;
}

bool LogIns::Create(Sql& sql, const std::string& player) {
    const int64_t now = clock.Now().time_since_epoch().count();
    // The insertion itself tells whether the player is new. One who exists gets no starting
    // balances again.
    if (sql.Do("INSERT INTO player (id, changes, created) VALUES (:1, 0, :2) ON CONFLICT DO NOTHING", player, now) == 0)
        return false;
    for (const auto& [code, amount] : content.Rules.StartingBalances) {
        // Every balance begins with a ledger entry of the same amount, so that the two agree from
        // the start.
        sql.Do("INSERT INTO balance (player, code, amount) VALUES (:1, :2, :3)", player, code, amount);
        sql.Do(
            "INSERT INTO ledger (player, change, what, amount, reason, request, at) "
            "VALUES (:1, 0, :2, :3, 'start', '', :4)",
            player, code, amount, now);
    }
    return true;
}

void LogIns::AddAccount(const std::string& playFabId) {
    database.Write([&](Sql& sql) { return Create(sql, playFabId); });
}

// A ticket names the player and its slot, so that it is found without a search. A new one takes the place of the oldest.
void LogIns::HandOutTicket(Sql& sql, LoginResult& result) {
    // Counts and reads in one statement, so no two log-ins of a player get the same number.
    const auto row = sql.One<int64_t, int64_t>(
        "UPDATE player SET log_ins = log_ins + 1 WHERE id = :1 RETURNING log_ins, banned", result.PlayFabId);
    const auto& [count, banned] = row.value();
    if (banned) throw Error{ErrorCode::AccountBanned, "This account is banned"};
    // The count goes round the slots: 15 gives slot 15, 16 gives 0 and 17 gives 1 again.
    const int64_t slot = count % TicketSlots;
    // `PlayerOf` splits this at the first two dashes, so a player who logs in must have an id
    // without one.
    result.SessionTicket = result.PlayFabId + "-" + std::to_string(slot) + "-" + RandomText();
    // Only the hash is stored: whoever reads the table can't log in with what stands there.
    sql.Do(
        "INSERT INTO ticket (player, slot, hash, used) VALUES (:1, :2, :3, :4) "
        "ON CONFLICT (player, slot) DO UPDATE SET hash = excluded.hash, used = excluded.used",
        result.PlayFabId, slot, HashOf(result.SessionTicket), DayOf(clock.Now()));
    Transaction call{.Db = sql, .Content = content, .Now = clock.Now(), .Player = result.PlayFabId};
    ShortenWaitForChests(call);
}

// A ban ends the session: the next log-in tells the player why.
std::string LogIns::PlayerOf(const std::string& ticket) {
    // Whatever is wrong with a ticket, the answer is the same and doesn't tell which check failed.
    const Error refused{ErrorCode::NotLoggedIn, "Please log in"};
    // In "12345678-15-…" the dashes stand at 8 and 11, which is just within `end + 3`, so a slot
    // has at most two digits. The length is limited before anything is hashed.
    const size_t end = ticket.find('-'), dash = end == std::string::npos ? end : ticket.find('-', end + 1);
    if (ticket.size() > 80 || dash == std::string::npos || dash > end + 3) throw refused;
    const std::string player = ticket.substr(0, end), slot = ticket.substr(end + 1, dash - end - 1);
    // Leaves one or two digits, so `std::stoi` below can neither throw nor overflow.
    if (slot.empty() || !std::ranges::all_of(slot, [](char each) { return each >= '0' && each <= '9'; })) throw refused;

    std::string hash;
    int64_t lastUsed = 0;
    // A banned player yields no row. `hash` then stays empty and is refused like an unknown
    // ticket.
    database.Read([&](Sql& sql) {
        if (const auto row = sql.One<std::string, int64_t>("SELECT hash, used FROM ticket JOIN player ON id = player "
                                                           "WHERE player = :1 AND slot = :2 AND banned = 0",
                player, std::stoi(slot)))
            std::tie(hash, lastUsed) = *row;
    });
    const std::string wanted = HashOf(ticket);
    const int64_t today = DayOf(clock.Now());
    // The sizes have to be compared first, since `sodium_memcmp` reads that many bytes from both.
    // It takes the same time wherever they differ. A ticket last used on day 100 is good through
    // day 130 and refused on 131.
    if (hash.size() != wanted.size() || sodium_memcmp(hash.data(), wanted.data(), hash.size()) != 0 ||
        today > lastUsed + TicketDays)
        throw refused;
    // The day is written once and not at every call, so that most calls only read.
    if (today > lastUsed)
        database.Write([&](Sql& sql) {
            // If a newer log-in has taken over the slot meanwhile, its hash differs and it keeps
            // its own day.
            return sql.Do("UPDATE ticket SET used = :1 WHERE player = :2 AND hash = :3", today, player, hash) == 1;
        });
    return player;
}

}  // namespace vorlan::accounts
