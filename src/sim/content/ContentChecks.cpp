/*
 * Finds mistakes in content at three widths: inside one asset, between the assets of the database,
 * and in a match set up on an arena. FindFault picks the FaultOf for the asset's dynamic type,
 * which returns the first fault it meets or an empty string. FindFaults has a Checker walk
 * SimAssetDB by id, follow the links and gather faults without stopping at the first.
 * FindMatchFaults tries the arenas in four modes. The last two read the global database, so it has
 * to be filled before.
 */
#include "sim/content/ContentChecks.h"

#include "sim/bots/AIBlackboard.h"
#include "sim/character/CharacterStateManager.h"
#include "sim/character/CreatureData.h"
#include "sim/combat/ItemConfiguration.h"
#include "sim/content/Content.h"
#include "sim/content/FighterChecks.h"
#include "sim/content/MatchChecks.h"
#include "sim/content/MatchRequest.h"
#include "sim/frame/AbstractGameType.h"
#include "sim/kernel/SimAssetTypes.h"
#include "sim/kernel/SimPhysics2D.h"
#include "sim/rules/LifeGameType.h"
#include "sim/rules/TimeGameType.h"
#include "sim/tuning/AttackData.h"
#include "sim/tuning/CharacterStateData.h"
#include "sim/tuning/CustomAnimatorGraph.h"
#include "sim/tuning/EdgeGrabData.h"
#include "sim/tuning/GameModifierConfiguration.h"
#include "sim/tuning/ItemSpec.h"
#include "sim/tuning/KnockbackConfiguration.h"
#include "sim/tuning/MapConfig.h"
#include "sim/tuning/PlayerAttributesConfiguration.h"
#include "sim/tuning/PlayerModifierConfiguration.h"

#include <algorithm>
#include <map>
#include <set>

