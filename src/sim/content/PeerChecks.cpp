/*
 * Judges two things that come from other players: a record to fight with, and a whole state to go
 * on from. For a state, a walk over its fields first looks for asset references that lead nowhere.
 * Then its map, tick length, rules and running systems are compared with this match's own
 * configuration, and last the live slots are tested through the overloads of CanLive. The order
 * counts, since later steps follow pointers that earlier ones have tested. Both the record and the
 * state are only read, and the answer is a plain yes or no.
 */
#include "sim/content/PeerChecks.h"

#include "sim/bots/AIBlackboard.h"
#include "sim/bots/AIConfig.h"
#include "sim/bots/BotConfiguration.h"
#include "sim/bots/CharacterBotAttackAction.h"
#include "sim/bots/CharacterBotRecoveryAction.h"
#include "sim/bots/HFSM.h"
#include "sim/character/CharacterData.h"
#include "sim/character/CreatureData.h"
#include "sim/frame/AbstractGameMode.h"
#include "sim/frame/Frame.h"
#include "sim/rules/CreatureSystem.h"
#include "sim/rules/SurvivalSystem.h"
#include "sim/rules/TutorialStepData.h"
#include "sim/rules/TutorialSystem.h"
#include "sim/tuning/AttackData.h"
#include "sim/tuning/CharacterSkinData.h"
#include "sim/tuning/CharacterStateData.h"
#include "sim/tuning/CustomAnimatorGraph.h"
#include "sim/tuning/EdgeGrabData.h"
#include "sim/tuning/ItemSpec.h"
#include "sim/tuning/MapConfig.h"
#include "sim/tuning/PlayerModifierConfiguration.h"

#include <algorithm>

