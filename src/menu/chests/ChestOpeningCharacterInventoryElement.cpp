/*
 * Fills the fighter's element with his stars, his progress towards the next one and the sculptures
 * held. Initialise draws at once from what is at hand, then asks for the character's data and
 * draws again when the answer comes. Both passes go through ShowProgress, which reads its numbers
 * anew from CharacterConfig.
 */
#include "menu/chests/ChestOpeningCharacterInventoryElement.h"

#include "app/Numbers.h"
#include "app/OptionalParts.h"
#include "engine/objects/AuthoredType.h"
#include "player/account/CharacterResultWrapper.h"
#include "player/catalogue/CatalogItemWrapper.h"

namespace vorlan {

VORLAN_COMPONENT(ChestOpeningCharacterInventoryElement, CharacterInventoryElement, (sculptureAmount, sculptureUse), ())

// What the device remembers is shown until the service has told.
void ChestOpeningCharacterInventoryElement::Initialise(vorlan::CharacterConfig& config, int bundleAmount) {
    CharacterInventoryElement::Initialise(config);
    ShowProgress(bundleAmount);
    const auto owned = config.CharacterInstance();
    if (!owned->CharacterResult) return;
    owned->GetCharacterData(
        [self = Ref(this), shown = Ref(config), bundleAmount](PlayFabResultType answer) {
            // By the time of the answer the element may be destroyed or filled for another
            // fighter, whose numbers must not be overwritten.
            if (answer != PlayFabResultType::Error && self && self->CharacterConfig == shown)
                self->ShowProgress(bundleAmount);
        },
        true);
}

void ChestOpeningCharacterInventoryElement::ShowProgress(int bundleAmount) {
    const auto owned = CharacterConfig->CharacterInstance();
    const int stars = owned->CharacterResult ? owned->TitleData.CharacterLevel.Stars : 0;
    if (characterLevel) characterLevel->UpdateStars(*CharacterConfig, stars, false);
    SetSliderValueAndSculptureImage(*CharacterConfig, stars, bundleAmount);
    const CharacterSculpturePriceConfig* next = CharacterConfig->SculptureLevelUpPriceConfig();
    const auto sculpture = CharacterConfig->SculptureItem();
    // Without an inventory entry for the sculpture, the bundle itself is what gets counted.
    const std::string held = InThousands(sculpture ? sculpture->InventoryAmount() : bundleAmount);
    SetText(sculptureAmount, next ? held + " / " + InThousands(next->SculpturesRequired) : held);
    SetText(sculptureUse, CharacterConfig->UseOfSculptures());
}

}  // namespace vorlan