namespace vorlan::sim {

// --- Assets by themselves -------------------------------------------------------------------------------------------
static std::string FaultOf(const AttackData& attack) {
    // The first test that fails decides the message, so an author with two mistakes sees the
    // second only after mending the first. Empty means fine, here and in the overloads below.
    if (attack.Force.Value < 0) return "Force.Value: damage isn't below 0";
    const FixedVector2& half = attack.Transform.ShapeConfig.BoxExtents;
    if (half.X < 0 || half.Y < 0) return "Transform.ShapeConfig: a box isn't smaller than nothing";
    for (const AttackBoxData& box : attack.AttackBox) {
        // A box that gives nothing but an EndFrame of 4 is refused here, as its StartFrame is
        // still below 1.
        if (box.FrameData.StartFrame < 1) return "AttackBox: boxes start at frame 1 or later";
        // An EndFrame of 0 means that the box has no end of its own, so the attack as a whole has
        // to say how long it lasts.
        if (box.FrameData.EndFrame == 0 && attack.General.OverwriteDurationInFrames <= 0)
            return "AttackBox: a box without an end needs General.OverwriteDurationInFrames";
        if (box.Random.Enabled && box.Random.ToDamage <= 0) return "AttackBox: a random box needs a ToDamage above 0";
    }
    const EventAttackData& event = attack.Event;
    if (attack.IsAbsorb() && event.RequestAnimStateOnHit != RequestAnimState::SpecialAttackAbsorbed)
        return "Event.RequestAnimStateOnHit: whoever absorbs asks for SpecialAttackAbsorbed";
    // Both flags are needed: with NoKnockBack alone the reflector is still refused. One that does
    // damage passes without them.
    if (attack.IsReflector() && attack.Force.Value == 0 && !(event.NoKnockBack && event.NoFreezeFrames))
        return "Event: a reflector that does no damage needs NoKnockBack and NoFreezeFrames, or it launches";
    if (attack.Physics.Gravity > 0) return "Physics.Gravity: attacks fall with a gravity below 0";
    return {};
}

static std::string FaultOf(const ItemSpec& item) {
    if (item.Type == ItemType::Place && item.Trigger != ItemTrigger::SelfExecuting)
        return "Trigger: what is placed fires only by itself";
    return {};
}

static std::string FaultOf(const ItemConfiguration& items) {
    return items.Gravity > 0 ? "" : "Gravity: items fall with a gravity above 0";
}

static std::string FaultOf(const KnockbackConfiguration& knockback) {
    // The loop doesn't tell which divisor failed, which is why the message names all three.
    for (Fixed divisor : {knockback.CurrentDamageDivider, knockback.AttackDamageDivider, knockback.WeightDivideOn})
        if (divisor <= 0) return "CurrentDamageDivider, AttackDamageDivider and WeightDivideOn must be above 0";
    return {};
}

static std::string FaultOf(const GameModifierConfiguration& caps) {
    for (Fixed cap : {caps.MaxSizeMultiplier, caps.MaxSpeedMultiplier, caps.MaxWeightMultiplier})
        if (cap < 1) return "characters with a modifier would shrink and stop: caps are at least 1";
    return {};
}

static std::string FaultOf(const PlayerAttributesConfiguration& attributes) {
    return attributes.MaxPoints > 0 ? "" : "MaxPoints must be above 0";
}

static std::string FaultOf(const PlayerModifierConfiguration& perk) {
    using enum CharacterModifierTrigger;
    if (perk.Modifier.Modifier.FramesAlive <= 0 || perk.MaxActiveCount <= 0)
        return "it never runs: Modifier.FramesAlive and MaxActiveCount must be above 0";
    if (perk.Trigger == OnGroundDodge || perk.Trigger == OnDodge)
        return "Trigger: nothing ever sets off " + std::string(EnumName(perk.Trigger));
    if (perk.Trigger == OnDeath && perk.Target == TargetPlayerModifier::Self)
        return "Target: death ends what the character itself carries, so OnDeath is for the other one";
    return {};
}

static std::string FaultOf(const AIBlackboard& blackboard) {
    // The views point into the strings of blackboard.Entries, which outlive the set, so no key is
    // copied.
    std::set<std::string_view> keys;
    for (const AIBlackboardEntry& entry : blackboard.Entries)
        if (!keys.insert(entry.Key).second) return "Entries: there are two of the key " + entry.Key;
    return {};
}

static std::string FaultOf(const LifeGameType& type) {
    return type.Lifes >= 1 && type.TotalTime > 0 ? "" : "Lifes and TotalTime must be above 0";
}

static std::string FaultOf(const TimeGameType& type) { return type.Time > 0 ? "" : "Time must be above 0"; }

static std::string FaultOf(const EdgeGrabData& ledges) {
    for (const EdgeGrabInfoData& ledge : ledges.Locations) {
        // CheckLedge multiplies a distance by FaceDir to step from the ledge towards the floor, so
        // another number would put its ray in the wrong place.
        if (ledge.FaceDir != 1 && ledge.FaceDir != -1) return "Locations: a FaceDir is 1 or -1";
        if (ledge.BottomBorderPosition.Y >= ledge.Location.Y)
            return "Locations: a BottomBorderPosition lies below its ledge";
        // A place of exactly zero counts as one never filled in, so a real way through the origin
        // is refused as well.
        for (auto path : {CharacterBotRecoveryPaths::Middle, CharacterBotRecoveryPaths::High})
            if (const auto* way = ledge.GetPath(path); !way || way->Location == FixedVector2::Zero())
                return "Locations: bots need a place for Middle and for High";
    }
    return {};
}

static std::string FaultOf(const CustomAnimatorGraph& graph) { return graph.FindFault(); }

// Tries the listed types in order; the fold over || stops at the first cast that succeeds. If one
// listed type derived from another, it would have to stand before its base to be checked as
// itself. An asset of a type that isn't listed gives an empty string, the same as a fine one.
template <class... Assets>
static std::string FaultOfOneOf(const SimAsset& asset) {
    std::string fault;
    // Returns whether the type fits, not whether there is a fault: a fine asset must end the
    // search, too.
    auto isFound = [&]<class Asset>(const Asset* found) {
        if (found) fault = FaultOf(*found);
        return found != nullptr;
    };
    (isFound(dynamic_cast<const Assets*>(&asset)) || ...);
    return fault;
}

namespace {

// --- Between assets -------------------------------------------------------------------------------------------------

class Checker {
public:
    std::string CheckAll() {
        for (int32_t id = 1; id <= SimAssetDB::Count(); ++id) {
            const SimAsset& asset = *SimAssetDB::FindAsset(id);
            // Set before the checks, because Check takes the GUID for its line from here. The
            // casts below don't exclude each other, so an asset goes through each check whose type
            // it has.
            current = &asset;
            CheckLinks(asset);
            if (const auto* attack = dynamic_cast<const AttackData*>(&asset)) CheckAttack(*attack);
            if (const auto* state = dynamic_cast<const CharacterStateData*>(&asset)) CheckState(*state);
            if (const auto* character = dynamic_cast<const CharacterData*>(&asset)) CheckCharacter(*character);
            if (const auto* graph = dynamic_cast<const CustomAnimatorGraph*>(&asset)) CheckGraph(*graph);
            if (const auto* item = dynamic_cast<const ItemSpec*>(&asset)) CheckItem(*item);
            if (const auto* perk = dynamic_cast<const PlayerModifierConfiguration*>(&asset)) CheckPerk(*perk);
            if (const auto* arena = dynamic_cast<const MapConfig*>(&asset)) CheckArena(*arena);
            if (const auto* values = dynamic_cast<const AIBlackboardInitializer*>(&asset)) CheckValues(*values);
        }
        return std::move(faults);
    }

private:
    // Callers build the text of the fault even when isFine is true, so whatever goes into a
    // message must be valid then, too. That is why messages about a link use its Guid and not its
    // Instance().
    void Check(bool isFine, std::string_view fault) {
        if (!isFine) faults.append(current->Guid).append(": ").append(fault).append("\n");
    }

