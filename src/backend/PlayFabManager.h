#pragma once

#include "backend/AnalyticsManager.h"
#include "engine/objects/Component.h"

namespace vorlan {

// The player's session with the accounts' server. None until there is one.
class PlayFabManager : public Component {
public:
    static PlayFabManager* Instance() { return instance.Get(); }

    bool enableGameAnalytics = false;  // matches are reported among the player's events

    template <class Event>
    void SendCustomEvent(const Event& event) {
        AnalyticsManager::WriteCustomEvent(event);
    }

private:
    void OnCreate() override { instance = this; }

    static inline Ref<PlayFabManager> instance;
};

}  // namespace vorlan
