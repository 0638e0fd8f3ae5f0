/*
 * Gathers the striker's text while the local player lives and shows it once he is dead and waiting
 * to return. The text is built ahead of time because the striker may no longer be found by then.
 * Both halves run from the same frame method, so a dead player's text stays as it was at his last
 * living frame.
 */
#include "hud/ReturnNotice.h"

#include "app/LocalizationManager.h"
#include "app/OptionalParts.h"
#include "app/Text.h"
#include "engine/objects/AuthoredType.h"
#include "match/flow/GameManager.h"
#include "player/rooms/PlayerConfigs.h"

#include <cmath>
#include <utility>

namespace vorlan {

VORLAN_COMPONENT(ReturnNotice, Component, (back, felledBy), ())

static std::string WhoStrikes(const sim::Frame& frame, const sim::Character& striker) {
    // A creature's blow counts for its owner if he can be found. Without any player name, the
    // general text for creatures is used.
    const sim::Character* owner = frame.GetCharacter(striker.CreatureInfo.Owner);
    const std::string name = NameOf(frame.GetPlayerConfig(owner ? *owner : striker));
    if (name.empty()) return LocalizationManager::GetLocalizedValue("match.felled.creature");
    return LocalizationManager::FormatLocalizedValue("match.felled.by", {name});
}

void ReturnNotice::RememberStriker(const sim::Frame& frame, const sim::Character& player) {
    const sim::EntityRefCharacter striker = player.Fields.HitByLastCharacter;
    // The exchange stores the new striker and hands back the old one, so the text is built on a
    // change and not on each frame.
    const bool isAnother = std::exchange(lastStriker, striker) != striker;
    if (const sim::Character* character = frame.GetCharacter(striker)) {
        if (isAnother) felled = WhoStrikes(frame, *character);
    } else if (!player.CharacterInfo.IsInKnockback()) {
        // A striker who has vanished is still blamed while his blow carries the player along.
        felled.clear();
    }
}

void ReturnNotice::OnFrame() {
    if (!GameManager::SimRunning()) return;
    const sim::Frame& frame = *GameManager::CurrentFrame();
    const sim::Character* player = GameManager::GetLocalPlayer();
    const sim::CharacterInfo* info = player ? &player->CharacterInfo : nullptr;
    const bool isAway =
        info && info->GeneralInfo.IsDead && info->RespawnInfo.IsRespawning && frame.Global().GameState.IsPlaying();
    SetShown(back, isAway);
    if (info && !info->GeneralInfo.IsDead) RememberStriker(frame, *player);
    if (!isAway) return;
    SetText(felledBy, ToUpper(felled.empty() ? LocalizationManager::GetLocalizedValue("match.felled.nobody") : felled));
    // Rounded up and at least 1: 2.1 seconds show as 3, and 0 still shows as 1.
    const int seconds = std::max(int(std::ceil(info->RespawnInfo.CurrentRespawnDelay.ToFloat())), 1);
    SetText(back, ToUpper(LocalizationManager::FormatLocalizedValue("match.back", {std::to_string(seconds)})));
}

}  // namespace vorlan
