/*
 * Keeps the player's own data in step with the service: reads them from its answers or from a copy
 * on the device, counts matches and challenges, and sends the whole set back. The uploaded map
 * holds the state last read or sent, and each update carries it as Before beside the new Data.
 * Counting changes the fields first; then UpdatePlayFabChallenges sends them and asks for the
 * items of filled challenges. The read-only data at the end are only received, and listeners are
 * told of each change.
 */
#include "player/account/PlayerTitleData.h"

#include "app/VorlanManager.h"
#include "player/account/BinaryDate.h"
#include "player/account/PlayFabCloudScriptManager.h"
#include "player/account/PlayFabManager.h"
#include "player/account/StoredText.h"
#include "player/inventory/InventoryManager.h"

#include <algorithm>

namespace vorlan {

CharacterConfig* PlayerTitleDataProfile::PrimaryLegendConfig() const {
    const InventoryManager* selection = InventoryManager::Instance();
    const auto legend = sim::FindCharacters(PrimaryLegend);
    // A name that isn't a known character falls back to the default one, which needs the
    // InventoryManager. Without either there is nothing to show.
    if (!legend && !selection) return nullptr;
    return VorlanManager::GetCharacterConfig(legend ? *legend : selection->defaultCharacter);
}

bool PlayerTitleData::IsGiftWaiting() const {
    const PlayFabManager& backend = *PlayFabManager::Instance();
    const auto today = std::chrono::floor<std::chrono::days>(backend.ServerTime());
    // Comparing with != and not by order lets the gift come even if the stored date lies ahead. No
    // gift is reported before both the player's data and the server's time have arrived.
    return dataRetrieved && backend.ServerTimeRetrieved() && FromBinaryDate(Rewards.FreeGemsDate) != today;
}

static constexpr const char* DeviceCopy = "PlayerTitleData";

void PlayerTitleData::Update(const accounts::UserData& data) {
    dataRetrieved = true;
    Read(data);
    // Read has just set uploaded, so the copy on the device matches this answer.
    WriteCopy(DeviceCopy, uploaded);
    const auto statistics = data.find(RANKED_STATISTICS);  // others may see them since a later version
    if (statistics != data.end() && statistics->second.Permission == accounts::UserDataPermission::Private)
        UpdateUserData();
}

// dataRetrieved stays as it was, so remembered data don't pass for an answer of the service. A
// missing copy reads like an empty one.
void PlayerTitleData::ReadDeviceCopy() {
    accounts::UserData data;
    for (const auto& [key, text] : ReadCopy<RawData>(DeviceCopy).value_or(RawData()))
        if (text) data[key].Value = *text;
    Read(data);
}

void PlayerTitleData::ForgetCopy() { Preferences::Current().DeleteKey(DeviceCopy); }

void PlayerTitleData::Read(const accounts::UserData& data) {
    General = ReadText<decltype(General)>(data, GENERAL);
    const auto version = data.find(LATEST_VERSION);
    GameVersion = version == data.end() ? "1.0.0" : version->second.Value;
    RewardedAds = ReadText<decltype(RewardedAds)>(data, REWARDED_ADS);
    Rewards = ReadText<decltype(Rewards)>(data, REWARDS);
    PlayerProfile = ReadText<decltype(PlayerProfile)>(data, PLAYER_PROFILE_INFO);
    RankedStatistics = ReadText<decltype(RankedStatistics)>(data, RANKED_STATISTICS);
    ActiveUnlockableContent = ReadText<decltype(ActiveUnlockableContent)>(data, UNLOCKABLE_CONTENT);
    TutorialInformation = ReadText<decltype(TutorialInformation)>(data, TUTORIAL_INFO);
    // Built from the parsed fields and not from the raw answer, so it has the same form as later
    // uploads, defaults included.
    uploaded = ToRawData();
}

PlayerTitleData::RawData PlayerTitleData::ToRawData() const {
    const bool hasChallenges = !ActiveUnlockableContent.Content.empty();
    // Without challenges the key goes out with no text instead of an empty list.
    return {{RANKED_STATISTICS, ToJsonText(RankedStatistics)},
        {UNLOCKABLE_CONTENT, hasChallenges ? std::optional(ToJsonText(ActiveUnlockableContent)) : std::nullopt},
        {LATEST_VERSION, GameVersion}, {REWARDED_ADS, ToJsonText(RewardedAds)}, {REWARDS, ToJsonText(Rewards)},
        {PLAYER_PROFILE_INFO, ToJsonText(PlayerProfile)}, {TUTORIAL_INFO, ToJsonText(TutorialInformation)},
        {GENERAL, ToJsonText(General)}};
}

void PlayerTitleData::UpdateUserData() {
    accounts::UpdateUserDataRequest request{ToRawData(), accounts::UserDataPermission::Public};
    // request.Data is the new state; the exchange stores it in uploaded and returns the one
    // before. The next update thus builds on this one even if its answer is still outstanding.
    request.Before = std::exchange(uploaded, request.Data);
    WriteCopy(DeviceCopy, uploaded);
    PlayFabManager::Client().Call(
        std::move(request),
        [](const auto&) { PlayFabManager::SetMessage("Successfully updated the Players User Data!", false); },
        [](const accounts::Error& error) {
            PlayFabManager::SetMessage(
                "Error while updating the Players User Data: " + error.GenerateErrorReport(), true);
        },
        accounts::Delivery::Kept());
}

void PlayerTitleData::IncrementStatistic(const MatchOutcome& outcome, const MatchStatistics& values) {
    RankedStatistics.IncrementStatistics(outcome, values);
    // This has to follow the count above, because the primary legend is derived from the
    // statistics.
    PlayerProfile.PrimaryLegend = EnumName(RankedStatistics.PrimaryLegend());
    IncrementChallenges(UnlockableItemType::MatchesPlayed);
    if (outcome.won) IncrementChallenges(UnlockableItemType::MatchesWon);
    UpdatePlayFabChallenges();
}

void PlayerTitleData::CorrectResult(
    const MatchOutcome& counted, const MatchOutcome& real, const MatchStatistics& values) {
    // If the first count was right, nothing may change. MatchesPlayed is left alone below, since
    // the match itself was already counted.
    if (counted == real) return;
    RankedStatistics.CorrectResult(counted, real, values.CharacterChosen);
    if (real.won) IncrementChallenges(UnlockableItemType::MatchesWon);
    UpdatePlayFabChallenges();
}

void PlayerTitleData::ResetRejoinStatistics(const MatchStatistics& counted, bool isRanked) {
    RankedStatistics.TakeBackLoss(counted, isRanked);
    UpdatePlayFabChallenges();
}

void PlayerTitleData::IncrementChallenges(UnlockableItemType type) {
    const PlayFabAccountInventory& inventory = PlayFabAccount::Instance().Inventory();
    for (PlayerActiveUnlockableItem& challenge : ActiveUnlockableContent.Content) {
        // all_of is true for an empty list, so a challenge without requirements counts for
        // everybody.
        const bool counts =
            std::ranges::all_of(challenge.Requires, [&](const std::string& id) { return inventory.ContainsItem(id); });
        if (challenge.UnlockType == type && counts) ++challenge.FillAmount;
    }
}

// The progress is told first: it must stay if the game ends before the service has answered.
void PlayerTitleData::UpdatePlayFabChallenges() {
    UpdateUserData();
    accounts::GrantItemRequest request{
        .CatalogVersion = PlayFabManager::Instance()->catalogVersion, .Annotation = "Challenge completed!"};
    // A filled challenge stays in the list until its item has been granted, so each later call
    // asks for it again.
    for (const PlayerActiveUnlockableItem& challenge : ActiveUnlockableContent.Content)
        if (challenge.Filled()) request.ItemIds.push_back(challenge.ItemId);
    if (request.ItemIds.empty()) return;

    // The id is captured by value because another player may have logged in before the answer
    // comes, and his challenges must not be touched.
    const std::string player = PlayFabAccount::Instance().PlayFabId;
    PlayFabCloudScriptManager::Instance()->GrantItems(
        std::move(request), [player](const accounts::GrantItemRequestResult& result) {
            PlayFabAccount& account = PlayFabAccount::Instance();
            if (account.PlayFabId != player) return;
            // Only challenges whose items were really granted are removed; the others wait for the
            // next attempt.
            std::erase_if(account.TitleData.ActiveUnlockableContent.Content,
                [&](const auto& challenge) { return std::ranges::count(result.GrantedItemIds, challenge.ItemId) > 0; });
            account.TitleData.UpdateUserData();
            PlayFabManager::Instance()->UpdateBelongings();
        });
}

void PlayerTitleReadOnlyData::Update(const accounts::UserData& data) {
    General = ReadText<PlayerTitleReadOnlyDataGeneral>(data, "General");
    StoreInfo = ReadText<PlayerTitleReadOnlyDataStoreInfo>(data, "StoreInformation");
    // Two similar keys are read here: "StoreInformation" fills StoreInfo, while "StoreInfo" fills
    // Sales.
    Sales = ReadText<accounts::PlayerTitleDataStoreInfo>(data, "StoreInfo");
    PlayFabManager::Instance()->OnReadOnlyDataUpdated.Call(*this);
}

void PlayerTitleReadOnlyData::UpdateGeneral(PlayerTitleReadOnlyDataGeneral general) {
    General = std::move(general);
    // Listeners get the whole object after the assignment, with the parts that weren't renewed as
    // they were.
    PlayFabManager::Instance()->OnReadOnlyDataUpdated.Call(*this);
}

void PlayerTitleReadOnlyData::UpdateStoreInfo(PlayerTitleReadOnlyDataStoreInfo storeInfo) {
    StoreInfo = std::move(storeInfo);
    PlayFabManager::Instance()->OnReadOnlyDataUpdated.Call(*this);
}

}  // namespace vorlan
