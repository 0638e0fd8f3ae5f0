#include "programs/crowd/Fools.h"

#include "services/VariantMessage.h"
#include "services/chat/ChatMessages.h"
#include "services/rooms/RoomMessages.h"

#include <functional>
#include <vector>

namespace vorlan {

static constexpr const char* Address = "127.0.0.250";
namespace {

constexpr size_t FoolsInNetwork = 1000;

struct Misdeed {
    std::function<void(GameNetwork::Pass&)> Forge;
    GameServiceNumber Service = GameServiceNumber::Rooms;
    bool HasOwnVersion = false;  // so he meets nobody
    std::vector<GameMessage> Messages;
};

}  // namespace

static GameMessage Ordered(std::vector<uint8_t> bytes) { return {Channel::Ordered, std::move(bytes)}; }

static std::vector<Misdeed> AllMisdeeds() {
    const GameMessage greeting = Ordered(ToMessage(request::Greet{CloudRegionCode::eu, VersionOfGame()}));
    const GameMessage chatGreeting = Ordered(WriteMessage(chat::Request(chat::Greet{VersionOfGame()})));
    PropertyTable endless;
    for (int i = 0; i < 5000; ++i) endless["key " + std::to_string(i)] = i;
    std::vector<GameMessage> questions(500, Ordered(ToMessage(request::ListRooms{}))),
        shouts(3000, GameMessage{Channel::Fast, std::vector<uint8_t>(100)});
    questions.insert(questions.begin(), greeting);
    const GameMessage room = Ordered(ToMessage(request::CreateRoom{"fools", {}, "", {}}));
    std::vector<GameMessage> speeches(
        100, Ordered(ToMessage(request::CallProcedure{request::AllOthers, "Speech", std::vector<uint8_t>(50'000)})));
    speeches.insert(speeches.begin(), {greeting, room});
    return {
        {.Forge = [](auto& pass) { pass.Name = "the king"; }},
        {.Forge = [](auto& pass) { pass.Key.fill(1); }, .Messages = {greeting}},
        {.Messages = {Ordered(std::vector<uint8_t>(100, 0xff))}},
        {.Messages = {greeting, Ordered(ToMessage(request::CreateRoom{"den", {.Properties = endless}, "", {}}))}},
        {.Messages = {greeting, Ordered(ToMessage(request::JoinRoom{"table 0", {{0, "\x1b[2J", {}}}}))}},
        {.Messages = {greeting, room,
             Ordered(ToMessage(request::OfferMatch{{.Session = {.PlayerCount = 4, .ChecksumInterval = 0}}}))}},
        {.HasOwnVersion = true, .Messages = {room}},
        {.Messages = questions},
        {.Messages = speeches},
        {.Messages = shouts},
        {.Service = GameServiceNumber::Chat,
            .Messages = {chatGreeting,
                Ordered(WriteMessage(chat::Request(chat::SendPrivate{"visitor 1", std::string(100'000, 'x')})))}},
    };
}

Fools::Fools(int count, const Entrance& entrance)
    : thread([count = size_t(count), &entrance](const std::stop_token& stop) {
          const std::vector<Misdeed> misdeeds = AllMisdeeds();
          std::vector<std::unique_ptr<GameNetwork>> networks;
          std::vector<std::unique_ptr<GameConnection>> lines(count);
          for (size_t visit = 0; !stop.stop_requested(); ++visit) {
              for (size_t i = 0; i < count; ++i) {
                  if (i / FoolsInNetwork == networks.size()) networks.push_back(std::make_unique<GameNetwork>(Address));
                  if (lines[i] && lines[i]->CurrentState() != GameConnection::State::Lost) continue;
                  const Misdeed& misdeed = misdeeds[(i + visit) % misdeeds.size()];
                  GameNetwork::Pass pass = entrance.PassOf("fool " + std::to_string(i));
                  if (misdeed.Forge) misdeed.Forge(pass);
                  lines[i] = entrance.Connect(*networks[i / FoolsInNetwork], unsigned(i), pass, misdeed.Service);
                  if (misdeed.HasOwnVersion)
                      lines[i]->Send(Ordered(ToMessage(request::Greet{CloudRegionCode::eu, std::to_string(i)})));
                  for (const GameMessage& message : misdeed.Messages) lines[i]->Send(message);
              }
              std::this_thread::sleep_for(std::chrono::seconds(5));
          }
      }) {}

}  // namespace vorlan
