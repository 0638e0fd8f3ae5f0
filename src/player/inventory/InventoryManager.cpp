/*
 * Keeps the player's chosen fighter and the looks of his fighters, both stored on the device.
 * Looks are read at creation and again when the account changes, and Wear writes them back as a
 * whole. The store may name things that the player no longer has, so SelectedCharacter and
 * GetCharacterGear check ownership at each question and fall back without changing what is stored.
 * OnSelectedCharacterChanged is called once the new state is in place.
 */
#include "player/inventory/InventoryManager.h"

#include "app/AssetBundleManager.h"
#include "app/SplashScreenManager.h"
#include "app/TutorialProgress.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "engine/platform/StoredRecord.h"
#include "player/account/PlayFabManager.h"
#include "player/fighters/CharacterConfig.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(InventoryManager, Component, (debug, dontDestroyOnLoad, defaultCharacter), ())

void InventoryManager::OnCreate() {
    InstanceComponent::OnCreate();
    ReadGear();
    // A second instance stops here, or the content event would start the loading once more.
    if (Instance() != this) return;
    contentOpened = SplashScreenManager::OnAssetsFinished.Add([this] {
        if (!AssetBundleManager::Instance()->LoadTutorialScene()) StartRoutine(CRLoadSelectedCharacter());
    });
}

void InventoryManager::OnStart() {
    PlayFabManager* backend = PlayFabManager::Instance();
    if (!backend) return;
    playerChanged = backend->OnAccountChanged.Add([this] {
        // The looks are read before the call, so that listeners find the new ones.
        ReadGear();
        OnSelectedCharacterChanged.Call();
    });
}

// Home opens with him: he is read while the splash screen is still up, and nobody waits for him.
Routine InventoryManager::CRLoadSelectedCharacter() {
    const InventoryActiveCharacterGear gear = SelectedCharacterGear();
    const CharacterConfig* config = VorlanManager::GetCharacterConfig(gear.Character);
    const std::optional<int> skinIndex = SkinIndexOf(gear);
    const CharacterSkinConfig* skin = config && skinIndex ? config->GetSkin(*skinIndex) : nullptr;
    co_await AssetBundleManager::Instance()->CRLoadCharacter(gear.Character, skin ? skin->name : "");
}

void InventoryManager::ReadGear() {
    activeGear = ReadCopy<InventoryActiveGear>(INVENTORY_GEAR_ACTIVE).value_or(InventoryActiveGear());
}

// Whoever has never chosen keeps the fighter he began with, also when others join him. A stored choice that isn't the
// player's any more stays stored: he may win the fighter again.
sim::Characters InventoryManager::SelectedCharacter() const {
    const auto chosen = sim::FindCharacters(Preferences::Current().GetString(SELECTED_CHARACTER));
    // A stored Random names no particular fighter and falls through like a missing choice.
    if (chosen && *chosen != sim::Characters::Random) {
        const CharacterConfig* config = VorlanManager::GetCharacterConfig(*chosen);
        if (config && config->Unlocked()) return *chosen;
    }
    const std::vector<CharacterConfig*> owned =
        PlayFabAccount::Instance().Inventory().CharactersOnlyAsCharacterConfig();
    // The default fighter comes first if he is owned, then the first one owned. With none owned
    // the tutorial's fighter is given, and if that name is unknown, the default one even though he
    // isn't owned.
    if (std::ranges::count(owned, defaultCharacter, &CharacterConfig::characterName) > 0) return defaultCharacter;
    if (!owned.empty()) return owned.front()->characterName;
    return sim::FindCharacters(TutorialProgress::TutorialCharacterToBeGranted()).value_or(defaultCharacter);
}

void InventoryManager::SetSelectedCharacter(sim::Characters character) {
    const CharacterConfig* config = VorlanManager::GetCharacterConfig(character);
    // A locked fighter is replaced before storing, so the stored name can differ from the one
    // asked for.
    const sim::Characters allowed = config && config->Unlocked() ? character : defaultCharacter;
    Preferences::Current().SetString(SELECTED_CHARACTER, std::string(EnumName(allowed)));
    OnSelectedCharacterChanged.Call();
}

void InventoryManager::Wear(const std::map<sim::Characters, InventoryActiveCharacterGear>& looks) {
    // The map's key isn't used: the fighter named in the look decides which entry is replaced. All
    // looks go in before the single write.
    for (const auto& [character, gear] : looks) activeGear.UpdateCharacterGear(gear);
    WriteCopy(INVENTORY_GEAR_ACTIVE, activeGear);
}

void InventoryManager::EquipGear(sim::Characters character, const CatalogItemWrapper* item, CatalogItemType type) {
    // This look is already checked against the inventory, so storing it again also drops items
    // that the player has lost.
    InventoryActiveCharacterGear gear = GetCharacterGear(character);
    UpdateGear(gear, item ? item->ItemId() : "", type, item ? item->CustomData->ColorPaletteIndex : 0);
    // The look is stored before the selection, because that calls the listeners and they may ask
    // for it.
    Wear({{character, gear}});
    SetSelectedCharacter(character);
}

InventoryActiveCharacterGear InventoryManager::GetCharacterGear(sim::Characters character) const {
    InventoryActiveCharacterGear gear = activeGear.GetCharacterGear(character);
    const PlayFabAccountInventory& inventory = PlayFabAccount::Instance().Inventory();
    // The pointers lead into the local copy, so clearing an id leaves the stored look as it was.
    for (std::string* itemId : {&gear.SkinItemId, &gear.HeadGearItemId, &gear.WeaponItemId, &gear.BackItemId})
        if (!inventory.ContainsItem(*itemId)) itemId->clear();
    const CharacterConfig* config = VorlanManager::GetCharacterConfig(character);
    // Locked palettes are asked for too, and the test below decides: a locked number 3 becomes 0,
    // as does one without a palette.
    const CharacterColorPalettes* palette =
        config ? config->GetColorPalette(gear.ColorPaletteIndex, {}, true) : nullptr;
    if (!palette || !palette->Unlocked()) gear.ColorPaletteIndex = 0;
    return gear;
}

}  // namespace vorlan
