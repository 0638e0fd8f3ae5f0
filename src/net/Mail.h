#pragma once

#include <string>

namespace vorlan {

struct MailServer {
    std::string Address;  // "smtps://user@host", or "smtp://..." which changes to TLS by itself
    std::string Password;
    std::string From;

    bool IsThere() const { return !Address.empty() && !From.empty(); }
};

// Hands a letter over and waits for that. Returns whether the server has taken it.
bool SendMail(const MailServer& server, const std::string& to, const std::string& subject, const std::string& text);

}  // namespace vorlan
