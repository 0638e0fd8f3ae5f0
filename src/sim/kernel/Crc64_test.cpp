#include "sim/kernel/Crc64.h"

#include <gtest/gtest.h>

#include <string_view>

namespace vorlan::sim {
namespace {

TEST(Crc64, GivesTheKnownValueOfItsPolynomial) {
    std::string_view text = "123456789";
    EXPECT_EQ(Crc64({reinterpret_cast<const uint8_t*>(text.data()), text.size()}), 0xE9C6D914C4B8D9CAu);
}

}  // namespace
}  // namespace vorlan::sim
