#pragma once

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "menu/fighters/SkillUnlocker.h"
#include "player/talents/TalentChoice.h"
#include "player/talents/TalentTree.h"
#include "ui/Deck.h"

#include <optional>

namespace vorlan {

// A talent in the tree: a platform in the colour of its group once it is claimed, golden when it can be. Until it is reached
// only its icon marks the way there; powers can be read from afar.
class TalentTreeNodeElement : public Component {
public:
    Ref<Deck> background;
    Ref<Rectangle> head;  // the next two, in the middle until it is reached
    Ref<Image> icon;
    Ref<Label> nodeClaimedAmount;
    Ref<Label> nodeName;  // what it makes better, or the power that it ends in
    Ref<SkillUnlocker> nodeEffectHelper;
    glm::vec4 disabledColor{0.71f, 0.68f, 0.85f, 1};
    glm::vec2 size{0}, distantSize{0};  // the second until it is reached
    Ref<SceneObject> lockedMark;

    std::string Guid;  // of its talent

    void Show(const TalentChoice& choice, const std::string& groupsLook);
    void OnNodeClick();

private:
    std::optional<glm::vec3> placeOfHead;  // once it is reached
};

}  // namespace vorlan
