#pragma once

#include "app/DebuggableComponent.h"

namespace vorlan {

class MatchManager;

// Covers the menu while a match with strangers is looked for. If none begins in time, the search ends and the player is
// told.
class StartingOverlay : public DebuggableComponent {
public:
    void JoinQuickMatch();
    void JoinRankedMatch();

private:
    void OnEnable() override;
    void Begin(void (MatchManager::*search)());
    Routine CRGiveUp();
};

}  // namespace vorlan
