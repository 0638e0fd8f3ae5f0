/*
 * Paints a leaning platform and moves it when it is pressed, refused or appears. OnFrame takes the
 * state from the control it belongs to and advances three values: shaking and arriving are seconds
 * that run out, and sunk is a depth that springs back. Paint and PrepareChildren make the same
 * shift from them, so that what stands on the platform moves along.
 */
#include "ui/Deck.h"

#include "app/VorlanManager.h"
#include "engine/canvas/Image.h"
#include "engine/controls/EventSystem.h"
#include "engine/controls/Toggle.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/Engine.h"
#include "engine/objects/Rectangle.h"
#include "ui/Poster.h"

#include <glm/gtc/constants.hpp>
#include <glm/gtc/matrix_transform.hpp>

#include <algorithm>
#include <cmath>

namespace vorlan {

VORLAN_ASSET(DeckPalette, Asset, (decks))
VORLAN_COMPONENT(
    Deck, Graphic, (look, lookWhenOn, radius, slant, hasEdge, hasShadow, hasRays, informs, rises, head, state), ())

static constexpr float Depth = 7;
static constexpr float ShakeSeconds = 0.2f;
static constexpr float RiseSeconds = 0.25f;

void Deck::OnEnable() {
    control = Object().GetComponentInParents<Selectable>();
    // Without a working control the deck keeps the state it was given, and OnFrame takes the ring
    // from that too.
    if (control && !control->IsEnabled()) control = nullptr;
    if (control) state = control->State();
    constexpr float Before = 0.12f, Between = 0.03f;
    constexpr int InTurn = 12;  // whoever comes later needn't wait any longer
    // The one at index 2 gets 0.25 + 0.12 + 0.06 = 0.43 seconds: it waits 0.18 below and then
    // rises for 0.25. From index 12 on it is 0.73 for all.
    if (rises) arriving = RiseSeconds + Before + Between * float(std::min(Object().SiblingIndex(), InTurn));
}

void Deck::OnFrame() {
    if (control) state = control->State();
    const EventSystem& events = EventSystem::Current();
    hasRing =
        control ? events.Selected() == control.Get() && events.ShowsSelection() : state == SelectableState::Selected;

    // Long frames are cut short for the spring in Sink, which large steps would throw about.
    // Arriving runs on the full time.
    const float seconds = std::min(Time().unscaledDelta, 0.02f);
    if (control && events.Refused() == control.Get()) {
        shaking = ShakeSeconds;
        VorlanManager::PlayAudio("event:/menu/refused");
    }
    shaking = std::max(shaking - seconds, 0.0f);
    arriving = std::max(arriving - Time().unscaledDelta, 0.0f);
    Sink(seconds);
}

// Down at once, and up again a little too far.
void Deck::Sink(float seconds) {
    if (state == SelectableState::Pressed) {
        speed = 0;
        // The whole way takes 0.05 seconds, so a step of 0.01 sinks it by 1.4.
        sunk = std::min(sunk + Depth * seconds / 0.05f, Depth);
    } else if (sunk != 0 || speed != 0) {
        // The new speed is used at once for the depth, which keeps the spring steady. From 7 at
        // rest a step of 0.01 gives a speed of -98 and a depth of 6.02. The damping is weak enough
        // to let it swing past 0.
        speed += (-1400 * sunk - 45 * speed) * seconds;
        sunk += speed * seconds;
        // Both must be small, or it would stop halfway through its swing as it passes 0.
        if (std::abs(sunk) < 0.1f && std::abs(speed) < 10) sunk = speed = 0;
    }
}

float Deck::Sideways() const {
    constexpr float Width = 6, Times = 2;
    // Two full waves that end at 0 when the time is up, so nothing jumps. With 0.025 seconds left
    // it is 6 to the right.
    return Width * std::sin(glm::two_pi<float>() * Times * shaking / ShakeSeconds);
}

// How far it is still below its place.
float Deck::ToRise() const {
    constexpr float Height = 40;
    // More than RiseSeconds left means it still waits, at the full 40. At half the time only 5 are
    // left, so it slows down as it arrives.
    const float left = std::min(arriving / RiseSeconds, 1.0f);
    return Height * left * left * left;
}

const DeckColours& Deck::ColoursOf(const std::string& look) {
    // Static because a reference to it is returned when the palette or the look isn't found.
    static const DeckColours plain;
    const auto* palette = Engine::Current().assets.Load<DeckPalette>("ui/decks");
    if (!palette) return plain;
    const auto found = palette->decks.find(look);
    return found == palette->decks.end() ? plain : found->second;
}

const DeckColours& Deck::Colours() const {
    const auto* toggle = lookWhenOn.empty() ? nullptr : dynamic_cast<const Toggle*>(control.Get());
    if (IsPlate()) return ColoursOf("plate");
    // Disabled comes before the toggle, so one that is on but can't be used is grey too.
    return ColoursOf(state == SelectableState::Disabled ? "off" : toggle && toggle->isOn ? lookWhenOn : look);
}

static void PaintRaysAndDots(CanvasPainter& painter, const std::vector<glm::vec2>& face) {
    glm::vec2 low = face[0], high = face[0];
    for (glm::vec2 point : face) low = glm::min(low, point), high = glm::max(high, point);
    constexpr glm::vec4 Clear(0);
    PaintRays(painter, face, glm::mix(low, high, glm::vec2(0.5f, 0.3f)), {Clear, Clear, Clear});
    // The dots are laid over the box around the face, which is larger than a leaning outline, so
    // the mask cuts them off.
    painter.PushMask(face);
    PaintDots(painter, {low, high}, 0.1f, 0.1f);
    painter.PopMask();
}

void Deck::Paint(CanvasPainter& painter) const {
    const Rectangle* rectangle = Object().GetRectangle();
    if (!rectangle) return;
    const glm::vec2 low = rectangle->Min(), high = low + rectangle->Size();
    const float middle = (low.y + high.y) / 2;
    // Insets are left and right, bottom, top.
    auto outlineOf = [&](glm::vec3 inset, float corner, float down) {
        const glm::vec4 corners(low.x + inset.x, low.y + inset.y, high.x - inset.x, high.y - inset.z);
        auto outline = LeaningOutline(corners, corner, slant, middle);
        // It moves along its own lean: 7 down at a slant of 0.2 is also 1.4 to the left.
        for (glm::vec2& point : outline) point += glm::vec2(Sideways() - down * slant, -down);
        return outline;
    };
    auto shape = [&](glm::vec3 inset, float corner, float down, glm::vec4 top, glm::vec4 bottom) {
        painter.Shape(outlineOf(inset, corner, down), top, bottom);
    };
    // The spring may lift it at most 2 above its place.
    const float toRise = ToRise(), down = toRise + std::max(sunk, -2.0f);
    const DeckColours& colours = Colours();
    const bool isPressed = sunk > Depth / 2;
    const glm::vec4 shadow(Ink, 0.33f);
    // The shadow rises with the deck but doesn't sink with it, so a press closes the gap. Past
    // half the depth it is left out.
    if (hasShadow && !isPressed && !IsPlate()) shape({0, 0, 0}, radius, Depth + toRise, shadow, shadow);
    // Painted before the body, which covers all but the outer 5.
    if (hasRing) shape({-5, -5, -5}, radius + 5, down, glm::vec4(1), glm::vec4(1));
    shape({0, 0, 0}, radius, down, glm::vec4(Ink, 1), glm::vec4(Ink, 1));

    // Bands follow each other from the lower border up: edge, its upper side, a line of shade, the face.
    const float corner = std::max(radius - 4, 0.0f);
    const glm::vec3 light(state == SelectableState::Highlighted ? 1.12f : 1);
    const glm::vec4 top = colours.top * glm::vec4(light, 1) * colour,
                    bottom = colours.bottom * glm::vec4(light, 1) * colour;
    // Each band reaches up to the top, and the next covers all but its lowest strip. With an edge
    // they start at 4, 8 and 13, and the face at 16. Pressed, the upper side is missing and the
    // face starts at 11.
    float lower = 4;
    if (ShowsEdge()) {
        shape({4, lower, 4}, corner, down, colours.edgeBottom, colours.edgeBottom);
        lower += 4;
        if (!isPressed) shape({4, lower, 4}, corner, down, colours.edge, colours.edge);
        lower += isPressed ? 0 : 5;
    }
    const glm::vec4 shade = glm::mix(bottom, glm::vec4(0, 0, 0, 1), 0.2f);
    shape({4, lower, 4}, corner, down, shade, shade);
    const glm::vec4 border = isPressed ? glm::mix(top, glm::vec4(0, 0, 0, 1), 0.2f) : glm::mix(top, glm::vec4(1), 0.4f);
    // The face ends 4 lower than this at the top, which leaves a line of it to see.
    shape({4, lower + 3, 4}, corner, down, border, border);
    shape({4, lower + 3, 8}, corner, down, top, bottom);
    if (hasRays) PaintRaysAndDots(painter, outlineOf({4, lower + 3, 8}, corner, down));
}

void Deck::AddLook(Look& shown) const {
    shown.Add(colour, &Colours(), radius, slant, hasEdge, hasShadow, hasRays, state, hasRing, sunk, shaking, arriving);
}

void Deck::PrepareChildren(CanvasPainter& painter) const {
    // Must match the shift in Paint. With an edge the face lies between 16 from below and 8 from
    // above, so its middle is 4 higher, and the children go up with it.
    const float down = ToRise() + std::max(sunk, -2.0f) - (ShowsEdge() ? 4 : 0);
    painter.toCanvas = glm::translate(painter.toCanvas, glm::vec3(Sideways() - down * slant, -down, 0));
    const bool isDarkText = look == "stone";  // which would be lost on the grey
    if (state == SelectableState::Disabled && !isDarkText && !IsPlate()) painter.opacity *= 0.62f;
}

}  // namespace vorlan
