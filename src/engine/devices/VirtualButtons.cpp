/*
 * Keeps the names of the buttons that are down, each one once, so a single SetUp() releases a
 * button however often SetDown() was called.
 */
#include "engine/devices/VirtualButtons.h"

#include "engine/objects/Engine.h"

#include <algorithm>

namespace vorlan {

VirtualButtons& VirtualButtons::Current() { return Engine::Current().Part<VirtualButtons>(); }

bool VirtualButtons::Held(std::string_view name) const { return std::ranges::find(held, name) != held.end(); }

void VirtualButtons::SetDown(std::string_view name) {
    if (!Held(name)) held.emplace_back(name);
}

void VirtualButtons::SetUp(std::string_view name) { std::erase(held, name); }

}  // namespace vorlan
