/*
 * Plays effects on a fighter in a match scene and checks what can be seen of them: particles, the
 * cover over his model, the model itself and the camera's shake. The tests raise simulation events
 * at him, write into the current simulation frame or call his effects controller directly. Then
 * they let the scene step before they look, except where an event or call has to work at once.
 */
#include "hud/PlayerEventHandler.h"
#include "match/flow/GameManager.h"
#include "match/view/CameraController.h"
#include "match/view/CharacterColorPaletteController.h"
#include "match/view/CharacterEffectsController.h"
#include "match/view/MatchSceneTest.h"
#include "match/view/ParticleSystemAutoDestroy.h"
#include "sim/character/CharacterData.h"
#include "sim/tuning/CharacterStateData.h"

namespace vorlan {
namespace {

class CharacterEffectsTest : public MatchSceneTest {
protected:
    // The event comes by value, so the fighter is filled into a copy and the same event can be
    // raised again. Its type needs a Character field.
    template <class Event>
    void Raise(Event event) {
        event.Character = fighter->Character()->EntityRef();
        event.Raise(nullptr);
    }
    // What lies below a hidden parent counts as hidden too. The path has to exist below the
    // fighter.
    bool IsShown(const char* path) const { return fighter->Object().Find(path)->IsActiveInHierarchy(); }

