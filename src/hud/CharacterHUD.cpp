/*
 * Keeps a fighter's sign over his head, his card and his arrow at the edge of the screen in step
 * with the simulation. An update from outside claims the card once and writes names, values and
 * colours; the card comes first, because sign and arrow take their team colours and picture from
 * it. Each frame then decides what is visible and fades it, and the late frame puts the sign over
 * his head. Whether the sign's wrapper is active is shared state: the arrow, the lesson's mark and
 * the names of other fighters all depend on it.
 */
#include "hud/CharacterHUD.h"

#include "app/OptionalParts.h"
#include "app/VorlanManager.h"
#include "engine/canvas/Canvas.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/ModelRenderer.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/FrameTime.h"
#include "engine/objects/Numbers.h"
#include "engine/objects/Rectangle.h"
#include "hud/CharacterPortrait.h"
#include "hud/HudController.h"
#include "hud/ScreenArea.h"
#include "hud/SeeThrough.h"
#include "match/flow/GameManager.h"
#include "match/view/CameraController.h"
#include "match/view/CharacterEventHandler.h"
#include "match/view/EffectConfigAsset.h"
#include "match/view/FighterOutline.h"
#include "match/view/Stance.h"
#include "sim/character/CharacterData.h"
#include "sim/rules/LifeGameType.h"
#include "sim/tuning/AttackData.h"
#include "sim/tuning/CharacterStateData.h"

#include <algorithm>
#include <cmath>

