#include "sim/bots/BotConfiguration.h"

#include "sim/character/CharacterData.h"
#include "sim/frame/Frame.h"
#include "sim/frame/GameData.h"

#include <algorithm>

namespace vorlan::sim {

const BotDifficultyConfiguration* CharacterBotInfo::Difficulty() const { return Difficulty_.Asset(); }

const BotDifficultyConfiguration* BotConfiguration::Step(const BotDifficultyConfiguration* current, bool harder) const {
    auto entry = std::ranges::find_if(
        BotDynamicDifficulties, [&](const auto& link) { return current && link.Instance() == current; });
    ptrdiff_t index = entry == BotDynamicDifficulties.end() ? -1 : entry - BotDynamicDifficulties.begin();
    ptrdiff_t next = index + (harder ? 1 : -1);
    if (next < 0 || next >= ptrdiff_t(BotDynamicDifficulties.size())) return current;
    return BotDynamicDifficulties[size_t(next)].Instance();
}

const BotConfiguration& GetBotConfiguration(const Frame& frame) {
    return *frame.RuntimeConfig().GameData->BotConfiguration.Instance();
}

const BotDifficultyConfiguration& GetDifficulty(const Frame& frame, const Character& bot) {
    const BotDifficultyConfiguration* own = bot.CharacterInfo.CharacterBotInfo.Difficulty();
    return own ? *own : *frame.RuntimeConfig().BotDifficulty.Instance();
}

const CharacterBotData& GetBotData(const Character& bot) { return *bot.Fields.CharacterData()->BotData.Instance(); }

}  // namespace vorlan::sim
