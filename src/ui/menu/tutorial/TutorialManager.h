#pragma once

#include "app/InstanceComponent.h"
#include "app/StoredFlag.h"
#include "engine/objects/SceneFile.h"
#include "sim/frame/Events.h"
#include "ui/menu/tutorial/Tutorial.h"

#include <optional>

namespace vorlan {

struct TutorialItem {
    Ref<SceneObject> toShowBeforeExecute;  // says what comes; the step begins when the player has read it
    Ref<Tutorial> tutorial;
};
VORLAN_DESCRIBE(TutorialItem, (), (toShowBeforeExecute, tutorial))

// Leads a new player through his first hour, step by step: the lessons, a chest, a match. How far he is stays on the
// device, so that it goes on where it was left.
class TutorialManager : public InstanceComponent<TutorialManager> {
public:
    static constexpr StoredFlag TutorialStarted{"TutorialStarted"};
    static constexpr StoredFlag TutorialEnabled{"TutorialEnabled", true};
    static constexpr StoredFlag TutorialCompleted{"TutorialCompleted"};
    static constexpr StoredFlag IsFirstStartup{"FirstStartup", true};  // the first questions are still to be asked

    static int TutorialStepIndex();
    static void SetTutorialStepIndex(int index);
    static std::string TutorialCharacterToBeGranted();  // the fighter whom the service still owes the player
    static void SetTutorialCharacterToBeGranted(const std::string& name);
    static bool HasTutorialCharacterToBeGranted() { return !TutorialCharacterToBeGranted().empty(); }
    static void RemoveCharacterToBeGrantedIfFound();
    static bool ShouldStartTutorial();
    static inline bool TutorialActive = false;  // in this run of the game
    // Whether menus may be used for the current step only. Without the service nobody is held back by a step that needs
    // it.
    static bool GuidesNow();

    int silverCoinsOnCompleted = 100;
    bool changeColors = false;  // of controls that are switched off, instead of their transition
    glm::vec4 imageDisabledColor{1, 1, 1, 0.5f}, textDisabledColor{1, 1, 1, 0.5f};
    Ref<Template> activeIndicator;  // points at what to press
    Ref<SceneObject> elementToShowAfterTutorialCompletion;
    std::vector<TutorialItem> tutorials;
    sim::Characters chosenCharacter = sim::Characters::Spartacus;  // granted when the lessons are done

    Listeners<const Tutorial&> OnExecuteNewTutorial;
    Listeners<> OnTutorialCompleted;
    bool CheckedForTutorial = false;  // it is known whether there is one

    bool IsInTutorial() const { return currentTutorial.has_value(); }
    const TutorialUI* CurrentTutorialAsTutorialUI() const;
    int TutorialProgressionIndex() const;
    bool BeforeTutorialUIActive() const;

    void CheckTutorialStepExecuted(TutorialUIStepResult result);  // the player has done this, whatever is asked of him
    // The current step is done. With an action the next step's helper screen waits until its owner calls ShowBeforeScreen.
    void ExecuteNewStep(std::function<void()> toShowBeforeUI = {});
    void ShowBeforeScreen();
    void OnClickedTutorialBeforeUI();
    void MarkTutorialAsCompleted();
    void StartTutorialInGame(const TutorialInGame& step, const sim::RuntimePlayer& player);

protected:
    void OnStart() override;

private:
    void StartTutorial();
    void StartTutorialChapter(TutorialItem step, bool waitsToShow);
    void Execute(const TutorialItem& step);
    void GoOn(bool waitsToShow);
    void Complete(bool waitsToShow);
    void OnGameEnded();
    void OnEventTutorialCompleted();
    void CheckTutorialCharacterGrant();
    Routine CRShowBeforeUI(TutorialItem step, bool isShown);
    Routine CRShowInMenu(Ref<SceneObject> element);
    Routine CRCheckForStepCompletion();
    Routine CRCompleteMatchStep();
    Routine CRGrantTutorialCharacter(sim::Characters character);
    Routine CRLoadRequiredAssetsAndStartGame(Ref<const TutorialInGame> step, sim::RuntimePlayer player);

    std::optional<TutorialItem> currentTutorial;   // being done
    std::optional<TutorialItem> beforeTutorialUI;  // whose helper screen waits to be read
    Ref<SceneObject> visibleHelperScreen;
    RoutineHandle stepCheck, matchEnd, grant;
    std::vector<Subscription> subscriptions;
};

}  // namespace vorlan
