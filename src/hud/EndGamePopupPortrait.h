#pragma once

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "match/view/PlayerIcon.h"

#include <vector>

namespace vorlan::sim {
struct Character;
}

namespace vorlan {

// How one fighter did.
class EndGamePopupPortrait : public Component {
public:
    Ref<Image> portrait;
    Ref<PlayerIcon> playerIcon;
    glm::vec4 localPlayerColor{1};
    Ref<SceneObject> winnerWrapper;  // for the winners, the next one for all others
    Ref<SceneObject> lostWrapper;
    std::vector<Ref<Image>> killsImages, deathImages;  // one for each life, where everybody has only a few
    Ref<Label> killsAmount, deathsAmount;              // else
    glm::vec4 killColor{1}, deathColor{1}, emptyColor{0.35f, 0.31f, 0.52f, 1};
    Ref<Label> damageDone, damageRecieved;
    Ref<SceneObject> placeWrapper;  // which he has reached, where more than two have fought for it
    Ref<Label> place;
    Ref<SceneObject> eloRatingWrapper;
    Ref<Label> eloRating;
    Ref<SceneObject> botWrapper;                    // in its place, for bots that don't pass for players
    std::vector<Ref<Graphic>> colorAffectedImages;  // in the colour of the team

    // `eloDelta` is what the match has changed of the local player's rating; none before that is known.
    void UpdatePortrait(
        const sim::Character& character, std::optional<int> reached, bool hasWon, std::optional<int> eloDelta);
    static std::string GetEloRatingText(int rating, int eloDelta);

private:
    void ShowRating(const sim::Character& character, std::optional<int> eloDelta);
    void ShowScore(const sim::Character& character);
};

}  // namespace vorlan
