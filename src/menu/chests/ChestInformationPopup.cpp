/*
 * Shows what a chest may hold, whether it is for sale or already won. Both ways in go through
 * Show, which sets name, colours and picture and then has ShowContents called, at once if the
 * result tables are loaded or else when they arrive. ShowContents rebuilds two lists, one of what
 * is guaranteed and one of what can be drawn, with AddTable following tables into each other.
 * Tables that have nothing useful for the player are left out beforehand.
 */
#include "menu/chests/ChestInformationPopup.h"

#include "app/OptionalParts.h"
#include "app/Text.h"
#include "base/ToEnum.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/SceneObject.h"
#include "menu/store/AbstractStoreUIManager.h"
#include "player/fighters/CharacterConfig.h"
#include "player/store/StoreManager.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(ChestStoreInformationPopupItem, Component, (icon, amountText, rarityText, orTextElement, suffix), ())
VORLAN_COMPONENT(ChestInformationPopup, Component,
    (chestName, chestImage, itemRarityBackground, chestHeaderSprite, textElementToSyncWithColor, stackAmountText,
        guaranteedWrapper, canContainWrapper, nothingNew, sculptureItem, currencyItem, pricesWrapper,
        storeCatalogItemPrice, whenItOpens),
    ())

static std::string RangeText(int from, int to) {
    return from == to ? std::to_string(from) : std::to_string(from) + "-" + std::to_string(to);
}

static void Empty(const Ref<SceneObject>& list) {
    for (SceneObject* child : list->Children()) Destroy(child);
}

void ChestStoreInformationPopupItem::Initialise(const Ref<Sprite>& sprite, const std::string& amount) {
    Object().SetActive(true);
    icon->sprite = sprite;
    amountText->text = amount + suffix;
}

void ChestInformationPopup::ShowPopup(const StoreItemWrapper& item) {
    // Kept for OnBuyItem, which runs later, when a price has been chosen.
    storeItem = item;
    Show(item.CatalogItem);
    ShowPriceButtons(
        item, *pricesWrapper, *storeCatalogItemPrice, [this](const std::string& chosen) { OnBuyItem(chosen); });
}

void ChestInformationPopup::ShowWon(const CatalogData::Item& won, std::function<std::string()> tellWhenItOpens) {
    TellWhenItOpens = std::move(tellWhenItOpens);
    Show(won);
    // Fills in the time at once instead of a frame later. If the teller has nothing to say, this
    // also closes the popup again.
    OnFrame();
}

void ChestInformationPopup::OnFrame() {
    if (!TellWhenItOpens) return;
    SetText(whenItOpens, TellWhenItOpens());
    if (whenItOpens->text.empty()) Object().SetActive(false);
}

void ChestInformationPopup::Show(const CatalogData::Item& shown) {
    chest = shown;
    Object().SetActive(true);
    chestName->text = ToUpper(chest->DisplayName());
    // A chest without a configuration keeps the colours and the header that are there already.
    if (const auto* look = StoreManager::Instance()->GetChestConfiguration(chest->ItemId())) {
        chestName->colour = look->headerColor;
        for (const Ref<Label>& text : textElementToSyncWithColor) text->colour = look->textColor;
        if (chestHeaderSprite) chestHeaderSprite->sprite = look->headerSpriteLong;
    }
    StoreManager::LoadImagesprite(*chest, chestImage.Get());
    if (itemRarityBackground) itemRarityBackground->look = ToLower(EnumName(chest->CustomData->ItemLevel()));
    if (!StoreManager::RandomResultTables.empty()) return ShowContents();
    // The tables may come when the popup is gone or shows another chest; then there is nothing to
    // do.
    StoreManager::Instance()->LoadResultTables([self = Ref(this), shown] {
        if (self && self->chest == shown) self->ShowContents();
    });
}

void ChestInformationPopup::OnBuyItem(const std::string& currency) {
    if (StoreManager::ActiveStore) StoreManager::ActiveStore->OnPurchaseClick(*storeItem, currency);
}

// True if at least one node can still give the player something. A fighter's sculptures count only
// while he needs them; other items count, and so does a table that isn't loaded. A table without
// nodes has nothing useful. Tables mustn't lead back to themselves, or the recursion might not
// end.
static bool IsUseful(const accounts::RandomResultTableListing& table) {
    return std::ranges::any_of(table.Nodes, [](const accounts::ResultTableNode& node) {
        if (node.ResultItemType == accounts::ResultTableNodeType::TableId) {
            const auto found = StoreManager::RandomResultTables.find(node.ResultItem);
            return found == StoreManager::RandomResultTables.end() || IsUseful(found->second);
        }
        const CatalogData::Item item = StoreManager::catalogData.Find(node.ResultItem);
        const CharacterConfig* fighter =
            item && item->CustomData && item->CustomData->IsSculpture() ? item->CustomData->CharacterConfig() : nullptr;
        return !fighter || fighter->NeedsSculptures();
    });
}

