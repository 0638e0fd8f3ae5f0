#pragma once

#include "app/DebuggableComponent.h"
#include "engine/controls/EventReceivers.h"
#include "ui/VorlanButton.h"

namespace vorlan {

class MatchManager;

// Covers the menu while a match with strangers is looked for. If none begins in time, the search ends and the player is
// told; before that he may end it himself.
class StartingOverlay : public DebuggableComponent, public CancelReceiver {
public:
    Ref<VorlanButton> cancel;
    float timeToSeeCancel = 3;  // in seconds; most searches are shorter

    void JoinQuickMatch();
    void JoinRankedMatch();
    void OnCancel() override;
    const Selectable* CancelControl() const override { return cancel.Get(); }

private:
    void OnEnable() override;
    void Begin(void (MatchManager::*search)());
    Routine CRGiveUp();
};

}  // namespace vorlan
