#include "programs/costs/Scene.h"
#include "services/chat/ChatPlayerStatus.h"
#include "services/chat/ChatService.h"

namespace vorlan {

using namespace chat;

static constexpr int PlayersAround = 1200, Pests = 100;
static const Request Greeting = Greet{"1"};

static std::vector<std::string> Names(const std::string& kind, int count) {
    std::vector<std::string> names;
    for (int i = 0; i < count; ++i) names.push_back(kind + std::to_string(i));
    return names;
}

Scene SetChat() {
    const std::vector<std::string> pests = Names("pest ", Pests), players = Names("", PlayersAround);
    Scene scene{std::make_unique<ChatService>()};
    const std::vector<std::vector<Request>> phrases{
        {SetPresence{int(ChatPlayerStatus::Online)}, SetPresence{int(ChatPlayerStatus::InRoom)}},
        {AddFriends{players}},
        {RemoveFriends{pests}, AddFriends{pests}},
        {RemoveFriends{players}, AddFriends{players}},
        {SendPrivate{"pest 1"}},
        {SendPrivate{std::string(64, '~')}},
    };
    scene.Add(phrases, Greeting, ChatService());

    const auto come = [=](const std::vector<Request>& steps) {
        return [=](Stage& stage) -> Stage::Guest& {
            std::vector<GameMessage> way{Ordered(Greeting)};
            for (const Request& step : steps) way.push_back(Ordered(step));
            for (const std::string& pest : pests) stage.Invite(pest, way);
            return stage.Guests().front();
        };
    };
    scene.Situations = {{"alone", come({})}, {"among friends", come({AddFriends{pests}})}};

    scene.Around = std::make_unique<Stage>(*scene.Service, std::nullopt, 0);
    for (int i = 0; i < PlayersAround; ++i) {
        std::vector<std::string> friends;
        for (int each = 1; each <= 20; ++each) friends.push_back(players[size_t(i + each) % players.size()]);
        scene.Around->Invite(players[size_t(i)], {Ordered(Greeting), Ordered(Request(AddFriends{friends}))});
    }
    return scene;
}

}  // namespace vorlan
