#include "sim/combat/HitLists.h"

#include <algorithm>
#include <span>

namespace vorlan::sim {

template <class Ref, size_t Size>
static bool Contains(const std::array<Ref, Size>& list, int32_t count, Ref entity) {
    return std::ranges::count(std::span(list).first(size_t(count)), entity) > 0;
}

template <class Ref, size_t Size>
static void Add(std::array<Ref, Size>& list, int32_t& count, Ref entity, auto&& isLive) {
    for (int32_t i = 0; i < count; ++i)
        if (!isLive(list[size_t(i)])) {
            list[size_t(i)] = entity;
            return;
        }
    if (count < int32_t(Size)) list[size_t(count++)] = entity;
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

void EmptyHitCharacters(HittedEntities& hitted) { hitted.HittedCharacters = {}; }

}  // namespace vorlan::sim
