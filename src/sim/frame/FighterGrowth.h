#pragma once

#include "sim/frame/PlayerConfig.h"
#include "sim/records/PlayerAttributeSums.h"
#include "sim/tuning/TalentTreeGroupType.h"

#include <random>

// What a fighter becomes as his player brings him on. Menus show it, the game takes it into matches, and the service works
// it out for everybody whom others meet.
namespace vorlan::sim {

// A talent is bought step by step, one token each, and every step adds its own points.
struct TalentSteps {
    std::string Guid;  // unique among a fighter's; what a player has claimed is stored under it
    // Only one of these has entries, and tells the talent's group.
    std::vector<PlayerAgilityAttributes> AgilityUpgrades;
    std::vector<PlayerAttackAttributes> AttackUpgrades;
    std::vector<PlayerDefenceAttributes> DefenceUpgrades;

    TalentTreeGroupType Group() const;
    int TokensRequired() const;
    PlayerAttributes GetCurrentUpgrades(int totalUnlockedCount) const;  // the sum of the first steps
};
VORLAN_DESCRIBE(TalentSteps, (), (Guid, AgilityUpgrades, AttackUpgrades, DefenceUpgrades))

struct Talent : TalentSteps {
    // What comes when all steps are claimed.
    int32_t Power = 0;  // the level that its group's power reaches, 0 for none
    std::vector<PlayerModifierConfigurationLink> Perks;
};
VORLAN_DESCRIBE(Talent, (TalentSteps), (Power, Perks))

struct ClaimedTalent {
    std::string Guid;
    int32_t Steps = 0;
};

struct FighterGrowth : SimAsset {
    std::string Character;  // a name of `Characters`
    std::string ItemId;     // under which accounts have him
    PlayerAttributes Base{};
    PlayerAttributes EachLevel = AllAttributes(Fixed(1) / 4);  // adds so much
    PlayerAttributes EachStar = AllAttributes(1);
    std::vector<Talent> Talents;

    PlayerAttributes PointsOfLevel(int level, int stars) const;
    PlayerAttributes PointsOfTalents(const std::vector<ClaimedTalent>& claimed) const;
    // The configuration with other levels, stars and powers.
    PlayerConfig Grow(PlayerConfig config, int level, int stars, const std::vector<ClaimedTalent>& claimed) const;

    // Bots have no account, so what they have learned is drawn: some powers first, then anything for the rest of the
    // tokens. A draw of a power may miss, since not every group has one.
    std::vector<ClaimedTalent> DrawTalents(int tokens, int powers, std::mt19937& random) const;
    PlayerConfig GrowBot(PlayerConfig config, int level, int powers, std::mt19937& random) const;
};
VORLAN_DESCRIBE(FighterGrowth, (SimAsset), (Character, ItemId, Base, EachLevel, EachStar, Talents))

constexpr int StarsOfBot(int level) { return level / 10; }  // as many as such a level has on average

}  // namespace vorlan::sim
