#include "match/flow/SimCallbacks.h"

#include "engine/objects/AuthoredType.h"

namespace vorlan {

VORLAN_COMPONENT(SimCallbacks, Component, (), ())

static std::vector<Ref<SimCallbacks>> known;

SimCallbacks::SimCallbacks() { known.emplace_back(this); }

std::vector<SimCallbacks*> SimCallbacks::Active() {
    std::erase_if(known, [](const auto& callbacks) { return !callbacks; });
    std::vector<SimCallbacks*> active;
    for (const auto& callbacks : known)
        if (callbacks->IsActiveAndEnabled() && !callbacks->IsDoomed()) active.push_back(callbacks.Get());
    return active;
}

}  // namespace vorlan
