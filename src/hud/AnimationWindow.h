#pragma once

#include "engine/objects/Component.h"

#include <glm/glm.hpp>

#include <deque>
#include <string>

namespace vorlan::sim {
struct Character;
}

namespace vorlan {

// Tells developers which clips their fighter has gone through. They switch it on in the settings of a development build.
class AnimationWindow : public Component {
public:
    glm::vec4 debugAnimationWindow{10, 110, 300, 250};  // left, top, width, height

    static bool ShowAnimationWindow();

private:
    void OnGui(DeveloperGui& gui) override;
    void Note(const sim::Character& character);

    std::deque<std::string> debugMessages;  // the newest first
    std::string lastStatePrinted;
};

}  // namespace vorlan
