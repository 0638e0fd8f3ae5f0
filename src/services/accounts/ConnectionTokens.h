#pragma once

#include "services/Clock.h"

#include <array>
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace vorlan::accounts {

using SecretKey = std::array<uint8_t, 32>;

// The key that all servers of an operator share. A first server makes it; copy the file to the others.
SecretKey LoadSharedKey(const std::filesystem::path& file);

// A player's way into rooms and chat. The accounts service hands out a text with a name and a key for one connection.
// The client sends the name alone and seals its packets with the key; the name holds both player and key, sealed with a
// key that all servers of an operator share, so that any of them opens it without asking.
class ConnectionTokens {
public:
    ConnectionTokens(const SecretKey& sharedKey, const Clock& clock) : sharedKey(sharedKey), clock(clock) {}

    std::string Issue(std::string_view playFabId) const;  // the text for the client; a secret

    struct Holder {
        std::string PlayFabId;
        SecretKey Key;
    };
    std::optional<Holder> Open(std::string_view name) const;  // none when it is forged or too old

private:
    SecretKey sharedKey;
    const Clock& clock;
};

// What a client reads in the text.
struct ConnectionToken {
    std::string Name;
    SecretKey Key;

    static std::optional<ConnectionToken> Parse(std::string_view text);
};

}  // namespace vorlan::accounts
