/*
 * Gives the label on the same object its team's text colour, once at the start; without a label
 * nothing happens.
 */
#include "menu/room/spare/RoomTextItem.h"

#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"

namespace vorlan {

VORLAN_COMPONENT(RoomTextItem, Component, (teamId), ())

void RoomTextItem::OnStart() {
    if (auto* text = Object().GetComponent<Label>())
        text->colour = VorlanManager::TeamConfigurationOf(teamId).textColor;
}

}  // namespace vorlan
