#pragma once

#include "sim/frame/Frame.h"

#include <string>

namespace vorlan {

// Notices at a player's device what nobody should live to see, and remembers the first of it.
class Witness {
public:
    void Look(float seconds);  // that have passed since he looked last
    const std::string& Complaint() const { return complaint; }

private:
    void Complain(bool isWrong, const char* what);
    void LookAtFighters(const sim::Frame& frame);
    void LookAtRoom(float seconds);

    std::string complaint;
    std::string foughtIn;  // the last room, which he may leave and come back to
    float hiddenFor = 0;   // seconds in which friends couldn't find his room
};

}  // namespace vorlan
