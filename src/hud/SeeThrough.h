#pragma once

#include "engine/objects/Component.h"

namespace vorlan {

// Fades its group while a fighter is behind it, so that nobody loses sight of his own, and while it isn't wanted.
class SeeThrough : public Component {
public:
    float fadedAlpha = 0.3f;
    float fadeSeconds = 0.15f;
    bool isWanted = true;

private:
    void OnFrame() override;
};

}  // namespace vorlan
