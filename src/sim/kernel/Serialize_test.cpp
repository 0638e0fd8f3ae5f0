/*
 * Checks the bit layout of the stream, the order of fields in a record and the refusal of damaged
 * input. Three small described records serve as samples: Inner nests in Outer, alone and in an
 * array, and Lists has the parts whose length varies. Expected bytes are spelled out, so a change
 * of layout fails here.
 */
#include "sim/kernel/RecordHash.h"
#include "sim/kernel/SimBody.h"

#include <gtest/gtest.h>

namespace vorlan::sim {
namespace {

struct Inner {
    Bool32 flag;
    UInt16 small;
};
VORLAN_DESCRIBE(Inner, (), (flag, small))

struct Outer {
    Inner inner;
    int32_t number;
    std::array<Inner, 2> pair;
    Fixed value;
};
VORLAN_DESCRIBE(Outer, (), (inner, number, pair, value))

struct Lists {
    std::string text;
    std::vector<int32_t> numbers;
    std::vector<uint8_t> bytes;
};
VORLAN_DESCRIBE(Lists, (), (text, numbers, bytes))

TEST(SimBitStream, PacksFromTheLowestBitUp) {
    SimBitStream stream = SimBitStream::ForWriting();
    stream.Write(1, 1);
    stream.Write(0x1234, 16);
    stream.Write(~uint64_t(0), 64);
    // 1 + 16 + 64 = 81 bits make 11 bytes. 0x1234 moved up by one bit, plus the first 1, is
    // 0x2469, stored low byte first; the ones start at bit 17, hence 0xFE.
    EXPECT_EQ(
        stream.TakeBytes(), (std::vector<uint8_t>{0x69, 0x24, 0xFE, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0x01}));
}

TEST(Serialize, WritesPlainFieldsBeforeCompoundOnes) {
    Outer outer{{true, 7}, 0x0102, {Inner{false, 1}, Inner{true, 65535}}, 1.5_fp};
    std::vector<uint8_t> bytes = ToBytes(outer);
    // The plain number and value take 4 + 8 bytes. Three Inner of 1 + 16 bits are 51 bits, rounded
    // up to 7 bytes, which makes 19.
    ASSERT_EQ(bytes.size(), size_t(4 + 8 + (3 * 17 + 7) / 8));
    EXPECT_EQ(bytes[0], 2);
    EXPECT_EQ(bytes[1], 1);
    EXPECT_EQ(bytes[5], 0x80);  // 1.5 is 0x18000

    Outer copy{};
    ASSERT_TRUE(FromBytes(bytes, copy));
    EXPECT_EQ(ToBytes(copy), bytes);
    EXPECT_EQ(int(copy.pair[1].small), 65535);
    EXPECT_EQ(RecordHash(copy), RecordHash(outer));
}

TEST(Serialize, RefusesWhatIsCutShortAndKeepsTheOldValue) {
    Lists lists{"Thor", {1, 2, 3}, {4, 5}};
    std::vector<uint8_t> bytes = ToBytes(lists);
    for (size_t length = 0; length < bytes.size(); ++length) {
        Lists target{"old", {}, {}};
        EXPECT_FALSE(FromBytes(std::span(bytes).first(length), target));
        EXPECT_EQ(target.text, "old");
    }
    // A length of two thousand million in a few bytes.
    std::vector<uint8_t> liar{1, 0xFE, 0xFF, 0xFF, 0xFF, 0, 0, 0, 0};
    EXPECT_FALSE(FromBytes(liar, lists));
    EXPECT_EQ(lists.text, "Thor");
}

}  // namespace
}  // namespace vorlan::sim
