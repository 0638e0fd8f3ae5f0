/*
 * Answers where a bot's target, the edges, obstacles and threats are, and turns a target into
 * input. Targets come from the bot's record, and an opponent that can't be found gives way to the
 * stored position. MoveToTarget is the part that presses: it sets the direction, lets
 * MindObstacles correct it and then deals with height. It also keeps MoveTowardsTarget between
 * calls, so its result depends on earlier ones.
 */
#include "sim/bots/BotTargets.h"

#include "sim/bots/BotConfiguration.h"
#include "sim/character/CharacterStatus.h"
#include "sim/character/Invulnerability.h"
#include "sim/frame/Frame.h"

namespace vorlan::sim {

bool IsValidOpponent(const Character* character, const Character* opponent) {
    // The arguments can't be swapped: death and spawn protection are asked of the first.
    if (!character || !opponent || character->Fields.TeamId == opponent->Fields.TeamId) return false;
    if (character->CharacterInfo.GeneralInfo.IsDead) return false;
    // Spawn protection alone doesn't rule the first one out; it does so only if it outlasts that
    // of the other.
    return !IsInvurnableFromSpawn(*character) || !IsLongerInvurnable(*character, *opponent);
}

Character* GetOpponent(Frame& frame, const Character& bot) {
    return frame.GetCharacter(bot.CharacterInfo.CharacterBotInfo.Targets.Opponent);
}

FixedVector2 GetTargetPosition(const Frame& frame, const Character& bot, TargetType type) {
    const CharacterBotTargetInfo& targets = bot.CharacterInfo.CharacterBotInfo.Targets;
    const Character* opponent = frame.GetCharacter(targets.Opponent);
    // None is treated like Opponent. Other types use the stored position even while an opponent
    // exists.
    bool isOpponent = type == TargetType::Opponent || type == TargetType::None;
    return opponent && isOpponent ? opponent->Transform2D.Position : targets.Position;
}

int GetTargetDirection(const Frame& frame, const Character& bot, TargetType type) {
    return FixedMath::ToSign(GetTargetPosition(frame, bot, type).X - bot.Transform2D.Position.X);
}

bool IsFacingOpponent(const Frame& frame, const Character& bot) {
    // Without an opponent the bot counts as facing him, so nothing makes it turn.
    return !frame.GetCharacter(bot.CharacterInfo.CharacterBotInfo.Targets.Opponent) ||
           GetTargetDirection(frame, bot, TargetType::Opponent) == bot.CollisionInfo.faceDir;
}

bool IsCloseEnoughX(const Frame& frame, FixedVector2 a, FixedVector2 b, Fixed offset, bool useSensitivity) {
    // Widens the limit: an offset of 1 with the default sensitivity of 0.5 accepts a gap of 1.5.
    if (useSensitivity) offset += GetBotConfiguration(frame).XAxisDistanceSensitivity;
    return FixedMath::Abs(a.X - b.X) <= offset;
}

bool IsCloseEnoughY(const Frame& frame, FixedVector2 a, FixedVector2 b, Fixed offset) {
    return FixedMath::Abs(a.Y - b.Y) <= offset + GetBotConfiguration(frame).YAxisDistanceSensitivity;
}

// A speed of 0 still counts as rising, which takes in the very top of the jump.
bool RisesFromJump(const Character& bot) { return IsJumping(bot) && bot.CharacterInfo.GeneralInfo.Velocity.Y >= 0; }

// Whoever stands in the way, with no more room than that before him.
static const Character* FindObstacle(const Frame& frame, const Character& bot, int direction, Fixed left) {
    // Returns the first match in the order of the frame, which needn't be the nearest.
    for (const Character& other : frame.GetAllCharacters()) {
        if (&other == &bot || other.CharacterInfo.GeneralInfo.IsDead || !other.DynamicBody.Enabled) continue;
        const FixedVector2 way = other.Transform2D.Position - bot.Transform2D.Position;
        // Two boxes touch when their centres are as far apart as both extents together. With
        // extents of 0.5 each and 0.12 left, somebody 1.1 ahead is in the way and somebody 1.2
        // ahead isn't.
        const FixedVector2 room = other.DynamicBody.Shape.BoxExtents + bot.DynamicBody.Shape.BoxExtents;
        // Multiplying by the direction makes ahead positive on either side. A direction of 0 finds
        // nobody.
        if (way.X * direction > 0 && way.X * direction <= room.X + left && FixedMath::Abs(way.Y) < room.Y)
            return &other;
    }
    return nullptr;
}

// The target has to lie beyond the far side of the obstacle's box. Heading right past somebody at
// 2 with an extent of 0.5, a target at 2.6 is behind him and one at 2.4 isn't.
bool IsBehindSomebody(const Frame& frame, const Character& bot, FixedVector2 target, Fixed room) {
    const int direction = FixedMath::ToSign(target.X - bot.Transform2D.Position.X);
    const Character* obstacle = FindObstacle(frame, bot, direction, room);
    return obstacle &&
           (target.X - obstacle->Transform2D.Position.X) * direction > obstacle->DynamicBody.Shape.BoxExtents.X;
}

// Nobody runs on the spot: over who stands in the way it jumps, and before its goal it stops.
static void MindObstacles(const Frame& frame, Character& bot, FixedVector2 target) {
    Input& input = bot.CharacterInfo.CharacterBotInfo.BotInput;
    const int direction = FixedMath::ToSign(input.Directional.X);
    constexpr Fixed Step = 0.12_fp;
    // Applies only to a bot that stands on the ground and already faces the way it runs.
    if (input.Directional.X == 0 || !bot.CollisionInfo.below || bot.CollisionInfo.faceDir != direction) return;
    // With the goal beyond the obstacle the bot jumps and keeps its direction; otherwise the
    // obstacle stands at the goal and the run ends.
    if (IsBehindSomebody(frame, bot, target, Step)) input.Jump = true;
    else if (FindObstacle(frame, bot, direction, Step)) input.Directional.X = 0;
}

void MoveToTarget(Frame& frame, Character& bot, FixedVector2 target, Fixed softX, Fixed hardX, Fixed offsetY) {
    CharacterBotInfo& info = bot.CharacterInfo.CharacterBotInfo;
    FixedVector2 position = bot.Transform2D.Position;
    bool isNear = IsCloseEnoughX(frame, position, target, hardX, false);
    // Two limits keep the bot from starting and stopping all the time. With softX 1 and hardX 3 it
    // sets off at 4, goes on at 2 and stops at 1; pushed back to 2 it stays, until the gap exceeds
    // 3.
    if (!isNear) info.Targets.MoveTowardsTarget = true;
    // Comes second, so stopping wins if softX is ever larger than hardX.
    if (IsCloseEnoughX(frame, position, target, softX, false)) info.Targets.MoveTowardsTarget = false;

    // Within this distance no direction is pressed, whatever the limits say.
    const bool isThere = IsCloseEnoughX(frame, position, target, RunStep, false);
    bool hasRoom = softX != 0 || hardX != 0;
    // With both limits at 0 there is no room to keep, so the bot walks until it is there.
    // Otherwise it presses on while under way, or when it doesn't face its opponent.
    if (!isThere && (!hasRoom || info.Targets.MoveTowardsTarget || !IsFacingOpponent(frame, bot)))
        info.BotInput.Directional.X = FixedMath::ToSign(target.X - position.X);
    // Has to follow the choice of direction, because it reads and may clear it.
    MindObstacles(frame, bot, target);

    // Height matters only once the target is near enough sideways.
    if (!isNear) return;
    // With offsetY 1, a target 2 higher asks for a jump and one 2 lower for dropping through a
    // platform; 0.5 either way asks for nothing.
    Fixed height = target.Y - position.Y;
    if (height > offsetY && !IsJumping(bot)) info.BotInput.Jump = true;
    else if (height < -offsetY && bot.CollisionInfo.verticalLayer == SimLayer::Platform)
        info.BotInput.Directional.Y = -1;
}

const EdgeGrab* FindEdge(const Frame& frame, const Character& character, bool farthest) {
    const EdgeGrab* best = nullptr;
    Fixed bestDistance = 0;
    for (const EdgeGrab& edge : frame.GetAllEdgeGrabs()) {
        Fixed distance = FixedVector2::Distance(edge.Transform2D.Position, character.Transform2D.Position);
        // The first edge is always taken, so the starting distance of 0 does no harm in the search
        // for the nearest. Ties keep the earlier edge, and without edges the result is null.
        if (best && (farthest ? distance <= bestDistance : distance >= bestDistance)) continue;
        best = &edge;
        bestDistance = distance;
    }
    return best;
}

bool GetDistanceToEdgeGrab(const Frame& frame, const Character* character, FixedVector2& distance) {
    const EdgeGrab* edge = character ? FindEdge(frame, *character, false) : nullptr;
    // Signed and measured from the edge to the character, so a positive Y means above it. When
    // there is no edge the caller's value stays as it was.
    if (edge) distance = character->Transform2D.Position - edge->Transform2D.Position;
    return edge;
}

bool IsNearEdgeGrab(const Frame& frame, const Character* character, FixedVector2 maxDistances) {
    FixedVector2 distance{};
    return GetDistanceToEdgeGrab(frame, character, distance) &&
           (FixedMath::Abs(distance.X) <= maxDistances.X || distance.Y <= maxDistances.Y);
}

bool EndsGroundAhead(const Frame& frame, const Character& bot, int direction, Fixed room) {
    for (const EdgeGrab& edge : frame.GetAllEdgeGrabs()) {
        if (edge.Fields.FaceDir == direction) continue;  // there it begins
        const Fixed way = (edge.Transform2D.Position.X - bot.Transform2D.Position.X) * direction;
        // An edge counts on both sides: with room 1, one that lies 0.5 behind the bot still ends
        // the ground.
        if (way < room && way > -room) return true;
    }
    return false;
}

FixedVector2 TowardsThreat(const Frame& frame, const Character& bot) {
    const CharacterBotCombatDodgeInfo& info = bot.CharacterInfo.CharacterBotInfo.CombatInfo.DodgeInfo;
    const Attack* attack = frame.GetAttack(info.AttackThatWillHit);
    const Character* attacker = frame.GetCharacter(info.CharacterThatWillHit);
    // The attack goes before the attacker, as it may be in a different place from him.
    FixedVector2 threat = attack     ? attack->Transform2D.Position
                          : attacker ? attacker->Transform2D.Position
                                     : FixedVector2::Zero();
    return threat - bot.Transform2D.Position;
}

bool IsBlockedAttackerOpen(const Frame& frame, const Character& bot) {
    const CharacterBotCombatBlockedInfo& blocked = bot.CharacterInfo.CharacterBotInfo.CombatInfo.AttackBlockedInfo;
    // The end frame is included: with an end at 100 the attacker is open in frame 100 and no
    // longer in 101.
    return blocked.BlockedAtFrame > 0 && !blocked.BlockedAttacker.IsNone() && blocked.AttackEndFrame >= frame.Number;
}

}  // namespace vorlan::sim
