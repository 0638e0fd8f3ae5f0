/*
 * Shows what an item in the gear store is and how it looks, in a panel beside the tiles and in a
 * popup. Clicks, the tile under the keys and the slide show lead to UpdateDescriptionPopup, which
 * fills the panel and sets back the slide show's clock. The popup fills itself and, for a pack,
 * goes through the parts in a routine. Both use AboutText for the words and GearPreview for the
 * look.
 */
#include "menu/store/GearStoreMainManager.h"

#include "app/LocalizationManager.h"
#include "app/OptionalParts.h"
#include "app/Text.h"
#include "app/VorlanManager.h"
#include "engine/canvas/Canvas.h"
#include "engine/controls/EventSystem.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/FrameTime.h"
#include "engine/objects/Random.h"
#include "player/fighters/CharacterConfig.h"
#include "player/inventory/InventoryManager.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(
    GearStoreMainManager, Component, (itemDescriptionWrapper, itemName, itemDescription, itemType, preview), ())
VORLAN_COMPONENT(GearStoreManager, AbstractStoreUIManager, (gearStoreMainManager, slideShow), ())
VORLAN_COMPONENT(GearStoreCatalogItemPopup, StoreCatalogItemPopup,
    (mythologyInformation, specialMove, characters, animatedView, preview), ())

void GearPreview::Show(const CatalogItemWrapper& item) const {
    const CatalogItemCustomData& data = *item.CustomData;
    const CatalogItemType type = data.ItemType();
    const std::vector<sim::Characters> wearers = data.GetCharactersParsed(false);
    // Utilities, sculptures and items without wearers appear as a picture, as does everything
    // where no preview is set. The test for wearers also makes front() valid below.
    const bool isOnFighter =
        characterPreview && !wearers.empty() && type != CatalogItemType::Utility && type != CatalogItemType::Sculpture;
    SetShown(view, isOnFighter);
    SetShown(picture, !isOnFighter);
    if (!isOnFighter) return StoreManager::LoadImagesprite(item, picture.Get());
    const CharacterConfig* fighter = FighterFor(item);
    InventoryActiveCharacterGear look{.Character = fighter ? fighter->characterName : wearers.front()};
    // The look is a local one that starts with nothing but its character, so trying an item on
    // here doesn't equip it.
    UpdateGear(look, item.ItemId(), type, data.ColorPaletteIndex);
    CharacterPreviewUpdate update = Wearing(look);
    // Something worn on the back would be hidden from the front.
    update.showsBack = type == CatalogItemType::Back;
    characterPreview->UpdateCharacter(std::move(update), 0);
}

// Gives "A, B" for two fighters. One without a config is left out, and no stray comma remains, as
// the separator depends on what is already written.
static std::string NamesOf(const std::vector<sim::Characters>& characters) {
    std::string names;
    for (const sim::Characters character : characters) {
        const CharacterConfig* config = VorlanManager::GetCharacterConfig(character);
        if (config) names += (names.empty() ? "" : ", ") + config->CharacterDisplayName();
    }
    return names;
}

// Whose sculptures are in it, also beside other things.
static const CharacterConfig* WhoseSculpturesAreIn(const CatalogItemWrapper& item) {
    // The item itself counts first, then the first sculpture among the bundled items. Ids that the
    // catalogue doesn't know are passed over.
    if (item.CustomData->IsSculpture()) return item.CustomData->CharacterConfig();
    if (!item.catalogItem.Bundle) return nullptr;
    for (const std::string& id : item.catalogItem.Bundle->BundledItems) {
        const CatalogData::Item part = StoreManager::catalogData.Find(id);
        if (part && part->CustomData && part->CustomData->IsSculpture()) return part->CustomData->CharacterConfig();
    }
    return nullptr;
}

// Stricter than the function above: sculptures beside other things give null here, so UpdatePopup
// still treats such a bundle as a pack.
const CharacterConfig* SculptedIn(const CatalogItemWrapper& item) {
    return GetBundleContent(item).size() > 1 ? nullptr : WhoseSculpturesAreIn(item);
}

// Sculptures, colours and skins have no words of their own.
static std::string AboutText(const CatalogItemWrapper& item) {
    // The use of the sculptures goes first, then the item's own description, and last a general
    // text for its type with the wearers' names put in.
    const CharacterConfig* sculpted = WhoseSculpturesAreIn(item);
    if (const std::string use = sculpted ? sculpted->UseOfSculptures() : ""; !use.empty()) return use;
    const std::string own = item.Description();
    if (!own.empty()) return own;
    const std::string_view type = EnumName(item.CustomData->ItemType());
    return Format(LocalizationManager::GetLocalizedValueWithPrefix("store.about", type, ""),
        {NamesOf(item.CustomData->GetCharactersParsed(false))});
}

void GearStoreMainManager::SetVisibility(bool active) const { SetShown(itemDescriptionWrapper, active); }

