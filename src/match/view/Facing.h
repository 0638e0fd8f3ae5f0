#pragma once

#include "base/Describe.h"
#include "engine/drawing/Animation.h"
#include "engine/objects/Component.h"
#include "match/view/EntityTemplateRoot.h"
#include "match/view/ItemEventHandler.h"

#include <glm/glm.hpp>

// Components on the views of entities that turn them to the side they face.
namespace vorlan {

class EntityFacing : public Component {
public:
    // Degrees: `right` or `left` by the side it faces, `rotationY` on top of that, `rotationX` leans.
    static void UpdateFacing(
        SceneObject& model, int faceDir, float rotationY, float rotationX, float right, float left);

protected:
    void OnCreate() override;

    Ref<EntityTemplateRoot> entityTemplateRoot;
};

// Also leans a fighter along his flight from a blow, and spins him where his state says so.
class CharacterFacing : public EntityFacing {
public:
    glm::vec3 endGameRotation{0, 180, 0};

private:
    void OnCreate() override;
    void OnFrame() override;
    static float SpinOf(const sim::Frame& frame, const sim::Character& character);

    Ref<Animator> animator;
};

class ItemFacing : public EntityFacing {
public:
    float rotationX = 0, facingRightDegree = 0, facingLeftDegree = 180;

private:
    void OnCreate() override;
    void OnFrame() override;

    Ref<ItemEventHandler> itemEventHandler;
};

// Mirrors a view along x.
class EntityRotationUpdater : public Component {
public:
    void UpdateRotationByFacedir(int faceDir);
};

enum class RotateType { FaceDir, Velocity };
VORLAN_DESCRIBE_ENUM(RotateType, FaceDir, Velocity)

class AttackRotationUpdater : public EntityRotationUpdater {
public:
    RotateType rotateType = RotateType::FaceDir;

private:
    void OnStart() override { entityTemplateRoot = Object().GetComponent<EntityTemplateRoot>(); }
    void OnLateFrame() override;

    Ref<EntityTemplateRoot> entityTemplateRoot;
};

}  // namespace vorlan
