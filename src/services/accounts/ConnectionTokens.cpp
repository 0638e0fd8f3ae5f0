/*
 * Makes and opens passes that carry a player's id and a fresh key, sealed by libsodium's secretbox
 * under the shared key. Issue joins the sealed name and the plain key with a dot, Parse splits
 * them for the client, and Open unseals the name on a server. No list of passes is kept, so a name
 * can be opened again and again until it expires.
 */
#include "services/accounts/ConnectionTokens.h"

#include "base/Files.h"
#include "base/Log.h"

#include <sodium.h>

#include <cstring>
#include <stdexcept>

namespace vorlan::accounts {
namespace {

constexpr std::chrono::minutes Lifetime{5};  // enough to connect with
constexpr size_t LongestId = 32;

// Its bytes are sealed as they lie in memory, so servers that share a key need the same layout. It
// takes 8 + 32 + 32 = 72 bytes, and with nonce and tag 24 + 16 + 72 = 112.
struct Contents {
    int64_t Expires;  // milliseconds since 1970
    SecretKey Key;
    char PlayFabId[LongestId];  // filled up with zeros
};
constexpr size_t SealedSize = crypto_secretbox_NONCEBYTES + crypto_secretbox_MACBYTES + sizeof(Contents);
constexpr int TextVariant = sodium_base64_VARIANT_URLSAFE_NO_PADDING;

}  // namespace

static std::string ToText(const uint8_t* bytes, size_t size) {
    std::string text(sodium_base64_ENCODED_LEN(size, TextVariant), '\0');
    sodium_bin2base64(text.data(), text.size(), bytes, size, TextVariant);
    text.pop_back();  // the final zero
    return text;
}

static bool FromText(std::string_view text, uint8_t* bytes, size_t size) {
    size_t read = 0;
    // A text that decodes to fewer bytes than asked for is refused too, so the buffer is full
    // whenever this is true.
    return sodium_base642bin(bytes, size, text.data(), text.size(), nullptr, &read, nullptr, TextVariant) == 0 &&
           read == size;
}

SecretKey LoadSharedKey(const std::filesystem::path& file) {
    SecretKey key;
    // Only a file that isn't there leads to a new key. One with unreadable content throws, since a
    // replacement would cut this server off from those that share the old key.
    if (const auto text = ReadTextFileIfThere(file)) {
        if (!FromText(text->substr(0, text->find('\n')), key.data(), key.size()))
            throw std::runtime_error(file.string() + " holds no key");
        return key;
    }
    randombytes_buf(key.data(), key.size());
    if (!WriteFile(file, ToText(key.data(), key.size()) + "\n"))
        throw std::runtime_error(file.string() + " can't be written");
    return key;
}

std::string ConnectionTokens::Issue(std::string_view playFabId) const {
    Contents contents{.Expires = (clock.Now() + Lifetime).time_since_epoch().count()};
    randombytes_buf(contents.Key.data(), contents.Key.size());
    // A longer id is cut to 32 bytes; after a shorter one the zeros from the initialiser remain.
    std::memcpy(contents.PlayFabId, playFabId.data(), std::min(playFabId.size(), LongestId));

    uint8_t sealed[SealedSize];
    // Each pass needs a nonce of its own under the shared key. It lies in front of the sealed
    // bytes because Open needs it to unseal them.
    randombytes_buf(sealed, crypto_secretbox_NONCEBYTES);
    crypto_secretbox_easy(sealed + crypto_secretbox_NONCEBYTES, reinterpret_cast<const uint8_t*>(&contents),
        sizeof contents, sealed, sharedKey.data());
    return ToText(sealed, sizeof sealed) + "." + ToText(contents.Key.data(), contents.Key.size());
}

std::optional<ConnectionTokens::Holder> ConnectionTokens::Open(std::string_view name) const {
    uint8_t sealed[SealedSize];
    Contents contents;
    if (!FromText(name, sealed, sizeof sealed) ||
        crypto_secretbox_open_easy(reinterpret_cast<uint8_t*>(&contents), sealed + crypto_secretbox_NONCEBYTES,
            sizeof sealed - crypto_secretbox_NONCEBYTES, sealed, sharedKey.data()) != 0)
        return std::nullopt;
    if (clock.Now().time_since_epoch().count() > contents.Expires) {
        LogWarning(
            "A player's pass had run out when he came. If that goes on, the clocks of your servers don't agree.");
        return std::nullopt;
    }
    // An id of the full 32 bytes has no zero at its end, so the length has to be bounded.
    return Holder{std::string(contents.PlayFabId, strnlen(contents.PlayFabId, LongestId)), contents.Key};
}

std::optional<ConnectionToken> ConnectionToken::Parse(std::string_view text) {
    ConnectionToken token;
    // The URL-safe base64 alphabet has no dot, so the first one is the border. The name isn't
    // checked here; only Open can do that.
    const size_t dot = text.find('.');
    if (dot == std::string_view::npos || !FromText(text.substr(dot + 1), token.Key.data(), token.Key.size()))
        return std::nullopt;
    token.Name = text.substr(0, dot);
    return token;
}

}  // namespace vorlan::accounts
