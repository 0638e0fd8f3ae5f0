/*
 * Checks on unordered names that letters count before case and accents: "ÄNNE" stands between
 * "anna" and "BEN", and "ÖMER" before "OTTO".
 */
#include "app/Alphabet.h"

#include <gmock/gmock.h>

#include <algorithm>

namespace vorlan {
namespace {

TEST(Alphabet, SortsNamesAsInADictionary) {
    std::vector<std::string> names = {
        "ZOE", "ÖZLEM", "ŞAHIN", "THOR", "anna", "OTTO", "ÄNNE", "ÖMER", "BEN", "EVA2", "EVA"};
    std::ranges::sort(names, {}, PlaceInAlphabet);
    EXPECT_THAT(names,
        testing::ElementsAre("anna", "ÄNNE", "BEN", "EVA", "EVA2", "ÖMER", "OTTO", "ÖZLEM", "ŞAHIN", "THOR", "ZOE"));
}

}  // namespace
}  // namespace vorlan
