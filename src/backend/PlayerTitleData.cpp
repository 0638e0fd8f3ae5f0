/*
 * Keeps the player's records in step with the PlayFab account. Update fills them from the server's
 * texts, the game changes them in memory, and UpdateUserData sends the whole set back. After a
 * match the statistics change first, then the challenges; filled challenges are granted as items
 * before the upload. The read-only data goes one way, from the server to its listeners.
 */
#include "backend/PlayerTitleData.h"

#include "app/VorlanManager.h"
#include "backend/PlayFabCloudScriptManager.h"
#include "backend/PlayFabManager.h"
#include "progression/inventory/InventoryManager.h"

#include <algorithm>

namespace vorlan {

CharacterConfig* PlayerTitleDataProfile::PrimaryLegendConfig() const {
    const InventoryManager* selection = InventoryManager::Instance();
    const auto legend = sim::FindCharacters(PrimaryLegend);
    // The selection is needed only if the stored name is no known fighter. With neither there is
    // nothing to look up.
    if (!legend && !selection) return nullptr;
    return VorlanManager::GetCharacterConfig(legend ? *legend : selection->defaultCharacter);
}

// A key that is absent, or that nobody can read, gives an empty record.
template <class Record>
static void ReadText(const accounts::UserData& data, const char* key, Record& record) {
    // Reset before the look-up, so that values of an earlier retrieval don't outlast a key that
    // has gone.
    record = {};
    const auto found = data.find(key);
    if (found == data.end()) return;
    try {
        ReadJson(JsonPlace(ParseJson(key, found->second.Value)), record);
    } catch (const JsonError& error) { LogError("{0}", error.what()); }
}

void PlayerTitleData::Update(const accounts::UserData& data) {
    // UpdateUserData does nothing until this is set, which keeps records that were never filled
    // from overwriting the server's. It must also be set before the upload at the end of this
    // method.
    dataRetrieved = true;
    ReadText(data, GENERAL, General);
    const auto version = data.find(LATEST_VERSION);
    GameVersion = version == data.end() ? "1.0.0" : version->second.Value;
    ReadText(data, REWARDED_ADS, RewardedAds);
    ReadText(data, REWARDS, Rewards);
    ReadText(data, PLAYER_PROFILE_INFO, PlayerProfile);
    ReadText(data, RANKED_STATISTICS, RankedStatistics);
    ReadText(data, UNLOCKABLE_CONTENT, ActiveUnlockableContent);
    ReadText(data, TUTORIAL_INFO, TutorialInformation);
    ReadText(data, STORE_INFO, StoreInformation);

    const auto statistics = data.find(RANKED_STATISTICS);  // others may see them since a later version
    // The upload asks for public permission for all keys, so statistics still marked private are
    // sent again with the rest.
    if (statistics != data.end() && statistics->second.Permission == accounts::UserDataPermission::Private)
        UpdateUserData();
}

std::map<std::string, std::optional<std::string>> PlayerTitleData::ToRawData() const {
    auto text = [](const auto& record) { return boost::json::serialize(WriteJson(record)); };
    // An empty list is sent as no value, which makes PlayFab remove the key instead of storing an
    // empty record.
    const bool hasChallenges = !ActiveUnlockableContent.Content.empty();
    return {{RANKED_STATISTICS, text(RankedStatistics)},
        {UNLOCKABLE_CONTENT, hasChallenges ? std::optional(text(ActiveUnlockableContent)) : std::nullopt},
        {LATEST_VERSION, GameVersion}, {REWARDED_ADS, text(RewardedAds)}, {REWARDS, text(Rewards)},
        {PLAYER_PROFILE_INFO, text(PlayerProfile)}, {TUTORIAL_INFO, text(TutorialInformation)},
        {GENERAL, text(General)}, {STORE_INFO, text(StoreInformation)}};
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
    // Taken from the statistics, so it has to follow their update to take this match into account.
    PlayerProfile.PrimaryLegend = EnumName(RankedStatistics.PrimaryLegend());
    IncrementChallenges(UnlockableItemType::MatchesPlayed);
    // A won match counts for both kinds of challenges, as played and as won.
    if (outcome.won) IncrementChallenges(UnlockableItemType::MatchesWon);
    UpdatePlayFabChallenges();
}

// Takes one match back out of the counters. They stop at 0, so 3 becomes 2 but 0 stays 0.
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
        // All required items must be owned for a challenge to advance; one without requirements
        // advances for everybody.
        const bool counts =
            std::ranges::all_of(challenge.Requires, [&](const std::string& id) { return inventory.ContainsItem(id); });
        if (challenge.UnlockType == type && counts) ++challenge.FillAmount;
    }
}

// With nothing filled the records are uploaded at once. Otherwise the upload waits for the answer
// to the grant and happens on success and on error alike, so the match's progress is saved either
// way.
void PlayerTitleData::UpdatePlayFabChallenges() const {
    accounts::GrantItemRequest request{
        .CatalogVersion = PlayFabManager::Instance()->catalogVersion, .Annotation = "Challenge completed!"};
    for (const PlayerActiveUnlockableItem& challenge : ActiveUnlockableContent.Content) {
        if (challenge.Filled()) request.ItemIds.push_back(challenge.ItemId);
    }
    if (request.ItemIds.empty()) return UpdateUserData();

    // Another player may have logged in by the time the answer comes. The id is therefore copied,
    // and the account is fetched anew and compared before anything changes.
    const std::string player = PlayFabAccount::Instance().PlayFabId;
    PlayFabCloudScriptManager::Instance()->GrantItems(
        std::move(request),
        [player](const accounts::GrantItemRequestResult& result) {
            PlayFabAccount& account = PlayFabAccount::Instance();
            if (account.PlayFabId != player) return;
            // Only what the server says it granted is removed. If "a" and "b" were asked for and
            // just "a" was granted, "b" stays filled and is asked for again next time.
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
    // The record is created even if its key is missing, so after an update it exists, though
    // perhaps empty.
    ReadText(data, "General", General.emplace());
    ReadText(data, "StoreInformation", StoreInfo.emplace());
    PlayFabManager::Instance()->OnReadOnlyDataUpdated.Call(*this);
}

// The new record is in place before the listeners are called, so they find it in the object they
// are given.
void PlayerTitleReadOnlyData::UpdateGeneral(PlayerTitleReadOnlyDataGeneral general) {
    General = std::move(general);
    PlayFabManager::Instance()->OnReadOnlyDataUpdated.Call(*this);
}

void PlayerTitleReadOnlyData::UpdateStoreInfo(PlayerTitleReadOnlyDataStoreInfo storeInfo) {
    StoreInfo = std::move(storeInfo);
    PlayFabManager::Instance()->OnReadOnlyDataUpdated.Call(*this);
}

}  // namespace vorlan
