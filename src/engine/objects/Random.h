#pragma once

#include <glm/glm.hpp>

#include <vector>

// Chance for what players see and hear. The simulation has its own.
namespace vorlan {

int RandomInt(int min, int maxExclusive);
float RandomFloat(float min, float max);
glm::vec2 RandomInCircle();  // of radius 1
glm::vec3 RandomInSphere();

template <class T>
const T& GetRandomElement(const std::vector<T>& list) {  // which may not be empty
    return list.at(size_t(RandomInt(0, int(list.size()))));
}

}  // namespace vorlan