void GearStoreMainManager::UpdateCharacterContent(const StoreItemWrapper& storeItem) {
    // OnTilesShown may have hidden the panel while there were no tiles.
    SetVisibility(true);
    const CatalogItemWrapper& item = *storeItem.CatalogItem;
    SetText(itemName, ToUpper(item.DisplayName()));
    if (const CatalogItemLevelConfig* level = item.LevelConfig(); level && itemName)
        itemName->colour = level->textColor;
    SetText(itemDescription, AboutText(item));
    const std::string_view type = EnumName(item.CustomData->ItemType());
    SetText(itemType, LocalizationManager::GetLocalizedValueWithPrefix(
                          "store.types", type, VorlanManager::CamelCaseToWhiteSpaces(type)));
    preview.Show(item);
}

void GearStoreManager::UpdateDescriptionPopup(const StoreItemWrapper& storeItem, bool programmatically) {
    AbstractStoreUIManager::UpdateDescriptionPopup(storeItem, programmatically);
    if (gearStoreMainManager) gearStoreMainManager->UpdateCharacterContent(storeItem);
    // Clicks and keys end up here too, so the slide show waits its full time after whatever was
    // looked at last.
    slideShow.lastSlideShowTime = Time().elapsed;
}

void GearStoreManager::OnEnable() {
    AbstractStoreUIManager::OnEnable();
    // Has to be set before Start, so that the slide show changes at the pace of the preview.
    if (gearStoreMainManager) slideShow.slideShowTimeInSeconds = gearStoreMainManager->preview.TimeForEach();
    slideShow.Start(*this, [this] { SelectRandomStoreItem(); });
}

// Null unless the selection is visible, sits on a tile, and that tile has an item. Callers can
// therefore use storeItem without another test.
static const StoreCatalogItem* TileUnderKeys() {
    const EventSystem& events = EventSystem::Current();
    const Selectable* selected = events.ShowsSelection() ? events.Selected() : nullptr;
    const auto* tile = selected ? selected->Object().GetComponent<StoreCatalogItem>() : nullptr;
    return tile && tile->storeItem ? tile : nullptr;
}

// What was looked at stays while something lies over the store.
void GearStoreManager::OnFrame() {
    // Moving the clock along in each covered frame means that the full time starts only once the
    // store is free again.
    if (!CanvasGroup::IsInteractable(Object())) slideShow.lastSlideShowTime = Time().elapsed;
    const StoreCatalogItem* tile = TileUnderKeys();
    // Without the comparison the panel and its preview would be filled anew in each frame while
    // the selection rests on a tile.
    if (tile && tile->storeItem->StoreItem.ItemId != storeItemConfigOpened)
        UpdateDescriptionPopup(*tile->storeItem, true);
}

void GearStoreManager::OnTilesShown() {
    if (gearStoreMainManager && items.empty()) gearStoreMainManager->SetVisibility(false);
}

void GearStoreManager::SelectRandomStoreItem() {
    // A tile chosen with the keys isn't taken away by the slide show.
    if (TileUnderKeys()) return;
    std::vector<Ref<StoreCatalogItem>> others = items;
    std::erase_if(others, [this](const Ref<StoreCatalogItem>& tile) {
        // Tiles in the list are expected to have an item. With three tiles and one of them open,
        // the choice is between two; with a single open tile nothing is left and nothing happens.
        return !tile || !tile->button || tile->storeItem->StoreItem.ItemId == storeItemConfigOpened;
    });
    if (!others.empty()) GetRandomElement(others)->button->InvokeOnClick();
}

void GearStoreCatalogItemPopup::UpdatePopup(const StoreItemWrapper& storeItem) {
    StoreCatalogItemPopup::UpdatePopup(storeItem);
    // The routine of the pack shown before never ends by itself and would go on writing over this
    // item.
    StopRoutine(showingParts);
    const CatalogData::Item& item = storeItem.CatalogItem;
    // A bundle of nothing but one fighter's sculptures isn't taken apart: it is shown whole, like
    // a single item.
    const bool isPack = item->catalogItem.Bundle && item->CustomData->IsBundlePack && !SculptedIn(*item);
    if (isPack) showingParts = StartRoutine(CRRoulateItems(item));
    else UpdateScreen(*item, *item);
}

// Clothes are of no use to somebody who doesn't have the fighter yet.
static bool IsForNobody(const CatalogItemCustomData& data, const std::vector<sim::Characters>& characters) {
    // One unlocked fighter among several is enough to make the item useful. A character without a
    // config counts as locked, and an empty list as nobody.
    return IsWorn(data) && std::ranges::none_of(characters, [](sim::Characters character) {
        const CharacterConfig* config = VorlanManager::GetCharacterConfig(character);
        return config && config->Unlocked();
    });
}

static const CharacterConfig* FighterIn(const CatalogItemWrapper& item) {
    return item.CustomData->IsCharacter() ? item.CustomData->CharacterConfig() : nullptr;
}

