/*
 * Holds an object's local position, rotation and scale and works out world values by climbing the
 * parents at each call. Nothing is cached, so a change to a parent shows below it at once. The
 * world setters take the parent's share out and store what is left as local values. Calculations
 * read the position through LocalPosition(), not the field, because a rectangle may decide it.
 */
#include "engine/objects/Transform.h"

#include "engine/objects/Rectangle.h"
#include "engine/objects/SceneObject.h"

#include <algorithm>

namespace vorlan {

glm::vec3 Transform::LocalPosition() const {
    const Rectangle* rectangle = object.GetRectangle();
    return rectangle ? rectangle->LocalPosition() : localPosition;
}

void Transform::SetLocalPosition(glm::vec3 position) {
    if (Rectangle* rectangle = object.GetRectangle()) rectangle->SetLocalPosition(position);
    localPosition = position;
}

// The stored rotation must have length 1, since FromWorld uses its conjugate as the inverse.
void Transform::SetLocalRotation(glm::quat rotation) {
    bool isZero = rotation.w == 0 && rotation.x == 0 && rotation.y == 0 && rotation.z == 0;
    localRotation = isZero ? glm::quat(1, 0, 0, 0) : glm::normalize(rotation);
}

glm::vec3 Transform::LocalEuler() const { return ToEuler(localRotation); }

glm::vec3 Transform::Position() const { return ToWorld(glm::vec3(0)); }

void Transform::SetPosition(glm::vec3 position) {
    const SceneObject* parent = object.Parent();
    SetLocalPosition(parent ? parent->transform.ToLocal(position) : position);
}

glm::quat Transform::Rotation() const {
    const SceneObject* parent = object.Parent();
    return parent ? parent->transform.Rotation() * localRotation : localRotation;
}

// World rotation is parent * local, so the parent's inverse has to stand on the left; quaternions
// don't commute.
void Transform::SetRotation(glm::quat rotation) {
    const SceneObject* parent = object.Parent();
    SetLocalRotation(parent ? glm::inverse(parent->transform.Rotation()) * rotation : rotation);
}

glm::vec3 Transform::Scale() const {
    const SceneObject* parent = object.Parent();
    return parent ? parent->transform.Scale() * localScale : localScale;
}

void Transform::SetScale(glm::vec3 scale) {
    const SceneObject* parent = object.Parent();
    glm::vec3 outer = parent ? parent->transform.Scale() : glm::vec3(1);
    // Under a parent scaled by 2, a wanted 3 is stored as 1.5. Where the parent's scale is 0 no
    // local value could reach the goal, and the wanted one is kept instead of dividing by zero.
    for (int i = 0; i < 3; ++i) localScale[i] = outer[i] == 0 ? scale[i] : scale[i] / outer[i];
}

// The columns are the turned axes, each stretched by its scale, then the position. A point is thus
// scaled, turned and moved in that order, as in ToWorld.
glm::mat4 Transform::LocalMatrix() const {
    const glm::mat3 turned = glm::mat3_cast(localRotation);
    return {glm::vec4(turned[0] * localScale.x, 0), glm::vec4(turned[1] * localScale.y, 0),
        glm::vec4(turned[2] * localScale.z, 0), glm::vec4(LocalPosition(), 1)};
}

glm::mat4 Transform::WorldMatrix() const {
    const SceneObject* parent = object.Parent();
    return parent ? parent->transform.WorldMatrix() * LocalMatrix() : LocalMatrix();
}

// One point is carried through the tree much sooner than a matrix.
glm::vec3 Transform::ToWorld(glm::vec3 point) const {
    point = LocalPosition() + localRotation * (localScale * point);
    const SceneObject* parent = object.Parent();
    return parent ? parent->transform.ToWorld(point) : point;
}

glm::vec3 Transform::ToLocal(glm::vec3 worldPoint) const {
    // Scale() multiplies all levels, so one check here covers each division that FromWorld makes
    // on its way through the parents.
    const bool isScaledToNothing = glm::any(glm::equal(Scale(), glm::vec3(0)));
    return isScaledToNothing ? glm::vec3(0) : FromWorld(worldPoint);
}

// Undoes the outermost parent first and this object last, and within each level the move, then the
// turn, then the scale.
glm::vec3 Transform::FromWorld(glm::vec3 point) const {
    if (const SceneObject* parent = object.Parent()) point = parent->transform.FromWorld(point);
    return glm::conjugate(localRotation) * (point - LocalPosition()) / localScale;
}

void Transform::LookAt(glm::vec3 worldPoint, glm::vec3 up) {
    glm::vec3 way = worldPoint - Position();
    if (glm::dot(way, way) == 0) return;
    glm::vec3 forward = glm::normalize(way);
    glm::vec3 right = glm::cross(up, forward);
    // With the default up, looking straight up or down leaves no sideways direction. Then -z
    // serves as up when looking up, and +z when looking down.
    if (glm::dot(right, right) < 1e-10f) right = glm::cross(glm::vec3(0, 0, forward.y > 0 ? -1 : 1), forward);
    right = glm::normalize(right);
    SetRotation(glm::quat_cast(glm::mat3(right, glm::cross(forward, right), forward)));
}

glm::quat Transform::FromEuler(glm::vec3 degrees) {
    glm::vec3 angle = glm::radians(degrees);
    return glm::angleAxis(angle.y, glm::vec3(0, 1, 0)) * glm::angleAxis(angle.x, glm::vec3(1, 0, 0)) *
           glm::angleAxis(angle.z, glm::vec3(0, 0, 1));
}

glm::vec3 Transform::ToEuler(glm::quat rotation) {
    glm::mat3 m = glm::mat3_cast(rotation);  // m[column][row]
    // Rounding can push the sine slightly past 1, where asin would give NaN.
    float x = std::asin(std::clamp(-m[2][1], -1.0f, 1.0f));
    bool isUpright = std::abs(m[2][1]) < 0.99999f;  // else y and z turn about the same axis, and y takes it all
    float y = isUpright ? std::atan2(m[2][0], m[2][2]) : std::atan2(-m[0][2], m[0][0]);
    float z = isUpright ? std::atan2(m[0][1], m[1][1]) : 0;
    glm::vec3 degrees = glm::degrees(glm::vec3(x, y, z));
    // Only y and z are shifted, so -90 becomes 270 there, while x keeps its sign.
    for (int i : {1, 2})
        if (degrees[i] < 0) degrees[i] += 360;
    return degrees;
}

}  // namespace vorlan
