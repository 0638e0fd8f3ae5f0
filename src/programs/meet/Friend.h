#pragma once

namespace vorlan {

// Somebody who wants to play with friends: he goes into the room that he finds, or opens one when nobody else does, and
// gets ready when they had time to come. Like a player's hand it presses one thing at a time.
class Friend {
public:
    void LiveOn(float seconds);
    bool hasGivenUp = false;  // and leaves the room, unless it plays already

private:
    void FindRoom();
    void GetReady() const;

    float time = 0;  // since he wanted to
    float nextPress = 0;
    bool hasPlayed = false;
};

}  // namespace vorlan