    // ResolveLinks collects the GUIDs it can't resolve. The checks below skip a link whose
    // Instance() is null, so one broken link isn't reported again as other faults.
    void CheckLinks(const SimAsset& asset) {
        std::vector<std::string> broken;
        if (const SimAssetType* type = SimAssetTypes::Of(asset)) type->ResolveLinks(asset, &broken);
        for (const std::string& guid : broken) Check(false, "there is no \"" + guid + "\" of the right type");
    }

    // Follows the chain until it ends or meets an attack for the second time. If Hen creates Egg
    // and Egg creates Hen, the walk from Hen stops at Hen, and both are reported. An attack that
    // merely leads into a circle stops at a member of it instead of at itself, so it passes and
    // the members get the fault.
    void CheckAttack(const AttackData& attack) {
        std::set<const AttackData*> seen;
        const AttackData* next = &attack;
        while (next && seen.insert(next).second) next = next->Event.CreateAttackOnHit.Instance();
        Check(next != &attack, "Event.CreateAttackOnHit: the attack creates itself without end");
        CheckTimed(attack.OnHitSelfModifiers);
        CheckTimed(attack.OnHitOtherModifiers);
    }

    void CheckState(const CharacterStateData& state) {
        for (const auto* modifiers : {&state.OnSelfModifier, &state.OnAlliesModifier, &state.OnEnemiesModifier})
            CheckTimed(modifiers->Modifier);
        const CharacterStateCreatureInfo& summon = state.Creature;
        // The rule holds only where a LayerMask puts the creature on a layer. BoxExtents are half
        // sizes: a creature with an extent of 0.9 upwards needs an Offset.Y of at least 0.9.
        if (const CreatureData* creature = summon.Creature.Instance())
            Check(!summon.Position.OnLayer.LayerMask.IsSet() ||
                      summon.Position.Offset.Y >= creature->Transform.ShapeConfig.BoxExtents.Y,
                "Creature.Position.Offset: the creature must be lifted by half its height, or it stands in the ground");
    }

