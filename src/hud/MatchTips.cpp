#include "hud/MatchTips.h"

#include "app/LocalizationManager.h"
#include "app/OptionalParts.h"
#include "app/Text.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/FrameTime.h"
#include "engine/platform/Preferences.h"
#include "match/flow/GameManager.h"
#include "sim/character/CharacterData.h"
#include "sim/combat/Items.h"
#include "sim/tuning/ItemSpec.h"

namespace vorlan {

VORLAN_COMPONENT(MatchTips, Component, (plate, tip), ())

static constexpr int TimesToTell = 2;  // of each kind

static int TimesKnown(const std::string& key) { return Preferences::Current().GetInt(key); }
static void Remember(const std::string& key) { Preferences::Current().SetInt(key, TimesKnown(key) + 1); }

static std::string TimesTakenKey(const sim::Item& item) { return "ItemsTaken-" + item.Fields.ItemSpec()->Guid; }

static std::string TextKey(const sim::Item& item) { return "match.items." + item.Fields.ItemSpec()->Guid; }

static std::string TextKey(const sim::Frame& frame, const sim::Character& fighter) {
    return "match.bars." + frame.GetPlayerConfig(fighter).Character;
}

static bool IsBeside(const sim::Character& player, const sim::Item& item) {
    constexpr float Reach = 1.3f;
    const auto isNear = [](sim::Fixed a, sim::Fixed b) { return std::abs((a - b).ToFloat()) < Reach; };
    const sim::FixedVector2 here = player.Transform2D.Position, there = item.Transform2D.Position;
    return isNear(here.X, there.X) && isNear(here.Y, there.Y);
}

ItemAtHand FindItemAtHand(const sim::Frame& frame, const sim::Character& player) {
    if (const sim::Item* held = frame.GetItem(player.CharacterItemInfo.LinkedHoldingItem))
        return {held->Fields.State == sim::ItemState::Hold ? held : nullptr, true};
    if (!player.CollisionInfo.below) return {};  // he only flies past
    for (const sim::Item& item : frame.GetAllItems())
        if (sim::CanPickUp(player, item) && IsBeside(player, item)) return {&item};
    return {};
}

// 1 when it is full. Whoever is transformed has none.
static float BarOf(const sim::Character& fighter) {
    const float full = fighter.Fields.CharacterData()->SpecialAbility.GatherValue.ToFloat();
    const sim::CharacterSpecialAbilityInfo& bar = fighter.CharacterInfo.SpecialAbilityInfo;
    return bar.Enabled && full > 0 ? bar.Value.ToFloat() / full : 0;
}

std::vector<std::string> WhatIsToSee(const sim::Frame& frame, const sim::Character& player) {
    std::vector<std::string> keys;
    const sim::AbstractGameType* rules = frame.Global().GameState.GameType();
    if (!frame.RuntimeConfig().GameConfig.InfiniteMode)
        keys.push_back(Format("match.goals.{0}", {EnumName(rules->GetGameType())}));
    for (const sim::Item& item : frame.GetAllItems())
        if (item.Fields.State == sim::ItemState::Idle) keys.push_back(TextKey(item) + ".seen");
    for (const sim::Character& fighter : frame.GetAllCharacters()) {
        if (BarOf(fighter) > 0.25f) keys.push_back(TextKey(frame, fighter) + ".fills");
        if (BarOf(fighter) >= 1 && &fighter != &player) keys.push_back(TextKey(frame, fighter) + ".full");
    }
    return keys;
}

void MatchTips::OnCreate() {
    pickup = sim::EventItemPickup::OnRaised.Add([this](const sim::EventItemPickup& event) { OnPickup(event); });
}

void MatchTips::OnPickup(const sim::EventItemPickup& event) {
    const sim::Character* player = GameManager::SimRunning() ? GameManager::GetLocalPlayer() : nullptr;
    const sim::Item* item = player ? GameManager::CurrentFrame()->GetItem(event.Item) : nullptr;
    if (!item || player->EntityRef() != event.Character) return;
    Remember(TimesTakenKey(*item));
    secondsLeft = 0;  // he has done what it said
}

// With what he has at hand, or with his own full bar.
MatchTips::Advice MatchTips::WhatToDo(const sim::Frame& frame, const sim::Character& player) {
    const std::string useKey = TextKey(frame, player) + ".use";
    const bool wasCharged = std::exchange(isCharged, BarOf(player) >= 1);
    if (wasCharged && !isCharged) {
        Remember(useKey);
        secondsLeft = 0;
    }
    const ItemAtHand found = FindItemAtHand(frame, player);
    const int timesToTell = found.isHeld ? TimesToTell : TimesToTell - 1;
    if (found.item && TimesKnown(TimesTakenKey(*found.item)) <= timesToTell)
        return {LocalizationManager::GetLocalizedValueWithPrefix(TextKey(*found.item), found.isHeld ? "use" : "take"),
            "NormalAttack"};
    if (isCharged && TimesKnown(useKey) < TimesToTell)
        return {LocalizationManager::GetLocalizedValue(useKey), "SpecialAttack"};
    return {};
}

void MatchTips::TellNews(const sim::Frame& frame, const sim::Character& player) {
    constexpr float TimeToRead = 3.5f;
    for (const std::string& key : WhatIsToSee(frame, player)) {
        if (!told.insert(key).second || TimesKnown(key) >= TimesToTell) continue;
        Remember(key);
        secondsLeft = TimeToRead;
        return plate->Show(LocalizationManager::GetLocalizedValue(key), "");
    }
}

void MatchTips::OnFrame() {
    constexpr float TimeToRead = 1.5f;
    const sim::Frame* frame = GameManager::SimRunning() ? GameManager::CurrentFrame() : nullptr;
    const bool isLesson = frame && frame->RuntimeConfig().GameConfig.TutorialEnabled();
    const bool isMatch = frame && !isLesson && frame->Global().GameState.IsPlaying();
    const sim::Character* player = isMatch ? GameManager::GetLocalPlayer() : nullptr;
    if (!player) told.clear();
    const Advice advice = player ? WhatToDo(*frame, *player) : Advice{};
    secondsLeft = !player ? 0 : advice.text.empty() ? secondsLeft - Time().delta : TimeToRead;
    if (!advice.text.empty()) plate->Show(advice.text, advice.action);
    else if (player && secondsLeft <= 0 && !tip->IsActive()) TellNews(*frame, *player);
    SetShown(plate, secondsLeft > 0 && !tip->IsActive());
}

}  // namespace vorlan
