#pragma once

#include "sim/character/ControllerInfo.h"

// What can be asked of one character, or done to it.
namespace vorlan::sim {

class Frame;
struct BotDifficultyConfiguration;
struct Character;
struct PlayerConfig;
struct TransformPosition;

BoxCorners ColliderCorners(const Character& character);

bool HasSkin(const Character& character);
bool IsGrabbing(const Character& character);
bool IsGrabbed(const Character& character);
bool IsAbsorbed(const Character& character);
bool IsAbsorbing(const Character& character);
bool IsBlocking(const Character& character);
bool IsJumping(const Character& character);
bool IsInvurnableFromSpawn(const Character& character);

// Whether `character` is worth a bot's attention when seen by `opponent`. Either may be none.
bool IsValidOpponent(const Character* character, const Character* opponent);
bool IsLongerInvurnable(const Character& character, const Character& other);

void SetBotDifficulty(Character& character, const BotDifficultyConfiguration* difficulty);
void SetEmpowermentAnimatorValues(Character& character, const PlayerConfig& playerConfig);

// Moves by `offset`, sideways in the direction `faceDir`.
void ApplyOffset(Character& character, int faceDir, FixedVector2 offset);

// Makes `character` go on where `source` stands: it takes over its place, its state and all that others know of it.
void MigrateFrom(Frame& frame, Character& character, Character& source, const TransformPosition& position);

// Forgets entities that are gone, and wakes the character from a hold that nobody has on it any more.
void DropLostLinks(Frame& frame, Character& character);

}  // namespace vorlan::sim
