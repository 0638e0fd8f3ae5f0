#pragma once

#include "programs/crowd/Entrance.h"

#include <thread>

namespace vorlan {

// So many who do what no game does, all from one address, and come back whenever they are thrown out.
class Fools {
public:
    Fools(int count, const Entrance& entrance);

private:
    std::jthread thread;
};

}  // namespace vorlan
