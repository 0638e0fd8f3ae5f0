/*
 * Reads the screen as a player would and finds what can be pressed. VisibleTexts lets a Look walk
 * the canvases from back to front, gathering labels and dropping those that something later
 * covers. FindControl starts from these texts and goes from a label to its control, and
 * PlaceToPress picks a point of it that the pointer can hit. KeyWays and ShortcutsInReach answer
 * for keys and controllers, and paths are matched from their last name upwards.
 */
#include "programs/game/Sight.h"

#include "app/Text.h"
#include "engine/canvas/TextBlock.h"
#include "engine/controls/EventReceivers.h"
#include "engine/controls/EventSystem.h"
#include "engine/controls/ScrollView.h"
#include "engine/controls/Slider.h"
#include "engine/devices/InputMap.h"
#include "engine/objects/Engine.h"
#include "engine/objects/Rectangle.h"
#include "ui/Shortcut.h"
#include "ui/TabPanel.h"
#include "ui/ToastWrapper.h"

#include <algorithm>
#include <deque>
#include <optional>

namespace vorlan::Sight {
namespace {

struct Area {  // of the screen, in pixels
    glm::vec2 min, max;

    // The min edges belong to the area and the max edges don't, so that a point on the seam of two
    // neighbours lies in only one of them.
    bool Contains(glm::vec2 place) const {
        return glm::all(glm::greaterThanEqual(place, min)) && glm::all(glm::lessThan(place, max));
    }
    bool IsEmpty() const { return min.x >= max.x || min.y >= max.y; }
    glm::vec2 Middle() const { return (min + max) / 2.0f; }
};

// Starts inside out, so that the first corner sets both ends. For a turned rectangle the result is
// the upright box around it.
Area AreaOf(const Rectangle& rectangle) {
    Area area{glm::vec2(1e9f), glm::vec2(-1e9f)};
    for (const glm::vec3& corner : rectangle.WorldCorners()) {
        area.min = glm::min(area.min, glm::vec2(corner));
        area.max = glm::max(area.max, glm::vec2(corner));
    }
    return area;
}

// Areas that don't meet give a min beyond the max, which IsEmpty recognises: 0 to 10 and 20 to 30
// overlap in "20 to 10".
Area Overlap(const Area& a, const Area& b) { return {glm::max(a.min, b.min), glm::min(a.max, b.max)}; }

// Goes through all that is painted on the screen, from the back to the front.
class Look {
public:
    std::vector<VisibleText> texts;

    // Looks at the object first and then at its children, which are painted over it. View, opacity
    // and covers are passed by value, so that a group or a mask changes them for its own subtree
    // and not for its siblings.
    void At(const SceneObject& object, Area view, float opacity, bool covers) {
        if (!object.IsActive()) return;
        if (auto* group = object.GetComponent<CanvasGroup>(); group && group->IsEnabled()) {
            opacity *= group->alpha;
            covers = covers && group->catchesPointer;
        }
        // Groups multiply: 0.7 within 0.7 is 0.49, and the whole subtree is skipped. It then
        // covers nothing either.
        if (opacity < 0.5f) return;
        if (const Rectangle* rectangle = object.GetRectangle()) {
            const Area seen = Overlap(AreaOf(*rectangle), view);
            if (!seen.IsEmpty()) LookAt(object, seen, covers);
            // The view can only shrink on the way down. If the mask itself is out of sight, its
            // children are still walked, but none of them is seen.
            if (object.GetComponent<Mask>()) view = seen;
        }
        for (int i = 0; i < object.ChildCount(); ++i) At(object.Child(i), view, opacity, covers);
    }

private:
    void LookAt(const SceneObject& object, const Area& seen, bool covers) {
        auto* graphic = object.GetComponent<Graphic>();
        if (!graphic || !graphic->IsEnabled()) return;
        auto* label = dynamic_cast<Label*>(graphic);
        if (!label) {
            // Only what was gathered before, and so lies behind, can be hidden. A label never
            // hides another.
            if (covers && graphic->catchesPointer) Hide(seen);
        } else if (!label->text.empty() && label->colour.a > 0.5f) {
            texts.push_back({label, OneLine(label->hasMarkup ? ReadMarkup(label->text).plain : label->text)});
            places.push_back(seen.Middle());
        }
    }

    // Drops the texts whose middle lies in the area. It runs backwards, because erasing shifts the
    // entries that follow, and it erases from both vectors to keep their indices in step.
    void Hide(const Area& area) {
        for (size_t i = texts.size(); i-- > 0;) {
            if (!area.Contains(places[i])) continue;
            texts.erase(texts.begin() + ptrdiff_t(i));
            places.erase(places.begin() + ptrdiff_t(i));
        }
    }

