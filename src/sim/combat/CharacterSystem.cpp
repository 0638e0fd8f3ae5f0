/*
 * Drives the fighters through a tick and turns signals from the match into changes of the
 * characters. Update settles who is played by a bot, lets the players begin and act, then has the
 * bots decide, and lets the bots act last. BeginTick may hold a character back or remove it; Act
 * handles respawn, state change and the character's own update. IsBot and ExecuteHFSM choose the
 * pass, so they are set before the first one. Hits arrive in OnHit, which picks a handler by the
 * kind of attack and by what the defender is doing.
 */
#include "sim/combat/CharacterSystem.h"

#include "base/Log.h"
#include "sim/character/CharacterData.h"
#include "sim/character/CharacterModifiers.h"
#include "sim/character/CharacterStateManager.h"
#include "sim/character/CharacterStatus.h"
#include "sim/character/EdgeGrabs.h"
#include "sim/character/Holds.h"
#include "sim/character/PlayerModifiers.h"
#include "sim/combat/CharacterStateChanges.h"
#include "sim/combat/CharacterUpdate.h"
#include "sim/combat/Deaths.h"
#include "sim/combat/Hits.h"
#include "sim/combat/Shields.h"
#include "sim/frame/PlayerInput.h"
#include "sim/frame/Teams.h"
#include "sim/tuning/AttackData.h"
#include "sim/tuning/CharacterStateData.h"
#include "sim/tuning/GameData.h"

