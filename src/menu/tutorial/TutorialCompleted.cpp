#include "menu/tutorial/TutorialCompleted.h"

#include "app/OptionalParts.h"
#include "engine/objects/AuthoredType.h"
#include "menu/tutorial/TutorialManager.h"

namespace vorlan {

VORLAN_COMPONENT(TutorialCompleted, Component, (debug, balloonText, header), ())

// The last step is paid at the same moment.
static int CoinsAtTheEnd() {
    const TutorialManager& lessons = *TutorialManager::Instance();
    const Ref<Tutorial> last = lessons.tutorials.empty() ? nullptr : lessons.tutorials.back().tutorial;
    return lessons.silverCoinsOnCompleted + (last ? last->silverCoinsOnComplete : 0);
}

void TutorialCompleted::OnCreate() {
    localized =
        balloonText->OnTextLocalized.Add([](Label& label) { label.text = Format(label.text, {CoinsAtTheEnd()}); });
}

void TutorialCompleted::OnEnable() {
    if (TutorialManager::Instance()->hasWonMatch) SetKey(header, "menu.tutorial.done.first_win");
}

}  // namespace vorlan
