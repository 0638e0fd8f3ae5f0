#pragma once

#include "hud/PortraitView.h"
#include "hud/TargetIndicator.h"
#include "match/view/PlayerIcon.h"
#include "sim/frame/Events.h"

#include <map>
#include <optional>
#include <string>

namespace vorlan::sim {
struct Character;
}

namespace vorlan {

class Camera;
struct EffectConfigHUD;

// The sign above a fighter that tells players which one is theirs.
class CharacterHUDElement : public PlayerIcon {
public:
    Ref<Graphic> arrow;
    Ref<SceneObject> debugWrapper;
    Ref<Label> stunnedFrames;
    glm::vec4 ownNameColour{1};  // over the fighter of whoever looks at this screen
    float ownSize = 1;

    void UpdateHud(
        Sprite* sprite, uint32_t valueToDate, const std::string& name, const PortraitView& portrait, bool isOwn);
};

// Stands on the view of a player's fighter and keeps his card, his sign and his arrow at the edge of the screen right.
class CharacterHUD : public EntityTargetIndicator {
public:
    Ref<SceneObject> hudWrapper;  // the sign's place
    Ref<CharacterHUDElement> hudElement;
    Ref<Template> lessonMark;              // in the sign's place while the tutorial speaks of him
    Ref<PortraitView> playerPortraitView;  // none until the first update

    void UpdateHud(const sim::Character& character, const std::string& username, bool isMarkedAsBot);
    void OnGameEnd(const sim::EventGameEnded& event);
    void ShowEmpowerment(const EffectConfigHUD& power);  // lights its sign on the card for a while
    std::optional<float> TopOnScreen() const;            // of what he wears over his head

private:
    void OnStart() override;
    void OnFrame() override;
    void OnLateFrame() override;
    void SpawnHud();
    bool ShowsName() const;
    bool IsNameInTheWay(const Camera& camera) const;
    void KeepNameApart();
    void FadeSignBeforeBlow();
    void ShowCardAndTag();
    void ShowSigns();  // over him and at the edge of the screen; not while he is dead
    void ShowIndicator();
    void ShowLessonMark();
    void ShowStun();
    void UpdatePortrait(const sim::Character& character, const std::string& username, bool isGameOver);
    Routine CRDisableEmpowermentHud(sim::TalentTreeGroupType type, float seconds);

    Ref<CharacterHUDElement> spawnedHudElement;
    Ref<SceneObject> stance;  // where he is seen
    float headHeight = 0;     // of its top over his middle
    float nameWaits = 0;      // seconds until it may be read again
    glm::vec3 signScale{1};
    Ref<SceneObject> mark;  // made when it is needed, since fighters put their colours on all that they have by then
    std::map<sim::TalentTreeGroupType, RoutineHandle> empowermentRoutines;
    bool gameEnded = false;
    bool wasElsewhere = false;  // where the tutorial shows something else
};

}  // namespace vorlan
