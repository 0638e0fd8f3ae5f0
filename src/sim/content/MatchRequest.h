#pragma once

#include "sim/frame/RuntimeConfig.h"
#include "sim/frame/SimFrameContext.h"
#include "sim/kernel/SimGame.h"

#include <string>
#include <vector>

namespace vorlan::sim {

// A match as somebody asks for it, in the names of the content.
struct MatchRequest {
    std::string Arena = "ruin";
    std::string Mode = "lives";         // lives, first, time, survival or tutorial
    std::vector<std::string> Players;   // the fighter of each seat that somebody plays
    std::vector<std::string> Bots;      // the fighter of each bot; "Thor:hard" gives it a difficulty of its own
    std::string Difficulty = "normal";  // beginner, easy, normal, skilled or hard
    int32_t Teams = 0;                  // how many the fighters are dealt to in turn; 0 when each fights alone
    bool Items = true;
    int32_t Seed = 1;
    std::string Debug;                  // the fighter whose boxes are shown and whose steps are logged
    std::vector<PlayerConfig> Records;  // what the first fighters have learned, players before bots
};

struct MatchSetup {
    sim::RuntimeConfig RuntimeConfig;
    SimSessionConfig Session;
    std::vector<RuntimePlayer> Players;  // sent by their seats once the match runs

    SimTimeline::FrameMaker FrameMaker() const;
    // The record of a seat as it travels: the bytes, then the sender's number in the room.
    std::vector<uint8_t> PlayerPayload(int seat) const;
};

std::vector<std::string> AllFighters();                     // that can be played
std::vector<std::string> ReadNames(std::string_view list);  // "Thor,Anubis:hard", as options of programs have them

// Throws std::invalid_argument with the reason when something in it doesn't exist or can't be played.
MatchSetup PrepareMatch(const MatchRequest& request);

}  // namespace vorlan::sim
