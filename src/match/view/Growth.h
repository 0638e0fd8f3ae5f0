#pragma once

#include "engine/drawing/ModelRenderer.h"
#include "match/view/CharacterEventHandler.h"
#include "match/view/EntityTemplateRoot.h"

// What reaches farther looks larger.
namespace vorlan {

// The fighter's weapon, while he charges a blow that will be larger and while he strikes it.
class WeaponGrowth : public Component {
private:
    void OnCreate() override;
    void OnFrame() override;

    Ref<CharacterEventHandler> handler;
    Ref<ModelRenderer> body;
};

// Something that flies: as large as it strikes, and the larger the more of its damage was left to chance.
class AttackGrowth : public Component {
public:
    Ref<SceneObject> grown;

private:
    void OnCreate() override;
    void OnFrame() override;

    Ref<EntityTemplateRoot> root;
};

}  // namespace vorlan
