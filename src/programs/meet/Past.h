#pragma once

// What sets the players who meet apart.
namespace vorlan {

// Gives a client's player a fighter, a look, levels and talents, all drawn.
void GiveHimAPast();

bool FightsAsChosen();  // whether the running match holds him just like that

}  // namespace vorlan
