#pragma once

namespace vorlan {

// Writes into the player's own table who he is and whom he would like to play, for all whom he meets.
void IntroducePlayer();

}  // namespace vorlan
