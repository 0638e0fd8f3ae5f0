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

// In the colours that they will wear in the arena.
static void DressApart(std::vector<PlayerConfigLoadingScreen>& players, const std::vector<sim::PlayerConfig>& bots) {
    const auto turn = [&](const sim::PlayerConfig* player) {
        const bool isBot = std::ranges::count(bots, player->IndexInRoom, &sim::PlayerConfig::IndexInRoom) > 0;
        return std::pair(isBot, player->IndexInRoom);
    };
    std::vector<sim::PlayerConfig*> inOrder;
    for (PlayerConfigLoadingScreen& shown : players) inOrder.push_back(&shown.PlayerConfig);
    std::ranges::sort(inOrder, {}, turn);
    std::vector<sim::PlayerConfig> worn;
    for (const sim::PlayerConfig* player : inOrder) worn.push_back(*player);
    sim::DressApart(worn, {});
    for (size_t i = 0; i < worn.size(); ++i) inOrder[i]->ColorPaletteIndex = worn[i].ColorPaletteIndex;
}

void LoadingScreenManager::StartLoadingScreen(const sim::PlayerConfig& localPlayer,
    const sim::RuntimeConfig& runtimeConfig, const std::vector<sim::PlayerConfig>& otherPlayers, bool isSpectator) {
    if (loadingScreenRoutine) return;
    if (const VorlanManager* game = VorlanManager::Instance()) game->ClearToasts();
    std::vector<PlayerConfigLoadingScreen> shown;
    if (!isSpectator) shown.push_back({localPlayer, true, true});
    for (const sim::PlayerConfig& bot : runtimeConfig.GameConfig.Bots)
        shown.push_back({bot, bot.BotConfig.HideBotInformation, false});
    for (const sim::PlayerConfig& player : otherPlayers) shown.push_back({player, true, false});

    isLoadingScreenDone = runtimeConfig.GameConfig.Bots.empty() && otherPlayers.empty();
    if (isLoadingScreenDone) return;  // nobody to meet
    AnimatedView::Switch(nullptr, loadingScreenWrapper.Get());
    DressApart(shown, runtimeConfig.GameConfig.Bots);
    Started.Call(shown, runtimeConfig);
    loadingScreenRoutine = StartRoutine(CRCheckLoadingScreenTimer());
}

Routine LoadingScreenManager::CRCheckLoadingScreenTimer() {
    co_await RealSeconds(loadingScreenMinimumTime);
    isLoadingScreenDone = true;
}

void LoadingScreenManager::StopLoadingScreen() {
    StopRoutine(loadingScreenRoutine);
    AnimatedView::Switch(loadingScreenWrapper.Get(), nullptr);
}

}  // namespace vorlan
