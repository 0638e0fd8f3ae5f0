#pragma once

namespace vorlan::sim {

class Frame;
struct Character;
struct Input;

// Takes away what the character can't do now, and keeps presses that come too early for later.
void EditInput(const Frame& frame, Character& character, Input& input);

}  // namespace vorlan::sim
