/*
 * Fills a player's card before or after a match with his fighter's name, rating, level and a sign
 * for each kind of empowerment he has. UpdateUsingPlayerConfig does the name and the rating, then
 * hands over to UpdateRpgElement for the rest. That part is hidden when the match overrides
 * everyone's attributes.
 */
#include "ui/menu/account/PlayerEloRatingViewer.h"

#include "app/VorlanManager.h"
#include "engine/canvas/Image.h"
#include "engine/objects/AuthoredType.h"
#include "progression/characters/CharacterConfig.h"
#include "sim/tuning/PlayerAttributesConfiguration.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(PlayerEloRatingViewer, Component,
    (debug, characterName, eloRating, characterLevel, eloRatingWrapper, rpgWrapper, empowermentsWrapper,
        empowermentElement, localPlayerColor),
    ())

// A bot that poses as a player shows a rating too.
void PlayerEloRatingViewer::UpdateUsingPlayerConfig(
    const sim::PlayerConfig& player, const sim::RuntimeConfig& match, bool isPlayer, bool isLocalPlayer) {
    // Without a known fighter the card stays as it was.
    const CharacterConfig* character = VorlanManager::GetCharacterConfig(player.CharactersAsEnum());
    if (!character) return;
    characterName->text = character->CharacterDisplayName();
    eloRatingWrapper->SetActive(isPlayer || player.BotConfig.HideBotInformation);
    eloRating->text = std::to_string(player.EloRating);
    if (isLocalPlayer) eloRating->colour = characterName->colour = localPlayerColor;
    UpdateRpgElement(*character, player, match);
}

void PlayerEloRatingViewer::UpdateRpgElement(
    const CharacterConfig& character, const sim::PlayerConfig& player, const sim::RuntimeConfig& match) {
    const bool areAllEqual = match.GameConfig.AttributesOverrideConfiguration.Instance();
    rpgWrapper->SetActive(!areAllEqual);
    if (!rpgWrapper->IsActive()) return;
    characterLevel->text = std::to_string(player.CharacterLevel);
    // The old signs go before the talent tree is looked up, so a card used again for a fighter
    // without one doesn't keep them.
    for (SceneObject* old : empowermentsWrapper->Children()) Destroy(old);
    const CharacterAssetConfig* assets = character.CharacterAssetConfig();
    if (!assets || !assets->talentTree) return;
    using Group = sim::TalentTreeGroupType;
    // The order here is the order of the signs.
    const std::pair<int, Group> groups[] = {{player.Empowerments.Agility, Group::Agility},
        {player.Empowerments.Attack, Group::Attack}, {player.Empowerments.Defence, Group::Defence}};
    for (const auto& [level, group] : groups) {
        // The level decides only whether there is a sign: 2, 0 and 1 give one for Agility and one
        // for Defence.
        if (level <= 0) continue;
        SceneObject& sign = Instantiate(*empowermentElement, empowermentsWrapper.Get());
        sign.SetActive(true);
        const std::vector<TalentTreeNodeDrawer>& nodes = assets->talentTree->GetNodesByType(group)->Nodes;
        // The first enabled node lends its icon to the whole group. If none is enabled, the sign
        // keeps the picture it was copied with.
        const auto node = std::ranges::find_if(nodes, [](const auto& each) { return each.Empowerment.Enabled(); });
        SceneObject* icon = sign.Find("Icon");
        if (icon && node != nodes.end()) icon->GetComponent<Image>()->sprite = node->Empowerment.Icon;
    }
}

}  // namespace vorlan
