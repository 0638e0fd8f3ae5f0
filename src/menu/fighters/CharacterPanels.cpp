/*
 * Turns a fighter's attributes into the rows, bars and growing numbers of the menu. StrengthOf
 * condenses a group of talents into one integer, and both the panels that follow the current
 * talents and the gains after a star go through it, so that their sums agree. The RPG panel drives
 * its attribute panels: a changed sign or talent choice makes it build the rows anew, while each
 * attribute panel remembers its last number to decide whether to grow or just to show. What
 * compares two levels needs the level from before the star, which the caller hands in.
 */
#include "menu/fighters/CharacterPanels.h"

#include "app/LocalizationManager.h"
#include "app/Numbers.h"
#include "app/OptionalParts.h"
#include "app/Text.h"
#include "base/ToEnum.h"
#include "engine/objects/AuthoredType.h"
#include "menu/fighters/CharacterInventory.h"
#include "menu/fighters/TalentTreeManager.h"
#include "menu/fighters/TalentTreeNodeUpgradePopup.h"

#include <cmath>
#include <utility>

namespace vorlan {

VORLAN_COMPONENT(CharacterInventoryAttributeRow, Component,
    (attributeName, baseAttributeValue, attributeFromTalentTree, attributePointsLevelUp, gain, bar, ownShare,
        usualColour),
    ())
VORLAN_COMPONENT(CharacterInventoryAttributesPanel, Component, (group, sign, strength), ())
VORLAN_COMPONENT(CharacterInventoryRPGInformationPanel, Component,
    (attributesPanels, numbers, talents, content, attributeRow, talentPointsSlider), ())
VORLAN_COMPONENT(CharacterGain, Component, (group, number), ())
VORLAN_COMPONENT(CharacterSculpturesAttributesPanel, Component, (groupName, content, attributeRow), (Show))
VORLAN_COMPONENT(CharacterInventoryInformationPanel, Component,
    (characterName, specialMoveName, specialMoveAbout, characterInformation, sculpture), ())
VORLAN_COMPONENT(CharacterInventoryNotEnoughSculpturesPopup, Component, (text, textLocalizedString), ())

void CharacterInventoryAttributeRow::Initialise(sim::TalentTreeGroupType group, const std::string& key, double total,
    double fromTalents, double most, double levelUp) {
    const std::string prefix = TalentTreeManager::Instance()->attributesMlsPrefix + "." + ToLower(EnumName(group));
    attributeName->text = Object().name = LocalizationManager::GetLocalizedValueWithPrefix(prefix, key, key);
    baseAttributeValue->text = ToUserString(total);
    SetText(attributeFromTalentTree, ToUserString(fromTalents));
    SetShown(attributePointsLevelUp, levelUp > 0);
    SetText(attributePointsLevelUp, "+" + ToUserString(levelUp));
    // Only the plain case sets a colour. When talents add something, the authored colours stay, so
    // a row that was once plain would not get them back; the callers here make new rows each time.
    const bool isUsual = fromTalents == 0;
    SetShown(gain, !isUsual);
    if (isUsual) attributeName->colour = baseAttributeValue->colour = usualColour;
    // Zero stands for an unknown maximum, as the star panel passes it. The bars then stay as they
    // were authored, and nothing is divided by zero.
    if (most <= 0) return;
    bar->anchorMax.x = float(total / most);
    // With a total of 80, 20 of it from talents, and at most 100, the bar ends at 0.8 and this
    // cover at 0.6. The uncovered 0.2 is the share of the talents.
    ownShare->anchorMax.x = float((total - fromTalents) / most);
}

int StrengthOf(const CharacterConfig& config, sim::TalentTreeGroupType group, const sim::PlayerAttributes& points) {
    constexpr int PointsForEach = 10;  // of up to five strengths that he is born with
    const auto inborn = config.strengths.find(std::string(EnumName(group)));
    // A group that the config doesn't name counts as zero. A strength of 3 gives 30, and points of
    // 4.3 and 2.4 make it 36.7; only the whole sum is rounded, here to 37.
    double sum = inborn == config.strengths.end() ? 0 : PointsForEach * inborn->second;
    for (const auto& [key, value] : AttributesOf(points, group)) sum += value;
    return int(std::lround(sum));
}

void CharacterInventoryAttributesPanel::Initialise(const CharacterConfig& config) {
    const int value = StrengthOf(config, group, TalentTreeManager::Instance()->PlayerAttributes());
    // A routine that still waits for the popup would later put its older value over the new one.
    StopRoutine(growing);
    // Only a rise over a number that was already shown grows. From 40 to 45 waits and grows, from
    // 40 to 38 is set at once, and so is the first number after the panel was disabled, when
    // nothing is remembered.
    if (shown && value > *shown) growing = StartRoutine(CRGrow(value));
    else if (shown != value) strength->Show(*(shown = value));
}

// The player sees it when he has closed what covers it.
Routine CharacterInventoryAttributesPanel::CRGrow(int value) {
    co_await Until([] { return !TalentTreeManager::Instance()->upgradePopup->Object().IsActive(); });
    // What is remembered changes only now. If the value rises from 40 to 45 and then to 47 while
    // the popup is open, the number still grows from 40, in one go.
    strength->Grow(*std::exchange(shown, value), value);
}

void CharacterInventoryAttributesPanel::ShowAttributes(
    const CharacterConfig& config, const CharacterInventoryAttributeRow& attributeRow, SceneObject& content) const {
    const TalentTreeManager& talents = *TalentTreeManager::Instance();
    // The three lists are read with one index, so they must name the same attributes in the same
    // order. They do as long as all of them are taken for the same group.
    const auto all = AttributesOf(talents.PlayerAttributes(), group);
    const auto fromTalents = AttributesOf(talents.TalentAttributes(), group);
    const auto most = AttributesOf(config.GetGreatestPlayerAttributes(), group);
    for (size_t i = 0; i < all.size(); ++i) {
        CharacterInventoryAttributeRow& row = Instantiate(attributeRow, &content);
        row.Object().SetActive(true);
        row.Initialise(group, all[i].first, all[i].second, fromTalents[i].second, most[i].second);
    }
}

void CharacterInventoryRPGInformationPanel::OnEnable() {
    news.push_back(TalentTreeManager::Instance()->ChoiceChanged.Add([this] { Initialise(); }));
    for (const Ref<CharacterInventoryAttributesPanel>& panel : attributesPanels) {
        // Each sign is turned off before its own listener is added, so the reset doesn't start a
        // rebuild through it. The call at the end builds everything once.
        panel->sign->SetIsOn(false);
        news.push_back(panel->sign->onValueChanged.Add([this](bool) { Initialise(); }));
    }
    Initialise();
}

void CharacterInventoryRPGInformationPanel::Initialise() {
    const CharacterConfig& config = *CharacterInventory::Instance()->CurrentConfig;
    if (talentPointsSlider) {
        // The range comes before the value, so that the value never meets the maximum of the
        // fighter who was shown last.
        talentPointsSlider->maxValue = float(config.MaximumTalentPointsPossible());
        talentPointsSlider->SetValue(float(config.TalentTreeTotalTokensEarned()));
    }
    // The rows of last time go first. Each panel whose sign is on then adds its own below those of
    // the panels before it; with every sign off, the content stays empty and the talents are shown
    // instead.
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

void CharacterGain::Show(const CharacterConfig& config, const CharacterTitleDataLevel& before) const {
    // This has to stay alive for the whole method, because the level below is a reference into it.
    const auto data = config.TitleData(true);
    const CharacterTitleDataLevel& now = data->CharacterLevel;
    if (group == sim::TalentTreeGroupType::None) return number->Grow(before.MaxLevel(), now.MaxLevel());
    const sim::FighterGrowth growth = config.Growth();
    // The same talents are added on both sides, so only level and stars make a difference. With 20
    // inborn, 4 from talents, and 5 points before against 8 now, the number grows from 29 to 32.
    const sim::PlayerAttributes talents = config.GetTalentTreePlayerAttributes(false);
    const auto strengthAt = [&](const CharacterTitleDataLevel& level) {
        return StrengthOf(config, group, growth.PointsOfLevel(level.Level, level.Stars) + talents);
    };
    number->Grow(strengthAt(before), strengthAt(now));
}

// The fighter and his earlier level must be set before this is called, and the name must be that
// of a talent group, since it is turned back into the enum value.
void CharacterSculpturesAttributesPanel::Show(std::string name) {
    const sim::TalentTreeGroupType group = *ToEnum<sim::TalentTreeGroupType>(name);
    groupName->text = LocalizationManager::GetLocalizedValueWithPrefix("menu.talents.groups", ToLower(name), name);
    for (SceneObject* old : content->Children()) Destroy(old);
    const sim::PlayerAttributes talents = character->GetTalentTreePlayerAttributes(false);
    const sim::PlayerAttributes had = character->Growth().PointsOfLevel(before.Level, before.Stars);
    // The total leaves out what the star has brought, which gets a number of its own. With 30
    // before, 5 from talents, and 36 now without talents, the row shows 35, of which 5 are from
    // talents, and +6.
    const auto all = AttributesOf(had + talents, group), fromTalents = AttributesOf(talents, group);
    const auto added = AttributesOf(character->GetLevelAndStarsAttributes(false) - had, group);
    for (size_t i = 0; i < all.size(); ++i) {
        CharacterInventoryAttributeRow& row = Instantiate(*attributeRow, content.Get());
        row.Object().SetActive(true);
        row.Initialise(group, all[i].first, all[i].second, fromTalents[i].second, 0, added[i].second);
    }
    Object().SetActive(true);
}

void CharacterInventoryInformationPanel::OnEnable() {
    character = CharacterInventory::Instance()->CurrentConfig;
    SetText(characterName, ToUpper(character->CharacterDisplayName()));
    SetText(specialMoveName, character->CharacterSpecialMove());
    SetText(characterInformation, character->CharacterLoreText());
    if (sculpture) sculpture->sprite = character->sculptureSprite;
    // Fills in the text about the special move at once, instead of leaving the last fighter's
    // until the next frame.
    OnFrame();
}

// It names keys, and he may take up a controller while he reads.
void CharacterInventoryInformationPanel::OnFrame() { SetText(specialMoveAbout, character->AboutSpecialMove()); }

// The name is put in whenever the popup opens, as another fighter may be the current one by then.
void CharacterInventoryNotEnoughSculpturesPopup::OnEnable() {
    text->text = LocalizationManager::FormatLocalizedValue(
        textLocalizedString, {CharacterInventory::Instance()->CurrentConfig->CharacterDisplayName()});
}

}  // namespace vorlan
