/*
 * Keeps one list of layer names for the whole program, in which the position of a name is its
 * number, and appends names that are new.
 */
#include "engine/objects/Layers.h"

#include <algorithm>
#include <stdexcept>
#include <string>
#include <vector>

namespace vorlan {

static std::vector<std::string>& Names() {
    static std::vector<std::string> names = [] {
        std::vector<std::string> list{"Default"};
        list.reserve(32);  // views of the names stay good
        return list;
    }();
    return names;
}

Layer::Layer(std::string_view name) {
    auto& names = Names();
    // A missing name gives the size of the list, which is where it is then appended: after
    // "Default" alone, 1.
    index = uint8_t(std::find(names.begin(), names.end(), name) - names.begin());
    if (index < names.size()) return;
    if (index == 32) throw std::length_error("there are 32 layers already, no room for " + std::string(name));
    names.emplace_back(name);
}

std::string_view Layer::NameOf(int index) {
    const auto& names = Names();
    return size_t(index) < names.size() ? std::string_view(names[size_t(index)]) : std::string_view();
}

}  // namespace vorlan
