/*
 * Starts a player's perks when an event befalls their character. ActivatePlayerModifier filters
 * the configured links, picks the receiver, and has FindOrAddEntry and RunOnceMore keep the
 * receiver's record of running instances. An instance is a slot in FramesAlives with a count above
 * 0, and ForEachRunningPerk reads the same slots.
 */
#include "sim/character/PlayerModifiers.h"

#include "sim/character/CharacterModifiers.h"

#include <algorithm>

namespace vorlan::sim {

// The receiver's entry for the perk, a new one when it has none; none when there is no room for it.
static PlayerModifier* FindOrAddEntry(CharacterModifierInfo& info, const PlayerModifierConfiguration& perk) {
    const AssetRefPlayerModifierConfiguration asset(&perk);
    for (PlayerModifier& entry : Used(info.PlayerModifiers, info.PlayerModifiersCount))
        if (entry.Asset_ == asset) return &entry;
    if (Append(info.PlayerModifiers, info.PlayerModifiersCount, {.Asset_ = asset, .FramesAlives = {}}))
        return &info.PlayerModifiers[size_t(info.PlayerModifiersCount - 1)];
    LogWarning("A character has all the perks it can carry. {0} is refused.", perk.Guid);
    return nullptr;
}

// Below its limit the perk runs once more; at the limit, the instance that would end first begins anew.
static void RunOnceMore(PlayerModifier& entry, const PlayerModifierConfiguration& perk) {
    // With a limit of 2, slots {30, 12, 0} count as two running, so the 12 is set back to the full
    // time; {30, 0, 0} counts as one, and the first 0 is filled. If no slot is free below the
    // limit, nothing changes.
    auto& instances = entry.FramesAlives;
    const auto running = std::ranges::count_if(instances, [](int32_t frames) { return frames > 0; });
    int32_t* chosen = nullptr;
    for (int32_t& frames : instances) {
        if (running < perk.MaxActiveCount) {
            if (!chosen && frames == 0) chosen = &frames;
        } else if (frames > 0 && (!chosen || frames < *chosen)) {
            chosen = &frames;
        }
    }
    if (chosen) *chosen = perk.Modifier.Modifier.FramesAlive;
}

void ActivatePlayerModifier(
    Frame& frame, Character& character, Character* other, CharacterModifierTrigger trigger, Fixed value) {
    if (!character.IsLive()) return;
    for (const PlayerModifierConfigurationLink& link : frame.GetPlayerConfig(character).Modifiers) {
        const PlayerModifierConfiguration* perk = link.Instance();
        // A value equal to the threshold fires the perk: 5 against 5 passes, 4 doesn't.
        if (!perk || !perk->Modifier.Enabled || perk->Trigger != trigger || value < perk->TriggerThreshold) continue;
        Character* receiver = perk->Target == TargetPlayerModifier::Self ? &character : other;
        if (!receiver || !receiver->IsLive()) continue;
        // A limit of 0 records no instance, yet the effects below still play, as they do when the
        // entry is refused.
        if (perk->MaxActiveCount > 0)
            if (PlayerModifier* entry = FindOrAddEntry(receiver->CharacterModifierInfo, *perk))
                RunOnceMore(*entry, *perk);
        PlayEffects(frame, perk->Modifier, character);
    }
}

}  // namespace vorlan::sim
