#include "programs/fuzz/Readers.h"
#include "services/VariantMessage.h"
#include "services/chat/ChatService.h"
#include "services/rooms/RoomMessages.h"
#include "services/rooms/RoomService.h"

#include <algorithm>
#include <cstdlib>

namespace vorlan {

// One client greets and then says whatever it likes, the first byte of each message telling its length. Another one is
// answered all the same.
static void Talk(GameService& service, const std::vector<uint8_t>& greeting, const std::vector<uint8_t>& question,
    std::span<const uint8_t> bytes) {
    int answers = 0;
    const int fool = service.Connect("fool", {[](GameMessage) {}, [] {}});
    const int other = service.Connect("other", {[&](GameMessage) { ++answers; }, [] {}});
    service.Receive(fool, {Channel::Ordered, greeting}, 0);
    service.Receive(other, {Channel::Ordered, greeting}, 0);
    double now = 0;
    while (!bytes.empty()) {
        const size_t length = std::min<size_t>(bytes[0], bytes.size() - 1);
        const std::span<const uint8_t> message = bytes.subspan(1, length);
        const Channel channel = bytes[0] % 8 == 7 ? Channel::Fast : Channel::Ordered;
        if (!service.Receive(fool, {channel, {message.begin(), message.end()}}, now)) break;
        service.Update(now += 0.1, {});
        bytes = bytes.subspan(1 + length);
    }
    service.Disconnect(fool);
    const int before = answers;
    if (!service.Receive(other, {Channel::Ordered, question}, now) || answers == before) std::abort();
}

void TalkToRooms(std::span<const uint8_t> bytes) {
    RoomService service;
    Talk(service, ToMessage(request::Greet{}), ToMessage(request::Ping{}), bytes);
}

void TalkToChat(std::span<const uint8_t> bytes) {
    ChatService service;
    const chat::Request greeting = chat::Greet{}, question = chat::Subscribe{{"den"}, 0};
    Talk(service, WriteMessage(greeting), WriteMessage(question), bytes);
}

}  // namespace vorlan
