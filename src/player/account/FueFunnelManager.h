#pragma once

#include "app/InstanceComponent.h"
#include "app/StoredFlag.h"

#include <functional>
#include <string>
#include <vector>

namespace vorlan {

// How far new players come: each of their first steps is reported once from a device. Steps that are taken before it is
// known who plays are reported as soon as it is.
class FueFunnelManager : public InstanceComponent<FueFunnelManager> {
public:
    static constexpr StoredFlag FueFunnelEnabled{"FueFunnelEnabled", true};
    static constexpr int MAX_MATCH_COUNT = 20;
    static int MatchCount();

    // What the service knows of the player's first steps has come; the funnel is switched on or off accordingly.
    static void OnPlayerDataSynced();

    static void TutorialUI(const std::string& funnelName, float stepSequence);
    static void TutorialMenuOpened();
    static void Match();     // one begins
    static void MatchEnd();  // it is over; for whoever asks how many newcomers stay until then

private:
    void OnCreate() override;
    static void Report(const std::string& type, const std::string& info);

    bool isPlayerKnown = false;
    std::vector<std::function<void()>> waiting;
    std::vector<Subscription> subscriptions;
};

}  // namespace vorlan
