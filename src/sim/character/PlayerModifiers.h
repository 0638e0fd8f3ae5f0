#pragma once

#include "sim/frame/Frame.h"
#include "sim/tuning/PlayerModifierConfiguration.h"

// Perks: modifiers that a player's character gets, or gives, when something happens to it.
namespace vorlan::sim {

// Fires the perks of the character's player for this event. `other` is the second character of the event, if any.
void ActivatePlayerModifier(
    Frame& frame, Character& character, Character* other, CharacterModifierTrigger trigger, Fixed value = 0);
inline void ActivatePlayerModifier(Frame& frame, Character& character, CharacterModifierTrigger trigger) {
    ActivatePlayerModifier(frame, character, nullptr, trigger);
}

// Calls `visit(modifier)` once for every running instance.
template <class Visitor>
void ForEachRunningPerk(const CharacterModifierInfo& info, Visitor&& visit) {
    for (const PlayerModifier& perk : Used(info.PlayerModifiers, info.PlayerModifiersCount)) {
        const PlayerModifierConfiguration* configuration = perk.Asset_.Asset();
        if (!configuration || !configuration->Modifier.Enabled) continue;
        for (int32_t frames : perk.FramesAlives)
            if (frames > 0) visit(configuration->Modifier.Modifier);
    }
}

}  // namespace vorlan::sim
