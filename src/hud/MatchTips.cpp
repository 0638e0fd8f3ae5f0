/*
 * Chooses and times the short texts that teach the local player during a match. OnFrame finds the
 * player and lets Speak weigh three things in turn: advice on what he can do right now, an item he
 * has just missed, and news that TellNews picks from WhatIsToSee. They share one clock,
 * secondsLeft: above zero a text still stands, below zero it measures the silence since. Counts in
 * Preferences limit how often a key is told, while the set told stops TellNews from repeating one
 * within a match. EndNews judges from the clock whether news was read, so it has to run before a
 * new text sets the clock.
 */
#include "hud/MatchTips.h"

#include "app/LocalizationManager.h"
#include "app/Numbers.h"
#include "app/OptionalParts.h"
#include "app/Text.h"
#include "engine/drawing/Camera.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/FrameTime.h"
#include "engine/platform/Preferences.h"
#include "hud/GivesWay.h"
#include "match/flow/GameManager.h"
#include "match/view/ItemEventHandler.h"
#include "match/view/SimToView.h"
#include "sim/character/CharacterData.h"
#include "sim/character/CharacterStatus.h"
#include "sim/character/EdgeGrabs.h"
#include "sim/character/Holds.h"
#include "sim/combat/Items.h"
#include "sim/frame/PlayerInput.h"
#include "sim/kernel/SimPhysics2D.h"
#include "sim/tuning/AttackData.h"
#include "sim/tuning/CharacterStateData.h"
#include "sim/tuning/ItemSpec.h"

#include <cmath>

