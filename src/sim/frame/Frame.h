#pragma once

#include "base/Log.h"
#include "sim/frame/BotMemory.h"
#include "sim/frame/Entities.h"
#include "sim/frame/EntityRange.h"
#include "sim/frame/Events.h"
#include "sim/frame/Globals.h"
#include "sim/frame/RuntimeConfig.h"
#include "sim/frame/SimFrameContext.h"
#include "sim/kernel/SimFrameBase.h"
#include "sim/kernel/SimPersistentMap.h"

#include <boost/core/demangle.hpp>

#include <typeinfo>

namespace vorlan::sim {

// A player's record as it arrived.
struct RuntimePlayerData {
    int32_t ActorId;  // the sender's number in the room
    std::vector<uint8_t> Data;
    RuntimePlayer Player;
};

// The configuration of a bot that the simulation made.
struct PlayerConfigData {
    int32_t ActorId;  // the same as its key
    PlayerConfig Player;
};

// What a player can ask of the simulation beside his input.
enum class PlayerCommands : int32_t { None, ContinueTutorialCommand };
VORLAN_DESCRIBE_ENUM(PlayerCommands, None, ContinueTutorialCommand)
std::vector<uint8_t> WriteCommand(PlayerCommands command);

// The whole state of a match at one tick. All of it lies in two fixed blocks of plain memory, the bots' memory and
// two shared maps, so that copying a frame is cheap and an equal state has equal bytes.
class Frame final : public SimFrameBase {
public:
    explicit Frame(std::shared_ptr<const SimFrameContext> context);
    ~Frame() override;

    Globals& Global() { return *globals; }
    const Globals& Global() const { return *globals; }
    Entities& AllEntities() { return *entities; }
    const Entities& AllEntities() const { return *entities; }

    const FrameSignals Signals{*this};
    const FrameEvents Events{*this};

    const sim::RuntimeConfig& RuntimeConfig() const { return context->RuntimeConfig; }
    const SimFrameContext& Context() const { return *context; }
    int32_t PlayerCount() const { return context->SessionConfig.PlayerCount; }
    int32_t SimulationRate() const { return context->SessionConfig.TicksPerSecond; }
    Fixed DeltaTime() const { return globals->DeltaTime; }
    const SimMapAsset* Map() const { return globals->Map.Asset(); }
    const sim::EntityManifoldFilter* EntityManifoldFilter() const { return context->ManifoldFilter; }

    // Regions of the arena that navigation may cross. One that lies in several needs all of them.
    bool IsNavMeshRegionActive(uint64_t flags) const { return (flags & globals->NavMeshRegions) == 0; }
    uint64_t GetNavMeshRegionMask() const { return globals->NavMeshRegions; }

    // --- Entities ---------------------------------------------------------------------------------------------
    // None when the entity is gone or about to go.
    Attack* GetAttack(EntityRefAttack ref) { return Find<Attack>(ref); }
    Character* GetCharacter(EntityRefCharacter ref) { return Find<Character>(ref); }
    EdgeGrab* GetEdgeGrab(EntityRefEdgeGrab ref) { return Find<EdgeGrab>(ref); }
    Item* GetItem(EntityRefItem ref) { return Find<Item>(ref); }
    TutorialWaypoint* GetTutorialWaypoint(EntityRefTutorialWaypoint ref) { return Find<TutorialWaypoint>(ref); }
    Entity* GetEntity(EntityRef ref);
    const Attack* GetAttack(EntityRefAttack ref) const { return Find<Attack>(ref); }
    const Character* GetCharacter(EntityRefCharacter ref) const { return Find<Character>(ref); }
    const EdgeGrab* GetEdgeGrab(EntityRefEdgeGrab ref) const { return Find<EdgeGrab>(ref); }
    const Item* GetItem(EntityRefItem ref) const { return Find<Item>(ref); }
    const TutorialWaypoint* GetTutorialWaypoint(EntityRefTutorialWaypoint ref) const {
        return Find<TutorialWaypoint>(ref);
    }

    // All zeros but for its header; none when every slot of the type is taken.
    Attack* CreateAttack() { return Create<Attack>(); }
    Character* CreateCharacter() { return Create<Character>(); }
    EdgeGrab* CreateEdgeGrab() { return Create<EdgeGrab>(); }
    Item* CreateItem() { return Create<Item>(); }
    TutorialWaypoint* CreateTutorialWaypoint() { return Create<TutorialWaypoint>(); }

    // From now on nobody finds the entity, yet it keeps its values until the end of the tick.
    void DestroyAttack(Attack* attack) { Destroy(attack); }
    void DestroyCharacter(Character* character) { Destroy(character); }
    void DestroyItem(Item* item) { Destroy(item); }
    void DestroyTutorialWaypoint(TutorialWaypoint* waypoint) { Destroy(waypoint); }

