/*
 * Sets a step counter and a circle once, when they start, from the tutorial's manager and from the
 * canvas above.
 */
#include "menu/home/spare/TutorialSigns.h"

#include "app/OptionalParts.h"
#include "engine/objects/AuthoredType.h"
#include "menu/tutorial/TutorialManager.h"

namespace vorlan {

VORLAN_COMPONENT(TutorialTextStepIndex, Component, (currentStepIndex), ())
VORLAN_COMPONENT(TutorialCircle, Component, (showWhenScreenSpace, showWhenCameraOverlay), ())

void TutorialTextStepIndex::OnStart() {
    const TutorialManager* tutorial = TutorialManager::Instance();
    Object().GetComponent<Label>()->text =
        tutorial ? Format("{0}/{1}", {currentStepIndex, tutorial->tutorials.size()}) : "";
}

void TutorialCircle::OnStart() {
    const Canvas* canvas = Object().GetComponentInParents<Canvas>();
    const bool liesOverAll = canvas && canvas->mode == CanvasMode::Screen;
    // A canvas in another mode than Screen, or none at all, gets showWhenScreenSpace. Exactly one
    // of the two is shown.
    SetShown(showWhenScreenSpace, !liesOverAll);
    SetShown(showWhenCameraOverlay, liesOverAll);
}

}  // namespace vorlan
