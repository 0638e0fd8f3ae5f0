/*
 * Starts a match with one bot for each record and checks that his picture follows the skin, or the
 * first palette without one.
 */
#include "hud/CharacterPortrait.h"

#include "engine/objects/Engine.h"
#include "sim/content/ShippedContent.h"

namespace vorlan {
namespace {

using CharacterPortraitTest = sim::ShippedContent;

TEST_F(CharacterPortraitTest, ShowsTheSkinOrTheColoursThatAreWorn) {
    Engine engine;
    engine.assets.Open(VORLAN_CONTENT);
    const struct {
        sim::PlayerConfig record;
        const char* picture;
    } cases[] = {{{}, "portraits/thor_1"}, {{.SkinIndex = std::optional(1)}, "portraits/thor_smith"}};
    for (const auto& [record, picture] : cases) {
        // He is the only fighter, so the first character below is Thor.
        const auto match = StartMatch(sim::PrepareMatch({.Bots = {"Thor"}, .Records = {record}}));
        match->Simulate({.Tick = 1}, true);
        const sim::Character& thor = *match->GetAllCharacters().begin();
        // Pointers are compared, which relies on the library giving the same sprite for the same
        // name.
        EXPECT_EQ(PortraitOf(thor, *match), engine.assets.Load<Sprite>(picture)) << picture;
    }
}

}  // namespace
}  // namespace vorlan
