/*
 * Loads a player's profile and spreads it over the parts of the page. Show remembers the id and
 * asks for the profile, GetUserData then asks for the stored texts under `keys`, and CRFill hands
 * both to the parts and waits for the fighters. Each answer is compared with `playerId`, so one
 * for a profile that was left is dropped. An answer that failed, or came while the page was
 * inactive, sets `asksAgain`, and OnScreenEnabled then starts over.
 */
#include "menu/account/PlayerProfileManager.h"

#include "app/Numbers.h"
#include "app/OptionalParts.h"
#include "app/Text.h"
#include "app/VorlanManager.h"
#include "engine/controls/EventSystem.h"
#include "engine/objects/AuthoredType.h"
#include "player/account/StoredText.h"
#include "player/fighters/CharacterConfig.h"
#include "ui/MenuManager.h"

#include <algorithm>
#include <utility>

namespace vorlan {

VORLAN_COMPONENT(PlayerProfileManager, Component,
    (debug, keys, content, credentialsToggle, errorPopup, loadingOverlay, friendWrapperManager, playerInfoFields,
        playerSeasons, playerStatsFields, inventoryManager),
    (ShowOwn, OnScreenEnabled))

PlayerProfileManager* PlayerProfileManager::Instance() { return MenuManager::Get<PlayerProfileManager>(); }

// Compares with the account of this moment, whereas `isLocalPlayer` keeps the result from when the
// profile was opened.
bool PlayerProfileManager::IsLocalPlayerProfile() const { return playerId == PlayFabAccount::Instance().PlayFabId; }

void PlayerProfileManager::Show(std::string id) {
    playerId = id.empty() ? PlayFabAccount::Instance().PlayFabId : std::move(id);
    isLocalPlayer = IsLocalPlayerProfile();
    // A new request settles what an earlier one left open.
    asksAgain = false;
    SetShown(credentialsToggle, isLocalPlayer);
    content->ShowScreen(1);
    if (!content->Object().IsActiveInHierarchy()) return;
    loadingOverlay->SetActive(true);
    errorPopup->SetActive(false);
    // What belongs to the previous player goes at once, or it would stand under the new one until
    // the answers come.
    if (friendWrapperManager) friendWrapperManager->HideAll();
    if (inventoryManager) inventoryManager->Clear();
    if (playerInfoFields.characterPreview) playerInfoFields.characterPreview->ResetPreview();  // until he is known
    // The own record is already at hand, so the fighter needn't wait for the server.
    if (isLocalPlayer) playerInfoFields.UpdateCharacterIcon(PlayFabAccount::Instance().TitleData.PlayerProfile);
    PlayFabManager::Client().Call(
        accounts::GetPlayerProfileRequest{.PlayFabId = playerId},
        [self = Ref(this), asked = playerId](const accounts::GetPlayerProfileResult& result) {
            // The id is captured when asking, as `playerId` may have changed by the time this
            // runs.
            if (self && self->playerId == asked) self->GetUserData(result.PlayerProfile);
        },
        [self = Ref(this), asked = playerId](const accounts::Error& error) {
            if (self) self->ShowError(asked, error);
        });
}

void PlayerProfileManager::GetUserData(const accounts::PlayerProfileModel& profile) {
    PlayFabManager::Client().Call(
        accounts::GetUserDataRequest{.PlayFabId = playerId, .Keys = keys},
        [self = Ref(this), profile](const accounts::GetUserDataResult& result) {
            if (!self || self->playerId != profile.PlayerId) return;
            // The data isn't kept for an inactive page; it is asked for again once the page is
            // back.
            self->asksAgain = !self->IsActiveAndEnabled();
            if (self->asksAgain) return;
            // An earlier filling may still wait for its fighters and would go on beside the new
            // one.
            self->StopRoutine(self->filling);
            self->filling = self->StartRoutine(self->CRFill(profile, result.Data));
        },
        [self = Ref(this), asked = playerId](const accounts::Error& error) {
            if (self) self->ShowError(asked, error);
        });
}

// Both parameters are taken by value: the routine goes on after the callback that started it has
// returned, and references into the answer would dangle.
Routine PlayerProfileManager::CRFill(accounts::PlayerProfileModel profile, accounts::UserData userData) {
    if (friendWrapperManager) friendWrapperManager->UpdateUsingProfile(profile);
    const auto record = ReadText<PlayerTitleDataProfile>(userData, PlayerTitleData::PLAYER_PROFILE_INFO);
    auto statistics = ReadText<PlayerTitleDataStatistics>(userData, PlayerTitleData::RANKED_STATISTICS);
    playerInfoFields.Update(profile, record, isLocalPlayer);
    playerStatsFields.Update(profile, statistics.SyncToNewStructure());
    playerSeasons->UpdateSeason(profile);
    // The overlay goes before the fighters are asked for, so the rest can be read while they are
    // on their way.
    loadingOverlay->SetActive(false);
    if (inventoryManager) co_await inventoryManager->CRInitialiseUsingPlayer(profile.PlayerId);
}

void PlayerProfileManager::ShowError(const std::string& id, const accounts::Error& error) {
    // A late failure for another profile must not cover the one that is shown now.
    if (id != playerId) return;
    asksAgain = true;
    loadingOverlay->SetActive(false);
    errorPopup->SetActive(true);
    ::vorlan::LogError("The profile can't be loaded: {0}", error.GenerateErrorReport());
}

// Somebody else may have logged in since his own was shown.
void PlayerProfileManager::OnScreenEnabled() {
    // True only if the page was opened as the player's own and the account has changed since.
    // Somebody else's profile stays as it is.
    const bool isAnothersNow = isLocalPlayer && !IsLocalPlayerProfile();
    if (!IsActiveAndEnabled() || !(isAnothersNow || asksAgain)) return;
    StopRoutine(filling);
    filling = StartRoutine([this]() -> Routine {
        co_await WaitForFrames(2);
        // The empty id makes Show read the account anew; `playerId` would still name the former
        // one.
        Show(isLocalPlayer ? "" : playerId);
    });
}

void PlayerInfoFields::Update(
    const accounts::PlayerProfileModel& profile, const PlayerTitleDataProfile& record, bool isLocalPlayer) {
    if (editPlayerNameButton) {
        editPlayerNameButton->Object().SetActive(isLocalPlayer);
        // The player may be typing in a popup over this screen.
        if (isLocalPlayer && EventSystem::CanReach(*editPlayerNameButton)) editPlayerNameButton->Select();
    }
    playerIcon->UpdateUsingConfig(nullptr, profile.TotalValueToDateInUSD, profile.DisplayName, profile.PlayerId);
    UpdateCharacterIcon(record);
}

void PlayerInfoFields::UpdateCharacterIcon(const PlayerTitleDataProfile& record) {
    const CharacterConfig* character = record.PrimaryLegendConfig();
    // A record without a known fighter falls back to the one that a fresh record names. If that
    // gives none either, the parts keep what they show.
    if (!character) character = PlayerTitleDataProfile().PrimaryLegendConfig();
    if (!character) return;
    if (primaryLegend) primaryLegend->text = ToUpper(character->CharacterDisplayName());
    if (poster) poster->look = ToLower(EnumName(character->characterName));
    // For the own profile this runs twice, from Show and again from CRFill. The same fighter isn't
    // set a second time, which would begin his landing anew.
    if (characterPreview && !characterPreview->Shows(*character))  // he may still be landing
        characterPreview->UpdateCharacter(Wearing({.Character = character->characterName}), 0);
}

void PlayerStatsFields::Update(
    const accounts::PlayerProfileModel& profile, const PlayerTitleDataStatisticsValues& values) {
    auto show = [](const Ref<Label>& label, int value) {
        if (label) label->text = InThousands(value);
    };
    show(playerBattlePointsText, LeaderboardData::RatingOf(profile));
    show(battlesText, values.Online);
    show(winsText, values.Won);
    show(killsText, values.Kills);
    // A float beyond the range of int can't be converted, so the damage is capped first: 3e9
    // becomes 1000000000, which still fits below 2147483647.
    show(damageDoneText, int(std::min(values.DamageDone, 1e9f)));
}

}  // namespace vorlan
