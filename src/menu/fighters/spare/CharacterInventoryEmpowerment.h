#pragma once

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "menu/fighters/TalentTreeManager.h"
#include "ui/ScrollRectExtended.h"

#include <string>

namespace vorlan {

// The greatest power that a group of talents can bring.
class CharacterInventoryEmpowerment : public Component {
public:
    Ref<Graphic> empowermentBackground;
    Ref<Image> empowermentIcon;
    Ref<Label> empowermentText;
    Ref<SceneObject> animator;  // appears when the power is new

    bool Initialise(const CharacterConfig& fighter, sim::TalentTreeGroupType group, glm::vec4 disabledColor);  // has it

private:
    void OnDisable() override;
};

// The three powers of the fighter whose page is open. The player is led to a new one, which is celebrated once.
class CharacterInventoryEmpowerments : public Component {
public:
    Ref<ScrollRectExtended> scrollRect;
    Ref<CharacterInventoryEmpowerment> attackEmpowerment, agilityEmpowerment, defenceEmpowerment;
    glm::vec4 empowermentDisabledColor{1};
    std::string empowermentUnlockAudio;

private:
    void OnEnable() override;
    void OnDisable() override { news.Cancel(); }
    void Initialise();
    void Celebrate(const CharacterInventoryEmpowerment& power, sim::TalentTreeGroupType group) const;

    Subscription news;
};

}  // namespace vorlan
