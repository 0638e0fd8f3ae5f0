/*
 * Builds a typed event system from a single macro list. VORLAN_SIGNALS is expanded three times:
 * into the handler lists of SignalTable, into the raising functions of FrameSignals, and into the
 * checks by which SignalTable::Add finds out what a system listens to. Systems are added first,
 * each with its index; raising a signal then walks the list of that name and calls the stored
 * function pointers directly. Since the three expansions share the names and parameter lists, a
 * mismatch between raiser, table and handler shows up at compile time.
 */
#pragma once

#include "sim/frame/Entities.h"
#include "sim/frame/SimSystemBase.h"
#include "sim/records/CharacterStateChange.h"
#include "sim/records/GameState.h"

#include <boost/container/static_vector.hpp>

// Signals: calls from one piece of the simulation to every enabled system that has a function of the signal's name,
// in the order of the systems, before the raising call returns:
//
//     frame.Signals.OnCharacterKill(killer, killed);
namespace vorlan::sim {

struct SimManifold;
struct SimStaticCollider;

// Two bodies that touch. Trigger contacts and others look the same.
struct SimDynamicCollisionInfo {
    // Handlers get their own copies of this record, but the copies point to the same entities, so
    // a change that one handler makes to an entity is seen by the next.
    Entity* Source;
    Entity* Other;

    // No field keeps the result, so a handler that needs it several times does well to store it.
    SimManifold Manifold() const;  // where and how deep, worked out for whoever asks
};

// A body that touches the arena.
struct SimStaticCollisionInfo {
    // The type is written with sim:: because the member takes the same name, and a plain `Entity*
    // Entity` would change the meaning of the name within the struct.
    sim::Entity* Entity;
    const SimStaticCollider* StaticData;

