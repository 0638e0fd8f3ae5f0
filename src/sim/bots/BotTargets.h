#pragma once

#include "sim/records/CharacterBotInfo.h"

// What a bot aims at, and the stick that leads there.
namespace vorlan::sim {

class Frame;
struct Character;
struct EdgeGrab;

enum class TargetType : int32_t { None, PatrolPoint, Position, Opponent };
VORLAN_DESCRIBE_ENUM(TargetType, None, PatrolPoint, Position, Opponent)

// Whether `character` is worth a bot's attention when seen by `opponent`. Either may be none.
bool IsValidOpponent(const Character* character, const Character* opponent);
Character* GetOpponent(Frame& frame, const Character& bot);

// Where the opponent is, for the types None and Opponent while there is one, else the stored position.
FixedVector2 GetTargetPosition(const Frame& frame, const Character& bot, TargetType type);
// -1 when the target is to the left, else 1.
int GetTargetDirection(const Frame& frame, const Character& bot, TargetType type);
bool IsFacingOpponent(const Frame& frame, const Character& bot);

// As far as anybody runs in a tick. Whoever turned to somebody nearer would turn round in every tick.
inline constexpr Fixed RunStep = 0.2_fp;

bool IsCloseEnoughX(const Frame& frame, FixedVector2 a, FixedVector2 b, Fixed offset, bool useSensitivity);
bool IsCloseEnoughY(const Frame& frame, FixedVector2 a, FixedVector2 b, Fixed offset);

// Until it falls another jump would be wasted.
bool RisesFromJump(const Character& bot);

// Whether somebody is in the bot's way there, with no more room than that before him.
bool IsBehindSomebody(const Frame& frame, const Character& bot, FixedVector2 target, Fixed room);

// Walks once the target is farther than `hardX`, until it is within `softX`; jumps up to it or drops down to it.
void MoveToTarget(Frame& frame, Character& bot, FixedVector2 target, Fixed softX, Fixed hardX, Fixed offsetY);

// The first of the edges to which no other is nearer, or farther.
const EdgeGrab* FindEdge(const Frame& frame, const Character& character, bool farthest);
// From the nearest edge to the character; false when there is no edge.
bool GetDistanceToEdgeGrab(const Frame& frame, const Character* character, FixedVector2& distance);
bool IsNearEdgeGrab(const Frame& frame, const Character* character, FixedVector2 maxDistances);

// Whether an edge is so near in this direction.
bool EndsGroundAhead(const Frame& frame, const Character& bot, int direction, Fixed room);

// Where the blow comes from that the bot foresees.
FixedVector2 TowardsThreat(const Frame& frame, const Character& bot);
bool IsBlockedAttackerOpen(const Frame& frame, const Character& bot);

}  // namespace vorlan::sim
