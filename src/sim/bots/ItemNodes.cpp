/*
 * Lets bots pick up items and use them. NearestItem makes the choice for both IsItemInRange and
 * FetchItem, and it is made afresh in each call, so a bot turns to another item as soon as that
 * one is nearer or the first is gone. HoldsGun and UseItemInHand deal with what is already in the
 * hand.
 */
#include "sim/bots/AIConfig.h"
#include "sim/bots/BotNodes.h"
#include "sim/bots/BotTargets.h"
#include "sim/combat/Items.h"
#include "sim/tuning/ItemSpec.h"

// Nodes that fetch what lies about, and use it.
namespace vorlan::sim {
namespace {

constexpr Fixed ArmsLength = 0.8_fp;

// On the bot's own floor, since nobody climbs for a bomb.
Item* NearestItem(Frame& frame, const Character& bot) {
    constexpr Fixed Level = 1;
    Item* nearest = nullptr;
    Fixed distance = 0;
    for (Item& item : frame.GetAllItems()) {
        const FixedVector2 way = item.Transform2D.Position - bot.Transform2D.Position;
        const Fixed length = FixedMath::Abs(way.X);
        // Only the horizontal way is compared, and of two equally far the first found stays. The
        // distance means nothing until there is a nearest item, hence the check for one.
        if (FixedMath::Abs(way.Y) > Level || !CanPickUp(bot, item) || (nearest && length >= distance)) continue;
        nearest = &item;
        distance = length;
    }
    return nearest;
}

struct IsItemInRange : HFSMDecision {
    AIParamFP Range = Fixed(5);

    bool Decide(Frame& frame, Character& bot) const override {
        // If the nearest is out of range, so are the others, and one look is enough.
        const Item* item = NearestItem(frame, bot);
        return item &&
               FixedMath::Abs(item->Transform2D.Position.X - bot.Transform2D.Position.X) <= Range.Resolve(frame, bot);
    }
};
VORLAN_DESCRIBE(IsItemInRange, (HFSMDecision), (Range))

}  // namespace

// A press would come a tick too late: by then it has begun a blow.
static void FetchItem(Frame& frame, Character& bot) {
    const Item* item = NearestItem(frame, bot);
    if (!item) return;
    const FixedVector2 place = item->Transform2D.Position;
    if (FixedMath::Abs(place.X - bot.Transform2D.Position.X) > ArmsLength) MoveToTarget(frame, bot, place, 0, 0, 100);
    else frame.Signals.OnItemPickup(item->EntityRef(), bot.EntityRef());
}

static bool HoldsGun(Frame& frame, Character& bot) {
    // Empty hands give no item and so false; any item triggered by input counts, whatever it is.
    const Item* item = frame.GetItem(bot.CharacterItemInfo.LinkedHoldingItem);
    return item && item->Fields.ItemSpec()->Trigger == ItemTrigger::Input;
}

// Doesn't look at the hand itself; HoldsGun tells whether what is there answers to a press.
static void UseItemInHand(Frame&, Character& bot) { bot.CharacterInfo.CharacterBotInfo.BotInput.NormalAttack = true; }

void RegisterItemNodes() {
    AddNode<IsItemInRange>("IsItemInRange");
    AddAction<FetchItem>("FetchItem");
    AddDecision<HoldsGun>("HoldsGun");
    AddAction<UseItemInHand>("UseItemInHand");
}

}  // namespace vorlan::sim
