/*
 * Builds the scene in which Charge measures the chat service: what is said, the situations of the
 * one who says it, and the crowd around him. SetChat makes the service first, since the crowd's
 * stage refers to it, and invites the 1200 players of the crowd last. The situations are functions
 * that run later, anew for each play, and each fills the stage it is given with a hundred pests.
 */
#include "programs/costs/Scene.h"
#include "services/chat/ChatPlayerStatus.h"
#include "services/chat/ChatService.h"

namespace vorlan {

static std::vector<std::string> Names(const std::string& kind, int count) {
    std::vector<std::string> names;
    for (int i = 0; i < count; ++i) names.push_back(kind + std::to_string(i));
    return names;
}

Scene SetChat() {
    using namespace chat;
    constexpr size_t Listeners = 850;  // and a few places are left in the channel
    const std::vector<std::string> pests = Names("pest ", 100), players = Names("", 1200);
    const Request greeting = Greet{"1"}, listening = Subscribe{{"square"}, 100};
    TaskThread::DoesAllAtOnce = true;  // the accounts answer by a clock of their own
    Scene scene{std::make_unique<ChatService>(
        std::vector<std::string>{"square"}, [](const std::string& id) { return std::optional(id); })};
    // Pairs undo one another, so that saying them again still changes something.
    const std::vector<std::vector<Request>> phrases{
        {SetPresence{int(ChatPlayerStatus::Online)}, SetPresence{int(ChatPlayerStatus::InRoom)}},
        {AddFriends{players}},
        {RemoveFriends{pests}, AddFriends{pests}},
        {RemoveFriends{players}, AddFriends{players}},
        {SendPrivate{"pest 1"}},
        {SendPrivate{std::string(64, '~')}},
        {Whisper{"pest 1", "", std::string(64, '~')}},
        {Whisper{"pest 1", "", "the same"}},
        {listening},
        {Publish{"square"}},
    };
    scene.Add(phrases, greeting, ChatService());

    // Captures copies, because these functions outlive SetChat. The pests all go the same way, and
    // the first one becomes the speaker.
    const auto come = [=](const std::vector<Request>& steps) {
        return [=](Stage& stage) -> Stage::Guest& {
            std::vector<GameMessage> way{Ordered(greeting), Ordered(listening)};
            for (const Request& step : steps) way.push_back(Ordered(step));
            for (const std::string& pest : pests) stage.Invite(pest, way);
            return stage.Guests().front();
        };
    };
    // Each of the hundred pests whispers ten times to the first one, who is thus sent 1000 texts
    // of 8000 characters, 8 MB in all.
    std::vector<Request> talk{AddFriends{pests}};
    for (const std::string& id : Names("", 10)) talk.push_back(Whisper{pests[0], std::string(8000, '~'), id});
    scene.Situations = {
        {"alone", come({})}, {"among friends", come({AddFriends{pests}})}, {"after a talk", come(talk)}};

    scene.Around = std::make_unique<Stage>(*scene.Service, std::nullopt, 0);
    for (size_t i = 0; i < players.size(); ++i) {
        std::vector<std::string> friends;
        // The index wraps around: player 1199 befriends 0 to 19.
        for (size_t each = 1; each <= 20; ++each) friends.push_back(players[(i + each) % players.size()]);
        std::vector<GameMessage> way{Ordered(greeting), Ordered(Request(AddFriends{friends}))};
        if (i < Listeners) way.push_back(Ordered(listening));
        scene.Around->Invite(players[i], way);
    }
    return scene;
}

}  // namespace vorlan
