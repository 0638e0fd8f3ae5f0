/*
 * Runs the ticks of a match and manages its entities. `Start` initialises the systems once; each
 * `Simulate` then stores the inputs, marks what is out of sight if the tick is predicted, updates
 * the enabled systems in their order and finally frees what was destroyed. Entities lie in fixed
 * slots, linked by index into a used and a free list for each type. `Destroy` marks and queues,
 * while the unlinking waits for `DestroyPendingEntities`, so pointers and lists hold during the
 * tick. Versions in the references tell a slot's successive occupants apart.
 */
#include "sim/frame/Frame.h"

#include "sim/frame/PlayerInput.h"

#include <algorithm>
#include <stdexcept>

namespace vorlan::sim {

template <class T>
static void InitialiseSlots(Entities& entities) {
    // `Count` tells how many slots have ever been handed out, not how many are in use; `Free`
    // leaves it alone.
    entities.Header<T>() = {.FreePtr = -1, .UsedPtr = -1, .Count = 0};
    int32_t index = 0;
    for (T& slot : entities.Slots<T>()) slot = NewSlot<T>(index++);
}

// Calls `visit` with the slot of that name, whoever is in it now; not at all for a reference to nothing.
template <class Visitor>
static void VisitSlot(Entities& entities, EntityRef ref, Visitor&& visit) {
    const auto index = size_t(ref._index);
    switch (ref._type) {
        case EntityTypes::Attack:
            return visit(entities.Attacks.at(index));
        case EntityTypes::Character:
            return visit(entities.Characters.at(index));
        case EntityTypes::EdgeGrab:
            return visit(entities.EdgeGrabs.at(index));
        case EntityTypes::Item:
            return visit(entities.Items.at(index));
        case EntityTypes::TutorialWaypoint:
            return visit(entities.TutorialWaypoints.at(index));
        case EntityTypes::None:
            return;
    }
}

// The overloads let `Create` and `Free`, which are templates, pick the signal by the slot's type.
static void SignalCreated(const FrameSignals& signals, Attack& attack) { signals.OnAttackCreated(attack); }
static void SignalCreated(const FrameSignals& signals, Character& character) { signals.OnCharacterCreated(character); }
static void SignalCreated(const FrameSignals& signals, EdgeGrab& edgeGrab) { signals.OnEdgeGrabCreated(edgeGrab); }
static void SignalCreated(const FrameSignals& signals, Item& item) { signals.OnItemCreated(item); }
static void SignalCreated(const FrameSignals& signals, TutorialWaypoint& point) {
    signals.OnTutorialWaypointCreated(point);
}

static void SignalDestroy(const FrameSignals& signals, Attack& attack) { signals.OnAttackDestroy(attack); }
static void SignalDestroy(const FrameSignals& signals, Character& character) { signals.OnCharacterDestroy(character); }
static void SignalDestroy(const FrameSignals& signals, EdgeGrab& edgeGrab) { signals.OnEdgeGrabDestroy(edgeGrab); }
static void SignalDestroy(const FrameSignals& signals, Item& item) { signals.OnItemDestroy(item); }
static void SignalDestroy(const FrameSignals& signals, TutorialWaypoint& point) {
    signals.OnTutorialWaypointDestroy(point);
}

// A fault in one system is the same on every client, so the others run on. Anything else, such as memory that has run
// out, is not.
template <class Step>
static void Guarded(int32_t tick, Step step) {
    // A `std::out_of_range` is a logic error and ends just this step, whereas `std::bad_alloc`
    // goes on to the caller. Nothing is rolled back: what the step changed before it threw stays.
    try {
        step();
    } catch (const std::logic_error& error) { LogError("Frame {0}: {1}", tick, error.what()); }
}

const SignalTable& FrameSignals::Table() const { return frame.Context().Signals; }
bool FrameSignals::IsEnabled(int32_t systemIndex) const { return frame.IsSystemEnabled(systemIndex); }

// `context` is declared before `botMemory`, which reads its sizes from it. The parameter has been
// moved from, so everything after uses the member.
Frame::Frame(std::shared_ptr<const SimFrameContext> sharedContext)
    : context(std::move(sharedContext)),
      globals(std::make_unique<Globals>()),
      entities(std::make_unique<Entities>()),
      botMemory(context->BlackboardDataSize, context->BlackboardByteSize) {
    InitialiseSlots<Attack>(*entities);
    InitialiseSlots<Character>(*entities);
    InitialiseSlots<EdgeGrab>(*entities);
    InitialiseSlots<Item>(*entities);
    InitialiseSlots<TutorialWaypoint>(*entities);

    globals->Map.Set(RuntimeConfig().Map.Instance());
    globals->RngSession.Seed(RuntimeConfig().Seed);
    globals->DeltaTime = Fixed(1) / SimulationRate();
    // Sets the bits alone; the systems hear of it through `OnEnabled` in `Start`.
    for (size_t i = 0; i < context->Systems.size(); ++i)
        if (context->Systems[i]->StartEnabled()) globals->Systems.Set(int(i));
}

Frame::~Frame() { Reset(); }

void Frame::Start() {
    // Every system is initialised before the first one is enabled, so `OnEnabled` may build on
    // what other systems have set up.
    for (const auto& system : context->Systems) Guarded(Number, [&] { system->OnInit(*this); });
    for (const auto& system : context->Systems)
        if (system->StartEnabled()) Guarded(Number, [&] { system->OnEnabled(*this); });
    DestroyPendingEntities();
}

void Frame::Simulate(const SimTickInput& input, bool isVerified) {
    Reset();
    ++Number;
    IsVerified = isVerified;
    // Borrowed from the caller and valid for this call alone, hence cleared at the end.
    tickInput = &input;

    // Seats that the input doesn't cover get an empty one: with 4 players and 2 seats sent, seats
    // 2 and 3 do nothing.
    for (int32_t seat = 0; seat < PlayerCount(); ++seat)
        SetPlayerInput(
            *this, seat, seat < int32_t(input.Seats.size()) ? ReadInput(input.Seats[size_t(seat)].Input) : Input{});
    if (!isVerified && context->PredictionArea) Cull(*context->PredictionArea);
    UpdatePlayerData();
    // Asked anew before each system, so one that an earlier system enables still runs in this
    // tick, while one further up the list waits for the next.
    for (size_t i = 0; i < context->Systems.size(); ++i)
        if (IsSystemEnabled(int32_t(i))) Guarded(Number, [&] { context->Systems[i]->Update(*this); });
    DestroyPendingEntities();

    tickInput = nullptr;
}

void Frame::EnableSystem(int32_t index) {
    // A system that wasn't found comes as -1 and has already been logged.
    if (index < 0 || IsSystemEnabled(index)) return;
    // Set before the call, so that enabling it again from within `OnEnabled` returns at once.
    globals->Systems.Set(index);
    Guarded(Number, [&] { context->Systems[size_t(index)]->OnEnabled(*this); });
}

void Frame::DisableSystem(int32_t index) {
    if (index < 0 || !IsSystemEnabled(index)) return;
    globals->Systems.Clear(index);
    Guarded(Number, [&] { context->Systems[size_t(index)]->OnDisabled(*this); });
}

Entity* Frame::GetEntity(EntityRef ref) {
    Entity* found = nullptr;
    VisitSlot(*entities, ref, [&](Entity& slot) {
        // The slot may have a new occupant, so the whole reference must match, version included.
        if (slot.IsLive() && slot._ref == ref) found = &slot;
    });
    return found;
}

template <class T>
T* Frame::Create() {
    EntityCollectionHeader& header = entities->Header<T>();
    auto& slots = entities->Slots<T>();
    // Freed slots go first, the latest freed before others; a fresh one is taken when there are
    // none.
    int32_t index = header.FreePtr;
    if (index >= 0) header.FreePtr = slots[size_t(index)]._next;
    else if (header.Count < T::MAX_COUNT) index = header.Count++;
    else return nullptr;

    T& slot = slots[size_t(index)];
    slot._prev = -1;
    // The new entity becomes the head of the used list, which makes loops run newest first. With
    // slot 0 in use, slot 1 gets `_next` 0, slot 0 gets `_prev` 1, and `UsedPtr` becomes 1.
    slot._next = header.UsedPtr;
    if (header.UsedPtr >= 0) slots[size_t(header.UsedPtr)]._prev = index;
    header.UsedPtr = index;
    // `Free` raises the version too: an entity of version 1 leaves 2 behind, and the next one
    // there has 3. Old references thus match neither the empty slot nor its successor.
    ++slot._ref._version;
    slot._flags = EntityFlags::Active;

    // Signalled once the slot is linked and active, so handlers can already find the entity by its
    // reference.
    Signals.OnEntityCreated(slot);
    SignalCreated(Signals, slot);
    return &slot;
}

// The header calls `Create` inline but its body is here, so each entity type needs its
// instantiation; a new type must be added.
template Attack* Frame::Create<Attack>();
template Character* Frame::Create<Character>();
template EdgeGrab* Frame::Create<EdgeGrab>();
template Item* Frame::Create<Item>();
template TutorialWaypoint* Frame::Create<TutorialWaypoint>();

void Frame::Destroy(Entity* entity) {
    if (!entity || !entity->IsLive()) return;
    entity->_flags = entity->_flags | EntityFlags::DestroyPending;
    destroyQueue.push_back(entity->_ref);
}

// In the order of the requests. A handler may ask for more.
void Frame::DestroyPendingEntities() {
    // The size is read again on each turn, so that requests appended by handlers are served in the
    // same pass.
    for (size_t i = 0; i < destroyQueue.size(); ++i)
        VisitSlot(*entities, destroyQueue[i], [this](auto& slot) { Free(slot); });
    destroyQueue.clear();
}

template <class T>
void Frame::Free(T& slot) {
    // Handlers run first, while the entity still has its values. If one throws, the remaining
    // signals are skipped but the slot is freed all the same.
    Guarded(Number, [&] {
        SignalDestroy(Signals, slot);
        Signals.OnEntityDestroy(slot);
    });

    EntityCollectionHeader& header = entities->Header<T>();
    auto& slots = entities->Slots<T>();
    if (header.UsedPtr == slot._ref._index) header.UsedPtr = slot._next;
    if (slot._next >= 0) slots[size_t(slot._next)]._prev = slot._prev;
    if (slot._prev >= 0) slots[size_t(slot._prev)]._next = slot._next;

    // Kept aside, since the next line wipes the whole slot so that no old values remain in the
    // frame's bytes.
    EntityRef ref = slot._ref;
    slot = {};
    slot._ref = {ref._index, ref._version + 1, ref._type};
    slot._prev = -1;
    slot._next = header.FreePtr;
    header.FreePtr = ref._index;
}

void Frame::Cull(const SimPredictionArea& area) {
    // The arena's plane is X and Z in space, so Z is compared with the entities' Y.
    const FixedVector2 center{area.Center.X, area.Center.Z};
    for (Entity* entity : GetAllEntities()) {
        if (!entity->Passes(EntityFlags::Active | EntityFlags::NotCullable)) continue;
        const FixedVector2 away = entity->Transform2D.Position - center;
        // Squares spare the root, and the edge counts as seen: 3 and 4 away with a radius of 5
        // gives 25 <= 25.
        const bool isSeen = away.X * away.X + away.Y * away.Y <= area.Radius * area.Radius;
        entity->_flags = EntityFlags::Active | (isSeen ? EntityFlags::None : EntityFlags::Culled);
    }
}

int32_t Frame::CharacterCount() const {
    int32_t count = 0;
    // Counted by walking, since the header's `Count` includes slots that have been freed.
    for ([[maybe_unused]] const Character& character : GetAllCharacters()) ++count;
    return count;
}

EntityList<EntityRefCharacter> Frame::AllCharactersOrderedByRoomIndex() const {
    EntityList<EntityRefCharacter> characters;
    auto indexOf = [&](EntityRefCharacter ref) { return GetCharacter(ref)->CharacterInfo.GeneralInfo.RoomIndex; };
    for (const Character& character : GetAllCharacters()) {
        EntityRefCharacter ref = character.EntityRef();
        // Sorted by insertion: room indices met as 2, 0, 1 give 2, then 0 2, then 0 1 2. Equal
        // ones keep the order in which they were met.
        characters.insert(std::ranges::upper_bound(characters, indexOf(ref), {}, indexOf), ref);
    }
    return characters;
}

EntityList<Entity*> Frame::GetAllEntities(bool excludeCulled) {
    // A snapshot of pointers into the fixed slots: creating or destroying entities afterwards
    // doesn't change the list.
    EntityList<Entity*> all;
    auto add = [&](auto range) {
        for (Entity& entity : range) all.push_back(&entity);
    };
    add(GetAllAttacks(excludeCulled));
    add(GetAllCharacters(excludeCulled));
    add(GetAllEdgeGrabs(excludeCulled));
    add(GetAllItems(excludeCulled));
    add(GetAllTutorialWaypoints(excludeCulled));
    return all;
}

EntityList<TemplateOfEntity> Frame::GetAllTemplates(bool excludeCulled) const {
    const EntityFlags filter = excludeCulled ? InSightFilter : LiveFilter;
    EntityList<TemplateOfEntity> templates;
    auto add = [&](const auto& slots) {
        // Goes through the slot arrays instead of the used list, whose order depends on when
        // entities were made. Edge grabs are not among them.
        for (const auto& entity : slots)
            if (entity.Passes(filter)) templates.push_back({&entity, &entity.Template});
    };
    add(entities->Attacks);
    add(entities->Characters);
    add(entities->Items);
    add(entities->TutorialWaypoints);
    return templates;
}

}  // namespace vorlan::sim
