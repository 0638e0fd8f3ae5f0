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
T AIParam<T>::Resolve(const Frame& frame, const Character& bot) const {
    if (Source == AIParamSource::Value || Key.empty()) return DefaultValue;
    if (Source == AIParamSource::None) return {};
    const AIConfig* config = Source == AIParamSource::Config ? bot.HFSMAgent.Config() : nullptr;
    const AIConfig::KeyValuePair* pair = config ? config->Get(Key) : nullptr;
    if (Source == AIParamSource::Config && !pair) return DefaultValue;
    if constexpr (std::is_same_v<T, int32_t>) {
        return pair ? pair->Value.Integer : GetBlackboardInteger(frame, bot, Key);
    } else if constexpr (std::is_same_v<T, bool>) {
        return pair ? pair->Value.Boolean : GetBlackboardBoolean(frame, bot, Key);
    } else {
        return pair ? pair->Value.FP : GetBlackboardFP(frame, bot, Key);
    }
}

template struct AIParam<int32_t>;
template struct AIParam<bool>;
template struct AIParam<Fixed>;

}  // namespace vorlan::sim
