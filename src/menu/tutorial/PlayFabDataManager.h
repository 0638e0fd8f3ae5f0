#pragma once

#include "app/InstanceComponent.h"
#include "player/account/PlayerTitleData.h"

namespace vorlan {

// Carries how far a player has come in the tutorial from one of his devices to the next.
class PlayFabDataManager : public InstanceComponent<PlayFabDataManager> {
public:
    static constexpr float WAIT_INTERVAL = 1;      // in seconds
    static inline bool PlayFabDataSynced = false;  // in this run of the game

    void TutorialStarted() { StartRoutine(CRMark(&PlayerTitleDataTutorialInfo::Started)); }
    void TutorialCompleted() { StartRoutine(CRMark(&PlayerTitleDataTutorialInfo::Completed)); }

private:
    void OnStart() override;
    Routine CRSyncTutorial();
    static void FollowFunnel();
    Routine CRMark(bool PlayerTitleDataTutorialInfo::* what);

    Subscription loggedIn;
};

}  // namespace vorlan
