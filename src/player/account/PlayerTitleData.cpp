#include "player/account/PlayerTitleData.h"

#include "app/VorlanManager.h"
#include "player/account/PlayFabCloudScriptManager.h"
#include "player/account/PlayFabManager.h"
#include "player/account/StoredText.h"
#include "player/inventory/InventoryManager.h"

#include <algorithm>

namespace vorlan {

CharacterConfig* PlayerTitleDataProfile::PrimaryLegendConfig() const {
    const InventoryManager* selection = InventoryManager::Instance();
    const auto legend = sim::FindCharacters(PrimaryLegend);
    if (!legend && !selection) return nullptr;
    return VorlanManager::GetCharacterConfig(legend ? *legend : selection->defaultCharacter);
}

void PlayerTitleData::Update(const accounts::UserData& data) {
    dataRetrieved = true;
    General = ReadText<decltype(General)>(data, GENERAL);
    const auto version = data.find(LATEST_VERSION);
    GameVersion = version == data.end() ? "1.0.0" : version->second.Value;
    RewardedAds = ReadText<decltype(RewardedAds)>(data, REWARDED_ADS);
    Rewards = ReadText<decltype(Rewards)>(data, REWARDS);
    PlayerProfile = ReadText<decltype(PlayerProfile)>(data, PLAYER_PROFILE_INFO);
    RankedStatistics = ReadText<decltype(RankedStatistics)>(data, RANKED_STATISTICS);
    ActiveUnlockableContent = ReadText<decltype(ActiveUnlockableContent)>(data, UNLOCKABLE_CONTENT);
    TutorialInformation = ReadText<decltype(TutorialInformation)>(data, TUTORIAL_INFO);

    const auto statistics = data.find(RANKED_STATISTICS);  // others may see them since a later version
    if (statistics != data.end() && statistics->second.Permission == accounts::UserDataPermission::Private)
        UpdateUserData();
}

std::map<std::string, std::optional<std::string>> PlayerTitleData::ToRawData() const {
    const bool hasChallenges = !ActiveUnlockableContent.Content.empty();
    return {{RANKED_STATISTICS, ToJsonText(RankedStatistics)},
        {UNLOCKABLE_CONTENT, hasChallenges ? std::optional(ToJsonText(ActiveUnlockableContent)) : std::nullopt},
        {LATEST_VERSION, GameVersion}, {REWARDED_ADS, ToJsonText(RewardedAds)}, {REWARDS, ToJsonText(Rewards)},
        {PLAYER_PROFILE_INFO, ToJsonText(PlayerProfile)}, {TUTORIAL_INFO, ToJsonText(TutorialInformation)},
        {GENERAL, ToJsonText(General)}};
}

void PlayerTitleData::UpdateUserData(std::function<void(const accounts::Error&)> errorCallback) const {
    if (!dataRetrieved) return;
    PlayFabManager::Client().Call(
        accounts::UpdateUserDataRequest{ToRawData(), accounts::UserDataPermission::Public},
        [](const auto&) { PlayFabManager::SetMessage("Successfully updated the Players User Data!", false); },
        [errorCallback](const accounts::Error& error) {
            PlayFabManager::SetMessage(
                "Error while updating the Players User Data: " + error.GenerateErrorReport(), true);
            if (errorCallback) errorCallback(error);
        });
}

void PlayerTitleData::IncrementStatistic(const MatchOutcome& outcome, const MatchStatistics& values) {
    RankedStatistics.IncrementStatistics(outcome, values);
    PlayerProfile.PrimaryLegend = EnumName(RankedStatistics.PrimaryLegend());
    IncrementChallenges(UnlockableItemType::MatchesPlayed);
    if (outcome.won) IncrementChallenges(UnlockableItemType::MatchesWon);
    UpdatePlayFabChallenges();
}

void PlayerTitleData::ResetRejoinStatistics(bool isRanked) {
    auto takeBack = [](int& count) { count = std::max(0, count - 1); };
    PlayerTitleDataStatisticsValues& values = RankedStatistics.SyncToNewStructure();
    takeBack(values.Online);
    takeBack(values.Lost);
    if (isRanked) takeBack(values.Ranked);
    UpdatePlayFabChallenges();
}

void PlayerTitleData::IncrementChallenges(UnlockableItemType type) {
    const PlayFabAccountInventory& inventory = PlayFabAccount::Instance().Inventory();
    for (PlayerActiveUnlockableItem& challenge : ActiveUnlockableContent.Content) {
        const bool counts =
            std::ranges::all_of(challenge.Requires, [&](const std::string& id) { return inventory.ContainsItem(id); });
        if (challenge.UnlockType == type && counts) ++challenge.FillAmount;
    }
}

void PlayerTitleData::UpdatePlayFabChallenges() const {
    accounts::GrantItemRequest request{
        .CatalogVersion = PlayFabManager::Instance()->catalogVersion, .Annotation = "Challenge completed!"};
    for (const PlayerActiveUnlockableItem& challenge : ActiveUnlockableContent.Content)
        if (challenge.Filled()) request.ItemIds.push_back(challenge.ItemId);
    if (request.ItemIds.empty()) return UpdateUserData();

    const std::string player = PlayFabAccount::Instance().PlayFabId;
    PlayFabCloudScriptManager::Instance()->GrantItems(
        std::move(request),
        [player](const accounts::GrantItemRequestResult& result) {
            PlayFabAccount& account = PlayFabAccount::Instance();
            if (account.PlayFabId != player) return;
            std::erase_if(account.TitleData.ActiveUnlockableContent.Content,
                [&](const auto& challenge) { return std::ranges::count(result.GrantedItemIds, challenge.ItemId) > 0; });
            account.TitleData.UpdateUserData();
            PlayFabManager::Instance()->UpdateAccount({}, false, true);
        },
        [player](const accounts::Error&) {
            const PlayFabAccount& account = PlayFabAccount::Instance();
            if (account.PlayFabId == player) account.TitleData.UpdateUserData();
        });
}

void PlayerTitleReadOnlyData::Update(const accounts::UserData& data) {
    General = ReadText<PlayerTitleReadOnlyDataGeneral>(data, "General");
    StoreInfo = ReadText<PlayerTitleReadOnlyDataStoreInfo>(data, "StoreInformation");
    Sales = ReadText<accounts::PlayerTitleDataStoreInfo>(data, "StoreInfo");
    PlayFabManager::Instance()->OnReadOnlyDataUpdated.Call(*this);
}

void PlayerTitleReadOnlyData::UpdateGeneral(PlayerTitleReadOnlyDataGeneral general) {
    General = std::move(general);
    PlayFabManager::Instance()->OnReadOnlyDataUpdated.Call(*this);
}

void PlayerTitleReadOnlyData::UpdateStoreInfo(PlayerTitleReadOnlyDataStoreInfo storeInfo) {
    StoreInfo = std::move(storeInfo);
    PlayFabManager::Instance()->OnReadOnlyDataUpdated.Call(*this);
}

}  // namespace vorlan
