/*
 * Decides frame by frame whether a control rests, is open or is the goal of the tutorial's current
 * step, and makes it look and behave so. OnFrame gets a Way from CurrentWay and hands the outcome
 * to SetResting, Highlight and, where the manager dims, the colours. Presses arrive beside that
 * through OnPressed, which may start a match, open a chest or move the tutorial on. Both sides
 * share pressedIn, isOpeningChest and startsMatchUntil: a press sets them and the next frame acts
 * on them.
 */
#include "menu/home/TutorialSelectableElement.h"

#include "app/LocalizationManager.h"
#include "app/OptionalParts.h"
#include "app/VorlanManager.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/Layout.h"
#include "engine/controls/Button.h"
#include "engine/controls/EventSystem.h"
#include "engine/controls/Toggle.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/FrameTime.h"
#include "menu/chests/ChestOpeningManager.h"
#include "player/account/PlayFabManager.h"
#include "ui/EventSelector.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(TutorialSelectableElement, Component,
    (debug, enabledInTutorial, minimumTutorialStepIdSequence, onlyEnabledWhenInExactStep, disableWhenInSteps,
        showIndicatorInSteps, marksStepAsExecuted, triggersStartMatch, showInBeforeTutorialStepUI, toHide,
        whatComesFirst, showIndicator, alwaysShowIndicatorInExactStep, activeIndicatorWrapper, sizeAnimationCurve,
        activeParticleEffect, elementToUseAsBase, changeElementTransition, showDisabledColorAfterStepMinimum,
        hasEnabledOverwrite, enabledColorOverwrite, hasDisabledOverwrite, disabledImageColorOverwrite),
    ())
VORLAN_COMPONENT(TutorialTextElement, Component, (enabledColorInSteps, tick, enabledColor, disabledColor), ())

static bool Contains(const std::vector<float>& steps, float step) { return std::ranges::count(steps, step) > 0; }

// Steps are floats and compared exactly. With a minimum of 2 and a 4 in disableWhenInSteps, steps
// 2, 3 and 5 pass, while 1 and 4 don't.
bool TutorialSelectableElement::ShouldEnableInStep(const TutorialUI& step) const {
    return enabledInTutorial && step.stepSequence >= minimumTutorialStepIdSequence &&
           !Contains(disableWhenInSteps, step.stepSequence);
}

// CurrentWay gets here after ShouldEnableInStep has agreed, so an extra step below the minimum
// brings no sign: with a minimum of 3 and a 2 in showIndicatorInSteps, step 2 leaves the control
// closed.
bool TutorialSelectableElement::ShouldSpawnIndicatorInStep(const TutorialUI& step) const {
    return step.stepSequence == minimumTutorialStepIdSequence || Contains(showIndicatorInSteps, step.stepSequence);
}

// Only the service does that, and only the catalogue knows what is in it.
bool TutorialSelectableElement::OpensChestIn(const TutorialUI& step) const {
    return marksStepAsExecuted && step.result == TutorialUIStepResult::OpenChest;
}

void TutorialSelectableElement::OnStart() {
    control = Object().GetComponent<Selectable>();
    // OnFrame uses the control unchecked, so without one the element has to turn itself off.
    if (!control) {
        ::vorlan::LogError(
            "No selectable element (button, toggle, etc) could be found. Make sure this script is "
            "attached to the same SceneObject! Name = {0}",
            Object().name);
        return SetEnabled(false);
    }
    // Kept before the first frame, since SetResting may overwrite it with None.
    originalTransitionMode = control->transition;
    if (auto* button = Object().GetComponent<Button>()) pressed = button->onClick.Add([this] { OnPressed(true); });
    if (auto* toggle = Object().GetComponent<Toggle>())
        pressed = toggle->onValueChanged.Add([this](bool isOn) { OnPressed(isOn); });
}

void TutorialSelectableElement::OnDisable() {
    // Forgotten so that a toggle which is already on counts anew if this is enabled again during
    // its step.
    wasGoal = false;
    Highlight(false);
    colours.GiveBack();
}

// Unscaled time, so that a slowed or halted game clock can't stretch the wait.
bool TutorialSelectableElement::IsBusy() const { return isOpeningChest || Time().unscaledElapsed < startsMatchUntil; }

TutorialSelectableElement::Way TutorialSelectableElement::WayIn(const TutorialUI& step) const {
    return ShouldSpawnIndicatorInStep(step) ? Way::Goal : Way::Open;
}

TutorialSelectableElement::Way TutorialSelectableElement::CurrentWay(const TutorialUI* step) const {
    const bool isExplained = !TutorialManager::Instance()->BeforeTutorialUIActive() || showInBeforeTutorialStepUI;
    // These reasons outrank PointHereIn: even a control that was named for this step stays closed
    // while it is busy or the step is being explained.
    if (!step || !isExplained || IsBusy()) return Way::Closed;
    if (OpensChestIn(*step) && !PlayFabManager::Instance()->FullyLoggedIn()) return Way::Closed;
    // Stands before the numbers, so a control with a minimum of 5 can be the goal in step 3. As
    // the step itself is compared, this ends when another one becomes current.
    if (pointedAtIn == step) return Way::Goal;
    return ShouldEnableInStep(*step) ? WayIn(*step) : Way::Closed;
}

