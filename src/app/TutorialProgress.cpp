/*
 * Keeps the player's place in the tutorial in Preferences, where the step and the owed fighter
 * have keys of their own beside the flags.
 */
#include "app/TutorialProgress.h"

#include "engine/platform/Preferences.h"

namespace vorlan {

static constexpr const char* StepIndexKey = "TutorialStepIndex";
static constexpr const char* CharacterKey = "TutorialCharacterToBeGranted";

bool TutorialProgress::ShouldStartTutorial() {
    // A tutorial once begun goes on even if it has been disabled since; completing it outweighs
    // both.
    return (TutorialStarted.Get() || TutorialEnabled.Get()) && !TutorialCompleted.Get();
}

int TutorialProgress::TutorialStepIndex() { return Preferences::Current().GetInt(StepIndexKey); }
void TutorialProgress::SetTutorialStepIndex(int index) { Preferences::Current().SetInt(StepIndexKey, index); }

std::string TutorialProgress::TutorialCharacterToBeGranted() { return Preferences::Current().GetString(CharacterKey); }

void TutorialProgress::SetTutorialCharacterToBeGranted(const std::string& name) {
    // No name means that nothing is owed, so the key is removed instead of keeping an empty text.
    if (name.empty()) Preferences::Current().DeleteKey(CharacterKey);
    else Preferences::Current().SetString(CharacterKey, name);
}

}  // namespace vorlan
