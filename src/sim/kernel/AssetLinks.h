#pragma once

#include "base/Describe.h"
#include "sim/kernel/SimAssetDB.h"

#include <string>
#include <vector>

namespace vorlan::sim {

// Calls `visit` with each link inside a record, its lists and its nested records.
template <class T>
void VisitLinks(const T& value, const auto& visit) {
    if constexpr (IsAssetLink<T>) {
        visit(value);
    } else if constexpr (DescribedRecord<T>) {
        ForEachField(value, [&](std::string_view, const auto& field) { VisitLinks(field, visit); });
    } else if constexpr (requires { value.begin()->second; }) {
        for (const auto& entry : value) VisitLinks(entry.second, visit);
    } else if constexpr (requires { value.begin(); } && !std::is_same_v<T, std::string> &&
                         !std::is_same_v<T, std::vector<bool>>) {
        for (const auto& element : value) VisitLinks(element, visit);
    }
}

}  // namespace vorlan::sim
