#pragma once

#include "engine/canvas/Label.h"
#include "match/view/CharacterPreviewController.h"
#include "menu/store/AbstractStoreUIManager.h"
#include "menu/store/StoreCatalogItem.h"
#include "ui/AnimatedView.h"
#include "ui/SlideShowController.h"

namespace vorlan {

// Whose sculptures these are, one or a pack of them. None for anything else.
const CharacterConfig* SculptedIn(const CatalogItemWrapper& item);

// Where an item is looked at: on a fighter who turns, or as a picture if it is nothing that one could show.
struct GearPreview {
    Ref<CharacterPreviewController> characterPreview;
    Ref<SceneObject> view;  // of that fighter
    Ref<Image> picture;

    void Show(const CatalogItemWrapper& item) const;
    float TimeForEach() const { return characterPreview ? characterPreview->FullRotationInTime() : 10; }  // seconds
};
VORLAN_DESCRIBE(GearPreview, (), (characterPreview, view, picture))

// Beside the tiles of all stores for fighters and what they wear: the item that is looked at, on a fighter who turns.
class GearStoreMainManager : public Component {
public:
    Ref<SceneObject> itemDescriptionWrapper;
    Ref<Label> itemName;
    Ref<Label> itemDescription;
    Ref<Label> itemType;
    GearPreview preview;

    void SetVisibility(bool active) const;
    void UpdateCharacterContent(const StoreItemWrapper& storeItem);
};

// One of these stores. It shows the item that keys have come to; as long as nobody chooses, all in turn.
class GearStoreManager : public AbstractStoreUIManager {
public:
    Ref<GearStoreMainManager> gearStoreMainManager;
    SlideShowController slideShow;

    void UpdateDescriptionPopup(const StoreItemWrapper& storeItem, bool programmatically) override;

protected:
    void OnEnable() override;
    void OnFrame() override;
    void OnTilesShown() override;

private:
    void SelectRandomStoreItem();
};

// Tells all about one of these items. The parts of a pack show themselves one after another.
class GearStoreCatalogItemPopup : public StoreCatalogItemPopup {
public:
    Ref<Label> mythologyInformation;
    Ref<Label> specialMove;
    Ref<Label> characters;           // who can wear it
    Ref<AnimatedView> animatedView;  // plays for each part of a pack
    GearPreview preview;

    void UpdatePopup(const StoreItemWrapper& storeItem) override;

private:
    void UpdateScreen(const CatalogItemWrapper& mainItem, const CatalogItemWrapper& shownItem);
    Routine CRRoulateItems(CatalogData::Item mainItem);

    RoutineHandle showingParts;
};

}  // namespace vorlan
