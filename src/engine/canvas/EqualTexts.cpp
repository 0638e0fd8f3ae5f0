/*
 * Gives all labels below an object that agree in font and size one common size, the smallest that
 * fits any of them. A second pass hands it out, since it is known only after the last label was
 * measured.
 */
#include "engine/canvas/EqualTexts.h"

#include "engine/canvas/Label.h"
#include "engine/objects/AuthoredType.h"

#include <algorithm>
#include <map>

namespace vorlan {

VORLAN_COMPONENT(EqualTexts, Component, (), ())

void EqualTexts::Apply() {
    const std::vector<Label*> labels = Object().GetComponentsInChildren<Label>();
    auto kindOf = [](const Label& label) { return std::pair(label.font.Get(), label.size); };
    std::map<std::pair<const Font*, float>, float> smallest;
    for (const Label* label : labels) {
        // Starts from the authored size, so the result never exceeds it.
        float& size = smallest.try_emplace(kindOf(*label), label->size).first->second;
        size = std::min(size, label->FittingSize());
    }
    for (Label* label : labels) label->sharedSize = smallest.at(kindOf(*label));
}

}  // namespace vorlan
