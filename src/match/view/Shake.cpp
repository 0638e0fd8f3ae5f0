/*
 * Shakes objects in two ways. ShakeTransform keeps a list of running shakes, adds up their noise
 * late in each frame and writes the sums as its local position and rotation. ShakeFor takes no
 * requests: its routine sets random places about the one where it was enabled. ShakeOnKey hands
 * its data to a ShakeTransform at or above the main camera.
 */
#include "match/view/Shake.h"

#include "base/Log.h"
#include "engine/devices/Devices.h"
#include "engine/drawing/Camera.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/FrameTime.h"
#include "engine/objects/Numbers.h"
#include "engine/objects/Random.h"

#include <algorithm>

namespace vorlan {

VORLAN_ASSET(ShakeTransformEventData, Asset, (target, amplitude, frequency, duration, blendOverLifetime))
VORLAN_COMPONENT(ShakeTransform, Component, (), ())
VORLAN_COMPONENT(ShakeFor, Component, (Duration, Delay, Amplitude, loop, disableAfter), (ResetToBeginning))
VORLAN_COMPONENT(ShakeOnKey, Component, (data), ())

void ShakeTransform::AddShakeEvent(const ShakeTransformEventData& data) {
    AddShakeEvent(data.amplitude, data.frequency, data.duration, data.blendOverLifetime, data.target);
}

void ShakeTransform::AddShakeEvent(
    float amplitude, float frequency, float duration, const Curve& blendOverLifetime, ShakeTarget target) {
    // Update divides by the duration, hence the lower limit. The remaining time keeps the given
    // value, so a shake of 0 seconds is gone after one update.
    ShakeEvent event{target, amplitude, frequency, std::max(duration, 0.001f), blendOverLifetime, duration, {}};
    // Random starts keep shakes that run together from following the same noise.
    for (int i = 0; i < 3; ++i) event.noiseOffset[i] = RandomFloat(0, 32);
    shakeEvents.push_back(std::move(event));
}

glm::vec3 ShakeTransform::ShakeEvent::Update(float seconds) {
    timeRemaining -= seconds;
    noiseOffset += seconds * frequency;
    glm::vec3 noise(PerlinNoise(noiseOffset.x, 0), PerlinNoise(noiseOffset.y, 1), PerlinNoise(noiseOffset.z, 2));
    // Noise of 0.5 means no displacement. The curve is read from 0 to 1: with 0.5 of 2 seconds
    // left, at 0.75.
    return (noise - 0.5f) * amplitude * blendOverLifetime.Evaluate(1 - timeRemaining / duration);
}

void ShakeTransform::OnLateFrame() {
    glm::vec3 position(0), rotation(0);
    for (ShakeEvent& event : shakeEvents)
        (event.target == ShakeTarget::Position ? position : rotation) += event.Update(Time().delta);
    std::erase_if(shakeEvents, [](const ShakeEvent& event) { return event.timeRemaining <= 0; });
    // Written even without shakes, which brings the object back to zero; a lasting offset belongs
    // on its parent.
    Object().transform.SetLocalPosition(position);
    Object().transform.SetLocalEuler(rotation);
}

void ShakeFor::OnEnable() {
    StartPos = Object().transform.LocalPosition();
    StartRoutine(Shake());
}

void ShakeFor::ResetToBeginning() { Object().transform.SetLocalPosition(StartPos); }

Routine ShakeFor::Shake() {
    // The delay comes before each round, not just the first. While loop is set, the disabling
    // below is not reached.
    do {
        co_await Seconds(Delay);
        for (float remaining = Duration; remaining > 0; remaining -= Time().delta) {
            Object().transform.SetLocalPosition(StartPos + RandomInSphere() * Amplitude);
            co_await NextFrame();
        }
    } while (loop);
    if (disableAfter) SetEnabled(false);
}

void ShakeOnKey::OnFrame() {
    if (!data || !Devices::Current().Key(SDL_SCANCODE_SPACE).wentDown) return;
    LogInfo("Shake");
    const Camera* camera = Camera::Main();
    if (auto* shaken = camera ? camera->Object().GetComponentInParents<ShakeTransform>() : nullptr)
        shaken->AddShakeEvent(*data);
}

}  // namespace vorlan
