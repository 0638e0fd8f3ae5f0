#pragma once

#include "engine/canvas/Label.h"
#include "match/view/CharacterPreviewController.h"
#include "player/fighters/CharacterLevelElement.h"
#include "ui/MenuManager.h"

#include <functional>
#include <map>
#include <memory>
#include <vector>

namespace vorlan {

class CharacterConfig;

// Sculptures unlock a fighter and then bring him his stars. Whenever there are enough, the service changes them for the
// next star, and the player sees it: when the menu opens, after a purchase, after a chest.
class CharacterSculpturesManager : public Component {
public:
    static CharacterSculpturesManager* Instance() { return MenuManager::Get<CharacterSculpturesManager>(); }

    Ref<MenuScreen> content;
    Ref<Label> region;  // what is celebrated
    Ref<Label> characterName;
    Ref<Label> characterLoreText;
    Ref<CharacterPreviewController> characterPreview;
    Ref<SceneObject> talentPointWrapper;
    Ref<Label> talentPointText;
    Ref<SceneObject> unlockedWrapper;
    float unlockedWaitTimeBeforeSpawningCharacter = 0;  // seconds, like all of these
    std::string unlockedHeaderMls = "menu.upgrade.stars.unlocked.header";
    Ref<SceneObject> confettiWrapper;
    float confettiDelay = 4.25f;
    Ref<SceneObject> starUpgradeWrapper;
    Ref<CharacterLevelElement> starElement;
    Ref<SceneObject> starToSpawnWhenUpgrade;  // the new star, which joins the others
    float starUpgradeWaitTimeBeforeSpawningCharacter = 0;
    std::string starUpgradeHeaderMls = "menu.upgrade.stars.upgrade.header";

    bool ScreenIsShown() const { return content->Object().IsActiveInHierarchy(); }
    // Gives each of them the stars that he has sculptures for. `callback` is called when the player has seen them all, or
    // when there were none. They are shown once the main menu is, and `Force` shows them right now.
    void CheckCharacters(const std::vector<CharacterConfig*>& characters, std::function<void()> callback);
    void CheckCharactersForce(const std::vector<CharacterConfig*>& characters, std::function<void()> callback);
    void OnContinue();

private:
    void OnStart() override;
    Routine CRCheckCharacters(std::vector<Ref<CharacterConfig>> characters);
    Routine CRShowNextCharacterInQueue();
    Routine CRUpgradeCharacter(Ref<CharacterConfig> character);
    Routine CRAskForStar(Ref<CharacterConfig> character);
    void OnDone();
    void ShowScreen(const CharacterConfig& character, const CharacterTitleDataLevel& before);
    Routine CRAnnounce(Ref<const CharacterConfig> character, float wait);
    Routine CRShowConfetti(Ref<const CharacterConfig> character);

    std::vector<Ref<CharacterConfig>> charactersInQueue;
    std::vector<std::function<void()>> callbacks;
    // What fighters had before a star that the player hasn't seen yet. It outlives a match.
    static inline std::map<sim::Characters, CharacterTitleDataLevel> unseen;
    bool isUrgent = false;                // a chest or a purchase waits until all are shown
    bool showingCharacterScreen = false;  // somebody is on his way to the screen
    bool isUpgraded = false;              // the last one was
    bool hasReloaded = false;             // the list of fighters was old, and is read anew once
    Subscription bought, accountChanged;
};

}  // namespace vorlan
