/*
 * Finds the item that the local player holds or stands beside and puts a line about it on a plate.
 * Each frame of the fight looks for the item afresh, and its text is chosen by how often he has
 * taken one of that kind. The pickup event raises that count, which is kept in the preferences
 * under the Guid of the item's spec, so that all items of a kind share it.
 */
#include "hud/ItemTips.h"

#include "app/LocalizationManager.h"
#include "app/OptionalParts.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/FrameTime.h"
#include "engine/platform/Preferences.h"
#include "match/flow/GameManager.h"
#include "sim/combat/Items.h"
#include "sim/tuning/ItemSpec.h"

namespace vorlan {

VORLAN_COMPONENT(ItemTips, Component, (plate, tip), ())

static constexpr int TimesToTell = 2;  // of each kind

static std::string TimesTakenKey(const sim::Item& item) { return "ItemsTaken-" + item.Fields.ItemSpec()->Guid; }

static int TimesTaken(const sim::Item& item) { return Preferences::Current().GetInt(TimesTakenKey(item)); }

// The reach is a square and not a circle: an item 1.2 away on both axes is still beside him, one
// 1.4 away on a single axis is not.
static bool IsBeside(const sim::Character& player, const sim::Item& item) {
    constexpr float Reach = 1.3f;
    const auto isNear = [](sim::Fixed a, sim::Fixed b) { return std::abs((a - b).ToFloat()) < Reach; };
    const sim::FixedVector2 here = player.Transform2D.Position, there = item.Transform2D.Position;
    return isNear(here.X, there.X) && isNear(here.Y, there.Y);
}

ItemAtHand FindItemAtHand(const sim::Frame& frame, const sim::Character& player) {
    // Whoever has an item linked is told of no other, even when his own is past the Hold state and
    // there is nothing to say about it.
    if (const sim::Item* held = frame.GetItem(player.CharacterItemInfo.LinkedHoldingItem))
        return {held->Fields.State == sim::ItemState::Hold ? held : nullptr, true};
    if (!player.CollisionInfo.below) return {};  // he only flies past
    for (const sim::Item& item : frame.GetAllItems())
        if (sim::CanPickUp(player, item) && IsBeside(player, item)) return {&item};
    return {};
}

static std::string TextFor(const ItemAtHand& found) {
    // Taking raises the count before the item is held. So "take" is told at counts 0 and 1, "use"
    // at 1 and 2, which makes two times for each.
    const int timesToTell = found.isHeld ? TimesToTell : TimesToTell - 1;
    if (!found.item || TimesTaken(*found.item) > timesToTell) return "";
    return LocalizationManager::GetLocalizedValueWithPrefix(
        "match.items." + found.item->Fields.ItemSpec()->Guid, found.isHeld ? "use" : "take");
}

void ItemTips::OnCreate() {
    pickup = sim::EventItemPickup::OnRaised.Add([this](const sim::EventItemPickup& event) { OnPickup(event); });
}

void ItemTips::OnPickup(const sim::EventItemPickup& event) {
    const sim::Character* player = GameManager::SimRunning() ? GameManager::GetLocalPlayer() : nullptr;
    const sim::Item* item = player ? GameManager::CurrentFrame()->GetItem(event.Item) : nullptr;
    // The event comes for every fighter, but only the local player's own pickups count.
    if (!item || player->EntityRef() != event.Character) return;
    Preferences::Current().SetInt(TimesTakenKey(*item), TimesTaken(*item) + 1);
    secondsLeft = 0;  // he has done what it said
}

void ItemTips::OnFrame() {
    constexpr float TimeToRead = 1.5f;
    const sim::Frame* frame = GameManager::SimRunning() ? GameManager::CurrentFrame() : nullptr;
    const bool isFighting = frame && frame->Global().GameState.Phase == sim::GamePhase::Gameplay;
    const sim::Character* player = isFighting ? GameManager::GetLocalPlayer() : nullptr;
    const std::string text = player ? TextFor(FindItemAtHand(*frame, *player)) : "";
    // Text refills the time. Without it the last line stays up for 1.5 seconds more, and without a
    // player or a fight it goes at once.
    secondsLeft = !player ? 0 : text.empty() ? secondsLeft - Time().delta : TimeToRead;
    SetShown(plate, secondsLeft > 0 && !tip->IsActive());
    if (!text.empty()) plate->Show(text, "NormalAttack");
}

}  // namespace vorlan
