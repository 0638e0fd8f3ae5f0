/*
 * Draws what a bot has learned: a difficulty leads to its configuration, the configuration to a
 * level with stars, and both together to a talent tree. The tree is paid from one budget of
 * tokens. A drawn number of empowerments is tried first, then random nodes are claimed until the
 * tokens or the nodes run out.
 */
#include "player/levels/BotProgression.h"

#include "engine/objects/Random.h"

#include <algorithm>
#include <array>

namespace vorlan {

static int Draw(glm::vec2 range) { return RandomInt(int(range.x), int(range.y)); }

namespace {

// Candidates, budget and claims change together in Claim, so a candidate can be claimed only once.
struct TalentDraw {
    std::vector<const TalentTreeNodeDrawer*> candidates;
    int budget = 0;
    std::vector<CharacterTitleDataTalentTreeNode> claimed;

    void Claim(size_t candidate) {
        const TalentTreeNodeDrawer& node = *candidates[candidate];
        // The last node may get fewer tokens than it requires: with 3 left and 5 required it is
        // claimed with 3.
        const int tokens = std::min(budget, node.TokensRequired());
        budget -= tokens;
        claimed.push_back({node.Guid, tokens});
        candidates.erase(candidates.begin() + ptrdiff_t(candidate));
    }

    // A pick may miss: not every group has a power.
    void ClaimEmpowerment() {
        using enum sim::TalentTreeGroupType;
        constexpr std::array Groups = {None, Agility, Attack, Defence};
        const sim::TalentTreeGroupType group = Groups[size_t(RandomInt(0, int(Groups.size())))];
        auto found = std::ranges::find_if(
            candidates, [=](const auto* node) { return node->Empowerment.Enabled() && node->Group() == group; });
        if (found != candidates.end()) Claim(size_t(found - candidates.begin()));
    }
};

}  // namespace

BotRpgLevelConfiguration GetRpgLevel(const sim::BotDifficultyConfigurationLink& difficulty) {
    const auto& offered = VorlanManager::Instance()->enabledBotDifficulties;
    auto found = std::ranges::find(offered, difficulty, &BotDifficultyMenuConfig::BotDifficulty);
    return found == offered.end() ? BotRpgLevelConfiguration() : found->RpgLevel;
}

CharacterTitleDataLevel GetCharacterLevel(const BotRpgLevelConfiguration& bots) {
    return GetCharacterLevel(Draw(bots.CharacterLevel));
}

CharacterTitleDataLevel GetCharacterLevel(int level) {
    CharacterTitleDataLevel result;
    result.Level = level;
    // Whole tens count: level 37 brings 3 stars, level 9 none.
    result.Stars = level / 10;
    return result;
}

CharacterTitleDataTalentTree GetTalentTree(const BotRpgLevelConfiguration& bots,
    const TalentTreeCharacterNodeManager* nodes, const CharacterTitleDataLevel& level) {
    // Level 37 with its 3 stars gives 40 tokens.
    TalentDraw draw{.budget = level.Level + level.Stars};
    if (nodes) {
        draw.candidates = nodes->AllNodes();
        for (int picks = Draw(bots.MinMaxEmpowerments); picks > 0; --picks) draw.ClaimEmpowerment();
        // Each claim removes a candidate, so the loop ends even if nodes cost nothing.
        while (!draw.candidates.empty() && draw.budget > 0)
            draw.Claim(size_t(RandomInt(0, int(draw.candidates.size()))));
    }
    CharacterTitleDataTalentTree tree;
    tree.ClaimedNodes = std::move(draw.claimed);
    return tree;
}

}  // namespace vorlan
