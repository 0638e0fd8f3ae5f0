/*
 * Finds a group's sprite by its exact name; the map's transparent comparison takes a string_view
 * without building a string.
 */
#include "ui/spare/ChartManager.h"

#include "engine/objects/AuthoredType.h"

namespace vorlan {

VORLAN_COMPONENT(ChartManager, Component, (chartGroups), ())

Sprite* ChartManager::GetSprite(std::string_view groupName) const {
    const auto group = chartGroups.find(groupName);
    return group == chartGroups.end() ? nullptr : group->second.Get();
}

}  // namespace vorlan
