/*
 * Finds a layer's number by exact, case-sensitive comparison with a fixed table, so a layer
 * without a row there isn't found.
 */
#include "sim/kernel/SimLayerMask.h"

#include <utility>

namespace vorlan::sim::SimLayer {

int FromName(std::string_view name) {
    constexpr std::pair<std::string_view, int> Names[] = {
        {"Default", Default},
        {"Ground", Ground},
        {"Knockout", Knockout},
        {"Platform", Platform},
        {"KnockoutLaunched", KnockoutLaunched},
        {"Character", Character},
    };
    for (auto [known, layer] : Names)
        if (name == known) return layer;
    // Has to be caught before it gets to `SimLayerMask::Of` or `HasLayer`, which shift by the
    // layer.
    return -1;
}

}  // namespace vorlan::sim::SimLayer
