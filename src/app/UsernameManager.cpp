#include "app/UsernameManager.h"

#include "engine/objects/AuthoredType.h"
#include "engine/objects/Random.h"

namespace vorlan {

VORLAN_COMPONENT(UsernameManager, Component,
    (debug, dontDestroyOnLoad, generateRandomName, maxRandomNumberAppendix, firstNames, lastNames), ())

std::string UsernameManager::GenerateRandomName(bool includeNumbers, bool addSpace) const {
    std::string name = GetRandomElement(firstNames);
    if (addSpace) name += ' ';
    name += GetRandomElement(lastNames);
    if (includeNumbers) name += std::to_string(RandomInt(0, maxRandomNumberAppendix));
    return name;
}

}  // namespace vorlan