    SimManifold Manifold() const;
};

// Whoever brings navigation along says what these hold; nobody in the game finds his way by it.
struct SimNavMeshAgent;
// The list below uses these structs only through pointers, or a reference to a pointer, so the
// bare declarations are enough.
struct SimNavMeshSteering;
struct SimNavMeshAvoidance;
struct SimNavMeshVelocityCandidate;
// The fixed underlying type makes the enum complete without its enumerators, which lets a signal
// pass it by value.
enum class SimNavMeshWaypointFlags : int32_t;

#define VORLAN_SIGNALS(SIGNAL)                                                                                         \
    /* The match */                                                                                                    \
    SIGNAL(OnHit, (AttackInfo attackInfo, Character & character, Attack & attack))                                     \
    SIGNAL(OnHeal, (Character & character))                                                                            \
    SIGNAL(OnCharacterDodged, (EntityRefCharacter character))                                                          \
    SIGNAL(OnCharacterBlocked,                                                                                         \
        (EntityRefCharacter character, EntityRefCharacter attacker, EntityRefAttack attack, Fixed damage))             \
    SIGNAL(OnStateChange, (CharacterStateChange stateChange))                                                          \
    SIGNAL(OnCharacterGameOver, (EntityRefCharacter character))                                                        \
    SIGNAL(OnCharacterGameEnded, (EntityRefCharacter character))                                                       \
    SIGNAL(OnCharacterDeath, (EntityRefCharacter character))                                                           \
    SIGNAL(OnCharacterKill, (EntityRefCharacter killer, EntityRefCharacter killed))                                    \
    SIGNAL(OnCharacterRespawn, (EntityRefCharacter character))                                                         \
    SIGNAL(OnCharacterEffect, (EntityRefCharacter character, AssetRefEffectConfig effectConfig))                       \
    SIGNAL(OnCharacterEffectExit, (EntityRefCharacter character, AssetRefEffectConfig effectConfig))                   \
    SIGNAL(OnCharacterReleaseAll, (EntityRefCharacter character))                                                      \
    SIGNAL(OnCharacterSpecialAbilityChange, (EntityRefCharacter character, Fixed value, Fixed maxValue))               \
    SIGNAL(OnCharacterModifiersChanged, (EntityRefCharacter character, CharacterModifier currentActiveModifiers,       \
                                            CharacterModifier newModifiers, bool addModifier))                         \
    SIGNAL(OnGlobalEffect, (AssetRefEffectConfig effectConfig, FixedVector2 position))                                 \
    SIGNAL(OnGlobalEffectExit, (AssetRefEffectConfig effectConfig, FixedVector2 position))                             \
    SIGNAL(OnItemPickup, (EntityRefItem item, EntityRefCharacter character))                                           \
    SIGNAL(OnGameStarted, ())                                                                                          \
    SIGNAL(OnGameEnded, (SimGameEndData gameEndData))                                                                  \
    SIGNAL(OnWaveStarted, (SurvivalWave currentWave))                                                                  \
    SIGNAL(OnWaveEnded, (SurvivalWave currentWave))                                                                    \
    SIGNAL(OnPlayerDataSet, (SimPlayerRef player))                                                                     \
    /* Entities: the general signal comes first at creation and last at destruction */                                 \
    SIGNAL(OnEntityCreated, (Entity & entity))                                                                         \
    SIGNAL(OnEntityDestroy, (Entity & entity))                                                                         \
    SIGNAL(OnAttackCreated, (Attack & attack))                                                                         \
    SIGNAL(OnAttackDestroy, (Attack & attack))                                                                         \
    SIGNAL(OnCharacterCreated, (Character & character))                                                                \
    SIGNAL(OnCharacterDestroy, (Character & character))                                                                \
    SIGNAL(OnEdgeGrabCreated, (EdgeGrab & edgeGrab))                                                                   \
    SIGNAL(OnEdgeGrabDestroy, (EdgeGrab & edgeGrab))                                                                   \
    SIGNAL(OnItemCreated, (Item & item))                                                                               \
    SIGNAL(OnItemDestroy, (Item & item))                                                                               \
    SIGNAL(OnTutorialWaypointCreated, (TutorialWaypoint & waypoint))                                                   \
    SIGNAL(OnTutorialWaypointDestroy, (TutorialWaypoint & waypoint))                                                   \
    /* Contacts, on every tick that they last: first the general signal, then the one of the two types */              \
    SIGNAL(OnCollisionDynamic, (SimDynamicCollisionInfo info))                                                         \
    SIGNAL(OnTriggerDynamic, (SimDynamicCollisionInfo info))                                                           \
    SIGNAL(OnCollisionStatic, (SimStaticCollisionInfo info))                                                           \
    SIGNAL(OnTriggerStatic, (SimStaticCollisionInfo info))                                                             \
    SIGNAL(OnCollisionDynamicAttackCharacter, (Attack & attack, Character & character, SimDynamicCollisionInfo info))  \
    SIGNAL(OnTriggerDynamicAttackCharacter, (Attack & attack, Character & character, SimDynamicCollisionInfo info))    \
    SIGNAL(OnCollisionDynamicAttackAttack, (Attack & source, Attack & other, SimDynamicCollisionInfo info))            \
    SIGNAL(OnTriggerDynamicAttackAttack, (Attack & source, Attack & other, SimDynamicCollisionInfo info))              \
    SIGNAL(OnCollisionDynamicCharacterEdgeGrab,                                                                        \
        (Character & character, EdgeGrab & edgeGrab, SimDynamicCollisionInfo info))                                    \
    SIGNAL(                                                                                                            \
        OnTriggerDynamicCharacterEdgeGrab, (Character & character, EdgeGrab & edgeGrab, SimDynamicCollisionInfo info)) \
    SIGNAL(OnCollisionDynamicCharacterItem, (Character & character, Item & item, SimDynamicCollisionInfo info))        \
    SIGNAL(OnTriggerDynamicCharacterItem, (Character & character, Item & item, SimDynamicCollisionInfo info))          \
    SIGNAL(OnCollisionDynamicCharacterTutorialWaypoint,                                                                \
        (Character & character, TutorialWaypoint & waypoint, SimDynamicCollisionInfo info))                            \
    SIGNAL(OnTriggerDynamicCharacterTutorialWaypoint,                                                                  \
        (Character & character, TutorialWaypoint & waypoint, SimDynamicCollisionInfo info))                            \
    SIGNAL(OnCollisionStaticCharacter, (Character & character, SimStaticCollisionInfo info))                           \
    SIGNAL(OnTriggerStaticCharacter, (Character & character, SimStaticCollisionInfo info))                             \
    /* Navigation. What stands there as a reference is the handler's to change */                                      \
    SIGNAL(OnNavMeshTargetReached, (SimNavMeshAgent * agent, Entity & entity, bool& resetAgent))                       \
    SIGNAL(OnNavMeshWaypointReached, (SimNavMeshAgent * agent, Entity & entity, FixedVector2 waypoint,                 \
                                         SimNavMeshWaypointFlags waypointFlags, bool& resetAgent))                     \
    SIGNAL(OnNavMeshSearchFailed, (SimNavMeshAgent * agent, Entity & entity, bool& resetAgent))                        \
    SIGNAL(OnNavMeshUpdateSteering, (SimNavMeshAgent * agent, Entity & entity, SimNavMeshSteering * steering))         \
    SIGNAL(OnNavMeshUpdateAvoidance, (SimNavMeshAgent * agentA, Entity & entityA, SimNavMeshAgent * agentB,            \
                                         Entity & entityB, SimNavMeshAvoidance * avoidance))                           \
    SIGNAL(OnNavMeshCanAvoid,                                                                                          \
        (SimNavMeshAgent * agentA, Entity & entityA, SimNavMeshAgent * agentB, Entity & entityB, bool& canAvoid))      \
    SIGNAL(OnNavMeshBeforeComputeAvoidance, (SimNavMeshAgent * agentA, Entity & entityA, SimNavMeshAgent * agentB,     \
                                                Entity & entityB, bool& ignoreAvoidanceA, bool& ignoreAvoidanceB))     \
    SIGNAL(OnNavMeshPostProcessAvoidanceCandidates,                                                                    \
        (SimNavMeshAgent * agent, Entity & entity, SimNavMeshVelocityCandidate * &candidates, int32_t& count))

// The systems that hear a signal, in their order.
template <class Signature>
struct SignalHandlers;

// Takes the function type of a signal apart into its parameter types. The general template has no
// body, so anything but a void function type fails to compile.
template <class... Arguments>
struct SignalHandlers<void(Arguments...)> {
    // One listening system with its concrete type erased: Run knows how to get back to it.
    struct Handler {
        // Place of the system in the order of the match, by which IsEnabled is asked.
        int32_t SystemIndex;
        // Not owned. The system must stay alive and at its address as long as the table is used;
        // SimFrameContext holds it through a unique_ptr, so growth of its list does not move it.
        SimSystemBase* System;
        // A plain function pointer, so it carries no state; the system and the frame come in with
        // each call.
        void (*Run)(SimSystemBase&, Frame&, Arguments...);
    };
    // Calls follow the order of insertion, so systems must be added in the order in which they are
    // to hear signals.
    std::vector<Handler> Handlers;
};

// One for a whole match, filled as the systems are listed.
struct SignalTable {
// The entry for OnCharacterKill, for example, becomes `SignalHandlers<void (EntityRefCharacter
// killer, EntityRefCharacter killed)> OnCharacterKill;`. The parameter names have no effect on the
// type.
#define VORLAN_SIGNAL(Name, Parameters) SignalHandlers<void Parameters> Name;
    VORLAN_SIGNALS(VORLAN_SIGNAL)
#undef VORLAN_SIGNAL

