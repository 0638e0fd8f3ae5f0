/*
 * Lays out named, typed values in two areas of the frame's bot memory, one for single bytes and
 * one for wider values, and finds them there for each bot. Loaded gives every entry an offset that
 * all bots with this board share; PlaceOf adds the bot's own start to it. Initialise links the
 * board to the bot and then writes through Set, which reaches memory by way of PlaceOf, so the
 * bot's starts must be in its component by then.
 */
#include "sim/bots/AIBlackboard.h"

#include "sim/frame/Frame.h"

namespace vorlan::sim {

// Widths in bytes. Get and Set copy sizeof(T), so a width smaller than its C++ type would let
// neighbouring values overwrite each other.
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

// Widths that are multiples of 8 start on 8 bytes, the others on 4: an FP after 4 used bytes moves
// to 8, while an EntityRef of width 12 may start at 4.
static int32_t RoundUp(int32_t offset, int32_t width) {
    int32_t alignment = width % 8 == 0 ? 8 : 4;
    return (offset + alignment - 1) / alignment * alignment;
}

static void SetInitial(
    Frame& frame, const Character& bot, const AIBlackboardEntry& entry, const AIBlackboardInitialValue& v) {
    auto set = [&](const auto& value) { AIBlackboard::Set(frame, bot, entry.Key, value); };
    switch (entry.Type) {
        case AIBlackboardValueType::Boolean:
            return set(v.asBoolean);
        case AIBlackboardValueType::Byte:
            return set(v.asByte);
        case AIBlackboardValueType::Integer:
            return set(v.asInteger);
        case AIBlackboardValueType::FP:
            return set(v.asFP);
        case AIBlackboardValueType::Vector2:
            return set(v.asFPVector2);
        case AIBlackboardValueType::Vector3:
            return set(v.asFPVector3);
        case AIBlackboardValueType::EntityRef:
            return set(v.asEntityRef);
    }
}

const AIBlackboard* AIBlackboardComponent::Board() const { return Board_.Asset(); }

void AIBlackboard::Loaded() {
    // Starting from zero keeps a second load from adding to the sizes of the first.
    ByteSize = DataSize = 0;
    for (AIBlackboardEntry& entry : Entries) {
        int32_t width = WidthOf(entry.Type);
        int32_t& size = IsSmall(entry.Type) ? ByteSize : DataSize;
        entry.Offset = IsSmall(entry.Type) ? size : RoundUp(size, width);
        size = entry.Offset + width;
    }
}

// Key and type must both match, so asking for an Integer under the key of an FP finds nothing. The
// first match wins.
const AIBlackboardEntry* AIBlackboard::Find(std::string_view key, AIBlackboardValueType type) const {
    for (const AIBlackboardEntry& entry : Entries)
        if (entry.Type == type && entry.Key == key) return &entry;
    return nullptr;
}

void AIBlackboardInitializer::Initialise(Frame& frame, Character& bot) const {
    const AIBlackboard* board = Blackboard.Instance();
    // This has to come before any SetInitial, because PlaceOf finds the entries through the bot's
    // board.
    bot.AIBlackboardComponent.Board_.Set(board);
    if (!board) return;
    // Zeroes every entry first, so those without an initial value don't keep what the memory held
    // before.
    for (const AIBlackboardEntry& entry : board->Entries) SetInitial(frame, bot, entry, {});
    for (const AIBlackboardInitialValueEntry& initial : InitialValues) {
        bool isKnown = false;
        // The search goes on after a match, since entries of different types may share a key; each
        // takes the field of its own type.
        for (const AIBlackboardEntry& entry : board->Entries) {
            if (entry.Key != initial.Key) continue;
            SetInitial(frame, bot, entry, initial.Value);
            isKnown = true;
        }
        if (!isKnown && ReportMissingEntries)
            LogWarning("Blackboard {0} does not have an entry with a key called '{1}'", board->Guid, initial.Key);
    }
}

const uint8_t* AIBlackboard::PlaceOf(
    const Frame& frame, const Character& bot, std::string_view key, AIBlackboardValueType type) {
    const AIBlackboardComponent& component = bot.AIBlackboardComponent;
    const AIBlackboard* board = component.Board();
    const AIBlackboardEntry* entry = board ? board->Find(key, type) : nullptr;
    if (!entry) return nullptr;
    // A bot whose wide values start at 32 keeps an entry with offset 8 at byte 40 of the data
    // area.
    return entry->Offset + (IsSmall(type) ? frame.BotMemory().GetBytes() + component.BytesSize
                                          : frame.BotMemory().GetData() + component.GenericDataSize);
}

}  // namespace vorlan::sim
