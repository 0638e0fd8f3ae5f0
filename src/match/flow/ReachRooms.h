#pragma once

#include "engine/objects/Routine.h"
#include "services/rooms/RoomClient.h"

#include <functional>

namespace vorlan {

// Whom a player is about to meet. Bots need no service.
enum class Company { Bots, People };

// Whether he has one to the people there, for no region to any.
bool HasLineTo(CloudRegionCode region);

inline float ConnectingTimeout = 10;  // in seconds, of all its tries; the menu has it authored

// Opens a line to the service for rooms, for bots to the one inside the game. Afterwards the client knows whether there was a
// way; if it is replaced, the player goes on at another device. Without a region he stays where he is, be it where a friend has
// led him. From the bots he goes back there, and from nowhere to the one that he has chosen. It tries for some seconds, though
// no longer than that is wanted.
Routine CRReachRooms(
    Company company, CloudRegionCode region = CloudRegionCode::none, LineUse use = LineUse::Play,
    std::function<bool()> isWanted = [] { return true; });

}  // namespace vorlan
