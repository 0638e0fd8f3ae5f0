/*
 * Checks the rating, the signed change and its colour after a win, a loss and a loss at 0. One
 * component takes all the cases in turn, so each update has to replace what the one before has
 * written.
 */
#include "menu/account/EndGamePlayerSeasonStatistics.h"

#include "player/account/GameFixture.h"
#include "services/accounts/AccountsFixture.h"

namespace vorlan {
namespace {

using EndGameSeasonTest = accounts::AccountsFixture;

TEST_F(EndGameSeasonTest, SaysWhatAMatchHasChanged) {
    accounts::LossyLine line{.service = accounts};
    const GameFixture game(line, folder);
    SceneObject& season = NewObject("Season");
    // The two wrappers stay unset, so the test relies on GetDivision finding nothing for these
    // ratings: UpdateValues then returns before ShowWay needs them.
    auto& shown = season.AddComponent<EndGamePlayerSeasonStatistics>();
    shown.newEloText = season.AddComponent<Label>();
    shown.earnedText = NewObject("Change").AddComponent<Label>();
    shown.increasedColor = {0, 1, 0, 1};
    shown.decreasedColor = {1, 0, 0, 1};
    const struct {
        int before, after;
        std::string text;
        glm::vec4 colour;
    } cases[] = {{100, 112, "(+12)", shown.increasedColor}, {100, 92, "(-8)", shown.decreasedColor},
        {0, 0, "(-0)", shown.decreasedColor}};  // whoever has nothing to lose
    for (const auto& [before, after, text, colour] : cases) {
        shown.UpdateValues(after, before);
        // At these sizes InThousands is expected to give plain digits.
        EXPECT_EQ(shown.newEloText->text, std::to_string(after));
        EXPECT_EQ(shown.earnedText->text, text);
        EXPECT_EQ(shown.earnedText->colour, colour) << text;
    }
}

}  // namespace
}  // namespace vorlan
