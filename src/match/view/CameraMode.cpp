#include "match/view/CameraMode.h"

#include "engine/devices/Devices.h"
#include "engine/drawing/TallScreen.h"
#include "engine/objects/Engine.h"
#include "engine/objects/Numbers.h"
#include "engine/platform/Platform.h"
#include "match/view/CameraController.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <vector>

namespace vorlan {
namespace {

// Keeps the box around all fighters in view.
class VersusCamera : public CameraAbstract {
public:
    using CameraAbstract::CameraAbstract;

    void Execute() override {
        CameraController& camera = cameraController;
        Transform& transform = camera.Object().transform;
        const float seconds = Engine::Current().time.delta;
        Foresee(seconds);
        const glm::vec3 centre = GetCenterPoint();
        const float zoom = GetZoomLevel();
        glm::vec3 goal = centre + camera.offset;
        if (Platform::Current().isMobile) goal += glm::vec3(camera.phoneShift * zoom, 0);
        glm::vec3 place = transform.LocalPosition();
        place.x = SmoothDamp(place.x, goal.x, positionSpeed.x, camera.positionSmoothTime, seconds);
        place.y = SmoothDamp(place.y, goal.y, positionSpeed.y, camera.positionSmoothTime, seconds);
        const float zoomTime = place.z < -zoom ? camera.zoomInSmoothTime : camera.zoomOutSmoothTime;
        place.z = SmoothDamp(place.z, -zoom, positionSpeed.z, zoomTime, seconds);
        transform.SetLocalPosition(place);
        const float target = camera.tiltCurve.Evaluate(centre.y - camera.tiltYOffset);
        const float pitch = transform.LocalEuler().x;
        transform.SetLocalEuler({SmoothDamp(pitch, target, tiltSpeed, camera.tiltSmoothTime, seconds), 0, 0});
    }

private:
    // Where everybody will be by the time the camera has followed. Only who is knocked away is so fast that it matters.
    void Foresee(float seconds) {
        constexpr float RunningSpeed = 10, Ahead = 0.25f, Leap = 3;  // units a second, seconds, units a frame
        places.clear();
        std::map<const SceneObject*, glm::vec2> now;
        for (const auto& target : cameraController.Targets()) {
            const glm::vec2 place = now[target.Get()] = target->transform.Position();
            const auto before = lastPlaces.find(target.Get());
            const glm::vec2 way = before == lastPlaces.end() ? glm::vec2(0) : place - before->second;
            const float length = glm::length(way), speed = seconds > 0 && length < Leap ? length / seconds : 0;
            const bool isFlying = speed > RunningSpeed;
            places.push_back(isFlying ? place + way * (Ahead * (speed - RunningSpeed) / length) : place);
        }
        lastPlaces = std::move(now);
    }

    glm::vec3 GetCenterPoint() const {
        if (places.empty()) return glm::vec3(0);
        if (places.size() == 1) return glm::vec3(places.front(), 0);
        const glm::vec2 half = cameraController.staticFocusArea / 2.0f, middle = cameraController.staticFocusAreaOffset;
        glm::vec2 low(1e9f), high(-1e9f);
        for (const glm::vec2 place : places) {
            const glm::vec2 inside = glm::clamp(place, middle - half, middle + half);
            low = glm::min(low, inside);
            high = glm::max(high, inside);
        }
        return glm::vec3((low + high) / 2.0f, 0);
    }

    float GetZoomLevel() const {
        const CameraController& camera = cameraController;
        if (places.size() < 2) return camera.defaultZoom;
        const float share = camera.zoomLimitter > 0 ? GetGreatestDistance() / camera.zoomLimitter : 1;
        return glm::mix(camera.minZoom, camera.maxZoom, std::clamp(share, 0.0f, 1.0f));
    }

    // Wide screens have room beside fighters and tall ones above, so that all can be seen from closer by.
    float GetGreatestDistance() const {
        glm::vec2 weight(1 / HowMuchWider(), cameraController.verticalMultiplier / HowMuchTaller());
        if (Platform::Current().isMobile) weight.y *= cameraController.phoneHeight;
        float greatest = 0;
        for (size_t i = 0; i < places.size(); ++i)
            for (size_t k = i + 1; k < places.size(); ++k)
                greatest = std::max(greatest, glm::length((places[i] - places[k]) * weight));
        return greatest;
    }

    std::vector<glm::vec2> places;  // of the targets
    std::map<const SceneObject*, glm::vec2> lastPlaces;
    glm::vec3 positionSpeed{0};
    float tiltSpeed = 0;
};

// Glides to a fixed place.
class FixedCamera : public CameraAbstract {
public:
    using CameraAbstract::CameraAbstract;

    void Execute() override {
        Transform& transform = cameraController.Object().transform;
        transform.SetLocalPosition(SmoothDamp(transform.LocalPosition(), cameraController.positionGoal,
            cameraController.positionSmoothSpeed, cameraController.positionTimeToReach, Engine::Current().time.delta));
    }
};

class ChooseCharacterCamera : public FixedCamera {
public:
    using FixedCamera::FixedCamera;
    void Start() override {
        cameraController.Object().transform.SetLocalPosition({0, 15, -30});
        cameraController.positionGoal = {0, 1, -5};
    }
};

class KnockoutBordersCamera : public FixedCamera {
public:
    using FixedCamera::FixedCamera;
    void Start() override {
        cameraController.positionTimeToReach = 0.5f;
        cameraController.positionGoal = {0, 1.5f, -48};
    }
};

// Flies by the keyboard.
class CinematicCamera : public CameraAbstract {
public:
    using CameraAbstract::CameraAbstract;

    void Execute() override {
        auto either = [](SDL_Scancode more, SDL_Scancode less) {
            const Devices& devices = Devices::Current();
            return devices.Key(more).isHeld ? 1.0f : devices.Key(less).isHeld ? -1.0f : 0.0f;
        };
        const glm::vec3 way(either(SDL_SCANCODE_D, SDL_SCANCODE_A), either(SDL_SCANCODE_W, SDL_SCANCODE_S),
            either(SDL_SCANCODE_UP, SDL_SCANCODE_DOWN));
        const float yaw = -either(SDL_SCANCODE_LEFT, SDL_SCANCODE_RIGHT);
        const float seconds = Engine::Current().time.delta;
        Transform& transform = cameraController.Object().transform;
        transform.Rotate({0, yaw * cameraController.rotationSpeed * seconds, 0});
        transform.Translate(way * (cameraController.cinematicSpeed * seconds));
    }
};

}  // namespace

std::unique_ptr<CameraAbstract> MakeCameraMode(CameraModes mode, CameraController& controller) {
    switch (mode) {
        case CameraModes::Versus:
            return std::make_unique<VersusCamera>(controller);
        case CameraModes::ChooseCharacter:
            return std::make_unique<ChooseCharacterCamera>(controller);
        case CameraModes::KnockoutBorders:
            return std::make_unique<KnockoutBordersCamera>(controller);
        case CameraModes::Cinematic:
            return std::make_unique<CinematicCamera>(controller);
    }
    return nullptr;
}

}  // namespace vorlan
