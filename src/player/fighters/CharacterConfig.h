#pragma once

#include "player/fighters/CharacterAppearance.h"
#include "services/accounts/Records.h"
#include "sim/frame/FighterGrowth.h"

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace vorlan {

class CatalogItemWrapper;
class CharacterResultWrapper;
struct CatalogItemLevelConfig;
struct CharacterTitleData;
using accounts::CatalogItemLevel;
using accounts::CharacterSculpturePriceConfig;
using accounts::CharacterSculpturesConfig;

enum class CharacterRegions {
    Nordic,
    Roman,
    Greek,
    MiddleEast,
    Asian,
    SouthAmerican,
    NorthAmerican,
    African,
    Australian,
};
VORLAN_DESCRIBE_ENUM(
    CharacterRegions, Nordic, Roman, Greek, MiddleEast, Asian, SouthAmerican, NorthAmerican, African, Australian)

// A fighter as the game offers him, "characters/spartacus". Whatever depends on the player is worked out from the account
// at each question. `onlyRemoteData` asks for what the server said since the start, without the copy on the device.
class CharacterConfig : public Asset, public UnlockableStoreItem {
public:
    sim::Characters characterName = sim::Characters::Random;  // Random stands for a drawn fighter
    CharacterRegions characterRegion = CharacterRegions::Nordic;
    CatalogItemLevel characterLevel{};       // his rarity while the catalogue doesn't tell
    std::string customCharacterDisplayName;  // or the key of one; without it he is called like his characterName
    Ref<Sprite> previewImage;
    Ref<Sprite> sculptureSprite;
    std::vector<Ref<CharacterConfig>> subCharacterConfig;  // fighters who belong to this one
    std::map<std::string, int> strengths;  // by group of talents, what he is good at from the start: 1 to 5
    sim::PlayerAttributes baseAttributes{};
    sim::PlayerAttributes levelingIncreasementAttributes = sim::FighterGrowth().EachLevel;
    sim::PlayerAttributes starIncreasementAttributes = sim::FighterGrowth().EachStar;
    std::vector<CharacterSkinConfig> skins;

    bool IsRandom() const { return characterName == sim::Characters::Random; }
    bool IsSelectedCharacter() const;
    std::string CharacterDisplayName() const;
    std::string LocalizationPrefix() const;  // "characters.spartacus"
    std::string RegionName() const;          // "From Rome"
    std::string CharacterSpecialMove() const;
    std::string AboutSpecialMove() const;  // and how the player does it with what he has in his hands
    std::string CharacterLoreText() const;
    const vorlan::CharacterAssetConfig* CharacterAssetConfig() const;  // none while his content isn't there

    std::shared_ptr<CharacterResultWrapper> CharacterInstance() const;  // the player's own; empty when he has none
    std::shared_ptr<const CharacterTitleData> TitleData(bool onlyRemoteData) const;

    // Skins are counted from 0; no value is the fighter's own look.
    const CharacterSkinConfig* GetSkin(int index) const;  // beyond the last one that one; none without skins
    const CharacterSkinConfig* GetSkinByItemId(std::string_view itemId) const;
    std::optional<int> GetSkinIndex(std::string_view skinItemId) const;
    std::optional<int> NextSkinIndex(std::optional<int> current) const;  // of those that are the player's
    std::optional<int> PreviousSkinIndex(std::optional<int> current) const;
    const CharacterColorPalettes* GetColorPalette(
        int colorPaletteIndex, std::optional<int> skinIndex, bool showLocked) const;
    std::string NameInLook(int colorPaletteIndex, std::optional<int> skinIndex) const;  // "Thor in green"

    CatalogItemLevel ItemLevel() const;
    const CatalogItemLevelConfig* ItemLevelConfig() const;
    std::string SculptureItemId() const;
    std::shared_ptr<const CatalogItemWrapper> SculptureItem() const;
    const CharacterSculpturesConfig* SculptureConfig() const;
    int MaxStars() const;
    bool HasMaxStarsUnlocked() const;
    const CharacterSculpturePriceConfig* SculptureLevelUpPriceConfig() const;  // of the next star
    bool NeedsSculptures() const;         // beside those that the player has, for any star to come
    std::string UseOfSculptures() const;  // "10 sculptures unlock Thor."; nothing when he has all his stars
    float GetSculpturesForStarPercentageWithAmount(int inventoryAmount) const;
    float SculpturesForStarPercentage() const { return GetSculpturesForStarPercentageWithExtendedAmount(0); }
    float GetSculpturesForStarPercentageWithExtendedAmount(int extendedAmount) const;
    bool HasEnoughSculpturesForUpgrade() const { return SculpturesForStarPercentage() >= 1; }

    int TalentTreeTotalTokensEarned() const;
    int TalentTreeTokensLeft() const;
    static int TokensLeftOfAll(const CharacterConfig* except = nullptr);  // that are the player's
    bool TalentTreeHasTokensLeft() const { return TalentTreeTokensLeft() > 0; }
    bool HasUnreadItems() const { return TalentTreeHasTokensLeft(); }
    int MaximumTalentPointsPossible() const;
    bool IsMaximumLevelPossible() const;

    sim::FighterGrowth Growth() const;
    sim::PlayerAttributes GetTalentTreePlayerAttributes(bool onlyRemoteData) const;
    sim::PlayerAttributes GetLevelAndStarsAttributes(bool onlyRemoteData) const;
    sim::PlayerAttributes GetPlayerAttributes(bool onlyRemoteData) const;  // all that he brings into a match
    sim::PlayerAttributes GetGreatestPlayerAttributes() const;             // with every level, star and talent

private:
    mutable Ref<vorlan::CharacterAssetConfig> characterAssetConfig;  // once it is loaded
};

}  // namespace vorlan
