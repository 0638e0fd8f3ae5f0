#pragma once

#include "menu/fighters/InventoryCharacterSelect.h"
#include "menu/fighters/InventoryUIManager.h"
#include "menu/home/TutorialSelectableElement.h"
#include "menu/store/StoreCatalogItem.h"

// On the tiles of single screens, for lessons that buy, equip or level up. Each knows which tile a step is about, so that
// one element in the tile's template guides all of them. What stands on the same object needn't be named.
namespace vorlan {

// The arena in which the step's match is played.
class TutorialSelectableArena : public TutorialSelectableElement {
protected:
    Way WayIn(const TutorialUI& step) const override;
    // A press takes it, also when it is marked already.
    bool HasDoneItWhileOn() const override { return false; }
    void OnPressed(bool) override { TutorialSelectableElement::OnPressed(true); }
};

// Fighters who can grow.
class TutorialSelectableCharacterSelect : public TutorialSelectableElement {
public:
    Ref<InventoryCharacterSelect> characterSelect;

protected:
    Way WayIn(const TutorialUI& step) const override;
    bool HasDoneItWhileOn() const override { return false; }  // whoever is marked hasn't grown by that
};

// The fighter whom the step is about. A press on him points at the button that takes him.
class TutorialSelectableInventory : public TutorialSelectableElement {
public:
    Ref<InventoryCharacterSelect> inventoryCharacterSelect;
    Ref<InventoryUIManager> inventoryUIManager;  // else the nearest above

    TutorialSelectableElement* ReadyButtonTutorialSelectableElement() const;

protected:
    Way WayIn(const TutorialUI& step) const override;
    void OnPressed(bool isOn) override;

private:
    bool IsMeantIn(const TutorialUI& step) const;
};

// The item to buy.
class TutorialSelectableStoreItem : public TutorialSelectableElement {
public:
    Ref<StoreCatalogItem> storeCatalogItem;

protected:
    Way WayIn(const TutorialUI& step) const override;
};

// The same in its popup. On a price it also has to be in the right currency.
class TutorialSelectableStoreItemPopup : public TutorialSelectableElement {
public:
    Ref<StoreCatalogItemPrice> catalogItemPrice;

protected:
    Way WayIn(const TutorialUI& step) const override;
};

}  // namespace vorlan
