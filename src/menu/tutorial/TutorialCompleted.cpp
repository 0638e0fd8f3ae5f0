#include "menu/tutorial/TutorialCompleted.h"

#include "engine/objects/AuthoredType.h"
#include "menu/tutorial/TutorialManager.h"

namespace vorlan {

VORLAN_COMPONENT(TutorialCompleted, Component, (debug, balloonText), ())

void TutorialCompleted::OnCreate() {
    localized = balloonText->OnTextLocalized.Add(
        [](Label& label) { label.text = Format(label.text, {TutorialManager::Instance()->silverCoinsOnCompleted}); });
}

}  // namespace vorlan
