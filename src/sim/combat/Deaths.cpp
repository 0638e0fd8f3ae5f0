/*
 * Takes a character from its death to its return or its final exit. OnCharacterDeath marks the
 * death, then signals the kill, the release of links and, where no respawn is allowed, the game
 * over; the handlers for those signals are here too. Otherwise it starts a countdown that
 * CheckRespawns advances tick by tick until it signals OnCharacterRespawn. The order matters:
 * credit is read from HitByLastCharacter, which the release step clears. The signals run their
 * handlers at once, so state changed by one is visible on the next line.
 */
#include "sim/combat/Deaths.h"

#include "sim/character/CharacterData.h"
#include "sim/character/CharacterModifiers.h"
#include "sim/character/EdgeGrabs.h"
#include "sim/character/Holds.h"
#include "sim/character/PlayerModifiers.h"
#include "sim/character/RespawnHelper.h"
#include "sim/combat/CharacterStateChanges.h"
#include "sim/combat/CharacterSystem.h"
#include "sim/combat/Items.h"
#include "sim/frame/AbstractGameType.h"

// Deaths, the credit for them, and the way back into the match.
namespace vorlan::sim {

// How long the body of a creature stays when nobody else removes it.
constexpr int FramesOfDeadCreature = 120;
// CheckRespawns puts the character on its spawn point once less than this much of the delay is
// left.
constexpr Fixed SecondsOnSpawnPoint = 0.5_fp;  // before it is back

// Shared by the respawn wait and the game over. Clearing the velocity along with the body leaves
// no old motion behind.
static void LeaveArena(Character& character) {
    character.DynamicBody.Enabled = false;
    character.CharacterInfo.GeneralInfo.Velocity = {0, 0};
}

void CharacterSystem::OnCharacterDeath(Frame& frame, EntityRefCharacter characterRef) {
    Character* character = frame.GetCharacter(characterRef);
    // IsDead is the guard against counting one death twice; it stays set until OnCharacterRespawn
    // clears it.
    if (!character || character->CharacterInfo.GeneralInfo.IsDead) return;
    CharacterInfo& info = character->CharacterInfo;
    info.GeneralInfo.IsDead = true;
    info.GeneralInfo.TotalDeaths += 1;
    // A removal frame that is already set is kept. A creature that dies on frame 1000 without one
    // gets 1120.
    if (character->CreatureInfo.IsCreature && info.DestroyOnFrame == 0)
        info.DestroyOnFrame = frame.Number + FramesOfDeadCreature;

    // The killer is read and signalled before OnCharacterReleaseAll, which resets this field to
    // None.
    const EntityRefCharacter killer = character->Fields.HitByLastCharacter;
    ActivatePlayerModifier(frame, *character, frame.GetCharacter(killer), CharacterModifierTrigger::OnDeath);
    frame.Signals.OnCharacterKill(killer, characterRef);
    if (character->Fields.CharacterData()->SpecialAbility.ResetOnDeath) ResetValue(frame, *character);
    frame.Signals.OnCharacterReleaseAll(characterRef);
    frame.Events.CharacterDeath(characterRef);

    const AbstractGameType& gameType = *frame.Global().GameState.GameType();
    // On this branch IsRespawning is not set, and OnCharacterGameOver calls LeaveArena itself.
    if (!gameType.CanRespawn(frame, *character)) {
        frame.Signals.OnCharacterGameOver(characterRef);
        return;
    }
    info.RespawnInfo.IsRespawning = true;
    info.RespawnInfo.CurrentRespawnDelay = gameType.RespawnDelay;
    LeaveArena(*character);
}

// A killer on the victim's own team gains nothing, which also covers a character that was its own
// last attacker. A creature without an owner still counts.
static void IncrementKills(Frame& frame, const Character& killed, Character& killer) {
    // Owner is still readable here because the kill is signalled before OnCharacterGameOver clears
    // it.
    const bool isSummoned = killed.CreatureInfo.IsCreature && !killed.CreatureInfo.Owner.IsNone();
    if (killer.Fields.TeamId == killed.Fields.TeamId || isSummoned) return;
    killer.CharacterInfo.GeneralInfo.TotalKills += 1;
    if (killer.CharacterInfo.SpecialAbilityInfo.Enabled)
        IncrementValue(frame, killer, CharacterSpecialAbilityTypes::Kills, 1);
}

// The OnKill modifiers and the event come before the team check, so they happen for a team mate's
// death as well; IncrementKills filters the count alone.
void CharacterSystem::OnCharacterKill(Frame& frame, EntityRefCharacter killerRef, EntityRefCharacter killedRef) {
    Character* killer = frame.GetCharacter(killerRef);
    if (!killer) return;
    Character* killed = frame.GetCharacter(killedRef);
    ActivatePlayerModifier(frame, *killer, killed, CharacterModifierTrigger::OnKill);
    frame.Events.CharacterKill(killerRef);
    if (killed) IncrementKills(frame, *killed, *killer);
}

// Cuts the links between this character and the rest of the match from both ends, so that nothing
// goes on pointing at someone who is out.
void CharacterSystem::OnCharacterReleaseAll(Frame& frame, EntityRefCharacter characterRef) {
    Character* character = frame.GetCharacter(characterRef);
    if (!character) return;
    DeactivateAllModifiers(frame, *character);
    for (Character& other : frame.GetAllCharacters()) {
        EntityRefCharacter& target = other.CharacterInfo.CharacterBotInfo.Targets.Opponent;
        if (target == characterRef) target = EntityRefCharacter::None();
    }
    frame.DestroyAttack(frame.GetAttack(character->CharacterState.LinkedAttack));
    // The edge is freed only if it still names this character; somebody else hanging there keeps
    // the place.
    if (EdgeGrab* edge = frame.GetEdgeGrab(character->Fields.LinkedEdgeGrab))
        if (edge->Fields.HangingCharacter == characterRef) edge->Fields.HangingCharacter = EntityRefCharacter::None();
    character->Fields.LinkedEdgeGrab = EntityRefEdgeGrab::None();
    // Death destroys the held item, whereas a launch in Hits.cpp merely drops it.
    if (Item* item = frame.GetItem(character->CharacterItemInfo.LinkedHoldingItem)) Destroy(frame, *item);
    // Without this, a later death with no new hit would credit the previous attacker again.
    character->Fields.HitByLastCharacter = EntityRefCharacter::None();
    ReleaseHolds(frame, *character);
}

// Creatures never come back this way. The signal goes out on the tick after the delay has run down
// to zero or below, not on the tick that uses it up.
void CheckRespawns(Frame& frame, Character& character) {
    CharacterRespawnInfo& respawn = character.CharacterInfo.RespawnInfo;
    if (!respawn.IsRespawning || character.CreatureInfo.IsCreature) return;
    // The flag makes the placement happen once per wait. A delay that starts below half a second
    // is placed on its first tick.
    if (!respawn.IsOnSpawnPosition && respawn.CurrentRespawnDelay < SecondsOnSpawnPoint) {
        respawn.IsOnSpawnPosition = true;
        SetSpawnPosition(frame, character, character.CharacterInfo.GeneralInfo.RoomIndex);
    }
    if (respawn.CurrentRespawnDelay > 0) respawn.CurrentRespawnDelay -= frame.DeltaTime();
    else frame.Signals.OnCharacterRespawn(character.EntityRef());
}

void CharacterSystem::OnCharacterRespawn(Frame& frame, EntityRefCharacter characterRef) {
    Character* character = frame.GetCharacter(characterRef);
    if (!character) return;
    character->CharacterInfo.GeneralInfo.IsDead = false;
    PassOverStateChanges(*character);
    RespawnCharacter(frame, *character);
}

void CharacterSystem::OnCharacterGameOver(Frame& frame, EntityRefCharacter characterRef) {
    Character* character = frame.GetCharacter(characterRef);
    if (!character) return;
    character->CharacterInfo.GeneralInfo.IsGameOver = true;
    LeaveArena(*character);
    // Has to be read before Owner is cleared below, or a summoned creature would pass for a member
    // of the team.
    const bool isMember =
        character->CreatureInfo.Owner.IsNone();  // his team may have been out long before his creature
    if (isMember) frame.Global().GameState.GameType()->UpdateTeamAlive(frame, character->Fields.TeamId);
    character->CreatureInfo.Owner = EntityRefCharacter::None();
    frame.Events.CharacterGameOver(characterRef);
}

// Compares the character's team with the winning one, so everyone outside that team is given the
// defeat animation.
void CharacterSystem::OnCharacterGameEnded(Frame& frame, EntityRefCharacter characterRef) {
    Character* character = frame.GetCharacter(characterRef);
    if (!character) return;
    const bool hasWon = character->Fields.TeamId == frame.Global().GameState.GameType()->GetWinningTeam(frame).TeamId;
    character->CharacterInfo.RequestAnimState = hasWon ? RequestAnimState::Victory : RequestAnimState::Defeat;
    character->CharacterInfo.GeneralInfo.InvurnableFrames = 0;
    frame.Events.CharacterGameEnded(characterRef);
}

}  // namespace vorlan::sim
