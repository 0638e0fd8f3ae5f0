/*
 * Places a character at a spawn point and resets it for a fresh life. The two steps are separate:
 * RespawnCharacter doesn't choose a place, so SetSpawnPosition has to come first where a new one
 * is wanted. The shorter RespawnCharacter looks up the player's configuration and passes it on.
 */
#include "sim/character/RespawnHelper.h"

#include "sim/character/CharacterBody.h"
#include "sim/character/CharacterData.h"
#include "sim/frame/Frame.h"
#include "sim/tuning/GameData.h"
#include "sim/tuning/MapConfig.h"

namespace vorlan::sim {

void SetSpawnPosition(Frame& frame, Character& character, int32_t index) {
    const std::vector<Point>& points = frame.RuntimeConfig().MapConfig->SpawnPoints->Points;
    // A number below 0 or past the end is replaced by a random one from the frame. The list must
    // hold at least one point.
    if (index < 0 || size_t(index) >= points.size()) index = frame.RandomInt(0, int32_t(points.size()));
    character.Transform2D.Position = points[size_t(index)].Position;
    character.CollisionInfo.faceDir = points[size_t(index)].faceDirection;
}

void RespawnCharacter(Frame& frame, Character& character, const PlayerConfig& playerConfig) {
    CharacterInfo& info = character.CharacterInfo;
    character.DynamicBody.Enabled = true;
    info.GeneralInfo.TotalDamage = 0;
    // Only bots have some at the start; the record of a player may say what it likes.
    const bool isBot = info.CharacterBotInfo.IsBot && character.Fields.Player.IsNone();
    if (isBot) info.GeneralInfo.TotalDamage = playerConfig.BotConfig.InitialDamage;
    info.StunnedInfo.StunnedFrames = 0;
    info.GrabInfo.GrabbedFrames = 0;
    info.GeneralInfo.ShieldAmount = character.Fields.CharacterData()->Shield.Strength;
    info.RequestAnimState = RequestAnimState::Spawn;
    info.PrimaryAnimState = PrimaryAnimState::None;
    info.GeneralInfo.InvurnableFrames = frame.RuntimeConfig().GameData->GeneralGameData.InvurnableFramesWhenRespawning;
    // Ties to fighters from the former life are cut.
    character.Fields.HitByLastCharacter = character.Fields.GrabbingCharacter = character.Fields.GrabbedByCharacter =
        EntityRefCharacter::None();
    info.LagInfo.Land = 0;
    info.GeneralInfo.Velocity = {0, 0};
    character.CollisionInfo.ClearAllAirStateExecution();
    info.RespawnInfo.Reset();
    // Size comes first: MakeRoom has to fit the body at the size it will now have.
    ResetDynamicBodySize(frame, character);
    MakeRoom(frame, character);  // spawn points are made for fighters, not for giants
    if (info.CharacterBotInfo.IsBot) frame.Context().Bots.Setup(frame, character, info.CharacterBotInfo.Difficulty_);
    character.CharacterModifierInfo.SpawnedLastFrame = true;
    // Sent last, when the fields above hold their new values.
    frame.Events.CharacterSpawn(character.EntityRef());
}

void RespawnCharacter(Frame& frame, Character& character) {
    RespawnCharacter(frame, character, frame.GetPlayerConfig(character));
}

}  // namespace vorlan::sim
