#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace vorlan {

// Buttons on the screen, by the name of their action. They let go when they are hidden.
class VirtualButtons {
public:
    static VirtualButtons& Current();
    bool Held(std::string_view name) const;
    void SetDown(std::string_view name);
    void SetUp(std::string_view name);

private:
    std::vector<std::string> held;
};

}  // namespace vorlan
