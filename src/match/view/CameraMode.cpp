/*
 * Moves the controller's transform in one of several ways, a small object for each. The versus way
 * gathers where the targets are, derives a centre and a zoom from them and eases towards both. The
 * fixed ways glide to a goal that their Start writes into the controller, and the cinematic way
 * follows held keys. The factory at the end does not call Start, so whoever asks for a mode must
 * do so before the first Execute.
 */
#include "match/view/CameraMode.h"

#include "engine/devices/Devices.h"
#include "engine/objects/Engine.h"
#include "engine/objects/Numbers.h"
#include "engine/platform/Platform.h"
#include "match/view/CameraController.h"
#include "match/view/CharacterEventHandler.h"
#include "match/view/ThumbLift.h"

#include <algorithm>
#include <optional>
#include <vector>

namespace vorlan {
namespace {

// Keeps the box around all fighters in view.
class VersusCamera : public CameraAbstract {
public:
    using CameraAbstract::CameraAbstract;

    void Execute() override {
        const CameraController& camera = cameraController;
        Transform& transform = camera.Object().transform;
        const float seconds = Engine::Current().time.delta;
        // Fills the places anew; the centre, the zoom and both lifts read them, so this has to
        // come first.
        FindTargets();
        const glm::vec3 centre = GetCenterPoint();
        const float tilt = camera.tiltCurve.Evaluate(centre.y - camera.tiltYOffset);
        glm::vec3 goal = centre + camera.offset;
        // Zoom is a distance and the camera stands on the negative side: a zoom of 20 becomes z =
        // -20, and the z of the offset has no effect.
        goal.z = -GetZoomLevel();
        const bool hasThumbs = Platform::Current().isMobile && camera.Camera;
        if (hasThumbs) goal = LiftOverThumbs(goal, tilt, camera.maxZoom, *camera.Camera, places);
        glm::vec3 place = transform.LocalPosition();
        place.x = SmoothDamp(place.x, goal.x, positionSpeed.x, camera.positionSmoothTime, seconds);
        place.y = SmoothDamp(place.y, goal.y, positionSpeed.y, camera.positionSmoothTime, seconds);
        // At -30 with a goal of -20 the camera is too far away and comes nearer in the zoom-in
        // time; the other way round it takes the zoom-out time.
        const float zoomTime = place.z < goal.z ? camera.zoomInSmoothTime : camera.zoomOutSmoothTime;
        place.z = SmoothDamp(place.z, goal.z, positionSpeed.z, zoomTime, seconds);
        const float pitch = SmoothDamp(transform.LocalEuler().x, tilt, tiltSpeed, camera.tiltSmoothTime, seconds);
        // He may fall faster than the picture follows.
        if (hasThumbs && own) place = LiftOverThumbs(place, pitch, -place.z, *camera.Camera, {*own});
        transform.SetLocalPosition(place);
        transform.SetLocalEuler({pitch, 0, 0});
    }

private:
    void FindTargets() {
        places.clear();
        own.reset();
        for (const auto& target : cameraController.Targets()) {
            places.push_back(target->transform.Position());
            const auto* fighter = target->GetComponent<CharacterEventHandler>();
            if (fighter && fighter->IsLocalPlayer()) own = places.back();
        }
    }

    // With an area of 20 by 10 around (0, 2), x stays within -10 and 10 and y within -3 and 7, so
    // (15, -9) becomes (10, -3).
    glm::vec2 Inside(glm::vec2 place) const {
        const glm::vec2 half = cameraController.staticFocusArea / 2.0f, middle = cameraController.staticFocusAreaOffset;
        return glm::clamp(place, middle - half, middle + half);
    }

    glm::vec3 GetCenterPoint() const {
        if (places.empty()) return glm::vec3(0);
        // A lone target is followed beyond the focus area as well; the clamping begins with two.
        if (places.size() == 1) return glm::vec3(places.front(), 0);
        glm::vec2 low = Inside(places.front()), high = low;
        for (const glm::vec2 place : places) {
            low = glm::min(low, Inside(place));
            high = glm::max(high, Inside(place));
        }
        return glm::vec3((low + high) / 2.0f, 0);
    }

    float GetZoomLevel() const {
        const CameraController& camera = cameraController;
        if (places.size() < 2) return camera.defaultZoom;
        // With a limit of 40 and fighters 10 apart the share is 0.25, a quarter of the way from
        // minZoom to maxZoom. A limit of zero or less means maxZoom and avoids the division.
        const float share = camera.zoomLimitter > 0 ? GetGreatestDistance() / camera.zoomLimitter : 1;
        return glm::mix(camera.minZoom, camera.maxZoom, std::clamp(share, 0.0f, 1.0f));
    }

    float GetGreatestDistance() const {
        // With a multiplier of 2, fighters 3 apart sideways and 2 in height count as 5 apart, the
        // length of (3, 4).
        const glm::vec2 weight(1, cameraController.verticalMultiplier);
        float greatest = 0;
        for (size_t i = 0; i < places.size(); ++i)
            for (size_t k = i + 1; k < places.size(); ++k)
                greatest = std::max(greatest, glm::length((places[i] - places[k]) * weight));
        return greatest;
    }

    std::vector<glm::vec2> places;  // of the targets
    std::optional<glm::vec2> own;   // of the player's fighter
    glm::vec3 positionSpeed{0};
    float tiltSpeed = 0;
};

// Glides to a fixed place.
class FixedCamera : public CameraAbstract {
public:
    using CameraAbstract::CameraAbstract;

    void Execute() override {
        Transform& transform = cameraController.Object().transform;
        // The speed is kept in the controller, so it outlasts this object when the mode changes.
        transform.SetLocalPosition(SmoothDamp(transform.LocalPosition(), cameraController.positionGoal,
            cameraController.positionSmoothSpeed, cameraController.positionTimeToReach, Engine::Current().time.delta));
    }
};

class ChooseCharacterCamera : public FixedCamera {
public:
    using FixedCamera::FixedCamera;
    void Start() override {
        // Jumps here at once; the glide then leads 14 down and 25 nearer. The knockout mode sets
        // no place and glides from wherever the camera is.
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
            // When both keys are held the first one wins; they do not cancel out.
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
    // Reached only by a value outside the enum, since the cases cover all its names.
    return nullptr;
}

}  // namespace vorlan
