/*
 * Turns the models of fighters and items, and mirrors the views of attacks, by what the entity
 * does in the current frame. Each component finds its EntityTemplateRoot on its own object and
 * asks it for the entity every time. Fighters and items combine side, lean and spin in
 * UpdateFacing, while attacks flip the scale of the whole view in OnLateFrame.
 */
#include "match/view/Facing.h"

#include "base/Log.h"
#include "engine/objects/AuthoredType.h"
#include "match/flow/GameManager.h"
#include "sim/character/CharacterAnimator.h"
#include "sim/tuning/CharacterStateData.h"

namespace vorlan {

VORLAN_COMPONENT(EntityFacing, Component, (), ())
VORLAN_COMPONENT(CharacterFacing, EntityFacing, (endGameRotation), ())
VORLAN_COMPONENT(ItemFacing, EntityFacing, (rotationX, facingRightDegree, facingLeftDegree), ())
VORLAN_COMPONENT(EntityRotationUpdater, Component, (), ())
VORLAN_COMPONENT(AttackRotationUpdater, EntityRotationUpdater, (rotateType), ())

void EntityFacing::OnCreate() { entityTemplateRoot = Object().GetComponent<EntityTemplateRoot>(); }

void EntityFacing::UpdateFacing(
    SceneObject& model, int faceDir, float rotationY, float rotationX, float right, float left) {
    // A direction of 0 counts as right. The rotation is set in the world, so a turn of the parent
    // adds nothing to it.
    const float side = faceDir >= 0 ? right : left;
    model.transform.SetRotation(Transform::FromEuler({rotationX, side + rotationY, 0}));
}

void CharacterFacing::OnCreate() {
    // The override has to call the base, which finds entityTemplateRoot; OnFrame uses that without
    // a check.
    EntityFacing::OnCreate();
    animator = Object().GetComponentInChildren<Animator>(true);
}

float CharacterFacing::SpinOf(const sim::Frame& frame, const sim::Character& character) {
    const auto& rotation = character.CharacterInfo.RotationStateInfo;
    const auto& state = character.CharacterState;
    // There is no spin outside the active frames, without a state or once the state is done.
    const bool spins = rotation.IsFullyActive(state.FramesAlive) && rotation.TotalRotation != 0 &&
                       state.CurrentState_.Asset() && !state.StateTypeDone;
    if (!spins) return 0;
    const int start = rotation.FrameData.StartFrame;
    const int steps = sim::GetEndFrame(frame, character, rotation.FrameData) - start - 1;
    // Spreads the rotation evenly over the steps. With a total of 360, start 4 and end 15 there
    // are 10 steps of 36, so frame 9 is at 180. A span without steps gives 0 instead of a division
    // by zero.
    return steps > 0 ? float(rotation.TotalRotation / steps * (state.FramesAlive - start)) : 0;
}

void CharacterFacing::OnFrame() {
    if (!GameManager::SimRunning() || !animator) return;
    const sim::Frame& frame = *GameManager::CurrentFrame();
    SceneObject& model = animator->Object();
    const sim::GamePhase phase = frame.Global().GameState.Phase;
    // Comes before the search for the character, so the final pose is also set when he is no
    // longer in the frame.
    if (phase == sim::GamePhase::GameOver) return model.transform.SetRotation(Transform::FromEuler(endGameRotation));
    const sim::Character* character = entityTemplateRoot->Character();
    if (!character) return;
    if (phase == sim::GamePhase::ChooseCharacter) {
        // Fans the fighters out by 15 degrees each: id 1 stands at 150, id 3 at 180 and id 5 at
        // 210.
        const float turn = 180 - float(3 - character->Fields.PlayerConfigId) * 15;
        return model.transform.SetRotation(Transform::FromEuler({0, turn, 0}));
    }
    const bool isFlying = character->CharacterInfo.IsInKnockbackFlying();
    // A flight at 90 degrees keeps him upright with a pitch of 0, and one at 0 degrees lays him
    // flat with 90. His spin is left out while he flies.
    const float pitch = isFlying ? 90 - character->CharacterInfo.KnockbackInfo.FlyingDegree.ToFloat() : 0;
    const float spin = isFlying ? 0 : SpinOf(frame, *character);
    UpdateFacing(model, character->CollisionInfo.faceDir, spin, pitch, 90, 270);
}

void ItemFacing::OnCreate() {
    EntityFacing::OnCreate();
    itemEventHandler = Object().GetComponentInChildren<ItemEventHandler>(true);
}

void ItemFacing::OnFrame() {
    const sim::Item* item = itemEventHandler && itemEventHandler->mesh ? entityTemplateRoot->Item() : nullptr;
    // An item is only found while a match runs, so the frame can be read after that test. Once the
    // game is over the mesh keeps its last turn.
    if (!item || GameManager::CurrentFrame()->Global().GameState.Phase == sim::GamePhase::GameOver) return;
    UpdateFacing(*itemEventHandler->mesh, item->Fields.FaceDir, 0, rotationX, facingRightDegree, facingLeftDegree);
}

void EntityRotationUpdater::UpdateRotationByFacedir(int faceDir) {
    glm::vec3 scale = Object().transform.LocalScale();
    // Replaces the x scale instead of multiplying it: 1 and -1 mirror, any other value would also
    // change the width, and an authored x scale is lost.
    scale.x = float(faceDir);
    Object().transform.SetLocalScale(scale);
}

void AttackRotationUpdater::OnLateFrame() {
    const sim::Attack* attack = entityTemplateRoot->Attack();
    if (!attack) return;
    if (rotateType == RotateType::FaceDir) return UpdateRotationByFacedir(attack->Fields.faceDir);
    const sim::FixedVector2 way = attack->Fields.Velocity.Normalized();
    LogInfo("velocity {0}, {1}", way.X.ToFloat(), way.Y.ToFloat());
}

}  // namespace vorlan
