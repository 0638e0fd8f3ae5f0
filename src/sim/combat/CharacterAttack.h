#pragma once

#include "sim/frame/Frame.h"

// Brings attacks into the match, for a character's state, for its items and for hits that make new attacks.
namespace vorlan::sim {

struct AttackData;

// What an attack may take from the character it belongs to, beside its place.
enum class AttackOrigin {
    Hand,   // the state's own attack or a held item: shares the state's hit group and sets when a dodge may follow
    Other,  // comes about by itself, and leaves the character's state alone
};

// The attack of the character's state, on the frame that its data names.
void CheckAndCreateAttack(Frame& frame, Character& character, const Input& input);

// None when all slots are taken.
Attack* CreateAttack(Frame& frame, Character& character, const AttackData& data, const SimTransform2D& source,
    int32_t faceDir, AttackOrigin origin);

// An attack asked for while its predecessor's buffer is open becomes the next of the chain.
void CheckChain(const Frame& frame, Character& character, RequestAnimState requestAnimState);

// Attribute points and flat changes that count for the category of the attack.
Fixed GetAttributePoints(const Character& character, const AttackData& data, bool isAttacker);
Fixed GetAttackDamageModifier(const Character& attacker, const AttackData& data);
Fixed GetDefendDamageModifier(const Character& defender, const AttackData& data);  // to be taken away

// Places the attack beside `source`.
void ApplyOffset(Attack& attack, const SimTransform2D& source, int32_t faceDir, FixedVector2 offset);

}  // namespace vorlan::sim
