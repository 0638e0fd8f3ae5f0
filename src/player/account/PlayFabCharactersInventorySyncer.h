#pragma once

#include "engine/objects/Routine.h"

#include <functional>
#include <string>
#include <vector>

namespace vorlan {

class PlayFabManager;

// Has every fighter that is owned as an item made a character of the player's, which can learn and be rated.
class PlayFabCharactersInventorySyncer {
public:
    explicit PlayFabCharactersInventorySyncer(PlayFabManager& backend) : backend(backend) {}

    void StartSyncing(std::function<void()> callback);  // whoever asks meanwhile waits for the same one
    bool HasSynced() const { return hasSynced; }        // at least once

private:
    Routine CRSyncCharactersWithInventory();
    void MigrateCharacters(const std::string& player, std::function<void(int)> count);
    // Who was just granted: adds him with his first level and uploads that.
    static void CreateCharacterAndTitleData(
        const std::string& characterId, const std::string& characterType, const std::function<void()>& answered);

    PlayFabManager& backend;
    std::vector<std::function<void()>> callbacks;  // it runs as long as there is one
    bool hasSynced = false;
};

}  // namespace vorlan
