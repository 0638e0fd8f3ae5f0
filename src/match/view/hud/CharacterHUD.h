#pragma once

#include "match/view/hud/PortraitView.h"
#include "match/view/hud/TargetIndicator.h"
#include "sim/frame/EntityRef.h"

#include <string>

namespace vorlan::sim {
struct Character;
}

namespace vorlan {

// The sign above a fighter that tells players which one is theirs.
class CharacterHUDElement : public Component {
public:
    Ref<Label> playerName;
    Ref<Label> arrow;
    Ref<SceneObject> debugWrapper;
    Ref<Label> stunnedFrames;

    void UpdateHud(const std::string& name, const PortraitView& portrait);
};

// Stands on the view of a player's fighter and keeps his card, his sign and his arrow at the edge of the screen right.
class CharacterHUD : public EntityTargetIndicator {
public:
    Ref<SceneObject> hudWrapper;  // the sign's place
    Ref<CharacterHUDElement> hudElement;

    void UpdateHud(const sim::Character& character);

private:
    void OnFrame() override;
    void OnDestroy() override;
    void SpawnHud();
    void UpdatePortrait(const sim::Character& character, const std::string& name);

    Ref<CharacterHUDElement> spawnedHudElement;
    Ref<PortraitView> playerPortraitView;
    Ref<Sprite> picture;
};

}  // namespace vorlan
