// The fighter whom the player has learned with stays his.

#include "app/Text.h"
#include "app/VorlanManager.h"
#include "menu/tutorial/TutorialManager.h"
#include "player/account/PlayFabCloudScriptManager.h"
#include "player/account/PlayFabManager.h"
#include "player/inventory/InventoryManager.h"

namespace vorlan {

static std::string ItemIdOf(const std::string& character) { return "character." + ToLower(character); }

static bool OwnsCharacter(const std::string& character) {
    return PlayFabAccount::Instance().CharacterInfo().GetCharacters().contains(ItemIdOf(character));
}

void TutorialManager::CheckTutorialCharacterGrant() {
    const std::string name = TutorialCharacterToBeGranted();
    if (name.empty() || grant.IsRunning()) return;
    const std::optional<sim::Characters> character = sim::FindCharacters(name);
    if (character) grant = StartRoutine(CRGrantTutorialCharacter(*character));
    else SetTutorialCharacterToBeGranted("");
}

// The key stays until the fighter is listed, so that a lost answer is asked for again at the next start.
Routine TutorialManager::CRGrantTutorialCharacter(sim::Characters character) {
    const std::string name(EnumName(character));
    PlayFabManager& backend = *PlayFabManager::Instance();
    co_await Until([&backend] { return backend.FullyLoggedIn() && backend.CharactersSynced(); });
    if (!OwnsCharacter(name)) {
        PlayFabCloudScriptManager::Instance()->GrantCharacterFromTutorial(
            {.ItemId = ItemIdOf(name), .CatalogVersion = backend.catalogVersion},
            [&backend](const accounts::GrantCharacterFromTutorialResult&) { backend.UpdateBelongings(); });
        co_await Until([name] { return OwnsCharacter(name); });
    }
    SetTutorialCharacterToBeGranted("");
    InventoryManager::Instance()->SetSelectedCharacter(character);
}

}  // namespace vorlan
