#pragma once

#include <cstdint>

namespace vorlan::sim {

class Frame;
struct Character;
struct PlayerConfig;

// The spawn point of that number, or any when there is none.
void SetSpawnPosition(Frame& frame, Character& character, int32_t index);

// Gives the character back its strength, where it stands.
void RespawnCharacter(Frame& frame, Character& character, const PlayerConfig& playerConfig);
void RespawnCharacter(Frame& frame, Character& character);

}  // namespace vorlan::sim