    template <class System>
    void Add(System& system, int32_t index);
};

// What `frame.Signals` is.
class FrameSignals {
public:
    // Keeps only a reference, so this object must not be used after its frame is gone.
    explicit FrameSignals(Frame& frame) : frame(frame) {}

// The arguments go on as lvalues: values are copied, and a `bool& resetAgent` binds to the
// raiser's own variable, where the answer can be read after the call. Inside the function,
// Table().Name is the handler list of the same signal.
#define VORLAN_SIGNAL(Name, Parameters) \
    void Name(auto&&... arguments) const { Raise(Table().Name, arguments...); }
    VORLAN_SIGNALS(VORLAN_SIGNAL)
#undef VORLAN_SIGNAL

private:
    const SignalTable& Table() const;
    // Raise asks this separately before each handler, not once for the whole list.
    bool IsEnabled(int32_t systemIndex) const;

    // Every handler gets its own copy of what is handed over by value.
    template <class... Arguments>
    void Raise(const SignalHandlers<void(Arguments...)>& signal, std::type_identity_t<Arguments>... arguments) const {
        // The parameter types come from the signal alone, as type_identity_t keeps the arguments
        // out of deduction; what the raiser passes only has to convert to them. Nothing is moved
        // inside the loop, because later handlers still need the values. A handler may raise
        // further signals, which then run to their end before the next handler here gets its turn.
        // No system may be added to the table meanwhile, since growth of the list would invalidate
        // the loop.
        for (const auto& handler : signal.Handlers)
            if (IsEnabled(handler.SystemIndex)) handler.Run(*handler.System, frame, arguments...);
    }

    // A reference member is not made const by a const function, so the const raising functions can
    // still hand handlers a frame that they may change.
    Frame& frame;
};

// Arguments are deduced from the handler list. The last parameter has no name because only its
// type matters: the call is rebuilt from that type.
template <class System, class... Arguments, class Function>
void AddHandler(SignalHandlers<void(Arguments...)>& signal, System& system, int32_t index, Function) {
    // This lambda captures nothing, otherwise it could not become the function pointer Run.
    signal.Handlers.push_back({index, &system, [](SimSystemBase& base, Frame& frame, Arguments... arguments) {
                                   // Function() makes a fresh object of the lambda's type, which
                                   // works only while that lambda has no captures. The cast is
                                   // valid because the same entry stores a System as its base.
                                   // Forwarding moves the copies made for this handler and leaves
                                   // references as they are.
                                   Function()(static_cast<System&>(base), frame, std::forward<Arguments>(arguments)...);
                               }});
}

// Call this once per system: a second call would enter it again, and it would hear each of its
// signals twice. AddSystem passes the size of the list before appending, so the first system gets
// index 0, the second 1.
template <class System>
void SignalTable::Add(System& system, int32_t index) {
// A system counts as a listener when `&System::Name` compiles, which includes inherited functions.
// A misspelt, private or overloaded handler fails that test and is left out without an error,
// whereas a single accessible one with unfitting parameters stops the build. New signals must not
// take names from SimSystemBase such as OnInit, because the test would then succeed for every
// system.
#define VORLAN_SIGNAL(Name, Parameters)                                                          \
    if constexpr (requires { &System::Name; })                                                   \
        AddHandler(Name, system, index, [](System& handler, Frame& frame, auto&&... arguments) { \
            handler.Name(frame, std::forward<decltype(arguments)>(arguments)...);                \
        });
    // Expands to one independent check per signal; those that a system does not listen to leave no
    // code behind.
    VORLAN_SIGNALS(VORLAN_SIGNAL)
#undef VORLAN_SIGNAL
}

}  // namespace vorlan::sim
