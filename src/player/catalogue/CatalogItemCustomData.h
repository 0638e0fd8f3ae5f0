#pragma once

#include "services/accounts/Records.h"
#include "sim/frame/Characters.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace vorlan {

using accounts::CatalogItemLevel;
using accounts::CatalogItemType;

class CatalogItemWrapper;
class CharacterConfig;

// What the designers say about an item of the catalogue, and what follows from it.
struct CatalogItemCustomData : accounts::CatalogItemCustomData {
    static constexpr std::string_view ALL_CHARACTERS = "All";

    CatalogItemType ItemType() const;
    CatalogItemLevel ItemLevel() const;  // rarity, that of its sculpture where it has one

    std::shared_ptr<const CatalogItemWrapper> SculptureItem() const;
    bool IsCharacter() const { return ItemType() == CatalogItemType::Character; }
    bool IsSculpture() const { return ItemType() == CatalogItemType::Sculpture; }

    bool PlatformSupported() const;
    bool VersionSupported() const;
    bool Active() const { return PlatformSupported() && VersionSupported(); }

    std::vector<sim::Characters> GetCharactersParsed(bool randomIncluded) const;
    vorlan::CharacterConfig* CharacterConfig() const;  // of the first fighter it names; none without one
    bool CanEquip(sim::Characters character) const;
    std::optional<int> GetSkinIndex() const;  // only skins have one
};
VORLAN_DESCRIBE(CatalogItemCustomData, (accounts::CatalogItemCustomData), ())

}  // namespace vorlan
