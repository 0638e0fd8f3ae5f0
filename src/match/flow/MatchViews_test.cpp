/*
 * Checks which view names are gathered for a match, using real game content. Most cases describe a
 * match by a short request, which is prepared as a full setup and passed on with its players'
 * configurations; the last one builds a fighter by hand to control his look.
 */
#include "match/flow/MatchViews.h"

#include "app/EngineDB.h"
#include "engine/objects/Engine.h"
#include "engine/platform/Platform.h"
#include "sim/content/MatchRequest.h"

#include <gmock/gmock.h>

namespace vorlan {
namespace {

using testing::AllOf;
using testing::Contains;
using testing::IsSupersetOf;
using testing::Not;
using testing::StartsWith;

class MatchViewsTest : public testing::Test {
protected:
    // The engine is a member and so exists already when the content is set up here.
    MatchViewsTest() { EngineDB::Init(); }

    static std::vector<std::string> Views(const sim::MatchRequest& request) {
        sim::MatchSetup match = sim::PrepareMatch(request);
        std::vector<sim::PlayerConfig> players;
        for (const sim::RuntimePlayer& player : match.Players) players.push_back(player.PlayerConfig);
        return ViewsOfMatch(match.RuntimeConfig, players);
    }

    Engine engine;
};

// Looks both ways: what these fighters need has to be there, and what belongs to others must not,
// or every match would load everything. The second request leaves items on, so the bomb appears.
TEST_F(MatchViewsTest, KnowsWhatFightersThrowCallAndTurnInto) {
    EXPECT_THAT(Views({.Players = {"Imoogi"}, .Bots = {"Athena"}, .Items = false}),
        AllOf(IsSupersetOf({"views/Characters/Imoogi/Imoogi", "views/Characters/Imoogi/ImoogiDragon",
                  "views/Characters/Athena/Athena", "views/Creatures/Owl"}),
            Not(Contains("views/Attacks/Hammer")), Not(Contains(StartsWith("views/Characters/Thor"))),
            Not(Contains("views/Creatures/Small")), Not(Contains(StartsWith("views/Items")))));
    EXPECT_THAT(Views({.Players = {"Thor"}}), IsSupersetOf({"views/Attacks/Hammer", "views/Items/Bomb"}));
}

TEST_F(MatchViewsTest, KnowsTheCreaturesOfWavesAndThePartnersOfLessons) {
    EXPECT_THAT(Views({.Mode = "survival", .Players = {"Thor"}}),
        IsSupersetOf({"views/Creatures/Small", "views/Creatures/Large"}));
    EXPECT_THAT(Views({.Mode = "tutorial", .Players = {"Thor"}}),
        IsSupersetOf({"views/Characters/Cupid/Cupid", "views/Tutorial/Waypoint"}));
}

// The same fighter is asked about twice, and only the look differs. Index 0 is a look of its own,
// not the same as having none.
TEST_F(MatchViewsTest, KnowsTheLookThatAFighterWears) {
    sim::PlayerConfig thor;
    thor.SetCharacterData(sim::Characters::Thor);
    EXPECT_THAT(ViewsOfMatch({}, {thor}), Not(Contains("views/Characters/Thor/Frost")));
    thor.SkinIndex = std::optional(0);
    EXPECT_THAT(ViewsOfMatch({}, {thor}), Contains("views/Characters/Thor/Frost"));
}

}  // namespace
}  // namespace vorlan
