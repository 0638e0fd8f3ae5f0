#pragma once

#include "app/LocalizedText.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "match/view/CharacterPreviewController.h"
#include "menu/fighters/CharacterLevelElement.h"
#include "menu/store/AbstractStoreUIManager.h"
#include "player/fighters/CharacterConfig.h"
#include "player/inventory/InventoryActiveGear.h"
#include "ui/Poster.h"
#include "ui/VorlanButton.h"
#include "ui/VorlanToggle.h"

#include <map>
#include <optional>
#include <vector>

namespace vorlan {

class CharacterUpgradeScreen;
class InventoryCatalogItem;

// A fighter with his look, as the player has just chosen him for a bot, or for himself at random.
struct CharacterChoice {
    InventoryActiveCharacterGear gear;
    bool isRandom = false;
};

// The page of one fighter: how he looks and what he has learned. What he puts on here he wears once the player has confirmed it.
class CharacterInventory : public DebuggableComponent {
public:
    static CharacterInventory* Instance();  // none outside the menu
    static Listeners<const CharacterChoice&>& CharacterChosen();

    Ref<AbstractStoreUIManager> storeManager;  // sells what he doesn't have yet
    Ref<CharacterUpgradeScreen> upgradeScreen;
    Ref<SceneObject> loadingScreen;
    Ref<Poster> poster;  // in the fighter's colours
    Ref<Label> characterRegion;
    Ref<CharacterPreviewController> characterPreview;
    Ref<CharacterLevelElement> characterLevel;
    Ref<VorlanToggle> lookButton, talentTreeButton;  // tabs
    Ref<VorlanButton> allFightersButton;
    Ref<Label> othersTalentPoints;
    Ref<SceneObject> sculptureWrapper;
    Ref<Image> sculptureImage;
    Ref<Label> sculptureAmount;
    Ref<SceneObject> nextStar;  // that they bring
    // One of these at a time: the button to the next level, or what is still missing for it.
    Ref<VorlanButton> upgradeButton;
    Ref<SceneObject> upgradeButtonNotEnoughStars;
    Ref<SceneObject> experienceWrapper;
    Ref<Label> upgradeButtonText;
    Ref<Label> experienceText;  // what is missing for the next level
    Ref<SceneObject> nextLevelWrapper;
    Ref<Label> nextLevelText;
    Ref<SceneObject> levelUpLoadMask;
    Ref<VorlanButton> readyButton;
    Ref<SceneObject> unansweredPopup;  // when nobody knows yet what became of a change
    Ref<LocalizedText> unansweredText;

    Ref<CharacterConfig> CurrentConfig;
    Listeners<> GearChanged;  // told with each look that is tried on

    void BeginVisit(bool isOwnChoice, sim::Characters takenByBot = sim::Characters::Random);
    void ShowPage(CharacterConfig& config);  // as it appears the next time, or now
    void SelectCharacter(sim::Characters character);
    void OnReadyClicked();
    sim::Characters Taken() const;                      // at the place that somebody is chosen for
    bool IsNewChoice(sim::Characters character) const;  // whether taking him changes anything
    void OnAllFightersClicked();
    void LevelUpCharacter();
    bool HasTalentsToLearn(const CharacterConfig& character) const;  // while his page is looked at
    void ShowTalents();
    void Flourish() const;                           // he tries out what he has learned
    void ShowUnanswered(const std::string& change);  // the end of its text's key

    InventoryActiveCharacterGear GetCharacterActiveGear(sim::Characters character) const;
    void SetCharacterActiveGear(const InventoryActiveCharacterGear& gear) {
        characterActiveGear[gear.Character] = gear;
    }
    InventoryActiveCharacterGear ShownGear() const;  // with all that he tries on
    // Without an item whatever is worn there comes off.
    void EquipGear(const CatalogItemWrapper* item, CatalogItemType type);
    void UpdateGear(const CatalogItemWrapper* item, CatalogItemType type);
    void ShowBuyPopup(const StoreItemWrapper& item);

private:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override { news.clear(); }
    Routine CRShow(InventoryActiveCharacterGear gear, bool showsBack = false);
    void UpdateScreen();
    void LeadKeysToNext();
    void WearBought(const CatalogItemWrapper& item);
    void PutOn();  // for the matches to come, in which he is played
    void ShowOthersTalentPoints();
    void UpdateSculptures();
    void UpdateUpgradeButton();

    void OfferConversion(const CharacterLevelUpConfig& next);
    void FailLevelUp(ChangeOutcome outcome, const accounts::CharacterLevelUpResult& result);
    void OnLevelUp(const CharacterConfig& fighter, int levelBefore);

    bool saveChanges = true;  // whoever is taken is the player's own choice from then on
    sim::Characters botsFighter = sim::Characters::Random;
    std::map<sim::Characters, InventoryActiveCharacterGear> characterActiveGear;  // chosen, and not worn yet
    std::optional<InventoryActiveCharacterGear> triedOn;                          // over that, until something else is
    RoutineHandle showing;
    std::vector<Subscription> news;
    Subscription choice;
};

}  // namespace vorlan
