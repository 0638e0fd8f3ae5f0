/*
 * Asks the service to make characters of the owned fighters, then adds those it has granted and
 * uploads their first level. StartSyncing gathers callbacks and starts one routine for them; the
 * routine waits in the menu, counts the answers that are still to come and starts over if the
 * player has changed. The callbacks run after the count has reached zero for the player who is
 * there.
 */
#include "player/account/PlayFabCharactersInventorySyncer.h"

#include "app/VorlanManager.h"
#include "player/account/PlayFabCloudScriptManager.h"
#include "player/account/PlayFabManager.h"

namespace vorlan {

void PlayFabCharactersInventorySyncer::StartSyncing(std::function<void()> callback) {
    callbacks.push_back(std::move(callback));
    // The callback is added first, so a size of 1 means that no routine was waiting or running.
    if (callbacks.size() == 1) backend.StartRoutine(CRSyncCharactersWithInventory());
}

Routine PlayFabCharactersInventorySyncer::CRSyncCharactersWithInventory() {
    co_await Until([] { return VorlanManager::Instance() && VorlanManager::Instance()->InMenuScene(); });
    std::string player;
    while (player != backend.Account.PlayFabId) {  // another one may have come meanwhile
        player = backend.Account.PlayFabId;
        // Starts at 1 for the answer to the migration itself. It is shared with the callbacks,
        // which may hold it longer than this round of the loop.
        auto answersToCome = std::make_shared<int>(1);
        MigrateCharacters(player, [answersToCome](int more) { *answersToCome += more; });
        co_await Until([answersToCome] { return *answersToCome == 0; });
    }
    hasSynced = true;
    // The list is emptied before the calls, so a callback that asks for another sync starts a new
    // routine and doesn't change the list being walked.
    for (const auto& callback : std::exchange(callbacks, {})) callback();
}

// `count` hears of each answer that is still to come and, with -1, of each that came.
void PlayFabCharactersInventorySyncer::MigrateCharacters(const std::string& player, std::function<void(int)> count) {
    PlayFabCloudScriptManager::Instance()->MigrateCharacters(
        {.CatalogVersion = backend.catalogVersion},
        [=, this](const accounts::MigrateCharactersResult& result) {
            // With two granted the count goes from 1 to 0, then to 1 and 2, and back to 0 as their
            // uploads are answered. The granted have to be counted within this same callback, or
            // the routine could take the 0 for the end.
            count(-1);
            // An answer for a former player still counts, but his characters mustn't go into the
            // account of the one who is here now.
            if (backend.Account.PlayFabId != player) return;
            for (const accounts::GrantCharacterToUserResult& granted : result.GrantedCharacters) {
                count(1);
                CreateCharacterAndTitleData(granted.CharacterId, granted.CharacterType, [count] { count(-1); });
            }
        },
        [count](const accounts::Error&) { count(-1); });
}

void PlayFabCharactersInventorySyncer::CreateCharacterAndTitleData(
    const std::string& characterId, const std::string& characterType, const std::function<void()>& answered) {
    // If the player has the type already, this is his existing wrapper, and the lines below
    // overwrite its id and level.
    const auto added = PlayFabAccount::Instance().CharacterInfo().AddCharacter(
        {.CharacterId = characterId, .CharacterType = characterType});
    CharacterTitleData& data = added->TitleData;
    data.CharacterId = characterId;
    data.CharacterLevel = {accounts::DefaultCharacterLevel};
    data.TalentTree.ClaimedNodes.reset();  // the service keeps the list it has
    // Success and failure both report to `answered`, so a failed upload doesn't hold up those who
    // wait.
    data.UpdateProfileData(answered, [answered](const accounts::Error&) { answered(); }, true);
}

}  // namespace vorlan
