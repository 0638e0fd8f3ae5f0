#pragma once

#include "base/Describe.h"
#include "engine/drawing/Animation.h"
#include "engine/drawing/Particles.h"
#include "engine/objects/Curve.h"

#include <string>
#include <vector>

namespace vorlan {

struct MaterialFloatValue {
    std::string property_id;
    float from = 0, to = 1;
};
VORLAN_DESCRIBE(MaterialFloatValue, (), (property_id, from, to))

// A hand of sand that rises from the ground and closes.
class HandGrab : public Component {
public:
    Ref<Animator> animator;    // its "animTime" goes from 0 to 1
    std::string sandMaterial;  // of the models below
    float playbackSpeed = 0.6f;
    Curve materialPropertiesCurve;
    std::vector<MaterialFloatValue> materialProperties;
    std::vector<glm::vec2> sandBlasts;  // when, from 0 to 1, and to where, in degrees
    Ref<ParticleSystem> sandBlastPartcileSystem;

    void SpawnEffect(glm::vec3 worldPosition);
    void GrabRelease() { Reset(); }
    void Reset();

private:
    void OnFrame() override;
    void UpdateValues();
    void SetMaterial(const std::string& property, float value);
    float NextTimestamp() const;

    float animationValue = 0;
    size_t sandBlastIndex = 0;
};

}  // namespace vorlan
