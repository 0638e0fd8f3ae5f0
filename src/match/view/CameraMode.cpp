#include "match/view/CameraMode.h"

#include "engine/devices/Devices.h"
#include "engine/drawing/TallScreen.h"
#include "engine/objects/Engine.h"
#include "engine/objects/Numbers.h"
#include "engine/objects/Rectangle.h"
#include "engine/platform/Platform.h"
#include "match/view/CameraController.h"
#include "match/view/CharacterEventHandler.h"
#include "match/view/CoversArena.h"
#include "match/view/FighterOutline.h"

#define GLM_ENABLE_EXPERIMENTAL
#include <glm/gtx/component_wise.hpp>

#include <algorithm>
#include <cmath>
#include <map>
#include <optional>
#include <vector>

namespace vorlan {
namespace {

// Between fighters and the edges of the picture, in heights of the screen. Below 0 somebody is cut off.
struct Room {
    glm::vec2 low{1}, high{1};

    glm::vec2 Missing() const { return glm::max(-glm::min(low, high), 0.0f); }
    // Where the picture goes to show all of them, as far as there is room at the other side.
    glm::vec2 Way() const {
        const glm::vec2 moved = glm::clamp(glm::max(low, high), glm::vec2(0), Missing());
        return glm::mix(moved, -moved, glm::lessThan(low, high));
    }
};

// What a camera at some place would see, in heights of the screen from its lower left corner.
struct View {
    glm::vec3 eye;
    float zoom, pitch, heightInView;  // how far away it is, in degrees, and of what is one unit away
    std::vector<CoversArena*> covers;

    float Height() const { return zoom * heightInView; }
    glm::vec2 Size() const {
        const Screen& screen = Engine::Current().screen;
        return {float(screen.width) / float(screen.height), 1};
    }
    glm::vec2 At(glm::vec2 point) const {
        const float turn = glm::radians(pitch), above = point.y - eye.y;
        const float distance = zoom * std::cos(turn) - above * std::sin(turn);
        const glm::vec2 way(point.x - eye.x, above * std::cos(turn) + zoom * std::sin(turn));
        return way / (distance * heightInView) + Size() / 2.0f;
    }
    // How high his feet are over it. More when he is beside it, so that the camera moves evenly while he runs there.
    float RoomOver(const CoversArena& cover, glm::vec2 fighter) const {
        constexpr float Slope = 2, Gap = 0.01f;
        const auto corners = cover.Object().GetRectangle()->WorldCorners();
        const float pixels = float(Engine::Current().screen.height);
        const float left = At(fighter + FighterFeet).x, right = At(fighter + FighterArrow).x;
        const float beside = std::max({corners[0].x / pixels - right, left - corners[2].x / pixels, 0.0f});
        return At(fighter + FighterFeet).y - corners[2].y / pixels - Gap + Slope * beside;
    }
    Room RoomAround(glm::vec2 fighter, glm::vec2 top = FighterArrow) const {
        Room room{At(fighter + FighterFeet), Size() - At(fighter + top)};
        for (const CoversArena* cover : covers) room.low.y = std::min(room.low.y, RoomOver(*cover, fighter));
        return room;
    }
};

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
        float zoom = GetZoomLevel();
        glm::vec3 goal = centre + camera.offset;
        if (own && Platform::Current().isMobile) goal.x = BetweenThumbs(goal.x);
        const float target = camera.tiltCurve.Evaluate(centre.y - camera.tiltYOffset);
        if (places.size() > 1 && camera.Camera) KeepClear(goal, zoom, target);
        glm::vec3 place = transform.LocalPosition();
        place.x = SmoothDamp(place.x, goal.x, positionSpeed.x, camera.positionSmoothTime, seconds);
        const float zoomTime = place.z < -zoom ? camera.zoomInSmoothTime : camera.zoomOutSmoothTime;
        place.z = SmoothDamp(place.z, -zoom, positionSpeed.z, zoomTime, seconds);
        const float pitch = SmoothDamp(transform.LocalEuler().x, target, tiltSpeed, camera.tiltSmoothTime, seconds);
        place.y = GoUpOrDown(place, pitch, goal.y, seconds);
        if (camera.Camera) GoAlong(place, pitch);
        transform.SetLocalPosition(place);
        transform.SetLocalEuler({pitch, 0, 0});
    }

private:
    // Where everybody will be by the time the camera has followed. Only who is knocked away is so fast that it matters.
    void Foresee(float seconds) {
        constexpr float RunningSpeed = 10, FlyingSpeed = 30, Leap = 180;  // units a second
        constexpr float Ahead = 0.25f;                                    // seconds
        places.clear();
        own.reset();
        std::map<const SceneObject*, glm::vec2> now;
        for (const auto& target : cameraController.Targets()) {
            const glm::vec2 place = now[target.Get()] = target->transform.Position();
            const auto before = lastPlaces.find(target.Get());
            const glm::vec2 way = before == lastPlaces.end() ? glm::vec2(0) : place - before->second;
            const float length = glm::length(way), pace = seconds > 0 ? length / seconds : 0;
            const float speed = std::min(pace, FlyingSpeed);
            const bool isFlying = speed > RunningSpeed && pace < Leap;
            places.push_back(isFlying ? place + way * (Ahead * (speed - RunningSpeed) / length) : place);
            const auto* fighter = target->GetComponent<CharacterEventHandler>();
            if (fighter && fighter->IsLocalPlayer()) own = {place, places.back()};
        }
        lastPlaces = std::move(now);
    }

