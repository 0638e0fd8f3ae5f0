#pragma once

#include "sim/frame/Entities.h"
#include "sim/kernel/Serialize.h"

#include <algorithm>

// What has to hold in a frame before the simulation can run on it. A frame of our own always passes.
namespace vorlan::sim {

template <class T>
concept HasSoundness = requires(const T& record) {
    { record.IsSound() } -> std::same_as<bool>;
};

// Asks every record that can tell, however deep it lies.
template <class T>
bool IsSound(const T& value) {
    if constexpr (IsPlainField<T>) {
        return true;
    } else if constexpr (IsArray<T>) {
        return std::ranges::all_of(value, [](const auto& element) { return IsSound(element); });
    } else {
        if constexpr (HasSoundness<T>)
            if (!value.IsSound()) return false;
        bool isSound = true;
        ForEachField(value, [&](std::string_view, const auto& field) { isSound = isSound && IsSound(field); });
        return isSound;
    }
}

// Every slot ever handed out lies in exactly one of its type's two lists, and every list ends.
bool HasSoundLists(Entities& entities);

}  // namespace vorlan::sim
