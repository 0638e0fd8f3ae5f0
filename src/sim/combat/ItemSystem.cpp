/*
 * Runs the life of the items in a match: it plans when the next one appears, creates it, moves and
 * fires those that exist, and handles pickups. The plan is one frame number in the global
 * ItemData, where 0 means that nothing is planned. OnInit has to run before the first spawn,
 * because the random choice of an item draws against the total it stores. Picking up goes from the
 * touch to a signal and from there to OnItemPickup, which links item and character.
 */
#include "sim/combat/ItemSystem.h"

#include "base/Log.h"
#include "sim/combat/ItemConfiguration.h"
#include "sim/combat/Items.h"
#include "sim/frame/PlayerInput.h"
#include "sim/frame/SimMethods.h"
#include "sim/tuning/ItemSpec.h"
#include "sim/tuning/MapConfig.h"
#include "sim/tuning/SystemLogger.h"

#include <algorithm>

namespace vorlan::sim {

// Leaves a plan that is still ahead alone. Without a matching bracket the plan goes back to 0, so
// Update asks again on the next tick.
static void CalculateNewSpawnFrame(Frame& frame, const ItemConfiguration& configuration) {
    int32_t& next = frame.Global().ItemData.FrameNextItemSpawn;
    if (frame.Number < next) return;
    const ItemSpawnFrequencyBracket* bracket = configuration.GetCurrentBracket(frame);
    if (!bracket) {
        next = 0;
        return;
    }
    // At 60 ticks a second, a bracket of 5 to 10 seconds planned on frame 600 gives a frame from
    // 900 up to, but not including, 1200.
    const int earliest = frame.Number + frame.SimulationRate() * bracket->Seconds.StartFrame;
    const int latest = frame.Number + frame.SimulationRate() * bracket->Seconds.EndFrame;
    // A spawn planned for this very tick would never come, and none after it.
    next = std::max(frame.RandomInt(earliest, latest), frame.Number + 1);
    if (LogEnabled(frame, &SystemLogger::ItemSystem))
        LogInfo(
            "Calculated a new frame when to spawn an item on Frame: {0}, FrameWhenToSpawn: {1}", frame.Number, next);
}

// Compares for equality, so a planned frame that passes unchecked is never made up for. Update
// therefore has to move the plan along while it skips this check.
static bool CheckSpawnItem(const Frame& frame, const ItemConfiguration& configuration) {
    return !frame.RuntimeConfig().GameConfig.EnabledItems.empty() &&
           frame.Number >= configuration.InitialFrameToStart &&
           frame.Number == frame.Global().ItemData.FrameNextItemSpawn;
}

static void CreateItem(Frame& frame, const ItemConfiguration& configuration) {
    const ItemSpec* spec = configuration.GetItemToSpawn(frame);
    Item* item = spec ? frame.CreateItem() : nullptr;
    if (!item) return;
    item->Fields.ItemSpec_ = spec;
    item->Fields.State = ItemState::Idle;
    // The item gets its own copy, since its timers and its executions are counted down in place.
    item->Fields.DestroyConditions = spec->DestroyConditions;
    item->Fields.DestroyFramesLeft = spec->DestroyDelayInFrames;
    item->Template.Asset = SimAssetDB::Find<SimTemplateAsset>(spec->Template);
    item->DynamicBody.Initialise(spec->ShapeConfig.Physics, 1);
    item->Transform2D.Position =
        GetRandomElement(frame, frame.RuntimeConfig().MapConfig->ItemSpawnPoints->Points).Position;
}

static void UpdateItem(Frame& frame, const ItemConfiguration& configuration, Item& item) {
    ItemFields& fields = item.Fields;
    Character* character = frame.GetCharacter(fields.LinkedCharacter);
    // An item that nobody has touched has no link at all; one whose link leads to no character has
    // lost its owner and goes too.
    const bool ownerIsGone = !character && !fields.LinkedCharacter.IsNone();
    if (CheckDestroyItem(item) || ownerIsGone) {
        Destroy(frame, item);
        return;
    }
    // The speed is set anew rather than added up, so items fall evenly: a Gravity of 360 at 60
    // ticks a second gives about 6 downwards.
    if (item.DynamicBody.Enabled) item.DynamicBody.Velocity.Y = -(configuration.Gravity * frame.DeltaTime());
    if (character && UpdateTransformUsingCharacter(item)) item.Transform2D.Position = character->Transform2D.Position;
    // Comes before the item may fire itself below. ShootItem already takes one step of the delay,
    // and in the other order a new shot would lose two in one tick.
    if (character && fields.State != ItemState::Idle) CheckAndCreateAttack(frame, item, *character);
    UpdateTimer(frame, item);
    const bool firesItself =
        fields.ItemSpec()->Trigger == ItemTrigger::SelfExecuting && fields.State == ItemState::Activated;
    if (character && firesItself && CanExecute(frame, item)) Use(frame, item, *character);
}

void ItemSystem::OnInit(Frame& frame) {
    int32_t total = 0;
    for (const ItemSpecLink& link : frame.RuntimeConfig().GameConfig.EnabledItems)
        if (const ItemSpec* spec = link.Instance()) total += spec->SpawnChance;
    frame.Global().ItemData.TotalSpawnRate = total;
}

void ItemSystem::Update(Frame& frame) {
    const ItemConfiguration* configuration = frame.RuntimeConfig().ItemConfig.Instance();
    if (!configuration || !frame.Global().GameState.IsPlaying()) return;
    int32_t& next = frame.Global().ItemData.FrameNextItemSpawn;
    // A match whose players came late begins after that frame, and has items all the same.
    if (next == 0 && frame.Number >= configuration->InitialFrameToStart) CalculateNewSpawnFrame(frame, *configuration);
    if (frame.Global().FreezeFrameData.IsFreezing()) {
        // UpdateItem isn't reached in a freeze, so the items' timers and shot delays stand still
        // as well.
        for (Item& item : frame.GetAllItems()) item.DynamicBody.Velocity = {0, 0};
        // Keeps the distance to the spawn: planned for 900, it comes at 930 after 30 frozen ticks.
        // A 0 stays 0, as it means no plan.
        if (next > 0) next += 1;
        return;
    }
    for (Item& item : frame.GetAllItems()) UpdateItem(frame, *configuration, item);
    if (CheckSpawnItem(frame, *configuration)) {
        CreateItem(frame, *configuration);
        // Follows even when no item could be created, or the plan would stay on a frame that has
        // passed.
        CalculateNewSpawnFrame(frame, *configuration);
    }
}

void ItemSystem::OnTriggerDynamicCharacterItem(
    Frame& frame, Character& character, Item& item, SimDynamicCollisionInfo) {
    if (!CanPickUp(character, item)) return;
    frame.Events.CharacterCanPickupItem(character.EntityRef(), item.EntityRef());
    if (PeekRealPlayerInput(frame, character).NormalAttack.WasPressed())
        frame.Signals.OnItemPickup(item.EntityRef(), character.EntityRef());
}

void ItemSystem::OnItemPickup(Frame& frame, EntityRefItem itemRef, EntityRefCharacter characterRef) {
    Item* item = frame.GetItem(itemRef);
    Character* character = frame.GetCharacter(characterRef);
    if (!item || !character) return;
    character->CharacterInfo.RequestAnimState = RequestAnimState::ItemPickup;
    character->CharacterItemInfo.LinkedHoldingItem = itemRef;
    item->Fields.LinkedCharacter = characterRef;
    item->Fields.State = item->Fields.ItemSpec()->OnPickupState;
    // With the body off, UpdateItem no longer sets a falling speed; the position comes from the
    // character instead.
    item->DynamicBody.Enabled = false;
    // Just long enough that the press that picks the item up can't also fire it on the same tick.
    SetCooldown(frame, *item, 0.01_fp);
    frame.Events.ItemPickup(itemRef, characterRef);
}

void ItemSystem::OnItemDestroy(Frame& frame, Item& item) { RemoveCharacterReference(frame, item); }

}  // namespace vorlan::sim