    // Nobody draws the camera after him who is as good as out.
    glm::vec2 Inside(glm::vec2 place) const {
        const glm::vec2 half = cameraController.staticFocusArea / 2.0f, middle = cameraController.staticFocusAreaOffset;
        return glm::clamp(place, middle - half, middle + half);
    }

    // The deeper the player's own fighter falls beside the arena, the closer he is to the middle, where nothing hides him and
    // he sees the way back.
    float BetweenThumbs(float goal) const {
        constexpr float Deepest = 6;  // units
        return glm::mix(goal, own->now.x, std::clamp(-own->now.y / Deepest, 0.0f, 1.0f));
    }

    glm::vec3 GetCenterPoint() const {
        if (places.empty()) return glm::vec3(0);
        if (places.size() == 1) return glm::vec3(places.front(), 0);
        glm::vec2 low(1e9f), high(-1e9f);
        for (const glm::vec2 place : places) {
            low = glm::min(low, Inside(place));
            high = glm::max(high, Inside(place));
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
        const glm::vec2 weight(1 / HowMuchWider(), cameraController.verticalMultiplier / HowMuchTaller());
        float greatest = 0;
        for (size_t i = 0; i < places.size(); ++i)
            for (size_t k = i + 1; k < places.size(); ++k)
                greatest = std::max(greatest, glm::length((places[i] - places[k]) * weight));
        return greatest;
    }

    // Moves the picture until nobody is cut off, or stands behind what lies over its lower part, and backs off where there is
    // no room for all of them. Fighters stay large enough to be read, though: before that, others leave the picture, those
    // high up first, and an arrow at its edge tells where they are.
    void KeepClear(glm::vec3& goal, float& zoom, float pitch) {
        constexpr float Calm = 1.15f;  // how much further away than it has to be it may stay
        const float furthest = cameraController.maxZoom, heightInView = cameraController.Camera->HeightInView(1);
        const auto covers = Engine::Current().Running<CoversArena>();
        for (int round = 0; round < 10; ++round) {
            const View view{goal, zoom, pitch, heightInView, covers};
            Room room;
            for (const glm::vec2 place : places) {
                const Room each = view.RoomAround(own && place == own->soon ? place : Inside(place));
                room = {glm::min(room.low, each.low), glm::min(room.high, each.high)};
            }
            if (room.Missing() == glm::vec2(0)) break;
            glm::vec2 way = room.Way();
            if (zoom == furthest) way.y = std::min(way.y, room.low.y);
            goal += glm::vec3(way * view.Height(), 0);
            zoom = std::min(zoom * (1 + 2 * glm::compMax(room.Missing() - glm::abs(way))), furthest);
        }
        zoom = calmZoom = std::clamp(calmZoom, zoom, std::min(zoom * Calm, furthest));
        if (!own) return;
        const View view{goal, zoom, pitch, heightInView, covers};
        goal += glm::vec3(view.RoomAround(own->soon, OwnName).Way() * view.Height(), 0);
    }

    // Nobody can save himself behind his own thumbs: once the player's own fighter gets there the picture hurries down, just
    // as far as he needs to be seen.
    float GoUpOrDown(glm::vec3 place, float pitch, float goal, float seconds) {
        constexpr float Hurry = 0.03f;  // seconds
        float speed = positionSpeed.y;
        const float usual = SmoothDamp(place.y, goal, positionSpeed.y, cameraController.positionSmoothTime, seconds);
        if (!own || !cameraController.Camera) return usual;
        const View view{
            place, -place.z, pitch, cameraController.Camera->HeightInView(1), Engine::Current().Running<CoversArena>()};
        const float hidden = -view.RoomAround(own->now).low.y * view.Height();
        const float sooner = SmoothDamp(place.y, place.y - hidden, speed, Hurry, seconds);
        if (hidden <= 0 || sooner >= usual) return usual;
        positionSpeed.y = speed;
        return sooner;
    }

    // However fast the player's own fighter flies, he stays in the picture once it has found him.
    void GoAlong(glm::vec3& place, float pitch) {
        hasFoundOwn &= own.has_value();
        if (!own) return;
        const View view{place, -place.z, pitch, cameraController.Camera->HeightInView(1), {}};
        const Room room = view.RoomAround(own->now, OwnName);
        hasFoundOwn |= room.Missing() == glm::vec2(0);
        if (hasFoundOwn) place += glm::vec3(room.Way() * view.Height(), 0);
    }

    struct Foreseen {
        glm::vec2 now, soon;
    };
    std::vector<glm::vec2> places;  // of the targets
    std::optional<Foreseen> own;    // of the player's fighter
    bool hasFoundOwn = false;
    std::map<const SceneObject*, glm::vec2> lastPlaces;
    float calmZoom = 0;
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
