#pragma once

#include "sim/records/ControllerInfo.h"

// Puts creatures and teleported characters on ground that rays from above find.
namespace vorlan::sim {

class Frame;
struct Character;
struct TransformPosition;

namespace TransformSpawnHelper {

// Ground near the preferred distance from `origin`, looked for in whole steps to both sides.
HitInfo FindLayerHit(const Frame& frame, FixedVector2 origin, int direction, const TransformPosition& position);

// A creature that finds no ground leaves the match at once.
void SpawnACreature(Frame& frame, Character& creature, const Character& owner, const TransformPosition& position);
void TeleportACharacter(const Frame& frame, Character& character, const TransformPosition& position);

}  // namespace TransformSpawnHelper
}  // namespace vorlan::sim
