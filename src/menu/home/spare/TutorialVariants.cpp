/*
 * Narrows the tutorial's guidance from a kind of control to the one tile that a step means, by
 * comparing the step's arena, item or currency with what the tile shows. The base class asks WayIn
 * after its own checks of numbers, login and busy state, so a tile is judged here only in steps
 * that those let through. The inventory variant also acts on a press and passes the goal on to the
 * ready button.
 */
#include "menu/home/spare/TutorialVariants.h"

#include "app/Text.h"
#include "engine/objects/AuthoredType.h"
#include "menu/fighters/CharacterSelectScreenManager.h"
#include "player/account/CharacterResultWrapper.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(TutorialSelectableArena, TutorialSelectableElement, (), ())
VORLAN_COMPONENT(TutorialSelectableCharacterSelect, TutorialSelectableElement, (characterSelect), ())
VORLAN_COMPONENT(
    TutorialSelectableInventory, TutorialSelectableElement, (inventoryCharacterSelect, inventoryUIManager), ())
VORLAN_COMPONENT(TutorialSelectableStoreItem, TutorialSelectableElement, (storeCatalogItem), ())
VORLAN_COMPONENT(TutorialSelectableStoreItemPopup, TutorialSelectableElement, (catalogItemPrice), ())

template <class Part>
static const Part& NamedOrOwn(const Ref<Part>& named, const SceneObject& object) {
    // The named part goes first. Without one, the object itself must have it, as the result is
    // used unchecked.
    return named ? *named : *Ref(object.GetComponent<Part>());
}

TutorialSelectableElement::Way TutorialSelectableArena::WayIn(const TutorialUI& step) const {
    const TutorialInGame* match = step.tutorialInGameSettings.Get();
    // A match without a fixed arena leaves each tile open, but with no sign. Otherwise the tile's
    // object has to bear the arena's name, in upper or lower case.
    if (!match || match->arena.empty()) return Way::Open;
    return EqualsIgnoreCase(match->arena, Object().name) ? Way::Goal : Way::Closed;
}

static bool CanGrow(const CharacterConfig& fighter) {
    // A locked fighter isn't asked for data, and an unlocked one may still have none. Both count
    // as unable to grow.
    const auto data = fighter.Unlocked() ? fighter.TitleData(false) : nullptr;
    return data && (data->CharacterLevel.CanLevelUp() || fighter.TalentTreeHasTokensLeft());
}

TutorialSelectableElement::Way TutorialSelectableCharacterSelect::WayIn(const TutorialUI& step) const {
    const CharacterConfig* fighter = NamedOrOwn(characterSelect, Object()).CharacterConfig.Get();
    // Growing only admits a fighter. Whether he gets a sign is still up to the step's number.
    return fighter && CanGrow(*fighter) ? TutorialSelectableElement::WayIn(step) : Way::Closed;
}

bool TutorialSelectableInventory::IsMeantIn(const TutorialUI& step) const {
    // In other steps itemId may name something else than a fighter, so the result is checked
    // first.
    const bool isAboutFighters =
        step.result == TutorialUIStepResult::EquipItem || step.result == TutorialUIStepResult::PlayMatch;
    const CharacterConfig* fighter = NamedOrOwn(inventoryCharacterSelect, Object()).CharacterConfig.Get();
    return isAboutFighters && fighter && EqualsIgnoreCase(step.itemId, fighter->itemId);
}

TutorialSelectableElement::Way TutorialSelectableInventory::WayIn(const TutorialUI& step) const {
    return IsMeantIn(step) ? Way::Goal : Way::Closed;
}

void TutorialSelectableInventory::OnPressed(bool isOn) {
    // Goes first because it may complete the step. The step is read afterwards, so if equipping a
    // fighter leads to a match with him, the ready button becomes the goal of that new step.
    TutorialSelectableElement::OnPressed(isOn);
    const TutorialManager* tutorial = TutorialManager::Instance();
    const TutorialUI* step = tutorial ? tutorial->CurrentTutorialAsTutorialUI() : nullptr;
    TutorialSelectableElement* ready = ReadyButtonTutorialSelectableElement();
    if (step && ready && IsMeantIn(*step)) ready->PointHereIn(*step);
}

TutorialSelectableElement* TutorialSelectableInventory::ReadyButtonTutorialSelectableElement() const {
    const InventoryUIManager* fighters = inventoryUIManager.Get();
    if (!fighters) fighters = Object().GetComponentInParents<InventoryUIManager>();
    const SceneObject* ready = fighters ? fighters->characterSelectScreen->readyButton.Get() : nullptr;
    return ready ? ready->GetComponent<TutorialSelectableElement>() : nullptr;
}

TutorialSelectableElement::Way TutorialSelectableStoreItem::WayIn(const TutorialUI& step) const {
    // A tile without an item is closed.
    const auto& item = NamedOrOwn(storeCatalogItem, Object()).storeItem;
    const bool isMeant =
        step.result == TutorialUIStepResult::BuyItem && item && EqualsIgnoreCase(step.itemId, item->StoreItem.ItemId);
    return isMeant ? Way::Goal : Way::Closed;
}

static bool IsIn(VorlanCurrencies currency, const std::string& text) {
    return EqualsIgnoreCase(EnumName(currency), text);
}

TutorialSelectableElement::Way TutorialSelectableStoreItemPopup::WayIn(const TutorialUI& step) const {
    const auto* popup = Object().GetComponentInParents<StoreCatalogItemPopup>();
    if (step.result != TutorialUIStepResult::BuyItem || !popup || !popup->StoreItem) return Way::Closed;
    if (catalogItemPrice) {
        const std::string& currency = catalogItemPrice->Currency();
        const bool isCoins = IsIn(VorlanCurrencies::SC, currency) || IsIn(VorlanCurrencies::QC, currency);
        // Prices in neither SC nor QC follow the step's number alone, whatever the item.
        if (!isCoins) return TutorialSelectableElement::WayIn(step);
        // If the step asks for QC, the SC price of the same item closes and the QC price goes on
        // to the comparison of items.
        if (!IsIn(step.currencyToBuyWith, currency)) return Way::Closed;
    }
    return popup->StoreItem->StoreItem.ItemId == step.itemId ? Way::Goal : Way::Closed;
}

}  // namespace vorlan
