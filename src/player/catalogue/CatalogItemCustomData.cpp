/*
 * Turns the texts of a catalogue item into types that the game can use, and answers whether the
 * item fits this platform, this version and a fighter. Names that can't be read give None or are
 * left out. Questions about fighters go through GetCharactersParsed.
 */
#include "player/catalogue/CatalogItemCustomData.h"

#include "app/Version.h"
#include "app/VorlanManager.h"
#include "base/ToEnum.h"
#include "player/fighters/CharacterConfig.h"
#include "player/store/StoreManager.h"
#include "services/accounts/Rules.h"

#include <algorithm>
#include <ranges>

namespace vorlan {

CatalogItemType CatalogItemCustomData::ItemType() const {
    return ToEnum<CatalogItemType>(Type).value_or(CatalogItemType::None);
}

CatalogItemLevel CatalogItemCustomData::ItemLevel() const {
    return accounts::RarityOf(*this, [](const std::string& itemId) -> const accounts::CatalogItemCustomData* {
        const CatalogData::Item item = StoreManager::catalogData.Find(itemId);
        // The pointer owns nothing and `item` ends here, so the catalogue must still hold the
        // entry while the rarity is worked out.
        return item && item->CustomData ? &*item->CustomData : nullptr;
    });
}

std::shared_ptr<const CatalogItemWrapper> CatalogItemCustomData::SculptureItem() const {
    return SculptureItemId.empty() ? nullptr : StoreManager::catalogData.Find(SculptureItemId);
}

bool CatalogItemCustomData::PlatformSupported() const {
    if (AllPlatforms) return true;
    // An unknown name equals no platform, and an empty list supports none.
    return std::ranges::any_of(
        Platforms, [](const std::string& name) { return ToEnum<app::Platform>(name) == VorlanManager::Platform(); });
}

bool CatalogItemCustomData::VersionSupported() const {
    // Compared as versions, since as text 1.10 would come before 1.9.
    return Version.empty() || ReadVersion(VorlanManager::GameVersion()) >= ReadVersion(Version);
}

std::vector<sim::Characters> CatalogItemCustomData::GetCharactersParsed(bool randomIncluded) const {
    std::vector<sim::Characters> all;
    if (Characters == ALL_CHARACTERS) {
        // An item for all fighters means the enabled ones, so CanEquip refuses a disabled one
        // here, but not where the item names it.
        const auto enabled =
            randomIncluded ? VorlanManager::EnabledRandomIncludedCharacters() : VorlanManager::EnabledCharacters();
        for (const vorlan::CharacterConfig* config : enabled) all.push_back(config->characterName);
        return all;
    }
    for (const auto part : std::views::split(Characters, ','))
        if (const auto character = sim::FindCharacters({part.begin(), part.end()})) all.push_back(*character);
    return all;
}

vorlan::CharacterConfig* CatalogItemCustomData::CharacterConfig() const {
    const auto characters = GetCharactersParsed(false);
    // With several fighters the first one listed counts.
    return characters.empty() ? nullptr : VorlanManager::GetCharacterConfig(characters.front());
}

bool CatalogItemCustomData::CanEquip(sim::Characters character) const {
    return std::ranges::count(GetCharactersParsed(false), character) > 0;
}

std::optional<int> CatalogItemCustomData::GetSkinIndex() const {
    // None for other types, so that their SkinIndex isn't taken for a real skin.
    return ItemType() == CatalogItemType::Skin ? std::optional(SkinIndex) : std::nullopt;
}

}  // namespace vorlan
