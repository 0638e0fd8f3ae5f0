/*
 * Plays a match with bots up to frame 10, notes which assets are loaded, and fails if a new name
 * has turned up after 1200 more steps.
 */
#include "match/flow/GameManager.h"
#include "match/view/MatchSceneTest.h"

#include <gmock/gmock.h>

#include <set>

namespace vorlan {
namespace {

class Preloading : public MatchSceneTest {
protected:
    Preloading() : MatchSceneTest({.Mode = "survival", .Players = {"Thor"}, .Bots = {"Imoogi", "Athena", "Raijin"}}) {}

    std::set<std::string> Loaded() const {
        std::set<std::string> names;
        for (const Asset* asset : engine.assets.Loaded()) names.insert(asset->name);
        return names;
    }
};

TEST_F(Preloading, NothingIsReadInTheMiddleOfAFight) {
    while (!GameManager::SimRunning() || GameManager::CurrentFrame()->Number < 10) Step(1);
    const std::set<std::string> before = Loaded();
    Step(60 * 20);
    std::vector<std::string> late;
    // Keeps the names that only the later set has, so assets unloaded meanwhile don't count. Both
    // sets are sorted, as set_difference needs.
    std::ranges::set_difference(Loaded(), before, std::back_inserter(late));
    EXPECT_THAT(late, testing::IsEmpty());
}

}  // namespace
}  // namespace vorlan
