#pragma once

#include "base/Describe.h"
#include "engine/objects/Asset.h"
#include "engine/objects/Component.h"
#include "engine/objects/Curve.h"

#include <glm/glm.hpp>

#include <vector>

namespace vorlan {

enum class ShakeTarget { Position, Rotation };
VORLAN_DESCRIBE_ENUM(ShakeTarget, Position, Rotation)

class ShakeTransformEventData : public Asset {
public:
    ShakeTarget target = ShakeTarget::Position;
    float amplitude = 1;
    float frequency = 1;
    float duration = 1;  // seconds
    Curve blendOverLifetime{{{0, 0, 0, 12.566371f}, {0.2f, 1}, {1, 0}}};
};

// Adds up the shakes that somebody asked for, on top of the place that its parent gives it.
class ShakeTransform : public Component {
public:
    void AddShakeEvent(const ShakeTransformEventData& data);
    void AddShakeEvent(
        float amplitude, float frequency, float duration, const Curve& blendOverLifetime, ShakeTarget target);

private:
    struct ShakeEvent {
        ShakeTarget target;
        float amplitude, frequency, duration;
        Curve blendOverLifetime;
        float timeRemaining;
        glm::vec3 noiseOffset;

        glm::vec3 Update(float seconds);
    };
    void OnLateFrame() override;

    std::vector<ShakeEvent> shakeEvents;
};

// Trembles about the place where it was enabled.
class ShakeFor : public Component {
public:
    float Duration = 1;
    float Delay = 0;
    float Amplitude = 1;
    bool loop = false;
    bool disableAfter = false;
    glm::vec3 StartPos{0};

    void ResetToBeginning();

private:
    void OnEnable() override;
    Routine Shake();
};

// Tries a shake out with the space key.
class ShakeOnKey : public Component {
public:
    Ref<ShakeTransformEventData> data;

private:
    void OnFrame() override;
};

}  // namespace vorlan
