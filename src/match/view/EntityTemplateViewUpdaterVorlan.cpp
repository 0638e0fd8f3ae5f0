/*
 * Brings the views in line with the simulation each time the game calls OnUpdateView. First the
 * entities of the verified and then of the predicted frame are matched with views, which confirms,
 * replaces or creates them. Views that neither pass confirmed are destroyed, and the rest are
 * placed and animated. activeEntities holds the confirmations of one update, while activeTemplates
 * keeps the views and their paths from one update to the next. Listening starts with the game and
 * must end before the game goes.
 */
#include "match/view/EntityTemplateViewUpdaterVorlan.h"

#include "engine/objects/AuthoredType.h"
#include "engine/objects/Engine.h"
#include "engine/objects/SceneFile.h"
#include "match/view/SimToView.h"
#include "sim/character/CharacterData.h"
#include "sim/tuning/CharacterStateData.h"

#include <algorithm>
#include <cmath>

namespace vorlan {

VORLAN_COMPONENT(EntityTemplateViewUpdaterVorlan, SimCallbacks, (Interpolation), ())

void EntityTemplateViewUpdaterVorlan::Listen(sim::SimGame& game) {
    // A second start without an end in between would otherwise leave two callbacks, and each
    // update would run twice.
    StopListening(game);
    viewUpdate = game.AddViewUpdate([this](sim::SimGame& running) { OnUpdateView(running); });
}

void EntityTemplateViewUpdaterVorlan::StopListening(sim::SimGame& game) {
    // The handle is set to 0, which stands for not listening, so calling this again does nothing.
    if (viewUpdate) game.RemoveViewUpdate(std::exchange(viewUpdate, 0));
}

void EntityTemplateViewUpdaterVorlan::OnGameDestroyed(sim::SimGame& game) {
    StopListening(game);
    DestroyAll();
}

void EntityTemplateViewUpdaterVorlan::DestroyAll() {
    for (auto& [entity, view] : activeTemplates)
        if (view.root) Destroy(&view.root->Object());
    activeTemplates.clear();
}

EntityTemplateRootVorlan* EntityTemplateViewUpdaterVorlan::GetTemplate(sim::EntityRef entity) const {
    auto found = activeTemplates.find(entity);
    // Null both for an entity without an entry and for one whose view object has gone.
    return found == activeTemplates.end() ? nullptr : found->second.root.Get();
}

void EntityTemplateViewUpdaterVorlan::SetTeleportOnce() {
    // TeleportAlways stays as it is; otherwise the end of the next update would turn it into
    // Interpolate.
    if (Interpolation == InterpolationBehaviour::Interpolate) Interpolation = InterpolationBehaviour::TeleportOnce;
}

// What the blow does to him begins when its freeze is over.
static bool IsJustStruck(const sim::Character& character) {
    const sim::PrimaryAnimState reaction = character.CharacterInfo.PrimaryAnimState;
    return reaction == sim::PrimaryAnimState::FlinchStart || reaction == sim::PrimaryAnimState::KnockbackStart;
}

// He is slower than usual with the stick half way, or when somebody has slowed him. After the last blow, when nobody leaves
// his place any more, time nearly stands still.
static float PaceOf(const sim::Character& character, const sim::GameState& match) {
    constexpr float Least = 0.3f, AfterLastBlow = 0.1f;  // nobody freezes in the middle of a step
    if (match.Phase == sim::GamePhase::GameOver && !match.EndgameSent) return AfterLastBlow;
    const sim::CharacterStateData* state = character.CharacterState.CurrentState();
    const float usual = character.Fields.CharacterData()->Movement.GroundSpeed.ToFloat();
    // Any state but walking plays at normal pace. The test of usual also keeps the division below
    // from a zero speed.
    if (!state || state->StateType != sim::CharacterStateType::Walk || usual <= 0) return 1;
    // With a usual speed of 4, a velocity of -2 gives 0.5, and 0.5 gives 0.125, raised to 0.3.
    // There is no upper limit: 6 gives 1.5.
    return std::max(std::abs(character.CharacterInfo.GeneralInfo.Velocity.X.ToFloat()) / usual, Least);
}

void EntityTemplateViewUpdaterVorlan::OnUpdateView(sim::SimGame& game) {
    auto& verified = static_cast<sim::Frame&>(game.Verified());
    auto& predicted = static_cast<sim::Frame&>(game.Predicted());
    const int rollbackCount = game.Timeline().RollbackCount();
    // The exchanges store the new numbers while comparing them with those of the last update: a
    // predicted frame 120 after 118 means 2 new ticks. Any change in the rollback count marks this
    // update as rolled back.
    ticks = {float(game.InterpolationFactor()), predicted.Number - std::exchange(newestTick, predicted.Number),
        rollbackCount != std::exchange(rollbacks, rollbackCount), false};

    activeEntities.clear();
    for (const auto& entity : verified.GetAllTemplates())
        CreateEntityIfNeeded(entity, EntityTemplateCreateBehaviour::Verified);
    for (const auto& entity : predicted.GetAllTemplates())
        CreateEntityIfNeeded(entity, EntityTemplateCreateBehaviour::NonVerified);

    // Collected first, because DestroyTemplate erases from activeTemplates, which must not happen
    // while the loop walks through it.
    std::vector<sim::EntityRef> gone;
    for (const auto& [entity, view] : activeTemplates)
        if (!view.root || !activeEntities.contains(entity)) gone.push_back(entity);
    for (sim::EntityRef entity : gone) DestroyTemplate(entity);

    for (auto& [entity, view] : activeTemplates) {
        const sim::Character* character =
            entity._type == sim::EntityTypes::Character ? std::as_const(predicted).GetCharacter(entity) : nullptr;
        const sim::CharacterStateData* state = character ? character->CharacterState.CurrentState() : nullptr;
        // ticks is shared by all views, so this has to be set anew for each one before Place hands
        // it on.
        ticks.mayTeleport = state && state->Teleport.Enabled;
        Place(view, game);
        if (character && view.root->CustomSimAnimator)
            view.root->CustomSimAnimator->Animate(
                character->CustomAnimator, IsJustStruck(*character), PaceOf(*character, predicted.Global().GameState));
    }
    // Only after the loop, so that every view has jumped once before smoothing returns.
    if (Interpolation == InterpolationBehaviour::TeleportOnce) Interpolation = InterpolationBehaviour::Interpolate;
}

// His old body stays for some ticks beside the new one.
static bool HasBecomeAnother(const sim::Entity& entity) {
    if (entity.EntityRef()._type != sim::EntityTypes::Character) return false;
    const auto& character = static_cast<const sim::Character&>(entity);
    return character.CharacterInfo.DestroyOnFrame > 0 && !character.CreatureInfo.IsCreature;
}

void EntityTemplateViewUpdaterVorlan::CreateEntityIfNeeded(
    const sim::TemplateOfEntity& entity, EntityTemplateCreateBehaviour pass) {
    // Without a confirmation from here, the view of the old body is removed later in the same
    // update.
    if (HasBecomeAnother(*entity.Entity)) return;
    const sim::EntityRef ref = entity.Entity->EntityRef();
    const sim::SimTemplateAsset* asset = entity.Template->Asset.Asset();
    if (auto* view = GetTemplate(ref)) {
        // A view is confirmed only by the pass it was made for. One marked Verified therefore goes
        // when its entity leaves the verified frame, even if the predicted frame still has it.
        if (view->CreateBehaviour != pass) return;
        if (asset && view->AssetGuid == asset->Guid) {
            activeEntities.insert(ref);
            return;
        }
        // The entity now has another template. The old view goes first, since both would share one
        // key in activeTemplates.
        DestroyTemplate(ref);
    }
    if (CreateTemplate(entity, pass)) activeEntities.insert(ref);
}

EntityTemplateRootVorlan* EntityTemplateViewUpdaterVorlan::CreateTemplate(
    const sim::TemplateOfEntity& entity, EntityTemplateCreateBehaviour pass) {
    const sim::SimTemplateAsset* asset = entity.Template->Asset.Asset();
    const auto* file = asset ? Engine::Current().assets.Load<Template>("views/" + asset->Guid) : nullptr;
    const auto* original = file ? file->object->GetComponent<EntityTemplateRootVorlan>() : nullptr;
    // The template itself says which pass may make it. Null leaves the entity without a view, and
    // the next update tries again.
    if (!original || original->CreateBehaviour != pass) return nullptr;

    const sim::SimTransform2D& place = entity.Entity->Transform2D;
    // Starts at the entity's own place and turn, so a new view doesn't glide in from elsewhere.
    SceneObject& object = Instantiate(*file->object, PositionOf(place), Transform::FromEuler(EulerOf(place)));
    auto* view = object.GetComponent<EntityTemplateRootVorlan>();
    view->AssetGuid = asset->Guid;
    view->EntityRef = entity.Entity->EntityRef();
    activeTemplates[view->EntityRef].root = *view;
    return view;
}

void EntityTemplateViewUpdaterVorlan::DestroyTemplate(sim::EntityRef entity) {
    if (auto* view = GetTemplate(entity)) Destroy(&view->Object());
    activeTemplates.erase(entity);
}

void EntityTemplateViewUpdaterVorlan::Place(View& view, sim::SimGame& game) {
    const EntityTemplateRootVorlan& root = *view.root;
    auto find = [&](sim::SimFrameBase& frame) { return static_cast<sim::Frame&>(frame).GetEntity(root.EntityRef); };
    const sim::Entity* newest = find(game.Predicted());
    // An entity that is missing in the predicted frame leaves its view where it was.
    if (!newest) return;
    const sim::Entity* earlier = find(game.PredictedPrevious());
    const glm::vec3 now = PositionOf(newest->Transform2D);
    // A newly made entity has no earlier place, so it stands still between the two frames.
    const glm::vec3 before = earlier ? PositionOf(earlier->Transform2D) : now;
    const glm::vec3 target = view.path.Follow(before, now, ticks, Time().delta);

    // How much of the way to the target is left behind in this frame.
    auto share = [&](float seconds) {
        // With 0.1 seconds and a frame of 0.02, each frame covers 0.2 of the remaining way. A
        // frame of 0.25 gives 2.5, cut to 1 so that the view can't overshoot. Zero seconds or
        // either teleport mode jumps the whole way.
        bool isSmooth = seconds > 0 && Interpolation == InterpolationBehaviour::Interpolate;
        return isSmooth ? std::clamp(Time().delta / seconds, 0.0f, 1.0f) : 1.0f;
    };
    Transform& transform = root.Object().transform;
    transform.SetPosition(glm::mix(transform.Position(), target, share(root.InterpolatePositionSpeed)));
    glm::quat turn = Transform::FromEuler(EulerOf(newest->Transform2D)), current = transform.Rotation();
    // A quaternion and its negative are the same rotation. Flipping the sign makes the blend take
    // the shorter way round.
    if (glm::dot(current, turn) < 0) turn = -turn;
    const float part = share(root.InterpolateRotationSpeed);
    // The weighted sum of two rotations is shorter than unit length, so it has to be normalized
    // before use.
    transform.SetRotation(glm::normalize(current * (1 - part) + turn * part));
}

}  // namespace vorlan
