/*
 * Gathers the fighters of a coming match, gives them their colours and hands the list to whoever
 * draws the loading screen. StartLoadingScreen also starts a timer routine, at whose end the
 * screen counts as seen long enough. The handle of that routine doubles as the sign that a screen
 * is open, which is why StartLoadingScreen asks for it first and StopLoadingScreen has to be
 * called before the next start.
 */
#include "match/flow/LoadingScreenManager.h"

#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/SceneObject.h"
#include "sim/rules/Matchmaking.h"
#include "ui/AnimatedView.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(LoadingScreenManager, Component, (loadingScreenMinimumTime, loadingScreenWrapper), ())

void LoadingScreenManager::OnCreate() {
    if (!instance) instance = this;
}

bool LoadingScreenManager::LoadingScreenVisible() const {
    return loadingScreenWrapper && loadingScreenWrapper->IsActiveInHierarchy();
}

void LoadingScreenManager::StartLoadingScreen(const sim::PlayerConfig& localPlayer,
    const sim::RuntimeConfig& runtimeConfig, const std::vector<sim::PlayerConfig>& otherPlayers, bool isSpectator) {
    if (loadingScreenRoutine) return;
    if (const VorlanManager* game = VorlanManager::Instance()) game->ClearToasts();
    const std::vector<sim::PlayerConfig>& bots = runtimeConfig.GameConfig.Bots;
    std::vector<sim::PlayerConfig> people = otherPlayers;
    // Who only watches doesn't fight, so he takes no part in the choice of colours.
    if (!isSpectator) people.push_back(localPlayer);
    const std::map<int32_t, int32_t> colours = sim::ColoursInMatch(people, bots);
    std::vector<PlayerConfigLoadingScreen> shown;
    const auto show = [&](const sim::PlayerConfig& fighter, bool isPlayer, bool isLocal) {
        shown.push_back({fighter, isPlayer, isLocal});
        // The colour is changed in the copy for the screen, not in the configuration of the match.
        // The lookup throws for an unknown index, so whoever is shown must have been among the
        // people or bots given to ColoursInMatch.
        shown.back().PlayerConfig.ColorPaletteIndex = colours.at(fighter.IndexInRoom);
    };
    if (!isSpectator) show(localPlayer, true, true);
    for (const sim::PlayerConfig& bot : bots) show(bot, bot.BotConfig.HideBotInformation, false);
    for (const sim::PlayerConfig& player : otherPlayers) show(player, true, false);

    // Set before the return, so that nobody waits for a screen that isn't shown. With somebody to
    // meet it clears what the last screen left behind.
    isLoadingScreenDone = bots.empty() && otherPlayers.empty();
    if (isLoadingScreenDone) return;  // nobody to meet
    AnimatedView::Switch(nullptr, loadingScreenWrapper.Get());
    Started.Call(shown, runtimeConfig);
    loadingScreenRoutine = StartRoutine(CRCheckLoadingScreenTimer());
}

Routine LoadingScreenManager::CRCheckLoadingScreenTimer() {
    co_await RealSeconds(loadingScreenMinimumTime);
    isLoadingScreenDone = true;
}

void LoadingScreenManager::StopLoadingScreen() {
    // When this comes before the minimum time is over, isLoadingScreenDone stays false, since the
    // routine can't set it any more.
    StopRoutine(loadingScreenRoutine);
    AnimatedView::Switch(loadingScreenWrapper.Get(), nullptr);
}

}  // namespace vorlan
