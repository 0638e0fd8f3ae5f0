#include "match/view/ThumbLift.h"

#include "engine/drawing/Camera.h"
#include "engine/objects/Engine.h"
#include "engine/objects/Rectangle.h"
#include "match/view/CoversArena.h"
#include "match/view/FighterOutline.h"

#include <algorithm>
#include <cmath>

namespace vorlan {
namespace {

// What the camera would see from there, in heights of the screen from its lower left corner.
struct View {
    glm::vec3 eye;
    float pitch, heightInView;  // in degrees, and of what is one unit away

    glm::vec2 At(glm::vec2 point) const {
        const Screen& screen = Engine::Current().screen;
        const float turn = glm::radians(pitch), above = point.y - eye.y;
        const float distance = -eye.z * std::cos(turn) - above * std::sin(turn);
        const glm::vec2 way(point.x - eye.x, above * std::cos(turn) - eye.z * std::sin(turn));
        return way / (distance * heightInView) + glm::vec2(float(screen.width) / float(screen.height), 1) / 2.0f;
    }
    // How high his feet are over it. More when he is beside it, so that the camera moves evenly while he runs there.
    float RoomOver(const CoversArena& cover, glm::vec2 fighter) const {
        constexpr float Slope = 2, Gap = 0.01f;
        const auto corners = cover.Object().GetRectangle()->WorldCorners();
        const float pixels = float(Engine::Current().screen.height);
        const float left = At(fighter + FighterFeet).x, right = At(fighter + FighterArrow).x;
        const float beside = std::max({corners[0].x / pixels - right, left - corners[2].x / pixels, 0.0f});
        return At(fighter + FighterFeet).y - corners[2].y / pixels - Gap + Slope * beside;
    }
};

}  // namespace

glm::vec3 LiftOverThumbs(
    glm::vec3 eye, float pitch, float furthest, const Camera& camera, const std::vector<glm::vec2>& fighters) {
    const auto covers = Engine::Current().Running<CoversArena>();
    for (int round = 0; round < 10; ++round) {
        const View view{eye, pitch, camera.HeightInView(1)};
        float below = 0, above = 1;
        for (const glm::vec2 fighter : fighters) {
            above = std::min(above, 1 - view.At(fighter + FighterArrow).y);
            for (const CoversArena* cover : covers) below = std::min(below, view.RoomOver(*cover, fighter));
        }
        if (below == 0) break;
        const float lift = eye.z > -furthest ? std::clamp(above, 0.0f, -below) : -below;
        eye.y -= lift * -eye.z * view.heightInView;
        eye.z = std::max(eye.z * (1 + 2 * (-below - lift)), -furthest);
    }
    return eye;
}

}  // namespace vorlan
