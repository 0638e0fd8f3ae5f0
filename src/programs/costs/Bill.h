#pragma once

#include "programs/costs/Scene.h"

namespace vorlan {

// What an account costs that goes on to say something, as fast as a server hears it.
struct Bill {
    double Milliseconds = 0;  // of the processor: the longest call, with the service's next look after itself
    double Kilobytes = 0;     // sent a second, to whomever
    double Megabytes = 0;     // kept
    bool IsAnswered = false;  // by anything at all
};

// Of all phrases, in their order, each for so many seconds.
std::vector<Bill> Charge(const Scene& scene, const Situation& situation, double seconds);

}  // namespace vorlan
