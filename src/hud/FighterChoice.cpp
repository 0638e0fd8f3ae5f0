/*
 * Fills in a fighter's card each time it is enabled, from the configuration of the chosen
 * character.
 */
#include "hud/FighterChoice.h"

#include "app/LocalizationManager.h"
#include "app/OptionalParts.h"
#include "app/Text.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "player/fighters/CharacterConfig.h"

namespace vorlan {

VORLAN_COMPONENT(FighterChoice, Component, (character, fighterName, style, strengths), ())

void FighterChoice::OnEnable() {
    constexpr float Most = 5;
    const CharacterConfig& fighter = *VorlanManager::GetCharacterConfig(character);
    SetText(fighterName, ToUpper(fighter.CharacterDisplayName()));
    SetText(style, LocalizationManager::GetLocalizedValueWithPrefix(fighter.LocalizationPrefix(), "style"));
    // The bar's right edge is anchored at a share of its parent's width: a strength of 3 out of 5
    // puts it at 0.6.
    for (const auto& [group, bar] : strengths) bar->anchorMax.x = float(fighter.strengths.at(group)) / Most;
}

}  // namespace vorlan
