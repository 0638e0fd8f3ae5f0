/*
 * Checks that a pass opens on another server with the same key, but not with a different key,
 * altered text or after its time, and that key files which can't be read cause an error and stay
 * in place.
 */
#include "services/accounts/ConnectionTokens.h"

#include "base/Log.h"
#include "base/TemporaryFolder.h"
#include "net/TlsKey.h"

#include <gtest/gtest.h>

namespace vorlan::accounts {
namespace {

TEST(ConnectionTokens, OpenForFiveMinutesToWhoeverSharesTheKey) {
    Clock clock;
    const SecretKey shared{1, 2, 3};
    const auto token = ConnectionToken::Parse(ConnectionTokens(shared, clock).Issue("00000000000000AB"));
    ASSERT_TRUE(token);

    const ConnectionTokens otherServer(shared, clock);
    const auto holder = otherServer.Open(token->Name);
    ASSERT_TRUE(holder);
    EXPECT_EQ(holder->PlayFabId, "00000000000000AB");
    EXPECT_EQ(holder->Key, token->Key);

    EXPECT_FALSE(ConnectionTokens(SecretKey{9}, clock).Open(token->Name));
    // Steps of seven reach the nonce, the tag and the contents alike. The swap between A and B
    // makes sure that the character really changes.
    for (size_t i = 0; i < token->Name.size(); i += 7) {
        std::string forged = token->Name;
        forged[i] = forged[i] == 'A' ? 'B' : 'A';
        EXPECT_FALSE(otherServer.Open(forged)) << i;
    }
    EXPECT_FALSE(otherServer.Open(""));
    // The capture starts after the forged names, so only the expired pass can have written to it.
    // Six minutes lie just past the lifetime of five.
    const LogCapture log;
    clock.Advance(std::chrono::minutes(6));
    EXPECT_FALSE(otherServer.Open(token->Name));
    EXPECT_NE(log.text, "") << "another server's clock may be wrong, and nobody would know why no player comes in";
}

// An operator has copied it as another user, say, or it lies on a disk that isn't there yet.
TEST(SharedKey, IsNotReplacedWhenItCantBeRead) {
    for (const char* name : {"shared.key", "certificate.pem", "key.pem"}) {
        const TemporaryFolder temporary;
        const std::filesystem::path& folder = temporary.Path;
        // A link to nothing stands for a file that exists but can't be read. For the two TLS names
        // LoadSharedKey succeeds with a new key, and LoadTlsKey has to throw.
        std::filesystem::create_symlink("not there yet", folder / name);
        EXPECT_THROW((LoadSharedKey(folder / "shared.key"), LoadTlsKey(folder)), std::runtime_error) << name;
        EXPECT_TRUE(std::filesystem::is_symlink(folder / name)) << name;
    }
}

}  // namespace
}  // namespace vorlan::accounts
