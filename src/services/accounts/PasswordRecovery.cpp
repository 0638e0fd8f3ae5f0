/*
 * Lets a player set a new password through a link sent by mail. SendLetter keeps to the limits,
 * stores the hash of a new code and mails the code itself. The link leads to AnswerPage, which
 * shows a form for a GET and passes a POST on to TakeForm and SetPassword. The table `recovery`
 * ties these steps together: it holds one row for each player, first with the hash of the open
 * code, then with a mark that the code was used.
 */
#include "services/accounts/PasswordRecovery.h"

#include "net/WebRequest.h"
#include "services/accounts/Error.h"
#include "services/accounts/LogIns.h"
#include "services/accounts/Secrets.h"

#include <algorithm>

namespace vorlan::accounts {

// In milliseconds, like the clock's count that they are added to: a letter's code expires at now +
// 3'600'000.
static constexpr int64_t Minute = 60'000, Hour = 60 * Minute;

// The referrer rule keeps browsers from passing on this page's address, which contains the code.
static constexpr const char* Page = R"(<!doctype html><html lang="en"><meta charset="utf-8"><title>Vorlan</title>
<meta name="viewport" content="width=device-width"><meta name="referrer" content="no-referrer">
<style>body{font:18px sans-serif;max-width:22em;margin:3em auto;padding:0 1em;background:#10182b;color:#fff}
input,button{font:inherit;width:100%;box-sizing:border-box;padding:.6em;margin:.4em 0;border-radius:.4em;border:0}
button{background:#ffbd24}</style>)";

// The text goes into the page as HTML, unescaped, so whatever is put into it must be checked
// beforehand.
static HttpAnswer Tell(const std::string& text, int status = 200) {
    return {status, Page + text, "text/html; charset=utf-8"};
}

// The value of a field in a form's text, as browsers write it.
static std::string FieldOf(const std::string& form, const std::string& name) {
    // With the leading "&" the first field is found like the others, and only by its whole name:
    // "code" doesn't match within "zipcode=1".
    const std::string fields = "&" + form, start = "&" + name + "=";
    size_t at = fields.find(start);
    if (at == fields.npos) return "";
    std::string value;
    for (at += start.size(); at < fields.size() && fields[at] != '&'; ++at) {
        // "a%20b+c" becomes "a b c". A percent sign without two characters after it is kept as it
        // stands.
        if (fields[at] == '%' && at + 2 < fields.size()) {
            value += char(std::strtol(fields.substr(at + 1, 2).c_str(), nullptr, 16));
            at += 2;
        } else {
            value += fields[at] == '+' ? ' ' : fields[at];
        }
    }
    return value;
}

// Whoever asks again at once hasn't heard the answer, or there is none yet. Another letter would make the link in this one
// worthless.
void PasswordRecovery::SendLetter(const std::string& email, const std::string& address) {
    if (!postman) throw Error{ErrorCode::General, "This service sends no mail"};
    const Identity identity = Identity::OfEmail(email);
    // A second request within the minute returns without an error, as if it had sent a letter
    // itself.
    if (!sent.Take(identity.Subject, clock.Now())) return;
    try {
        SendNewLetter(identity, address);
    } catch (...) {
        // A failed try must not count, or the next one within the minute would return quietly
        // though no letter is on its way.
        sent.Forget(identity.Subject);
        throw;
    }
}

void PasswordRecovery::SendNewLetter(const Identity& identity, const std::string& address) {
    // The caller's limit comes first: when that refuses, nothing is taken from the few letters
    // that the address may get.
    if (!lettersOfCaller.Take(address, clock.Now()) || !letters.Take(identity.Subject, clock.Now()))
        throw Error{ErrorCode::General, "Too many letters: look into the last one"};
    std::string code, to;
    database.Write([&](Sql& sql) {
        const auto row = sql.One<std::string, std::string>(
            "SELECT id, email FROM player JOIN identity ON id = player WHERE kind = :1 AND subject = :2", identity.Kind,
            identity.Subject);
        if (!row) throw Error{ErrorCode::AccountNotFound, "No account has that e-mail address"};
        to = std::get<1>(*row);
        // Only the hash is stored, so the code can't be read back from the database and is known
        // from the letter alone. As a player has one row, a new code replaces the one before, even
        // when posting the letter fails afterwards.
        code = RandomText();
        sql.Do(
            "INSERT INTO recovery (player, hash, expires) VALUES (:1, :2, :3) "
            "ON CONFLICT (player) DO UPDATE SET hash = excluded.hash, expires = excluded.expires",
            std::get<0>(*row), HashOf(code), clock.Now().time_since_epoch().count() + Hour);
        return true;
    });
    const std::string link = WithPath(serverAddress, Path + ("?code=" + code));
    if (!postman(to, "Your password for Vorlan",
            "Somebody, probably you, wants a new password for your account. This link works for an hour:\r\n\r\n" +
                link + "\r\n\r\nIf it wasn't you, there is nothing to do."))
        throw Error{ErrorCode::General, "The letter could not be sent"};
}

// Stands in the place of a code's own hash, and is that of no code, once a password has been set with it.
static std::string HashOfUsed(const std::string& code) { return "used " + HashOf(code); }

std::string PasswordRecovery::PlayerOf(Sql& sql, const std::string& code) {
    const auto row = sql.One<std::string>("SELECT player FROM recovery WHERE hash = :1 AND expires > :2", HashOf(code),
        clock.Now().time_since_epoch().count());
    return row ? std::get<0>(*row) : "";
}

// Whoever was logged in is not any more, and no device opens the account by itself: it may have been a thief who linked it.
bool PasswordRecovery::SetPassword(const std::string& code, const std::string& password, const std::string& address) {
    bool isKnown = false;
    // A code that isn't open is sorted out first, so that no password is hashed for it.
    database.Read([&](Sql& sql) { isKnown = !PlayerOf(sql, code).empty(); });
    if (!isKnown) return HasSetPassword(code, password, address);
    const std::string hash = HashPassword(password, address);
    bool isSet = false;
    database.Write([&](Sql& sql) {
        // Looked up again, since another press may have used the code while the password was being
        // hashed. The later press then finds no player and is answered by HasSetPassword.
        const std::string player = PlayerOf(sql, code);
        isSet = !player.empty();
        sql.Do("UPDATE player SET password = :1 WHERE id = :2", hash, player);
        sql.Do("DELETE FROM ticket WHERE player = :1", player);
        sql.Do("DELETE FROM identity WHERE player = :1 AND kind IN ('custom', 'android', 'ios')", player);
        // The row stays for ten more minutes instead of being deleted, because HasSetPassword
        // needs it to recognise a repeated press. PlayerOf no longer finds it, so the code sets no
        // second password.
        sql.Do("UPDATE recovery SET hash = :1, expires = :2 WHERE player = :3", HashOfUsed(code),
            clock.Now().time_since_epoch().count() + 10 * Minute, player);
        return isSet;
    });
    return isSet || HasSetPassword(code, password, address);
}

// Whoever presses twice sees the answer to the second press alone.
bool PasswordRecovery::HasSetPassword(
    const std::string& code, const std::string& password, const std::string& address) {
    std::string hash;
    database.Read([&](Sql& sql) {
        const auto row = sql.One<std::string>(
            "SELECT password FROM player JOIN recovery ON id = player WHERE hash = :1 AND expires > :2",
            HashOfUsed(code), clock.Now().time_since_epoch().count());
        if (row) hash = std::get<0>(*row);
    });
    // True only if the given password is the one that the account has now. The same link with a
    // different password is therefore refused, like a code that is unknown or too old.
    return !hash.empty() && IsPassword(password, hash, address);
}

HttpAnswer PasswordRecovery::TakeForm(const HttpRequest& request) {
    const std::string& form = request.Body;
    const std::string password = FieldOf(form, "password");
    // The form states these limits too, but a request needn't come from it. Bytes are counted
    // after decoding, so a letter such as "é" counts as two in UTF-8.
    if (password.size() < 6 || password.size() > 100)
        return Tell("<p>A password has 6 to 100 characters. Please go back and try again.", 400);
    try {
        if (!SetPassword(FieldOf(form, "code"), password, request.Address))
            return Tell("<p>This link is too old. Please ask for another letter.", 400);
    } catch (const std::exception&) {  // too many log in just now, or the database is away
        return Tell("<p>That doesn't work just now. Please go back and try again in a minute.", 503);
    }
    return Tell(
        "<p>Your new password is set. All devices have been logged out, so they start as if you were new: open your "
        "profile there and log in with your name and the new password. Have fun!");
}

HttpAnswer PasswordRecovery::AnswerPage(const HttpRequest& request) {
    if (request.Method == "POST") return TakeForm(request);
    const size_t question = request.Path.find('?');
    const std::string code = question == std::string::npos ? "" : FieldOf(request.Path.substr(question + 1), "code");
    // The code is written into the HTML below, and hexadecimal digits can't end the attribute that
    // they stand in. A missing code is empty and passes. The unsigned type matters, as isxdigit is
    // undefined for negative values.
    if (!std::ranges::all_of(code, [](unsigned char each) { return std::isxdigit(each); })) return Tell("", 400);
    // Opening the link changes nothing, so a mail program that loads it in advance doesn't use up
    // the code. The hidden field carries the code on into the POST, where TakeForm reads it from
    // the body.
    return Tell("<form method=\"post\" action=\"/password\"><input type=\"hidden\" name=\"code\" value=\"" + code +
                "\"><label>New password<input type=\"password\" name=\"password\" minlength=\"6\" maxlength=\"100\" "
                "autocomplete=\"new-password\" required></label><button>Save</button></form>");
}

}  // namespace vorlan::accounts
