#pragma once

#include "app/InstanceComponent.h"
#include "engine/canvas/Label.h"

namespace vorlan {

// Keeps the game to the frame rate that the player has set, from its next start on. Shows developers how fast it is.
class FramerateManager : public InstanceComponent<FramerateManager> {
public:
    static constexpr const char* FRAME_RATE = "FrameRate";

    int maxFrameRate = 60;
    int defaultFrameRateMobile = -1;  // the device's own
    Ref<SceneObject> frameRateCanvas;
    Ref<Label> frameRateText;

    int FrameRate() const;  // -1 for the device's own
    void SetFrameRate(int value);

private:
    void OnStart() override;
    void OnFrame() override;
    bool ShowFrameRate() const;
    void ApplyDefaultFrameRate();

    float deltaTime = 0;  // smoothed
};

}  // namespace vorlan
