#pragma once

#include "base/Listeners.h"
#include "engine/drawing/Camera.h"
#include "engine/objects/Curve.h"
#include "match/view/CameraMode.h"
#include "sim/frame/Events.h"

#include <memory>
#include <vector>

namespace vorlan {

// Keeps every fighter in view: frames them, backs off as they spread, tilts with their height and shakes when hits land.
class CameraController : public Component {
public:
    static CameraController* Instance() { return instance.Get(); }

    float shakeBase = 2, shakeDamageDivider = 2.5f, shakeMultiplier = 0.02f;  // of a hit's shake
    float formulaTwoThreshold = 20, formulaTwoMultiplier = 0.2f, formulaTwoBase = 5.53f;
    glm::vec2 staticFocusArea{14, 7};  // the camera's centre stays within it
    glm::vec2 staticFocusAreaOffset{0, 2.5f};
    glm::vec3 offset{0, 0.4f, 0};
    float positionSmoothTime = 0.2f, zoomInSmoothTime = 0.8f, zoomOutSmoothTime = 0.15f, tiltSmoothTime = 0.5f;
    float minZoom = 4.5f, maxZoom = 20, defaultZoom = 7.5f, zoomLimitter = 20, verticalMultiplier = 1.9f;
    Curve tiltCurve;  // from height to degrees
    float tiltYOffset = 0.25f;
    glm::vec3 positionGoal{0};  // of the fixed shots
    float positionTimeToReach = 1;
    glm::vec3 positionSmoothSpeed{0};
    float cinematicSpeed = 10, rotationSpeed = 20;
    Ref<vorlan::Camera> Camera;

    void AddTarget(SceneObject& target);  // counts once, however often it is added
    void RemoveTarget(SceneObject& target);
    void RemoveAllTargets() { targets.clear(); }
    const std::vector<Ref<SceneObject>>& Targets() const { return targets; }

    float ShakeIntensity() const { return shakeIntensity; }
    void SetShakeIntensity(float value);
    void LookAheadFrom(glm::vec3 place);                        // once the match is over
    static bool ShowsKnockoutBorders(const sim::Frame& frame);  // also while a lesson tells of them

    virtual void OnCameraChange(const sim::EventCameraChange& event);

private:
    void OnCreate() override;
    void OnStart() override;
    void OnLateFrame() override;
    void OnDisable() override;
    CameraModes PollNewCameraMode() const;
    void Use(CameraModes mode);

    static inline Ref<CameraController> instance;
    std::vector<Ref<SceneObject>> targets;
    std::unique_ptr<CameraAbstract> cameraMode;
    CameraModes runningMode = CameraModes::Versus;
    float shakeIntensity = 0;
    float wideView = 0;  // the camera's field of view on a wide screen
    Subscription cameraChange;
};

}  // namespace vorlan