    void CheckCharacter(const CharacterData& character) {
        const CustomAnimatorGraph* graph = character.AnimatorGraph.Instance();
        const CharacterStateManager* manager = character.StateManager.Instance();
        if (!graph || !manager) return;
        std::vector<CharacterStateDataLink> states = manager->States;
        if (const CharacterStateGroupData* shared = manager->GeneralStateGroup.Instance())
            states.insert(states.end(), shared->States.begin(), shared->States.end());
        std::map<std::string, const CharacterStateData*> byName;  // his own before shared ones
        // try_emplace keeps the entry that came first, so the order in which the two lists were
        // joined decides. A null link has no name to read and is left out.
        for (const CharacterStateDataLink& state : states)
            if (state.Instance()) byName.try_emplace(state->StateName, state.Instance());
        for (const auto& [name, state] : byName) {
            const CustomAnimatorState* played = graph->GetFirstStateByName(name);
            Check(played,
                "Character: " + character.TemplateString() +
                    ", AnimatorState could not be found for StateName: " + name +
                    ". Probably the AnimatorController and Data layer are not in sync! This can cause unexpected "
                    "behaviour.");
            // Frames that move the root work only if the graph and the state it plays both agree
            // to it. When the graph lacks the state, the check above has said so and this one
            // stays quiet.
            Check(!played || !state->AnimationData.MovesRoot() || (graph->rootMotion && played->MovesRoot()),
                "AnimatorGraph: the frames of " + name +
                    " carry nobody: the state's clip in the graph needs them, too, and the graph rootMotion");
        }
        if (!dynamic_cast<const PlayerData*>(&character)) return;  // a creature's bot presses only what it knows
        for (RequestAnimState request : FindUnanswered(*graph))
            Check(false, "AnimatorGraph: no transition answers " + std::string(EnumName(request)));
    }

    // Whoever has such a graph would stand still all match.
    void CheckGraph(const CustomAnimatorGraph& graph) {
        // A fresh animator tells how many variables there are. The cast to size_t turns a negative
        // index into a huge one, so one comparison catches both ends.
        const size_t slots = CustomAnimator{}.AnimatorVariables.size();
        bool hasDefault = false;
        for (const CustomAnimatorLayer& layer : graph.layers)
            for (const CustomAnimatorState& state : layer.states) {
                // One default state in any of the layers is enough for the check after the loops.
                hasDefault |= state.isDefault;
                for (const AnimatorTransition& transition : state.transitions)
                    for (const AnimatorCondition& condition : transition.conditions)
                        Check(size_t(condition.variable) < slots,
                            "state " + state.name + " asks for a variable that there isn't: " + condition.variableName);
            }
        Check(hasDefault, "no state is the default one");
    }

    // Effects that end with a state would be gone at the next change of state, long before the modifier.
    void CheckTimed(const CharacterModifierData& data) {
        if (!data.Enabled || data.Modifier.DestroyOnStateChange) return;
        for (const EffectConfigLink& effect : data.Effects)
            Check(!effect.Instance() || !effect->resetWhenEnd,
                "the effect " + effect.Guid + " of a modifier needs resetWhenEnd off");
    }

    void CheckItem(const ItemSpec& item) {
        const AttackData* attack = item.AttackData.Instance();
        Check(item.Type != ItemType::Place || !attack || !attack->IsMelee(),
            "AttackData: a melee attack would leave the placed item and go with its owner");
    }

