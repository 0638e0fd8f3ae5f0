#pragma once

#include "engine/drawing/Gl.h"

#include <glm/glm.hpp>

#include <string>

namespace vorlan {

class Camera;
class Engine;
class SceneLight;

// What all shaders of a scene are told of one picture: its camera, its light and the time. Shaders.h declares it.
class SceneFrame {
public:
    SceneFrame();
    void Begin(const Engine& engine, const Camera& camera, const SceneLight& light);

private:
    gl::Buffer block;
};

// A program of Shaders.h, which finds the frame and the bodies where they are bound.
gl::Program MakeSceneProgram(const std::string& defines, const char* vertexShader, const char* fragmentShader);

inline constexpr GLuint FrameBinding = 0, BodyBinding = 1;

// In shaders z points at the viewer, in the world away from him.
inline constexpr glm::vec3 TowardsViewer{1, 1, -1};

}  // namespace vorlan
