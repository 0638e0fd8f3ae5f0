// The matches of the tutorial, played at this device.

#include "app/AssetBundleManager.h"
#include "app/VorlanManager.h"
#include "match/flow/MatchManager.h"
#include "ui/menu/tutorial/TutorialManager.h"

namespace vorlan {

// Starts a tutorial match on this device from the settings of a step. The routine loads the menu
// scene, the arena and the characters of the bots and of the step one after another, and only then
// hands the match to MatchManager. It holds its own Ref to the step and its own copy of the
// player, because it goes on long after the caller has returned.
void TutorialManager::StartTutorialInGame(const TutorialInGame& step, const sim::RuntimePlayer& player) {
    StartRoutine(CRLoadRequiredAssetsAndStartGame(Ref<const TutorialInGame>(step), player));
}

Routine TutorialManager::CRLoadRequiredAssetsAndStartGame(Ref<const TutorialInGame> step, sim::RuntimePlayer player) {
    AssetBundleManager& content = *AssetBundleManager::Instance();
    co_await content.CRLoadSceneData(VorlanManager::Instance()->MenuConfig.menuScene);
    co_await content.CRLoadSceneData(step->arena);
    for (const sim::PlayerConfig& bot : step->runtimeConfig.GameConfig.Bots)
        co_await content.CRLoadCharacter(bot.CharactersAsEnum());
    for (const sim::Characters character : step->charactersToLoadBundle) co_await content.CRLoadCharacter(character);

    SimStartParameters match{.RuntimeConfig = step->runtimeConfig};
    // The names are set in the match's own copy, so the step keeps its settings. An arena "Pit"
    // gives "PitMapConfig" and "PitMap".
    match.RuntimeConfig.MapConfig = step->arena + "MapConfig";
    match.RuntimeConfig.Map = step->arena + "Map";
    match.SessionConfig = VorlanManager::Instance()->DeterministicConfig;
    MatchManager::Instance()->StartCustomMatch("", player, std::move(match), true, step->arena);
}

}  // namespace vorlan
