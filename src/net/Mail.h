#pragma once

#include "base/Time.h"

#include <string>

namespace vorlan {

struct MailServer {
    std::string Address;  // "smtps://user@host", or "smtp://..." which changes to TLS by itself
    std::string Password;
    std::string From;

    bool IsThere() const { return !Address.empty() && !From.empty(); }
};

// With all that mail servers ask for, a date and a name of its own among it.
std::string WriteLetter(
    const std::string& from, const std::string& to, const std::string& subject, const std::string& text, UtcTime now);

// Hands a letter over and waits for that. Returns whether the server has taken it.
bool SendMail(const MailServer& server, const std::string& to, const std::string& subject, const std::string& text);

}  // namespace vorlan
