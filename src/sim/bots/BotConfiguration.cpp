/*
 * Finds the settings that apply to a bot and gives short ways into its record. GetDifficulty falls
 * back step by step and GetBotData to an empty record, so both return a usable reference.
 * SetBotDifficulty changes what GetDifficulty finds first. The accessors at the end return
 * references into the character itself, so writing through them changes the bot and they mustn't
 * outlive it.
 */
#include "sim/bots/BotConfiguration.h"

#include "sim/bots/AIConfig.h"
#include "sim/character/CharacterData.h"
#include "sim/frame/Frame.h"
#include "sim/tuning/GameData.h"

#include <algorithm>

namespace vorlan::sim {

const BotDifficultyConfiguration* CharacterBotInfo::Difficulty() const { return Difficulty_.Asset(); }

const BotDifficultyConfiguration* BotConfiguration::Step(const BotDifficultyConfiguration* current, bool harder) const {
    // Without the test for null, a null current would match the first link that has no asset.
    auto entry = std::ranges::find_if(
        BotDynamicDifficulties, [&](const auto& link) { return current && link.Instance() == current; });
    // A difficulty outside the list counts as -1. Going harder then leads to entry 0, the easiest,
    // while going easier gives -2 and keeps the current one.
    ptrdiff_t index = entry == BotDynamicDifficulties.end() ? -1 : entry - BotDynamicDifficulties.begin();
    ptrdiff_t next = index + (harder ? 1 : -1);
    if (next < 0 || next >= ptrdiff_t(BotDynamicDifficulties.size())) return current;
    const BotDifficultyConfiguration* found = BotDynamicDifficulties[size_t(next)].Instance();
    return found ? found : current;
}

const BotConfiguration& GetBotConfiguration(const Frame& frame) {
    // Needs game data with a bot configuration in place, as there is no fallback here.
    return *frame.RuntimeConfig().GameData->BotConfiguration.Instance();
}

const BotDifficultyConfiguration& GetDifficulty(const Frame& frame, const Character& bot) {
    if (const BotDifficultyConfiguration* own = bot.CharacterInfo.CharacterBotInfo.Difficulty()) return *own;
    if (const BotDifficultyConfiguration* ofMatch = frame.RuntimeConfig().BotDifficulty.Instance()) return *ofMatch;
    // The list rises in difficulty, so the first link that resolves is the easiest; unset ones are
    // passed over.
    for (const BotDifficultyConfigurationLink& link : GetBotConfiguration(frame).BotDynamicDifficulties)
        if (const BotDifficultyConfiguration* easiest = link.Instance()) return *easiest;
    // Static, because a reference to it leaves the function.
    static const BotDifficultyConfiguration asWritten{};
    return asWritten;
}

void SetBotDifficulty(Character& character, const BotDifficultyConfiguration* difficulty) {
    // Decision graph and difficulty change together, or the bot would decide by one and take its
    // numbers from the other. Null is passed on to both.
    character.HFSMAgent.Config_.Set(difficulty ? difficulty->DifficultyConfig.Instance() : nullptr);
    character.CharacterInfo.CharacterBotInfo.Difficulty_.Set(difficulty);
}

const CharacterBotData& GetBotData(const Character& bot) {
    static const CharacterBotData nothing{};
    const CharacterBotData* data = bot.Fields.CharacterData()->BotData.Instance();
    return data ? *data : nothing;
}

CharacterBotInfo& Info(Character& bot) { return bot.CharacterInfo.CharacterBotInfo; }
CharacterBotCombatInfo& Combat(Character& bot) { return Info(bot).CombatInfo; }
CharacterBotCombatAttackingInfo& Attacking(Character& bot) { return Combat(bot).AttackingInfo; }
CharacterBotCombatDodgeInfo& Dodge(Character& bot) { return Combat(bot).DodgeInfo; }
CharacterBotRecoveryInfo& Recovery(Character& bot) { return Info(bot).RecoveryInfo; }
Input& InputOf(Character& bot) { return Info(bot).BotInput; }

}  // namespace vorlan::sim