    Ref<PlayerEventHandler> fighter = FindFirst<PlayerEventHandler>();
};

TEST_F(CharacterEffectsTest, EndWithTheNextStateButNotInTheFrameInWhichTheyBegan) {
    sim::EventCharacterEffect begin{};
    sim::EventCharacterEffectExit end{};
    begin.EffectConfig = end.EffectConfig = sim::SimAssetDB::Find<sim::EffectConfig>("Shield");
    // All three events come in one frame here, so the effect has to outlast both its own end and
    // the change of state.
    Raise(begin);
    Raise(end);
    Raise(sim::EventCharacterStateChange());
    EXPECT_TRUE(IsShown("Particles/Shield"));
    Step(1);
    Raise(sim::EventCharacterStateChange());
    EXPECT_FALSE(IsShown("Particles/Shield"));
    Raise(begin);
    Step(1);
    // A frame after its beginning, the end event alone hides it, without another step.
    Raise(end);
    EXPECT_FALSE(IsShown("Particles/Shield"));
}

TEST_F(CharacterEffectsTest, AShieldShrinksAsItWeakens) {
    const SceneObject& shield = *fighter->Object().Find("Particles/Shield");
    const float whole = shield.transform.LocalScale().x;
    sim::EventCharacterEffect begin{};
    begin.EffectConfig = sim::SimAssetDB::Find<sim::EffectConfig>("Shield");
    Raise(begin);
    auto& frame = static_cast<sim::Frame&>(GameManager::Game()->Current());
    sim::Character& character = *frame.GetCharacter(fighter->Character()->EntityRef());
    character.CharacterState.CurrentState_ = sim::SimAssetDB::Find<sim::CharacterStateData>("common/Block");
    // Half the strength leaves two thirds of the size, not half.
    character.CharacterInfo.GeneralInfo.ShieldAmount = character.Fields.CharacterData()->Shield.Strength / 2;
    engine.Step(0);
    EXPECT_NEAR(shield.transform.LocalScale().x, whole * 2 / 3, 0.01f);
    // Leaving the block is enough to hide the shield: no end event is raised here.
    character.CharacterState.CurrentState_ = sim::SimAssetDB::Find<sim::CharacterStateData>("common/Idle");
    engine.Step(0);
    EXPECT_FALSE(shield.IsActive());
}

TEST_F(CharacterEffectsTest, CoverWhomNoBlowCanHurtAndWhoBurns) {
    auto& body = *fighter->Object().Find("Size/Avatar/Model")->GetComponent<ModelRenderer>();
    auto& frame = static_cast<sim::Frame&>(GameManager::Game()->Current());
    sim::Character& character = *frame.GetCharacter(fighter->Character()->EntityRef());
    // A reference into the frame, so each assignment below changes what the next step reads.
    int32_t& untouchable = character.CharacterInfo.GeneralInfo.InvurnableFrames;
    untouchable = 0;
    engine.Step(0);
    EXPECT_EQ(body.Cover().a, 0);
    untouchable = 60;
    engine.Step(0);
    EXPECT_GT(body.Cover().a, 0);
    // Back to zero, or the cover measured next would have two causes.
    untouchable = 0;

    auto& effects = *fighter->Object().GetComponent<CharacterEffectsController>();
    EffectConfigAsset& rage = *EffectConfigAsset::Of(*sim::SimAssetDB::Find<sim::EffectConfig>("Rage"));
    effects.PlayNewEffect(rage);
    engine.Step(0);
    EXPECT_NEAR(body.Cover().a, 0.3f, 0.01f) << "his own colours still show";
    effects.ResetEffect(rage);
    engine.Step(0);
    EXPECT_EQ(body.Cover().a, 0);
}

TEST_F(CharacterEffectsTest, ShowWhatLastsForAsLongAsItDoes) {
    auto& frame = static_cast<sim::Frame&>(GameManager::Game()->Current());
    sim::Character& character = *frame.GetCharacter(fighter->Character()->EntityRef());
    sim::CharacterModifierValue& speed = character.CharacterModifierInfo.ActiveModifier.Speed;
    // A negative multiplier has to show as charmed, and not as slowed too.
    speed = {.Active = true, .Multiplier = -1};
    engine.Step(0);
    // A change of state ends an effect that an event began, but not this one, whose modifier still
    // lasts.
    Raise(sim::EventCharacterStateChange());
    engine.Step(0);
    EXPECT_TRUE(IsShown("Particles/Charmed"));
    EXPECT_FALSE(IsShown("Particles/Slowed"));
    speed = {};
    engine.Step(0);
    EXPECT_FALSE(IsShown("Particles/Charmed"));
}

TEST_F(CharacterEffectsTest, LeaveGearItsOwnColours) {
    SceneObject& model = *fighter->Object().Find("Size/Avatar/Model");
    const Template& banner = *engine.assets.Load<Template>("gear/banner");
    const auto clothOf = [](SceneObject& worn) {
        return worn.GetComponent<ModelRenderer>()->FindMaterial("Cloth")->Colour("_Color");
    };
    // Hung below the model, with a material of the same name, before the colours change: a palette
    // that reached into children would be noticed.
    SceneObject& gear = Instantiate(*banner.object, &model);
    const glm::vec4 red = clothOf(gear), before = clothOf(model);
    fighter->Object().GetComponent<CharacterColorPaletteController>()->UpdateColorPalette(2);
    // Proves that the palette did change something, without which the next line would say nothing.
    EXPECT_NE(clothOf(model), before);
    EXPECT_EQ(clothOf(gear), red);
}

TEST_F(CharacterEffectsTest, HideTheFighterUntilTheyEnd) {
    auto& effects = *fighter->Object().GetComponent<CharacterEffectsController>();
    const auto& body = *fighter->Object().Find("Size/Avatar/Model")->GetComponent<ModelRenderer>();
    EffectConfigAsset vanish;
    vanish.material.enabled = true;
    vanish.material.material = CharacterMaterial::CharacterTexture;
    effects.PlayNewEffect(vanish);
    Step(2);
    EXPECT_FALSE(body.IsEnabled());
    effects.ResetEffect(vanish);
    Step(2);
    EXPECT_TRUE(body.IsEnabled());
}

TEST_F(CharacterEffectsTest, PlayAgainAfterTheyWereCutShort) {
    auto& effects = *fighter->Object().GetComponent<CharacterEffectsController>();
    SceneObject& stars = *fighter->Object().Find("Particles/Dizzy");
    auto& end = stars.AddComponent<ParticleSystemAutoDestroy>();
    end.paricleSystems = {stars.GetComponent<ParticleSystem>()};
    end.destroyOnEnd = false;
    EffectConfigAsset dizzy;
    dizzy.particle.particleEffect = "Dizzy";
    effects.PlayNewEffect(dizzy);
    Step(2);
    effects.ResetEffect(dizzy);
    EXPECT_FALSE(stars.IsActive());
    effects.PlayNewEffect(dizzy);
    Step(2);
    EXPECT_TRUE(stars.IsActive());
}

TEST_F(CharacterEffectsTest, DieWithHim) {
    sim::EventCharacterEffect flight{};
    flight.EffectConfig = sim::SimAssetDB::Find<sim::EffectConfig>("Flight");
    Raise(flight);
    Step(2);
    EXPECT_TRUE(IsShown("Particles/Flight"));
    Raise(sim::EventCharacterDeath());
    Step(2);
    Raise(sim::EventCharacterSpawn());
    Step(2);
    // The parent is visible again, so the next line can't pass merely because everything is
    // hidden.
    EXPECT_TRUE(IsShown("Particles"));
    EXPECT_FALSE(IsShown("Particles/Flight"));
}

TEST_F(CharacterEffectsTest, HeavierBlowsShakeTheCameraMore) {
    CameraController& camera = *CameraController::Instance();
    // Waits until the last shake is over, so that two blows don't add up, and divides by the
    // multiplier so that its setting doesn't matter.
    auto shakeOf = [&](float damage) {
        while (camera.ShakeIntensity() > 0) Step(1);
        sim::EventCharacterPercentageChange hit{};
        hit.Value = sim::Fixed::FromFloat(damage);
        hit.HasFX = true;
        Raise(hit);
        return camera.ShakeIntensity() / camera.shakeMultiplier;
    };
    EXPECT_NEAR(shakeOf(10), 6, 0.1f);
    // 7.5 times the damage gives less than five times the shake: it doesn't grow in proportion.
    EXPECT_NEAR(shakeOf(75), 29.19f, 0.1f);
}

}  // namespace
}  // namespace vorlan
