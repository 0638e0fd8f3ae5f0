#include "match/view/CameraController.h"

#include "app/VorlanManager.h"
#include "engine/drawing/TallScreen.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/FrameTime.h"
#include "engine/objects/Numbers.h"
#include "engine/objects/Random.h"
#include "engine/objects/Tween.h"
#include "engine/sound/SoundBank.h"
#include "match/flow/GameManager.h"
#include "match/view/EntityTemplateRoot.h"

#include <algorithm>
#include <cmath>

namespace vorlan {

VORLAN_COMPONENT(CameraController, Component,
    (shakeBase, shakeDamageDivider, shakeMultiplier, formulaTwoThreshold, formulaTwoMultiplier, formulaTwoBase,
        staticFocusArea, staticFocusAreaOffset, offset, positionSmoothTime, zoomInSmoothTime, zoomOutSmoothTime,
        tiltSmoothTime, minZoom, maxZoom, defaultZoom, zoomLimitter, verticalMultiplier, tiltCurve, tiltYOffset,
        positionGoal, positionTimeToReach, cinematicSpeed, rotationSpeed, winnerCloseUp),
    ())

// None while no match runs.
static const sim::Frame* CurrentFrame() { return GameManager::SimRunning() ? GameManager::CurrentFrame() : nullptr; }

void CameraController::OnCreate() {
    instance = *this;
    Camera = Object().GetComponent<vorlan::Camera>();
    if (Camera) wideView = Camera->fieldOfView;
}

void CameraController::OnStart() {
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
    const sim::Frame* frame = CurrentFrame();
    if (frame && frame->Global().GameState.Phase == sim::GamePhase::ChooseCharacter)
        return CameraModes::ChooseCharacter;
    if (frame && ShowsKnockoutBorders(*frame)) return CameraModes::KnockoutBorders;
    const VorlanManager* manager = VorlanManager::Instance();
    return manager && manager->cinematicMode ? CameraModes::Cinematic : CameraModes::Versus;
}

void CameraController::ShowWinner(glm::vec3 from) {
    winnerFor = std::max(winnerFor, 0.0f);
    winnersView = from;
    BackOffFromWinner();
}

// From where it was at the last blow, often far away, or so low that the ground would hide his feet. The blast has its
// moment first.
void CameraController::LookAtWhoIsLeft() {
    constexpr float Blast = 0.7f, Approach = 0.6f;            // seconds
    constexpr float Height = 3.7f, Margin = 3, Above = 0.5f;  // units in view, and over him: a word stands there
    constexpr float Lowest = 1.5f;                            // over his middle
    overFor += Time().delta;
    glm::vec3 low(1e9f), high(-1e9f);
    for (const auto& target : targets) {
        const auto* root = target ? target->GetComponent<EntityTemplateRoot>() : nullptr;
        const sim::Character* fighter = root ? root->Character() : nullptr;
        if (!fighter || fighter->CreatureInfo.IsCreature) continue;
        low = glm::min(low, target->transform.Position());
        high = glm::max(high, target->transform.Position());
    }
    if (low.x > high.x) return;
    const float share = Eased(Ease::InOutCubic, std::clamp((overFor - Blast) / Approach, 0.0f, 1.0f));
    Transform& transform = Object().transform;
    glm::vec3 place = transform.Position();
    if (share == 0) heightBefore = place.y;
    else place.y = glm::mix(heightBefore, std::max(heightBefore, low.y + Lowest), share);
    transform.SetPosition(place);
    const glm::vec3 way = (low + high) / 2.0f + glm::vec3(0, Above, 0) - place;
    const float inView = std::max({Height, high.y - low.y + Margin, (high.x - low.x + Margin) * 9 / 16});
    const float closeView = glm::degrees(2 * std::atan(inView / 2 / glm::length(way)));
    Camera->fieldOfView = ForTallScreen(glm::mix(wideView, std::min(closeView, wideView), share));
    const glm::vec3 goal(
        glm::degrees(-std::atan2(way.y, std::hypot(way.x, way.z))), glm::degrees(std::atan2(way.x, way.z)), 0);
    transform.SetLocalEuler(glm::mix(lookBefore, goal, share));
}

// Here a tall screen shows more ground and no more sky, where platforms would be cut off.
void CameraController::BackOffFromWinner() {
    constexpr float Close = 1.5f, Way = 0.8f;  // seconds
    winnerFor += Time().delta;
    const float share = Eased(Ease::InOutCubic, std::clamp((winnerFor - Close) / Way, 0.0f, 1.0f));
    glm::vec3 place = glm::mix(winnerCloseUp, winnersView, share);
    place.y -= std::abs(place.z) * std::tan(glm::radians(wideView) / 2) * (HowMuchTaller() - 1);
    Object().transform.SetLocalPosition(place);
    Object().transform.SetLocalEuler(glm::vec3(0));
}

void CameraController::OnLateFrame() {
    if (Camera) Camera->fieldOfView = ForTallScreen(wideView);
    Transform& transform = Object().transform;
    SoundBanks::Current().listener = transform.Position();
    transform.SetPosition(transform.Position() + RandomInSphere() * shakeIntensity);
    shakeIntensity = MoveTowards(shakeIntensity, 0, Time().delta);
    const sim::Frame* frame = CurrentFrame();
    if (frame && frame->Global().GameState.Phase == sim::GamePhase::GameOver)
        return winnerFor < 0 ? LookAtWhoIsLeft() : BackOffFromWinner();
    overFor = 0;
    winnerFor = -1;
    lookBefore = transform.LocalEuler();
    if (CameraModes mode = PollNewCameraMode(); mode != runningMode) Use(mode);
    std::erase_if(targets, [](const auto& target) { return !target; });
    cameraMode->Execute();
}

}  // namespace vorlan