// It only ever forbids, beside what others say about the control.
void TutorialSelectableElement::OnFrame() {
    const TutorialManager* tutorial = TutorialManager::Instance();
    const bool isGuided = TutorialManager::GuidesNow();
    const TutorialUI* step = isGuided ? tutorial->CurrentTutorialAsTutorialUI() : nullptr;
    // Without guidance the way is open, so the same pass that closes a control also releases it
    // when the tutorial ends.
    const Way way = isGuided ? CurrentWay(step) : Way::Open;
    const bool isGoal = way == Way::Goal;
    // With onlyEnabledWhenInExactStep an open control rests too: at a minimum of 2 it works in
    // step 2 and rests in step 3, unless 3 is among showIndicatorInSteps.
    const bool isResting = way == Way::Closed || (isGuided && onlyEnabledWhenInExactStep && !isGoal);
    SetResting(isResting);
    if (tutorial && tutorial->changeColors)
        colours.Show(elementToUseAsBase ? *elementToUseAsBase : Object(), LookIn(step, isResting));
    const bool comesLater = step && !ShouldSpawnIndicatorInStep(*step);  // else it only isn't ready yet
    if (comesLater && EventSystem::Current().Refused() == control.Get()) TellWhatComesFirst(*step);

    const auto* toggle = dynamic_cast<const Toggle*>(control.Get());
    const bool isDone = toggle && toggle->isOn && HasDoneItWhileOn();
    // After a press the highlight stays away for the rest of that step, as pressedIn then equals
    // it. The next step is another object, so nothing has to be reset.
    Highlight(isGoal && !isDone && (alwaysShowIndicatorInExactStep || pressedIn != step));
    const bool wasGoalBefore = std::exchange(wasGoal, isGoal);
    // A toggle that is on already sends no event when its step begins, so becoming the goal stands
    // in for the press. The comparison with the last frame makes that count once.
    if (isGoal && !wasGoalBefore && isDone) OnPressed(true);  // before he was asked to
}

void TutorialSelectableElement::SetResting(bool isResting) {
    const TutorialManager* tutorial = TutorialManager::Instance();
    // Without a transition the resting control doesn't take on its disabled look. Where the
    // manager changes colours, GuidedColours does the dimming and the transition stays.
    const bool keepsLook = isResting && changeElementTransition && tutorial && !tutorial->changeColors;
    control->transition = keepsLook ? SelectableTransition::None : originalTransitionMode;
    control->isVetoed = isResting;
    if (!toHide) return;
    toHide->alpha = isResting ? 0.0f : 1.0f;
    toHide->catchesPointer = !isResting;
    // An invisible element would still take its place in the layout.
    if (auto* place = Object().GetComponent<LayoutElement>()) place->ignoresLayout = isResting;
}

GuidedColours::Look TutorialSelectableElement::LookIn(const TutorialUI* step, bool isResting) const {
    const TutorialManager& tutorial = *TutorialManager::Instance();
    const glm::vec4 disabled = hasDisabledOverwrite ? disabledImageColorOverwrite : tutorial.imageDisabledColor;
    GuidedColours::Look look;
    if (isResting) look = {.imageAlpha = disabled.a, .textAlpha = tutorial.textDisabledColor.a};
    else if (hasEnabledOverwrite) look = {.imageAlpha = enabledColorOverwrite.a, .textAlpha = enabledColorOverwrite.a};
    if (!step || !showDisabledColorAfterStepMinimum) return look;
    // With a minimum of 2, step 3 gives the disabled colour, while steps 1 and 2 give the
    // overwrite if there is one. The alpha chosen above is kept beside it.
    if (minimumTutorialStepIdSequence < step->stepSequence) look.imageColour = disabled;
    else if (hasEnabledOverwrite) look.imageColour = enabledColorOverwrite;
    return look;
}

void TutorialSelectableElement::TellWhatComesFirst(const TutorialUI& step) {
    if (!whatComesFirst) return;
    whatComesFirst->SetActive(true);
    whatComesFirst->GetComponentInChildren<Label>()->text =
        LocalizationManager::GetLocalizedValueWithPrefix("menu.tutorial.first", EnumName(step.result));
}

void TutorialSelectableElement::Highlight(bool isMeant) {
    // Called each frame, but true only in the one where the highlight goes from off to on. Keys
    // are led here just then, so that the player can move on to something else afterwards.
    const bool isNew = !std::exchange(isHighlighted, isMeant) && isMeant;
    if (isNew) LeadKeysHere();
    const Ref<Template>& sign = TutorialManager::Instance() ? TutorialManager::Instance()->activeIndicator : nullptr;
    if (isNew && showIndicator && sign && !activeIndicator) {
        const Ref<SceneObject>& place = activeIndicatorWrapper ? activeIndicatorWrapper : elementToUseAsBase;
        // Made at the first highlight and from then on only shown or hidden.
        activeIndicator = Instantiate(*sign->object, place ? place.Get() : &Object());
    }
    SetShown(activeIndicator, isMeant);
    SetShown(activeParticleEffect, isMeant);
    Pulse();
}

