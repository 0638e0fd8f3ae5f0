/*
 * Keeps the lists of characters and attacks that an attack has already hit. Two private templates
 * do the work on a fixed array with a separate count, and the public functions pick the list and
 * supply the check for whether an entry is still alive. Adding does not look for duplicates, so
 * callers ask AlreadyHit first.
 */
#include "sim/combat/HitLists.h"

#include <algorithm>

namespace vorlan::sim {

template <class Ref, size_t Size>
static bool Contains(const std::array<Ref, Size>& list, int32_t count, Ref entity) {
    // Places beyond count are left out, so stale values there cannot match.
    return std::ranges::count(Used(list, count), entity) > 0;
}

// The first dead entry is overwritten before the list grows. With A, a dead entry and C, adding D
// fills the middle place and the count stays 3.
template <class Ref, size_t Size>
static void Add(std::array<Ref, Size>& list, int32_t& count, Ref entity, auto&& isLive) {
    const auto used = Used(list, count);
    const auto left = std::ranges::find_if_not(used, isLive);
    if (left != used.end()) *left = entity;
    else Append(list, count, entity);
}

bool AlreadyHit(const HittedEntities& hitted, const Character& character) {
    const HittedEntitiesCharacters& characters = hitted.HittedCharacters;
    return Contains(
        characters.HittedCharacters, characters.HittedCharactersCount, EntityRefCharacter(character.EntityRef()));
}

bool AlreadyHit(const HittedEntities& hitted, const Attack& attack) {
    const HittedEntitiesAttacks& attacks = hitted.HittedAttacks;
    return Contains(attacks.HittedAttacks, attacks.HittedAttacksCount, EntityRefAttack(attack.EntityRef()));
}

void AddHittedCharacter(const Frame& frame, HittedEntities& hitted, const Character& character) {
    HittedEntitiesCharacters& characters = hitted.HittedCharacters;
    Add(characters.HittedCharacters, characters.HittedCharactersCount, EntityRefCharacter(character.EntityRef()),
        [&](EntityRefCharacter ref) { return frame.GetCharacter(ref) != nullptr; });
}

void AddHittedAttack(const Frame& frame, HittedEntities& hitted, const Attack& attack) {
    HittedEntitiesAttacks& attacks = hitted.HittedAttacks;
    Add(attacks.HittedAttacks, attacks.HittedAttacksCount, EntityRefAttack(attack.EntityRef()),
        [&](EntityRefAttack ref) { return frame.GetAttack(ref) != nullptr; });
}

// Resets the entries together with their count, while the list of attacks is kept.
void EmptyHitCharacters(HittedEntities& hitted) { hitted.HittedCharacters = {}; }

}  // namespace vorlan::sim
