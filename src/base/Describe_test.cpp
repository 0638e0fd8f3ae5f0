/*
 * Checks the describing macros with 60 generated names, used both as fields of a record and as
 * values of an enumeration. The last test reads that enumeration through JSON.
 */
#include "base/Describe.h"
#include "base/Json.h"

#include <gtest/gtest.h>

#include <string>

namespace vorlan {
namespace {

// A record and an enumeration longer than Boost.Describe's own macros allow.
#define TEN(PREFIX) \
    PREFIX##0, PREFIX##1, PREFIX##2, PREFIX##3, PREFIX##4, PREFIX##5, PREFIX##6, PREFIX##7, PREFIX##8, PREFIX##9
// Gives a0 to a9, then b0 and so on up to f9. As enumeration values they run from 0 to 59.
#define SIXTY TEN(a), TEN(b), TEN(c), TEN(d), TEN(e), TEN(f)

struct Base {
    int first;
};
VORLAN_DESCRIBE(Base, (), (first))

struct Long : Base {
    int SIXTY;
};
VORLAN_DESCRIBE(Long, (Base), (SIXTY))

enum class Many : int { SIXTY };
VORLAN_DESCRIBE_ENUM(Many, SIXTY)

TEST(Describe, NamesEveryFieldOfALongRecordInOrder) {
    Long record{};
    int value = 0;
    // Numbers the fields in the order of the visit: the base's field gets 0, a0 gets 1 and f9 gets
    // 60, which makes 61 in all.
    ForEachField(record, [&](std::string_view, int& field) { field = value++; });
    EXPECT_EQ(value, 61);
    EXPECT_EQ(record.first, 0);
    EXPECT_EQ(record.a0, 1);
    EXPECT_EQ(record.f9, 60);

    std::string names;
    // Goes by the numbers written above, so 59 and 60 pick the last two names.
    ForEachField(record, [&](std::string_view name, int field) {
        if (field >= 59) names += name;
    });
    EXPECT_EQ(names, "f8f9");
}

TEST(Describe, FindsEnumerationValuesByName) {
    Many value{};
    EXPECT_TRUE(EnumFromName("f9", value));
    EXPECT_EQ(value, Many::f9);
    EXPECT_EQ(EnumName(value), "f9");
    EXPECT_FALSE(EnumFromName("g0", value));
    // 60 is the first number past f9, so it has no name.
    EXPECT_EQ(EnumName(Many(60)), "");
}

TEST(Json, ReadsEnumerationsFromNumbersThatTheyHold) {
    Many value{};
    ReadJson(JsonPlace(ParseJson("many", "59")), value);
    EXPECT_EQ(value, Many::f9);
    // The first is 2 to the power of 32 and the second is larger still, both too much for the
    // underlying int. The third isn't whole.
    for (const char* wrong : {"4294967296", "1e99", "0.5"})
        EXPECT_THROW(ReadJson(JsonPlace(ParseJson("many", wrong)), value), JsonError) << wrong;
}

}  // namespace
}  // namespace vorlan
