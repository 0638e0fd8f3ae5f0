/*
 * Uses the slider's value as an index into VorlanManager's list of bot difficulties. ShowPopup
 * looks up the room's difficulty there and places the slider on it. Each move of the slider reads
 * the list again, shows the chosen name and icon and tells RoomManager, which turns it into a rule
 * of the room.
 */
#include "menu/room/RoomDifficultiesManager.h"

#include "app/LocalizationManager.h"
#include "engine/objects/AuthoredType.h"
#include "menu/room/RoomManager.h"
#include "sim/bots/BotConfiguration.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(
    RoomDifficultiesManager, Component, (difficultyText, difficultyIcon, difficultySlider), (OnValueChanged))

std::string RoomDifficultiesManager::NameOf(const sim::BotDifficultyConfigurationLink& difficulty) {
    const sim::BotDifficultyConfiguration* known = difficulty.Instance();
    const std::string name = known ? known->Difficulty : difficulty.Guid;
    return LocalizationManager::GetLocalizedValue("menu.room.difficulties." + name, name);
}

void RoomDifficultiesManager::ShowPopup(const RoomProperties& properties) {
    const std::vector<BotDifficultyMenuConfig> all = VorlanManager::Instance()->RoomBotDifficulties();
    const std::string current = VorlanManager::Instance()->GetBotDifficulty(properties.BotDifficultyGuid, true).Guid;
    const auto at = std::ranges::find(all, current, [](const auto& each) { return each.BotDifficulty.Guid; });
    // An empty list ends here too, so the subtraction below can't wrap around. With four entries
    // the slider runs from 0 to 3, and the third one sits at 2.
    if (at == all.end()) return;
    Object().SetActive(true);
    difficultySlider->maxValue = float(all.size() - 1);
    difficultySlider->SetValue(float(at - all.begin()), false);
    Show(*at);
}

void RoomDifficultiesManager::OnValueChanged() {
    const BotDifficultyMenuConfig chosen =
        VorlanManager::Instance()->RoomBotDifficulties().at(size_t(difficultySlider->value));
    Show(chosen);
    if (RoomManager* room = RoomManager::Instance()) room->OnDifficultyChanged(chosen);
}

void RoomDifficultiesManager::Show(const BotDifficultyMenuConfig& difficulty) {
    difficultyText->text = NameOf(difficulty.BotDifficulty);
    difficultyIcon->sprite = difficulty.icon;
}

}  // namespace vorlan
