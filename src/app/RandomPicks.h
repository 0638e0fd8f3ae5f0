#pragma once

#include "engine/objects/Random.h"

#include <utility>
#include <vector>

// Draws for what players see and hear. None of these lists may be empty.
namespace vorlan {

template <class T>
const T& GetRandomElement(const std::vector<T>& list) {
    return list.at(size_t(RandomInt(0, int(list.size()))));
}

template <class T>
void Shuffle(std::vector<T>& list) {
    for (size_t n = list.size(); n > 1; --n) std::swap(list[size_t(RandomInt(0, int(n)))], list[n - 1]);
}

}  // namespace vorlan
