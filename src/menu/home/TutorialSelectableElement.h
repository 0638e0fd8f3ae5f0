#pragma once

#include "engine/controls/Selectable.h"
#include "engine/objects/Curve.h"
#include "engine/objects/Rectangle.h"
#include "menu/home/GuidedColours.h"
#include "menu/tutorial/TutorialManager.h"

#include <optional>
#include <vector>

namespace vorlan {

// On a button or a toggle that the tutorial leads to, or keeps players from while they have something else to do.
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

    // While a step points at it
    bool showIndicator = true;                    // by a sign
    bool alwaysShowIndicatorInExactStep = false;  // still after a press, which may not have been enough
    Ref<SceneObject> activeIndicatorWrapper;      // where the sign stands; else on the control
    Curve sizeAnimationCurve;                     // how large the control is, again and again
    Ref<Rectangle> activeParticleEffect;          // is shown

    // How it looks where the tutorial's manager dims whatever rests
    Ref<SceneObject> elementToUseAsBase;             // with all that is dimmed, and with the sign; else the control
    bool changeElementTransition = true;             // where it doesn't: a resting control keeps its usual look
    bool showDisabledColorAfterStepMinimum = false;  // once its own step is done, and until then the next one
    bool hasEnabledOverwrite = false;
    glm::vec4 enabledColorOverwrite{1};
    bool hasDisabledOverwrite = false;
    glm::vec4 disabledImageColorOverwrite{1};

    bool ShouldEnableInStep(const TutorialUI& step) const;
    bool ShouldSpawnIndicatorInStep(const TutorialUI& step) const;
    void PointHereIn(const TutorialUI& step) { pointedAtIn = step; }  // whatever its numbers say

protected:
    enum class Way { Closed, Open, Goal };  // and the last one has a sign
    // What the control's screen knows about a step in which it could be used.
    virtual Way WayIn(const TutorialUI& step) const;
    virtual bool HasDoneItWhileOn() const { return true; }  // a toggle: another press would only switch it off
    virtual void OnPressed(bool isOn);                      // a button always is

private:
    Way CurrentWay(const TutorialUI* step) const;
    bool IsBusy() const;  // with the chest or the match of the last press
    bool OpensChestIn(const TutorialUI& step) const;
    void OnStart() override;
    void OnFrame() override;
    void OnEnable() override { pressedIn = nullptr; }
    void OnDisable() override;
    void SetResting(bool isResting);
    GuidedColours::Look LookIn(const TutorialUI* step, bool isResting) const;
    void TellWhatComesFirst(const TutorialUI& step);
    void Highlight(bool isHighlighted);
    void Pulse();
    void LeadKeysHere();
    void OpenChest(const TutorialUI& step);

    Ref<Selectable> control;
    SelectableTransition originalTransitionMode{};
    GuidedColours colours;
    Ref<SceneObject> activeIndicator;
    Ref<const TutorialUI> pointedAtIn, pressedIn;
    bool wasGoal = false;
    bool isHighlighted = false;
    std::optional<glm::vec3> usualScale;  // while it pulses
    float pulse = 0;                      // seconds
    bool isOpeningChest = false;
    double startsMatchUntil = 0;  // whoever is still here then may try again
    Subscription pressed;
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
