#pragma once

#include "programs/costs/Largest.h"
#include "programs/costs/Stage.h"
#include "services/VariantMessage.h"

#include <boost/type_index.hpp>

#include <memory>
#include <set>

namespace vorlan {

// What somebody says again and again, in other words each time.
struct Phrase {
    std::string Kind;  // of message
    std::function<GameMessage(const Stage&, const Stage::Guest&)> Next;
    bool IsOfMatch = false;  // which needs all who are there
};

// The most that somebody can prepare before he says it.
struct Situation {
    std::string Name;
    std::function<Stage::Guest&(Stage&)> Prepare;  // returns who speaks
    std::set<std::string> Kinds{};                 // of messages that it changes something for; empty for all
};

// A service with players all around, and everything that can be said to it.
struct Scene {
    std::unique_ptr<GameService> Service;
    std::optional<uint8_t> Farewell{};
    std::vector<Situation> Situations{};
    std::vector<Phrase> Phrases{};
    std::unique_ptr<Stage> Around{};

    // These are about something. Of each other kind of request there is one as well.
    template <class Request>
    void Add(std::vector<std::vector<Request>> phrases, const Request& greeting, GameService&& judge);
};
Scene SetRooms();
Scene SetChat();

template <class Message>
GameMessage Ordered(const Message& message) {
    return {Channel::Ordered, WriteMessage(message)};
}

template <class Request>
std::string KindOf(const Request& request) {
    const auto nameOf = [](const auto& it) { return boost::typeindex::type_id_runtime(it).pretty_name(); };
    const std::string name = std::visit(nameOf, request);
    return name.substr(name.rfind(':') + 1);
}

// Makes it as large as the service still takes it from somebody who has just come.
template <class Request>
void Enlarge(Request& request, GameService& judge, const Request& greeting) {
    static int strangers = 0;
    const Largest largest([&] {
        Stage stage(judge, {}, 0);
        Stage::Guest& guest = stage.Invite("stranger " + std::to_string(++strangers), {});
        if (request.index() != greeting.index()) stage.Say(guest, Ordered(greeting));
        stage.Say(guest, Ordered(request));
        return guest.Line.has_value();
    });
    std::visit([&](auto& it) { largest.Fill(it); }, request);
}

template <class Request>
void Scene::Add(std::vector<std::vector<Request>> phrases, const Request& greeting, GameService&& judge) {
    for (const Request& request : OneOfEach<Request>()) {
        const auto isSame = [&](const auto& phrase) { return phrase[0].index() == request.index(); };
        if (std::ranges::none_of(phrases, isSame)) phrases.push_back({request});
    }
    for (std::vector<Request>& phrase : phrases) {
        for (Request& request : phrase) Enlarge(request, judge, greeting);
        const std::string kind = KindOf(phrase[0]);
        Phrases.push_back({kind, [phrase = std::move(phrase)](const Stage&, const Stage::Guest& guest) {
                               Request next = phrase[size_t(guest.Said) % phrase.size()];
                               std::visit([&](auto& it) { Largest::Change(it, guest.Said); }, next);
                               return Ordered(next);
                           }});
    }
}

}  // namespace vorlan
