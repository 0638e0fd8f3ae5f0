#pragma once

#include "sim/frame/Frame.h"

// Whom an attack has hit. Entries of entities that are gone match nobody and give their place away.
namespace vorlan::sim {

bool AlreadyHit(const HittedEntities& hitted, const Character& character);
bool AlreadyHit(const HittedEntities& hitted, const Attack& attack);
void AddHittedCharacter(const Frame& frame, HittedEntities& hitted, const Character& character);
void AddHittedAttack(const Frame& frame, HittedEntities& hitted, const Attack& attack);  // nothing when it is full
void EmptyHitCharacters(HittedEntities& hitted);

}  // namespace vorlan::sim
