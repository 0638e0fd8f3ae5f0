#include "menu/home/TutorialSelectableElement.h"

#include "app/LocalizationManager.h"
#include "app/OptionalParts.h"
#include "app/VorlanManager.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/Layout.h"
#include "engine/controls/Button.h"
#include "engine/controls/EventSystem.h"
#include "engine/objects/AuthoredType.h"
#include "menu/chests/ChestOpeningManager.h"
#include "player/account/PlayFabManager.h"
#include "ui/EventSelector.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(TutorialSelectableElement, Component,
    (debug, enabledInTutorial, minimumTutorialStepIdSequence, onlyEnabledWhenInExactStep, disableWhenInSteps,
        showIndicatorInSteps, marksStepAsExecuted, triggersStartMatch, showInBeforeTutorialStepUI, toHide,
        whatComesFirst, activeIndicatorWrapper),
    ())
VORLAN_COMPONENT(TutorialTextElement, Component, (enabledColorInSteps, tick, enabledColor, disabledColor), ())

static bool Contains(const std::vector<float>& steps, float step) { return std::ranges::count(steps, step) > 0; }

bool TutorialSelectableElement::ShouldEnableInStep(const TutorialUI& step) const {
    return enabledInTutorial && step.stepSequence >= minimumTutorialStepIdSequence &&
           !Contains(disableWhenInSteps, step.stepSequence);
}

bool TutorialSelectableElement::ShouldSpawnIndicatorInStep(const TutorialUI& step) const {
    return step.stepSequence == minimumTutorialStepIdSequence || Contains(showIndicatorInSteps, step.stepSequence);
}

// Only the service does that, and only the catalogue knows what is in it.
bool TutorialSelectableElement::OpensChestIn(const TutorialUI& step) const {
    return marksStepAsExecuted && step.result == TutorialUIStepResult::OpenChest;
}

void TutorialSelectableElement::OnStart() {
    control = Object().GetComponent<Selectable>();
    if (auto* button = Object().GetComponent<Button>()) clicked = button->onClick.Add([this] { OnClicked(); });
}

// It only ever forbids, beside what others say about the control.
void TutorialSelectableElement::OnFrame() {
    const TutorialManager* tutorial = TutorialManager::Instance();
    const TutorialUI* step = tutorial ? tutorial->CurrentTutorialAsTutorialUI() : nullptr;
    if (!TutorialManager::GuidesNow()) {
        SetResting(false);
        return Highlight(false);
    }
    const bool isExplained = !tutorial->BeforeTutorialUIActive() || showInBeforeTutorialStepUI;
    const bool isReady = step && (!OpensChestIn(*step) || PlayFabManager::Instance()->FullyLoggedIn());
    const bool isEnabled = !isBusy && isReady && isExplained && ShouldEnableInStep(*step);
    const bool isMeant = isEnabled && ShouldSpawnIndicatorInStep(*step);
    SetResting(!isEnabled || (onlyEnabledWhenInExactStep && !isMeant));
    const bool isGoal = step && ShouldSpawnIndicatorInStep(*step);  // which only isn't ready yet
    if (step && !isGoal && EventSystem::Current().Refused() == control.Get()) TellWhatComesFirst(*step);
    Highlight(isMeant);
}

void TutorialSelectableElement::SetResting(bool isResting) {
    control->isVetoed = isResting;
    if (!toHide) return;
    toHide->alpha = isResting ? 0.0f : 1.0f;
    toHide->catchesPointer = !isResting;
    if (auto* place = Object().GetComponent<LayoutElement>()) place->ignoresLayout = isResting;
}

void TutorialSelectableElement::TellWhatComesFirst(const TutorialUI& step) {
    if (!whatComesFirst) return;
    whatComesFirst->SetActive(true);
    whatComesFirst->GetComponentInChildren<Label>()->text =
        LocalizationManager::GetLocalizedValueWithPrefix("menu.tutorial.first", EnumName(step.result));
}

void TutorialSelectableElement::Highlight(bool isMeant) {
    if (!isMeant && !isHighlighted) return;
    if (!std::exchange(isHighlighted, isMeant)) LeadKeysHere();
    if (isMeant && !activeIndicator && TutorialManager::Instance()->activeIndicator) {
        SceneObject* place = activeIndicatorWrapper ? activeIndicatorWrapper.Get() : &Object();
        activeIndicator = Instantiate(*TutorialManager::Instance()->activeIndicator->object, place);
    }
    SetShown(activeIndicator, isMeant);
}

void TutorialSelectableElement::LeadKeysHere() {
    if (auto* selector = Object().GetComponentInParents<EventSelector>()) selector->BeginWith(*control);
    else if (EventSelector::CanSelect()) control->Select();
}

void TutorialSelectableElement::OnClicked() {
    if (!TutorialProgress::TutorialActive || isBusy) return;
    const TutorialUI* step = TutorialManager::Instance()->CurrentTutorialAsTutorialUI();
    if (step && OpensChestIn(*step) && !TutorialManager::GuidesNow())
        return VorlanManager::Instance()->noInternetPopup->SetActive(true);
    if (!TutorialManager::GuidesNow() || !step || minimumTutorialStepIdSequence < step->stepSequence) return;
    if (triggersStartMatch && step->result == TutorialUIStepResult::PlayMatch && step->tutorialInGameSettings) {
        isBusy = true;
        StartRoutine(CRStartMatch(Ref(step)));
    } else if (OpensChestIn(*step)) {
        OpenChest(*step);
    } else if (marksStepAsExecuted && step->CheckIsCompleted(minimumTutorialStepIdSequence)) {
        TutorialManager::Instance()->ExecuteNewStep();
    }
}

Routine TutorialSelectableElement::CRStartMatch(Ref<const TutorialUI> step) {
    step->StartMatch();
    co_await RealSeconds(10);  // whoever is still here then may try again
    isBusy = false;
}

// What comes next is explained when the chest has been emptied.
void TutorialSelectableElement::OpenChest(const TutorialUI& step) {
    isBusy = true;
    step.OpenChest(
        [self = Ref(this)](const auto& chest, const accounts::OpenContainerResult& result) {
            if (self) self->isBusy = false;
            auto explainNext = [] { TutorialManager::Instance()->ShowBeforeScreen(); };
            TutorialManager::Instance()->ExecuteNewStep(explainNext);
            if (auto* chests = ChestOpeningManager::Instance()) chests->OpenChest(chest, result, explainNext);
            else explainNext();
        },
        [self = Ref(this)] {
            if (self) self->isBusy = false;
            VorlanManager::Instance()->ShowToast("store.chests.not_now", true, {}, ToastLocation::Top);
        });
}

void TutorialTextElement::OnFrame() {
    const TutorialManager* tutorial = TutorialManager::Instance();
    const TutorialUI* step = tutorial ? tutorial->CurrentTutorialAsTutorialUI() : nullptr;
    if (TutorialProgress::TutorialActive && !step) return;  // it keeps its colour until the next one begins
    const bool isNow = step && Contains(enabledColorInSteps, step->stepSequence);
    Object().GetComponent<Label>()->colour = isNow ? enabledColor : disabledColor;
    const bool isDone =
        step && std::ranges::all_of(enabledColorInSteps, [&](float own) { return own < step->stepSequence; });
    SetShown(tick, isDone);
}

}  // namespace vorlan
