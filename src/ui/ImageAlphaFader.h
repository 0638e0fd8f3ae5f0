#pragma once

#include "engine/canvas/Image.h"
#include "engine/objects/Curve.h"

namespace vorlan {

// Lets an image pulse, so that the player looks there.
class ImageAlphaFader : public Component {
public:
    Ref<Image> image;
    Curve animation;  // of its opacity, over and over again
    float defaultAlpha = 1;

    void StartAnimation();
    void StopAnimation();

private:
    void OnFrame() override;

    bool animationRunning = false;
    float time = 0;
};

}  // namespace vorlan
