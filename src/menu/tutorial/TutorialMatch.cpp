// The matches of the tutorial, played at this device.

#include "app/AssetBundleManager.h"
#include "app/VorlanManager.h"
#include "engine/objects/Random.h"
#include "match/flow/MatchManager.h"
#include "menu/lobby/LobbyManager.h"
#include "menu/tutorial/TutorialManager.h"

namespace vorlan {

// The routine goes on long after this call has returned, so it gets a Ref to the step and its own
// copy of the player instead of the caller's references.
void TutorialManager::StartTutorialInGame(const TutorialInGame& step, const sim::RuntimePlayer& player) {
    StartRoutine(CRLoadRequiredAssetsAndStartGame(Ref<const TutorialInGame>(step), player));
}

Routine TutorialManager::CRLoadRequiredAssetsAndStartGame(Ref<const TutorialInGame> step, sim::RuntimePlayer player) {
    AssetBundleManager& content = *AssetBundleManager::Instance();
    co_await content.CRLoadSceneData(VorlanManager::Instance()->MenuConfig.menuScene);
    co_await content.CRLoadSceneData(step->arena);
    for (const sim::Characters character : step->charactersToLoadBundle) co_await content.CRLoadCharacter(character);
    // Held by both the callback and this routine, so neither depends on how long the other lives.
    auto isOffline = std::make_shared<bool>(false);
    const Ref lobby(LobbyManager::Instance());
    MatchManager::Instance()->ChangeMind();
    lobby->InitialiseAndConnect(CloudRegionCode::none, Company::Bots, [isOffline] { *isOffline = true; }, {});
    // The wait also ends when the lobby is gone or has stopped without calling back. The flag
    // alone tells whether the match may begin.
    co_await Until([=] { return *isOffline || !lobby || !lobby->IsBusy(); });
    if (!*isOffline) co_return MatchManager::Instance()->OnCancelSearching();  // he is banned

    SimStartParameters match{.RuntimeConfig = step->runtimeConfig};
    MatchManager::UseArena(match.RuntimeConfig, step->arena);
    match.RuntimeConfig.Seed = RandomInt(1, 1 << 30);
    match.SessionConfig = VorlanManager::Instance()->DeterministicConfig;
    // Changes only this match's copy of the settings.
    match.SessionConfig.PlayerCount = 1;
    MatchManager::Instance()->StartCustomMatch("", player, std::move(match), true, step->arena);

    // Whoever leaves his lessons finds the rest as if he had finished them, and the splash scene, too, if he comes there.
    const auto isInMenu = [] { return VorlanManager::Instance()->InMenuScene(); };
    // The routine starts in the menu, so without this first wait the next one would be over at
    // once, and the tutorial completed before its match had begun.
    co_await Until([=] { return !isInMenu(); });
    co_await Until([=] { return isInMenu() || MatchManager::Instance()->IsLeaving(); });
    OnEventTutorialCompleted();
}

}  // namespace vorlan
