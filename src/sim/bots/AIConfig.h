/*
 * Holds the named values of a bot difficulty and the parameters that nodes use to refer to them.
 * JsonFormat turns the shape of the authored JSON into a Source with either a key or a literal,
 * and Resolve later fetches the number for a given bot. The same node can therefore behave
 * differently for each difficulty without being changed itself.
 */
#pragma once

#include "sim/kernel/KernelJson.h"
#include "sim/records/References.h"

#include <string>
#include <vector>

namespace vorlan::sim {

class Frame;
struct Character;

// The numbers that a difficulty gives its bots, by name.
struct AIConfig : SimAsset {
    enum class EValueType : int32_t { None, Int, Bool, Byte, FP, FPVector2, FPVector3, String, EntityRef };

    // Has a field for each type and keeps them side by side, not as a union; the reader chooses
    // which one counts.
    struct Value {
        int32_t Integer = 0;
        bool Boolean = false;
        uint8_t Byte = 0;
        Fixed FP = 0;
        FixedVector2 FPVector2{};
        FixedVector3 FPVector3{};
        std::string String;
        // The member takes the name of its type, so the type has to be qualified.
        sim::EntityRef EntityRef{};
    };

    struct KeyValuePair {
        std::string Key;
        EValueType Type = EValueType::None;
        AIConfig::Value Value;
    };

    AIConfigLink DefaultConfig;
    std::vector<KeyValuePair> KeyValuePairs;

    // Returns the first pair with this key, or null. The pointer goes into KeyValuePairs and dies
    // when that vector reallocates.
    const KeyValuePair* Get(std::string_view key) const;
};
VORLAN_DESCRIBE_ENUM(AIConfig::EValueType, None, Int, Bool, Byte, FP, FPVector2, FPVector3, String, EntityRef)
VORLAN_DESCRIBE(AIConfig::Value, (), (Integer, Boolean, Byte, FP, FPVector2, FPVector3, String, EntityRef))
VORLAN_DESCRIBE(AIConfig::KeyValuePair, (), (Key, Type, Value))
VORLAN_DESCRIBE(AIConfig, (SimAsset), (DefaultConfig, KeyValuePairs))

enum class AIParamSource : int32_t { None, Value, Config, Blackboard };
VORLAN_DESCRIBE_ENUM(AIParamSource, None, Value, Config, Blackboard)

// A number of a node: written there, or taken from the bot's difficulty or its blackboard.
template <class T>
struct AIParam {
    AIParamSource Source = AIParamSource::Value;
    std::string Key;
    T DefaultValue{};

    AIParam() = default;
    // Left implicit so that a node can write a plain default, as in AIParamInt number = 7; Source
    // then stays Value.
    AIParam(T value) : DefaultValue(value) {}

    T Resolve(const Frame& frame, const Character& bot) const;

    BOOST_DESCRIBE_CLASS(AIParam, (), (Source, Key, DefaultValue), (), ())
};
using AIParamInt = AIParam<int32_t>;
using AIParamBool = AIParam<bool>;
using AIParamFP = AIParam<Fixed>;

}  // namespace vorlan::sim

// In authored text: the value itself, the name under which each difficulty has one, or {"blackboard": the bot's own}.
template <class T>
struct vorlan::JsonFormat<vorlan::sim::AIParam<T>> {
    // 5 becomes Value with DefaultValue 5, "Courage" becomes Config with that key, and
    // {"blackboard": "Courage"} becomes Blackboard. A string is taken as a key whatever T is.
    static void Read(const JsonPlace& place, sim::AIParam<T>& parameter) {
        using enum sim::AIParamSource;
        const bool isRemembered = place.Value().is_object();
        parameter.Source = isRemembered ? Blackboard : place.Value().is_string() ? Config : Value;
        if (isRemembered) place.RefuseKeysBeside(std::array<std::string_view, 1>{"blackboard"});
        // A key leaves DefaultValue as it was, so the default that the node set remains the
        // fallback when a difficulty lacks the key.
        if (parameter.Source == Value) ReadJson(place, parameter.DefaultValue);
        else ReadJson(isRemembered ? place.At("blackboard") : place, parameter.Key);
    }
    static boost::json::value Write(const sim::AIParam<T>& parameter) {
        if (parameter.Source == sim::AIParamSource::Config) return boost::json::value(parameter.Key);
        if (parameter.Source == sim::AIParamSource::Blackboard)
            return boost::json::object{{"blackboard", parameter.Key}};
        // Also reached for None, which is written as its plain default and so reads back as Value.
        return WriteJson(parameter.DefaultValue);
    }
};
