#pragma once

#include "sim/kernel/KernelJson.h"
#include "sim/records/References.h"

#include <string>
#include <vector>

namespace vorlan::sim {

class Frame;
struct Character;

enum class AIBlackboardValueType : int32_t { Boolean, Byte, Integer, FP, Vector2, Vector3, EntityRef };
VORLAN_DESCRIBE_ENUM(AIBlackboardValueType, Boolean, Byte, Integer, FP, Vector2, Vector3, EntityRef)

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

// The bot's values. One that its blackboard lacks reads as zero and cannot be set.
int32_t GetBlackboardInteger(const Frame& frame, const Character& bot, std::string_view key);
bool GetBlackboardBoolean(const Frame& frame, const Character& bot, std::string_view key);
Fixed GetBlackboardFP(const Frame& frame, const Character& bot, std::string_view key);
void SetBlackboard(Frame& frame, Character& bot, std::string_view key, int32_t value);
void SetBlackboard(Frame& frame, Character& bot, std::string_view key, bool value);

}  // namespace vorlan::sim
