#pragma once

#include "sim/kernel/Described.h"
#include "sim/kernel/SimBitStream.h"
#include "sim/kernel/SimButton.h"
#include "sim/kernel/SimSessionConfig.h"

#include <cstdint>
#include <vector>

namespace vorlan::sim {

// What one player does in one tick.
struct Input {
    FixedVector2 Directional;  // the stick: X right, Y up
    SimButton Jump;
    SimButton SpecialAttack;
    SimButton NormalAttack;
    SimButton Defend;
    SimButton Grab;
    SimButton HeavyAttack;

    static constexpr int32_t MAX_COUNT = MaxSeats;
    static constexpr int32_t HashSeed = 643;
};
VORLAN_DESCRIBE(Input, (), (Directional, Jump, SpecialAttack, NormalAttack, Defend, Grab, HeavyAttack))

// The form in which an input travels: the direction, then one bit for each button.
std::vector<uint8_t> WriteInput(const Input& input);
Input ReadInput(std::span<const uint8_t> bytes);  // bytes that are too short read as an empty input

enum class InputActions : int32_t { Directional, Jump, SpecialAttack, NormalAttack, Defend, Grab, HeavyAttack };
VORLAN_DESCRIBE_ENUM(InputActions, Directional, Jump, SpecialAttack, NormalAttack, Defend, Grab, HeavyAttack)

// A set of actions, such as those a tutorial step allows.
struct InputInfo {
    Bool32 Directional;
    Bool32 Jump;
    Bool32 SpecialAttack;
    Bool32 NormalAttack;
    Bool32 Defend;
    Bool32 Grab;
    Bool32 HeavyAttack;

    static constexpr int32_t HashSeed = 523;
    bool ActionIsEnabled(InputActions action) const;
    Input CheckAllowedInput(Input input) const;  // without what is not allowed
    friend bool operator==(const InputInfo&, const InputInfo&) = default;
};
VORLAN_DESCRIBE(InputInfo, (), (Directional, Jump, SpecialAttack, NormalAttack, Defend, Grab, HeavyAttack))

}  // namespace vorlan::sim
