/*
 * Carries a fighter's state from the current frame to his card, the sign over him and his arrow.
 * OnFrame finds the character through the EntityTemplateRoot on the same object, and UpdateHud
 * passes him on. The card is asked of the HudController until there is one and then kept; sign and
 * arrow take the team's colour from it, so they aren't updated before. IsHudShown governs all
 * three, but a fighter who is out loses only sign and arrow.
 */
#include "match/view/hud/CharacterHUD.h"

#include "engine/objects/AssetLibrary.h"
#include "engine/objects/AuthoredType.h"
#include "match/flow/GameManager.h"
#include "match/view/EntityTemplateRoot.h"
#include "match/view/hud/HudController.h"
#include "sim/character/CharacterData.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(CharacterHUDElement, Component, (playerName, arrow, debugWrapper, stunnedFrames), ())
VORLAN_COMPONENT(CharacterHUD, EntityTargetIndicator, (hudWrapper, hudElement), ())

// While the tutorial shows something else, nobody looks at cards.
static bool IsHudShown() {
    const sim::Frame& frame = *GameManager::CurrentFrame();
    const sim::GamePhase phase = frame.Global().GameState.Phase;
    const bool isLookingElsewhere = phase == sim::GamePhase::ChooseCharacter ||
                                    phase == sim::GamePhase::KnockoutBorders || phase == sim::GamePhase::GameOver;
    const bool isLearningToWalk =
        frame.RuntimeConfig().GameConfig.TutorialEnabled() &&
        frame.Global().TutorialInfo.CurrentStepInfo.StepType == sim::TutorialStepTypes::Waypoints;
    return !isLookingElsewhere && !isLearningToWalk;
}

static std::string NameOf(const sim::Character& character, const sim::PlayerConfig& config) {
    // A player without a name goes by the template name of his fighter.
    return config.UserName.empty() ? character.Fields.CharacterData()->TemplateString() : config.UserName;
}

// Pictures are named after the fighter and his palette: "portraits/thor_1". Like palettes they begin again at the first.
static Sprite* PictureOf(const sim::Character& character, const sim::PlayerConfig& config) {
    const std::string name = "portraits/" + character.Fields.CharacterData()->TemplateString() + "_";
    std::vector<Sprite*> pictures;
    while (auto* picture = AssetLibrary::Current().Load<Sprite>(name + std::to_string(pictures.size() + 1)))
        pictures.push_back(picture);
    // Loading stopped at the first number without a picture, so the numbers must have no gaps.
    // With three pictures, palette 4 gives 4 % 3 = 1, which is "_2"; a negative palette counts as
    // 0.
    return pictures.empty() ? nullptr : pictures[size_t(std::max(config.ColorPaletteIndex, 0)) % pictures.size()];
}

void CharacterHUDElement::UpdateHud(const std::string& name, const PortraitView& portrait) {
    if (playerName) playerName->text = name;
    if (arrow) arrow->colour = portrait.teamConfig.color;
}

void CharacterHUD::OnFrame() {
    if (!GameManager::SimRunning()) return;
    const sim::EntityRef entity = Object().GetComponent<EntityTemplateRoot>()->EntityRef;
    if (entity._type != sim::EntityTypes::Character) return;
    // A character who is no longer in the frame leaves everything as it was last shown.
    if (const sim::Character* character = GameManager::CurrentFrame()->GetCharacter(entity)) UpdateHud(*character);
}

void CharacterHUD::SpawnHud() {
    // UpdateHud calls this every time, but the sign is made once. Without a template or a place
    // for it there is no sign, and card and arrow work on.
    if (spawnedHudElement || !hudElement || !hudWrapper) return;
    spawnedHudElement = Instantiate(*hudElement, hudWrapper.Get());
    spawnedHudElement->Object().transform.SetLocalPosition(glm::vec3(0));
}

void CharacterHUD::UpdateHud(const sim::Character& character) {
    const sim::PlayerConfig& config = GameManager::CurrentFrame()->GetPlayerConfig(character);
    const std::string name = NameOf(character, config);
    SpawnHud();
    // Has to come before the test below, since it is what fetches the card.
    UpdatePortrait(character, name);
    if (!playerPortraitView) return;

    const bool isOut = character.CharacterInfo.GeneralInfo.IsGameOver || character.CharacterInfo.GeneralInfo.IsDead;
    if (spawnedHudElement) {
        spawnedHudElement->UpdateHud(name, *playerPortraitView);
        // Switches off the sign's own object and not this one, so that later updates can bring it
        // back.
        spawnedHudElement->Object().SetActive(IsHudShown() && !isOut);
    }
    if (!targetIndicator) return;
    InitialiseTargetIndicator(playerPortraitView->teamConfig.color, targetIndicatorSprite.Get());
    if (IsHudShown() && !isOut) targetIndicator->Show();
    else targetIndicator->Hide();
}

void CharacterHUD::UpdatePortrait(const sim::Character& character, const std::string& name) {
    HudController* hud = HudController::Instance();
    const sim::CharacterGeneralInfo& info = character.CharacterInfo.GeneralInfo;
    if (!playerPortraitView && hud) playerPortraitView = hud->DeliverPortrait(info.RoomIndex, character.Fields.TeamId);
    if (!playerPortraitView) return;
    PortraitView& card = *playerPortraitView;
    card.Object().SetActive(IsHudShown());

    // Looked up once, as PictureOf loads the whole row of pictures. A palette that changes later
    // isn't noticed.
    if (!picture) picture = PictureOf(character, GameManager::CurrentFrame()->GetPlayerConfig(character));
    card.SetPortraitSprite(picture.Get());
    card.SetPlayerName(name);
    card.SetDamage(info.TotalDamage.ToFloat());
    // Matches on time show kills in the place of lives.
    const int count = GameManager::CurrentGameType() == sim::GameTypes::Time ? info.TotalKills : info.Lifes;
    // With a limit of 5, a count of 7 is shown as 5. The limit must not be negative, as clamp
    // needs its bounds in order.
    card.SetLives(std::clamp(count, 0, hud ? hud->maxLifesToShow : count));
    card.SetGameOver(info.IsGameOver);
    const sim::CharacterSpecialAbilityInfo& ability = character.CharacterInfo.SpecialAbilityInfo;
    card.SpecialAbilityEnabled(ability.Enabled);
    card.SetSpecialAbilityValue(
        ability.Value.ToFloat(), character.Fields.CharacterData()->SpecialAbility.GatherValue.ToFloat());
}

void CharacterHUD::OnDestroy() {
    // The card came from the HudController and is only hidden here, not destroyed.
    if (playerPortraitView) playerPortraitView->Object().SetActive(false);
}

}  // namespace vorlan
