/*
 * Edits the item rules of a room in a popup and later writes them into the match configuration.
 * The room's properties are the source: Settings reads them, OnEnable copies them into the
 * controls, and OnApply writes the controls back. Until then clicks change just the previews, so
 * ConfigureItemConfig sees what was applied and not what is still being tried out.
 */
#include "menu/room/RoomItemManager.h"

#include "app/LocalizationManager.h"
#include "app/Text.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "player/rooms/GamePreferences.h"
#include "player/rooms/PhotonExtensionMethods.h"
#include "sim/combat/ItemConfiguration.h"

#include <algorithm>

namespace vorlan {

using namespace PhotonExtensionMethods;

VORLAN_COMPONENT(
    RoomItemPreview, Component, (itemName, itemPreview, backgroundImage, itemPreviewButton, borderActive), ())
VORLAN_COMPONENT(RoomItemManager, Component,
    (itemsEnabled, itemsWrapper, itemPreview, looks, itemsEnabledToggle, spawnFrequency, applyButton),
    (OnEnabledChanged, OnApply))

static const std::vector<sim::ItemSpawnFrequencyBracket>& Brackets() {
    return VorlanManager::Instance()->ItemConfiguration.Instance()->SpawnFrequencyBrackets;
}

RoomItemSettings RoomItemManager::Settings() const {
    const Room* room = Realtime().CurrentRoom();
    // Without a room or a stored record the defaults of RoomItemSettings hold. Whatever the room
    // says, itemsEnabled can only switch items off, never on.
    auto settings = room ? TryGetRecord<RoomItemSettings>(room->Properties, RoomKeys::Items) : std::nullopt;
    if (!settings) settings.emplace();
    settings->enabled &= itemsEnabled;
    return *settings;
}

void RoomItemManager::CreateParts() {
    for (const sim::ItemSpecLink& item : VorlanManager::Instance()->Items) CreatePreview(item);
    std::vector<DropdownOption> names;
    for (const sim::ItemSpawnFrequencyBracket& bracket : Brackets()) names.push_back({bracket.name, {}});
    spawnFrequency->SetOptions(names);
}

void RoomItemManager::ShowRoom(bool isHost) {
    // A host who could change things before and still can keeps his unapplied choices when the
    // room updates. In the other cases an open popup is filled again, so a guest follows the host,
    // and a host who has lost the right sees the room's values.
    const bool hadChoice = std::exchange(mayChange, isHost);
    if (Object().IsActiveInHierarchy() && !(hadChoice && mayChange)) OnEnable();
}

// Closing it forgets what wasn't applied.
void RoomItemManager::OnEnable() {
    if (!Realtime().InRoom()) return;
    if (items.empty() && itemsEnabled) CreateParts();
    const RoomItemSettings settings = Settings();
    itemsEnabledToggle->SetIsOn(settings.enabled, false);
    itemsEnabledToggle->interactable = mayChange;
    const auto bracket =
        std::ranges::find(Brackets(), settings.itemSpawnFrequency, &sim::ItemSpawnFrequencyBracket::Frequency);
    // A frequency that matches no bracket leaves the dropdown where it was.
    if (bracket != Brackets().end()) spawnFrequency->dropdown->SetValue(int(bracket - Brackets().begin()), false);
    spawnFrequency->dropdown->interactable = mayChange;
    applyButton->interactable = mayChange;
    for (const auto& item : items) {
        item->itemName->text =
            LocalizationManager::GetLocalizedValue("menu.room.items.names." + item->guid, item->guid);
        item->itemEnabled = std::ranges::count(settings.disabledItemGuids, item->guid) == 0;
        item->itemPreviewButton->interactable = mayChange;
    }
    ShowPreviews();
}

void RoomItemManager::CreatePreview(const sim::ItemSpecLink& item) {
    RoomItemPreview& preview = Instantiate(*itemPreview, itemsWrapper.Get());
    preview.guid = item.Guid;
    preview.Object().name = item.Guid;
    preview.Object().SetActive(true);
    if (const auto look = looks.find(item.Guid); look != looks.end()) {
        preview.itemPreview->sprite = look->second.preview;
        preview.backgroundImage->look = ToLower(EnumName(look->second.itemLevel));
    }
    items.emplace_back(preview);
    // The handler holds a reference to the preview itself, so the copies have to live as long as
    // the subscriptions in clicks.
    clicks.push_back(preview.itemPreviewButton->onClick.Add([this, &preview] { OnPreviewClicked(preview); }));
}

void RoomItemManager::OnPreviewClicked(RoomItemPreview& preview) {
    if (!itemsEnabledToggle->isOn) return;
    preview.itemEnabled = !preview.itemEnabled;
    ShowPreviews();
}

void RoomItemManager::ShowPreviews() {
    // The main toggle hides the borders but leaves each itemEnabled as it is. Switched off and on
    // again, it brings back the same selection.
    for (const auto& item : items) item->borderActive->SetActive(itemsEnabledToggle->isOn && item->itemEnabled);
}

void RoomItemManager::OnApply() {
    if (!mayChange) return;
    RoomItemSettings settings{.enabled = itemsEnabled && itemsEnabledToggle->isOn,
        .itemSpawnFrequency = Brackets().at(size_t(spawnFrequency->dropdown->value)).Frequency};
    // The exclusions are stored even while items are off, so they are still there once somebody
    // enables items again.
    for (const auto& item : items)
        if (!item->itemEnabled) settings.disabledItemGuids.push_back(item->guid);
    SaveItemSettings(settings);
    Realtime().SetRoomProperties({{RoomKeys::Items, AsJson(settings)}});
    Object().SetActive(false);
}

void RoomItemManager::ConfigureItemConfig(sim::GameConfig& config) const {
    const RoomItemSettings settings = Settings();
    config.ItemSpawnFrequency = settings.itemSpawnFrequency;
    // Items are appended to the list the configuration already has. With items disabled none is
    // added, though the frequency is set all the same.
    for (const sim::ItemSpecLink& item : VorlanManager::Instance()->Items)
        if (settings.enabled && std::ranges::count(settings.disabledItemGuids, item.Guid) == 0)
            config.EnabledItems.push_back(item);
}

}  // namespace vorlan
