#pragma once

#include "base/Describe.h"
#include "sim/kernel/FixedVector2.h"
#include "sim/kernel/FixedVector3.h"
#include "sim/kernel/SimRNG.h"

// The described fields of the kernel's numbers, apart from the numbers themselves so that those stay light.
namespace vorlan::sim {

VORLAN_DESCRIBE(FixedVector2, (), (X, Y))
VORLAN_DESCRIBE(FixedVector3, (), (X, Y, Z))
VORLAN_DESCRIBE(FixedQuaternion, (), (X, Y, Z, W))
VORLAN_DESCRIBE(SimRNG, (), (State))

}  // namespace vorlan::sim
