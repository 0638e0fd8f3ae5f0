#include "sim/bots/AIBlackboard.h"

#include "sim/frame/Frame.h"

#include <cstring>

namespace vorlan::sim {

static int32_t WidthOf(AIBlackboardValueType type) {
    switch (type) {
        case AIBlackboardValueType::Boolean:
        case AIBlackboardValueType::Byte:
            return 1;
        case AIBlackboardValueType::Integer:
            return 4;
        case AIBlackboardValueType::FP:
            return 8;
        case AIBlackboardValueType::Vector2:
            return 16;
        case AIBlackboardValueType::Vector3:
            return 24;
        case AIBlackboardValueType::EntityRef:
            return 12;
    }
    return 0;
}

static bool IsSmall(AIBlackboardValueType type) { return WidthOf(type) == 1; }

static int32_t RoundUp(int32_t offset, int32_t width) {
    int32_t alignment = width % 8 == 0 ? 8 : 4;
    return (offset + alignment - 1) / alignment * alignment;
}

// Values are copied byte by byte, as a bot's place may begin anywhere.
template <class FrameType>
static auto* PlaceOf(FrameType& frame, const Character& bot, const AIBlackboardEntry& entry) {
    const AIBlackboardComponent& component = bot.AIBlackboardComponent;
    return IsSmall(entry.Type) ? frame.BotMemory().GetBytes() + component.BytesSize + entry.Offset
                               : frame.BotMemory().GetData() + component.GenericDataSize + entry.Offset;
}

template <class Value>
static Value Get(const Frame& frame, const Character& bot, std::string_view key, AIBlackboardValueType type) {
    const AIBlackboard* board = bot.AIBlackboardComponent.Board();
    const AIBlackboardEntry* entry = board ? board->Find(key, type) : nullptr;
    Value value{};
    if (entry) std::memcpy(&value, PlaceOf(frame, bot, *entry), sizeof value);
    return value;
}

template <class Value>
static void Set(Frame& frame, const Character& bot, const AIBlackboardEntry* entry, const Value& value) {
    if (entry) std::memcpy(PlaceOf(frame, bot, *entry), &value, sizeof value);
}

static void SetInitial(
    Frame& frame, const Character& bot, const AIBlackboardEntry& entry, const AIBlackboardInitialValue& v) {
    switch (entry.Type) {
        case AIBlackboardValueType::Boolean:
            return Set(frame, bot, &entry, uint8_t(v.asBoolean));
        case AIBlackboardValueType::Byte:
            return Set(frame, bot, &entry, v.asByte);
        case AIBlackboardValueType::Integer:
            return Set(frame, bot, &entry, v.asInteger);
        case AIBlackboardValueType::FP:
            return Set(frame, bot, &entry, v.asFP);
        case AIBlackboardValueType::Vector2:
            return Set(frame, bot, &entry, v.asFPVector2);
        case AIBlackboardValueType::Vector3:
            return Set(frame, bot, &entry, v.asFPVector3);
        case AIBlackboardValueType::EntityRef:
            return Set(frame, bot, &entry, v.asEntityRef);
    }
}

const AIBlackboard* AIBlackboardComponent::Board() const { return Board_.Asset(); }

void AIBlackboard::Loaded() {
    ByteSize = DataSize = 0;
    for (AIBlackboardEntry& entry : Entries) {
        int32_t width = WidthOf(entry.Type);
        int32_t& size = IsSmall(entry.Type) ? ByteSize : DataSize;
        entry.Offset = IsSmall(entry.Type) ? size : RoundUp(size, width);
        size = entry.Offset + width;
    }
}

const AIBlackboardEntry* AIBlackboard::Find(std::string_view key, AIBlackboardValueType type) const {
    for (const AIBlackboardEntry& entry : Entries)
        if (entry.Type == type && entry.Key == key) return &entry;
    return nullptr;
}

void AIBlackboardInitializer::Initialise(Frame& frame, Character& bot) const {
    const AIBlackboard* board = Blackboard.Instance();
    bot.AIBlackboardComponent.Board_.Set(board);
    if (!board) return;
    for (const AIBlackboardEntry& entry : board->Entries) SetInitial(frame, bot, entry, {});
    for (const AIBlackboardInitialValueEntry& initial : InitialValues) {
        bool isKnown = false;
        for (const AIBlackboardEntry& entry : board->Entries) {
            if (entry.Key != initial.Key) continue;
            SetInitial(frame, bot, entry, initial.Value);
            isKnown = true;
        }
        if (!isKnown && ReportMissingEntries)
            LogWarning("Blackboard {0} does not have an entry with a key called '{1}'", board->Guid, initial.Key);
    }
}

int32_t GetBlackboardInteger(const Frame& frame, const Character& bot, std::string_view key) {
    return Get<int32_t>(frame, bot, key, AIBlackboardValueType::Integer);
}
bool GetBlackboardBoolean(const Frame& frame, const Character& bot, std::string_view key) {
    return Get<uint8_t>(frame, bot, key, AIBlackboardValueType::Boolean) != 0;
}
Fixed GetBlackboardFP(const Frame& frame, const Character& bot, std::string_view key) {
    return Get<Fixed>(frame, bot, key, AIBlackboardValueType::FP);
}

void SetBlackboard(Frame& frame, Character& bot, std::string_view key, int32_t value) {
    const AIBlackboard* board = bot.AIBlackboardComponent.Board();
    if (board) Set(frame, bot, board->Find(key, AIBlackboardValueType::Integer), value);
}
void SetBlackboard(Frame& frame, Character& bot, std::string_view key, bool value) {
    const AIBlackboard* board = bot.AIBlackboardComponent.Board();
    if (board) Set(frame, bot, board->Find(key, AIBlackboardValueType::Boolean), uint8_t(value));
}

}  // namespace vorlan::sim
