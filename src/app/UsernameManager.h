#pragma once

#include "app/InstanceComponent.h"

#include <string>

namespace vorlan {

// Names for players who have none yet.
class UsernameManager : public InstanceComponent<UsernameManager> {
public:
    bool generateRandomName = false;  // for players without a name

    static std::string GenerateRandomName(bool includeNumbers, bool addSpace);
};

}  // namespace vorlan
