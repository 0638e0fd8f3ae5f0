#include "app/ServiceWatch.h"

#include "engine/objects/Engine.h"
#include "engine/platform/Platform.h"
#include "net/LineTrouble.h"

#include <utility>

namespace vorlan {

constexpr double SecondsBetweenLooks = 1;

ServiceWatch::ServiceWatch(Engine& engine)
    : engine(engine), eachFrame(engine.At(FrameStage::Notices).Add([this] { Update(); })) {}

ServiceWatch& ServiceWatch::Current() { return Engine::Current().Part<ServiceWatch>(); }

void ServiceWatch::Follow(std::string address) {
    server = std::move(address);
    way = server.empty() ? Way::Open : Way::Unknown;
    isUnsure = !server.empty();
    question.reset();
}

void ServiceWatch::Update() {
    if (server.empty()) return;
    if (question) HearAnswer();
    const double now = engine.time.unscaledElapsed;
    if (now < nextLook) return;
    nextLook = now + SecondsBetweenLooks;

    const bool hasInterface = HasNetworkInterface();
    const int trouble = LineTrouble::Count;
    if (std::exchange(hadInterface, hasInterface) != hasInterface) {
        isUnsure = true;
        question.reset();  // it went another way
    }
    isUnsure |= std::exchange(knownTrouble, trouble) != trouble;
    if (!isUnsure || question) return;
    question = WebRequest::Head(server, {.IsFirstContact = true});
    timeOfQuestion = now;
}

// The time is the game's: where a machine has too much to do, the game waits as it does.
void ServiceWatch::HearAnswer() {
    const bool isAnswered = question->IsDone();
    if (!isAnswered && engine.time.unscaledElapsed < timeOfQuestion + LineTrouble::SecondsOfPatience) return;
    way = isAnswered && question->Response().Status != 0 ? Way::Open : Way::None;
    isUnsure = way == Way::None;  // until it is back
    question.reset();
}

}  // namespace vorlan