// The service draws from the first table that has something useful in place of those that have nothing.
static std::vector<CatalogItemContainerResultTable> UsefulTables(const CatalogItemWrapper& chest) {
    std::vector<CatalogItemContainerResultTable> useful;
    int others = 0;
    for (const CatalogItemContainerResultTable& table : chest.ResultTables())
        if (IsUseful(table.ResultTable)) useful.push_back(table);
        else others += table.TimesInsideContainer;
    // If three tables are drawn 1, 2 and 1 times and the first has nothing useful, the second is
    // now drawn 3 times and the total stays 4. First means first in the chest's own order, so this
    // has to happen before ShowContents sorts them.
    if (!useful.empty()) useful.front().TimesInsideContainer += others;
    return useful;
}

void ChestInformationPopup::ShowContents() {
    Empty(guaranteedWrapper);
    Empty(canContainWrapper);
    // AddTable adds to this, so without the reset the chest shown before would count along.
    totalRandomResultTables = 0;
    std::vector<CatalogItemContainerResultTable> tables = UsefulTables(*chest);
    SetShown(nothingNew, tables.empty());
    std::ranges::sort(tables, {}, &CatalogItemContainerResultTable::Order);
    for (const CatalogItemContainerResultTable& table : tables) AddTable(table, guaranteedWrapper);
    for (const auto& coins : chest->CustomData->Container.Currencies) {
        // A currency without a configuration still gets its line, but no picture. Otherwise the
        // largest amount decides which picture it is.
        const CurrencyConfiguration* currency = StoreManager::CurrencyConfig(coins.Currency);
        Instantiate(*currencyItem, guaranteedWrapper.Get())
            .Initialise(currency ? currency->PictureOf(coins.To) : nullptr, RangeText(coins.From, coins.To));
    }
    const auto lines = canContainWrapper->GetComponentsInChildren<ChestStoreInformationPopupItem>(true);
    canContainWrapper->SetActive(!lines.empty());
    // Lines in this list are followed by an "or", so the last one has to lose it.
    if (!lines.empty() && lines.back()->orTextElement) lines.back()->orTextElement->Object().SetActive(false);
    stackAmountText->text = std::to_string(totalRandomResultTables) + "x";
}

// A table of one rarity is a line of its own; any other is a draw among what it leads to.
void ChestInformationPopup::AddTable(const CatalogItemContainerResultTable& table, const Ref<SceneObject>& list) {
    if (const auto rarity = StoreManager::LevelOfTable(table.ResultTable.TableId))
        return AddSculptures(*rarity, table.TimesInsideContainer, list);
    // Tables of one rarity have returned above, so they don't count in the "x" figure.
    totalRandomResultTables += table.TimesInsideContainer;
    std::vector<CatalogItemContainerResultTable> choices;
    for (const accounts::ResultTableNode& node : table.ResultTable.Nodes) {
        // Plain items get no line here, nor do tables that aren't loaded or have nothing useful.
        const auto found = StoreManager::RandomResultTables.find(node.ResultItem);
        if (node.ResultItemType == accounts::ResultTableNodeType::TableId &&
            found != StoreManager::RandomResultTables.end() && IsUseful(found->second))
            choices.push_back({1, found->second});
    }
    std::ranges::sort(choices, {}, &CatalogItemContainerResultTable::Order);
    // A choice isn't certain, so it goes to the second list even if the draw itself is guaranteed.
    for (const CatalogItemContainerResultTable& choice : choices) AddTable(choice, canContainWrapper);
}

void ChestInformationPopup::AddSculptures(CatalogItemLevel rarity, int times, const Ref<SceneObject>& list) {
    const auto& stacks = chest->CustomData->Container.Rarities;
    const auto stack = std::ranges::find_if(stacks, [=](const accounts::CatalogItemContainerRarityStack& each) {
        // A rarity that can't be read counts as Common.
        return ToEnum<CatalogItemLevel>(each.Rarity).value_or(CatalogItemLevel::Common) == rarity;
    });
    const CatalogItemLevelConfig* look = StoreManager::GetItemLevelConfig(rarity);
    if (stack == stacks.end() || !look) return;
    ChestStoreInformationPopupItem& line = Instantiate(*sculptureItem, list.Get());
    // The smallest amount decides on the picture: a stack of 1 to 3 drawn once shows a single
    // sculpture, while drawn twice it reads "2-6" and shows several.
    line.Initialise(stack->From * times < 2 ? look->singleSculptureChestImage : look->multiSculptureChestImage,
        RangeText(stack->From * times, stack->To * times));
    if (look->sculptureChestParticle) Instantiate(*look->sculptureChestParticle->object, &line.icon->Object());
    line.rarityText->text = RarityName(rarity);
    line.rarityText->colour = look->textChestPopupColor;
    SetShown(line.orTextElement, list == canContainWrapper);
    const auto* colours = StoreManager::Instance()->GetChestConfiguration(chest->ItemId());
    if (colours && line.orTextElement) line.orTextElement->colour = colours->textColor;
}

}  // namespace vorlan
