#pragma once

#include "base/Listeners.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/controls/Slider.h"
#include "player/account/CharacterResultWrapper.h"
#include "sim/frame/Characters.h"

#include <memory>
#include <optional>
#include <vector>

namespace vorlan {

class CharacterConfig;

// One star of a fighter: held, or as full as the sculptures for it.
class CharacterLevelStarElement : public Component {
public:
    Ref<Image> starImage;
    Ref<Image> outline;
    Ref<Sprite> starClaimedImage, starFullImage, starFillImage;

    void Initialise(float fillPercentage, bool claimed);
};

// How far a fighter has come, wherever he is shown: his level, his stars, what is missing to the next ones. Every part is
// optional. It follows what the service says about the fighter it showed last.
class CharacterLevelElement : public Component {
public:
    bool forceCharacterDataRemote = false;  // waits for the service in place of the device's copy
    Ref<Label> characterName;
    Ref<Label> statisticAmount;  // the fighter's own rating
    Ref<SceneObject> levelWrapper;
    Ref<Label> currentLevelText;
    Ref<Label> maxLevelText;          // that his stars allow
    Ref<SceneObject> upgradableMark;  // when he can have his next level
    Ref<Slider> levelProgressionSlider;
    Ref<SceneObject> starWrapper;
    Ref<CharacterLevelStarElement> starElement;  // copied for each star

    void UpdateUsingCharacterCustomData(const CharacterResultWrapper& character);
    void UpdateLevel(int level);
    void UpdateStars(const CharacterConfig& characterConfig, int currentStars, bool onlyAddClaimed);
    // Asks for the player's own record. Only the newest question is answered; a fighter he doesn't own has no level.
    void RetrieveAndUpdateUsingCharacter(const CharacterConfig& characterConfig);
    void Reset();

private:
    void OnStart() override;
    void UpdateUsingRecord(CharacterResultWrapper& character);
    Routine CRRetrieveAndUpdate(std::shared_ptr<CharacterResultWrapper> character);
    void Refill();
    void ShowLevel(bool isShown);

    std::optional<sim::Characters> linkedCharacter;
    RoutineHandle retrieving;
    std::vector<Subscription> news;
};

}  // namespace vorlan
