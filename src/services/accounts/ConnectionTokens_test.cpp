#include "services/accounts/ConnectionTokens.h"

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
    for (size_t i = 0; i < token->Name.size(); i += 7) {
        std::string forged = token->Name;
        forged[i] = forged[i] == 'A' ? 'B' : 'A';
        EXPECT_FALSE(otherServer.Open(forged)) << i;
    }
    EXPECT_FALSE(otherServer.Open(""));
    clock.Advance(std::chrono::minutes(6));
    EXPECT_FALSE(otherServer.Open(token->Name));
}

}  // namespace
}  // namespace vorlan::accounts
