#pragma once

#include <string>
#include <string_view>

namespace vorlan::accounts {

std::string RandomText();  // 32 hexadecimal digits that nobody guesses

// Of secrets that are random themselves. What is kept can't be used by whoever reads it.
std::string HashOf(std::string_view secret);

// Passwords take long to hash on purpose: 80 ms and 64 MB. Two threads do so at a time, for two addresses; when many wait
// already, this throws TooManyCalls.
std::string HashPassword(const std::string& password, const std::string& address);
void HashPasswordsQuickly();  // from now on, for games that are only played to test them on a busy machine
bool IsPassword(const std::string& password, const std::string& hash, const std::string& address);

}  // namespace vorlan::accounts