    // For range-for, newest first. Entities made meanwhile are not visited, those destroyed meanwhile are left out.
    // In a predicted tick that knows what the player sees, `excludeCulled` leaves out what lies elsewhere.
    EntityRange<Attack> GetAllAttacks(bool excludeCulled = false) { return Range<Attack>(excludeCulled); }
    EntityRange<Character> GetAllCharacters(bool excludeCulled = false) { return Range<Character>(excludeCulled); }
    EntityRange<EdgeGrab> GetAllEdgeGrabs(bool excludeCulled = false) { return Range<EdgeGrab>(excludeCulled); }
    EntityRange<Item> GetAllItems(bool excludeCulled = false) { return Range<Item>(excludeCulled); }
    EntityRange<TutorialWaypoint> GetAllTutorialWaypoints(bool excludeCulled = false) {
        return Range<TutorialWaypoint>(excludeCulled);
    }
    EntityRange<const Attack> GetAllAttacks(bool excludeCulled = false) const {
        return Range<const Attack>(excludeCulled);
    }
    EntityRange<const Character> GetAllCharacters(bool excludeCulled = false) const {
        return Range<const Character>(excludeCulled);
    }
    EntityRange<const EdgeGrab> GetAllEdgeGrabs(bool excludeCulled = false) const {
        return Range<const EdgeGrab>(excludeCulled);
    }
    EntityRange<const Item> GetAllItems(bool excludeCulled = false) const { return Range<const Item>(excludeCulled); }
    EntityRange<const TutorialWaypoint> GetAllTutorialWaypoints(bool excludeCulled = false) const {
        return Range<const TutorialWaypoint>(excludeCulled);
    }

    int32_t CharacterCount() const;
    bool GameStart() const;  // whether there are enough fighters for a match
    EntityList<EntityRefCharacter> AllCharactersOrderedByRoomIndex() const;

    // In the order of the types, each type newest first.
    EntityList<Entity*> GetAllEntities(bool excludeCulled = false);
    // In the order of the slots, which stays when others come and go.
    EntityList<TemplateOfEntity> GetAllTemplates(bool excludeCulled = false) const;

    // --- Chance -----------------------------------------------------------------------------------------------
    // One draw a statement: compilers evaluate arguments in different orders.
    SimRNG& RNG() { return globals->RngSession; }
    int32_t RandomInt(int32_t min, int32_t maxExclusive) { return RNG().NextInt(min, maxExclusive); }
    Fixed RandomFixed(Fixed min, Fixed maxExclusive) { return RNG().NextFixed(min, maxExclusive); }
    bool RandomBoolean() { return RNG().NextBool(); }

    // --- Players ----------------------------------------------------------------------------------------------
    const RuntimePlayer* GetPlayerData(SimPlayerRef player) const;
    int32_t PlayerDataCount() const { return int32_t(playerData.Count()); }  // players whose record is in
    const PlayerConfig& GetPlayerConfig(const Character& character) const;   // of a player or a bot
    int32_t AddPlayerConfigData(PlayerConfig config);                        // of a new bot; gives its id

    // Only while a tick runs, and of meaning only when it is verified.
    SimInputFlags GetPlayerInputFlags(int32_t seat) const;
    PlayerCommands GetPlayerCommand(int32_t seat) const;

    // --- Systems ----------------------------------------------------------------------------------------------
    template <class System>
    void SystemEnable() {
        EnableSystem(FindSystem<System>());
    }
    template <class System>
    void SystemDisable() {
        DisableSystem(FindSystem<System>());
    }
    bool IsSystemEnabled(int32_t index) const { return globals->Systems.IsSet(index); }

    // --- Bots' memory -----------------------------------------------------------------------------------------
    sim::BotMemory& BotMemory() { return botMemory; }
    const sim::BotMemory& BotMemory() const { return botMemory; }

    // --- For the session --------------------------------------------------------------------------------------
    void Start() override;
    void Simulate(const SimTickInput& input, bool isVerified) override;
    void CopyFrom(const SimFrameBase& other) override;
    bool HasSameState(const SimFrameBase& other) const override;
    std::vector<uint8_t> Serialize() const override;
    bool Deserialize(std::span<const uint8_t> bytes) override;
    uint64_t CalculateChecksum() const override;
    std::string DumpFrame() const override;

private:
    template <class T>
    T* Find(const TypedEntityRef<T::EntityType>& ref) {
        T& slot = entities->Slots<T>().at(size_t(ref._index));
        return slot.IsLive() && slot._ref._version == ref._version ? &slot : nullptr;
    }
    template <class T>
    const T* Find(const TypedEntityRef<T::EntityType>& ref) const {
        return const_cast<Frame*>(this)->Find<T>(ref);
    }
    template <class T>
    EntityRange<T> Range(bool excludeCulled) const {
        return EntityRange<T>(entities->Slots<std::remove_const_t<T>>().data(),
            entities->Header<std::remove_const_t<T>>().UsedPtr, excludeCulled ? InSightFilter : LiveFilter);
    }
    template <class T>
    T* Create();
    void Destroy(Entity* entity);
    template <class T>
    void Free(T& slot);
    void DestroyPendingEntities();
    void Cull(const SimPredictionArea& area);

    void UpdatePlayerData();
    bool SetPlayerData(int32_t seat, std::span<const uint8_t> payload);

    template <class System>
    int32_t FindSystem() const {
        for (size_t i = 0; i < context->Systems.size(); ++i) {
            const SimSystemBase& system = *context->Systems[i];
            if (typeid(system) == typeid(System)) return int32_t(i);
        }
        LogError("System '{0}' not found, did you forget to add it to SystemSetup.CreateSystems ?",
            boost::core::demangle(typeid(System).name()));
        return -1;
    }
    void EnableSystem(int32_t index);
    void DisableSystem(int32_t index);

    std::shared_ptr<const SimFrameContext> context;
    std::unique_ptr<Globals> globals;
    std::unique_ptr<Entities> entities;
    sim::BotMemory botMemory;
    SimPersistentMap<RuntimePlayerData> playerData;       // by seat
    SimPersistentMap<PlayerConfigData> playerConfigData;  // bots, by id from 1

    boost::container::static_vector<EntityRef, Entities::SlotCount> destroyQueue;  // empty between ticks
    const SimTickInput* tickInput = nullptr;                                       // while a tick runs
};

}  // namespace vorlan::sim
