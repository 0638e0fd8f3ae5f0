/*
 * Manages what lies over a match: cards that are handed out on request, parts that vanish between
 * matches and the count of creatures left in a wave. OnCreate hides the cards, and DeliverPortrait
 * makes one ready and shows it. OnGameStart puts all of that back for the next match.
 */
#include "hud/HudController.h"

#include "app/OptionalParts.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "match/flow/GameManager.h"
#include "ui/AnimatedView.h"

namespace vorlan {

VORLAN_COMPONENT(HudController, Component,
    (main, portraits, maxLifesToShow, atUpperEdge, passing, remainingCount, remainingCountText), ())

void HudController::OnCreate() {
    instance = this;
    for (const Ref<PortraitView>& portrait : portraits) SetShown(portrait, false);
}

void HudController::OnStart() {
    for (int i = 0; i < int(portraits.size()); ++i)
        if (auto* portrait = GetPortrait(i)) portrait->UpdateAffectedAssets(VorlanManager::TeamConfigurationOf(i));
    if (VorlanManager::Instance() && VorlanManager::Instance()->cinematicMode) SetShown(main, false);
}

void HudController::OnFrame() {
    if (!GameManager::SimRunning()) return;
    const sim::GameState& state = GameManager::CurrentFrame()->Global().GameState;
    // Once the match is over, the count stays as it was last shown.
    if (state.Phase == sim::GamePhase::GameOver) return;
    const int creatures = state.Survival.CurrentWave.CreaturesToKill;
    // With no creatures to kill, as outside of waves, the count is hidden.
    SetShown(remainingCount, creatures > 0);
    SetRemaining(std::to_string(creatures));
}

void HudController::OnGameStart(sim::SimGame&) {
    HideAll();
    // HideAll leaves this mark alone, so it has to be cleared here for the new match.
    for (const Ref<PortraitView>& portrait : portraits)
        if (portrait) portrait->Delivered = false;
}

void HudController::HideAll() {
    for (const Ref<PortraitView>& portrait : portraits) SetShown(portrait, false);
    for (const Ref<SceneObject>& part : passing) AnimatedView::Switch(part.Get(), nullptr);
}

void HudController::SetRemaining(const std::string& count) { SetText(remainingCountText, count); }

PortraitView* HudController::GetPortrait(int index) const {
    return index >= 0 && size_t(index) < portraits.size() ? portraits[size_t(index)].Get() : nullptr;
}

PortraitView* HudController::DeliverPortrait(int index, int teamId) {
    PortraitView* portrait = GetPortrait(index);
    if (!portrait) return nullptr;
    portrait->Object().SetActive(true);
    // Cards are used again from match to match, so the lives of the last one must go.
    portrait->EmptyLives();
    portrait->UpdateAffectedAssets(VorlanManager::TeamConfigurationOf(teamId));
    portrait->Delivered = true;
    return portrait;
}

}  // namespace vorlan
