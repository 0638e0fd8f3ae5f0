#pragma once

#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>

namespace vorlan {

class SceneObject;

// Where an object stands, relative to its parent. x points right, y up and z away from the viewer: a camera looks along
// its own z, and a positive turn about x looks down. Angles are in degrees.
class Transform {
public:
    explicit Transform(SceneObject& object) : object(object) {}

    glm::vec3 LocalPosition() const;  // on a canvas the object's rectangle decides it
    void SetLocalPosition(glm::vec3 position);
    glm::quat LocalRotation() const { return localRotation; }
    void SetLocalRotation(glm::quat rotation);  // all zeros count as no rotation
    glm::vec3 LocalEuler() const;               // x within -90..90, the others 0..360
    void SetLocalEuler(glm::vec3 degrees) { localRotation = FromEuler(degrees); }
    glm::vec3 LocalScale() const { return localScale; }
    void SetLocalScale(glm::vec3 scale) { localScale = scale; }

    glm::vec3 Position() const;
    void SetPosition(glm::vec3 position);
    glm::quat Rotation() const;
    void SetRotation(glm::quat rotation);
    glm::vec3 Scale() const;  // exact as long as no parent is both turned and scaled unevenly
    void SetScale(glm::vec3 scale);

    glm::mat4 LocalMatrix() const;
    glm::mat4 WorldMatrix() const;
    glm::vec3 ToWorld(glm::vec3 localPoint) const;
    glm::vec3 ToLocal(glm::vec3 worldPoint) const;

    glm::vec3 Right() const { return Rotation() * glm::vec3(1, 0, 0); }
    glm::vec3 Up() const { return Rotation() * glm::vec3(0, 1, 0); }
    glm::vec3 Forward() const { return Rotation() * glm::vec3(0, 0, 1); }

    void LookAt(glm::vec3 worldPoint, glm::vec3 up = {0, 1, 0});
    void Rotate(glm::vec3 degrees) { SetLocalRotation(localRotation * FromEuler(degrees)); }  // about its own axes
    void Translate(glm::vec3 way) { SetPosition(Position() + Rotation() * way); }             // along its own axes

    static glm::quat FromEuler(glm::vec3 degrees);  // turns about z first, then x, then y
    static glm::vec3 ToEuler(glm::quat rotation);

private:
    glm::vec3 FromWorld(glm::vec3 worldPoint) const;  // in its own space, which has a size

    SceneObject& object;
    glm::vec3 localPosition{0};
    glm::quat localRotation{1, 0, 0, 0};
    glm::vec3 localScale{1};
};

}  // namespace vorlan
