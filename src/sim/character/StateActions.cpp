/*
 * Carries out what a character's state prescribes on a given tick: velocity, teleport, a spawned
 * creature and the start of a cooldown. GetStateVelocity works from the movement window stored on
 * the character and returns the new speed rather than storing it. The two checks hold their frame
 * data against FramesAlive and leave the placing to TransformSpawnHelper. Spawning a creature also
 * starts the state's cooldown.
 */
#include "sim/character/StateActions.h"

#include "sim/character/CharacterController.h"
#include "sim/character/CharacterData.h"
#include "sim/character/CreatureData.h"
#include "sim/character/TransformSpawnHelper.h"
#include "sim/frame/SimMethods.h"

namespace vorlan::sim {

// The window's speed, bent by the stick.
static Fixed InfluencedVelocity(const Character& character, FixedVector2 directional, Fixed stateVelocityX) {
    // With a window speed of 10, facing right and a multiplier of 1, the stick moves the target
    // between 3 and 17. From a standstill one tick reaches at most 10.
    constexpr Fixed ShareOfStick = 0.7_fp, MostChange = 10;  // in one tick
    Fixed target = stateVelocityX * character.CollisionInfo.faceDir * SpeedMultiplier(character);
    target += FixedMath::Abs(stateVelocityX) * ShareOfStick * directional.X;
    return MoveTowards(character.CharacterInfo.GeneralInfo.Velocity.X, target, MostChange);
}

void AddStateToCooldown(Frame& frame, Character& character) {
    const CharacterStateData* state = character.CharacterState.CurrentState();
    if (!state) return;
    character.Fields.CharacterData()->RecordCooldown(frame, character, state->General.CooldownExecutionType);
}

FixedVector2 GetStateVelocity(
    Frame& frame, Character& character, const Input& input, FixedVector2 velocity, int32_t faceDir) {
    const CharacterMovementStateInfo& window = character.CharacterInfo.MovementStateInfo;
    Fixed modifier = CharacterController::GetStateMovementModifier(character);
    FixedVector2 dictated = window.Velocity * modifier;
    // The flags are tried in this order: with InfluenceX or FreeX set, Y comes from the window and
    // FreeY isn't consulted.
    if (window.InfluenceX) return {InfluencedVelocity(character, input.Directional, window.Velocity.X), dictated.Y};
    if (window.FreeX)
        return {CharacterController::GetCharacterXVelocity(frame, character, input.Directional, velocity.X, false),
            dictated.Y};
    const Fixed x = window.Velocity.X * faceDir * SpeedMultiplier(character) * modifier;
    if (!window.FreeY) return {x, dictated.Y};
    return {x, CharacterController::GetCharacterYVelocity(frame, input, character, velocity.Y)};
}

void CheckAndTeleport(Frame& frame, const CharacterStateTeleportInfo& teleport, Character& character) {
    if (teleport.Enabled && teleport.FrameData.Execute(character.CharacterState.FramesAlive))
        TransformSpawnHelper::TeleportACharacter(frame, character, teleport.Position);
}

void CheckAndCreateCreature(Frame& frame, const CharacterStateCreatureInfo& info, Character& owner) {
    const CreatureData* data = info.Creature.Instance();
    CharacterState& state = owner.CharacterState;
    // A recorded creature blocks a second one. When creation below yields none, nothing is
    // recorded and no cooldown starts, so a later tick may try again.
    if (!data || !info.FrameData.Execute(state.FramesAlive) || !state.SpawnedCreature.IsNone()) return;

    PlayerConfig config;
    config.TeamId = owner.Fields.TeamId;
    config.IndexInRoom = owner.CharacterInfo.GeneralInfo.RoomIndex;
    config.Attributes = owner.CharacterInfo.Attributes;
    Character* creature = data->CreateCharacterFor(frame, config, owner);
    if (!creature) return;
    state.SpawnedCreature = creature->EntityRef();
    TransformSpawnHelper::SpawnACreature(frame, *creature, owner, info.Position);
    AddStateToCooldown(frame, owner);
}

}  // namespace vorlan::sim
