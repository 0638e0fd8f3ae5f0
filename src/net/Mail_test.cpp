/*
 * Checks the letter that `WriteLetter` puts together for a fixed time.
 */
#include "net/Mail.h"

#include <gmock/gmock.h>

namespace vorlan {
namespace {

TEST(MailTest, EachLetterHasItsDateAndANameOfItsOwn) {
    const UtcTime time = *ParseTime("2026-12-31T23:05:09Z");
    const auto write = [&] { return WriteLetter("game@vorlan.example", "ann@b.cd", "Hello", "Hi!", time); };
    const std::string letter = write();
    EXPECT_THAT(letter, testing::StartsWith("Date: Thu, 31 Dec 2026 23:05:09 +0000\r\n"));
    // The part after the "@" comes from the sender's address.
    EXPECT_THAT(letter, testing::ContainsRegex("\r\nMessage-ID: <[0-9.]+@vorlan.example>\r\n"));
    EXPECT_THAT(letter, testing::EndsWith("\r\n\r\nHi!\r\n"));
    // Time and text are the same, so only the random part of the Message-ID can differ.
    EXPECT_NE(letter, write());
}

}  // namespace
}  // namespace vorlan
