#include "sim/rules/Matchmaking.h"

#include "sim/frame/Frame.h"

#include <set>
#include <tuple>

namespace vorlan::sim {

std::string Matchmaking::DrawName(bool hasNumber, bool hasSpace, std::mt19937& random) const {
    const auto draw = [&](size_t count) { return std::uniform_int_distribution<size_t>(0, count - 1)(random); };
    std::string name = FirstNames.at(draw(FirstNames.size()));
    if (hasSpace) name += ' ';
    name += LastNames.at(draw(LastNames.size()));
    if (hasNumber) name += std::to_string(draw(size_t(NumbersBehindNames)));
    return name;
}

void DressApart(std::vector<PlayerConfig>& bots, const std::vector<PlayerConfig>& players, bool areSomeChosen) {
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
    constexpr int Palettes = 4;  // of every fighter
    for (PlayerConfig& bot : bots) {
        if (isChosen(bot)) continue;
        for (int colours = 0; colours < Palettes && !isNew(bot); ++colours) {
            bot.SkinIndex = {};
            bot.ColorPaletteIndex = colours;
        }
    }
}

int32_t ColoursOf(const Frame& frame, const Character& character) {
    std::vector<PlayerConfig> worn;
    for (const bool areBots : {false, true}) {
        for (EntityRefCharacter each : frame.AllCharactersOrderedByRoomIndex()) {
            const Character& other = *frame.GetCharacter(each);
            if (other.Fields.Player.IsNone() != areBots) continue;
            worn.push_back(frame.GetPlayerConfig(other));
            if (&other != &character) continue;
            DressApart(worn, {});
            return worn.back().ColorPaletteIndex;
        }
    }
    return 0;
}

}  // namespace vorlan::sim