    static std::string OneLine(std::string text) {
        std::ranges::replace(text, '\n', ' ');
        return text;
    }

    // Entry i belongs to texts[i] and is the middle of the part that shows, not of the whole
    // label.
    std::vector<glm::vec2> places;  // of the texts
};

}  // namespace

// By way of capitals, in which "ß" is "SS".
static std::string WithoutCase(std::string_view text) { return ToLower(ToUpper(text)); }

// In UTF-8 all bytes of a character beyond ASCII have the top bit set, so that "ü" counts as a
// letter.
static bool IsPartOfWord(char c) { return std::isalnum(static_cast<unsigned char>(c)) || (c & 0x80); }

// Whether the names of the path stand in this order among those above the object, the last one on it.
static bool IsAt(const SceneObject* object, std::string_view path) {
    // The last name has to be the object's own; for each earlier one it climbs until a parent
    // bears it. "Menu/Play" thus finds Play in Menu/Panel, as Panel is passed over.
    bool isFirst = true;
    while (!path.empty()) {
        const size_t slash = path.rfind('/');
        const std::string_view name = slash == std::string_view::npos ? path : path.substr(slash + 1);
        while (object && object->name != name && !isFirst) object = object->Parent();
        if (!object || object->name != name) return false;
        isFirst = false;
        object = object->Parent();
        path = slash == std::string_view::npos ? "" : path.substr(0, slash);
    }
    return true;
}

// An inactive object ends the search for everything below it. Parents come before their children
// in the result.
static void FindObjectsBelow(SceneObject& object, std::string_view path, std::vector<SceneObject*>& found) {
    if (!object.IsActive()) return;
    if (IsAt(&object, path)) found.push_back(&object);
    for (SceneObject* child : object.Children()) FindObjectsBelow(*child, path, found);
}

static std::vector<SceneObject*> FindObjects(std::string_view path) {
    std::vector<SceneObject*> found;
    for (Canvas* canvas : Canvas::AllInOrder()) FindObjectsBelow(canvas->Object(), path, found);
    return found;
}

// A control around the label wins. Otherwise it climbs to the nearest object that has controls
// below it and takes the control if it is the only one, such as a slider beside its caption. With
// two or more the answer is null rather than a guess.
static Selectable* ControlOf(const Label& label) {
    if (auto* control = label.Object().GetComponentInParents<Selectable>()) return control;
    for (const SceneObject* above = &label.Object(); above; above = above->Parent()) {
        const auto controls = above->GetComponentsInChildren<Selectable>();
        if (!controls.empty()) return controls.size() == 1 ? controls.front() : nullptr;
    }
    return nullptr;
}

// One Look serves all canvases, so that a later canvas can hide the texts of an earlier one.
std::vector<VisibleText> VisibleTexts() {
    const Screen& screen = Engine::Current().screen;
    Look look;
    for (Canvas* canvas : Canvas::AllInOrder())
        if (canvas->mode == CanvasMode::Screen)
            look.At(canvas->Object(), {{0, 0}, {screen.width, screen.height}}, 1, true);
    return std::move(look.texts);
}

bool Says(std::string_view text, std::string_view words) {
    const std::string all = WithoutCase(text), part = WithoutCase(words);
    // A match has to begin and end at the border of a word: "play" is in "Play now" but not in
    // "Display". Words that begin or end with a sign bring their own border, so "+5" is found in
    // "x+5". After a miss the search goes on one byte later.
    for (size_t at = all.find(part); at != std::string::npos; at = all.find(part, at + 1)) {
        const size_t end = at + part.size();
        const bool begins = at == 0 || !IsPartOfWord(all[at - 1]) || !IsPartOfWord(all[at]);
        const bool ends = end == all.size() || !IsPartOfWord(all[end]) || !IsPartOfWord(all[end - 1]);
        if (begins && ends) return true;
    }
    return false;
}

Selectable* FindControl(std::string_view words) {
    Selectable* found = nullptr;
    for (const VisibleText& seen : VisibleTexts()) {
        if (!Says(seen.text, words)) continue;
        Selectable* control = ControlOf(*seen.label);
        // An exact text beats an earlier one that merely contains the words: "Play" goes to the
        // button "Play" even if "Play again" was seen first.
        if (control && EqualsIgnoreCase(seen.text, words)) return control;
        if (!found) found = control;
    }
    return found;
}

Selectable* FindControlInList(std::string_view words) {
    // Goes through labels whether they show or not, and so asks for a scroll view around them. The
    // first match counts here, exact or not.
    for (const Label* label : FindAll<Label>()) {
        if (!Says(label->text, words) || !label->Object().GetComponentInParents<ScrollView>()) continue;
        Selectable* control = ControlOf(*label);
        if (control && EventSystem::CanSelect(*control)) return control;
    }
    return nullptr;
}

// Where a player would press it: in its middle, unless that is covered. None when he can't.
std::optional<glm::vec2> PlaceToPress(const Selectable* control) {
    if (!control || !control->Object().GetRectangle() || !EventSystem::CanReach(*control)) return std::nullopt;
    const auto corners = control->Object().GetRectangle()->WorldCorners();
    // Shares of the way between two opposite corners: the middle, then four points a fifth from
    // each edge. The first where the pointer would meet this very control is taken.
    for (const glm::vec2 part : {glm::vec2(0.5f), {0.5f, 0.2f}, {0.5f, 0.8f}, {0.2f, 0.5f}, {0.8f, 0.5f}}) {
        const glm::vec2 place = glm::mix(glm::vec2(corners[0]), glm::vec2(corners[2]), part);
        if (EventSystem::ControlAt(place) == control) return place;
    }
    return std::nullopt;
}

// Right after another press the game doesn't hear one in the same place.
bool IsHeard(const std::optional<glm::vec2>& place) { return place && !EventSystem::Current().IsTooSoon(*place); }

SceneObject* FindObject(std::string_view path) {
    const std::vector<SceneObject*> found = FindObjects(path);
    return found.empty() ? nullptr : found.front();
}

Selectable* FindControlAt(std::string_view path) {
    for (const SceneObject* object : FindObjects(path))
        if (auto* control = object->GetComponentInChildren<Selectable>()) return control;
    return nullptr;
}

// Searches breadth first, so that each control is reached in the fewest steps. What is stored is
// the first key from the start, not the last: if up leads to A and right from there to B, B has
// "UIVertical+". The start has an empty string, which tells its neighbours to store their own key.
std::map<const Selectable*, std::string> KeyWays(const Selectable& start) {
    constexpr std::pair<glm::vec2, const char*> Keys[] = {
        {{0, 1}, "UIVertical+"}, {{0, -1}, "UIVertical-"}, {{1, 0}, "UIHorizontal+"}, {{-1, 0}, "UIHorizontal-"}};
    std::map<const Selectable*, std::string> ways = {{&start, ""}};
    std::deque<const Selectable*> open = {&start};
    for (; !open.empty(); open.pop_front()) {
        const Selectable& control = *open.front();
        const std::string first = ways.at(&control);
        for (const auto& [way, key] : Keys) {
            // Sideways keys aren't followed out of a slider.
            const bool isSlide = way.x != 0 && dynamic_cast<const Slider*>(&control);
            const Selectable* next = isSlide ? nullptr : EventSystem::Neighbour(control, way);
            // try_emplace keeps the first way found and tells whether the control is new. Without
            // that, neighbours that lead to each other would keep the search going for ever.
            if (next && ways.try_emplace(next, first.empty() ? key : first).second) open.push_back(next);
        }
    }
    return ways;
}

std::map<std::string, std::set<std::string>> ShortcutsInReach() {
    std::map<std::string, std::set<std::string>> all;
    // An action without a bound button or without a control adds nothing. The paths are in a set,
    // so that two actions that press the same control count once.
    auto add = [&](const std::string& action, const Selectable* control) {
        const std::string button = InputMap::Current().Bound(action, ControlKind::Button);
        if (!button.empty() && control) all[button].insert(control->Object().Path());
    };
    if (const CancelReceiver* back = EventSystem::Current().CancelHearer()) add("Cancel", back->CancelControl());
    for (const Shortcut* shortcut : Engine::Current().Running<Shortcut>()) add(shortcut->action, shortcut->Target());
    for (const TabPanel* panel : Engine::Current().Running<TabPanel>()) {
        add("PreviousTab", panel->Beside(-1));
        add("NextTab", panel->Beside(1));
    }
    for (const ToastController* message : Engine::Current().Running<ToastController>()) {
        if (message->Asks()) add("Answer", message->button.Get());
        if (message->MayBeRefused()) add("Refuse", message->refuseButton.Get());
    }
    return all;
}

}  // namespace vorlan::Sight
