/*
 * Draws one fighter's card from values that others push in: lives, damage, name, picture, team
 * colours and special charge. Setters change the parts at once, and only the size of the damage
 * number is worked out per frame. UpdateAffectedAssets has to come before SetLives, because new
 * life icons take their colours from the stored team.
 */
#include "match/view/hud/PortraitView.h"

#include "engine/objects/AuthoredType.h"
#include "engine/objects/FrameTime.h"
#include "engine/objects/Rectangle.h"

#include <algorithm>
#include <cmath>

namespace vorlan {

VORLAN_COMPONENT(PortraitView, Component,
    (portrait, lifesWrapper, lifeImage, lifeStep, lifesInColumn, playerName, damage, damageText, onGameOverColor,
        specialCharge, specialChargeBar, colorAffectedImages, colorAffectedTextElements, damageSize, damageJump),
    ())

void PortraitView::OnCreate() {
    colorChanger = Object().GetComponent<ColorChanger>();
    // The authored icon is only a pattern and stays hidden; SetLives switches on its copies.
    if (lifeImage) lifeImage->Object().SetActive(false);
}

void PortraitView::OnFrame() {
    // A leap dies away in a quarter of a second.
    hurt = std::max(hurt - Time().delta * 4, 0.0f);
    // With the default sizes, 100 damage right at a hit gives 54 + 5 + 10 = 69. Growth ends at 150
    // damage, which adds 7.5.
    if (damageText) damageText->size = damageSize + float(std::min(shownDamage, 150)) * 0.05f + hurt * damageJump;
}

void PortraitView::SetLives(int lives, int childCount) {
    if (!lifesWrapper || !lifeImage) return;
    // Only the difference is made or destroyed, so icons that stay keep their place and colour.
    for (; childCount < lives; ++childCount) {
        SceneObject& icon = Instantiate(lifeImage->Object(), lifesWrapper.Get());
        auto& image = *icon.GetComponent<Graphic>();
        image.colour = teamConfig.inGameStocksColor;
        if (auto* plate = dynamic_cast<Plate*>(&image)) plate->bottomColour = teamConfig.color;
        // Counted from the pattern's own place. With 3 in a column and the default step, icon 4
        // has column 1 and row 1 and moves by 3.7 - 17 = -13.3 across and 17 along y.
        // lifesInColumn must not be 0.
        const auto column = float(childCount / lifesInColumn), row = float(childCount % lifesInColumn);
        icon.GetRectangle()->anchoredPosition += glm::vec3(row * lifeStep.x - column * lifeStep.y, row * lifeStep.y, 0);
        icon.SetActive(true);
        lifeIcons.push_back(icon);
    }
    for (; childCount > lives && !lifeIcons.empty(); --childCount) {
        Destroy(lifeIcons.back().Get());
        lifeIcons.pop_back();
    }
}

void PortraitView::SetDamage(float value) {
    // Rounded up, so that the smallest damage already shows as 1.
    const int whole = int(std::ceil(value));
    // Only a rise makes the number leap. A fall, as after a lost life, just lowers the mark for
    // the next hit.
    if (whole > shownDamage) hurt = 1;
    shownDamage = whole;
    if (damageText) damageText->text = std::to_string(whole);
    if (colorChanger) colorChanger->UpdateColor(whole);
}

void PortraitView::SetPortraitSprite(Sprite* picture) {
    if (portrait) portrait->sprite = picture;
}

void PortraitView::SetPlayerName(std::string name) {
    for (char& letter : name)
        if (letter >= 'a' && letter <= 'z') letter += 'A' - 'a';  // easier to read that small
    if (playerName) playerName->text = std::move(name);
}

void PortraitView::SetGameOver(bool isGameOver) {
    if (portrait) portrait->colour = isGameOver ? onGameOverColor : glm::vec4(1);
    if (damage) damage->SetActive(!isGameOver);
}

// Keeps how much darker a plate is at its lower edge.
static void Tint(Graphic& graphic, glm::vec4 colour) {
    if (auto* plate = dynamic_cast<Plate*>(&graphic)) {
        const float before = std::max({plate->colour.r, plate->colour.g, plate->colour.b, 0.01f});
        // Measured before the colour is replaced below. A plate with 0.8 above and 0.4 below has a
        // shade of 0.5, so a new red of 1 gets 0.5 at the lower edge. The floor of 0.01 keeps a
        // black plate from dividing by 0.
        const float shade = std::max({plate->bottomColour.r, plate->bottomColour.g, plate->bottomColour.b}) / before;
        plate->bottomColour = glm::vec4(glm::vec3(colour) * shade, colour.a);
    }
    graphic.colour = colour;
}

void PortraitView::UpdateAffectedAssets(const TeamConfiguration& team) {
    teamConfig = team;
    for (const Ref<Graphic>& image : colorAffectedImages)
        if (image) Tint(*image, team.color);
    for (const Ref<Label>& text : colorAffectedTextElements)
        if (text) text->colour = team.color;
}

void PortraitView::SpecialAbilityEnabled(bool value) {
    if (specialCharge && specialCharge->IsActive() != value) specialCharge->SetActive(value);
}

void PortraitView::SetSpecialAbilityValue(float value, float maxValue) {
    // A maximum of 0 leaves the bar as it was instead of dividing by it.
    if (specialChargeBar && maxValue > 0) specialChargeBar->fillAmount = std::clamp(value / maxValue, 0.0f, 1.0f);
}

}  // namespace vorlan
