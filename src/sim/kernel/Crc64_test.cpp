#include "sim/kernel/Crc64.h"

#include <gtest/gtest.h>

#include <string_view>
#include <vector>

namespace vorlan::sim {
namespace {

TEST(Crc64, GivesTheKnownValueOfItsPolynomial) {
    std::string_view text = "123456789";
    EXPECT_EQ(Crc64({reinterpret_cast<const uint8_t*>(text.data()), text.size()}), 0xE9C6D914C4B8D9CAu);
}

TEST(Crc64, KnowsZerosThatFollowOneAnother) {
    // Whatever comes before, a result appended to its bytes gives nothing.
    std::vector<uint8_t> bytes(5000);
    bytes[3] = 7;
    bytes[2222] = 9;
    const uint64_t crc = Crc64(bytes);
    EXPECT_NE(crc, 0u);
    for (int i = 0; i < 8; ++i) bytes.push_back(uint8_t(crc >> (8 * i)));
    EXPECT_EQ(Crc64(bytes), 0u);
}

}  // namespace
}  // namespace vorlan::sim
