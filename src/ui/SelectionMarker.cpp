/*
 * Keeps a pin above the selected control, once per late frame. It first decides whether the pin
 * may show and where it belongs, then starts a flight if the selection has changed, and at last
 * adds the hop to the flight's position.
 */
#include "ui/SelectionMarker.h"

#include "app/VorlanManager.h"
#include "engine/controls/EventSystem.h"
#include "engine/controls/Slider.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/Engine.h"
#include "engine/objects/FrameTime.h"
#include "engine/objects/Rectangle.h"
#include "engine/objects/Tween.h"
#include "ui/Deck.h"
#include "ui/Hop.h"

#include <algorithm>
#include <cmath>

namespace vorlan {

VORLAN_COMPONENT(SelectionMarker, Component, (pin, height, depth, pause), ())

void SelectionMarker::OnLateFrame() {
    if (!pin) return;
    const EventSystem& events = EventSystem::Current();
    Selectable* selected = events.ShowsSelection() && events.HasSelection() ? events.Selected() : nullptr;
    constexpr int AbovePopups = 91;  // and below messages, unless it points at what is there or above them
    const Canvas* ground = selected ? Canvas::Of(selected->Object()) : nullptr;
    // A control on a canvas of order 10 leaves the marker at 91, one of order 95 lifts it to 96.
    Canvas::Of(Object())->order = std::max(AbovePopups, ground ? ground->order + 1 : 0);
    const bool isShown = selected && selected->takesKeys && selected->Object().GetRectangle() &&
                         !selected->Object().GetComponentInChildren<Hop>();  // a sign that points there already
    pin->Object().SetActive(isShown);
    if (!isShown) {
        // Forgotten, so that the next selection gets the pin at once, without flight or sound.
        marked = nullptr;
        return;
    }

    const auto* slider = dynamic_cast<const Slider*>(selected);
    const Deck* deck = selected->Object().GetComponentInChildren<Deck>();  // has the ring, and may be a part of it
    const Rectangle& platform = *(deck ? deck->Object() : selected->Object()).GetRectangle();
    const auto corners = (slider && slider->handle ? *slider->handle : platform).WorldCorners();
    const glm::vec2 goal = (corners[1] + corners[2]) / 2.0f;
    // Nothing stands above a whole screen, nor above what has still to grow into its place.
    pin->Object().SetActive(goal.y < float(Engine::Current().screen.height) && corners[1].y - corners[0].y > 1 &&
                            !EventSystem::IsCovered(*selected, goal));
    if (marked != selected) {
        if (marked) VorlanManager::PlayAudio("event:/menu/step");
        // Starts from where the pin is now, so a change in mid-flight doesn't make it jump.
        start = marked ? place : goal;
        time = 0;
        marked = selected;
    }
    constexpr float Flight = 0.12f, Hop = 0.3f;
    time += Time().unscaledDelta;
    place = glm::mix(start, goal, Eased(Ease::OutCubic, std::min(float(time) / Flight, 1.0f)));
    const float hop = std::min(float(std::fmod(time, pause)) / Hop, 1.0f);
    // A parabola that is 0 at both ends: with height 6 it reaches 4 * 6 * 0.5 * 0.5 = 6 halfway,
    // after 0.15 seconds. With pause 0.8 the pin then rests for 0.5 seconds.
    const float up = 4 * height * hop * (1 - hop);
    // Sets the position afresh before the offset is added, or the offsets would pile up from frame
    // to frame.
    pin->Object().transform.SetPosition(glm::vec3(place, 0));
    pin->anchoredPosition.y += up - depth + (deck ? deck->head : 0);
}

}  // namespace vorlan
