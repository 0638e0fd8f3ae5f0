/*
 * Decides for one menu control whether it may be used in the current tutorial step, and points at
 * it when it is the one to press. OnFrame works this out anew each frame and passes it to Allow
 * and Highlight, so a change of step needs no message. OnClicked carries the step on by starting
 * its match, opening its chest or marking it as done. While isBusy is set the control is blocked
 * during guidance and further clicks are ignored.
 */
#include "ui/menu/tutorial/TutorialSelectableElement.h"

#include "engine/controls/Button.h"
#include "engine/objects/AuthoredType.h"

#include <algorithm>
#include <cmath>

namespace vorlan {

VORLAN_COMPONENT(TutorialSelectableElement, Component,
    (debug, enabledInTutorial, minimumTutorialStepIdSequence, onlyEnabledWhenInExactStep, disableWhenInSteps,
        showIndicatorInSteps, marksStepAsExecuted, triggersStartMatch, showInBeforeTutorialStepUI,
        activeIndicatorWrapper, pulse),
    ())

static bool Contains(const std::vector<float>& steps, float step) { return std::ranges::count(steps, step) > 0; }

bool TutorialSelectableElement::ShouldEnableInStep(const TutorialUI& step) const {
    // With a minimum of 3 and step 4 in disableWhenInSteps, the control works in steps 3 and 5 but
    // not in 2 or 4.
    return enabledInTutorial && step.stepSequence >= minimumTutorialStepIdSequence &&
           !Contains(disableWhenInSteps, step.stepSequence);
}

bool TutorialSelectableElement::ShouldSpawnIndicatorInStep(const TutorialUI& step) const {
    return step.stepSequence == minimumTutorialStepIdSequence || Contains(showIndicatorInSteps, step.stepSequence);
}

void TutorialSelectableElement::OnStart() {
    veto = Object().GetComponent<CanvasGroup>();
    if (!veto) veto = Object().AddComponent<CanvasGroup>();
    // The pulse is taken from this scale each frame; multiplying the current one would let the
    // size drift.
    restingScale = Object().transform.LocalScale();
    if (auto* button = Object().GetComponent<Button>()) clicked = button->onClick.Add([this] { OnClicked(); });
}

void TutorialSelectableElement::OnFrame() {
    if (!TutorialManager::GuidesNow()) {
        // Without guidance the control must be released here, or it would stay blocked by the last
        // step.
        Allow(true);
        return Highlight(false);
    }
    const TutorialManager& tutorial = *TutorialManager::Instance();
    const TutorialUI* step = tutorial.CurrentTutorialAsTutorialUI();
    const bool isExplained = !tutorial.BeforeTutorialUIActive() || showInBeforeTutorialStepUI;
    // A current tutorial that isn't a menu step gives null here, which blocks the control.
    const bool isEnabled = step && isExplained && ShouldEnableInStep(*step);
    const bool isMeant = isEnabled && ShouldSpawnIndicatorInStep(*step);
    Allow(!isBusy && isEnabled && (isMeant || !onlyEnabledWhenInExactStep));
    Highlight(!isBusy && isMeant);
}

void TutorialSelectableElement::Allow(bool isAllowed) { veto->interactable = isAllowed; }

void TutorialSelectableElement::Highlight(bool isHighlighted) {
    // The indicator is made at the first highlight and afterwards only switched on and off.
    if (isHighlighted && !activeIndicator && TutorialManager::Instance()->activeIndicator) {
        SceneObject* place = activeIndicatorWrapper ? activeIndicatorWrapper.Get() : &Object();
        activeIndicator = Instantiate(*TutorialManager::Instance()->activeIndicator->object, place);
    }
    if (activeIndicator) activeIndicator->SetActive(isHighlighted);
    constexpr float BeatsASecond = 1.2f, Turn = 6.2831853f;
    // With a pulse of 0.1 the size swings between 0.9 and 1.1, 1.2 times a second. Unscaled time
    // keeps it going when the game's time is slowed or stopped.
    const float size = isHighlighted ? 1 + pulse * std::sin(float(Time().unscaledElapsed) * BeatsASecond * Turn) : 1;
    Object().transform.SetLocalScale(restingScale * glm::vec3(size, size, 1));
}

void TutorialSelectableElement::OnClicked() {
    if (!TutorialManager::GuidesNow() || isBusy) return;
    const TutorialUI* step = TutorialManager::Instance()->CurrentTutorialAsTutorialUI();
    // A control that belongs to an earlier step may still be enabled, but pressing it must not
    // complete the current one.
    if (!step || minimumTutorialStepIdSequence < step->stepSequence) return;
    if (triggersStartMatch && step->result == TutorialUIStepResult::PlayMatch && step->tutorialInGameSettings) {
        isBusy = true;
        step->StartMatch();
    } else if (marksStepAsExecuted && step->result == TutorialUIStepResult::OpenChest) {
        OpenChest(*step);
    } else if (marksStepAsExecuted && step->CheckIsCompleted(minimumTutorialStepIdSequence)) {
        TutorialManager::Instance()->ExecuteNewStep();
    }
}

// What comes next is explained when the chest has been emptied.
void TutorialSelectableElement::OpenChest(const TutorialUI& step) {
    isBusy = true;
    auto explainNext = [] { TutorialManager::Instance()->ShowBeforeScreen(); };
    step.OpenChest(
        [self = Ref(this), explainNext](const auto&, const accounts::OpenContainerResult&) {
            // Only the flag depends on this control. The chest is open, so the tutorial goes on
            // even if the control is gone.
            if (self) self->isBusy = false;
            TutorialManager::Instance()->ExecuteNewStep(explainNext);
            explainNext();
        },
        [self = Ref(this)] {
            // The step isn't completed after a failure, so the player can press again.
            if (self) self->isBusy = false;
        });
}

}  // namespace vorlan
