#pragma once

#include <glm/glm.hpp>

#include <memory>

namespace vorlan {

class CameraController;

enum class CameraModes { Versus, ChooseCharacter, KnockoutBorders, Cinematic };

// A way to frame the match. The controller makes a new one whenever the phase of the match asks for another.
class CameraAbstract {
public:
    explicit CameraAbstract(CameraController& controller) : cameraController(controller) {}
    virtual ~CameraAbstract() = default;
    virtual void Start() {}
    virtual void Execute() = 0;

protected:
    CameraController& cameraController;
};

std::unique_ptr<CameraAbstract> MakeCameraMode(CameraModes mode, CameraController& controller);

}  // namespace vorlan
