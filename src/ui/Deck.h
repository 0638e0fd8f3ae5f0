#pragma once

#include "engine/canvas/Canvas.h"
#include "engine/controls/Selectable.h"

#include <map>
#include <string>

namespace vorlan {

// The colours of a deck: its face from top to bottom, and the edge below that says it can be pressed.
struct DeckColours {
    glm::vec4 top{1}, bottom{1};
    glm::vec4 edge{1, 0.773f, 0.227f, 1}, edgeBottom{0.851f, 0.498f, 0.063f, 1};
    glm::vec4 corner{1};  // of a Poster, whose light has the colour `top`
};
VORLAN_DESCRIBE(DeckColours, (), (top, bottom, edge, edgeBottom, corner))

// All of them by name: "gold" for the one next step of a screen, "violet" for everything else. See content/ui/decks.
class DeckPalette : public Asset {
public:
    std::map<std::string, DeckColours> decks;
};

// The platform that a control stands on, its own or the nearest one above. It sinks when it is pressed and takes along
// whatever stands on it, shines under the mouse, has a ring around it when keys have selected it, and is grey while it
// can't be used: then it shakes its head at whoever presses it.
class Deck : public Graphic {
public:
    static constexpr glm::vec3 Ink{0.075f, 0.055f, 0.149f};  // of shadows and outlines

    std::string look = "violet";
    std::string lookWhenOn;  // of a toggle
    float radius = 14;
    float slant = 0.22f;
    bool hasEdge = true;  // what can't be pressed has none
    bool hasShadow = true;
    bool hasRays = false;  // and dots, like a Poster
    bool informs = false;  // whoever can't press it may read it: then it is a plain plate, not a grey deck
    bool rises = false;    // into its place when it appears, a little after the one before it
    float head = 0;  // how far its picture stands out at the top, so that a selection's triangle keeps clear of it
    SelectableState state = SelectableState::Normal;  // of its control, or as it is set without one

    static const DeckColours& ColoursOf(const std::string& look);

    void Paint(CanvasPainter& painter) const override;
    void AddLook(Look& look) const override;
    void PrepareChildren(CanvasPainter& painter) const override;

private:
    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override { sunk = speed = shaking = arriving = 0; }
    const DeckColours& Colours() const;
    bool IsPlate() const { return informs && state == SelectableState::Disabled; }
    bool ShowsEdge() const { return hasEdge && !IsPlate(); }
    void Sink(float seconds);
    float Sideways() const;
    float ToRise() const;

    Ref<Selectable> control;
    bool hasRing = false;
    float sunk = 0;  // how deep it is now
    float speed = 0;
    float shaking = 0;   // for so many seconds more
    float arriving = 0;  // likewise
};

}  // namespace vorlan
