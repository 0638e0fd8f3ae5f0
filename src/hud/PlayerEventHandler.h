#pragma once

#include "hud/CharacterHUD.h"
#include "match/view/CharacterEventHandler.h"

namespace vorlan {

// A fighter somebody or a bot plays for himself: he has a name and a card at the edge of the screen.
class PlayerEventHandler : public CharacterEventHandler {
public:
    sim::PlayerConfig playerConfig;  // as it was when the view began
    bool isMarkedAsBot = false;

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnLateFrame() override;
    void OnDestroy() override;

    void OnPercentageChange(const sim::EventCharacterPercentageChange& event) override;
    void OnCharacterDeath(const sim::EventCharacterDeath& event) override;
    void SpawnCharacter(const sim::EventCharacterSpawn& event) override;
    void OnCharacterGameOver(const sim::EventCharacterGameOver& event) override;
    void OnCharacterKill(const sim::EventCharacterKill&) { UpdateHud(); }
    void OnCharacterSpecialAbilityChange(const sim::EventCharacterSpecialAbilityChange& event);
    void ShowEmpowerment(const EffectConfigHUD& hud) override;

private:
    void WearGear();
    bool IsPlayedByBot() const;
    void UpdateHud();
    void ShowHealth(float percentage) const;

    Ref<CharacterHUD> characterHud;
};

}  // namespace vorlan
