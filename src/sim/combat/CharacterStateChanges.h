#pragma once

// From one state to the next. The animator decides on it, the others hear of it.
namespace vorlan::sim {

class Frame;
struct Character;

// Tells everybody when the animator has come to another state, or to the start of the same one.
void NotifyOthersIfStateChanged(Frame& frame, Character& character);

// What the animator did while the character was away is no news, and answers none of its requests.
void PassOverStateChanges(Character& character);

}  // namespace vorlan::sim
