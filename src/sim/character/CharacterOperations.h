#pragma once

#include "sim/records/ControllerInfo.h"

#include <string_view>

// What can be asked of one character, or done to it.
namespace vorlan::sim {

class Frame;
struct Character;
struct PlayerConfig;
struct FrameData;
struct TransformPosition;

BoxCorners ColliderCorners(const Character& character);

bool HasSkin(const Character& character);
bool IsGrabbing(const Character& character);
bool IsGrabbed(const Character& character);
bool IsAbsorbed(const Character& character);
bool IsBlocking(const Character& character);
bool IsJumping(const Character& character);
bool IsInvurnableFromSpawn(const Character& character);

// Whether `character` is worth a bot's attention when seen by `opponent`. Either may be none.
bool IsValidOpponent(const Character* character, const Character* opponent);
bool IsLongerInvurnable(const Character& character, const Character& other);

void SetEmpowermentAnimatorValues(Character& character, const PlayerConfig& playerConfig);

// Moves by `offset`, sideways in the direction `faceDir`.
void ApplyOffset(Character& character, int faceDir, FixedVector2 offset);

// Makes `character` go on where `source` stands: it takes over its place, its state and all that others know of it.
void MigrateFrom(Frame& frame, Character& character, Character& source, const TransformPosition& position);

// How long the character's current state takes: seconds, and ticks rounded up.
Fixed GetAnimationLength(const Character& character);
int32_t GetAnimationLengthInFrames(const Frame& frame, const Character& character);
// The last frame of a window, which is that of the state when the window is open.
int32_t GetEndFrame(const Frame& frame, const Character& character, const FrameData& window);

// The values of the character's animator, by the names that its graph gives them.
void SetAnimatorFixedPoint(Character& character, std::string_view name, Fixed value);
void SetAnimatorInteger(Character& character, std::string_view name, int32_t value);
void SetAnimatorBoolean(Character& character, std::string_view name, bool value);

// Forgets entities that are gone, and wakes the character from a hold that nobody has on it any more.
void DropLostLinks(Frame& frame, Character& character);

}  // namespace vorlan::sim
