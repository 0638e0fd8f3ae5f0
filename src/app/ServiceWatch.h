#pragma once

#include "base/Listeners.h"
#include "net/WebRequest.h"

#include <optional>
#include <string>

namespace vorlan {

class Engine;

// Knows whether there is a way to the game's services. It asks the server itself, and asks again as soon as the system's
// interfaces change or a line of the game has trouble: a network that doesn't lead there is none to a player.
class ServiceWatch {
public:
    explicit ServiceWatch(Engine& engine);
    static ServiceWatch& Current();

    void Follow(std::string address);  // of the server; without one the services are in the game
    bool HasWay() const { return way == Way::Open; }
    bool IsSure() const { return !isUnsure; }
    bool IsCutOff() const { return way == Way::None; }  // for certain; until somebody answers nobody knows

private:
    void Update();
    void HearAnswer();

    Engine& engine;
    Subscription eachFrame;
    std::string server;
    enum class Way { Open, Unknown, None } way = Way::Open;
    bool isUnsure = false;  // whether that still holds
    bool hadInterface = false;
    int knownTrouble = 0;
    double nextLook = 0;
    std::optional<WebRequest> question;
    double timeOfQuestion = 0;
};

}  // namespace vorlan
