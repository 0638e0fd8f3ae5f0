#pragma once

#include "app/InstanceComponent.h"
#include "app/TutorialProgress.h"
#include "engine/objects/SceneFile.h"
#include "menu/tutorial/Tutorial.h"
#include "sim/frame/Events.h"

#include <optional>

namespace vorlan {

struct TutorialItem {
    Ref<SceneObject> toShowBeforeExecute;  // says what comes; the step begins when the player has read it
    Ref<Tutorial> tutorial;
};
VORLAN_DESCRIBE(TutorialItem, (), (toShowBeforeExecute, tutorial))

// Leads a new player through his first hour, step by step: the lessons, a chest, a match. How far he is stays on the
// device, so that it goes on where it was left.
class TutorialManager : public InstanceComponent<TutorialManager>, public TutorialProgress {
public:
    // Whether menus may be used for the current step only. Without the service nobody is held back by a step that needs
    // it.
    static bool GuidesNow();
    static bool HasHelperScreen();  // the step in the menu that he is at, read or not

    int silverCoinsOnCompleted = 100;
    bool changeColors = false;  // pictures and texts on guided controls that rest get the alpha of these
    glm::vec4 imageDisabledColor{1, 1, 1, 0.4f}, textDisabledColor{1, 1, 1, 0.4f};
    Ref<Template> activeIndicator;  // points at what to press
    Ref<SceneObject> elementToShowAfterTutorialCompletion;
    std::vector<TutorialItem> tutorials;
    sim::Characters chosenCharacter = sim::Characters::Spartacus;  // granted when the lessons are done
    bool hasWonMatch = false;                                      // his first

    Listeners<const Tutorial&> OnExecuteNewTutorial;
    Listeners<> OnTutorialCompleted;

    const TutorialUI* CurrentTutorialAsTutorialUI() const { return CurrentAs<TutorialUI>(); }
    const TutorialInGame* CurrentTutorialInGame() const { return CurrentAs<TutorialInGame>(); }
    int TutorialProgressionIndex() const;
    bool BeforeTutorialUIActive() const;

    void CheckTutorialStepExecuted(TutorialUIStepResult result);  // the player has done this, whatever is asked of him
    // The current step is done. With an action the next step's helper screen waits until its owner calls ShowBeforeScreen.
    void ExecuteNewStep(std::function<void()> toShowBeforeUI = {});
    void ShowBeforeScreen();
    void MarkTutorialAsCompleted();
    void StartTutorialInGame(const TutorialInGame& step, const sim::RuntimePlayer& player);

private:
    template <class Step>
    const Step* CurrentAs() const {
        return currentTutorial ? dynamic_cast<const Step*>(currentTutorial->tutorial.Get()) : nullptr;
    }
    void OnStart() override;
    void OnFrame() override;
    void OnClickedTutorialBeforeUI();
    void StartTutorial();
    void StartTutorialChapter(TutorialItem step, bool waitsToShow);
    void Execute(const TutorialItem& step);
    void GoOn(bool waitsToShow);
    void Complete(bool waitsToShow);
    void CheckForStepCompletion();
    void OnGameEnded();
    void OnEventTutorialCompleted();
    void CheckForTutorialStepCompletion(std::string_view itemId, std::string_view currency);  // something was bought
    void CheckTutorialCharacterGrant();
    Routine CRShowBeforeUI(TutorialItem step, bool isShown);
    Routine CRShowInMenu(Ref<SceneObject> element);
    Routine CRCheckForStepCompletion();
    void CompleteMatchStep();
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