namespace vorlan::sim {

static void CreateBots(Frame& frame) {
    const GameConfig& game = frame.RuntimeConfig().GameConfig;
    if (game.TutorialEnabled()) return;  // it brings its own
    for (int index = 0; index < int(game.Bots.size()); ++index) {
        const PlayerConfig& config = game.Bots[index];
        const PlayerData* data = config.CharacterData.Instance();
        Character* bot = data ? data->CreateCharacter(frame, config, CharacterRole::Bot) : nullptr;
        // An entry without data, or one that yields no character, is passed over and the others
        // still get their bots.
        if (!bot) continue;
        bot->Fields.PlayerConfigId = frame.AddPlayerConfigData(config);
        bot->CharacterInfo.CharacterBotInfo.UseBotsArray = true;
        // The position in the configured list, not a count of bots made: if entry 1 is skipped,
        // the bot of entry 2 still has index 2.
        bot->CharacterInfo.CharacterBotInfo.BotIndex = index;
    }
}

void CharacterSystem::OnInit(Frame& frame) {
    CreateBots(frame);
    // Teams are worked out once all bots exist. PlayersSpawned is set after that, even when no bot
    // was made.
    UpdateTeams(frame);
    frame.Global().GameState.PlayersSpawned = true;
}

static bool HasCharacter(Frame& frame, SimPlayerRef player) {
    for (const Character& character : frame.GetAllCharacters())
        if (character.Fields.Player == player) return true;
    return false;
}

void CharacterSystem::OnPlayerDataSet(Frame& frame, SimPlayerRef player) {
    const RuntimePlayer* record = frame.GetPlayerData(player);
    // Data may be set again for a player who already has a character. Without this check he would
    // get a second one.
    if (!record || HasCharacter(frame, player)) return;
    const PlayerConfig& config = record->PlayerConfig;
    Character* character = config.CharacterData->CreateCharacter(frame, config, CharacterRole::Player);
    if (!character) return;
    // CreateCharacter isn't told the player, so the link is made here. HasCharacter finds the
    // character by it from now on.
    character->Fields.Player = player;
    UpdateTeams(frame);
    if (frame.GameStart()) frame.Signals.OnGameStarted();
}

// With all of his lives, and for good in a match against time as well.
static void GiveUp(Frame& frame, Character& character) {
    CharacterInfo& info = character.CharacterInfo;
    const bool isReplaced = info.DestroyOnFrame > 0;
    // One that is out has nothing left to give up, which also makes repeated calls harmless while
    // the flag stays set. One with a removal frame has been replaced, and its successor is the one
    // to give up.
    if (info.GeneralInfo.IsGameOver || isReplaced) return;
    if (!info.GeneralInfo.IsDead) frame.Signals.OnCharacterDeath(character.EntityRef());
    // Set after the death signal, so that these values stand whatever its handlers did to lives
    // and respawn.
    info.GeneralInfo.Lifes = 0;
    info.RespawnInfo.IsRespawning = false;
    // Read again, because the death signal may already have ended his game, and the end must not
    // be signalled twice.
    if (!info.GeneralInfo.IsGameOver) frame.Signals.OnCharacterGameOver(character.EntityRef());
}

// A bot stands in for a player who isn't there, unless he was out before he left.
static void UpdateIsBot(Frame& frame, Character& character) {
    // Characters without a player keep the flags they were created with. On frames that aren't
    // verified, the last verified answer stands.
    if (character.Fields.Player.IsNone() || !frame.IsVerified) return;
    const SimInputFlags flags = frame.GetPlayerInputFlags(character.Fields.Player.Seat());
    const bool notPresent = HasFlag(flags, SimInputFlags::PlayerNotPresent);
    const bool hasGivenUp = HasFlag(flags, SimInputFlags::PlayerGaveUp);
    CharacterBotInfo& bot = character.CharacterInfo.CharacterBotInfo;
    // Once a bot has taken over, it stays for as long as the player is away, even after its game
    // is over. When the player is present again, the flag drops on the same tick.
    bot.IsBot = notPresent && (bot.IsBot || !character.CharacterInfo.GeneralInfo.IsGameOver);
    bot.ExecuteHFSM = bot.IsBot && !hasGivenUp && !character.Fields.CharacterData()->BotData.IsNone();
    // The empty root means that no behaviour has been set up yet, so this runs once and not on
    // each tick of absence.
    if (bot.IsBot && character.HFSMAgent.Data.Root_.IsNone())
        frame.Context().Bots.Setup(frame, character, frame.RuntimeConfig().PlayerNotPresentConfig.Ref());
    if (hasGivenUp) GiveUp(frame, character);
}

// Forgets entities that are gone, and wakes the character from a hold that nobody has on it any more.
static void DropLostLinks(Frame& frame, Character& character) {
    ReleaseLostHolds(frame, character);
    // References can outlive their entities. Each is looked up, and the ones that find nothing are
    // reset, so that later steps don't follow them.
    EntityRefCharacter& striker = character.Fields.HitByLastCharacter;
    if (!frame.GetCharacter(striker)) striker = {};
    if (!frame.GetItem(character.CharacterItemInfo.LinkedHoldingItem)) character.CharacterItemInfo = {};
    if (!frame.GetAttack(character.CharacterState.LinkedAttack)) character.CharacterState.LinkedAttack = {};
}

static void HoldDuringFreeze(Frame& frame, Character& character) {
    if (!character.CharacterInfo.StunnedInfo.IsStunned()) UpdateFrozenInput(frame, character);
    // Stays set until BeginTick lets the character go on, or until the end-of-game update clears
    // it.
    character.CustomAnimator.freeze = true;
}

static void RemoveCharacter(Frame& frame, Character& character) {
    // The order matters: holds and team are undone while the character still exists, and the teams
    // are counted anew when it is gone. The reference must not be used after the destruction.
    frame.Signals.OnCharacterReleaseAll(character.EntityRef());
    RemoveFromTeam(frame, character);
    frame.DestroyCharacter(&character);
    UpdateTeams(frame);
}

static void CheckAndActivateSpawnModifiers(Frame& frame, Character& character) {
    CharacterModifierInfo& modifiers = character.CharacterModifierInfo;
    // The flag is cleared on use, so these modifiers are given once. A character that spawns
    // frozen keeps the flag and gets them on its first free tick, since BeginTick checks the
    // freeze first.
    if (modifiers.SpawnedLastFrame) {
        ActivatePlayerModifier(frame, character, nullptr, CharacterModifierTrigger::Permanent);
        ActivatePlayerModifier(frame, character, nullptr, CharacterModifierTrigger::OnSpawn);
        modifiers.SpawnedLastFrame = false;
    }
    if (modifiers.TransformedLastFrame) {
        ActivatePlayerModifier(frame, character, nullptr, CharacterModifierTrigger::OnCharacterTransformation);
        modifiers.TransformedLastFrame = false;
    }
}

static bool IsSteeredByBot(const Character& character) {
    const CharacterBotInfo& bot = character.CharacterInfo.CharacterBotInfo;
    return bot.IsBot && bot.ExecuteHFSM;
}

// Whether the character acts on this tick.
static bool BeginTick(Frame& frame, Character& character) {
    const CharacterInfo& info = character.CharacterInfo;
    // Checked before the removal: a character due to go on frame 120 but frozen until 125 is
    // removed only when the freeze ends.
    if (info.FreezeFrameData.IsFreezing()) {
        HoldDuringFreeze(frame, character);
        return false;
    }
    // 0 means that no removal is planned. With 120, the character still acts on frame 119 and is
    // gone on 120.
    if (info.DestroyOnFrame >= 1 && frame.Number >= info.DestroyOnFrame) {
        RemoveCharacter(frame, character);
        return false;
    }
    DropLostLinks(frame, character);
    CheckAndActivateSpawnModifiers(frame, character);
    character.CustomAnimator.freeze = false;
    return true;
}

static void Decide(Frame& frame, Character& bot) {
    // Emptied first, or buttons from the last tick would stay pressed when the bot chooses nothing
    // new.
    bot.CharacterInfo.CharacterBotInfo.BotInput = {};
    frame.Context().Bots.Update(frame, bot);
}

static void Act(Frame& frame, Character& character) {
    // Respawns come first, so that a character that returns here is no longer skipped by the two
    // calls below. The state change comes before the update, which overwrites the last state id it
    // is compared with.
    CheckRespawns(frame, character);
    NotifyOthersIfStateChanged(frame, character);
    UpdateCharacter(frame, character);
}

void CharacterSystem::Update(Frame& frame) {
    const GameState& state = frame.Global().GameState;
    // With a delay of 60, frames 0 to 59 do nothing and 60 is the first to run.
    if (frame.Number < frame.RuntimeConfig().GameData->GeneralGameData.InitialSpawnDelayInFrames) return;
    if (!state.IsPlaying()) {
        if (state.EndgameSent) EndGamePositionUpdate(frame);
        return;
    }
    // Runs during a global freeze as well, so leaving or giving up takes effect without waiting
    // for its end.
    for (Character& character : frame.GetAllCharacters()) UpdateIsBot(frame, character);
    if (frame.Global().FreezeFrameData.IsFreezing()) {
        for (Character& character : frame.GetAllCharacters()) HoldDuringFreeze(frame, character);
        return;
    }
    for (Character& character : frame.GetAllCharacters())
        if (!IsSteeredByBot(character) && BeginTick(frame, character)) Act(frame, character);
    // Bots see what players do on this tick, but not what other bots do: the last one to decide would win more often.
    for (Character& bot : frame.GetAllCharacters())
        if (IsSteeredByBot(bot) && BeginTick(frame, bot)) Decide(frame, bot);
    // The answer of BeginTick isn't kept, so the freeze is tested again. A bot frozen since it
    // decided, for example by a bot earlier in this loop, doesn't act either.
    for (Character& bot : frame.GetAllCharacters())
        if (IsSteeredByBot(bot) && !bot.CharacterInfo.FreezeFrameData.IsFreezing()) Act(frame, bot);
}

void CharacterSystem::OnCharacterDestroy(Frame& frame, Character& character) {
    // A bot's blackboard lives in the frame's bot memory and not in the character, so it has to be
    // released separately.
    frame.BotMemory().DestroyBlackboardMemory(character);
}

void CharacterSystem::OnCharacterEffect(Frame& frame, EntityRefCharacter characterRef, AssetRefEffectConfig effect) {
    Character* character = frame.GetCharacter(characterRef);
    if (!character) return;
    // Recorded so that a later state change can stop the effect. For a character that is gone
    // there is neither a record nor an event.
    character->CharacterState.AddExecutedEffect(effect);
    frame.Events.CharacterEffect(characterRef, effect);
}

void CharacterSystem::OnCharacterEffectExit(
    Frame& frame, EntityRefCharacter characterRef, AssetRefEffectConfig effect) {
    Character* character = frame.GetCharacter(characterRef);
    if (!character) return;
    character->CharacterState.RemoveExecutedEffect(effect);
    frame.Events.CharacterEffectExit(characterRef, effect);
}

void CharacterSystem::OnCharacterSpecialAbilityChange(
    Frame& frame, EntityRefCharacter character, Fixed value, Fixed maxValue) {
    frame.Events.CharacterSpecialAbilityChange(character, value, maxValue);
}

void CharacterSystem::OnCharacterModifiersChanged(Frame& frame, EntityRefCharacter characterRef,
    const CharacterModifier&, const CharacterModifier& newModifiers, bool addModifier) {
    Character* character = frame.GetCharacter(characterRef);
    if (character && addModifier) AddModifier(*character, newModifiers);
}

void CharacterSystem::OnTriggerDynamicCharacterEdgeGrab(
    Frame&, Character& character, EdgeGrab& edgeGrab, SimDynamicCollisionInfo) {
    RequestEdgeGrab(character, edgeGrab);
}

static bool IsCountering(const Character& defender) {
    // There may be no current state. Even in a counter state, only the frames of its counter
    // window turn a hit back.
    const CharacterStateData* state = defender.CharacterState.CurrentState();
    return state && state->StateType == CharacterStateType::SpecialAttackCounter &&
           state->Counter.Execute(defender.CharacterState.FramesAlive);
}

void CharacterSystem::OnHit(Frame& frame, const AttackInfo& attackInfo, Character& defender, Attack& attack) {
    Character* attacker = frame.GetCharacter(attack.Fields.Source);
    if (!attacker) {
        frame.DestroyAttack(&attack);  // its owner has left the match
        return;
    }
    const AttackData& data = *attack.Fields.AttackData();
    // Grabs and absorbs are sorted out before blocking and countering are asked about, so neither
    // a shield nor a counter stops them.
    if (data.IsGrab()) return OnHitGrab(frame, defender, attack, *attacker);
    if (data.IsRemoteGrab()) return OnHitRemoteGrab(frame, defender, attack, *attacker);
    if (data.IsAbsorb()) return OnHitAbsorb(frame, defender, attack, *attacker);
    // This kind frees both sides from the absorb and goes straight on to the damage, past shield
    // and counter. For other attacks blocking is asked first, so a defender who does both blocks.
    if (data.IsAbsorbShoot()) ReleaseAbsorbBoth(defender, *attacker);
    else if (IsBlocking(defender)) return OnHitBlock(frame, attackInfo, defender, attack, *attacker);
    else if (IsCountering(defender)) return OnHitCounter(frame, attackInfo, defender, attack, *attacker);
    OnHitDamage(frame, attackInfo, defender, attack, *attacker);
}

}  // namespace vorlan::sim
