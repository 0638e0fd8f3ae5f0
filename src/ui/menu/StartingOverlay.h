#pragma once

#include "app/DebuggableComponent.h"

namespace vorlan {

class MatchManager;

// Covers the menu while a match with strangers is looked for. If none begins in time, it says so and gives the menu back.
class StartingOverlay : public DebuggableComponent {
public:
    void JoinQuickMatch();
    void JoinRankedMatch();
    void Fail();

private:
    void OnEnable() override;
    void Begin(void (MatchManager::*search)());
    Routine CRGiveUp();
};

}  // namespace vorlan
