/*
 * Answers questions about items, offers and character progress from the records passed in, without
 * changing them. The lookups return the first matching row, or null if there is none. Their
 * pointers lead into the configuration passed in and are valid only as long as it is.
 * GetLevelUpConfig feeds ExperienceRequired, on which both CanLevelUp and WithExperience rely, so
 * a change to what it returns for a missing row reaches them all.
 */
#include "services/accounts/Rules.h"

#include <algorithm>
#include <set>

namespace vorlan::accounts {

// Counts bytes and compares ASCII ranges, so the locale has no say and a letter such as é is
// refused.
bool IsUsername(std::string_view text) {
    return text.size() >= 3 && text.size() <= 20 && std::ranges::all_of(text, [](char each) {
        return (each >= 'a' && each <= 'z') || (each >= 'A' && each <= 'Z') || (each >= '0' && each <= '9') ||
               each == '_';
    });
}

CatalogItemLevel RarityOf(const CatalogItemCustomData& item, const FindCustomData& find) {
    std::set<std::string> passed;  // careless content may link sculptures in a circle
    const CatalogItemCustomData* last = &item;
    // insert reports false for an id seen before, which ends a circle. If an id isn't found, the
    // last item reached decides. Pointers from find must stay valid until the walk is over.
    while (!last->SculptureItemId.empty() && passed.insert(last->SculptureItemId).second) {
        const CatalogItemCustomData* sculpture = find(last->SculptureItemId);
        if (!sculpture) break;
        last = sculpture;
    }
    // Set beforehand, as this is the value that remains when Level names no rarity.
    CatalogItemLevel rarity = CatalogItemLevel::Common;
    EnumFromName(last->Level, rarity);
    return rarity;
}

bool IsPurchasable(const CatalogItem& item, const std::function<bool(const std::string& itemId)>& owns) {
    if (item.IsStackable) return true;
    // A bundle stays on sale until its last part is owned: with a hat and a coat, owning the hat
    // isn't enough. An empty bundle must not get here, since all_of is true for an empty list and
    // would block it for everybody.
    if (item.Bundle && !item.Bundle->BundledItems.empty()) return !std::ranges::all_of(item.Bundle->BundledItems, owns);
    return !owns(item.ItemId);
}

bool IsOfferOpen(const StoreItemSpecialOfferInfo& offer, UtcTime now) {
    if (offer.StartTime.empty()) return true;
    const auto start = ParseTime(offer.StartTime);
    // A start at 10:00 with HoursLife 2 is open up to and including 12:00:00.
    return start && now >= *start && now <= *start + std::chrono::hours(offer.HoursLife);
}

bool IsOfferOpen(const SpecialOfferInfo& offer, UtcTime accountCreated, UtcTime now) {
    return !offer.StartTimeFromCreated || now <= accountCreated + std::chrono::hours(offer.HoursLife);
}

const CharacterLevelUpConfig* GetLevelUpConfig(const CharacterLevelUpConfiguration& levels, int32_t reachedLevel) {
    const auto found = std::ranges::find(levels.Prices, reachedLevel, &CharacterLevelUpConfig::Level);
    return found == levels.Prices.end() ? nullptr : &*found;
}

// Rows are keyed by the level they lead to, so a character at level 4 needs the row for 5. Without
// such a row the result is 0, and in CanLevelUp the stars then decide for any experience from 0
// up.
int32_t ExperienceRequired(const CharacterTitleDataLevel& character, const CharacterLevelUpConfiguration& levels) {
    const CharacterLevelUpConfig* next = GetLevelUpConfig(levels, character.Level + 1);
    return next ? next->ExperienceRequired : 0;
}

int32_t MaxLevel(const CharacterTitleDataLevel& character, const CharacterLevelUpConfiguration& levels) {
    return character.Stars * levels.LevelsPerStar;
}

// Being at the limit is too much already: 3 stars with 10 levels each allow the step from 29 to
// 30, but none from 30.
bool CanLevelUp(const CharacterTitleDataLevel& character, const CharacterLevelUpConfiguration& levels) {
    return character.CurrentExperience >= ExperienceRequired(character, levels) &&
           character.Level < MaxLevel(character, levels);
}

// Works on a copy, which the caller has to keep. Experience beyond the next level isn't carried
// over: with 100 required, 80 plus 50 gives 100, while the total still grows by 50.
CharacterTitleDataLevel WithExperience(
    CharacterTitleDataLevel character, int32_t gained, const CharacterLevelUpConfiguration& levels) {
    character.CurrentExperience = std::min(ExperienceRequired(character, levels), character.CurrentExperience + gained);
    character.TotalExperience += gained;
    return character;
}

const CharacterSculpturesConfig* GetSculptureConfig(
    const CharacterSculpturesConfiguration& sculptures, CatalogItemLevel rarity) {
    // Matches by name, so Type has to be spelled exactly as EnumName gives it.
    const auto found = std::ranges::find(sculptures.Sculptures, EnumName(rarity), &CharacterSculpturesConfig::Type);
    return found == sculptures.Sculptures.end() ? nullptr : &*found;
}

const CharacterSculpturePriceConfig* GetSculpturePrice(const CharacterSculpturesConfig& sculptures, int32_t star) {
    const auto found = std::ranges::find(sculptures.Prices, star, &CharacterSculpturePriceConfig::Level);
    return found == sculptures.Prices.end() ? nullptr : &*found;
}

// With 10, 20, 40 and 80 sculptures for stars 1 to 4, a character with 2 stars still needs 40 + 80
// = 120.
int64_t SculpturesToCome(const CharacterSculpturesConfig& sculptures, int32_t stars) {
    int64_t needed = 0;
    for (const auto& step : sculptures.Prices)
        if (step.Level > stars) needed += step.SculpturesRequired;
    return needed;
}

// Adds up what was earned so far, the current level included, whatever the order of the rows.
// Spent tokens aren't subtracted; TokensUsed counts those.
int32_t TalentTreePointsFromLevel(
    const CharacterTitleDataLevel& character, const CharacterLevelUpConfiguration& levels) {
    int32_t tokens = 0;
    for (const auto& step : levels.Prices)
        if (step.Level <= character.Level) tokens += step.TalentTreeTokensRewarded;
    return tokens;
}

int32_t TalentTreePointsFromStars(
    const CharacterTitleDataLevel& character, const CharacterSculpturesConfig& sculptures) {
    int32_t tokens = 0;
    for (const auto& step : sculptures.Prices)
        if (step.Level <= character.Stars) tokens += step.TalentPointsOnUnlock;
    return tokens;
}

int32_t TokensUsed(const CharacterTitleDataTalentTree& tree) {
    int32_t tokens = 0;
    if (!tree.ClaimedNodes) return 0;
    // A node unlocked three times counts as three tokens.
    for (const auto& node : *tree.ClaimedNodes) tokens += node.TotalUnlockedCount;
    return tokens;
}

}  // namespace vorlan::accounts