static std::string SpecialMoveOf(const CatalogItemWrapper& item) {
    const CharacterConfig* fighter = FighterIn(item);
    return fighter ? LocalizationManager::GetLocalizedValue("menu.fighter.special") + ": " +
                         fighter->CharacterSpecialMove() + "\n" + fighter->AboutSpecialMove()
                   : "";
}

// Of a pack the story of the fighter in it.
static std::string StoryOf(const CatalogItemWrapper& mainItem, const CatalogItemWrapper& shownItem) {
    // In a bundle the first fighter is sought who can equip what the first wearer of the shown
    // part wears. While Thor's skin from a pack with Thor is shown, this gives Thor's story.
    // Without such a fighter the text is empty and its label hidden.
    if (!mainItem.catalogItem.Bundle) return shownItem.Information();
    const auto characters = shownItem.CustomData->GetCharactersParsed(false);
    for (const std::string& id : mainItem.catalogItem.Bundle->BundledItems) {
        const CatalogData::Item part = StoreManager::catalogData.Find(id);
        const bool isFighter = part && part->CustomData && part->CustomData->IsCharacter() && !characters.empty();
        if (isFighter && part->CustomData->CanEquip(characters.front())) return part->Information();
    }
    return "";
}

// For whom it is, unless its name says so, or how else one gets it.
static std::string HintOf(const CatalogItemWrapper& mainItem, const CatalogItemWrapper& shownItem) {
    const std::vector<sim::Characters> wearers = shownItem.CustomData->GetCharactersParsed(false);
    // Comes first, so that clothes for locked fighters say so even when they would fit several.
    if (IsForNobody(*shownItem.CustomData, wearers))
        return LocalizationManager::FormatLocalizedValue("store.not_yours", {NamesOf(wearers)});
    const bool isWorn = IsWorn(*shownItem.CustomData);
    if (isWorn && shownItem.CustomData->Characters == CatalogItemCustomData::ALL_CHARACTERS)
        return LocalizationManager::GetLocalizedValue("store.fits_all");
    if (isWorn && wearers.size() > 1)
        return LocalizationManager::FormatLocalizedValue("store.fits", {NamesOf(wearers)});
    const CharacterConfig* fighter = FighterIn(mainItem);
    // Each condition that fails leaves a null for the next line: no fighter, one already unlocked,
    // no price or no sculpture all end in an empty hint. From there on a sculpture also proves
    // that fighter and unlocking are set.
    const auto* unlocking = fighter && !fighter->Unlocked() ? fighter->SculptureLevelUpPriceConfig() : nullptr;
    const auto sculpture = unlocking ? fighter->SculptureItem() : nullptr;
    if (!sculpture) return "";
    return fighter->HasEnoughSculpturesForUpgrade()
               ? fighter->UseOfSculptures()
               : LocalizationManager::FormatLocalizedValue(
                     "store.or_sculptures", {sculpture->InventoryAmount(), unlocking->SculpturesRequired});
}

// Description and special move come from the main item and stay the same while a pack goes through
// its parts. Story, hint and preview follow the shown part. A single item is passed as both.
void GearStoreCatalogItemPopup::UpdateScreen(const CatalogItemWrapper& mainItem, const CatalogItemWrapper& shownItem) {
    SetText(description, AboutText(mainItem));
    for (const auto& [label, text] : {std::pair(mythologyInformation, StoryOf(mainItem, shownItem)),
             {specialMove, SpecialMoveOf(mainItem)}, {characters, HintOf(mainItem, shownItem)}}) {
        SetShown(label, !text.empty());
        SetText(label, text);
    }
    preview.Show(shownItem);
}

// Takes the item by value, so the routine has its own hold on it across the waits, after
// UpdatePopup has returned.
Routine GearStoreCatalogItemPopup::CRRoulateItems(CatalogData::Item mainItem) {
    std::vector<CatalogData::Item> parts;
    for (const std::string& id : mainItem->catalogItem.Bundle->BundledItems) {
        const CatalogData::Item part = StoreManager::catalogData.Find(id);
        // A part listed twice in the bundle gets one turn, and ids without a usable catalogue
        // entry get none.
        if (part && part->CustomData && std::ranges::count(parts, part) == 0) parts.push_back(part);
    }
    if (parts.empty()) UpdateScreen(*mainItem, *mainItem);
    // Three parts appear as 0, 1, 2, 0 and so on until UpdatePopup stops the routine. Without
    // parts the pack itself was shown above, and the loop never starts.
    for (size_t i = 0; !parts.empty(); ++i) {
        UpdateScreen(*mainItem, *parts[i % parts.size()]);
        // The first part comes up together with the popup, so only the changes after it are
        // animated.
        if (i > 0 && animatedView) animatedView->OnShow();
        co_await Seconds(preview.TimeForEach());
    }
}

}  // namespace vorlan
