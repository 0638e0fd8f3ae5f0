#pragma once

#include <glm/glm.hpp>

#include <cstdint>
#include <optional>
#include <set>
#include <string>

namespace vorlan {

// Presses keys, mouse buttons, a game controller's or, on a phone, the screen. The game hears of it in its next frame, as
// of any player's.
class Hands {
public:
    static void TakeController();  // from now on it does all that it can
    static bool HoldController();
    static void LetSticksTremble();  // once a frame

    void PointDown(glm::vec2 place);  // in pixels from the lower left corner of the screen
    void PointMove(glm::vec2 place);
    void PointUp(glm::vec2 place);
    void Scroll(glm::vec2 place, glm::vec2 lines);  // turns the wheel there; up is positive
    void Type(const std::string& text);             // in place of what the field holds that listens

    // An action ("Cancel", "Horizontal-") or a key by SDL's name ("Escape").
    static bool Knows(const std::string& control);
    void Hold(const std::string& control);
    void LetGo(const std::string& control);
    void HoldOnly(const std::set<std::string>& controls);            // and lets go of all others
    void HoldThumb(int64_t finger, std::optional<glm::vec2> place);  // puts it there, moves it or lifts it

private:
    std::set<std::string> held;
    std::set<int64_t> thumbs;
};

}  // namespace vorlan
