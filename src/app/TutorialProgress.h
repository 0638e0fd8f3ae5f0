#pragma once

#include "app/StoredFlag.h"

#include <string>

namespace vorlan {

// How far a new player has come in his first hour. The device remembers it, so that it goes on where it was left.
struct TutorialProgress {
    static constexpr StoredFlag TutorialStarted{"TutorialStarted"};
    static constexpr StoredFlag TutorialEnabled{"TutorialEnabled", true};
    static constexpr StoredFlag TutorialCompleted{"TutorialCompleted"};
    static constexpr StoredFlag IsFirstStartup{"FirstStartup", true};  // the first questions are still to be asked
    static inline bool TutorialActive = false;                         // in this run of the game

    static inline bool WasSkipped = false;  // in this run, which is the player's first

    static bool ShouldStartTutorial();
    static int TutorialStepIndex();
    static void SetTutorialStepIndex(int index);

    static std::string TutorialCharacterToBeGranted();  // the fighter whom the service still owes the player, by name
    static void SetTutorialCharacterToBeGranted(const std::string& name);
    static bool HasTutorialCharacterToBeGranted() { return !TutorialCharacterToBeGranted().empty(); }
};

}  // namespace vorlan
