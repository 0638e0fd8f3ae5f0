#pragma once

#include <string>

namespace vorlan {

// Between this device and another one, both named as "10.0.0.2".
struct Route {
    std::string There, Here;

    static Route To(const std::string& there);
    // The device has moved to another network since, and no answer to its old address arrives there.
    bool IsOver() const;
};

}  // namespace vorlan
