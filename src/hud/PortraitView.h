#pragma once

#include "app/TeamConfiguration.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "hud/ColorChanger.h"
#include "hud/EmpowermentHudElement.h"
#include "sim/tuning/TalentTreeGroupType.h"

#include <map>
#include <vector>

namespace vorlan::sim {
struct PlayerEmpowerments;
}

namespace vorlan {

void Tint(Graphic& graphic, glm::vec4 colour);  // a plate stays as much darker at its lower edge as it was

// The card of one fighter at the edge of the screen: who it is, how badly hurt, and how many lives are left.
class PortraitView : public Component {
public:
    Ref<Image> portrait;
    Ref<SceneObject> lifesWrapper;
    Ref<Graphic> lifeImage;               // copied for every life
    Ref<Graphic> knockoutImage;           // in its place where knock-outs decide
    glm::vec4 lostLifeColor{0, 0, 0, 1};  // those that are lost stay as empty places
    glm::vec2 lifeStep{3.7f, 17};
    int lifesInColumn = 3;
    Ref<Label> playerName;
    glm::vec4 localPlayerColor{1};     // of the name on one's own card
    Ref<SceneObject> localPlayerMark;  // only there
    Ref<SceneObject> damage;           // the number with its percent sign
    Ref<Label> damageText;             // the number
    glm::vec4 onGameOverColor{0.35f, 0.33f, 0.45f, 1};
    Ref<Sprite> arrowImage;  // of his arrows, over him and at the edge of the screen; without one they keep their own
    Ref<SceneObject> specialCharge;
    Ref<Image> specialChargeBar;
    std::vector<Ref<Graphic>> colorAffectedImages;
    std::vector<Ref<Label>> colorAffectedTextElements;
    Ref<SceneObject> empowermentsWrapper;
    Ref<EmpowermentHudElement> empowermentElement;  // copied for every power that is unlocked
    float damageSize = 54;                          // of the number's letters; they grow with the damage
    float damageJump = 10;                          // and leap by so much with every hit
    TeamConfiguration teamConfig;
    bool Delivered = false;  // handed out in this match

    void SetLives(int lives, int atStart);  // those that are lost stay, dark
    void SetKnockouts(int count);
    void EmptyLives();
    void SetDamage(float value);
    void SetPortraitSprite(Sprite* picture);
    void SetPlayerName(const std::string& name);
    void SetLocalPlayer(bool isLocal);
    void SetGameOver(bool isGameOver);
    void UpdateAffectedAssets(const TeamConfiguration& team);
    void SpecialAbilityEnabled(bool value);
    void SetSpecialAbilityValue(float value, float maxValue);
    void SetPowers(const sim::PlayerEmpowerments& powers);
    void PlayEmpowermentShowAnimation(sim::TalentTreeGroupType type);
    void PlayEmpowermentHideAnimation(sim::TalentTreeGroupType type);

private:
    void OnCreate() override;
    void OnFrame() override;

    void ShowRow(int count, int places, const Ref<Graphic>& image);
    void AddToRow(const Graphic& image);
    void MakeRoomForRow();

    std::vector<Ref<Graphic>> lifeIcons;
    std::map<sim::TalentTreeGroupType, Ref<EmpowermentHudElement>> empowerments;
    Ref<ColorChanger> colorChanger;
    int shownDamage = 0;
    float hurt = 0;  // 1 at a hit, then falls to 0
    bool isCharged = false;
    glm::vec4 chargeColour{1};
};

}  // namespace vorlan
