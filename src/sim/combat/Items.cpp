/*
 * Holds the rules for a single item: who may take it, when it may be used, and when it is
 * finished. Item and character each store a link to the other, and the item counts as held only
 * while both agree; a placed item keeps its link to the owner but has left the hand. A use goes
 * through UseItem and Use to PlaceItem or ShootItem. A shot is first stored on the item with its
 * delay, and CheckAndCreateAttack turns it into an attack on a later call.
 */
#include "sim/combat/Items.h"

#include "base/Log.h"
#include "sim/character/CharacterStatus.h"
#include "sim/character/Holds.h"
#include "sim/combat/CharacterAttack.h"
#include "sim/frame/SimMethods.h"
#include "sim/tuning/AttackData.h"
#include "sim/tuning/ItemSpec.h"

namespace vorlan::sim {

// A placed item or one that fires by itself leaves its owner's animation and dodges alone.
static bool IsFiredByHand(const Frame& frame, const Item& item) {
    return item.Fields.ItemSpec()->Trigger == ItemTrigger::Input && IsHeldByCharacter(frame, item);
}

// Hands that hold a fighter or a ledge would have to let go before anything else could be asked of them.
static bool HasFreeHands(const Character& character) {
    return !character.CharacterItemInfo.IsHoldingItem() && !IsGrabbing(character) &&
           !CheckCharacterState(character, CharacterStateType::Hang);
}

bool CanPickUp(const Character& character, const Item& item) {
    const CharacterInfo& info = character.CharacterInfo;
    // A pending request blocks the pickup because OnItemPickup writes its own request over it.
    return item.Fields.State == ItemState::Idle && HasFreeHands(character) &&
           info.RequestAnimState == RequestAnimState::None && !info.IsInPrimary() && !character.CreatureInfo.IsCreature;
}

bool IsHeldByCharacter(const Frame& frame, const Item& item) {
    const Character* holder = frame.GetCharacter(item.Fields.LinkedCharacter);
    // The item's link alone isn't enough: a placed mine still names its owner, whose hand may be
    // empty or hold something else.
    return holder && holder->CharacterItemInfo.LinkedHoldingItem == EntityRefItem(item.EntityRef());
}

bool UpdateTransformUsingCharacter(const Item& item) {
    switch (item.Fields.State) {
        case ItemState::Hold:
            return true;
        case ItemState::Activated:
            return item.Fields.ItemSpec()->UseCharacterPosWhenActivated;
        case ItemState::Idle:
            break;
    }
    return false;
}

bool CanExecute(const Frame& frame, const Item& item) {
    // The frame stored by SetCooldown is itself usable: 30 frames of cooldown set on frame 600
    // allow a use on 630.
    return item.Fields.FrameAfterCooldown <= frame.Number && item.Fields.DestroyConditions.Executions > 0;
}

void SetCooldown(const Frame& frame, Item& item, Fixed seconds) {
    item.Fields.FrameAfterCooldown = frame.Number + SecondsToFrames(frame, seconds);
}

bool UseItem(Frame& frame, Character& character, ItemTrigger trigger) {
    Item* item = frame.GetItem(character.CharacterItemInfo.LinkedHoldingItem);
    if (!item) return false;
    const ItemSpec& spec = *item->Fields.ItemSpec();
    // Items to be placed accept any trigger, since a self-executing mine must still be put down by
    // a press.
    if (spec.Trigger != trigger && spec.Type != ItemType::Place) return false;
    if (CanExecute(frame, *item)) Use(frame, *item, character);
    return true;
}

void Use(Frame& frame, Item& item, Character& character) {
    const ItemSpec& spec = *item.Fields.ItemSpec();
    if (spec.Type == ItemType::Place) PlaceItem(frame, item, character);
    else ShootItem(frame, item, character);
    // Applies after placing as well, so a mine that fires by itself waits one cooldown between
    // being put down and its first shot.
    SetCooldown(frame, item, spec.Cooldown);
}

void PlaceItem(Frame& frame, Item& item, Character& character) {
    // The first use puts the item down and costs no execution; a use of the activated item is a
    // shot.
    if (item.Fields.State == ItemState::Activated) {
        ShootItem(frame, item, character);
        return;
    }
    character.CharacterInfo.RequestAnimState = RequestAnimState::ItemPlace;
    // Empties the hand but leaves LinkedCharacter, which later shots need for their owner and the
    // event below for its target.
    RemoveCharacterReference(frame, item);
    item.Fields.State = ItemState::Activated;
    item.Fields.FaceDir = character.CollisionInfo.faceDir;
    item.Transform2D.Position = character.Transform2D.Position;
    item.DynamicBody.Enabled = true;
    frame.Events.CharacterWeaponVisibility(item.Fields.LinkedCharacter, true);
}

void ShootItem(Frame& frame, Item& item, Character& character) {
    const ItemSpec& spec = *item.Fields.ItemSpec();
    item.Fields.State = ItemState::Activated;
    // Counted before the attack is looked up, so an item without attack data is used up too and
    // can be removed.
    item.Fields.DestroyConditions.Executions -= 1;
    const AttackData* attack = spec.AttackData.Instance();
    if (!attack) {
        LogWarning("Using a ShootingItem but there is no AttackData! GUID = {0}", spec.Guid);
        return;
    }
    if (IsFiredByHand(frame, item)) character.CharacterInfo.RequestAnimState = spec.OnExecuteRequestAnimState;
    item.Fields.ItemAttackSpawnData = {attack, attack->General.CreateOnFrame};
    // Takes the first step of the delay at once. With CreateOnFrame 3 it goes to 2 here, to 1 and
    // 0 on the next two ticks, and the attack appears on the third; with 0 it appears right away.
    CheckAndCreateAttack(frame, item, character);
}

void Drop(Frame& frame, Item& item) {
    Character* holder = frame.GetCharacter(item.Fields.LinkedCharacter);
    if (!holder || !IsHeldByCharacter(frame, item)) return;
    holder->CharacterItemInfo.LinkedHoldingItem = EntityRefItem::None();
    item.Fields.State = ItemState::Idle;
    item.Fields.ItemAttackSpawnData = {};  // or the next holder would fire it
    item.Transform2D.Position = holder->Transform2D.Position;
    item.DynamicBody.Enabled = true;
    frame.Events.CharacterWeaponVisibility(item.Fields.LinkedCharacter, true);
    frame.Events.ItemVisibilityChanged(item.EntityRef(), true);
    // Cleared last, because the events above still need to know who held the item.
    item.Fields.LinkedCharacter = EntityRefCharacter::None();
}

void CheckAndCreateAttack(Frame& frame, Item& item, Character& character) {
    ItemAttackSpawnData& waiting = item.Fields.ItemAttackSpawnData;
    if (!waiting.IsWaiting()) return;
    if (waiting.FramesLeftToSpawn >= 1) {
        waiting.FramesLeftToSpawn -= 1;
        return;
    }
    CreateAttack(frame, character, *waiting.LinkedAttack_.Asset(), item.Transform2D, item.Fields.FaceDir,
        IsFiredByHand(frame, item) ? AttackOrigin::Hand : AttackOrigin::Other);
    // Emptied after the attack is created, which reads from it; left filled, it would create
    // another on the next tick.
    waiting = {};
}

// An idle item ends with its idle time. Another one ends once its executions or its time are used
// up, no shot is waiting, and DestroyFramesLeft has run out: with 2 left, two calls return false
// and the third true. As it counts, call it once a tick.
bool CheckDestroyItem(Item& item) {
    const ItemDestroyConditions& left = item.Fields.DestroyConditions;
    if (item.Fields.State == ItemState::Idle) return left.TimeIdle <= 0;
    if (left.Executions != 0 && left.TimeAfterPickup > 0) return false;
    if (item.Fields.ItemAttackSpawnData.IsWaiting()) return false;
    if (item.Fields.DestroyFramesLeft < 1) return true;
    item.Fields.DestroyFramesLeft -= 1;
    return false;
}

void UpdateTimer(const Frame& frame, Item& item) {
    ItemDestroyConditions& left = item.Fields.DestroyConditions;
    (item.Fields.State == ItemState::Idle ? left.TimeIdle : left.TimeAfterPickup) -= frame.DeltaTime();
}

void Destroy(Frame& frame, Item& item) {
    if (IsHeldByCharacter(frame, item)) frame.Events.CharacterWeaponVisibility(item.Fields.LinkedCharacter, true);
    frame.DestroyItem(&item);
}

void RemoveCharacterReference(Frame& frame, const Item& item) {
    Character* character = frame.GetCharacter(item.Fields.LinkedCharacter);
    if (!character) return;
    EntityRefItem& held = character->CharacterItemInfo.LinkedHoldingItem;
    const Item* other = frame.GetItem(held);
    // The owner of a placed mine may have picked up another item since, and the end of the mine
    // mustn't take that from the hand.
    if (!other || other == &item) held = EntityRefItem::None();
}

}  // namespace vorlan::sim
