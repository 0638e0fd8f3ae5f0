/*
 * Brings the tutorial flags of this device and those of the account together after login.
 * CRSyncTutorial takes over what the account knows and then sets PlayFabDataSynced. CRMark carries
 * progress the other way and waits for that flag, so that nothing is written before the account's
 * state has been read.
 */
#include "menu/tutorial/PlayFabDataManager.h"

#include "engine/objects/AuthoredType.h"
#include "menu/tutorial/TutorialManager.h"
#include "player/account/FueFunnelManager.h"
#include "player/account/PlayFabManager.h"

namespace vorlan {

VORLAN_COMPONENT(PlayFabDataManager, Component, (debug, dontDestroyOnLoad), ())

void PlayFabDataManager::OnStart() {
    loggedIn = PlayFabManager::Instance()->AttachOnFullyLoggedIn([this] { StartRoutine(CRSyncTutorial()); });
}

// Whoever has played for more than a day without ever beginning the tutorial is spared it on all his devices.
Routine PlayFabDataManager::CRSyncTutorial() {
    co_await Until([] { return PlayFabAccount::Instance().TitleData.dataRetrieved; });
    PlayFabAccount& account = PlayFabAccount::Instance();
    PlayerTitleDataTutorialInfo& tutorial = account.TitleData.TutorialInformation;
    if (!tutorial.Initialised) {
        const UtcTime now = PlayFabManager::Instance()->ServerTime();
        // Without a profile the account counts as created just now, and so as new. One made 30
        // hours ago without a started tutorial gets Enabled = false, one made 5 hours ago gets
        // true. Initialised keeps this from being decided again later.
        const UtcTime created = account.PlayerProfile ? account.PlayerProfile->Created : now;
        tutorial.Enabled = TutorialProgress::TutorialStarted.Get() || now - created <= std::chrono::hours(24);
        tutorial.Initialised = true;
        account.TitleData.UpdateUserData();
    }
    if (!tutorial.Enabled) TutorialProgress::TutorialEnabled.Set(false);
    if (tutorial.Started) TutorialProgress::TutorialStarted.Set(true);
    if (tutorial.Completed) {
        TutorialManager* manager = TutorialManager::Instance();
        // The manager is told only if this device didn't know yet, so the flag must be set after
        // this test.
        if (manager && !TutorialProgress::TutorialCompleted.Get()) manager->MarkTutorialAsCompleted();
        TutorialProgress::TutorialCompleted.Set(true);
    }
    // Has to follow the lines above, since it judges by the local flags they have just changed.
    FollowFunnel();
    PlayFabDataSynced = true;
    FueFunnelManager::OnPlayerDataSynced();
}

// Players who have met the tutorial are followed on all their devices.
void PlayFabDataManager::FollowFunnel() {
    PlayerTitleData& data = PlayFabAccount::Instance().TitleData;
    const bool knowsTutorial = TutorialProgress::TutorialEnabled.Get() || TutorialProgress::TutorialStarted.Get() ||
                               TutorialProgress::TutorialCompleted.Get();
    // The exchange gives the old value, so the account is updated only when the flag really
    // changes; for players who never met the tutorial it isn't touched.
    if (knowsTutorial && !std::exchange(data.General.FueFunnelEnabled, true)) data.UpdateUserData();
    FueFunnelManager::FueFunnelEnabled.Set(data.General.FueFunnelEnabled);
}

Routine PlayFabDataManager::CRMark(bool PlayerTitleDataTutorialInfo::* what) {
    while (!PlayFabDataSynced || !PlayFabManager::Instance()->FullyLoggedIn()) co_await Seconds(WAIT_INTERVAL);
    PlayerTitleData& data = PlayFabAccount::Instance().TitleData;
    // A stage that is already marked ends here, so repeated reports send nothing.
    if (std::exchange(data.TutorialInformation.*what, true)) co_return;
    data.UpdateUserData();
}

}  // namespace vorlan
