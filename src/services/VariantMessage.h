#pragma once

#include "sim/kernel/Serialize.h"

#include <optional>
#include <variant>

// Messages between a service and its clients are variants of described records: which one it is, then its fields.
namespace vorlan {

template <class Message>
std::vector<uint8_t> WriteMessage(const Message& message) {
    sim::SimBitStream stream = sim::SimBitStream::ForWriting(64);
    stream.Write(message.index(), 8);
    std::visit(
        [&](auto& record) {
            sim::Serialize(stream, const_cast<std::remove_cvref_t<decltype(record)>&>(record));  // it only reads
        },
        message);
    return stream.TakeBytes();
}

template <class Message, size_t Kind = 0>
std::optional<Message> ReadMessageOfKind(sim::SimBitStream& stream, size_t kind) {
    if constexpr (Kind < std::variant_size_v<Message>) {
        if (kind != Kind) return ReadMessageOfKind<Message, Kind + 1>(stream, kind);
        Message message(std::in_place_index<Kind>);
        sim::Serialize(stream, std::get<Kind>(message));
        if (!stream.Failed()) return message;
    }
    return std::nullopt;
}

// None when the bytes make no sense.
template <class Message>
std::optional<Message> ReadMessage(std::span<const uint8_t> bytes) {
    sim::SimBitStream stream(bytes);
    return ReadMessageOfKind<Message>(stream, stream.Read(8));
}

// Newer games say what isn't known here yet.
template <class Message>
bool IsOfNewerKind(std::span<const uint8_t> bytes) {
    return sim::SimBitStream(bytes).Read(8) >= std::variant_size_v<Message>;
}

// Of every kind, as nobody has filled it in yet.
template <class Message>
std::vector<Message> OneOfEach() {
    return []<size_t... Kind>(std::index_sequence<Kind...>) {
        return std::vector<Message>{Message(std::in_place_index<Kind>)...};
    }(std::make_index_sequence<std::variant_size_v<Message>>());
}

}  // namespace vorlan
