/*
 * Draws a fighter's card from values that others hand in. Most setters change the picture at once,
 * while damage and special charge also leave a state behind that OnFrame turns into movement and
 * flashing. Lives and knock-outs share one row of icons, copied from hidden templates; the row
 * grows when needed and shrinks only through EmptyLives. The icons take their colours from the
 * stored team, so UpdateAffectedAssets has to come before SetLives or SetKnockouts.
 */
#include "hud/PortraitView.h"

#include "app/LocalizationManager.h"
#include "app/Numbers.h"
#include "app/OptionalParts.h"
#include "app/Text.h"
#include "engine/objects/AssetLibrary.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/FrameTime.h"
#include "engine/objects/Rectangle.h"
#include "hud/CharacterPortrait.h"
#include "sim/frame/PlayerConfig.h"

#include <algorithm>
#include <cmath>

namespace vorlan {

VORLAN_COMPONENT(PortraitView, Component,
    (portrait, lifesWrapper, lifeImage, knockoutImage, lostLifeColor, lifeStep, lifesInColumn, playerName,
        localPlayerColor, localPlayerMark, damage, damageText, onGameOverColor, arrowImage, specialCharge,
        specialChargeBar, colorAffectedImages, colorAffectedTextElements, empowermentsWrapper, empowermentElement,
        damageSize, damageJump),
    ())

void PortraitView::OnCreate() {
    colorChanger = Object().GetComponent<ColorChanger>();
    // The templates themselves stay hidden; AddToRow switches each copy on.
    SetShown(lifeImage, false);
    SetShown(knockoutImage, false);
    // OnFrame overwrites the bar's colour in every frame, so the authored one is kept here to
    // return to.
    if (specialChargeBar) chargeColour = specialChargeBar->colour;
}

// Between 0 and 1, several times a second.
static float Flash(double seconds) { return 0.5f + 0.5f * float(std::sin(seconds * 14)); }

void PortraitView::OnFrame() {
    // Falls by 4 a second, so the leap after a hit is over in a quarter of a second.
    hurt = std::max(hurt - Time().delta * 4, 0.0f);
    constexpr int Dangerous = 100;  // from here on the next heavy blow may be the last
    // Half the time makes the number throb at half the pace of the charge bar, by up to 4 in size.
    const float throb = shownDamage >= Dangerous ? 4 * Flash(Time().elapsed / 2) : 0;
    // Growth stops at 150 damage. With the default sizes, 120 damage right after a hit gives 54 +
    // 6 + 10 = 70, and the throb adds 0 to 4.
    if (damageText)
        damageText->size = damageSize + float(std::min(shownDamage, 150)) * 0.05f + hurt * damageJump + throb;
    if (specialChargeBar)
        specialChargeBar->colour =
            isCharged ? glm::mix(chargeColour, glm::vec4(1), Flash(Time().elapsed)) : chargeColour;
}

void PortraitView::AddToRow(const Graphic& image) {
    auto& icon = Instantiate(image, lifesWrapper.Get());
    // The number of icons before this one is added is its place, so it has to be read before the
    // icon joins the list.
    const int place = int(lifeIcons.size());
    // Whole-number division picks the column and the remainder the row in it, so lifesInColumn
    // must not be 0. By default place 4 is column 1, row 1, which moves the copy by 3.7 - 17 =
    // -13.3 across and 17 along y from where the template stands.
    const auto column = float(place / lifesInColumn), row = float(place % lifesInColumn);
    icon.Object().GetRectangle()->anchoredPosition +=
        glm::vec3(row * lifeStep.x - column * lifeStep.y, row * lifeStep.y, 0);
    icon.Object().SetActive(true);
    lifeIcons.emplace_back(icon);
}

// Each further column of it takes some of the place of what stands beside it.
void PortraitView::MakeRoomForRow() {
    constexpr float Share = 0.18f;
    // With three to a column, 3 icons give 0 further columns and full size, 4 give 1 and a scale
    // of 0.82, and 7 give 2 and 0.64. An empty row also gives 0, as -1 / 3 is cut to 0.
    const int further = (int(lifeIcons.size()) - 1) / lifesInColumn;
    for (const Ref<SceneObject>& beside : {damage, specialCharge})
        if (beside) beside->transform.SetLocalScale(glm::vec3(1 - Share * float(further)));
}

// With 2 lives left of 3 the row has three places, the last in the lost colour. More lives than at
// the start add places.
void PortraitView::SetLives(int lives, int atStart) { ShowRow(lives, std::max(lives, atStart), lifeImage); }
void PortraitView::SetKnockouts(int count) { ShowRow(count, count, knockoutImage); }

// Only missing icons are copied, and those already there keep their shape, so a change between
// lives and knock-outs needs EmptyLives first. All icons are coloured anew each time, so a lost
// life can also come back.
void PortraitView::ShowRow(int count, int places, const Ref<Graphic>& image) {
    if (!lifesWrapper || !image) return;
    while (int(lifeIcons.size()) < places) AddToRow(*image);
    MakeRoomForRow();
    for (int i = 0; i < int(lifeIcons.size()); ++i) {
        Graphic& icon = *lifeIcons[size_t(i)];
        icon.colour = i < count ? teamConfig.inGameStocksColor : lostLifeColor;
        // A plate has a second colour at its lower edge, which has to change along with the first.
        if (auto* plate = dynamic_cast<Plate*>(&icon))
            plate->bottomColour = i < count ? teamConfig.color : lostLifeColor;
    }
}

// The copies are destroyed before the list forgets them; the next row then starts at place 0
// again.
void PortraitView::EmptyLives() {
    for (const Ref<Graphic>& icon : lifeIcons) Destroy(&icon->Object());
    lifeIcons.clear();
}

void PortraitView::SetDamage(float value) {
    const int whole = WholeDamage(value);
    // Only a rise of the whole number makes it leap. A return to 0 or a change too small to show
    // doesn't.
    if (whole > shownDamage) hurt = 1;
    shownDamage = whole;
    SetText(damageText, std::to_string(whole));
    if (colorChanger) colorChanger->UpdateColor(whole);
}

void PortraitView::SetPortraitSprite(Sprite* picture) {
    if (portrait) portrait->sprite = picture;
}

void PortraitView::SetPlayerName(const std::string& name) { SetText(playerName, ToUpper(name)); }

void PortraitView::SetLocalPlayer(bool isLocal) {
    if (playerName) playerName->colour = isLocal ? localPlayerColor : glm::vec4(1);
    SetShown(localPlayerMark, isLocal);
}

void PortraitView::SetGameOver(bool isGameOver) {
    if (portrait) portrait->colour = isGameOver ? onGameOverColor : glm::vec4(1);
    SetShown(damage, !isGameOver);
}

void Tint(Graphic& graphic, glm::vec4 colour) {
    if (auto* plate = dynamic_cast<Plate*>(&graphic)) {
        // Must be read before the new colour is set. If the brightest channel is 0.8 above and 0.4
        // below, the shade is 0.5, and a new colour of (1, 0.6, 0.2) gets a lower edge of (0.5,
        // 0.3, 0.1). The floor of 0.01 prevents a division by zero on black.
        const float before = std::max({plate->colour.r, plate->colour.g, plate->colour.b, 0.01f});
        const float shade = std::max({plate->bottomColour.r, plate->bottomColour.g, plate->bottomColour.b}) / before;
        plate->bottomColour = glm::vec4(glm::vec3(colour) * shade, colour.a);
    }
    graphic.colour = colour;
}

void PortraitView::UpdateAffectedAssets(const TeamConfiguration& team) {
    // Kept for ShowRow. Icons that are already in the row change colour only when it is next
    // shown.
    teamConfig = team;
    for (const Ref<Graphic>& image : colorAffectedImages)
        if (image) Tint(*image, team.color);
    for (const Ref<Label>& text : colorAffectedTextElements)
        if (text) text->colour = team.color;
}

void PortraitView::SpecialAbilityEnabled(bool value) { SetShown(specialCharge, value); }

void PortraitView::SetSpecialAbilityValue(float value, float maxValue) {
    // A maximum of 0 would divide by zero, so the bar then keeps its filling and doesn't count as
    // charged. 30 of 40 fills it to 0.75.
    if (specialChargeBar && maxValue > 0) specialChargeBar->fillAmount = std::clamp(value / maxValue, 0.0f, 1.0f);
    isCharged = maxValue > 0 && value >= maxValue;
}

void PortraitView::SetPowers(const sim::PlayerEmpowerments& powers) {
    // All elements are built anew on each call, so an animation running on an old one ends with
    // it.
    for (const auto& [type, element] : empowerments) Destroy(&element->Object());
    empowerments.clear();
    if (!empowermentsWrapper || !empowermentElement) return;
    struct {
        sim::TalentTreeGroupType type;
        int count;
        std::string name;
    } const all[] = {{sim::TalentTreeGroupType::Agility, powers.Agility, "agility"},
        {sim::TalentTreeGroupType::Attack, powers.Attack, "attack"},
        {sim::TalentTreeGroupType::Defence, powers.Defence, "defence"}};
    for (const auto& power : all) {
        // A power gets one element however high its count is.
        if (power.count <= 0) continue;
        auto& element = Instantiate(*empowermentElement, empowermentsWrapper.Get());
        // The one name serves for both the picture and the text, so a new power needs a sprite
        // under hud/ and an entry under match.powers.
        element.icon->sprite = AssetLibrary::Current().Load<Sprite>("hud/" + power.name);
        element.word->text = ToUpper(LocalizationManager::GetLocalizedValue("match.powers." + power.name));
        empowerments[power.type] = element;
    }
}

void PortraitView::PlayEmpowermentShowAnimation(sim::TalentTreeGroupType type) {
    // Does nothing for a power without an element, so SetPowers has to have shown it before.
    if (auto found = empowerments.find(type); found != empowerments.end()) found->second->PlayStartAnimation();
}

void PortraitView::PlayEmpowermentHideAnimation(sim::TalentTreeGroupType type) {
    if (auto found = empowerments.find(type); found != empowerments.end()) found->second->PlayStopAnimation();
}

}  // namespace vorlan
