#pragma once

#include "base/Describe.h"

#include <cstdint>
#include <initializer_list>
#include <string_view>

namespace vorlan::sim {

// What a body or a static collider counts as.
namespace SimLayer {
inline constexpr int Default = 0;  // attacks, ledges, items
inline constexpr int Ground = 8;
inline constexpr int Knockout = 9;
inline constexpr int Platform = 10;          // can be passed from below
inline constexpr int KnockoutLaunched = 12;  // knocks out launched characters only
inline constexpr int Character = 13;

int FromName(std::string_view name);  // -1 when there is none of that name
}  // namespace SimLayer

struct SimLayerMask {
    int32_t Mask;

    static constexpr SimLayerMask All() { return {-1}; }
    static constexpr SimLayerMask Of(std::initializer_list<int> layers) {
        uint32_t mask = 0;
        for (int layer : layers) mask |= 1u << layer;
        return {int32_t(mask)};
    }

    constexpr bool HasLayer(int layer) const { return uint32_t(Mask) >> layer & 1; }
    constexpr bool Contains(SimLayerMask other) const { return (Mask & other.Mask) == other.Mask; }
    constexpr bool IsSet() const { return Mask > 0; }  // as a signed number
    friend constexpr bool operator==(SimLayerMask a, SimLayerMask b) { return a.Mask == b.Mask; }
};
VORLAN_DESCRIBE(SimLayerMask, (), (Mask))

}  // namespace vorlan::sim
