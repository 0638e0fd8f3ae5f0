#pragma once

#include "engine/canvas/Label.h"
#include "engine/objects/Rectangle.h"
#include "ui/Deck.h"
#include "ui/VorlanToggle.h"

namespace vorlan {

// One team to choose.
class RoomTeamItem : public Component {
public:
    Ref<VorlanToggle> button;
    Ref<Label> teamName;
    Ref<Deck> backgroundImage;

    static std::string LookOf(int teamId);  // of decks: "p1"
    void Initialise(int teamId);
};

// The little popup above a seat in which its team is chosen.
class RoomTeamManager : public Component {
public:
    Ref<Rectangle> body;  // moves to the seat
    Ref<SceneObject> teamsWrapper;
    Ref<RoomTeamItem> teamTemplate;  // copied for each

    void ShowPopup(int roomIndex, float horizontalPlace);

private:
    void OnFrame() override;
    void SpawnTeams();
    void OnTeamClicked(int teamId);

    int roomIndexBeingChanged = 0;
    std::vector<Ref<RoomTeamItem>> teams;
    std::vector<Subscription> choices;
};

}  // namespace vorlan
