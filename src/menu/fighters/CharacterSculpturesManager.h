#pragma once

#include "engine/canvas/Label.h"
#include "match/view/CharacterPreviewController.h"
#include "menu/fighters/CharacterLevelElement.h"
#include "ui/HomePopups.h"
#include "ui/MenuManager.h"

#include <functional>
#include <map>
#include <memory>
#include <vector>

namespace vorlan {

class CharacterConfig;
class CharacterSculpturesAttributesPanel;

// Sculptures unlock a fighter and then bring him his stars. Whenever there are enough, the service changes them for the
// next star, and the player sees it: when the menu opens, after a purchase, after a chest.
class CharacterSculpturesManager : public Component, public HomePopup {
public:
    static CharacterSculpturesManager* Instance() { return MenuManager::Get<CharacterSculpturesManager>(); }

    // Where the device remembers the chest that the service was asked to open, until the player has seen all of it.
    static constexpr const char* UnseenChest = "AskedChest";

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
    Ref<CharacterSculpturesAttributesPanel> attributesPanel;  // behind the sum of each group
    Ref<SceneObject> starToSpawnWhenUpgrade;                  // the new star, which joins the others
    float starUpgradeWaitTimeBeforeSpawningCharacter = 0;
    std::string starUpgradeHeaderMls = "menu.upgrade.stars.upgrade.header";
    Ref<SceneObject> continueButton;
    Ref<SceneObject> chooseButton;   // for whoever wants to play the new fighter right away
    Ref<SceneObject> talentsButton;  // where the star has brought him something to learn
    float glance = 0.5f;             // until it comes: nobody presses away unseen what has grown, or the next fighter
    bool waitsForChest = false;      // one is on the screen, and the player hasn't seen all that is in it

    // Gives each of them the stars that he has sculptures for. `callback` is called when the player has seen them all, or
    // when there were none. They are shown on Home, and after `Force` also where the player is now.
    void CheckCharacters(const std::vector<CharacterConfig*>& characters, std::function<void()> callback);
    void CheckCharactersForce(const std::vector<CharacterConfig*>& characters, std::function<void()> callback);
    void OnContinue();
    void OnChoose();
    void OnTalents();
    bool IsDue() const override;
    void OpenOnHome() override;

private:
    void OnStart() override;
    bool HidesSculptures() const;
    bool CanAskForStar() const;
    Routine CRCheckCharacters(std::vector<Ref<CharacterConfig>> characters);
    Routine CRUpgradeCharacter(Ref<CharacterConfig> character);
    Routine CRAskForStar(Ref<CharacterConfig> character);
    void ShowScreen(const CharacterConfig& character, const CharacterTitleDataLevel& before);
    Routine CRAnnounce(Ref<const CharacterConfig> character, float wait);
    Routine CRShowConfetti(Ref<const CharacterConfig> character);
    Routine CRShowButtons(bool isNew);
    void TellWhenAllAreSeen();
    void KeepUnseen() const;

    Ref<const CharacterConfig> shown;
    std::vector<Ref<CharacterConfig>> charactersInQueue;  // with a star that nobody has seen yet
    Ref<CharacterConfig> upgraded;                        // for whom the service is asked right now
    int checks = 0;                                       // that still go on
    std::vector<std::function<void()>> callbacks;
    // What fighters had before a star that the player hasn't seen yet, by their items. The device keeps it, since a match
    // may begin first or the game end.
    std::map<std::string, CharacterTitleDataLevel> unseen;
    bool hasReloaded = false;  // the list of fighters was old, and is read anew once
    Subscription bought, accountChanged;
};

}  // namespace vorlan
