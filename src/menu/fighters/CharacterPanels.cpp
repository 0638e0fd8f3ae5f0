#include "menu/fighters/CharacterPanels.h"

#include "app/LocalizationManager.h"
#include "app/OptionalParts.h"
#include "app/Text.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "menu/fighters/CharacterInventory.h"
#include "menu/fighters/TalentTreeManager.h"
#include "player/account/PlayFabManager.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(CharacterInventoryAttributeRow, Component,
    (attributeName, baseAttributeValue, attributeFromTalentTree, gain, bar, ownShare, usualColour), ())
VORLAN_COMPONENT(CharacterInventoryEmpowerment, Component,
    (group, sign, strength, growth, attributes, attributeRow, powerWrapper, empowermentBackground, empowermentIcon,
        empowermentText, description, lockedMark, unlockedMark, unlockEffect),
    ())
VORLAN_COMPONENT(CharacterInventoryRPGInformationPanel, Component,
    (talentPointsAvailableWrapper, talentPointsAvailableText, noTalentPointsAvailableWrapper, talentPointsSlider,
        empowerments, empowermentDisabledColor, empowermentUnlockAudio),
    ())
VORLAN_COMPONENT(CharacterStarGain, Component, (group, amount), ())
VORLAN_COMPONENT(CharacterInventoryInformationPanel, Component,
    (characterName, specialMoveName, characterInformation, sculpture), ())
VORLAN_COMPONENT(CharacterInventoryNotEnoughSculpturesPopup, Component, (text, textLocalizedString), ())

void CharacterInventoryAttributeRow::Initialise(
    sim::TalentTreeGroupType group, const std::string& key, double total, double fromTalents, double most) {
    const std::string prefix = TalentTreeManager::Instance()->attributesMlsPrefix + "." + ToLower(EnumName(group));
    attributeName->text = Object().name = LocalizationManager::GetLocalizedValueWithPrefix(prefix, key, key);
    baseAttributeValue->text = ToGeneralText(total);
    attributeFromTalentTree->text = ToGeneralText(fromTalents);
    const bool isUsual = fromTalents == 0;
    SetShown(gain, !isUsual);
    if (isUsual) attributeName->colour = baseAttributeValue->colour = usualColour;
    if (most <= 0) return;
    bar->anchorMax.x = float(total / most);
    ownShare->anchorMax.x = float((total - fromTalents) / most);
}

bool CharacterInventoryEmpowerment::Initialise(const CharacterConfig& config, glm::vec4 disabledColor) {
    const TalentTreeNodeDrawer* node = config.GetHighestEmpowerment(group, false);
    Object().SetActive(node != nullptr);
    if (!node) return false;
    const bool isUnlocked = config.GetHighestUnlockedEmpowerment(group, false) == node;
    const glm::vec4 colour = isUnlocked ? glm::vec4(1) : disabledColor;
    SetShown(empowermentIcon, bool(node->Empowerment.Icon));
    empowermentIcon->sprite = node->Empowerment.Icon;
    empowermentText->text = node->Empowerment.GetEmpowermentName(config, group);
    SetText(description, node->Empowerment.GetEmpowermentDescription(config, group));
    SetShown(lockedMark, !isUnlocked);
    SetShown(unlockedMark, isUnlocked);
    empowermentIcon->colour = empowermentText->colour = empowermentBackground->tint = colour;
    SetShown(unlockEffect, false);
    return isUnlocked;
}

void CharacterInventoryEmpowerment::ShowAttributes(const CharacterConfig& config) const {
    for (SceneObject* old : attributes->Children()) Destroy(old);
    const auto all = AttributesOf(config.GetPlayerAttributes(false), group);
    const auto fromTalents = AttributesOf(config.GetTalentTreePlayerAttributes(false), group);
    const auto most = AttributesOf(config.GetGreatestPlayerAttributes(), group);
    double points = 0, mostPoints = 0;
    for (size_t i = 0; i < all.size(); ++i) {
        points += all[i].second;
        mostPoints += most[i].second;
        CharacterInventoryAttributeRow& row = Instantiate(*attributeRow, attributes.Get());
        row.Object().SetActive(true);
        row.Initialise(group, all[i].first, all[i].second, fromTalents[i].second, most[i].second);
    }
    constexpr float ofGrowth = 0.3f;  // of the bar
    const auto inborn = config.strengths.find(std::string(EnumName(group)));
    strength->anchorMax.x = inborn == config.strengths.end() ? 0 : (1 - ofGrowth) * float(inborn->second) / 5;
    growth->anchorMax.x = strength->anchorMax.x + (mostPoints > 0 ? ofGrowth * float(points / mostPoints) : 0);
}

void CharacterInventoryRPGInformationPanel::OnEnable() {
    const Ref<CharacterConfig> character = CharacterInventory::Instance()->CurrentConfig;
    news.push_back(PlayFabManager::Instance()->OnCharacterDataRetrievedFromServer.Add(
        [this, character](CharacterResultWrapper& changed) {
            if (changed.CharacterConfig() == character.Get()) Initialise(*character);
        }));
    for (const Ref<CharacterInventoryEmpowerment>& box : empowerments) {
        box->sign->SetIsOn(false);
        news.push_back(box->sign->onValueChanged.Add([this](bool) { ShowPowers(); }));
    }
    ShowPowers();
    Initialise(*character);
}

void CharacterInventoryRPGInformationPanel::ShowPowers() {
    const bool showsNumbers = std::ranges::any_of(empowerments, [](const auto& box) { return box->sign->isOn; });
    for (const Ref<CharacterInventoryEmpowerment>& box : empowerments) SetShown(box->powerWrapper, !showsNumbers);
}

void CharacterInventoryRPGInformationPanel::Initialise(const CharacterConfig& config) {
    SetShown(talentPointsAvailableWrapper, config.TalentTreeHasTokensLeft());
    SetShown(noTalentPointsAvailableWrapper, !config.TalentTreeHasTokensLeft());
    SetText(talentPointsAvailableText, std::to_string(config.TalentTreeTokensLeft()));
    if (talentPointsSlider) {
        talentPointsSlider->maxValue = float(config.MaximumTalentPointsPossible());
        talentPointsSlider->SetValue(float(config.TalentTreeTotalTokensEarned()));
    }
    std::vector<sim::TalentTreeGroupType> fresh =
        std::exchange(CharacterInventory::Instance()->UnlockedTalentTreeEmpowerments, {});
    for (const Ref<CharacterInventoryEmpowerment>& box : empowerments) {
        const bool isUnlocked = box->Initialise(config, empowermentDisabledColor);
        box->ShowAttributes(config);
        if (isUnlocked && std::ranges::count(fresh, box->group)) {
            Celebrate(*box);
            fresh.clear();  // one is enough
        }
    }
}

void CharacterInventoryRPGInformationPanel::Celebrate(const CharacterInventoryEmpowerment& box) {
    SetShown(box.unlockEffect, true);
    if (!empowermentUnlockAudio.empty()) VorlanManager::PlayAudio(empowermentUnlockAudio, this);
}

void CharacterStarGain::Initialise(const CharacterConfig& config) {
    const auto* levels = PlayFabManager::Instance()->CharacterLevelUpPriceConfig();
    double most = group == sim::TalentTreeGroupType::None && levels ? levels->LevelsPerStar : 0;
    for (const auto& [key, value] : AttributesOf(config.starIncreasementAttributes, group))
        most = std::max(most, value);
    amount->text = "+" + ToGeneralText(most);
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
