#pragma once

#include "sim/frame/Frame.h"

#include <optional>

namespace vorlan {

// Knows what a bot would do in a player's place. It thinks in a copy of the frame, so that nothing in the match itself
// tells the player from any other.
class Pilot {
public:
    sim::Input Decide(const sim::Frame& frame, const sim::Character& mine);

private:
    struct Memory {  // what the bot has to find again in the next copy
        sim::EntityRefCharacter character;
        int tick;
        sim::CharacterBotInfo bot;
        sim::HFSMAgent agent;
        sim::AIBlackboardComponent blackboard;
        sim::BotMemory values;
    };
    void MakeRoom(const sim::Frame& frame);

    std::unique_ptr<sim::Frame> copy;
    int32_t seed = 0;  // of the match that the copy was made for
    std::optional<Memory> memory;
};

}  // namespace vorlan
