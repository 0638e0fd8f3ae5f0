#include "sim/bots/BotTargets.h"

#include "sim/bots/BotConfiguration.h"
#include "sim/character/CharacterOperations.h"
#include "sim/frame/Frame.h"

namespace vorlan::sim {

Character* GetOpponent(Frame& frame, const Character& bot) {
    return frame.GetCharacter(bot.CharacterInfo.CharacterBotInfo.Targets.Opponent);
}

FixedVector2 GetTargetPosition(const Frame& frame, const Character& bot, TargetType type) {
    const CharacterBotTargetInfo& targets = bot.CharacterInfo.CharacterBotInfo.Targets;
    const Character* opponent = frame.GetCharacter(targets.Opponent);
    bool isOpponent = type == TargetType::Opponent || type == TargetType::None;
    return opponent && isOpponent ? opponent->Transform2D.Position : targets.Position;
}

int GetTargetDirection(const Frame& frame, const Character& bot, TargetType type) {
    return FixedMath::ToSign(GetTargetPosition(frame, bot, type).X - bot.Transform2D.Position.X);
}

bool IsFacingOpponent(const Frame& frame, const Character& bot) {
    return !frame.GetCharacter(bot.CharacterInfo.CharacterBotInfo.Targets.Opponent) ||
           GetTargetDirection(frame, bot, TargetType::Opponent) == bot.CollisionInfo.faceDir;
}

bool IsCloseEnoughX(const Frame& frame, FixedVector2 a, FixedVector2 b, Fixed offset, bool useSensitivity) {
    if (useSensitivity) offset += GetBotConfiguration(frame).XAxisDistanceSensitivity;
    return FixedMath::Abs(a.X - b.X) <= offset;
}

bool IsCloseEnoughY(const Frame& frame, FixedVector2 a, FixedVector2 b, Fixed offset) {
    return FixedMath::Abs(a.Y - b.Y) <= offset + GetBotConfiguration(frame).YAxisDistanceSensitivity;
}

void MoveToTarget(Frame& frame, Character& bot, FixedVector2 target, Fixed softX, Fixed hardX, Fixed offsetY) {
    CharacterBotInfo& info = bot.CharacterInfo.CharacterBotInfo;
    FixedVector2 position = bot.Transform2D.Position;
    bool isNear = IsCloseEnoughX(frame, position, target, hardX, false);
    if (!isNear) info.Targets.MoveTowardsTarget = true;
    if (IsCloseEnoughX(frame, position, target, softX, false)) info.Targets.MoveTowardsTarget = false;

    bool hasRoom = softX != Fixed(0) || hardX != Fixed(0);
    if (!hasRoom || info.Targets.MoveTowardsTarget || !IsFacingOpponent(frame, bot))
        info.BotInput.Directional.X = FixedMath::ToSign(target.X - position.X);

    if (!isNear) return;
    Fixed height = target.Y - position.Y;
    if (height > offsetY && !IsJumping(bot)) info.BotInput.Jump = true;
    else if (height < -offsetY && bot.CollisionInfo.verticalLayer == SimLayer::Platform)
        info.BotInput.Directional.Y = -1;
}

}  // namespace vorlan::sim
