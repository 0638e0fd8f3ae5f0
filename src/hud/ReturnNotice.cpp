#include "hud/ReturnNotice.h"

#include "app/LocalizationManager.h"
#include "app/OptionalParts.h"
#include "app/Text.h"
#include "engine/objects/AuthoredType.h"
#include "match/flow/GameManager.h"
#include "player/rooms/PlayerConfigs.h"

#include <cmath>

namespace vorlan {

VORLAN_COMPONENT(ReturnNotice, Component, (back, felledBy), ())

static std::string WhatFelled(const sim::Frame& frame, sim::EntityRefCharacter striker) {
    const sim::Character* character = frame.GetCharacter(striker);
    const sim::Character* owner = character ? frame.GetCharacter(character->CreatureInfo.Owner) : nullptr;
    if (!character) return LocalizationManager::GetLocalizedValue("match.felled.nobody");
    return LocalizationManager::FormatLocalizedValue(
        "match.felled.by", {NameOf(frame.GetPlayerConfig(owner ? *owner : *character))});
}

void ReturnNotice::OnFrame() {
    if (!GameManager::SimRunning()) return;
    const sim::Frame& frame = *GameManager::CurrentFrame();
    const sim::Character* player = GameManager::GetLocalPlayer();
    const sim::CharacterInfo* info = player ? &player->CharacterInfo : nullptr;
    const bool isAway =
        info && info->GeneralInfo.IsDead && info->RespawnInfo.IsRespawning && frame.Global().GameState.IsPlaying();
    SetShown(back, isAway);
    if (player && !info->GeneralInfo.IsDead) lastStriker = player->Fields.HitByLastCharacter;
    if (!isAway) return;
    SetText(felledBy, ToUpper(WhatFelled(frame, lastStriker)));
    const int seconds = std::max(int(std::ceil(info->RespawnInfo.CurrentRespawnDelay.ToFloat())), 1);
    SetText(back, ToUpper(LocalizationManager::FormatLocalizedValue("match.back", {std::to_string(seconds)})));
}

}  // namespace vorlan
