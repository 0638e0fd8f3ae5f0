#pragma once

#include "base/Listeners.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Layout.h"
#include "engine/canvas/TextBlock.h"

#include <limits>
#include <string>
#include <vector>

namespace vorlan {

enum class TextAlignment { Left, Center, Right };
VORLAN_DESCRIBE_ENUM(TextAlignment, Left, Center, Right)
enum class VerticalAlignment { Top, Middle, Bottom };
VORLAN_DESCRIBE_ENUM(VerticalAlignment, Top, Middle, Bottom)

// A text. With markup it understands "<color=green>...</color>".
class Label : public Graphic, public LayoutSource {
public:
    std::string text;
    Ref<Font> font;  // without one the default font
    float size = 24;
    // Above zero the text stays inside its rectangle: it shrinks down to this size and then ends with an ellipsis.
    float minSize = 0;
    float sharedSize = std::numeric_limits<float>::infinity();  // what the EqualTexts above leave it
    TextAlignment alignment = TextAlignment::Left;
    VerticalAlignment verticalAlignment = VerticalAlignment::Middle;
    bool wraps = true;
    bool hasMarkup = true;
    float lineSpacing = 1;
    float outline = 0;
    glm::vec4 outlineColour{0.07f, 0.05f, 0.13f, 1};

    void Paint(CanvasPainter& painter) const override;
    void AddLook(Look& look) const override;
    LayoutSize Wanted(int axis) const override;
    float FittingSize() const;  // that its own text has room for
    bool Fits() const;          // whether it reads whole: nothing cut off, no word broken, nothing beyond its rectangle

    // Where somebody who types could stand in the text: before each character, or group of them that reads as one, and
    // behind the last.
    struct Caret {
        size_t byte;
        glm::vec2 place;  // on the base line, from the pivot
    };
    std::vector<Caret> Carets() const;

    // Told whenever the shown text has changed, with the label.
    static Listeners<Label&>& TextChanged();

private:
    void OnLateFrame() override;

    struct Block {  // a text as it was last broken into lines, with what that depended on
        std::string text;
        bool hasMarkup = false;
        uint32_t font = 0;
        int pixels = 0;
        float maxWidth = -1;
        MarkedText marked;
        TextBlock lines;
    };
    struct Fit {  // the size that was last found to fit, and where
        std::string text;
        glm::vec3 sizeAndSpace{-1};
        float size = 0;
    };
    struct Placement {  // in pixels
        const Block* block;
        int size;
        float firstBaseLine;
        float lineHeight;
        float left, width;

        float StartOf(const TextBlock::Line& line, TextAlignment alignment) const {
            return left + (width - line.width) * 0.5f * float(alignment);
        }
    };
    Placement Place(const Rectangle& rectangle, float scale) const;
    float Scale() const;
    const Font& UsedFont() const { return font ? *font : Font::Default(); }
    const Block& Break(Block& cache, const std::string& text, int pixels, float maxWidth) const;
    bool IsCutOff(const TextBlock& lines, float scale, glm::vec2 space) const;
    const Block& Shorten(int pixels, float scale, glm::vec2 space) const;

    mutable Block shown;
    mutable Block unlimited;  // without a limit to its width
    mutable Block shortened;
    mutable std::string shortenedFrom;
    mutable Fit fit;
    std::string toldText;
};

}  // namespace vorlan
