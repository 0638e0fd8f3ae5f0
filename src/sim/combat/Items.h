#pragma once

#include "sim/frame/Frame.h"

// What can be done with one item and with the hand that holds it.
namespace vorlan::sim {

enum class ItemTrigger : int32_t;

bool CanPickUp(const Character& character, const Item& item);  // when he touches it
bool IsHeldByCharacter(const Frame& frame, const Item& item);
bool UpdateTransformUsingCharacter(const Item& item);
bool CanExecute(const Frame& frame, const Item& item);
void SetCooldown(const Frame& frame, Item& item, Fixed seconds);

// The holder uses its item. False when the press isn't for the item; true as well while the item cools down.
bool UseItem(Frame& frame, Character& character, ItemTrigger trigger);

void Use(Frame& frame, Item& item, Character& character);
void PlaceItem(Frame& frame, Item& item, Character& character);
void ShootItem(Frame& frame, Item& item, Character& character);
void Drop(Frame& frame, Item& item);

// Creates the attack of a used item once its delay has run out.
void CheckAndCreateAttack(Frame& frame, Item& item, Character& character);

// Whether the item has had its time. Counts the frames down that an exhausted item stays.
bool CheckDestroyItem(Item& item);
void UpdateTimer(const Frame& frame, Item& item);
void Destroy(Frame& frame, Item& item);

// Empties the hand that holds the item. The item still knows who had it.
void RemoveCharacterReference(Frame& frame, const Item& item);

}  // namespace vorlan::sim
