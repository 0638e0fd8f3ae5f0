#pragma once

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "match/flow/GameEndData.h"
#include "ui/VorlanButton.h"

#include <vector>

namespace vorlan::sim {
struct Character;
}

namespace vorlan {

// How one fighter did.
class EndGamePopupPortrait : public Component {
public:
    Ref<Image> portrait;
    Ref<Label> playerName;
    Ref<SceneObject> winnerWrapper;   // shown for the winners only
    Ref<SceneObject> wantsToRematch;  // shown once he has asked for another match
    Ref<Label> killsAmount, deathsAmount;
    Ref<Label> damageDone, damageRecieved;
    std::vector<Ref<Graphic>> colorAffectedImages;  // in the colour of the team

    void UpdatePortrait(const sim::Character& character, bool hasWon);
};

// Opens when a match is over: who has won, and how everybody did.
class EndGamePopupController : public Component {
public:
    Ref<Label> header;
    Ref<SceneObject> results;
    std::vector<Ref<EndGamePopupPortrait>> portraits;  // by place in the room
    Ref<VorlanButton> continueButton;
    Ref<SceneObject> rematchWrapper;
    Ref<Label> rematchTimer;         // seconds until the next match begins by itself
    Ref<SceneObject> winnerPreview;  // where the winner stands
    float winnerAnimationTime = 2;   // seconds in which only he is looked at

    void GameEnd(GameEndData data);
    void OnRematchPlayer(int playerRoomIndex, bool wantsToRematch);
    void OnRematchClicked();

private:
    void OnFrame() override;
    void ShowWinner();
    void CreateResults();
    Routine CRShowEndScreen(GameEndData data);
};

}  // namespace vorlan
