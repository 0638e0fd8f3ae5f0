#pragma once

#include "services/accounts/PlayerRecords.h"

#include <functional>
#include <string_view>

// Who may still buy or level up what. The service decides with these functions and the game shows with them, so that both
// agree. None of them keeps or asks for anything.
namespace vorlan::accounts {

// Whether somebody can log in with it.
bool IsUsername(std::string_view text);

// How rare an item is: as its sculpture, if it has one. An empty or unknown rarity is common.
using FindCustomData =
    std::function<const CatalogItemCustomData*(const std::string& itemId)>;  // none when it is in no catalogue
CatalogItemLevel RarityOf(const CatalogItemCustomData& item, const FindCustomData& find);

// Whether somebody who owns what `owns` tells may still buy the item.
bool IsPurchasable(const CatalogItem& item, const std::function<bool(const std::string& itemId)>& owns);

// Both ends of an offer belong to it. One without a start is always open, one whose start can't be read never.
bool IsOfferOpen(const StoreItemSpecialOfferInfo& offer, UtcTime now);
bool IsOfferOpen(const SpecialOfferInfo& offer, UtcTime accountCreated, UtcTime now);

// Levels.
const CharacterLevelUpConfig* GetLevelUpConfig(const CharacterLevelUpConfiguration& levels, int32_t reachedLevel);
int32_t ExperienceRequired(const CharacterTitleDataLevel& character, const CharacterLevelUpConfiguration& levels);
int32_t MaxLevel(const CharacterTitleDataLevel& character, const CharacterLevelUpConfiguration& levels);
bool CanLevelUp(const CharacterTitleDataLevel& character, const CharacterLevelUpConfiguration& levels);
CharacterTitleDataLevel WithExperience(
    CharacterTitleDataLevel character, int32_t gained, const CharacterLevelUpConfiguration& levels);

// Stars, which sculptures pay for.
const CharacterSculpturesConfig* GetSculptureConfig(
    const CharacterSculpturesConfiguration& sculptures, CatalogItemLevel rarity);
const CharacterSculpturePriceConfig* GetSculpturePrice(const CharacterSculpturesConfig& sculptures, int32_t star);
int64_t SculpturesToCome(const CharacterSculpturesConfig& sculptures, int32_t stars);  // for all after these

// Talent tokens.
int32_t TalentTreePointsFromLevel(
    const CharacterTitleDataLevel& character, const CharacterLevelUpConfiguration& levels);
int32_t TalentTreePointsFromStars(
    const CharacterTitleDataLevel& character, const CharacterSculpturesConfig& sculptures);
int32_t TokensUsed(const CharacterTitleDataTalentTree& tree);

}  // namespace vorlan::accounts
