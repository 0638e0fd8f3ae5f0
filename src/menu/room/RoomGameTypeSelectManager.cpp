/*
 * Offers the game modes as toggles, one copied from the template for each mode of VorlanManager.
 * Opening the popup builds the toggles once, then refreshes their texts and marks the mode the
 * room has now. A choice goes to RoomManager and closes the popup.
 */
#include "menu/room/RoomGameTypeSelectManager.h"

#include "app/AbstractGameTypeAsset.h"
#include "app/Text.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "menu/room/RoomManager.h"
#include "sim/frame/AbstractGameType.h"
#include "ui/EventSelector.h"

namespace vorlan {

VORLAN_COMPONENT(RoomGameTypeSelectToggle, Component, (toggle, iconText, header, description), ())
VORLAN_COMPONENT(RoomGameTypeSelectManager, Component, (wrapper, roomGameTypeSelectToggle), ())

void RoomGameTypeSelectToggle::ShowTexts() {
    const AbstractGameTypeAsset texts(*linkedConfig.Instance());
    iconText->text = texts.IconText();
    header->text = ToUpper(texts.LocalizedName());
    description->text = texts.LocalizedDesciption();
}

void RoomGameTypeSelectManager::OnEnable() {
    const RoomManager* room = RoomManager::Instance();
    if (!room) return;
    if (createdElements.empty())
        for (const sim::AbstractGameTypeLink& each : VorlanManager::Instance()->gameModes) CreateElement(each);
    // What the room plays already is no choice of the player's.
    const std::string current = room->CurrentRoom().Settings().GameModeGuid;
    for (const auto& element : createdElements) {
        element->ShowTexts();
        const bool isCurrent = EqualsIgnoreCase(element->linkedConfig.Guid, current);
        element->toggle->SetIsOn(isCurrent, false);
        if (isCurrent) Object().GetComponent<EventSelector>()->BeginWith(*element->toggle);
    }
}

void RoomGameTypeSelectManager::CreateElement(const sim::AbstractGameTypeLink& gameType) {
    // ShowTexts dereferences the configuration of its link, so a mode without one must not get a
    // toggle.
    if (!gameType.Instance()) return;
    RoomGameTypeSelectToggle& element = Instantiate(*roomGameTypeSelectToggle, wrapper.Get());
    element.linkedConfig = gameType;
    element.Object().name = gameType.Guid;
    element.Object().SetActive(true);
    createdElements.emplace_back(element);
    // A toggle that goes off because another was picked is ignored, as the group still has an
    // active one. If the current mode is pressed, its toggle goes off and leaves the group empty,
    // which counts as choosing that mode again.
    choices.push_back(element.toggle->onValueChanged.Add([this, gameType, group = element.toggle->group](bool isOn) {
        if (isOn || group->ActiveToggles().empty()) OnToggled(gameType);  // or it is taken again
    }));
}

void RoomGameTypeSelectManager::OnToggled(const sim::AbstractGameTypeLink& gameType) {
    if (RoomManager* room = RoomManager::Instance()) room->OnGameModeChanged(gameType);
    Object().SetActive(false);
}

}  // namespace vorlan
