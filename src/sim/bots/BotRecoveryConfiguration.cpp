/*
 * Makes the choices of a recovery: which path to take to an edge, which moves to use and which
 * content levels are unlocked. RollContentLevels fills the bot's record, and KeepSpecialUp later
 * reads it through HasContentLevel, so the roll has to come first. Random choices draw from the
 * frame, while GetSafestPath compares distances to the places that GetPathLocation gives.
 */
#include "sim/bots/BotRecoveryConfiguration.h"

#include "sim/character/EdgeGrabs.h"
#include "sim/frame/Frame.h"

#include <algorithm>

namespace vorlan::sim {

const BotRecoveryDirectionConfiguration* BotRecoveryConfiguration::GetDirectionConfiguration(
    CharacterBotRecoveryDirection direction) const {
    auto found = std::ranges::find(DirectionConfiguration, direction, &BotRecoveryDirectionConfiguration::Direction);
    // Points into the vector, so it holds only until the configuration changes.
    if (found != DirectionConfiguration.end()) return &*found;
    LogError("Direction {0} has not been found inside the configuration!", EnumName(direction));
    return nullptr;
}

bool BotDifficultyRecoveryConfiguration::ExecuteSpecialUp(Frame& frame) const {
    // With a probability of 0.5 a roll of 0.3 passes and one of 0.7 doesn't.
    return UseSpecialUpProbability >= frame.RandomFixed(0, 1);
}

bool BotDifficultyRecoveryConfiguration::CanExecuteDodge(Frame& frame) const {
    return UseDodgeProbability >= frame.RandomFixed(0, 1);
}

bool BotDifficultyRecoveryConfiguration::KeepSpecialUp(const Character& bot) const {
    const auto& levels = bot.CharacterInfo.CharacterBotInfo.RecoveryInfo.ContentLevels;
    // One shared level is enough, and an empty list keeps nothing.
    return std::ranges::any_of(
        KeepSpecialUpWithLevels, [&](BotRecoveryContentLevels level) { return HasContentLevel(levels, level); });
}

CharacterBotRecoveryPaths CharacterBotRecoveryPathData::GetRandomPath(
    Frame& frame, CharacterBotRecoveryPaths pathToExclude) const {
    Fixed total = 0, sum = 0;
    for (const auto& entry : Paths)
        if (entry.Path != pathToExclude) total += entry.Percentage;
    // Rolling up to the total of what is left means the weights needn't add up to 1. With Low 1,
    // Middle 1, High 2 and Low excluded the total is 3; a roll of 2 passes Middle at 1 and stops
    // at High with 3.
    Fixed roll = frame.RandomFixed(0, total);
    for (const auto& entry : Paths) {
        // Has to skip the same entry as the sum above, or the shares would shift.
        if (entry.Path == pathToExclude) continue;
        sum += entry.Percentage;
        if (sum >= roll) return entry.Path;
    }
    // Reached when there are no paths or all are excluded.
    return CharacterBotRecoveryPaths::None;
}

CharacterBotRecoveryPaths CharacterBotRecoveryPathData::GetSafestPath(
    const Frame& frame, const Character& bot, const EdgeGrab& edge, CharacterBotRecoveryPaths pathToExclude) const {
    CharacterBotRecoveryPaths best = CharacterBotRecoveryPaths::None;
    Fixed bestDistance = Fixed::Max();
    for (const auto& entry : Paths) {
        // A weight of 0 rules a path out here too, however near it is.
        if (entry.Path == pathToExclude || entry.Percentage == 0) continue;
        Fixed distance = FixedVector2::Distance(bot.Transform2D.Position, GetPathLocation(frame, edge, entry.Path));
        // On a tie the earlier entry stays.
        if (distance >= bestDistance) continue;
        best = entry.Path;
        bestDistance = distance;
    }
    return best;
}

void RollContentLevels(
    Frame& frame, const BotDifficultyRecoveryConfiguration& config, CharacterBotRecoveryContentLevels& levels) {
    // Clears what the last recovery unlocked, since the loop only appends.
    levels.AllowedContentLevelsCount = 0;
    levels.AllowedContentLevels = {};
    for (const auto& entry : config.ContentLevels) {
        // A roll of exactly 0 would otherwise pass the comparison below.
        if (entry.Probability == 0) continue;
        // Each level gets a roll of its own, so one recovery may unlock several or none.
        if (frame.RandomFixed(0, 1) <= entry.Probability)
            Append(levels.AllowedContentLevels, levels.AllowedContentLevelsCount, entry.ContentLevel);
    }
}

bool HasContentLevel(const CharacterBotRecoveryContentLevels& levels, BotRecoveryContentLevels level) {
    // None never counts as held, and only the used part of the array is searched.
    return level != BotRecoveryContentLevels::None &&
           std::ranges::count(Used(levels.AllowedContentLevels, levels.AllowedContentLevelsCount), level) > 0;
}

FixedVector2 GetPathLocation(const Frame& frame, const EdgeGrab& edge, CharacterBotRecoveryPaths path) {
    const EdgeGrabInfoPathData* data = GetConfig(frame, edge).GetPath(path);
    // Low means the edge itself, even if data exists for it. The other paths fall back to the edge
    // when they have no data.
    return path == CharacterBotRecoveryPaths::Low || !data ? edge.Transform2D.Position : data->Location;
}

}  // namespace vorlan::sim
