#pragma once

#include "base/Listeners.h"
#include "net/LineTrouble.h"
#include "net/WebRequest.h"

#include <string>
#include <vector>

namespace vorlan {

class Engine;

// Knows whether there is a way to the game's services. It asks the server itself, and asks again as soon as the system's
// interfaces change or a line of the game has trouble: a network that doesn't lead there is none to a player. One that
// leads there slowly is: a late answer counts, and the next one has more time.
class ServiceWatch {
public:
    explicit ServiceWatch(Engine& engine);
    static ServiceWatch& Current();

    void Follow(std::string address);  // of the server; without one the services are in the game
    bool HasWay() const { return way == Way::Open; }
    bool IsSure() const { return !isUnsure && knownTrouble == LineTrouble::Count; }
    bool IsCutOff() const { return way == Way::None; }  // for certain; until somebody answers nobody knows

private:
    void Update();
    void HearAnswers();
    double PatienceWith(const WebRequest& question) const;

    Engine& engine;
    Subscription eachFrame;
    std::string server;
    enum class Way { Open, Unknown, None } way = Way::Open;
    bool isUnsure = false;  // whether that still holds
    bool hadInterface = false;
    int knownTrouble = 0;
    double nextLook = 0;
    struct Question {
        WebRequest Request;
        double Time = 0;
    };
    std::vector<Question> questions;  // that are open, the newest last
    double lastWait = 0;              // for an answer
};

}  // namespace vorlan
