/*
 * Gives a character changes that last, ends them, and folds those that run into the one
 * ActiveModifier. Activate sends a modifier out as a signal, AddModifier puts one on the list, and
 * ExecuteAllModifiers drops what has ended, builds ActiveModifier anew and fits the body to the
 * new size. Because the merge starts from an empty modifier, values don't pile up from tick to
 * tick, and a listed modifier has no influence before the next merge. Time is only counted down
 * here; whether a modifier is over is for the `ends` test to say.
 */
#include "sim/character/CharacterModifiers.h"

#include "sim/character/CharacterBody.h"
#include "sim/character/CharacterData.h"
#include "sim/character/PlayerModifiers.h"
#include "sim/tuning/CharacterEffectData.h"
#include "sim/tuning/CharacterStateModifiers.h"
#include "sim/tuning/GameData.h"
#include "sim/tuning/GameModifierConfiguration.h"

namespace vorlan::sim {

// Links without an asset are left out, so the list has no gaps.
static EffectConfigInfo ListOf(const std::vector<EffectConfigLink>& effects) {
    EffectConfigInfo list{};
    for (const EffectConfigLink& effect : effects)
        if (effect.Instance()) Append(list.ExecutedEffects, list.ExecutedEffectsCount, effect.Instance());
    return list;
}

static void ForEachEffect(const EffectConfigInfo& list, auto&& action) {
    for (AssetRefEffectConfig reference : Used(list.ExecutedEffects, list.ExecutedEffectsCount))
        if (const EffectConfig* effect = reference.Asset()) action(*effect);
}

// The answer tells whether the modifier is enabled, not whether anything was played: an enabled
// one without effects still gives true, and Activate relies on that.
bool PlayEffects(Frame& frame, const CharacterModifierData& data, const Character& character) {
    if (!data.Enabled) return false;
    for (const EffectConfigLink& effect : data.Effects)
        if (effect.Instance()) frame.Signals.OnCharacterEffect(character.EntityRef(), effect.Instance());
    return true;
}

bool Activate(Frame& frame, const CharacterModifierData& data, Character& character) {
    if (!PlayEffects(frame, data, character)) return false;
    // Works on a copy, as the asset is shared. The copy carries its own effect lists, so
    // Deactivate can stop and start the right ones without knowing where the modifier came from.
    CharacterModifier modifier = data.Modifier;
    modifier.Effects = ListOf(data.Effects);
    modifier.DeactivatedEffects = ListOf(data.DeactivatedEffects);
    frame.Signals.OnCharacterModifiersChanged(
        character.EntityRef(), character.CharacterModifierInfo.ActiveModifier, modifier, true);
    return true;
}

bool Process(Frame& frame, const CharacterStateModifiers& modifiers, Character& target) {
    // The cooldown is tested first, so a target whose state is on cooldown gets neither the
    // modifier nor its effects.
    return !target.CharacterState.IsOnCooldown && Activate(frame, modifiers.Modifier, target);
}

// Announces the end with an empty modifier and `false`, stops the effects that ran with it, then
// starts those meant for its end. It leaves the list alone; EndModifiers takes the entry out.
static void Deactivate(Frame& frame, const CharacterModifier& modifier, Character& character) {
    frame.Signals.OnCharacterModifiersChanged(
        character.EntityRef(), character.CharacterModifierInfo.ActiveModifier, CharacterModifier{}, false);
    ForEachEffect(modifier.Effects,
        [&](const EffectConfig& effect) { frame.Signals.OnCharacterEffectExit(character.EntityRef(), &effect); });
    ForEachEffect(modifier.DeactivatedEffects,
        [&](const EffectConfig& effect) { frame.Signals.OnCharacterEffect(character.EntityRef(), &effect); });
}

void AddModifier(Character& character, const CharacterModifier& modifier) {
    CharacterModifierInfo& info = character.CharacterModifierInfo;
    // A full list keeps what it has, and the newcomer is lost.
    if (!Append(info.Modifiers, info.ModifiersCount, modifier))
        LogWarning("A character has all the modifiers it can carry. The new one is refused.");
}

void MergeModifier(const Frame& frame, CharacterModifier& merged, const CharacterModifier& modifier) {
    const GameModifierConfiguration& caps = *frame.RuntimeConfig().GameData->ModifierConfiguration;
    // Can only be switched on, so one modifier that grants it is enough, whatever the others say.
    if (modifier.Advanced.ResurrectOnFinalDeath) merged.Advanced.ResurrectOnFinalDeath = true;
    merged.Size.MergeModifier(modifier.Size.GetValue(), caps.MaxSizeMultiplier);
    merged.Speed.MergeModifier(modifier.Speed.GetValue(), caps.MaxSpeedMultiplier);
    merged.Weight.MergeModifier(modifier.Weight.GetValue(), caps.MaxWeightMultiplier);
    // Goes through the described fields by type, so a new CharacterModifierFlatValue joins the
    // merge as soon as it is described. A field of another type needs a line of its own above.
    boost::mp11::mp_for_each<FieldsOf<CharacterModifier>>([&](auto field) {
        auto& value = merged.*field.pointer;
        if constexpr (std::is_same_v<std::remove_cvref_t<decltype(value)>, CharacterModifierFlatValue>)
            value.MergeModifier((modifier.*field.pointer).Value);
    });
}

// The body grows from its feet up.
static void ApplySizeModifier(Frame& frame, Character& character, Fixed before, Fixed now) {
    if (now == before) return;
    // Starts from the asset's shape and not from the present body, or the factors would multiply
    // with every change.
    SimShapeConfig shape = character.Fields.CharacterData()->Transform.ShapeConfig;
    const Fixed halfHeight = shape.ShapeType == SimShapeType::Box ? shape.BoxExtents.Y : shape.CircleRadius;
    // The position is the centre, so it rises by what the half height gains. With a half height of
    // 0.5 and a factor going from 1 to 2 it rises by 0.5, and the feet stay where they were.
    character.Transform2D.Position.Y += halfHeight * now - halfHeight * before;
    shape.BoxExtents *= now;
    shape.CircleRadius *= now;
    character.DynamicBody.ChangeShape(shape);
    // The larger box may now reach into a ceiling or wall.
    MakeRoom(frame, character);
    frame.Events.CharacterSizeModified(character.EntityRef(), now);
}

static void EndModifiers(Frame& frame, Character& character, auto&& ends) {
    CharacterModifierInfo& info = character.CharacterModifierInfo;
    // Effects that start or stop may bring new modifiers, which join the list behind the ones looked at.
    int32_t kept = 0;
    // The count is read again each round, so modifiers that arrive meanwhile are tested too. With
    // A, B, C where B ends and brings D, C moves to place 1, D to place 2, the last place is
    // emptied and the count is 3.
    for (int32_t i = 0; i < info.ModifiersCount; ++i) {
        const CharacterModifier modifier = info.Modifiers[size_t(i)];
        if (ends(modifier)) Deactivate(frame, modifier, character);
        else info.Modifiers[size_t(kept++)] = modifier;
    }
    for (int32_t i = kept; i < info.ModifiersCount; ++i) info.Modifiers[size_t(i)] = {};
    info.ModifiersCount = kept;
}

void ExecuteAllModifiers(Frame& frame, Character& character, bool (*ends)(const CharacterModifier&)) {
    CharacterModifierInfo& info = character.CharacterModifierInfo;
    // Has to be read before the reset below, as it is the factor the body was last given.
    const Fixed size = info.ActiveModifier.Size.GetValue();
    EndModifiers(frame, character, ends);
    info.ActiveModifier = {};
    ForEachRunningPerk(info, [&](const CharacterModifier& perk) { MergeModifier(frame, info.ActiveModifier, perk); });
    for (const CharacterModifier& modifier : Used(info.Modifiers, info.ModifiersCount))
        MergeModifier(frame, info.ActiveModifier, modifier);
    ApplySizeModifier(frame, character, size, info.ActiveModifier.Size.GetValue());
}

void SubtractModifiersFramesAlive(Character& character) {
    CharacterModifierInfo& info = character.CharacterModifierInfo;
    // These may fall below zero, while the counters of perks stop at it.
    for (CharacterModifier& modifier : Used(info.Modifiers, info.ModifiersCount)) modifier.FramesAlive -= 1;
    for (PlayerModifier& perk : Used(info.PlayerModifiers, info.PlayerModifiersCount))
        for (int32_t& frames : perk.FramesAlives)
            if (frames > 0) frames -= 1;
}

void DeactivateAllModifiers(Frame& frame, Character& character) {
    CharacterModifierInfo& info = character.CharacterModifierInfo;
    info.PlayerModifiers = {};
    info.PlayerModifiersCount = 0;
    if (info.ModifiersCount == 0) info.ActiveModifier = {};
    // Here everything ends, including what the ending effects add during the pass.
    EndModifiers(frame, character, [](const CharacterModifier&) { return true; });
}

}  // namespace vorlan::sim
