/*
 * Finds the matchmaking settings, draws names and settles which colours fighters wear.
 * ColoursInMatch lines up people before bots, each by IndexInRoom, and has DressApart change those
 * whose look is taken; ColoursOf rebuilds such a line-up from the characters in a frame. Order
 * matters throughout, as whoever comes first keeps his look.
 */
#include "sim/rules/Matchmaking.h"

#include "sim/frame/Frame.h"

#include <algorithm>
#include <iterator>
#include <set>
#include <tuple>

namespace vorlan::sim {

const Matchmaking& Matchmaking::Authored() {
    static const Matchmaking none;
    const auto* authored = SimAssetDB::Find<Matchmaking>("Matchmaking");
    return authored ? *authored : none;
}

std::string Matchmaking::DrawName(bool hasNumber, bool hasSpace, std::mt19937& random) const {
    // The bounds are inclusive, so a count of 999 draws 0 to 998. A count of 0 would wrap round to
    // the largest size_t, so the name lists mustn't be empty.
    const auto draw = [&](size_t count) { return std::uniform_int_distribution<size_t>(0, count - 1)(random); };
    std::string name = FirstNames.at(draw(FirstNames.size()));
    if (hasSpace) name += ' ';
    name += LastNames.at(draw(LastNames.size()));
    if (hasNumber) name += std::to_string(draw(size_t(NumbersBehindNames)));
    return name;
}

void DressApart(std::vector<PlayerConfig>& bots, const std::vector<PlayerConfig>& players, bool areSomeChosen) {
    // The flag keeps skins and palettes apart: skin 2 and palette 2 of the same fighter are
    // different looks.
    std::set<std::tuple<std::string, bool, int>> worn;
    auto isNew = [&](const PlayerConfig& config) {
        const bool hasSkin = config.SkinIndex.HasValue;
        return worn.emplace(config.Character, hasSkin, hasSkin ? config.SkinIndex.Value : config.ColorPaletteIndex)
            .second;
    };
    for (const PlayerConfig& player : players) isNew(player);
    const auto isChosen = [=](const PlayerConfig& bot) { return areSomeChosen && !bot.IsRandom; };
    for (const PlayerConfig& bot : bots)
        if (isChosen(bot)) isNew(bot);
    for (PlayerConfig& bot : bots) {
        if (isChosen(bot)) continue;
        // isNew also records the look, so the loop stops at the first free one. With palettes 0
        // and 1 taken, a bot in 0 ends up in 2; with 0, 1 and 2 taken it ends in 3, which isn't
        // checked and may be shared.
        for (int colours = 0; colours < PalettesOfFighter && !isNew(bot); ++colours) {
            bot.SkinIndex = {};
            bot.ColorPaletteIndex = colours;
        }
    }
}

std::map<int32_t, int32_t> ColoursInMatch(std::vector<PlayerConfig> people, std::vector<PlayerConfig> bots) {
    for (auto* fighters : {&people, &bots}) std::ranges::sort(*fighters, {}, &PlayerConfig::IndexInRoom);
    std::ranges::move(bots, std::back_inserter(people));
    DressApart(people, {});
    std::map<int32_t, int32_t> colours;
    for (const PlayerConfig& fighter : people) colours.emplace(fighter.IndexInRoom, fighter.ColorPaletteIndex);
    return colours;
}

int32_t ColoursOf(const Frame& frame, const Character& character) {
    std::vector<PlayerConfig> people, bots;
    int32_t count = 0, own = 0;  // by turn, since creatures share the places of their owners
    for (EntityRefCharacter ref : frame.AllCharactersOrderedByRoomIndex()) {
        const Character& fighter = *frame.GetCharacter(ref);
        auto& alike = fighter.Fields.Player.IsNone() ? bots : people;
        alike.push_back(frame.GetPlayerConfig(fighter));
        if (ref == character.EntityRef()) own = count;
        alike.back().IndexInRoom = count++;
    }
    return ColoursInMatch(std::move(people), std::move(bots))[own];
}

}  // namespace vorlan::sim
