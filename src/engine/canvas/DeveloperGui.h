#pragma once

#include "engine/canvas/CanvasPainter.h"
#include "engine/canvas/TextBlock.h"
#include "engine/objects/Engine.h"

#include <string>
#include <string_view>

namespace vorlan {

// Windows that only developers see, over everything else. Components draw theirs anew in each frame:
//
//     void Watch::OnGui(DeveloperGui& gui) {
//         gui.Window(area, "Speed");  // `area` follows the mouse that drags its title
//         gui.Label({10, 20, 280, 200}, text);
//     }
//
// Areas are left, top, width and height in pixels of a picture 720 lines high.
class DeveloperGui {
public:
    explicit DeveloperGui(Engine& engine) : engine(engine) {}

    void Window(glm::vec4& area, std::string_view title);
    void Label(glm::vec4 area, std::string_view text);  // inside the last window

    // What belongs to something in the picture: a line, and a text to the right of a place and below it.
    void Line(glm::vec2 from, glm::vec2 to, glm::vec4 colour);
    void Note(glm::vec2 place, std::string_view text);
    glm::vec2 FromScreen(glm::vec2 pixels) const;  // counted from the lower left corner

    void Draw(CanvasPicture& picture, GlyphAtlas& glyphs);

private:
    glm::vec2 Mouse() const;
    void Plate(glm::vec4 area, glm::vec4 colour);
    TextBlock Lines(std::string_view text, float width) const;
    void Write(glm::vec2 upperLeft, const TextBlock& text);

    Engine& engine;
    CanvasPainter* painter = nullptr;  // while it draws
    glm::vec2 corner{0};               // of the last window
    std::string dragged;               // the title of the window on the move
    glm::vec2 grip{0};                 // where the mouse holds it
};

}  // namespace vorlan
