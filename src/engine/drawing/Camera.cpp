/*
 * Works out where points of the world land in a camera's picture. ToClip joins the object's place
 * with a perspective whose proportions come from PixelSize, WorldToViewport divides by the result,
 * and WorldToScreen scales that to pixels. With a target the pixels are the texture's, otherwise
 * the running engine's screen's.
 */
#include "engine/drawing/Camera.h"

#include "engine/objects/AuthoredType.h"
#include "engine/objects/Engine.h"

#include <glm/gtc/matrix_transform.hpp>

#include <cmath>

namespace vorlan {

VORLAN_COMPONENT(Camera, Component, (fieldOfView, nearPlane, farPlane, order, layers, clear, background), ())

Camera* Camera::Main() {
    // Stays null if no running camera draws on the screen; of equal orders the first one found is
    // kept.
    Camera* main = nullptr;
    for (Camera* camera : Engine::Current().Running<Camera>())
        if (!camera->target && (!main || camera->order < main->order)) main = camera;
    return main;
}

glm::vec2 Camera::PixelSize() const {
    if (target) return {target->width, target->height};
    const Screen& screen = Engine::Current().screen;
    return {screen.width, screen.height};
}

glm::mat4 Camera::ToClip() const {
    const Transform& place = Object().transform;
    glm::mat4 view = glm::inverse(glm::translate(glm::mat4(1), place.Position()) * glm::mat4_cast(place.Rotation()));
    // With z turned round, clip.w comes out as the distance along the camera's own z, positive in
    // front of it.
    glm::mat4 mirror = glm::scale(glm::mat4(1), glm::vec3(1, 1, -1));  // OpenGL looks along -z
    glm::vec2 size = PixelSize();
    return glm::perspective(glm::radians(fieldOfView), size.x / size.y, nearPlane, farPlane) * mirror * view;
}

float Camera::HeightInView(float distance) const {
    // At 25.5 degrees and distance 10 this is tan(12.75°) * 2 * 10, about 4.5 units.
    return std::tan(glm::radians(fieldOfView) / 2) * 2 * std::abs(distance);
}

glm::vec3 Camera::WorldToViewport(glm::vec3 point) const {
    glm::vec4 clip = ToClip() * glm::vec4(point, 1);
    // Keeps a point level with the camera from dividing by zero; the z handed back is still the
    // true clip.w.
    float depth = std::abs(clip.w) > 1e-6f ? clip.w : 1e-6f;
    return {clip.x / depth * 0.5f + 0.5f, clip.y / depth * 0.5f + 0.5f, clip.w};
}

glm::vec3 Camera::WorldToScreen(glm::vec3 point) const { return WorldToViewport(point) * glm::vec3(PixelSize(), 1); }

}  // namespace vorlan
