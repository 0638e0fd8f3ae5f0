#pragma once

#include "engine/canvas/Image.h"
#include "engine/controls/Slider.h"
#include "player/account/PlayFabManager.h"

namespace vorlan {

// The player's name and how well he fights, wherever his own account is shown. Every part is optional.
class AccountInfoController : public DebuggableComponent {
public:
    Ref<Label> playerNameText;
    Ref<Label> accountIDText;
    Ref<Slider> eloRatingProgress;  // inside his division
    Ref<Label> eloRatingText;
    Ref<Label> nextEloRating;
    Ref<Image> divisionImage;
    Ref<Label> divisionName;
    Ref<Image> nextDivisionImage;  // at the end of the progress

private:
    void OnStart() override;
    void OnEnable() override { shownRating = -1; }  // the best player, at whom the last way ends, moves on
    void OnFrame() override;
    void UpdatePlayerInformation();
    void ShowDivision(const LeaderboardDivision& division);

    int shownRating = -1;
    RoutineHandle filling;
    Subscription loggedIn, nameChanged;
};

}  // namespace vorlan
