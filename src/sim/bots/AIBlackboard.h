#pragma once

#include "sim/kernel/KernelJson.h"
#include "sim/records/References.h"

#include <cstring>
#include <string>
#include <type_traits>
#include <vector>

namespace vorlan::sim {

class Frame;
struct Character;

enum class AIBlackboardValueType : int32_t { Boolean, Byte, Integer, FP, Vector2, Vector3, EntityRef };
VORLAN_DESCRIBE_ENUM(AIBlackboardValueType, Boolean, Byte, Integer, FP, Vector2, Vector3, EntityRef)

// Under which type a T is kept.
template <class T>
constexpr AIBlackboardValueType AIBlackboardTypeOf() {
    if constexpr (std::is_same_v<T, bool>) return AIBlackboardValueType::Boolean;
    else if constexpr (std::is_same_v<T, uint8_t>) return AIBlackboardValueType::Byte;
    else if constexpr (std::is_same_v<T, int32_t>) return AIBlackboardValueType::Integer;
    else if constexpr (std::is_same_v<T, Fixed>) return AIBlackboardValueType::FP;
    else if constexpr (std::is_same_v<T, FixedVector2>) return AIBlackboardValueType::Vector2;
    else if constexpr (std::is_same_v<T, FixedVector3>) return AIBlackboardValueType::Vector3;
    else {
        static_assert(std::is_same_v<T, EntityRef>, "blackboards keep no values of this type");
        return AIBlackboardValueType::EntityRef;
    }
}

// A node's field that names a T.
template <class T>
struct AIBlackboardValueKey {
    std::string Key;

    operator std::string_view() const { return Key; }

    BOOST_DESCRIBE_CLASS(AIBlackboardValueKey, (), (Key), (), ())
};

struct AIBlackboardEntry {
    AIBlackboardValueType Type = AIBlackboardValueType::Boolean;
    std::string Key;

    int32_t Offset = 0;  // within a bot's place of the area that its type uses; worked out at loading
};
VORLAN_DESCRIBE(AIBlackboardEntry, (), (Type, Key))

struct AIBlackboardInitialValue {
    bool asBoolean = false;
    uint8_t asByte = 0;
    int32_t asInteger = 0;
    Fixed asFP = 0;
    FixedVector2 asFPVector2{};
    FixedVector3 asFPVector3{};
    EntityRef asEntityRef{};
};
VORLAN_DESCRIBE(
    AIBlackboardInitialValue, (), (asBoolean, asByte, asInteger, asFP, asFPVector2, asFPVector3, asEntityRef))

struct AIBlackboardInitialValueEntry {
    std::string Key;
    AIBlackboardInitialValue Value;
};
VORLAN_DESCRIBE(AIBlackboardInitialValueEntry, (), (Key, Value))

// What a bot can remember by name. The values lie in the frame's bot memory.
struct AIBlackboard : SimAsset {
    std::vector<AIBlackboardEntry> Entries;

    int32_t ByteSize = 0;  // of one bot's values, worked out at loading
    int32_t DataSize = 0;

    void Loaded() override;
    const AIBlackboardEntry* Find(std::string_view key, AIBlackboardValueType type) const;

    // The bot's values, of any of the types above. One that its blackboard lacks reads as zero and cannot be set.
    template <class T>
    static T Get(const Frame& frame, const Character& bot, std::string_view key) {
        const uint8_t* place = PlaceOf(frame, bot, key, AIBlackboardTypeOf<T>());
        if constexpr (std::is_same_v<T, bool>) return place && *place != 0;
        T value{};
        if (place) std::memcpy(&value, place, sizeof value);
        return value;
    }
    template <class T>
    static void Set(Frame& frame, const Character& bot, std::string_view key, const T& value) {
        // The frame is the caller's to change.
        auto* place = const_cast<uint8_t*>(PlaceOf(frame, bot, key, AIBlackboardTypeOf<T>()));
        if (place) std::memcpy(place, &value, sizeof value);
    }

private:
    // Values are copied byte by byte, as a bot's place may begin anywhere.
    static const uint8_t* PlaceOf(
        const Frame& frame, const Character& bot, std::string_view key, AIBlackboardValueType type);
};
VORLAN_DESCRIBE(AIBlackboard, (SimAsset), (Entries))

struct AIBlackboardInitializer : SimAsset {
    bool ReportMissingEntries = true;
    AIBlackboardLink Blackboard;
    std::vector<AIBlackboardInitialValueEntry> InitialValues;

    // Gives the bot the blackboard with its first values.
    void Initialise(Frame& frame, Character& bot) const;
};
VORLAN_DESCRIBE(AIBlackboardInitializer, (SimAsset), (ReportMissingEntries, Blackboard, InitialValues))

}  // namespace vorlan::sim

template <class T>
struct vorlan::JsonFormat<vorlan::sim::AIBlackboardValueKey<T>> {
    static void Read(const JsonPlace& place, sim::AIBlackboardValueKey<T>& value) { ReadJson(place, value.Key); }
    static boost::json::value Write(const sim::AIBlackboardValueKey<T>& value) { return WriteJson(value.Key); }
};
