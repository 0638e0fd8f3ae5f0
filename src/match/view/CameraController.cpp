/*
 * Runs the match camera by handing its movement to an exchangeable mode. Each late frame sets the
 * field of view and the sound listener, applies the shake, picks the mode that the match calls for
 * and lets it execute. In the GameOver phase it stops before the mode, so a place given by
 * LookAheadFrom stays. The targets and the tuning values live here, while the mode is made with a
 * reference to this controller.
 */
#include "match/view/CameraController.h"

#include "app/VorlanManager.h"
#include "engine/drawing/TallScreen.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/FrameTime.h"
#include "engine/objects/Numbers.h"
#include "engine/objects/Random.h"
#include "engine/sound/SoundBank.h"
#include "match/flow/GameManager.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(CameraController, Component,
    (shakeBase, shakeDamageDivider, shakeMultiplier, formulaTwoThreshold, formulaTwoMultiplier, formulaTwoBase,
        staticFocusArea, staticFocusAreaOffset, offset, positionSmoothTime, zoomInSmoothTime, zoomOutSmoothTime,
        tiltSmoothTime, minZoom, maxZoom, defaultZoom, zoomLimitter, verticalMultiplier, tiltCurve, tiltYOffset,
        positionGoal, positionTimeToReach, cinematicSpeed, rotationSpeed),
    ())

void CameraController::OnCreate() {
    instance = *this;
    Camera = Object().GetComponent<vorlan::Camera>();
    // Kept because OnLateFrame overwrites the field of view every frame and must start from the
    // authored value each time.
    if (Camera) wideView = Camera->fieldOfView;
}

void CameraController::OnStart() {
    // Makes sure that there is a mode before OnLateFrame executes one.
    Use(CameraModes::Versus);
    cameraChange =
        sim::EventCameraChange::OnRaised.Add([this](const sim::EventCameraChange& event) { OnCameraChange(event); });
}

void CameraController::Use(CameraModes mode) {
    runningMode = mode;
    cameraMode = MakeCameraMode(mode, *this);
    cameraMode->Start();
}

void CameraController::AddTarget(SceneObject& target) {
    if (std::find(targets.begin(), targets.end(), &target) == targets.end()) targets.emplace_back(target);
}

void CameraController::RemoveTarget(SceneObject& target) {
    std::erase_if(targets, [&](const auto& each) { return each == &target; });
}

void CameraController::SetShakeIntensity(float value) {
    if (value >= shakeIntensity) shakeIntensity = shakeMultiplier * value;
}

void CameraController::OnCameraChange(const sim::EventCameraChange& event) {
    positionGoal = {event.Position.X.ToFloat(), event.Position.Y.ToFloat(), event.Position.Z.ToFloat()};
    positionTimeToReach = event.SmoothTime.ToFloat();
}

bool CameraController::ShowsKnockoutBorders(const sim::Frame& frame) {
    const sim::TutorialStepInfo& lesson = frame.Global().TutorialInfo.CurrentStepInfo;
    return lesson.StepType == sim::TutorialStepTypes::KnockoutBorders ||
           lesson.ReadMessageType == sim::TutorialReadMessageTypes::KnockoutBordersAfter;
}

CameraModes CameraController::PollNewCameraMode() const {
    const sim::Frame* frame = GameManager::CurrentFrame();
    // The order is the priority: choosing characters comes before the knockout borders, and those
    // before the cinematic mode. Without a frame only the manager's flag decides.
    if (frame && frame->Global().GameState.Phase == sim::GamePhase::ChooseCharacter)
        return CameraModes::ChooseCharacter;
    if (frame && ShowsKnockoutBorders(*frame)) return CameraModes::KnockoutBorders;
    const VorlanManager* manager = VorlanManager::Instance();
    return manager && manager->cinematicMode ? CameraModes::Cinematic : CameraModes::Versus;
}

void CameraController::LookAheadFrom(glm::vec3 place) {
    shakeIntensity = 0;  // from now on nothing would lead the camera back
    Object().transform.SetLocalPosition(place);
    Object().transform.SetLocalEuler(glm::vec3(0));
}

void CameraController::OnLateFrame() {
    if (Camera) Camera->fieldOfView = ForTallScreen(wideView);
    Transform& transform = Object().transform;
    // Taken before the shake is added, so that what is heard doesn't tremble with the picture.
    SoundBanks::Current().listener = transform.Position();
    // The shift is added to the real position and not taken back here; the mode's movement has to
    // lead the camera home.
    transform.SetPosition(transform.Position() + RandomInSphere() * shakeIntensity);
    // Fades by 1 a second: a hit of 10 times the multiplier 0.02 gives 0.2, which is gone after
    // 0.2 seconds.
    shakeIntensity = MoveTowards(shakeIntensity, 0, Time().delta);
    const sim::Frame* frame = GameManager::CurrentFrame();
    if (frame && frame->Global().GameState.Phase == sim::GamePhase::GameOver) return;
    // Only on a change, since Use makes a new mode and starts it; doing so every frame would throw
    // away its progress.
    if (CameraModes mode = PollNewCameraMode(); mode != runningMode) Use(mode);
    // Empty references are dropped first, so that the mode doesn't meet them among the targets.
    std::erase_if(targets, [](const auto& target) { return !target; });
    cameraMode->Execute();
}

// Withdraws the position that OnLateFrame had been setting, which nobody would update any more.
void CameraController::OnDisable() { SoundBanks::Current().listener = {}; }

}  // namespace vorlan