namespace vorlan {

VORLAN_COMPONENT(CharacterHUDElement, PlayerIcon, (arrow, debugWrapper, stunnedFrames, ownNameColour, ownSize), ())
VORLAN_COMPONENT(CharacterHUD, EntityTargetIndicator, (hudWrapper, hudElement, lessonMark), ())

// While the tutorial shows something else, nobody looks at signs.
static bool IsLookingElsewhere(const sim::Frame& frame) {
    return frame.Global().GameState.Phase == sim::GamePhase::ChooseCharacter ||
           CameraController::ShowsKnockoutBorders(frame);
}

// In the first lessons nobody else is there to take him for, and the only sign is the one that he is to reach.
static bool IsLearningAlone(const sim::Frame& frame) {
    return frame.RuntimeConfig().GameConfig.TutorialEnabled() && frame.Global().TutorialInfo.Bots[0].IsNone();
}

// Whom the player shall strike now.
static bool IsLessonsTarget(const sim::Frame& frame, const sim::Character& character) {
    const sim::TutorialInfo& lessons = frame.Global().TutorialInfo;
    const sim::TutorialStepInfo& step = lessons.CurrentStepInfo;
    // Steps that ask for an action count as well, except for defending: there the first bot isn't
    // marked, though he is present.
    const bool isToStrike = step.StepType == sim::TutorialStepTypes::KnockoutBot ||
                            (step.StepType == sim::TutorialStepTypes::ExecuteAction &&
                                step.ExecuteActionType != sim::TutorialActionTypes::Defend);
    return isToStrike && lessons.Bots[0] == character.EntityRef();
}

void CharacterHUDElement::UpdateHud(
    Sprite* sprite, uint32_t valueToDate, const std::string& name, const PortraitView& portrait, bool isOwn) {
    UpdateUsingConfig(sprite, valueToDate, name, "");
    if (playerName) playerName->colour = isOwn ? ownNameColour : portrait.teamConfig.textColor;
    if (arrow) arrow->colour = portrait.teamConfig.color;
    // Only an image can take the team's arrow picture. Other graphics get the colour alone, and
    // without a team picture the image keeps its own.
    auto* picture = dynamic_cast<Image*>(arrow.Get());
    if (picture && portrait.arrowImage) picture->sprite = portrait.arrowImage;
    Object().transform.SetLocalScale(glm::vec3(isOwn ? ownSize : 1));
}

// From the floor to the tip of his hair, helmet or feathers, without what he holds.
static float HeightOf(const Model& model) {
    const int weapon = model.FindJoint("Prop");
    // Starts at the floor, so vertices below it don't count and a model without vertices has
    // height 0. A vertex belongs to the weapon by its first joint alone.
    float height = 0;
    for (const ModelVertex& vertex : model.vertices)
        if (vertex.joints[0] != weapon) height = std::max(height, vertex.position.y);
    return height;
}

void CharacterHUD::OnStart() {
    EntityTargetIndicator::OnStart();
    SpawnHud();
    const auto* standing = Object().GetComponentInChildren<Stance>(true);
    stance = standing ? standing->Object() : Object();
    const auto* body = Object().GetComponentInChildren<ModelRenderer>(true);
    // Leaves headHeight at 0, which keeps OnLateFrame from placing the sign.
    if (!hudWrapper || !body || !body->model) return;
    // The model's origin as seen from the fighter's. If it lies 1 below and the model is 1.8 high,
    // the head is at 0.8.
    const float floor = body->Object().transform.Position().y - Object().transform.Position().y;
    headHeight = floor + HeightOf(*body->model);
    // Kept from before the first late frame, which multiplies it anew each time. Scaling the
    // current value instead would add up from frame to frame.
    signScale = hudWrapper->transform.LocalScale();
}

// Nearer to the camera, where no head and no weapon hides it, but on the same spot of the picture, and as large from
// everywhere. Who jumps out of the picture wears it lower, and none when he is pointed to.
void CharacterHUD::OnLateFrame() {
    const Camera* camera = Camera::Main();
    if (!camera || !hudWrapper || !stance || headHeight == 0) return;
    constexpr float Nearer = 2, Usual = 21, Highest = 0.88f;  // units, and a part of the screen
    glm::vec3 place = stance->transform.Position() + glm::vec3(0, headHeight, 0);
    const glm::vec3 seen = camera->WorldToViewport(place);
    // Turns the part of the screen above the limit into units at that depth: a head seen at 0.95
    // lowers the sign by 0.07 of the visible height.
    place.y -= std::max(seen.y - Highest, 0.0f) * camera->HeightInView(seen.z);
    const glm::vec3 way = camera->Object().transform.Position() - place;
    // At least 4, so that the sign goes no more than halfway to a very near camera and its scale
    // stays above zero.
    const float distance = std::max(glm::length(way), 2 * Nearer);
    // Moving along the line to the camera keeps its spot in the picture. From 23 units away it
    // ends up at 21, where the scale is exactly 1; farther off it grows with the distance that is
    // left.
    hudWrapper->transform.SetPosition(place + way * (Nearer / distance));
    hudWrapper->transform.SetLocalScale(signScale * ((distance - Nearer) / Usual));
    // Only the canvas is switched off, not the wrapper. ShowIndicator needs the wrapper active, so
    // hiding that would hide the arrow, which would bring back the sign, and so on in turns.
    hudWrapper->GetComponent<Canvas>()->SetEnabled(!targetIndicator || !targetIndicator->IsShown());
}

void CharacterHUD::SpawnHud() {
    // Called at the start and at each update, so whichever comes first makes the sign and later
    // calls do nothing.
    if (spawnedHudElement || !hudElement || !hudWrapper) return;
    spawnedHudElement = Instantiate(*hudElement, hudWrapper.Get());
    spawnedHudElement->Object().transform.SetLocalPosition(glm::vec3(0));
}

void CharacterHUD::UpdateHud(const sim::Character& character, const std::string& username, bool isMarkedAsBot) {
    const bool isGameOver = character.CharacterInfo.GeneralInfo.IsGameOver;
    const bool isOwn = GameManager::IsLocalPlayer(&character);
    const std::string name = username + (isMarkedAsBot ? " (Bot)" : "");
    SpawnHud();
    // Has to come first: it fills playerPortraitView, on which everything below relies.
    UpdatePortrait(character, name, isGameOver);
    if (!playerPortraitView) return;
    Sprite* sign = isMarkedAsBot ? VorlanManager::Instance()->botPlayerIconSprite.Get() : nullptr;
    const uint32_t value = isMarkedAsBot ? 0 : GameManager::CurrentFrame()->GetPlayerConfig(character).TotalValueToDate;
    if (spawnedHudElement) spawnedHudElement->UpdateHud(sign, value, name, *playerPortraitView, isOwn);
    ShowCardAndTag();
    const Ref<Sprite>& arrow = playerPortraitView->arrowImage ? playerPortraitView->arrowImage : targetIndicatorSprite;
    InitialiseTargetIndicator(playerPortraitView->teamConfig.color, arrow.Get());
}

static int LivesAtStart(const sim::Frame& frame) {
    const auto* rules = dynamic_cast<const sim::LifeGameType*>(frame.Global().GameState.GameType());
    return rules ? rules->Lifes : 0;
}

void CharacterHUD::UpdatePortrait(const sim::Character& character, const std::string& username, bool isGameOver) {
    HudController* hud = HudController::Instance();
    if (!hud) return;
    const sim::Frame& frame = *GameManager::CurrentFrame();
    const sim::PlayerConfig& config = frame.GetPlayerConfig(character);
    const sim::CharacterGeneralInfo& info = character.CharacterInfo.GeneralInfo;
    if (!playerPortraitView) {
        // Asked before the delivery, which may change the answer. The powers are set only by
        // whoever gets the card first, not again when a card already delivered is taken over.
        const PortraitView* known = hud->GetPortrait(info.RoomIndex);
        const bool wasDelivered = known && known->Delivered;
        playerPortraitView = hud->DeliverPortrait(info.RoomIndex, character.Fields.TeamId);
        if (!playerPortraitView) return;  // more fighters than cards
        if (!wasDelivered) playerPortraitView->SetPowers(config.Empowerments);
    }
    PortraitView& card = *playerPortraitView;
    card.SetPortraitSprite(PortraitOf(character, frame));  // his colours may change while others come
    if (targetIndicator) targetIndicator->portrait = card.portrait->sprite;
    card.SetPlayerName(username);
    card.SetLocalPlayer(GameManager::IsLocalPlayer(&character));
    card.SetDamage(info.TotalDamage.ToFloat());
    const bool isEndless = GameManager::CurrentRuntimeConfig().GameConfig.InfiniteMode;
    // An endless match shows neither lives nor knockouts, since both are clamped to 0. Otherwise 5
    // lives with room for 3 show as 3.
    const int most = isEndless ? 0 : hud->maxLifesToShow;
    if (GameManager::CurrentGameType() == sim::GameTypes::Time) card.SetKnockouts(std::clamp(info.TotalKills, 0, most));
    else card.SetLives(std::clamp(info.Lifes, 0, most), std::min(LivesAtStart(frame), most));
    card.SetGameOver(isGameOver);
    const sim::CharacterSpecialAbilityInfo& ability = character.CharacterInfo.SpecialAbilityInfo;
    card.SpecialAbilityEnabled(ability.Enabled);
    card.SetSpecialAbilityValue(
        ability.Value.ToFloat(), character.Fields.CharacterData()->SpecialAbility.GatherValue.ToFloat());
}

void CharacterHUD::ShowCardAndTag() {
    const sim::Frame& frame = *GameManager::CurrentFrame();
    // Remembered so that OnFrame can tell when the tutorial's view changes, and read by
    // ShowIndicator.
    wasElsewhere = IsLookingElsewhere(frame);
    const bool isNeeded = !wasElsewhere && !IsLearningAlone(frame);
    SetShown(playerPortraitView, isNeeded && !gameEnded);
    SetShown(spawnedHudElement, isNeeded);
}

void CharacterHUD::OnGameEnd(const sim::EventGameEnded&) {
    // The flag is needed besides hiding: ShowSigns runs each frame and would bring the sign back.
    gameEnded = true;
    SetShown(playerPortraitView, false);
    SetShown(hudWrapper, false);
}

// Like his body they follow the verified tick: in a predicted one he may have died by mistake.
void CharacterHUD::ShowSigns() {
    // Without a root, a running simulation or a verified character, the sign stays as it was.
    const auto* root = Object().GetComponent<EntityTemplateRoot>();
    if (!root || !GameManager::SimRunning()) return;
    const auto& frame = static_cast<const sim::Frame&>(GameManager::Game()->Verified());
    const sim::Character* character = frame.GetCharacter(root->EntityRef);
    if (!character) return;
    const sim::CharacterGeneralInfo& info = character->CharacterInfo.GeneralInfo;
    SetShown(hudWrapper, !gameEnded && !info.IsDead && !info.IsGameOver);
}

// Its arrow at the edge of the screen stands for the sign.
void CharacterHUD::ShowIndicator() {
    if (!targetIndicator) return;
    const bool hasBegun =
        GameManager::SimRunning() && GameManager::CurrentFrame()->Global().GameState.Phase != sim::GamePhase::Countdown;
    // The wrapper's state already says that he is alive and still in the game, so no arrow points
    // to the dead.
    if (hasBegun && !wasElsewhere && hudWrapper && hudWrapper->IsActive()) targetIndicator->Show();
    else targetIndicator->Hide();
}

void CharacterHUD::ShowEmpowerment(const EffectConfigHUD& power) {
    if (!playerPortraitView || power.EmpowermentGroupType == sim::TalentTreeGroupType::None) return;
    playerPortraitView->PlayEmpowermentShowAnimation(power.EmpowermentGroupType);
    RoutineHandle& routine = empowermentRoutines[power.EmpowermentGroupType];
    // Otherwise the older timer would end the new showing: a power of 5 seconds, shown again after
    // 3, would go dark 2 seconds later.
    StopRoutine(routine);
    routine = StartRoutine(CRDisableEmpowermentHud(power.EmpowermentGroupType, power.SecondsAlive));
}

// Type and seconds are copies, so the wait doesn't depend on the power's configuration. The card
// is checked again afterwards.
Routine CharacterHUD::CRDisableEmpowermentHud(sim::TalentTreeGroupType type, float seconds) {
    co_await Seconds(seconds);
    if (playerPortraitView) playerPortraitView->PlayEmpowermentHideAnimation(type);
}

bool CharacterHUD::ShowsName() const {
    // The comparison with 0 is exact because KeepNameApart stops the countdown at 0. A name counts
    // as shown from the moment it begins to fade in.
    return spawnedHudElement && spawnedHudElement->playerName && !spawnedHudElement->playerName->text.empty() &&
           nameWaits == 0;
}

std::optional<float> CharacterHUD::TopOnScreen() const {
    const Camera* camera = Camera::Main();
    if (!camera || !spawnedHudElement || !spawnedHudElement->Object().IsActiveInHierarchy()) return std::nullopt;
    const CharacterHUDElement& sign = *spawnedHudElement;
    const SceneObject& highest = ShowsName() ? sign.playerName->Object() : sign.arrow->Object();
    return camera->WorldToScreen(highest.GetRectangle()->WorldCorners()[2]).y;
}

static ScreenArea AreaOf(const Camera& camera, const Graphic& sign, glm::vec2 size) {
    // Half the size in world units, by the horizontal scale alone: 100 by 20 at a scale of 0.01
    // reaches 0.5 to each side and 0.1 up and down.
    const glm::vec2 half = size * sign.Object().transform.Scale().x * 0.5f;
    return {camera, sign.Object().transform.Position(), -half, half};
}

static ScreenArea AreaOfName(const Camera& camera, const Label& name, float margin) {
    // The margin is added on both sides: a name that wants 150 in a box of 120 is 128 wide with a
    // margin of 4.
    const float width = std::min(name.Wanted(0).preferred, name.Object().GetRectangle()->Size().x);  // long ones shrink
    return AreaOf(camera, name, glm::vec2(width, name.size) + 2 * margin);
}

// A name lies on no other fighter, no other sign and no panel. Only the player's own stays: all others give way to it.
bool CharacterHUD::IsNameInTheWay(const Camera& camera) const {
    // A hidden name needs more room to come back than a visible one needs to stay.
    constexpr float Margin = 4, MarginToReturn = 12;  // or names would flicker
    constexpr glm::vec2 ArrowSize{28, 28};
    const auto* root = Object().GetComponent<EntityTemplateRoot>();
    if (!root || GameManager::IsLocalPlayer(root->Character())) return false;
    const ScreenArea area = AreaOfName(camera, *spawnedHudElement->playerName, ShowsName() ? Margin : MarginToReturn);
    for (const SeeThrough* panel : Engine::Current().Running<SeeThrough>())
        if (panel->isWanted && area.Touches(ScreenArea(*panel->Object().GetRectangle()))) return true;
    for (const auto& [character, view] : GameManager::Instance()->Characters) {
        const auto* other = view ? view->Object().GetComponent<CharacterHUD>() : nullptr;
        if (!other || other == this || !other->spawnedHudElement || !other->stance) continue;
        // The dead and those out of the game take up no room.
        if (!other->hudWrapper->IsActive()) continue;
        // The corner opposite the feet: their horizontal offset mirrored, at the height of the
        // head.
        const glm::vec2 head(-FighterFeet.x, other->headHeight);
        if (area.Touches({camera, other->stance->transform.Position(), FighterFeet, head})) return true;
        const CharacterHUDElement& sign = *other->spawnedHudElement;
        if (area.Touches(AreaOf(camera, *sign.arrow, ArrowSize))) return true;
        // Of two names just one gives way, or both would vanish together. Between indexes 3 and 5
        // it is 5 that waits, unless 5 is the player's own.
        const bool comesFirst = view->IsLocalPlayer() || character._index < root->EntityRef._index;
        if (comesFirst && other->ShowsName() && area.Touches(AreaOfName(camera, *sign.playerName, 0))) return true;
    }
    return false;
}

// Who isn't named in close combat is still known by his arrow and his card.
void CharacterHUD::KeepNameApart() {
    constexpr float SecondsToFade = 0.15f, SecondsToReturn = 1;
    const Camera* camera = Camera::Main();
    if (!camera || !GameManager::Instance() || !spawnedHudElement || !spawnedHudElement->playerName) return;
    // Each frame in the way starts the full second again, so a name returns only after a whole
    // second without contact.
    nameWaits = IsNameInTheWay(*camera) ? SecondsToReturn : std::max(nameWaits - Time().delta, 0.0f);
    // The part of a full fade that fits into this frame: 0.03 seconds change the alpha by 0.2.
    const float step = Time().delta / SecondsToFade;
    float& alpha = spawnedHudElement->playerName->tint.a;
    alpha = std::clamp(nameWaits > 0 ? alpha - step : alpha + step, 0.0f, 1.0f);
}

// Its gold arrow takes the place of his own.
void CharacterHUD::ShowLessonMark() {
    const auto* view = Object().GetComponent<CharacterEventHandler>();
    const sim::Character* character = view && GameManager::SimRunning() ? view->Character() : nullptr;
    const bool isTarget =
        character && hudWrapper && hudWrapper->IsActive() && IsLessonsTarget(*GameManager::CurrentFrame(), *character);
    // Made once at the first need, then only shown and hidden.
    if (isTarget && !mark && lessonMark) mark = &Instantiate(*lessonMark->object, &Object());
    SetShown(mark, isTarget);
    if (spawnedHudElement) SetShown(spawnedHudElement->arrow, !isTarget);
}

// Its box lies where the sign is.
static bool IsStrikingOverHead(const sim::Character& character) {
    constexpr sim::Fixed Head = 1;  // over his middle
    const sim::CharacterStateData* state = character.CharacterState.CurrentState();
    const sim::AttackData* blow = state ? state->AttackData.Instance() : nullptr;
    if (!blow) return false;
    const sim::FixedVector2 half = blow->Transform.ShapeConfig.BoxExtents, middle = blow->Transform.Position.Offset;
    // The box has to reach the head and span his middle line. At (0.3, 0.8) with half sizes (0.5,
    // 0.4) it reaches up to 1.2 and from -0.2 to 0.8, so it counts; moved to 0.7 it begins at 0.2
    // and doesn't.
    return middle.Y + half.Y >= Head && sim::FixedMath::Abs(middle.X) <= half.X;
}

// Nobody strikes behind his own name.
void CharacterHUD::FadeSignBeforeBlow() {
    constexpr float Faint = 0.2f, SecondsToFade = 0.08f, SecondsToReturn = 0.25f;
    auto* sign = spawnedHudElement ? spawnedHudElement->Object().GetComponent<CanvasGroup>() : nullptr;
    const auto* root = Object().GetComponent<EntityTemplateRoot>();
    const sim::Character* character = root ? root->Character() : nullptr;
    if (!sign || !character) return;
    const bool isStriking = IsStrikingOverHead(*character);
    // The times are for a whole change of 1, so fading to 0.2 takes 0.064 seconds and coming back
    // 0.2. This is the alpha of the whole sign; KeepNameApart changes the name's tint, so neither
    // overwrites the other.
    sign->alpha =
        MoveTowards(sign->alpha, isStriking ? Faint : 1, Time().delta / (isStriking ? SecondsToFade : SecondsToReturn));
}

void CharacterHUD::OnFrame() {
    // Compared with the last state, so that card and sign are switched only when it changes.
    const bool hasLookedAway = playerPortraitView && GameManager::SimRunning() &&
                               IsLookingElsewhere(*GameManager::CurrentFrame()) != wasElsewhere;
    if (hasLookedAway) ShowCardAndTag();
    // Goes before the arrow and the lesson's mark, which read the wrapper that it switches. After
    // them, they would follow a death one frame late.
    ShowSigns();
    ShowIndicator();
    KeepNameApart();
    FadeSignBeforeBlow();
    ShowLessonMark();
    ShowStun();
}

// For developers.
void CharacterHUD::ShowStun() {
    if (!spawnedHudElement || !spawnedHudElement->debugWrapper) return;
    const auto* view = Object().GetComponent<CharacterEventHandler>();
    const bool isShown = view && view->CharacterDebugEnabled();
    spawnedHudElement->debugWrapper->SetActive(isShown);
    // The number is written only while it can be seen.
    if (!isShown) return;
    spawnedHudElement->stunnedFrames->text = std::to_string(view->Character()->CharacterInfo.StunnedInfo.StunnedFrames);
}

}  // namespace vorlan
