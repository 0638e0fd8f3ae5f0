#include "app/ServiceWatch.h"

#include "engine/objects/Engine.h"
#include "engine/platform/Platform.h"

#include <algorithm>
#include <utility>

namespace vorlan {

static constexpr double SecondsBetweenLooks = 1;
static constexpr double PatienceWithServer = 10;            // once it is known to be there
static constexpr std::chrono::seconds LongestPatience{30};  // with a late answer

ServiceWatch::ServiceWatch(Engine& engine)
    : engine(engine), eachFrame(engine.At(FrameStage::Notices).Add([this] { Update(); })) {}

ServiceWatch& ServiceWatch::Current() { return Engine::Current().Part<ServiceWatch>(); }

void ServiceWatch::Follow(std::string address) {
    server = std::move(address);
    way = server.empty() ? Way::Open : Way::Unknown;
    isUnsure = !server.empty();
    questions.clear();
    nextLook = 0;
}

void ServiceWatch::Update() {
    if (server.empty()) return;
    HearAnswers();
    const double now = engine.time.unscaledElapsed;
    if (now < nextLook) return;
    nextLook = now + SecondsBetweenLooks;

    const bool hasInterface = HasNetworkInterface();
    const int trouble = LineTrouble::Count;
    if (std::exchange(hadInterface, hasInterface) != hasInterface) {
        isUnsure = true;
        questions.clear();  // they went another way
        lastWait = 0;
    }
    isUnsure |= std::exchange(knownTrouble, trouble) != trouble;
    if (!isUnsure) return;
    if (!questions.empty() && now < questions.back().Time + PatienceWith(questions.back().Request)) return;
    questions.push_back({WebRequest::Head(server, {.SilenceTime = LongestPatience, .IsFirstContact = true}), now});
}

double ServiceWatch::PatienceWith(const WebRequest& question) const {
    return std::max(question.HasArrived() ? PatienceWithServer : double(LineTrouble::SecondsOfPatience), 2 * lastWait);
}

// The time is the game's: where a machine has too much to do, the game waits as it does.
void ServiceWatch::HearAnswers() {
    if (questions.empty()) return;
    const double now = engine.time.unscaledElapsed;
    for (Question& each : questions) each.Request.IsDone();  // takes in what has come so far; below, nothing more comes
    const auto isAnswered = [](const Question& each) { return each.Request.Response().Status != 0; };
    const auto hasFailed = [](const Question& each) { return !each.Request.Response().Error.empty(); };
    if (const auto answered = std::ranges::find_if(questions, isAnswered); answered != questions.end()) {
        way = Way::Open;
        isUnsure = false;
        lastWait = now - answered->Time;
        return questions.clear();
    }
    const Question& newest = questions.back();
    const bool isInVain = hasFailed(newest) || now >= newest.Time + PatienceWith(newest.Request);
    std::erase_if(questions, hasFailed);
    if (!isInVain) return;
    way = Way::None;
    isUnsure = true;  // until it is back
}

}  // namespace vorlan
