#pragma once

#include "app/InstanceComponent.h"

#include <string>
#include <vector>

namespace vorlan {

// Names for players who have none yet, and for bots.
class UsernameManager : public InstanceComponent<UsernameManager> {
public:
    bool generateRandomName = false;  // for players without a name
    int maxRandomNumberAppendix = 999;
    std::vector<std::string> firstNames, lastNames;

    std::string GenerateRandomName(bool includeNumbers, bool addSpace) const;
};

}  // namespace vorlan
