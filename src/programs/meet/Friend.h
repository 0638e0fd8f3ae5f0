#pragma once

#include "menu/room/CustomRoom.h"

namespace vorlan {

// Spends an evening with friends: he goes into the room that he finds, or opens one when nobody else does, gets ready when
// they had time to come, falls off the arena, and wants another match or not. Like many he can't sit still. Like a
// player's hand it presses one thing at a time.
class Friend {
public:
    void LiveOn(float seconds);
    bool hasGivenUp = false;                 // and leaves the room, unless it plays already
    float IdleTime() const { return idle; }  // seconds since he last fought

private:
    void PressInMenu();
    void FindRoom();
    bool Fidget() const;
    void GetReady() const;
    void PressAfterMatch();

    float time = 0;  // since he came into the menu
    float nextPress = 0;
    float idle = 0;
    bool wasInMenu = true;
};

}  // namespace vorlan