    // FramesAlive counts ticks, while matches are measured in seconds. Turning it into Fixed
    // before the division keeps the fraction. At 60 ticks a second, 3600 frames last 60 seconds
    // and fail as soon as one game type allows 300.
    void CheckPerk(const PlayerModifierConfiguration& perk) {
        Check(perk.Trigger != CharacterModifierTrigger::Permanent ||
                  Fixed(perk.Modifier.Modifier.FramesAlive) / TicksPerSecond >= LongestMatch(),
            "Modifier.FramesAlive: a permanent perk must outlast every match");
        // The reverse of CheckTimed, which wants resetWhenEnd off: the effects of a perk need it
        // on, whatever the trigger.
        for (const EffectConfigLink& effect : perk.Modifier.Effects)
            Check(!effect.Instance() || effect->resetWhenEnd,
                "nothing stops the effect " + effect.Guid + " of a perk unless it has resetWhenEnd");
    }

    // Without a game type in the database this is 0, and a permanent perk of any length passes.
    static Fixed LongestMatch() {
        Fixed longest = 0;
        for (const auto* type : SimAssetDB::FindAll<LifeGameType>()) longest = FixedMath::Max(longest, type->TotalTime);
        for (const auto* type : SimAssetDB::FindAll<TimeGameType>()) longest = FixedMath::Max(longest, type->Time);
        return longest;
    }

    void CheckValues(const AIBlackboardInitializer& values) {
        const AIBlackboard* blackboard = values.Blackboard.Instance();
        // With ReportMissingEntries off, values without an entry in the blackboard pass in
        // silence.
        if (!blackboard || !values.ReportMissingEntries) return;
        for (const AIBlackboardInitialValueEntry& value : values.InitialValues)
            Check(std::ranges::count(blackboard->Entries, value.Key, &AIBlackboardEntry::Key) > 0,
                "InitialValues: the blackboard has no " + value.Key);
    }

    void CheckArena(const MapConfig& arena) {
        const SimMapAsset* map = arena.Map.Instance();
        const EdgeGrabData* ledges = arena.EdgeGrabData.Instance();
        const PointsData *patrol = arena.PatrolPoints.Instance(), *items = arena.ItemSpawnPoints.Instance();
        if (!map || !ledges || !patrol || !items) return;  // these are broken links

        // One part has to reach across x = 0 by itself: two that meet exactly there don't count,
        // as both comparisons are strict.
        Check(std::ranges::any_of(map->StaticColliders,
                  [](const auto& part) { return IsGround(part) && part.Min.X < 0 && part.Max.X > 0; }),
            "Map: bots come back towards solid ground at x = 0");
        // Takes in the solid parts of all layers, not just ground, and counts their edges: a
        // platform from 4 to 5 is refused.
        Check(std::ranges::none_of(map->StaticColliders,
                  [](const auto& part) { return !part.IsTrigger && part.Min.Y <= 5 && part.Max.Y >= 5; }),
            "Map: nothing solid may lie at height 5, from where the ground is looked for");
        Check(patrol->Points.size() >= 3, "PatrolPoints: bots need at least 3");
        Check(items->Points.size() >= 3, "ItemSpawnPoints: items need at least 3");
        if (const PointsData* spawns = arena.SpawnPoints.Instance())
            Check(std::ranges::none_of(
                      spawns->Points, [&](const Point& point) { return IsInGround(*map, point.Position); }),
                "SpawnPoints: one lies inside the ground");

        // Both start at 0 and can only move outwards. With ledges on the left side alone, right
        // stays 0 and the check after the loop fails.
        Fixed left = 0, right = 0;
        for (const EdgeGrabInfoData& ledge : ledges->Locations) {
            left = FixedMath::Min(left, ledge.Location.X);
            right = FixedMath::Max(right, ledge.Location.X);
            CheckLedge(*map, ledge, ledges->shapeConfig);
        }
        Check(left < 0 && right > 0, "EdgeGrabData: there must be a ledge on both sides of x = 0");
        for (const Point& point : patrol->Points)
            Check(point.Position.X > left && point.Position.X < right, "PatrolPoints: one lies outside the ledges");
    }

