#include "hud/Verdict.h"

#include "engine/objects/Engine.h"
#include "sim/content/ShippedContent.h"

namespace vorlan {
namespace {

using VerdictTest = sim::ShippedContent;

TEST_F(VerdictTest, OnlyWhoHasGivenUpHasLeftTheWinToOthers) {
    Engine engine;
    using Flags = sim::SimInputFlags;
    const struct {
        Flags goes;
        bool hasLeft;
    } cases[] = {{Flags::None, false}, {Flags::PlayerNotPresent, false},  // a bot fights on for him
        {Flags::PlayerNotPresent | Flags::PlayerGaveUp, true}};
    for (const auto& [goes, hasLeft] : cases) {
        const sim::MatchSetup setup = sim::PrepareMatch({.Players = {"Thor", "Cupid"}});
        const auto match = StartMatch(setup);
        match->Simulate(
            {1, {{Flags::None, {}, setup.PlayerPayload(0)}, {Flags::None, {}, setup.PlayerPayload(1)}}}, true);
        while (match->Number < 100) match->Simulate({match->Number + 1, {{}, {.Flags = goes}}}, true);
        EXPECT_EQ(!WhoHasLeft(*match).empty(), hasLeft) << int(goes);
    }
}

}  // namespace
}  // namespace vorlan
