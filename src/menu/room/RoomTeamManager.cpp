/*
 * Lets the team of one seat be chosen from a group of toggles. ShowPopup remembers the seat, has
 * SpawnTeams prepare the toggles and opens the popup; a click goes to OnTeamClicked, which hands a
 * possible team to the RoomManager and closes. OnFrame closes it too once the seat may no longer
 * change. The toggles are kept between openings and only have their state set anew.
 */
#include "menu/room/RoomTeamManager.h"

#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "menu/room/RoomManager.h"
#include "ui/EventSelector.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(RoomTeamItem, Component, (button, teamName, backgroundImage), ())
VORLAN_COMPONENT(RoomTeamManager, Component, (body, teamsWrapper, teamTemplate), ())

std::string RoomTeamItem::LookOf(int teamId) { return "p" + std::to_string(teamId + 1); }

void RoomTeamItem::Initialise(int teamId) {
    teamName->text = "P" + std::to_string(teamId + 1);
    backgroundImage->look = LookOf(teamId);
}

void RoomTeamManager::ShowPopup(int roomIndex, float horizontalPlace) {
    roomIndexBeingChanged = roomIndex;
    body->anchoredPosition.x = horizontalPlace;
    SpawnTeams();
    Object().SetActive(true);
    const RoomPlayer* player = RoomManager::Instance()->CurrentRoom().Find(roomIndex);
    // Relies on SpawnTeams having run, since the player's team is an index into teams.
    if (player) Object().GetComponent<EventSelector>()->BeginWith(*teams.at(size_t(player->teamId))->button);
}

// The host may have changed the rules, or a friend sits there in place of the bot.
void RoomTeamManager::OnFrame() {
    const CustomRoom& room = RoomManager::Instance()->CurrentRoom();
    const RoomPlayer* player = room.Find(roomIndexBeingChanged);
    if (!player || !room.CanChange(*player) || room.Settings().GameType != GameTypes::Teams) Object().SetActive(false);
}

void RoomTeamManager::SpawnTeams() {
    const RoomManager& room = *RoomManager::Instance();
    // Begins after those already made, so opening again adds none unless maxAllowedPlayers has
    // grown.
    for (int team = int(teams.size()); team < room.maxAllowedPlayers; ++team) {
        RoomTeamItem& item = Instantiate(*teamTemplate, teamsWrapper.Get());
        item.Initialise(team);
        item.Object().SetActive(true);
        teams.emplace_back(item);
        choices.push_back(item.button->onValueChanged.Add([this, team, group = item.button->group](bool isOn) {
            // Switching teams also turns the old toggle off, which is ignored while the group has
            // an active one. An empty group means that the current team was clicked, and counts as
            // choosing it again.
            if (isOn || group->ActiveToggles().empty()) OnTeamClicked(team);  // or it is taken again
        }));
    }
    const RoomPlayer* player = room.CurrentRoom().Find(roomIndexBeingChanged);
    const std::vector<int> possible = room.CurrentRoom().PossibleTeams(roomIndexBeingChanged);
    for (int team = 0; team < int(teams.size()); ++team) {
        VorlanToggle& button = *teams[size_t(team)]->button;
        // A team that isn't possible stays in view but can't be chosen.
        button.interactable = std::ranges::count(possible, team) > 0;
        button.SetIsOn(player && player->teamId == team, false);
    }
}

// Others may have changed theirs since the popup opened.
void RoomTeamManager::OnTeamClicked(int teamId) {
    RoomManager& room = *RoomManager::Instance();
    const std::vector<int> possible = room.CurrentRoom().PossibleTeams(roomIndexBeingChanged);
    if (std::ranges::count(possible, teamId) > 0) {
        room.ChangeTeamId(roomIndexBeingChanged, teamId);
        return Object().SetActive(false);
    }
    // The click has already moved the toggles, so they are set back to the player's real team and
    // to what is possible now.
    SpawnTeams();
    VorlanManager::Instance()->ShowToast("menu.room.last_team", true, {}, ToastLocation::Top);
}

}  // namespace vorlan
