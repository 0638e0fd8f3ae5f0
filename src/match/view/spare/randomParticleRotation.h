#pragma once

#include "engine/drawing/Particles.h"

namespace vorlan {

// Turns an effect anew before each time it plays, about the chosen axes.
class randomParticleRotation : public Component {
public:
    bool x = false, y = false, z = false;

private:
    void OnStart() override;
    void OnFrame() override;

    Ref<ParticleSystem> ps;
};

}  // namespace vorlan