namespace vorlan {

VORLAN_COMPONENT(MatchTips, Component, (plate, hints, pointer), ())

static constexpr int TimesToTell = 2;  // of each kind

static int TimesKnown(const std::string& key) { return Preferences::Current().GetInt(key); }
static void Remember(const std::string& key) { Preferences::Current().SetInt(key, TimesKnown(key) + 1); }

// Counts pick-ups for a kind of item, as the key comes from its spec and not from the single item.
// Readings of the ".seen" news are counted apart, under the text's own key.
static std::string TimesTakenKey(const sim::Item& item) { return "ItemsTaken-" + item.Fields.ItemSpec()->Guid; }

static std::string TextKey(const sim::Item& item) { return "match.items." + item.Fields.ItemSpec()->Guid; }

static std::string TextKey(const sim::Frame& frame, const sim::Character& fighter) {
    return "match.bars." + frame.GetPlayerConfig(fighter).Character;
}

static bool Touches(const sim::Character& player, const sim::Item& item, sim::FixedVector2 way = {}) {
    return sim::SimPhysics2D::Overlap(
        player.Transform2D.Position + way, player.DynamicBody.Shape, item.Transform2D.Position, item.DynamicBody.Shape);
}

// A press finds it only there, and a moment later.
static bool IsAt(const sim::Character& player, const sim::Item& item) {
    // Looks 0.15 seconds ahead, sideways only: at a speed of 10 he must still touch the item 1.5
    // units further on. A fast runner thus gets no advice that he could not follow in time.
    const sim::Fixed secondsToPress = sim::Fixed::FromFloat(0.15f);
    const sim::FixedVector2 way{player.CharacterInfo.GeneralInfo.Velocity.X * secondsToPress, 0};
    return Touches(player, item) && Touches(player, item, way);
}

ItemAtHand FindItemAtHand(const sim::Frame& frame, const sim::Character& player) {
    // A linked item settles the answer even when it is not in the Hold state. Then the item is
    // null but isHeld is true, and no other item on the ground is suggested.
    if (const sim::Item* held = frame.GetItem(player.CharacterItemInfo.LinkedHoldingItem))
        return {held->Fields.State == sim::ItemState::Hold ? held : nullptr, true};
    if (!player.CollisionInfo.below) return {};  // he only flies past
    for (const sim::Item& item : frame.GetAllItems())
        if (sim::CanPickUp(player, item) && IsAt(player, item)) return {&item};
    return {};
}

// 1 when it is full. Whoever is transformed has none.
static float BarOf(const sim::Character& fighter) {
    // A fighter whose GatherValue is zero counts as empty, which also keeps the division from
    // running on zero.
    const float full = fighter.Fields.CharacterData()->SpecialAbility.GatherValue.ToFloat();
    const sim::CharacterSpecialAbilityInfo& bar = fighter.CharacterInfo.SpecialAbilityInfo;
    return bar.Enabled && full > 0 ? bar.Value.ToFloat() / full : 0;
}

// A heart helps only whoever is hurt.
static bool HelpsNow(const sim::Character& player, const sim::Item& item) {
    // Items without attack data, or whose attack does not heal, pass at any damage. Only a healing
    // one needs TotalDamage above zero.
    const sim::AttackData* blow = item.Fields.ItemSpec()->AttackData.Instance();
    return !blow || !blow->IsHeal() || player.CharacterInfo.GeneralInfo.TotalDamage > 0;
}

static bool CanBeFetched(const sim::Item& item) {
    constexpr float SecondsToGetThere = 4;
    const sim::ItemFields& fields = item.Fields;
    // An idle item with exactly 4 in TimeIdle is already left out, so nobody is sent after one
    // that may be gone before he arrives.
    return fields.State == sim::ItemState::Idle && fields.DestroyConditions.TimeIdle.ToFloat() > SecondsToGetThere;
}

static MatchNews NewsOf(const sim::Item& item) {
    // Keeps a reference and not a pointer, since the item can vanish while its news stands. It is
    // looked up anew in each frame, and null ends the news.
    return {TextKey(item) + ".seen", sim::EntityRefItem(item.EntityRef()), "NormalAttack"};
}

// The moves that nobody finds by himself.
static constexpr const char *OtherSpecials = "match.moves.specials", *Dodge = "match.moves.dodge",
                            *Grab = "match.moves.grab";

static MatchNews NewsOfMove(const char* key, const char* action) {
    constexpr float TimeToTry = 5;  // what he has just read
    // TellNews holds this back until secondsLeft has sunk to -5, so a move is explained only after
    // five quiet seconds.
    return {.key = key, .action = action, .silence = TimeToTry};
}

static bool IsInSpecial(const sim::Character& fighter) {
    const sim::CharacterStateData* move = fighter.CharacterState.CurrentState();
    return move && move->IsSpecialAttack();
}

static bool CanGrab(const sim::Frame& frame, const sim::Character& player) {
    constexpr float Reach = 1.7f, Height = 1;
    if (!player.CollisionInfo.below || player.CharacterItemInfo.IsHoldingItem()) return false;
    for (const sim::Character& other : frame.GetAllCharacters()) {
        // The player himself is passed over here too, as he shares his own team.
        if (other.Fields.TeamId == player.Fields.TeamId || other.CharacterInfo.GeneralInfo.IsDead) continue;
        const sim::FixedVector2 way = other.Transform2D.Position - player.Transform2D.Position;
        if (std::abs(way.X.ToFloat()) < Reach && std::abs(way.Y.ToFloat()) < Height) return true;
    }
    return false;
}

// The order is the priority, because TellNews tells the first entry that passes its tests: the
// goal, then items, then each fighter's bar and creature, and the moves last.
std::vector<MatchNews> WhatIsToSee(const sim::Frame& frame, const sim::Character& player) {
    std::vector<MatchNews> news;
    const sim::AbstractGameType* rules = frame.Global().GameState.GameType();
    if (!frame.RuntimeConfig().GameConfig.InfiniteMode)
        news.push_back({Format("match.goals.{0}", {EnumName(rules->GetGameType())})});
    for (const sim::Item& item : frame.GetAllItems())
        if (CanBeFetched(item) && HelpsNow(player, item)) news.push_back(NewsOf(item));
    for (const sim::Character& fighter : frame.GetAllCharacters()) {
        // The bar must be above a quarter: 30 of 120 gives 0.25 and is not yet news. A full bar
        // adds both entries, with ".fills" first. The player's own full bar is left out of the
        // second, since WhatToDo advises him on it.
        if (BarOf(fighter) > 0.25f) news.push_back({TextKey(frame, fighter) + ".fills"});
        if (BarOf(fighter) >= 1 && &fighter != &player) news.push_back({TextKey(frame, fighter) + ".full"});
        if (fighter.CreatureInfo.IsCreature && fighter.Fields.TeamId != player.Fields.TeamId)
            news.push_back({"match.creatures." + fighter.Fields.CharacterData()->Guid});
    }
    if (IsInSpecial(player)) news.push_back(NewsOfMove(OtherSpecials, "SpecialAttack"));
    if (sim::IsBlocking(player)) news.push_back(NewsOfMove(Dodge, "Defend"));
    if (CanGrab(frame, player)) news.push_back(NewsOfMove(Grab, "Grab"));
    return news;
}

struct PartOfScreen {
    glm::vec2 low, high;
};
// In viewport units. News of an item begins only inside the narrower part but goes on until the
// item leaves the whole screen, so an item near the border does not switch its text on and off. At
// (0.05, 0.5) no news would start, yet news already told stays.
static constexpr PartOfScreen WholeScreen{{0, 0}, {1, 1}}, BetweenSigns{{0.08f, 0.3f}, {0.92f, 0.8f}};

static bool IsSeen(const sim::Item& item, const PartOfScreen& part) {
    const Camera* camera = Camera::Main();
    if (!camera) return false;
    const glm::vec2 place = camera->WorldToViewport(PositionOf(item.Transform2D));
    // Clamping leaves a point unchanged only when it lies inside the part, borders included.
    return glm::clamp(place, part.low, part.high) == place;
}

// Both handlers run when their events are raised and not from OnFrame. They pass their result on
// through secondsLeft, which the next Speak reads.
void MatchTips::OnCreate() {
    pickup = sim::EventItemPickup::OnRaised.Add([this](const sim::EventItemPickup& event) { OnPickup(event); });
    healing = sim::EventCharacterPercentageChange::OnRaised.Add(
        [this](const sim::EventCharacterPercentageChange& event) { OnHealing(event); });
}

void MatchTips::OnDestroy() {
    // PointTo makes the arrow as an object of its own, so it is taken down here along with the
    // tips.
    if (arrow) Destroy(arrow.Get());
}

void MatchTips::OnPickup(const sim::EventItemPickup& event) {
    const sim::Character* player = GameManager::GetLocalPlayer();
    const sim::Item* item = player ? GameManager::CurrentFrame()->GetItem(event.Item) : nullptr;
    // The item is null whenever the player is, so this first test also guards the use of player
    // after it.
    if (!item || player->EntityRef() != event.Character) return;
    Remember(TimesTakenKey(*item));
    // With the clock at zero, the next EndNews also counts any standing news as read.
    secondsLeft = 0;  // he has done what it said
}

// By an item that he has taken.
void MatchTips::OnHealing(const sim::EventCharacterPercentageChange& event) {
    constexpr float TimeToRead = 2;
    const sim::Character* player = GameManager::GetLocalPlayer();
    if (!event.IsHeal || !player || player->EntityRef() != event.Character) return;
    const sim::Item* item = GameManager::CurrentFrame()->GetItem(player->CharacterItemInfo.LinkedHoldingItem);
    // A heal can be worth more than there was to mend: with 12 damage and a heal of 30, only 12
    // goes into WholeDamage. The damage is what the last OnFrame stored, because the player's own
    // value may already be lowered by now.
    const int healed = WholeDamage(std::min(damage, event.Value.ToFloat()));
    if (!item || healed == 0 || TimesKnown(TimesTakenKey(*item)) > TimesToTell) return;
    // Has to come before the new time is set, or the old news would be judged by the clock of this
    // text. It also empties news, so OnFrame asks for the plate with the urgency AtHand.
    EndNews();
    secondsLeft = TimeToRead;
    plate->Show(LocalizationManager::FormatLocalizedValue("match.healed", {std::to_string(healed)}), "");
}

// With what he has at hand, or with his own full bar.
MatchTips::Advice MatchTips::WhatToDo(const sim::Frame& frame, const sim::Character& player) {
    const std::string useKey = TextKey(frame, player) + ".use";
    // Updated before any return below, so that the bar's fall from full is noticed even while an
    // item's advice is showing. That fall counts as one use of the special.
    const bool wasCharged = std::exchange(isCharged, BarOf(player) >= 1);
    if (wasCharged && !isCharged) {
        Remember(useKey);
        secondsLeft = 0;
    }
    const ItemAtHand found = FindItemAtHand(frame, player);
    // The count rises at the pick-up, so a held item is allowed one more. "Take" shows at counts 0
    // and 1, and "use" at 1 and 2: both are told for the first two items of a kind, and the third
    // passes in silence.
    const int timesToTell = found.isHeld ? TimesToTell : TimesToTell - 1;
    if (found.item && HelpsNow(player, *found.item) && TimesKnown(TimesTakenKey(*found.item)) <= timesToTell)
        return {LocalizationManager::GetLocalizedValueWithPrefix(TextKey(*found.item), found.isHeld ? "use" : "take"),
            "NormalAttack"};
    if (isCharged && TimesKnown(useKey) < TimesToTell)
        return {LocalizationManager::GetLocalizedValue(useKey), "SpecialAttack"};
    return {};
}

static constexpr float TimeToReadNews = 3.5f;

void MatchTips::Tell(const MatchNews& next) {
    // A copy is needed, since TellNews passes an entry of a list that is gone once it returns.
    news = next;
    secondsLeft = TimeToReadNews;
    plate->Show(LocalizationManager::GetLocalizedValue(next.key), next.action);
}

// Whoever has just run or jumped through an item had no time to read what to press there.
const sim::Item* MatchTips::FindMissed(const sim::Frame& frame, const sim::Character& player) {
    // Compares two calls: touched takes what he touches now, while before is what he touched last
    // time. The item is missed only if he now touches no other untried item, holds nothing, and it
    // still lies there to be fetched.
    const sim::Item* before = frame.GetItem(std::exchange(touched, sim::EntityRefItem::None()));
    for (const sim::Item& item : frame.GetAllItems())
        if (CanBeFetched(item) && HelpsNow(player, item) && Touches(player, item) &&
            TimesKnown(TimesTakenKey(item)) == 0)
            touched = sim::EntityRefItem(item.EntityRef());
    const bool canTake = before && CanBeFetched(*before) && !player.CharacterItemInfo.IsHoldingItem();
    return canTake && touched.IsNone() ? before : nullptr;
}

// Whoever has read of a move and does it knows it.
static void NoticeMove(const char* key, bool isDone) {
    // Jumps straight to the limit, so TellNews drops the move for good. Done at a count of 0 it
    // changes nothing, and the text will still be told.
    if (isDone && TimesKnown(key) > 0) Preferences::Current().SetInt(key, TimesToTell);
}

void MatchTips::NoticeMoves(const sim::Frame& frame, const sim::Character& player) {
    const bool wasInSpecial = std::exchange(isInSpecial, IsInSpecial(player));
    const sim::FixedVector2 way = sim::GetInput(frame, player).Directional;
    // A special pressed with no direction is not one of the others. (1, 0) and (0, -1) count, but
    // (0, 0) and (1, 0.5) do not. Only the first frame of the special is judged, so turning the
    // stick later in it has no effect.
    const bool isOther = way.Y < 0 || (way.Y == 0 && way.X != 0);
    NoticeMove(OtherSpecials, isInSpecial && !wasInSpecial && isOther);
    const sim::CharacterStateData* move = player.CharacterState.CurrentState();
    NoticeMove(Dodge, move && move->IsGroundDodge());
    NoticeMove(Grab, sim::IsGrabbing(player));
}

void MatchTips::TellNews(const sim::Frame& frame, const sim::Character& player) {
    for (const MatchNews& each : WhatIsToSee(frame, player)) {
        const sim::Item* item = frame.GetItem(each.item);
        if (told.contains(each.key) || TimesKnown(each.key) >= TimesToTell) continue;
        // The clock is negative in silence: at -3 three quiet seconds have passed, and news that
        // wants 5 must wait while later entries may still be told.
        if (each.silence > -secondsLeft) continue;
        // News of an item is of no use once he stands at it, as WhatToDo speaks for items at hand.
        if (item && (IsAt(player, *item) || !IsSeen(*item, BetweenSigns))) continue;
        if (LocalizationManager::GetLocalizedValue(each.key).empty()) continue;  // most creatures speak for themselves
        return Tell(each);
    }
}

// What nobody had the time to read will be told again.
void MatchTips::EndNews() {
    // Read means that more than half of its 3.5 seconds have run. Cut off with 2 seconds left, it
    // is not counted and can come again; with 1.5 left, it is counted both for this match and in
    // Preferences.
    if (!news.key.empty() && secondsLeft < TimeToReadNews / 2) {
        told.insert(news.key);
        Remember(news.key);
    }
    news = {};
}

void MatchTips::PointTo(const sim::Item* item) {
    // Made only when there is something to point at, then moved along with the item in every frame
    // until there is none.
    if (item && !arrow) arrow = &Instantiate(*pointer->object);
    if (item) arrow->transform.SetPosition(ItemEventHandler::ShownPlaceOf(*item));
    else if (arrow) Destroy(arrow.Get());
    plate->Object().GetComponent<GivesWay>()->subject = item ? arrow : nullptr;
    SetShown(arrow, hints->IsShown(*plate));
}

// The player's own in a match; lessons have their own teacher.
static const sim::Character* FindFighter(const sim::Frame& frame) {
    const bool isLesson = frame.RuntimeConfig().GameConfig.TutorialEnabled();
    return !isLesson && frame.Global().GameState.IsPlaying() ? GameManager::GetLocalPlayer() : nullptr;
}

static bool CanAct(const sim::Frame& frame, const sim::Character& fighter) {
    // In the air he still gets tips as long as he is not over the edge. Beyond it OnFrame calls
    // Hush, and the silence is measured from zero again.
    const bool isSafe = fighter.CollisionInfo.below || !sim::IsOverTheEdge(frame, fighter.Transform2D.Position);
    return isSafe && !fighter.CharacterInfo.GeneralInfo.IsDead;
}

bool MatchTips::IsNewsOver(const sim::Frame& frame) const {
    // News about goals, bars, creatures and moves has no item, so only its time or another text
    // ends it.
    if (news.item.IsNone()) return false;
    const sim::Item* item = frame.GetItem(news.item);
    const bool wasMissed = news.urgency == Urgency::AtHand;  // he reads on while he runs out of its sight
    return !item || !CanBeFetched(*item) || (!wasMissed && !IsSeen(*item, WholeScreen));
}

void MatchTips::Hush() {
    // Before the clock is cleared, since at zero even news that had just appeared would pass for
    // read.
    EndNews();
    secondsLeft = 0;
}

void MatchTips::Speak(const sim::Frame& frame, const sim::Character& player) {
    constexpr float TimeToRead = 1.5f;
    NoticeMoves(frame, player);
    // Called before the advice is looked at, because it must follow what he touches in every
    // frame, even one that returns early.
    const sim::Item* missed = FindMissed(frame, player);
    const Advice advice = WhatToDo(frame, player);
    if (!advice.text.empty() || IsNewsOver(frame)) Hush();
    if (!advice.text.empty()) {
        // Set afresh while the advice holds, so the text stays 1.5 seconds after its cause is
        // gone.
        secondsLeft = TimeToRead;
        return plate->Show(advice.text, advice.action);
    }
    if (missed) {
        EndNews();
        Tell(NewsOf(*missed));
        // After Tell, which replaces the whole of news and its urgency with it.
        news.urgency = Urgency::AtHand;
        return;
    }
    // News loses time only while its plate is really shown, so waiting behind other hints does not
    // use it up. Advice, the healed text and silence have no news key and run on regardless.
    if (news.key.empty() || hints->IsShown(*plate)) secondsLeft -= Time().delta;
    if (secondsLeft > 0) return;
    EndNews();
    TellNews(frame, player);
}

void MatchTips::OnFrame() {
    const sim::Frame* frame = GameManager::CurrentFrame();
    const sim::Character* player = frame ? FindFighter(*frame) : nullptr;
    // Without a fighter, as in a lesson or when no match is being played, the set is emptied and
    // the next match may tell its news again, up to the limit in Preferences.
    if (!player) told.clear();
    damage = player ? player->CharacterInfo.GeneralInfo.TotalDamage.ToFloat() : 0;
    if (player && CanAct(*frame, *player)) Speak(*frame, *player);
    else Hush();
    if (secondsLeft > 0) hints->Ask(*plate, news.key.empty() ? Urgency::AtHand : news.urgency);
    // The arrow follows the plate: it is there only while news with an item is on show, and null
    // takes it away.
    PointTo(frame && hints->IsShown(*plate) ? frame->GetItem(news.item) : nullptr);
}

}  // namespace vorlan
