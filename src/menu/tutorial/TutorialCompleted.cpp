/*
 * Fills the closing screen of the tutorial from what TutorialManager knows, which therefore has to
 * exist by then. The silver is put into the balloon whenever its text is localized; headline,
 * cheer and experience are set each time the screen is enabled.
 */
#include "menu/tutorial/TutorialCompleted.h"

#include "app/Numbers.h"
#include "app/OptionalParts.h"
#include "engine/objects/AuthoredType.h"
#include "match/flow/MatchManager.h"
#include "menu/tutorial/TutorialManager.h"
#include "player/fighters/CharacterConfig.h"
#include "player/levels/PlayerLevelingManager.h"
#include "player/rooms/PlayerConfigs.h"

namespace vorlan {

VORLAN_COMPONENT(TutorialCompleted, Component, (debug, balloonText, header, experience, experienceWrapper, fighter), ())

// The last step is paid at the same moment.
static int CoinsAtTheEnd() {
    const TutorialManager& lessons = *TutorialManager::Instance();
    // An empty list or an entry without a tutorial adds nothing. With 100 for the whole and 50 for
    // the last step the player reads 150.
    const Ref<Tutorial> last = lessons.tutorials.empty() ? nullptr : lessons.tutorials.back().tutorial;
    return lessons.silverCoinsOnCompleted + (last ? last->silverCoinsOnComplete : 0);
}

// Who plays without the service has no record yet in which it could stand.
static int ExperienceOfMatch() {
    const CharacterConfig* fighter =
        PhotonExtensionMethods::GetCharacterConfig(MatchManager::Instance()->playerConfig.PlayerConfig);
    // The 0 makes OnEnable hide the experience altogether.
    if (!fighter || !fighter->CharacterInstance()->CharacterResult) return 0;
    return PlayerLevelingManager::Instance()->characterLevels.CalculateExperienceGainedAfterMatch({.FixedXp = true});
}

void TutorialCompleted::OnCreate() {
    // Formatting uses up the "{0}", so it has to be done anew on every freshly localized text.
    localized =
        balloonText->OnTextLocalized.Add([](Label& label) { label.text = Format(label.text, {CoinsAtTheEnd()}); });
}

void TutorialCompleted::OnEnable() {
    const bool hasWon = TutorialManager::Instance()->hasWonMatch;
    // Without a win the header keeps the text it already has.
    if (hasWon) SetKey(header, "menu.tutorial.done.first_win");
    fighter->greeting = hasWon ? "Cheer" : "";
    const int learned = ExperienceOfMatch();
    SetShown(experienceWrapper, learned > 0);
    SetText(experience, "+" + InThousands(learned) + " XP");
}

}  // namespace vorlan
