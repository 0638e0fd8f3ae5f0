/*
 * Answers what menus and fights ask of one fighter: names and texts, looks, sculptures and stars,
 * talents and attributes. It combines the authored values with the look asset, which is loaded
 * when first needed, the player's records from the account, and the price lists of the backend.
 * Until those lists are there the answers fall back to null, zero or empty text. Attributes go
 * through Growth, which puts the authored values into the simulation's form, and the player's
 * level, stars and claims are then applied to it.
 */
#include "player/fighters/CharacterConfig.h"

#include "app/AssetBundleManager.h"
#include "app/ControlNames.h"
#include "app/LocalizationManager.h"
#include "app/Text.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "engine/platform/Platform.h"
#include "player/account/PlayFabManager.h"
#include "player/inventory/InventoryManager.h"
#include "player/store/StoreManager.h"
#include "services/accounts/Rules.h"
#include "sim/kernel/KernelJson.h"

#include <algorithm>

namespace vorlan {

VORLAN_ASSET(CharacterConfig, Asset,
    (enabled, itemId, characterName, characterRegion, characterLevel, customCharacterDisplayName, previewImage,
        sculptureSprite, subCharacterConfig, strengths, baseAttributes, levelingIncreasementAttributes,
        starIncreasementAttributes, skins))

bool CharacterConfig::IsSelectedCharacter() const {
    return InventoryManager::Instance() && InventoryManager::Instance()->SelectedCharacter() == characterName;
}

std::string CharacterConfig::CharacterDisplayName() const {
    if (!customCharacterDisplayName.empty())
        return LocalizationManager::GetLocalizedValue(customCharacterDisplayName, customCharacterDisplayName);
    return VorlanManager::CamelCaseToWhiteSpaces(EnumName(characterName));
}

std::string CharacterConfig::LocalizationPrefix() const {
    std::string prefix = "characters." + std::string(EnumName(characterName));
    // The names of sub-characters are added without a separator: Abc with a sub-character Def
    // reads its texts under "characters.abcdef".
    for (const Ref<CharacterConfig>& sub : subCharacterConfig) prefix += EnumName(sub->characterName);
    return ToLower(prefix);
}

std::string CharacterConfig::RegionName() const {
    if (IsRandom()) return "";
    const std::string_view region = EnumName(characterRegion);
    return LocalizationManager::GetLocalizedValueWithPrefix(
        "menu.fighter.regions", region, VorlanManager::CamelCaseToWhiteSpaces(region));
}

std::string CharacterConfig::CharacterSpecialMove() const {
    return LocalizationManager::GetLocalizedValueWithPrefix(LocalizationPrefix(), "special_move");
}

// Fingers press what bears the attack's name; all others read what they have in their hands.
static std::string SpecialAttack(const char* words, const std::string& way) {
    // A mobile device with a controller connected counts as having buttons.
    const bool hasButtons = !Platform::Current().isMobile || VorlanManager::ControllerConnected();
    return hasButtons ? BoundControl("SpecialAttack", way)
                      : LocalizationManager::GetLocalizedValueWithPrefix("menu.fighter.special_attack", words);
}

std::string CharacterConfig::AboutSpecialMove() const {
    // The order is fixed for every translation: {0} is the downward attack and {1} the sideways
    // one.
    return Format(LocalizationManager::GetLocalizedValueWithPrefix(LocalizationPrefix(), "special_about"),
        {SpecialAttack("down", Downwards), SpecialAttack("aside", Sideways)});
}

std::string CharacterConfig::CharacterLoreText() const {
    return LocalizationManager::GetLocalizedValueWithPrefix(LocalizationPrefix(), "information");
}

const vorlan::CharacterAssetConfig* CharacterConfig::CharacterAssetConfig() const {
    // Kept after the first load. A load that gave nothing is tried again on the next call.
    if (!characterAssetConfig) {
        characterAssetConfig = AssetBundleManager::LoadAsset<vorlan::CharacterAssetConfig>(
            AssetBundleManager::GetCharacterAssetPath(characterName) + "/look");
    }
    return characterAssetConfig.Get();
}

std::shared_ptr<CharacterResultWrapper> CharacterConfig::CharacterInstance() const {
    return PlayFabAccount::Instance().CharacterInfo().GetCharacter(itemId);
}

std::shared_ptr<const CharacterTitleData> CharacterConfig::TitleData(bool onlyRemoteData) const {
    const auto character = CharacterInstance();
    // The pointer shares ownership of the character but points at the title data inside it, so the
    // data stays alive as long as the caller holds the result.
    return {character, &character->GetCharacterTitleData(onlyRemoteData)};
}

const CharacterSkinConfig* CharacterConfig::GetSkin(int index) const {
    if (skins.empty() || index < 0) return nullptr;
    // An index past the end gives the last skin: of 3 skins, 7 gives the one at 2. A negative
    // index gives none.
    return &skins[std::min(size_t(index), skins.size() - 1)];
}

const CharacterSkinConfig* CharacterConfig::GetSkinByItemId(std::string_view skinItemId) const {
    const auto found = std::ranges::find(skins, skinItemId, &CharacterSkinConfig::itemId);
    return found == skins.end() ? nullptr : &*found;
}

std::optional<int> CharacterConfig::GetSkinIndex(std::string_view skinItemId) const {
    // An empty id means no skin. Without this test it would match the first skin that is free for
    // everybody, as that has an empty itemId too.
    const CharacterSkinConfig* skin = skinItemId.empty() ? nullptr : GetSkinByItemId(skinItemId);
    // The index is the distance from the start of the vector, which works because GetSkinByItemId
    // returns a pointer into it and not a copy.
    return skin ? std::optional(int(skin - skins.data())) : std::nullopt;
}

std::optional<int> CharacterConfig::NextSkinIndex(std::optional<int> current) const {
    // No index stands for the fighter without a skin, which comes before the first skin and after
    // the last. With 0 and 2 unlocked out of 3, the steps are none, 0, 2, none.
    for (int i = current ? *current + 1 : 0; i < int(skins.size()); ++i)
        if (skins[size_t(i)].Unlocked()) return i;
    return std::nullopt;
}

std::optional<int> CharacterConfig::PreviousSkinIndex(std::optional<int> current) const {
    const int last = int(skins.size());
    // From none it starts at the last skin, and an index beyond the end is brought back to it.
    // With 0 and 2 unlocked out of 3, the steps are none, 2, 0, none.
    for (int i = std::min(current.value_or(last), last) - 1; i >= 0; --i)
        if (skins[size_t(i)].Unlocked()) return i;
    return std::nullopt;
}

const CharacterColorPalettes* CharacterConfig::GetColorPalette(
    int colorPaletteIndex, std::optional<int> skinIndex, bool showLocked) const {
    // A skin brings its own single palette, so the palette index and `showLocked` count only
    // without one. A negative skin index falls through to the palettes.
    if (const CharacterSkinConfig* skin = skinIndex ? GetSkin(*skinIndex) : nullptr) {
        const CharacterSkinAssetConfig* assets = skin->GetSkinAssetConfig(characterName);
        return assets ? &assets->colorPalette : nullptr;
    }
    const vorlan::CharacterAssetConfig* assets = CharacterAssetConfig();
    return assets ? assets->configUI.GetColorPalette(colorPaletteIndex, showLocked) : nullptr;
}

// As the catalogue sells it. What nobody sells is called by the fighter himself.
std::string CharacterConfig::NameInLook(int colorPaletteIndex, std::optional<int> skinIndex) const {
    if (const CharacterSkinConfig* skin = skinIndex ? GetSkin(*skinIndex) : nullptr) {
        // The catalogue's name goes first, then the skin's own, then the fighter's.
        if (const auto item = StoreManager::catalogData.Find(skin->itemId)) return item->DisplayName();
        const std::string& name = skin->characterSkinDisplayName;
        return name.empty() ? CharacterDisplayName() : LocalizationManager::GetLocalizedValue(name, name);
    }
    // Locked palettes are included, as otherwise a locked one would get the name of the first.
    const CharacterColorPalettes* palette = GetColorPalette(colorPaletteIndex, {}, true);
    const auto item = palette && palette->HasLinkedItem() ? palette->Item() : nullptr;
    return item ? item->DisplayName() : CharacterDisplayName();
}

CatalogItemLevel CharacterConfig::ItemLevel() const {
    const auto item = Item();
    // The catalogue's level wins over the authored one, which serves when the item or its remarks
    // are missing.
    return item && item->CustomData ? item->CustomData->ItemLevel() : characterLevel;
}

const CatalogItemLevelConfig* CharacterConfig::ItemLevelConfig() const {
    return StoreManager::GetItemLevelConfig(ItemLevel());
}

// Built from the fighter's id in small letters: "Abc" gives "sculpture.abc".
std::string CharacterConfig::SculptureItemId() const { return "sculpture." + ToLower(itemId); }

std::shared_ptr<const CatalogItemWrapper> CharacterConfig::SculptureItem() const {
    // What the player owns goes first; the catalogue's entry only stands in when he has none.
    if (auto owned = PlayFabAccount::Instance().Inventory().GetInventoryItem(SculptureItemId())) return owned;
    const auto item = Item();
    return item && item->CustomData ? item->CustomData->SculptureItem() : nullptr;
}

const CharacterSculpturesConfig* CharacterConfig::SculptureConfig() const {
    const PlayFabManager* backend = PlayFabManager::Instance();
    const accounts::CharacterSculpturesConfiguration* stars = backend ? backend->CharacterSculpturesConfig() : nullptr;
    // The steps depend on the item level, so fighters of different levels can have different
    // prices and numbers of stars.
    return stars ? accounts::GetSculptureConfig(*stars, ItemLevel()) : nullptr;
}

// Each price is the step to one star, so their number is the highest star.
int CharacterConfig::MaxStars() const { return SculptureConfig() ? int(SculptureConfig()->Prices.size()) : 0; }

bool CharacterConfig::HasMaxStarsUnlocked() const {
    // Without the steps this must be false: MaxStars would be 0 and a fighter with no stars would
    // seem complete.
    return SculptureConfig() && MaxStars() == TitleData(false)->CharacterLevel.Stars;
}

const CharacterSculpturePriceConfig* CharacterConfig::SculptureLevelUpPriceConfig() const {
    const CharacterSculpturesConfig* steps = SculptureConfig();
    // Asks for the step after the stars already reached: with 2 stars, the price of the third.
    // None when there is no such step.
    return steps ? accounts::GetSculpturePrice(*steps, TitleData(false)->CharacterLevel.Stars + 1) : nullptr;
}

bool CharacterConfig::NeedsSculptures() const {
    const auto sculpture = PlayFabAccount::Instance().Inventory().GetInventoryItem(SculptureItemId());
    // Compares all sculptures still to come, not just those for the next star, with what is owned.
    // With 50 to come, 40 owned still need more and 50 don't. Unknown steps count as a need.
    return !SculptureConfig() || accounts::SculpturesToCome(*SculptureConfig(),
                                     TitleData(false)->CharacterLevel.Stars) > (sculpture ? sculpture->Amount : 0);
}

std::string CharacterConfig::UseOfSculptures() const {
    const CharacterSculpturePriceConfig* next = SculptureLevelUpPriceConfig();
    if (!next) return "";
    const std::string_view use = Unlocked() ? "star" : "fighter";
    // Makes one of four keys, such as "store.about.sculptures.star_ready" or
    // "store.about.sculptures.fighter"; each needs a text.
    const std::string key =
        Format("store.about.sculptures.{0}{1}", {use, HasEnoughSculpturesForUpgrade() ? "_ready" : ""});
    return LocalizationManager::FormatLocalizedValue(key, {CharacterDisplayName(), next->SculpturesRequired});
}

float CharacterConfig::GetSculpturesForStarPercentageWithAmount(int inventoryAmount) const {
    const CharacterSculpturePriceConfig* next = HasMaxStarsUnlocked() ? nullptr : SculptureLevelUpPriceConfig();
    // A fraction rather than a number out of 100, and not capped: 15 of 20 gives 0.75 and 30 of 20
    // gives 1.5. With all stars it is 0.
    return next ? float(inventoryAmount) / float(next->SculpturesRequired) : 0;
}

float CharacterConfig::GetSculpturesForStarPercentageWithExtendedAmount(int extendedAmount) const {
    const auto sculpture = SculptureItem();
    // The extra amount is added to what the player owns already, so a reward can be shown before
    // it arrives.
    return sculpture ? GetSculpturesForStarPercentageWithAmount(extendedAmount + sculpture->InventoryAmount()) : 0;
}

int CharacterConfig::TalentTreeTotalTokensEarned() const {
    return TitleData(false)->GetTotalTalentTreeTokensEarned(ItemLevel());
}

int CharacterConfig::TalentTreeTokensLeft() const { return TitleData(false)->GetTokensLeft(ItemLevel()); }

int CharacterConfig::TokensLeftOfAll(const CharacterConfig* except) {
    int tokens = 0;
    // Only unlocked fighters count. A null `except` leaves nobody out.
    for (const CharacterConfig* character : VorlanManager::UnlockedCharacters())
        if (character != except) tokens += character->TalentTreeTokensLeft();
    return tokens;
}

int CharacterConfig::MaximumTalentPointsPossible() const {
    int points = 0;
    // Points come from two lists, the steps to stars and the steps to levels. A list that isn't
    // there adds nothing, so the sum is too low until both are loaded.
    if (const CharacterSculpturesConfig* steps = SculptureConfig())
        for (const CharacterSculpturePriceConfig& step : steps->Prices) points += step.TalentPointsOnUnlock;
    const PlayFabManager* backend = PlayFabManager::Instance();
    if (const auto* levels = backend ? backend->CharacterLevelUpPriceConfig() : nullptr)
        for (const accounts::CharacterLevelUpConfig& level : levels->Prices) points += level.TalentTreeTokensRewarded;
    return points;
}

bool CharacterConfig::IsMaximumLevelPossible() const {
    return TitleData(false)->CharacterLevel.IsMaximumLevelPossible(ItemLevel());
}

sim::FighterGrowth CharacterConfig::Growth() const {
    sim::FighterGrowth growth;
    growth.Character = EnumName(characterName);
    growth.ItemId = itemId;
    growth.Base = baseAttributes;
    growth.EachLevel = levelingIncreasementAttributes;
    growth.EachStar = starIncreasementAttributes;
    const vorlan::CharacterAssetConfig* assets = CharacterAssetConfig();
    // Without a talent tree the growth still holds the attributes, only no talents.
    if (!assets || !assets->talentTree) return growth;
    for (const TalentTreeNodeDrawer* node : assets->talentTree->AllNodes()) {
        const auto perks = assets->perks.find(node->Guid);
        // Perks are matched by the node's Guid; a node without any gets an empty list and is still
        // a talent.
        growth.Talents.push_back({*node, node->Empowerment.Level,
            perks == assets->perks.end() ? std::vector<sim::PlayerModifierConfigurationLink>() : perks->second});
    }
    return growth;
}

sim::PlayerAttributes CharacterConfig::GetTalentTreePlayerAttributes(bool onlyRemoteData) const {
    // Growth is built anew on each call; whoever needs several sums should build it once, as
    // GetGreatestPlayerAttributes does.
    return Growth().PointsOfTalents(TitleData(onlyRemoteData)->TalentTree.Claims());
}

sim::PlayerAttributes CharacterConfig::GetLevelAndStarsAttributes(bool onlyRemoteData) const {
    // Copied, because the pointer from TitleData is gone at the end of this statement.
    const CharacterTitleDataLevel level = TitleData(onlyRemoteData)->CharacterLevel;
    return Growth().PointsOfLevel(level.Level, level.Stars);
}

sim::PlayerAttributes CharacterConfig::GetPlayerAttributes(bool onlyRemoteData) const {
    // Both parts must get the same `onlyRemoteData`, or the sum would mix two states of the
    // account.
    return GetLevelAndStarsAttributes(onlyRemoteData) + GetTalentTreePlayerAttributes(onlyRemoteData);
}

sim::PlayerAttributes CharacterConfig::GetGreatestPlayerAttributes() const {
    const sim::FighterGrowth growth = Growth();
    const PlayFabManager* backend = PlayFabManager::Instance();
    const auto* levels = backend ? backend->CharacterLevelUpPriceConfig() : nullptr;
    // The highest level follows from the stars: 10 levels per star and 5 stars give level 50.
    // Without the level list it is 0 and only the stars count.
    sim::PlayerAttributes most = growth.PointsOfLevel(levels ? levels->LevelsPerStar * MaxStars() : 0, MaxStars());
    // Each talent is taken as fully claimed, with all the tokens it requires. Whether a player
    // could earn that many tokens isn't checked against MaximumTalentPointsPossible, so this is an
    // upper bound for the talents.
    for (const sim::Talent& talent : growth.Talents) most = most + talent.GetCurrentUpgrades(talent.TokensRequired());
    return most;
}

}  // namespace vorlan
