/*
 * Builds the configuration that takes a fighter into a match, out of the account, the chosen look
 * and the fighter's record. The look is written early, and growth from levels, stars and talents
 * comes last, on a configuration that is already filled. SetFighter changes the configuration it
 * is given, while both forms of SetRpgValues take one by value and return the grown one.
 */
#include "player/fighters/FighterInMatch.h"

#include "app/VorlanManager.h"
#include "player/account/CharacterResultWrapper.h"
#include "player/account/PlayFabAccount.h"
#include "player/fighters/CharacterConfig.h"
#include "player/inventory/InventoryActiveGear.h"

namespace vorlan {

sim::PlayerConfig PlayerInMatch(const InventoryActiveCharacterGear& look, bool countsProgress) {
    const PlayFabAccount& account = PlayFabAccount::Instance();
    sim::PlayerConfig player;
    player.UserName = VorlanManager::PlayerName();
    player.TotalValueToDate = account.TotalValueToDateInUSD();
    player.EloRating = account.LeaderboardData.RankedElo();
    SetFighter(player, look);
    const CharacterConfig* character = VorlanManager::GetCharacterConfig(look.Character);
    // Without a config the player still gets name, ratings and look, but no rating for this
    // fighter and no growth.
    if (!character) return player;
    player.CharacterEloRating = character->CharacterInstance()->Statistics.GlobalStatistic();
    return countsProgress ? SetRpgValues(std::move(player), *character) : player;
}

void SetFighter(sim::PlayerConfig& config, const InventoryActiveCharacterGear& look) {
    config.SetCharacterData(look.Character);
    config.ColorPaletteIndex = look.ColorPaletteIndex;
    // The skin goes in as an index, so its item id is translated here; gear goes in by item id.
    config.SkinIndex = SkinIndexOf(look);
    config.GearConfig = {look.HeadGearItemId, look.WeaponItemId, look.BackItemId};
}

sim::PlayerConfig SetRpgValues(sim::PlayerConfig config, const CharacterConfig& character,
    const CharacterTitleDataLevel& level, const CharacterTitleDataTalentTree& talentTree) {
    return character.Growth().Grow(std::move(config), level.Level, level.Stars, talentTree.Claims());
}

sim::PlayerConfig SetRpgValues(sim::PlayerConfig config, const CharacterConfig& character) {
    // This local share keeps the wrapper alive while `data` is read.
    const std::shared_ptr<CharacterResultWrapper> record = character.CharacterInstance();
    const CharacterTitleData& data = record->GetCharacterTitleData(VorlanManager::onlineMode);
    return SetRpgValues(std::move(config), character, data.CharacterLevel, data.TalentTree);
}

}  // namespace vorlan
