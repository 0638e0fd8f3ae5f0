#pragma once

#include "net/HttpServer.h"
#include "net/Limit.h"
#include "net/Mail.h"
#include "services/Clock.h"
#include "services/accounts/Database.h"

#include <functional>

namespace vorlan::accounts {

struct Identity;

// For players who have forgotten their password: a letter with a link that works once, for an hour, and the page that it
// leads to.
class PasswordRecovery {
public:
    static constexpr const char* Path = "/password";

    // Sends (to, subject, text), and returns whether that worked. None when there is no mail server.
    using Postman = std::function<bool(const std::string&, const std::string&, const std::string&)>;

    PasswordRecovery(Database& database, const Clock& clock, Postman postman, std::string serverAddress)
        : database(database), clock(clock), postman(std::move(postman)), serverAddress(std::move(serverAddress)) {}

    void SendLetter(const std::string& email, const std::string& address);  // throws an Error when none was sent
    HttpAnswer AnswerPage(const HttpRequest& request);

private:
    void SendNewLetter(const Identity& identity, const std::string& address);
    std::string PlayerOf(Sql& sql, const std::string& code);  // empty for a wrong code, or an old one
    bool SetPassword(const std::string& code, const std::string& password, const std::string& address);
    bool HasSetPassword(const std::string& code, const std::string& password, const std::string& address);
    HttpAnswer TakeForm(const HttpRequest& request);

    Database& database;
    const Clock& clock;
    const Postman postman;
    const std::string serverAddress;
    Limit letters{3, std::chrono::minutes(20)};          // to one address
    Limit sent{1, std::chrono::minutes(1)};              // since then, to the same one
    Limit lettersOfCaller{50, std::chrono::minutes(1)};  // from one network, where a whole school may sit
};

}  // namespace vorlan::accounts
