#pragma once

#include "base/Describe.h"

#include <cstdint>

namespace vorlan::sim {

// The branches of a fighter's talent tree.
enum class TalentTreeGroupType : int32_t { None, Agility, Attack, Defence };
VORLAN_DESCRIBE_ENUM(TalentTreeGroupType, None, Agility, Attack, Defence)

}  // namespace vorlan::sim
