#pragma once

#include "engine/canvas/CanvasPainter.h"
#include "engine/objects/Component.h"

#include <glm/glm.hpp>

#include <deque>

namespace vorlan {

// The path of a blade through the air, from its hilt at the object's place to its tip.
class WeaponTrail : public Component {
public:
    glm::vec3 tip{0, 0, -0.6f};  // from the object
    glm::vec4 colour{1, 0.9f, 0.6f, 0.8f};
    float life = 0.12f;  // seconds until the path has faded

    void Activate() { isActive = true, stopsIn = -1; }
    void Deactivate();
    void StopSmoothly(float seconds) { stopsIn = seconds; }

    void AddTo(CanvasPicture& picture, const Texture& plain) const;

private:
    struct Edge {
        glm::vec3 hilt, tip;
        float age;
    };
    void OnLateFrame() override;
    void OnDisable() override { Deactivate(); }

    std::deque<Edge> edges;  // the newest first
    float stopsIn = -1;
    bool isActive = false;
};

}  // namespace vorlan
