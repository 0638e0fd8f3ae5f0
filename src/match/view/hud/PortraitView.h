#pragma once

#include "app/TeamConfiguration.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "match/view/hud/ColorChanger.h"

#include <vector>

namespace vorlan {

// The card of one fighter at the edge of the screen: who it is, how badly hurt, and how many lives are left.
class PortraitView : public Component {
public:
    Ref<Image> portrait;
    Ref<SceneObject> lifesWrapper;
    Ref<Graphic> lifeImage;  // copied for every life
    glm::vec2 lifeStep{3.7f, 17};
    int lifesInColumn = 3;
    Ref<Label> playerName;
    Ref<SceneObject> damage;  // the number with its percent sign
    Ref<Label> damageText;    // the number
    glm::vec4 onGameOverColor{0.35f, 0.33f, 0.45f, 1};
    Ref<SceneObject> specialCharge;
    Ref<Image> specialChargeBar;
    std::vector<Ref<Graphic>> colorAffectedImages;
    std::vector<Ref<Label>> colorAffectedTextElements;
    float damageSize = 54;  // of the number's letters; they grow with the damage
    float damageJump = 10;  // and leap by so much with every hit
    TeamConfiguration teamConfig;
    bool Delivered = false;  // handed out in this match

    void SetLives(int lives) { SetLives(lives, int(lifeIcons.size())); }
    void SetLives(int lives, int childCount);
    void EmptyLives() { SetLives(0); }
    void SetDamage(float value);
    void SetPortraitSprite(Sprite* picture);
    void SetPlayerName(std::string name);
    void SetGameOver(bool isGameOver);
    void UpdateAffectedAssets(const TeamConfiguration& team);
    void SpecialAbilityEnabled(bool value);
    void SetSpecialAbilityValue(float value, float maxValue);

private:
    void OnCreate() override;
    void OnFrame() override;

    std::vector<Ref<SceneObject>> lifeIcons;
    Ref<ColorChanger> colorChanger;
    int shownDamage = 0;
    float hurt = 0;  // 1 at a hit, then falls to 0
};

}  // namespace vorlan
