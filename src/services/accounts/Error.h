#pragma once

#include <cstdint>
#include <exception>
#include <string>

namespace vorlan::accounts {

enum class ErrorCode : int32_t {
    None = 0,
    General = 1,
    Unavailable = 2,  // no answer came, or none in time
    NotLoggedIn = 3,  // without a ticket, or with one that has run out
    TooManyCalls = 4,
    TooManyNewAccounts = 5,  // from one address: some more come in every minute
    AccountNotFound = 1001,
    AccountBanned = 1002,
    InvalidUsernameOrPassword = 1003,
    InvalidEmailAddress = 1005,
    EmailAddressNotAvailable = 1006,
    InvalidUsername = 1007,
    InvalidPassword = 1008,
    UsernameNotAvailable = 1009,
    InsufficientFunds = 1059,
    FacebookAPIError = 1143,
    CloudScriptAPIRequestError = 1210,  // a server function gave no result
};

// Why a call failed, in words that may stand in a log: never with passwords, tickets or tokens.
struct Error : std::exception {
    ErrorCode Code = ErrorCode::None;
    std::string Message;

    Error() = default;
    Error(ErrorCode code, std::string message) : Code(code), Message(std::move(message)) {}
    const char* what() const noexcept override { return Message.c_str(); }
    std::string GenerateErrorReport() const { return Message + " (" + std::to_string(int32_t(Code)) + ")"; }
};

}  // namespace vorlan::accounts
