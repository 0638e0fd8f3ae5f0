/*
 * Applies the stored frame rate at start and, in development builds with a label assigned, shows a
 * running average of frame times. Preferences hold the setting between starts.
 */
#include "app/FramerateManager.h"

#include "app/OptionalParts.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "engine/platform/Platform.h"
#include "engine/platform/Preferences.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(
    FramerateManager, DebuggableComponent, (maxFrameRate, defaultFrameRateMobile, frameRateCanvas, frameRateText), ())

int FramerateManager::FrameRate() const {
    // Limited on reading too, as the stored value may exceed today's maximum: 144 becomes 60,
    // while -1 passes unchanged.
    return std::min(Preferences::Current().GetInt(FRAME_RATE, -1), maxFrameRate);
}

void FramerateManager::SetFrameRate(int value) {
    Preferences::Current().SetInt(FRAME_RATE, std::min(value, maxFrameRate));
    Preferences::Current().Save();
}

void FramerateManager::OnStart() {
    ApplyDefaultFrameRate();
    SetShown(frameRateCanvas, ShowFrameRate());
}

void FramerateManager::ApplyDefaultFrameRate() {
    Platform& platform = Platform::Current();
    if (Preferences::Current().HasKey(FRAME_RATE)) platform.targetFrameRate = FrameRate();
    else SetFrameRate(platform.isMobile ? defaultFrameRateMobile : maxFrameRate);
}

bool FramerateManager::ShowFrameRate() const {
    return frameRateText && VorlanManager::Environment() == BuildEnvironment::Development;
}

void FramerateManager::OnFrame() {
    if (!ShowFrameRate()) return;
    // Each frame moves the average a tenth of the way to the newest time, so a single slow frame
    // of 116 ms lifts 16 ms only to 26.
    deltaTime += (Time().unscaledDelta - deltaTime) * 0.1f;
    frameRateText->text = Format("{0:0.0} ms ({1:0} fps)", {deltaTime * 1000, 1 / deltaTime});
}

}  // namespace vorlan