namespace vorlan::sim {

// False for types in general and true through the specialisation below, so that NamesKnownAssets
// can pick its branch at compile time.
template <class T>
static inline constexpr bool IsAssetRef = false;
template <class T>
static inline constexpr bool IsAssetRef<AssetRef<T>> = true;

// Walks down a value of whatever shape until it meets plain fields and references. A reference has
// to be met before the last branch, which would merely visit its members and not ask whether the
// asset exists.
template <class T>
static bool NamesKnownAssets(const T& value) {
    if constexpr (IsPlainField<T>) {
        return true;
    } else if constexpr (IsAssetRef<T>) {
        // An empty reference passes, so whatever can't do without its asset has to ask again, as
        // CanLive does for an attack's data.
        return value.IsNone() || value.Asset();
    } else if constexpr (IsArray<T>) {
        return std::ranges::all_of(value, [](const auto& element) { return NamesKnownAssets(element); });
    } else {
        bool isKnown = true;
        // After the first failure the remaining fields are still visited, but && keeps the walk
        // from going down into them.
        ForEachField(value, [&](std::string_view, const auto& field) { isKnown = isKnown && NamesKnownAssets(field); });
        return isKnown;
    }
}

// With a size of 8, the indices 0 to 7 pass; with a size of 0, none does.
static bool IsWithin(int32_t index, size_t size) { return index >= 0 && size_t(index) < size; }

// Points below 0 would turn a curve round. More than the most count as the most.
template <class T>
static bool HasNoNegativePoints(const T& points) {
    // The recursion ends at single numbers, so points may be nested in groups. One below 0
    // anywhere fails the whole, while 0 itself passes.
    if constexpr (std::is_same_v<T, Fixed>) {
        return points >= 0;
    } else {
        bool isSound = true;
        ForEachField(points, [&](std::string_view, const auto& field) { isSound &= HasNoNegativePoints(field); });
        return isSound;
    }
}

// Bodies of arenas and fighters measure a few units; rays along a huge one would take for ever.
static bool HasBody(const SimDynamicBody& body) {
    // Extents may be 0 but must stay below 50, and the layer must be from 0 to 31.
    const FixedVector2& half = body.Shape.BoxExtents;
    return body.Status == SimBodyStatus::Initialised && IsWithin(body.Layer, 32) && half.X >= 0 && half.X < 50 &&
           half.Y >= 0 && half.Y < 50;
}

static bool CanLive(const SimFrameContext&, const Attack& attack) { return attack.Fields.AttackData() != nullptr; }

// A bot's values lie where its character's slot has its place.
static bool KnowsItsMemory(const SimFrameContext& context, const Character& character) {
    // The memory is laid out anew on a copy, because the call writes into the character it is
    // given. The sizes that come out are what this character should have; one without a board
    // passes whatever its sizes say.
    Character expected = character;
    BotMemory(context.BlackboardDataSize, context.BlackboardByteSize).CreateBlackboardMemory(expected);
    const AIBlackboardComponent &own = character.AIBlackboardComponent, &right = expected.AIBlackboardComponent;
    return own.Board_.IsNone() || (own.GenericDataSize == right.GenericDataSize && own.BytesSize == right.BytesSize);
}

static bool CanLive(const SimFrameContext& context, const Character& character) {
    const CharacterData* data = character.Fields.CharacterData();
    // The lines below go through data, so a character without it has to be turned away first.
    if (!data || !KnowsItsMemory(context, character)) return false;
    if (character.CreatureInfo.IsCreature && !dynamic_cast<const CreatureData*>(data)) return false;
    const CustomAnimatorGraph* graph = data->AnimatorGraph.Instance();
    // It isn't enough that the graph exists: it must be the one that this fighter's data names.
    // Two fighters with swapped ids both fail.
    if (!graph || character.CustomAnimator.id != graph->Id) return false;
    // With four players the seats are 0 to 3. The result counts only for a character that belongs
    // to a player, as the others have no seat.
    bool hasSeat = IsWithin(character.Fields.Player.Seat(), size_t(context.SessionConfig.PlayerCount));
    return (character.Fields.Player.IsNone() || hasSeat) && IsWithin(character.Fields.TeamId, MaxTeams);
}

static bool CanLive(const SimFrameContext& context, const EdgeGrab& edge) {
    // The index picks a place from the arena's own list, so the list's length is the limit.
    return IsWithin(edge.Fields.LocationIndex, context.RuntimeConfig.MapConfig->EdgeGrabData->Locations.size());
}

static bool CanLive(const SimFrameContext&, const Item& item) { return item.Fields.ItemSpec() != nullptr; }

// A waypoint needs nothing beyond its body, but the generic lambda in CanContinueFrom calls
// CanLive for each kind of slot and wouldn't compile without this.
static bool CanLive(const SimFrameContext&, const TutorialWaypoint&) { return true; }

// They are switched on and off at the start of a match only.
static bool RunsTheRightSystems(const SimFrameContext& context, const Globals& globals) {
    // The mode is followed without a test for null, so HasTheRightRules has to pass first.
    const std::vector<Systems>& ofMode = globals.GameState.GameMode()->EnableSystems;
    for (size_t i = 0; i < context.Systems.size(); ++i) {
        const SimSystemBase& system = *context.Systems[i];
        // Most systems should be as they start. The three kinds below follow the tutorial setting
        // or the mode's list instead.
        bool isRight = system.StartEnabled();
        if (dynamic_cast<const TutorialSystem*>(&system)) isRight = context.RuntimeConfig.GameConfig.TutorialEnabled();
        if (dynamic_cast<const SurvivalSystem*>(&system)) isRight = std::ranges::count(ofMode, Systems::Survival) > 0;
        if (dynamic_cast<const CreatureSystem*>(&system)) isRight = std::ranges::count(ofMode, Systems::Creatures) > 0;
        // A system's place in the context is also its bit in the globals, so the order of the
        // systems carries meaning.
        if (globals.Systems.IsSet(int(i)) != isRight) return false;
    }
    return true;
}

static bool HasTheRightRules(const SimFrameContext& context, const GameState& state) {
    const AbstractGameMode* mode = context.RuntimeConfig.GameModeData.GameMode.Instance();
    // A mode that brings its own game type wins over the one in the configuration.
    const AbstractGameType* ownType = mode->OverrideGameType.Instance();
    // In survival the current wave must name the same mode as the state does; in other modes the
    // wave isn't looked at.
    const bool isSurvival = mode->GetGameMode() == GameModes::Survival;
    return state.GameMode() == mode &&
           state.GameType() == (ownType ? ownType : context.RuntimeConfig.GameModeData.GameType.Instance()) &&
           (!isSurvival || state.Survival.CurrentWave.GameModeConfig_ == state.GameMode_);
}

bool AcceptsPlayer(const PlayerConfig& config) {
    constexpr size_t MaxPerks = 20;
    // The cast gives null for an empty reference as well as for data of another kind, and
    // canBeChosen covers both.
    const auto* fighter = dynamic_cast<const PlayerData*>(config.CharacterData.Instance());
    const bool canBeChosen = fighter && fighter->Form.empty();  // no creature, and nobody's second form
    // The name is looked up afresh on an empty record, and the data sent along must be the same as
    // what that gives. Showing one fighter's name with another's data fails.
    PlayerConfig honest;  // names the fighter that others see and the one that fights alike
    honest.SetCharacterData(config.Character);
    return canBeChosen && config.CharacterData == honest.CharacterData && IsWithin(config.TeamId, MaxTeams) &&
           config.IndexInRoom >= 0 && config.Modifiers.size() <= MaxPerks && HasNoNegativePoints(config.Attributes);
}

bool CanContinueFrom(const SimFrameContext& context, const Globals& globals, const Entities& entities) {
    const RuntimeConfig& config = context.RuntimeConfig;
    if (!NamesKnownAssets(globals) || !NamesKnownAssets(entities)) return false;
    if (globals.Map.Asset() != config.Map.Instance()) return false;
    // The comparison is exact, so the division has to be the same one that gave the match its tick
    // length.
    if (globals.DeltaTime != Fixed(1) / context.SessionConfig.TicksPerSecond) return false;
    if (!HasTheRightRules(context, globals.GameState) || !RunsTheRightSystems(context, globals)) return false;
    const TutorialData* tutorial = config.GameConfig.Tutorial.Instance();
    if (tutorial && !IsWithin(globals.TutorialInfo.CurrentStepId, tutorial->Steps.size())) return false;

    // Free slots are skipped by this test, though the walk over the entities has already been
    // through their references.
    auto allCanLive = [&](const auto& slots) {
        return std::ranges::all_of(slots,
            [&](const auto& slot) { return !slot.IsLive() || (HasBody(slot.DynamicBody) && CanLive(context, slot)); });
    };
    return allCanLive(entities.Attacks) && allCanLive(entities.Characters) && allCanLive(entities.EdgeGrabs) &&
           allCanLive(entities.Items) && allCanLive(entities.TutorialWaypoints);
}

}  // namespace vorlan::sim
