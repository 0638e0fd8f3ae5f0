#pragma once

#include "services/rooms/Referee.h"

namespace vorlan {

// Plays a match along with the content that this program holds. Throws std::invalid_argument when it can't be played.
std::unique_ptr<JudgedMatch> JudgeMatch(const MatchOffer& offer);

}  // namespace vorlan
