#include "menu/fighters/CharacterPanels.h"

#include "app/LocalizationManager.h"
#include "app/Numbers.h"
#include "app/OptionalParts.h"
#include "app/Text.h"
#include "engine/objects/AuthoredType.h"
#include "menu/fighters/CharacterInventory.h"
#include "menu/fighters/TalentTreeManager.h"
#include "player/account/PlayFabManager.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(CharacterInventoryAttributeRow, Component,
    (attributeName, baseAttributeValue, attributeFromTalentTree, gain, bar, ownShare, usualColour), ())
VORLAN_COMPONENT(CharacterInventoryAttributesPanel, Component, (group, sign, strength, growth), ())
VORLAN_COMPONENT(CharacterInventoryRPGInformationPanel, Component,
    (attributesPanels, numbers, talents, content, attributeRow, talentPointsSlider), ())
VORLAN_COMPONENT(CharacterStarGain, Component, (group, amount), ())
VORLAN_COMPONENT(CharacterInventoryInformationPanel, Component,
    (characterName, specialMoveName, characterInformation, sculpture), ())
VORLAN_COMPONENT(CharacterInventoryNotEnoughSculpturesPopup, Component, (text, textLocalizedString), ())

void CharacterInventoryAttributeRow::Initialise(
    sim::TalentTreeGroupType group, const std::string& key, double total, double fromTalents, double most) {
    const std::string prefix = TalentTreeManager::Instance()->attributesMlsPrefix + "." + ToLower(EnumName(group));
    attributeName->text = Object().name = LocalizationManager::GetLocalizedValueWithPrefix(prefix, key, key);
    baseAttributeValue->text = ToUserString(total);
    SetText(attributeFromTalentTree, ToUserString(fromTalents));
    const bool isUsual = fromTalents == 0;
    SetShown(gain, !isUsual);
    if (isUsual) attributeName->colour = baseAttributeValue->colour = usualColour;
    if (most <= 0) return;
    bar->anchorMax.x = float(total / most);
    ownShare->anchorMax.x = float((total - fromTalents) / most);
}

static double SumOf(const sim::PlayerAttributes& all, sim::TalentTreeGroupType group) {
    double sum = 0;
    for (const auto& [key, points] : AttributesOf(all, group)) sum += points;
    return sum;
}

void CharacterInventoryAttributesPanel::Initialise(const CharacterConfig& config) const {
    constexpr float ofGrowth = 0.3f;  // of the bar
    const double most = SumOf(config.GetGreatestPlayerAttributes(), group);
    const double grown = most > 0 ? SumOf(config.GetPlayerAttributes(false), group) / most : 0;
    const auto inborn = config.strengths.find(std::string(EnumName(group)));
    strength->anchorMax.x = inborn == config.strengths.end() ? 0 : (1 - ofGrowth) * float(inborn->second) / 5;
    growth->anchorMax.x = strength->anchorMax.x + ofGrowth * float(grown);
}

void CharacterInventoryAttributesPanel::ShowAttributes(
    const CharacterConfig& config, const CharacterInventoryAttributeRow& attributeRow, SceneObject& content) const {
    const auto all = AttributesOf(config.GetPlayerAttributes(false), group);
    const auto fromTalents = AttributesOf(config.GetTalentTreePlayerAttributes(false), group);
    const auto most = AttributesOf(config.GetGreatestPlayerAttributes(), group);
    for (size_t i = 0; i < all.size(); ++i) {
        CharacterInventoryAttributeRow& row = Instantiate(attributeRow, &content);
        row.Object().SetActive(true);
        row.Initialise(group, all[i].first, all[i].second, fromTalents[i].second, most[i].second);
    }
}

void CharacterInventoryRPGInformationPanel::OnEnable() {
    news.push_back(
        PlayFabManager::Instance()->OnCharacterDataRetrievedFromServer.Add([this](CharacterResultWrapper& changed) {
            if (changed.CharacterConfig() == CharacterInventory::Instance()->CurrentConfig.Get()) Initialise();
        }));
    for (const Ref<CharacterInventoryAttributesPanel>& panel : attributesPanels) {
        panel->sign->SetIsOn(false);
        news.push_back(panel->sign->onValueChanged.Add([this](bool) { Initialise(); }));
    }
    Initialise();
}

void CharacterInventoryRPGInformationPanel::Initialise() {
    const CharacterConfig& config = *CharacterInventory::Instance()->CurrentConfig;
    if (talentPointsSlider) {
        talentPointsSlider->maxValue = float(config.MaximumTalentPointsPossible());
        talentPointsSlider->SetValue(float(config.TalentTreeTotalTokensEarned()));
    }
    for (SceneObject* old : content->Children()) Destroy(old);
    bool showsNumbers = false;
    for (const Ref<CharacterInventoryAttributesPanel>& panel : attributesPanels) {
        panel->Initialise(config);
        if (!panel->sign->isOn) continue;
        panel->ShowAttributes(config, *attributeRow, *content);
        showsNumbers = true;
    }
    SetShown(numbers, showsNumbers);
    SetShown(talents, !showsNumbers);
}

void CharacterStarGain::Initialise(const CharacterConfig& config) {
    if (group == sim::TalentTreeGroupType::None) {
        const int highest = config.CharacterInstance()->TitleData.CharacterLevel.MaxLevel();
        amount->text = std::to_string(highest);
        return;
    }
    double most = 0;
    for (const auto& [key, value] : AttributesOf(config.starIncreasementAttributes, group))
        most = std::max(most, value);
    amount->text = "+" + ToUserString(most);
}

void CharacterInventoryInformationPanel::OnEnable() {
    const CharacterConfig& character = *CharacterInventory::Instance()->CurrentConfig;
    SetText(characterName, ToUpper(character.CharacterDisplayName()));
    SetText(specialMoveName, character.CharacterSpecialMove());
    SetText(characterInformation, character.CharacterLoreText());
    if (sculpture) sculpture->sprite = character.sculptureSprite;
}

void CharacterInventoryNotEnoughSculpturesPopup::OnEnable() {
    text->text = Format(LocalizationManager::GetLocalizedValue(textLocalizedString),
        {CharacterInventory::Instance()->CurrentConfig->CharacterDisplayName()});
}

}  // namespace vorlan
