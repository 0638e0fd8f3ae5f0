/*
 * Sets up the ledges when the match starts and decides what happens when a character touches the
 * border of the arena. A touch passes three questions in turn: whether this part knocks out,
 * whether the character is still alive and there, and whether a perk rescues it. Only then does
 * the death signal go out. A rescue changes the character directly and sends no signal.
 */
#include "sim/rules/ArenaSystem.h"

#include "sim/frame/Frame.h"
#include "sim/kernel/SimPhysics2D.h"
#include "sim/tuning/EdgeGrabData.h"
#include "sim/tuning/MapConfig.h"

namespace vorlan::sim {

static void CreateEdgeGrab(Frame& frame, const EdgeGrabData& data, int32_t index) {
    EdgeGrab* edge = frame.CreateEdgeGrab();
    // Creation can fail; that ledge is then left out and the loop in OnInit goes on with the next.
    if (!edge) return;
    const EdgeGrabInfoData& location = data.Locations[size_t(index)];
    edge->DynamicBody.Initialise(data.shapeConfig, 1);
    edge->DynamicBody.IsTrigger = true;
    edge->Transform2D.Position = location.Location;
    edge->Fields.Size = data.shapeConfig.BoxExtents;
    edge->Fields.FaceDir = location.FaceDir;
    // Leads back to the entry in data.Locations that this ledge was made from.
    edge->Fields.LocationIndex = index;
}

// Once in a match, a perk saves the last life. The flight that nearly ended it is over, too.
static bool RescueLastLife(const Frame& frame, Character& character) {
    CharacterModifierInfo& modifiers = character.CharacterModifierInfo;
    CharacterInfo& info = character.CharacterInfo;
    // Runs before the death is signalled, so the life at stake is still counted: 1 means the last
    // one, not one to spare.
    if (frame.RuntimeConfig().GameConfig.InfiniteMode || info.GeneralInfo.Lifes != 1 ||
        !modifiers.ActiveModifier.Advanced.ResurrectOnFinalDeath || modifiers.ResurrectOnFinalDeathDone)
        return false;
    // Marks the perk as spent, so the next fatal touch in this match fails the test above.
    modifiers.ResurrectOnFinalDeathDone = true;
    character.Transform2D.Position = {0, 2.5_fp};
    info.GeneralInfo.Velocity = {0, 0};
    info.StunnedInfo.StunnedFrames = 0;
    info.PrimaryAnimState = PrimaryAnimState::None;
    info.RequestAnimState = RequestAnimState::Resurrect;
    return true;
}

// Plain knockout parts count on any touch, the KnockoutLaunched ones only while the character is
// in knockback, so one can walk or jump into those unharmed.
bool IsKnockout(const SimStaticCollider& part, const Character& character) {
    return part.Layer == SimLayer::Knockout ||
           (part.Layer == SimLayer::KnockoutLaunched && character.CharacterInfo.IsInKnockback());
}

void ArenaSystem::OnInit(Frame& frame) {
    // Needs a map with its EdgeGrabData set, as both are followed without a test.
    const EdgeGrabData& data = *frame.RuntimeConfig().MapConfig->EdgeGrabData.Instance();
    for (size_t i = 0; i < data.Locations.size(); ++i) CreateEdgeGrab(frame, data, int32_t(i));
}

void ArenaSystem::OnTriggerStaticCharacter(Frame& frame, Character& character, SimStaticCollisionInfo info) {
    if (!IsKnockout(*info.StaticData, character)) return;
    // A corner belongs to two borders, and one of them is enough: by the second the character is dead or rescued.
    const bool isStillThere =
        SimPhysics2D::Overlap(character.Transform2D.Position, character.DynamicBody.Shape, *info.StaticData);
    // Suppose a corner reports two borders and the perk saves the character at the first, moving
    // it to (0, 2.5). At the second the overlap is tested from there and fails. Without that test
    // the perk would count as spent and the character would die after all.
    if (character.CharacterInfo.GeneralInfo.IsDead || !isStillThere) return;
    if (!RescueLastLife(frame, character)) frame.Signals.OnCharacterDeath(character.EntityRef());
}

}  // namespace vorlan::sim
