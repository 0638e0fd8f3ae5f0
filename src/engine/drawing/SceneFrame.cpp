/*
 * Gathers the camera, the light and the time into one block of numbers on the graphics card, from
 * which the scene's shaders read. Begin fills and binds it for one picture and overwrites what the
 * camera before had left, so it has to run before that picture's drawing. MakeSceneProgram ties
 * each program to the binding points that Begin and the bodies use. Positions and directions
 * change here from the world's z to that of the shaders.
 */
#include "engine/drawing/SceneFrame.h"

#include "engine/drawing/Camera.h"
#include "engine/drawing/SceneLight.h"
#include "engine/drawing/Shaders.h"
#include "engine/objects/Engine.h"

#include <glm/gtc/matrix_transform.hpp>

#include <cmath>

namespace vorlan {
namespace {

// Copied byte for byte into Frame of Shaders.h, so members and their order must match there. With
// nothing but mat4 and vec4 the std140 layout has no gaps: 64 + 9 * 16 = 208 bytes. A vec3 would
// break that, as it is aligned to 16 bytes there.
struct FrameBlock {
    glm::mat4 toClip;
    glm::vec4 eye, keyDirection, keyColour, shade, bounce, rimDirection, rimColour, haze, clock;
};

// In seconds. All that swings by the clock is then where it began, and the shaders' numbers never get too coarse.
constexpr double ClockRound = 100;

}  // namespace

// Turning z changes only a sign, so the length stays 1: 0, 0, -2 becomes 0, 0, 1. A zero vector
// has no direction and mustn't be given.
static glm::vec4 Direction(glm::vec3 direction) { return glm::vec4(glm::normalize(direction) * TowardsViewer, 0); }

// Lines grow a little when near, and are as wide in a picture on the screen as beside it.
static float OutlineWidth(const Engine& engine, const Camera& camera, float distance) {
    // A picture 360 high on a screen of 720 gives 0.5, which doubles the line's share of the
    // picture and so keeps its width in pixels.
    const float partOfScreen = camera.PixelSize().y / float(engine.screen.height);
    // The width is counted in pixels of a screen 720 high: a view 6.2 high gives 2.5, one of 5 is
    // held at 3 and one of 10 at 1.9. SolidVertex multiplies the result by w, which undoes the
    // shrinking with distance.
    return camera.HeightInView(1) * glm::clamp(15.5f / camera.HeightInView(distance), 1.9f, 3.0f) /
           (720 * partOfScreen);
}

// Only the room is reserved, so the buffer holds nothing useful until the first Begin.
SceneFrame::SceneFrame() : block(gl::MakeBuffer(GL_UNIFORM_BUFFER, sizeof(FrameBlock), nullptr, GL_DYNAMIC_DRAW)) {}

void SceneFrame::Begin(const Engine& engine, const Camera& camera, const SceneLight& light) {
    // After the turn, a camera at z = -8 in the world has 8 here, its distance from the plane z =
    // 0, which OutlineWidth takes.
    const glm::vec3 eye = camera.Object().transform.Position() * TowardsViewer;
    // ToClip expects the world's z, so the scale turns a shader's position back first. Without fog
    // the density is 0 and the haze has no effect. The clock is cut down while still a double,
    // 12345.25 seconds to 45.25, because a float would already have lost the fine steps.
    const FrameBlock frame{.toClip = camera.ToClip() * glm::scale(glm::mat4(1), TowardsViewer),
        .eye = glm::vec4(eye, OutlineWidth(engine, camera, eye.z)),
        .keyDirection = Direction(light.keyDirection),
        .keyColour = glm::vec4(glm::vec3(light.colour), light.shadowStrength),
        .shade = glm::vec4(light.shade, 0),
        .bounce = glm::vec4(light.bounce, 0),
        .rimDirection = Direction(light.rimDirection),
        .rimColour = glm::vec4(light.rimColour, light.rimStrength + light.lightning),
        .haze = glm::vec4(light.fogColour, light.hasFog ? light.fogDensity : 0),
        .clock = {float(std::fmod(engine.time.elapsed, ClockRound)), light.lightning, 0, 0}};
    glBindBuffer(GL_UNIFORM_BUFFER, block);
    glBufferSubData(GL_UNIFORM_BUFFER, 0, sizeof(frame), &frame);
    glBindBufferBase(GL_UNIFORM_BUFFER, FrameBinding, block);
}

gl::Program MakeSceneProgram(const std::string& defines, const char* vertexShader, const char* fragmentShader) {
    gl::Program program = gl::MakeProgram(defines + shaders::Blocks, vertexShader, fragmentShader);
    for (auto [name, binding] : {std::pair("Frame", FrameBinding), std::pair("Body", BodyBinding)}) {
        const GLuint block = glGetUniformBlockIndex(program, name);
        // The shaders name no binding, and a block without one reads from 0. Without this, Body
        // would be filled with the frame's numbers. A program that lacks a block is passed over.
        if (block != GL_INVALID_INDEX) glUniformBlockBinding(program, block, binding);
    }
    return program;
}

}  // namespace vorlan
