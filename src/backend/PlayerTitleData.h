#pragma once

#include "sim/frame/Characters.h"

namespace vorlan {

namespace sim {
struct Character;
}  // namespace sim

// What the accounts' server keeps of a player.
struct PlayerTitleData {
    // One match of theirs in numbers.
    struct StatisticsValues {
        int kills = 0;
        int deaths = 0;
        float totalDamage = 0;
        float totalDamageRecieved = 0;
        sim::Characters CharacterChosen = sim::Characters::Random;

        static StatisticsValues CreateFromCharacter(const sim::Character* character);  // all 0 without one
    };
};

}  // namespace vorlan
