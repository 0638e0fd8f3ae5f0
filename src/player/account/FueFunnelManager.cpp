/*
 * Turns launch, tutorial and match steps into analytics events, each sent once. Every step goes
 * through Report, which packs the check and the sending into a closure and runs it at once or
 * queues it until OnPlayerDataSynced. A stored flag for each step and a match counter in the
 * preferences decide what is still to be told.
 */
#include "player/account/FueFunnelManager.h"

#include "app/SplashScreenManager.h"
#include "app/Text.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "engine/platform/Preferences.h"
#include "player/account/AnalyticsManager.h"
#include "sim/frame/Events.h"

#include <charconv>
#include <iterator>

namespace vorlan {

VORLAN_COMPONENT(FueFunnelManager, Component, (debug, dontDestroyOnLoad), ())

static constexpr const char* MatchCountKey = "FueFunnelMatchCount";

int FueFunnelManager::MatchCount() { return Preferences::Current().GetInt(MatchCountKey); }

void FueFunnelManager::OnCreate() {
    InstanceComponent::OnCreate();
    if (Instance() != this) return;
    subscriptions.push_back(SplashScreenManager::OnLaunched.Add([] { Report("Game", "Launched"); }));
    subscriptions.push_back(SplashScreenManager::OnAssetsFinished.Add([] { Report("Game", "AssetsFinished"); }));
    subscriptions.push_back(sim::EventFueFunnelTutorial::OnRaised.Add(
        [](const auto& event) { Report("Tutorial", Format("{0}.{1}", {event.Chapter, event.Step})); }));
}

void FueFunnelManager::OnPlayerDataSynced() {
    if (!Instance()) return;
    Instance()->isPlayerKnown = true;
    // The exchange empties the queue before the reports run, so a second sync doesn't run them
    // again.
    for (const auto& report : std::exchange(Instance()->waiting, {})) report();
}

void FueFunnelManager::Report(const std::string& type, const std::string& info) {
    FueFunnelManager* funnel = Instance();
    if (!funnel) return;
    // The flags are read when the closure runs, not when the step is taken. A step queued twice is
    // sent once, and one dropped because the funnel is off stays unmarked and can be reported
    // later.
    auto report = [type, info] {
        const std::string key = type + "_" + info;
        const StoredFlag isReported{key};
        if (!FueFunnelEnabled.Get() || isReported.Get()) return;
        isReported.Set(true);
        // Nobody tells of it again, so it waits for a line.
        AnalyticsManager::WriteCustomEvent(
            FueFunnelEvent{type, info, VorlanManager::GameVersion()}, accounts::Delivery::Kept());
    };
    if (funnel->isPlayerKnown) report();
    else funnel->waiting.push_back(report);
}

void FueFunnelManager::TutorialUI(const std::string& funnelName, float stepSequence) {
    char digits[32];
    // to_chars writes the shortest text that reads back as the same float, so 1.5 gives "1.5" and
    // 1 gives "1".
    const std::string step(digits, std::to_chars(std::begin(digits), std::end(digits), stepSequence).ptr);
    Report("TutorialUI", funnelName + "-" + step);  // "OpenChest-1"
}

void FueFunnelManager::TutorialMenuOpened() { Report("TutorialUI", "MenuOpened"); }

void FueFunnelManager::Match() {
    const int count = MatchCount();
    // Stored counts from 0 to 20 pass, so matches 1 to 21 are reported and the counter stays at
    // 21. MatchEnd then finds 21 and is silent, so its last report is number 20.
    if (count > MAX_MATCH_COUNT) return;
    Preferences::Current().SetInt(MatchCountKey, count + 1);
    Report("Match", std::to_string(count + 1));
}

void FueFunnelManager::MatchEnd() {
    const int count = MatchCount();
    if (count <= MAX_MATCH_COUNT) Report("MatchEnd", std::to_string(count));
}

}  // namespace vorlan
