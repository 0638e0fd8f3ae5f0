/*
 * Resolves a node's parameter for one bot, from the node itself, the bot's difficulty or its
 * blackboard. A key missing from the difficulty, or a bot without one, falls back to DefaultValue,
 * whereas a key missing from the blackboard reads as zero.
 */
#include "sim/bots/AIConfig.h"

#include "sim/bots/AIBlackboard.h"
#include "sim/frame/Frame.h"

#include <algorithm>

namespace vorlan::sim {

const AIConfig* HFSMAgent::Config() const { return Config_.Asset(); }

const AIConfig::KeyValuePair* AIConfig::Get(std::string_view key) const {
    auto pair = std::ranges::find(KeyValuePairs, key, &KeyValuePair::Key);
    return pair == KeyValuePairs.end() ? nullptr : &*pair;
}

template <class T>
static T Read(const AIConfig::Value& value) {
    if constexpr (std::is_same_v<T, int32_t>) return value.Integer;
    else if constexpr (std::is_same_v<T, bool>) return value.Boolean;
    else return value.FP;
}

template <class T>
T AIParam<T>::Resolve(const Frame& frame, const Character& bot) const {
    // Checked before Source, so a parameter without a key yields its default even under None.
    if (Key.empty()) return DefaultValue;
    switch (Source) {
        case AIParamSource::None:
            return {};
        case AIParamSource::Value:
            return DefaultValue;
        case AIParamSource::Blackboard:
            return AIBlackboard::Get<T>(frame, bot, Key);
        case AIParamSource::Config:
            break;
    }
    const AIConfig* config = bot.HFSMAgent.Config();
    const AIConfig::KeyValuePair* pair = config ? config->Get(Key) : nullptr;
    return pair ? Read<T>(pair->Value) : DefaultValue;
}

// Resolve's body is visible only here, so a further T needs its own line or it won't link.
template struct AIParam<int32_t>;
template struct AIParam<bool>;
template struct AIParam<Fixed>;

}  // namespace vorlan::sim
