/*
 * Turns requests and notices into bytes and back; each function hands its variant to a shared
 * template, so both kinds are written and read alike.
 */
#include "services/rooms/RoomMessages.h"

#include "services/VariantMessage.h"

namespace vorlan {

std::vector<uint8_t> ToMessage(const RoomRequest& request) { return WriteMessage(request); }
std::vector<uint8_t> ToMessage(const RoomNotice& notice) { return WriteMessage(notice); }
std::optional<RoomRequest> ReadRequest(std::span<const uint8_t> message) { return ReadMessage<RoomRequest>(message); }
std::optional<RoomNotice> ReadNotice(std::span<const uint8_t> message) { return ReadMessage<RoomNotice>(message); }

}  // namespace vorlan
