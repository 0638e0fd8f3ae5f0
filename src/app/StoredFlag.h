#pragma once

#include <string_view>

namespace vorlan {

// A switch that a player has set on this device, kept as the text "True" or "False".
struct StoredFlag {
    std::string_view key;
    bool otherwise = false;  // as long as nobody has set it

    bool Get() const;
    void Set(bool value) const;
};

}  // namespace vorlan
