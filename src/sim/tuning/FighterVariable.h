#pragma once

#include "base/Describe.h"

#include <cstdint>

namespace vorlan::sim {

// What a fighter's animator is told of him. His graph has a variable of each name, which its transitions ask.
enum class FighterVariable : int32_t {
    Horizontal,  // of the stick
    Vertical,
    Grounded,
    Back,              // the stick points behind him
    Chained,           // the link of an attack's chain that comes next
    RequestAnimState,  // what he asks for
    PrimaryAnimState,  // what is done to him
    AttackEmp,         // the levels of his powers
    DefenceEmp,
    AgilityEmp
};
VORLAN_DESCRIBE_ENUM(FighterVariable, Horizontal, Vertical, Grounded, Back, Chained, RequestAnimState, PrimaryAnimState,
    AttackEmp, DefenceEmp, AgilityEmp)

}  // namespace vorlan::sim
