#pragma once

#include "services/accounts/MatchRecords.h"

// What sets the players who meet apart.
namespace vorlan {

// Gives a client's player a fighter, a look, levels and talents, all drawn. Returns what his account would say of them.
accounts::MatchRecord GiveHimAPast();

bool FightsAsChosen();  // whether the running match holds him just like that

}  // namespace vorlan
