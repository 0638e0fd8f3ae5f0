#pragma once

#include "engine/drawing/ModelRenderer.h"
#include "match/view/CharacterEventHandler.h"

// Boxes over fighters and attacks that show developers what hits what. DebugConfiguration switches them on.
namespace vorlan {

// Shows a fighter's body with the first model below that is tagged "Hitbox".
class HitboxObjectSizer : public Component {
private:
    void OnCreate() override;
    void OnFrame() override;

    Ref<ModelRenderer> hitboxGO;
    Ref<CharacterEventHandler> characterEventHandler;
};

class AttackObjectSizer : public Component {
public:
    Ref<SceneObject> attackDebugTransform;  // the box
    Ref<Material> material;

private:
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override { UpdateSize(); }
    void UpdateSize();

    Ref<EntityTemplateRoot> entityTemplateRoot;
    bool debugEnabled = false;
};

}  // namespace vorlan
