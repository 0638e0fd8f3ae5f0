#pragma once

#include "engine/controls/Selectable.h"
#include "menu/tutorial/TutorialManager.h"

#include <vector>

namespace vorlan {

// On a control that the tutorial leads to, or keeps players from while they have something else to do.
class TutorialSelectableElement : public DebuggableComponent {
public:
    bool enabledInTutorial = true;            // else it rests until the tutorial is over
    float minimumTutorialStepIdSequence = 0;  // the step that points at it; it can be used from then on
    bool onlyEnabledWhenInExactStep = false;  // and no later
    std::vector<float> disableWhenInSteps;
    std::vector<float> showIndicatorInSteps;  // others that point at it
    bool marksStepAsExecuted = false;         // a press does what the step asks
    bool triggersStartMatch = false;          // a press starts the step's match
    bool showInBeforeTutorialStepUI = false;  // also while the step is still being explained
    Ref<CanvasGroup> toHide;                  // nobody sees it while the control rests, nor the gap that it leaves
    Ref<SceneObject> whatComesFirst;          // says it beside the control when that is pressed too early
    Ref<SceneObject> activeIndicatorWrapper;  // where the sign stands that points at it; else on the control

    bool ShouldEnableInStep(const TutorialUI& step) const;
    bool ShouldSpawnIndicatorInStep(const TutorialUI& step) const;

private:
    bool OpensChestIn(const TutorialUI& step) const;
    void OnStart() override;
    void OnFrame() override;
    void OnDisable() override { Highlight(false); }
    void OnClicked();
    void SetResting(bool isResting);
    void TellWhatComesFirst(const TutorialUI& step);
    void Highlight(bool isHighlighted);
    void LeadKeysHere();
    void OpenChest(const TutorialUI& step);
    Routine CRStartMatch(Ref<const TutorialUI> step);

    Ref<Selectable> control;
    Ref<SceneObject> activeIndicator;
    bool isHighlighted = false;
    bool isBusy = false;  // with the chest or the match of this press
    Subscription clicked;
};

// A line of text about some steps, which has another colour while one of them is at hand.
class TutorialTextElement : public Component {
public:
    std::vector<float> enabledColorInSteps;
    Ref<SceneObject> tick;  // once they are done
    glm::vec4 enabledColor{1}, disabledColor{1};

private:
    void OnFrame() override;
};

}  // namespace vorlan
