/*
 * Draws a name from the simulation's "Matchmaking" asset with the engine's random numbers, and
 * gives an empty one if there is no such asset.
 */
#include "app/UsernameManager.h"

#include "engine/objects/AuthoredType.h"
#include "engine/objects/Engine.h"
#include "sim/rules/Matchmaking.h"

namespace vorlan {

VORLAN_COMPONENT(UsernameManager, Component, (debug, dontDestroyOnLoad, generateRandomName), ())

std::string UsernameManager::GenerateRandomName(bool includeNumbers, bool addSpace) {
    const auto* names = sim::SimAssetDB::Find<sim::Matchmaking>("Matchmaking");
    return names ? names->DrawName(includeNumbers, addSpace, Engine::Current().random) : "";
}

}  // namespace vorlan
