/*
 * Ties further ways in to the account of the logged-in caller and takes them off again. Each way
 * is a row of `identity`, found by its kind and subject, and the handlers change these rows inside
 * the caller's `Transaction`. What needs an outside verifier or a slow hash runs in a preparing
 * step, registered beside the handler at the end, which overwrites the field of the request that
 * the handler then reads. Handlers for tokens and passwords therefore count on that step having
 * run. Most requests may be repeated after a lost answer without harm to the result.
 */
#include "services/accounts/LogIns.h"
#include "services/accounts/Operations.h"
#include "services/accounts/Players.h"
#include "services/accounts/Rules.h"
#include "services/accounts/Secrets.h"

#include <algorithm>

namespace vorlan::accounts {

// Gives the identity to the caller, whether it is new or, with `force`, somebody else's.
static void Link(Transaction& call, const Identity& identity, bool force) {
    const auto row = call.Db.One<std::string>(
        "SELECT player FROM identity WHERE kind = :1 AND subject = :2", identity.Kind, identity.Subject);
    // This stands before the count, so that repeating a link succeeds even for an account that has
    // reached the limit.
    if (row && std::get<0>(*row) == call.Player) return;
    if (row && !force) throw Error{ErrorCode::General, "That leads to another account already"};
    constexpr int64_t MostWaysIn = 100;  // a device has a new id whenever the game is installed anew
    const auto count = call.Db.One<int64_t>("SELECT COUNT(*) FROM identity WHERE player = :1", call.Player);
    // With 99 rows one more may come and makes it 100; with 100 it is refused. Rows for a username
    // and an e-mail address count, too, and so does an identity that is about to be taken over.
    if (std::get<0>(*count) >= MostWaysIn) throw Error{ErrorCode::General, "Too many ways lead here"};
    // A row can be in the way here only when `force` is set: it keeps its kind and subject and
    // changes hands, so that an identity never leads to two accounts.
    call.Db.Do(
        "INSERT INTO identity (kind, subject, player) VALUES (:1, :2, :3) "
        "ON CONFLICT (kind, subject) DO UPDATE SET player = excluded.player",
        identity.Kind, identity.Subject, call.Player);
}

// An account without a way in would be lost.
static void KeepOneWayIn(Transaction& call) {
    // The e-mail row doesn't count, since it is made together with a username row, which does. An
    // account with a username may therefore give up all its devices.
    const auto row =
        call.Db.One<int64_t>("SELECT COUNT(*) FROM identity WHERE player = :1 AND kind <> 'email'", call.Player);
    // The row is gone already when this throws: the caller relies on the error undoing the whole
    // transaction.
    if (std::get<0>(*row) == 0) throw Error{ErrorCode::General, "That is the last way into this account"};
}

// It may be undone already: whoever didn't get the answer asks once more.
static EmptyResult Unlink(Transaction& call, const Identity& identity) {
    // The player is part of the condition, so nobody can take away a way into another account by
    // naming it.
    const int64_t count = call.Db.Do("DELETE FROM identity WHERE kind = :1 AND subject = :2 AND player = :3",
        identity.Kind, identity.Subject, call.Player);
    // When nothing was deleted there is nothing to protect, and a repeated request ends well.
    // Otherwise the check has to follow the deletion, as it counts what is left.
    if (count > 0) KeepOneWayIn(call);
    return {};
}

static EmptyResult LinkCustomID(Transaction& call, const LinkCustomIDRequest& request) {
    // `OfDevice` throws for an id of unfit length and hashes the rest, so linking, unlinking and
    // logging in must all go through it, with the same kind, to meet the same row.
    Link(call, Identity::OfDevice("custom", request.CustomId), request.ForceLink);
    return {};
}
static EmptyResult LinkAndroidDeviceID(Transaction& call, const LinkAndroidDeviceIDRequest& request) {
    Link(call, Identity::OfDevice("android", request.AndroidDeviceId), request.ForceLink);
    return {};
}
static EmptyResult LinkIOSDeviceID(Transaction& call, const LinkIOSDeviceIDRequest& request) {
    Link(call, Identity::OfDevice("ios", request.DeviceId), request.ForceLink);
    return {};
}
static EmptyResult UnlinkCustomID(Transaction& call, const UnlinkCustomIDRequest& request) {
    return Unlink(call, Identity::OfDevice("custom", request.CustomId));
}
static EmptyResult UnlinkAndroidDeviceID(Transaction& call, const UnlinkAndroidDeviceIDRequest& request) {
    return Unlink(call, Identity::OfDevice("android", request.AndroidDeviceId));
}
static EmptyResult UnlinkIOSDeviceID(Transaction& call, const UnlinkIOSDeviceIDRequest& request) {
    return Unlink(call, Identity::OfDevice("ios", request.DeviceId));
}

// Their tokens have been verified: what stands there now is who they belong to.
static EmptyResult LinkFacebookAccount(Transaction& call, const LinkFacebookAccountRequest& request) {
    // This request can't force anything: an identity that leads to another account stays there.
    Link(call, {"facebook", request.AccessToken}, false);
    return {};
}
static EmptyResult LinkGoogleAccount(Transaction& call, const LinkGoogleAccountRequest& request) {
    // By now the field holds the verified subject, not the code that the client sent.
    Link(call, {"google", request.ServerAuthCode}, false);
    return {};
}
static EmptyResult LinkSteamAccount(Transaction& call, const LinkSteamAccountRequest& request) {
    Link(call, {"steam", request.SteamTicket}, request.ForceLink);
    return {};
}

// The request doesn't say which account is meant, so the subject is looked up first. It is used as
// it was stored, without the hashing that device ids get.
static EmptyResult UnlinkProvider(Transaction& call, const std::string& provider) {
    if (const auto id = ProviderId(call, call.Player, provider)) return Unlink(call, {provider, *id});
    throw Error{ErrorCode::General, "No account of " + provider + " leads here"};
}
static EmptyResult UnlinkFacebookAccount(Transaction& call, const UnlinkFacebookAccountRequest&) {
    return UnlinkProvider(call, "facebook");
}
static EmptyResult UnlinkGoogleAccount(Transaction& call, const UnlinkGoogleAccountRequest&) {
    return UnlinkProvider(call, "google");
}
static EmptyResult UnlinkSteamAccount(Transaction& call, const UnlinkSteamAccountRequest&) {
    return UnlinkProvider(call, "steam");
}

static bool IsEmail(const std::string& text) {
    const size_t at = text.find('@');
    return text.size() <= 254 && at != std::string::npos && at > 0 && text.find('.', at + 2) != std::string::npos &&
           text.back() != '.' && text.find('@', at + 1) == std::string::npos &&
           std::ranges::all_of(text, [](unsigned char each) { return each > ' ' && each != 0x7f && each != ','; });
}

static EmptyResult AddOrUpdateContactEmail(Transaction& call, const AddOrUpdateContactEmailRequest& request) {
    if (!IsEmail(request.EmailAddress)) throw Error{ErrorCode::InvalidEmailAddress, "That is no e-mail address"};
    // This address is kept apart from the one given with a password: it gets no row in `identity`,
    // so nobody can log in with it.
    call.Db.Do("UPDATE player SET contact_email = :1 WHERE id = :2", request.EmailAddress, call.Player);
    return {};
}

// Has to run while the request still holds the password itself, since its length says nothing once
// the hash has taken its place.
static void CheckNewPassword(const AddUsernamePasswordRequest& request) {
    if (!IsUsername(request.Username))
        throw Error{ErrorCode::InvalidUsername, "A username has 3 to 20 letters, digits or \"_\""};
    // The size is in bytes, so a letter outside ASCII counts more than once in UTF-8.
    if (request.Password.size() < 6 || request.Password.size() > 100)
        throw Error{ErrorCode::InvalidPassword, "A password has 6 to 100 characters"};
    if (!IsEmail(request.Email)) throw Error{ErrorCode::InvalidEmailAddress, "That is no e-mail address"};
}

// `isTaken` tells of a name and an address whether they lead to somebody's account already.
static void CheckNames(
    const AddUsernamePasswordRequest& request, bool hasUsername, const std::function<bool(const Identity&)>& isTaken) {
    // Asked before `isTaken`, which may write: an account with a username claims no second one.
    if (hasUsername) throw Error{ErrorCode::UsernameNotAvailable, "This account has a username already"};
    if (isTaken(Identity::OfUsername(request.Username)))
        throw Error{ErrorCode::UsernameNotAvailable, "That username is taken"};
    if (isTaken(Identity::OfEmail(request.Email)))
        throw Error{ErrorCode::EmailAddressNotAvailable, "That e-mail address is taken"};
}

// Who asks once more, since the answer was lost, has what he wants.
static bool HasThemAlready(LogIns& logIns, const AddUsernamePasswordRequest& request, const Caller& caller) try {
    // `HasUsername` goes first, so that an account without one costs neither a hash nor a try at
    // the password. A wrong password makes `OwnerOf` throw, which counts as no here, and
    // `CheckNames` then refuses the request.
    return logIns.HasUsername(caller.Player) &&
           logIns.OwnerOf(request.Username, request.Password, caller.Address) == caller.Player;
} catch (const Error&) { return false; }

// Without a password there is nothing left to do.
static EmptyResult AddUsernamePassword(Transaction& call, const AddUsernamePasswordRequest& request) {
    // The preparing step empties the password when the account has this name and password already.
    // A client can't bring that about by sending none, as fewer than 6 characters are refused
    // before.
    if (request.Password.empty()) return {};
    const bool hasUsername =
        call.Db.One<std::string>("SELECT username FROM player WHERE id = :1 AND username <> ''", call.Player)
            .has_value();
    // The names were looked up before the hashing, but somebody may have taken them since. Here
    // asking and claiming are one step: an insertion that changes no row means that the name is
    // taken, and one that succeeds holds it for this account.
    CheckNames(request, hasUsername, [&](const Identity& identity) {
        return call.Db.Do("INSERT INTO identity (kind, subject, player) VALUES (:1, :2, :3) ON CONFLICT DO NOTHING",
                   identity.Kind, identity.Subject, call.Player) == 0;
    });
    // `request.Password` is the hash by now. The address is stored as it was typed, while its row
    // in `identity` is in lower case.
    call.Db.Do("UPDATE player SET username = :1, email = :2, password = :3 WHERE id = :4", request.Username,
        request.Email, request.Password, call.Player);
    return {};
}

// The preparing steps keep a reference to `logIns`, which has to live as long as the operations
// are called.
void AddLinkOperations(Operations& operations, LogIns& logIns) {
    operations.Add(LinkCustomID);
    operations.Add(LinkAndroidDeviceID);
    operations.Add(LinkIOSDeviceID);
    operations.Add(UnlinkCustomID);
    operations.Add(UnlinkAndroidDeviceID);
    operations.Add(UnlinkIOSDeviceID);
    operations.Add(UnlinkFacebookAccount);
    operations.Add(UnlinkGoogleAccount);
    operations.Add(UnlinkSteamAccount);
    // The token is exchanged for the subject that the verifier names. A token that it refuses
    // throws here, and nothing gets linked.
    operations.Add<LinkFacebookAccountRequest>(LinkFacebookAccount, [&](auto& request, const Caller&) {
        request.AccessToken = logIns.Verify("facebook", request.AccessToken).Subject;
    });
    operations.Add<LinkGoogleAccountRequest>(LinkGoogleAccount, [&](auto& request, const Caller&) {
        request.ServerAuthCode = logIns.Verify("google", request.ServerAuthCode).Subject;
    });
    operations.Add<LinkSteamAccountRequest>(LinkSteamAccount, [&](auto& request, const Caller&) {
        request.SteamTicket = logIns.Verify("steam", request.SteamTicket).Subject;
    });
    // Cheap checks go first and the hash last. A repeated request is recognised before
    // `CheckNames`, which would otherwise refuse it for the username that it has set itself.
    operations.Add<AddUsernamePasswordRequest>(AddUsernamePassword, [&](auto& request, const Caller& caller) {
        CheckNewPassword(request);
        if (HasThemAlready(logIns, request, caller)) return request.Password.clear();
        // Hashing takes long: whoever has nothing to gain by it doesn't get that far.
        CheckNames(request, logIns.HasUsername(caller.Player),
            [&](const Identity& identity) { return !logIns.Find(identity).empty(); });
        request.Password = HashPassword(request.Password, caller.Address);
    });
    operations.Add(AddOrUpdateContactEmail);
}

}  // namespace vorlan::accounts
