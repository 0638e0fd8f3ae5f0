#pragma once

#include "programs/game/Hands.h"
#include "programs/game/Pilot.h"

namespace vorlan {

// Plays the player's fighter with his hands, frame by frame: as a bot would, and in the lessons as they ask.
class Fighting {
public:
    explicit Fighting(Hands& hands) : hands(hands) {}
    void Control();
    void RunIntoRuin();  // off the arena, so that the match ends soon
    void LetGo();        // of all that it holds

private:
    sim::Input WishOf(const sim::Character& mine);
    void Press(const sim::Input& wish);
    void PressKeysFor(const sim::Input& wish);
    void UseThumbsFor(const sim::Input& wish);

    Hands& hands;
    Pilot pilot;
};

}  // namespace vorlan
