/*
 * Works out a fighter's attributes, powers and perks from his level, stars and claimed talents,
 * and draws talents for bots. `Grow` adds the points of level, stars and talents, then goes
 * through the talents again for what complete ones bring. `GrowBot` takes the same path after
 * `DrawTalents` has spent the bot's tokens, so bots and players grow by the same rules. The one
 * state that changes outside the results is the caller's random generator, so the order of draws
 * matters.
 */
#include "sim/frame/FighterGrowth.h"

#include "base/Log.h"
#include "sim/tuning/PlayerModifierConfiguration.h"

#include <algorithm>
#include <array>

namespace vorlan::sim {

// Both ends are possible.
static size_t Draw(size_t last, std::mt19937& random) { return std::uniform_int_distribution<size_t>(0, last)(random); }

TalentTreeGroupType TalentSteps::Group() const {
    // A talent without any entries falls through to Defence, so None is never returned.
    if (!AgilityUpgrades.empty()) return TalentTreeGroupType::Agility;
    return AttackUpgrades.empty() ? TalentTreeGroupType::Defence : TalentTreeGroupType::Attack;
}

int TalentSteps::TokensRequired() const {
    return int(AgilityUpgrades.size() + AttackUpgrades.size() + DefenceUpgrades.size());
}

template <class Set>
static Set SumOfFirst(const std::vector<Set>& steps, int count) {
    Set sum{};
    // A count beyond the list is capped, and zero or less gives an empty sum: 9 steps of a talent
    // with 3 add up 3.
    for (int i = 0; i < std::min(count, int(steps.size())); ++i) sum = sum + steps[size_t(i)];
    return sum;
}

PlayerAttributes TalentSteps::GetCurrentUpgrades(int totalUnlockedCount) const {
    return {.Attack = SumOfFirst(AttackUpgrades, totalUnlockedCount),
        .Defence = SumOfFirst(DefenceUpgrades, totalUnlockedCount),
        .Agility = SumOfFirst(AgilityUpgrades, totalUnlockedCount)};
}

// Step by step, since sums of rounded numbers depend on their order.
static PlayerAttributes AddTimes(PlayerAttributes sum, const PlayerAttributes& step, int times) {
    for (int i = 0; i < times; ++i) sum = sum + step;
    return sum;
}

PlayerAttributes FighterGrowth::PointsOfLevel(int level, int stars) const {
    // Levels and stars count from zero: level 50 with a quarter point each adds 12.5 to `Base`.
    return AddTimes(Base, EachLevel, level) + AddTimes({}, EachStar, stars);
}

PlayerAttributes FighterGrowth::PointsOfTalents(const std::vector<ClaimedTalent>& claimed) const {
    PlayerAttributes sum{};
    for (const auto& [guid, steps] : claimed) {
        const auto talent = std::ranges::find(Talents, guid, &Talent::Guid);
        // An unknown claim is logged and adds nothing, while the others still count.
        if (talent != Talents.end()) sum = sum + talent->GetCurrentUpgrades(steps);
        else LogError("Claimed node {0} not found for Character {1}", guid, Character);
    }
    return sum;
}

PlayerConfig FighterGrowth::Grow(
    PlayerConfig config, int level, int stars, const std::vector<ClaimedTalent>& claimed) const {
    config.CharacterLevel = level;
    config.CharacterStars = stars;
    config.Attributes = PointsOfLevel(level, stars) + PointsOfTalents(claimed);
    // Emptied first, since powers are raised by maximum and perks are appended below. A
    // configuration that has grown before would otherwise keep its old ones.
    config.Empowerments = {};
    config.Modifiers.clear();
    for (const Talent& talent : Talents) {
        const auto claim = std::ranges::find(claimed, talent.Guid, &ClaimedTalent::Guid);
        // Points come with each step, but the power and perks need the full number of steps.
        if (claim == claimed.end() || claim->Steps != talent.TokensRequired()) continue;
        int32_t& power = talent.Group() == TalentTreeGroupType::Attack    ? config.Empowerments.Attack
                         : talent.Group() == TalentTreeGroupType::Defence ? config.Empowerments.Defence
                                                                          : config.Empowerments.Agility;
        // Powers of one group don't add up: talents with 1 and 3 give 3.
        power = std::max(power, talent.Power);
        std::ranges::copy_if(talent.Perks, std::back_inserter(config.Modifiers),
            [](const auto& perk) { return perk.Instance() != nullptr; });
    }
    return config;
}

std::vector<ClaimedTalent> FighterGrowth::DrawTalents(int tokens, int powers, std::mt19937& random) const {
    std::vector<const Talent*> left;
    for (const Talent& talent : Talents) left.push_back(&talent);
    std::vector<ClaimedTalent> claimed;
    const auto claim = [&](std::vector<const Talent*>::iterator talent) {
        // The last talent may be paid in part: with 4 tokens and talents of 3 steps, the first
        // gets 3 and the second 1.
        const int steps = std::min(tokens, (*talent)->TokensRequired());
        claimed.push_back({(*talent)->Guid, steps});
        tokens -= steps;
        // Taking it out of `left` keeps a talent from being claimed twice and lets the loop below
        // end. The iterator is invalid from here on.
        left.erase(talent);
    };
    for (; powers > 0; --powers) {
        using enum TalentTreeGroupType;
        constexpr std::array Groups = {None, Agility, Attack, Defence};
        // Each group has one chance in four. None matches no talent, so that draw is a sure miss.
        const TalentTreeGroupType group = Groups[Draw(Groups.size() - 1, random)];
        // Within a group, powers are claimed in the order of `Talents`.
        const auto power = std::ranges::find_if(
            left, [=](const Talent* talent) { return talent->Power > 0 && talent->Group() == group; });
        if (power != left.end()) claim(power);
    }
    while (!left.empty() && tokens > 0) claim(left.begin() + ptrdiff_t(Draw(left.size() - 1, random)));
    return claimed;
}

PlayerConfig FighterGrowth::GrowBot(PlayerConfig config, int level, int powers, std::mt19937& random) const {
    const int stars = StarsOfBot(level);
    // A bot of level 25 has 2 stars and so 27 tokens.
    return Grow(std::move(config), level, stars, DrawTalents(level + stars, powers, random));
}

}  // namespace vorlan::sim
