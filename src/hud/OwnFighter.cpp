/*
 * Dresses the stage whenever it is enabled, with the greeting set before the fighter is put there.
 * The result must be known by then.
 */
#include "hud/OwnFighter.h"

#include "engine/objects/AuthoredType.h"
#include "match/flow/GameManager.h"
#include "match/flow/MatchManager.h"
#include "sim/rules/Matchmaking.h"

namespace vorlan {

VORLAN_COMPONENT(OwnFighter, Component, (stage), ())

void OwnFighter::OnEnable() {
    stage->greeting = GameManager::Instance()->gameEndData.HasWon() ? "Cheer" : "Sulk";
    // A copy, so that the colours of this match don't get into the player's stored choice.
    sim::PlayerConfig fighter = MatchManager::Instance()->playerConfig.PlayerConfig;
    const sim::Character* played = GameManager::GetLocalPlayer();
    if (played) fighter.ColorPaletteIndex = sim::ColoursOf(*GameManager::CurrentFrame(), *played);  // as he has fought
    stage->UpdateCharacterUsingPlayerConfig(fighter, 0);
}

}  // namespace vorlan
