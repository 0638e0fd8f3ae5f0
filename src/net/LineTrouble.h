#pragma once

#include <atomic>

namespace vorlan {

// Grows whenever one of this program's lines has failed or fallen silent. Whoever wants to know whether there is still a
// network looks again then.
struct LineTrouble {
    static inline std::atomic<int> Count = 0;
    static constexpr int SecondsOfPatience = 3;  // with an answer that doesn't come
};

}  // namespace vorlan
