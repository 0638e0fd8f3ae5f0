/*
 * Checks the text helpers with several scripts, blanks and invisible signs. Those signs are
 * written as escapes, since they couldn't be seen in the source.
 */
#include "app/Text.h"

#include <gtest/gtest.h>

namespace vorlan {
namespace {

TEST(Text, ChangesCapitalsInEveryScript) {
    EXPECT_EQ(ToUpper("straße, ελλάδα"), "STRASSE, ΕΛΛΆΔΑ");
    EXPECT_EQ(ToLower("ÄPFEL, МИР"), "äpfel, мир");
    EXPECT_EQ(InitCap("über alles"), "Über alles");
    EXPECT_EQ(InitCap(""), "");
    // The apostrophe doesn't split "that's", or its "s" would get a capital too.
    EXPECT_EQ(ToTitleCase("hello wORLD, that's the KO"), "Hello World, That's The KO");
}

TEST(Text, NamesStayInOneLineAndReadForwards) {
    // The bell and the sign that turns the direction of writing are dropped, while the line
    // separator becomes a blank and is trimmed.
    EXPECT_EQ(OneLine("\n\nBig\tBad \x07Élodie\u2028\u202e"), "Big Bad Élodie");
    EXPECT_EQ(OneLine("\x7f\n"), "");
    // U+3164 is a filler that looks empty without being white space, so trimming alone would leave
    // it.
    EXPECT_EQ(OneLine("\u3164Ada\ufe0f \u3164"), "Ada");
    EXPECT_EQ(OneLine(std::string(15'000, 'x')), std::string(64, 'x'));
}

TEST(Text, LeavesOutWhateverNobodySees) {
    EXPECT_EQ(WithoutBlanks("\ufeff 48 27\t19\u00a030\u200b\u3000\u3164\n"), "48271930");
    EXPECT_EQ(WithoutBlanks("\u202ajörg@example.org\u202c"), "jörg@example.org");
}

TEST(Text, ComparesWithoutCapitals) {
    EXPECT_TRUE(EqualsIgnoreCase("RÄNDOM", "rändom"));
    EXPECT_FALSE(EqualsIgnoreCase("random", "randomly"));
    EXPECT_TRUE(ContainsIgnoreCase("Menu-SCENE", "scene"));
    EXPECT_TRUE(ContainsIgnoreCase("anything", ""));
    EXPECT_FALSE(ContainsIgnoreCase("menu", "scene"));
}

}  // namespace
}  // namespace vorlan