void TutorialSelectableElement::Pulse() {
    Transform& transform = Object().transform;
    if (!isHighlighted || sizeAnimationCurve.keys.empty()) {
        // Having a value also means that the scale is changed at present, so this gives it back
        // once and later calls leave the transform alone.
        if (usualScale) transform.SetLocalScale(*std::exchange(usualScale, std::nullopt));
        return;
    }
    if (!usualScale) {
        usualScale = transform.LocalScale();
        pulse = 0;
    }
    const float size = sizeAnimationCurve.Evaluate(pulse);
    // Always from the usual scale, since the current one would grow by itself: a curve at 1.5
    // would make 1.5, then 2.25.
    transform.SetLocalScale(*usualScale * glm::vec3(size, size, 1));
    // The curve starts over in the frame after its end. With a length of 1, 0.99 may become 1.02,
    // which is evaluated once before it goes back to 0.
    pulse = pulse < sizeAnimationCurve.Length() ? pulse + Time().delta : 0;
}

void TutorialSelectableElement::LeadKeysHere() {
    if (auto* selector = Object().GetComponentInParents<EventSelector>()) selector->BeginWith(*control);
    else if (EventSelector::CanSelect()) control->Select();
}

void TutorialSelectableElement::OnPressed(bool isOn) {
    if (!TutorialProgress::TutorialActive || IsBusy()) return;
    const TutorialUI* step = TutorialManager::Instance()->CurrentTutorialAsTutorialUI();
    // An unguided control isn't closed by the tutorial, so a press can get this far. The chest
    // needs the service, and the player is told instead of nothing happening.
    if (step && OpensChestIn(*step) && !TutorialManager::GuidesNow())
        return VorlanManager::Instance()->noInternetPopup->SetActive(true);
    if (!TutorialManager::GuidesNow() || !step) return;
    // Switching a toggle off neither hides the sign nor starts a match, though it can still
    // complete the step below.
    if (isOn) pressedIn = step;
    if (isOn && triggersStartMatch && step->result == TutorialUIStepResult::PlayMatch && step->tutorialInGameSettings) {
        // Set before the match is started, so that IsBusy turns away a second press: at 50 seconds
        // the control closes until 60.
        startsMatchUntil = Time().unscaledElapsed + 10;
        step->StartMatch();
    } else if (minimumTutorialStepIdSequence < step->stepSequence) {
        // With a minimum of 2, a press in step 3 ends here even if 3 is among
        // showIndicatorInSteps.
        return;  // what it is for was done long ago
    } else if (OpensChestIn(*step)) {
        OpenChest(*step);
    } else if (marksStepAsExecuted && step->CheckIsCompleted(minimumTutorialStepIdSequence)) {
        TutorialManager::Instance()->ExecuteNewStep();
    }
}

// What comes next is explained when the chest has been emptied.
void TutorialSelectableElement::OpenChest(const TutorialUI& step) {
    // Both answers below have to clear this, or the control would stay closed. They hold a Ref
    // because the element may be gone by then, and the tutorial moves on even so.
    isOpeningChest = true;
    step.OpenChest(
        [self = Ref(this)](const auto& chest, const accounts::OpenContainerResult& result) {
            if (self) self->isOpeningChest = false;
            auto explainNext = [] { TutorialManager::Instance()->ShowBeforeScreen(); };
            TutorialManager::Instance()->ExecuteNewStep(explainNext);
            if (auto* chests = ChestOpeningManager::Instance()) chests->OpenChest(chest, result, explainNext);
            else explainNext();
        },
        [self = Ref(this)] {
            // The step hasn't been executed, so the control opens again for another try.
            if (self) self->isOpeningChest = false;
            VorlanManager::Instance()->ShowToast("store.chests.not_now", true, {}, ToastLocation::Top);
        });
}

void TutorialTextElement::OnFrame() {
    const TutorialManager* tutorial = TutorialManager::Instance();
    const TutorialUI* step = tutorial ? tutorial->CurrentTutorialAsTutorialUI() : nullptr;
    if (TutorialProgress::TutorialActive && !step) return;  // it keeps its colour until the next one begins
    const bool isNow = step && Contains(enabledColorInSteps, step->stepSequence);
    Object().GetComponent<Label>()->colour = isNow ? enabledColor : disabledColor;
    // For steps 2 and 3 the tick appears from step 4 on. An empty list counts as done in any step,
    // and without a step there is no tick.
    const bool isDone =
        step && std::ranges::all_of(enabledColorInSteps, [&](float own) { return own < step->stepSequence; });
    SetShown(tick, isDone);
}

}  // namespace vorlan