    // One that reached above the floor would pull those who only stand there into a hang.
    void CheckLedge(const SimMapAsset& map, const EdgeGrabInfoData& ledge, const SimShapeConfig& shape) {
        // The ray starts 1 above the top of the ledge and is 1 long, so it can't reach a floor
        // that lies lower than the top. It falls 0.1 beyond the box, on the side FaceDir points
        // to. A ledge at (-8.35, -0.6) with extents (0.35, 0.5) and FaceDir 1 has its top at -0.1;
        // the ray falls at x = -7.9 from 0.9 to -0.1 and meets a floor at 0.
        const Fixed top = ledge.Location.Y + shape.BoxExtents.Y;
        const Fixed inside = ledge.Location.X + (shape.BoxExtents.X + 0.1_fp) * ledge.FaceDir;
        const SimPhysics2D::Ray down{{inside, top + 1}, FixedVector2::Down(), 1};
        bool isBelowFloor = false, isInWall = false;
        for (const SimStaticCollider& part : map.StaticColliders) {
            SimPhysics2D::RayHit floor;
            // One floor above the top is enough to pass, and one overlapping part is enough to
            // fail. A floor level with the top doesn't count.
            isBelowFloor |= IsGround(part) && SimPhysics2D::RayCast(down, part, floor) && floor.Point.Y > top;
            isInWall |= IsGround(part) && SimPhysics2D::Overlap(ledge.Location, shape, part);
        }
        Check(isBelowFloor, "EdgeGrabData: the top of a ledge must lie below the floor beside it");
        Check(!isInWall, "EdgeGrabData: a ledge must lie outside the wall");
    }

    static bool IsInGround(const SimMapAsset& map, FixedVector2 place) {
        return std::ranges::any_of(map.StaticColliders, [&](const SimStaticCollider& part) {
            return IsGround(part) && SimPhysics2D::Overlap(place, SimShapeConfig::Box({0.1_fp, 0.1_fp}), part);
        });
    }

    // A trigger on the ground layer counts neither as floor nor as wall.
    static bool IsGround(const SimStaticCollider& part) { return part.Layer == SimLayer::Ground && !part.IsTrigger; }

    const SimAsset* current = nullptr;
    std::string faults;
};

}  // namespace

std::string FindFault(const SimAsset& asset) {
    // A type with a FaultOf above has to be named here as well, or its assets pass unchecked.
    return FaultOfOneOf<AttackData, ItemSpec, ItemConfiguration, KnockbackConfiguration, GameModifierConfiguration,
        PlayerAttributesConfiguration, PlayerModifierConfiguration, EdgeGrabData, AIBlackboard, LifeGameType,
        TimeGameType, CustomAnimatorGraph>(asset);
}

std::string FindFaults() { return Checker().CheckAll(); }

std::string FindMatchFaults() {
    std::string faults;
    // Without this line the loops would find nothing to try, and the empty result would read as
    // fine.
    if (SimAssetDB::FindAll<MapConfig>().empty()) return "there is no arena\n";
    for (const char* mode : {"lives", "time", "survival", "tutorial"})
        for (const MapConfig* arena : SimAssetDB::FindAll<MapConfig>()) {
            // Built anew for each pair of mode and arena. MapConfig and Map are replaced together,
            // or the arena would be checked with the map of another.
            MatchSetup setup = PrepareMatch({.Mode = mode});
            setup.RuntimeConfig.MapConfig = arena;
            setup.RuntimeConfig.Map = arena->Map;
            std::string fault = FindFault(setup.RuntimeConfig, setup.Session);
            if (!fault.empty()) faults += arena->Guid + ", " + mode + ": " + fault + "\n";
        }
    return faults;
}

}  // namespace vorlan::sim
