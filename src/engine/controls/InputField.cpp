/*
 * Edits one line of text from key strokes, pointer presses and input-method text, and draws the
 * result with a label, a caret and a selection bar. Activate opens a session and Deactivate closes
 * it; between them OnFrame drains the strokes through Type and Do, then places the caret. Text
 * changes in SetText and Insert alone, which both refresh the label through Show. The selection
 * runs between start and end, byte offsets into the text, with the caret at end. What an input
 * method still composes is kept apart in unfinished and merged for display, until FinishText
 * inserts it.
 */
#include "engine/controls/InputField.h"

#include "engine/canvas/Utf8.h"
#include "engine/controls/EventSystem.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/FrameTime.h"
#include "engine/objects/Rectangle.h"
#include "engine/platform/Platform.h"

#include <algorithm>
#include <cmath>

namespace vorlan {

VORLAN_COMPONENT(InputField, Selectable,
    (text, characterLimit, isPassword, isNumber, beginsWithCapital, label, placeholder, focus, caret, selection, toRead,
        formButton, onValueChanged, onEndEdit, onSubmit),
    (Activate, Deactivate))

// Where each character begins, and where the text ends.
static std::vector<size_t> CharacterStarts(std::string_view text) {
    // The end of the text is a start as well, so "aé" gives 0, 1, 3 and an empty text gives 0. The
    // list is thus never empty and one longer than the number of characters.
    std::vector<size_t> starts{0};
    for (size_t place = 0; place < text.size(); starts.push_back(place)) NextCharacter(text, place);
    return starts;
}

static int CountCharacters(std::string_view text) { return int(CharacterStarts(text).size()) - 1; }

// Without line breaks and other things that no line has, and with at most so many characters.
static std::string CleanLine(std::string_view text, int limit) {
    std::string line;
    for (size_t place = 0; place < text.size() && limit > 0;) {
        const size_t first = place;
        const char32_t character = NextCharacter(text, place);
        // Skipped characters don't use up the limit.
        if (character < ' ' || character == 0x7f || character == 0xfffd) continue;
        line += text.substr(first, place - first);
        --limit;
    }
    return line;
}

void InputField::SetText(std::string newText, bool notifies) {
    if (text == newText) return;
    text = std::move(newText);
    // Old offsets mean nothing in the new text, so the caret goes to its end. The character limit
    // isn't applied here.
    start = end = text.size();
    Show();
    if (notifies) onValueChanged.Invoke(text);
}

void InputField::Activate() {
    if (isTyping || !IsInteractable()) return;
    // Comes before SetTyping(true): a field that loses the selection to this one may end its own
    // typing, and that calls SetTyping(false).
    Select();
    isTyping = true;
    isWanted = false;
    textBefore = text;
    SelectAll();
    Devices::Current().SetTyping(true);
    Show();
}

void InputField::Deactivate() {
    if (!isTyping) return;
    // While isTyping is still set, so onValueChanged hears of the last letters before onEndEdit
    // does.
    FinishText();
    isTyping = false;
    Devices::Current().SetTyping(false);
    Show();
    onEndEdit.Invoke(text);
}

void InputField::OnEnable() {
    Selectable::OnEnable();
    Show();
}

void InputField::OnDisable() {
    Deactivate();
    Selectable::OnDisable();
}

void InputField::OnClick() {
    if (!isTyping) Activate();
    // After Activate, which resets it.
    isWanted = true;
}

void InputField::OnDeselect() {
    const Selectable* next = EventSystem::Current().Selected();
    if (letters && next && next->Object().IsInside(*letters)) return;
    Type();  // what came just before the press elsewhere
    Deactivate();
}

bool InputField::OnGoBack() {
    // Kept because GiveUp clears isTyping.
    const bool wasTyping = isTyping;
    if (wasTyping) GiveUp();
    return wasTyping;
}

void InputField::OnPress(glm::vec2 place) {
    // Strokes that came before the press belong at the old caret. One of them may end the typing,
    // so that is asked again afterwards.
    Type();
    if (!isTyping) return;
    // Inserts at the caret, so it must happen before the caret moves.
    FinishText();
    MoveTo(PlaceAt(place), false);
}

void InputField::OnDrag(const Drag& drag) {
    if (isTyping) MoveTo(PlaceAt(drag.place), true);
}

void InputField::OnFrame() {
    Selectable::OnFrame();
    if (!isTyping) return;
    Type();
    ShowCaret();
}

void InputField::Type() {
    Devices& devices = Devices::Current();
    // Return, Tab or Escape end the typing in the middle of this loop. Strokes after them aren't
    // taken here, so the field that Tab leads to can have them.
    while (isTyping) {
        const std::optional<KeyStroke> stroke = devices.TakeKeyStroke();
        if (!stroke) break;
        Do(*stroke);
    }
    if (!isTyping || unfinished == devices.UnfinishedText()) return;
    // Composing has just begun, and like a typed letter it replaces what is selected.
    if (unfinished.empty() && start != end) Insert("");
    unfinished = devices.UnfinishedText();
    Show();
}

// What the player sees counts, whether his input method is done with it or not.
void InputField::FinishText() {
    // Cleared first, or Insert would show these letters twice: in the text and as unfinished.
    unfinished.clear();
    if (const std::string last = Devices::Current().TakeUnfinishedText(); !last.empty()) Insert(last);
}

void InputField::Do(const KeyStroke& stroke) {
    if (!stroke.text.empty()) return Insert(stroke.text);
    switch (stroke.key) {
        case SDL_SCANCODE_BACKSPACE:
            return Erase();
        case SDL_SCANCODE_DELETE:
            // Selects the next character for Insert to remove. At the end of the text nothing gets
            // selected and nothing is lost.
            if (start == end) start = Step(end, 1);
            return Insert("");
        case SDL_SCANCODE_LEFT:
            // Without shift, a selection collapses to its border: from 2 to 5, left leads to 2 and
            // right to 5.
            return MoveTo(start != end && !stroke.shift ? std::min(start, end) : Step(end, -1), stroke.shift);
        case SDL_SCANCODE_RIGHT:
            return MoveTo(start != end && !stroke.shift ? std::max(start, end) : Step(end, 1), stroke.shift);
        case SDL_SCANCODE_HOME:
        case SDL_SCANCODE_UP:
            return MoveTo(0, stroke.shift);
        case SDL_SCANCODE_END:
        case SDL_SCANCODE_DOWN:
            return MoveTo(text.size(), stroke.shift);
        case SDL_SCANCODE_RETURN:
        case SDL_SCANCODE_KP_ENTER:
            return Submit();
        case SDL_SCANCODE_TAB:
            return GoOn(stroke.shift ? -1 : 1);
        case SDL_SCANCODE_ESCAPE:
            return Leave();
        case SDL_SCANCODE_AC_BACK:
            return GiveUp();
        default:
            if (stroke.control) DoCommand(stroke.key);
    }
}

void InputField::Erase() {
    if (start == end) start = Step(end, -1);
    Insert("");
}

void InputField::Submit() {
    // First, so that unfinished letters are part of what is submitted and onEndEdit comes before
    // onSubmit.
    Deactivate();
    onSubmit.Invoke(text);
}

void InputField::GiveUp() {
    // Thrown away, so that Deactivate doesn't insert it into the restored text.
    Devices::Current().TakeUnfinishedText();
    SetText(textBefore);
    Deactivate();
}

// Who was only offered to type leaves what lies around the field, too.
void InputField::Leave() {
    // Asked before GiveUp puts the old text back.
    const bool isMeant = isWanted || !text.empty();
    GiveUp();
    if (!isMeant) EventSystem::Current().Cancel();
}

// To the next field that can be reached, and after the last to the first again.
void InputField::GoOn(int way) {
    const Canvas* canvas = Canvas::Of(Object());
    if (!canvas) return;
    std::vector<InputField*> fields = canvas->Object().GetComponentsInChildren<InputField>();
    // This field stays in the list even if it is covered, since the step is counted from it.
    std::erase_if(fields, [this](const InputField* field) { return field != this && !EventSystem::CanReach(*field); });
    const size_t here = size_t(std::ranges::find(fields, this) - fields.begin());
    // Adding the size keeps a step back from wrapping below zero: from 0 of 3 fields, 0 + 3 - 1 is
    // 2, the last. A lone field leads to itself and starts anew.
    InputField* next = fields[(here + fields.size() + size_t(way)) % fields.size()];
    Deactivate();
    next->OnClick();
}

void InputField::DoCommand(SDL_Scancode key) {
    const bool isCut = key == SDL_SCANCODE_X;
    if (key == SDL_SCANCODE_A) SelectAll();
    if (key == SDL_SCANCODE_V) Insert(ClipboardText());
    if (start == end) return;
    // A password is never copied, though cutting still removes it.
    if ((isCut || key == SDL_SCANCODE_C) && !isPassword) SetClipboardText(SelectedText());
    if (isCut) Insert("");
}

void InputField::SelectAll() {
    start = 0;
    end = text.size();
}

void InputField::Insert(std::string_view typed) {
    const size_t first = std::min(start, end), last = std::max(start, end);
    std::string changed = text.substr(0, first) + text.substr(last);
    // The limit counts what stays: with 5 allowed and "bc" selected in "abcde", two characters
    // fit, and typing "xyz" gives "axyde". With no room left, the selection is still removed.
    const std::string line = CleanLine(typed, characterLimit - CountCharacters(changed));
    changed.insert(first, line);
    const bool isNew = changed != text;
    isWanted = true;
    text = std::move(changed);
    // Needs the new text already in place, because it clamps to its size.
    MoveTo(first + line.size(), false);
    Show();
    if (isNew) onValueChanged.Invoke(text);
}

void InputField::MoveTo(size_t place, bool selects) {
    // Keeps the caret within the text, which WholeText relies on when it inserts there.
    end = std::min(place, text.size());
    if (!selects) start = end;
    blinking = 0;
}

std::string InputField::SelectedText() const {
    return text.substr(std::min(start, end), std::max(start, end) - std::min(start, end));
}

size_t InputField::Step(size_t from, int way) const {
    std::vector<size_t> stops = CharacterStarts(text);
    // The label knows where carets may stand, but for a password its bytes count dots, not the
    // text.
    if (label && !isPassword) {
        stops.clear();
        for (const Label::Caret& caret : label->Carets()) stops.push_back(caret.byte);
    }
    // Strictly past the current place, as the search below is strictly before it: with stops 0, 1,
    // 3, from 1 leads to 3 or 0.
    const auto next = std::ranges::upper_bound(stops, from);
    if (way > 0) return next == stops.end() ? text.size() : *next;
    const auto here = std::ranges::lower_bound(stops, from);
    return here == stops.begin() ? 0 : *std::prev(here);
}

// Dots are three bytes long, whatever they stand for.
static constexpr std::string_view Dot = "•";

static size_t ToShown(std::string_view text, size_t place, bool isPassword) {
    // In "aé", place 3 follows two characters and so becomes 6 among the dots; FromShown turns 6
    // back into 3.
    return isPassword ? size_t(CountCharacters(text.substr(0, place))) * Dot.size() : place;
}

static size_t FromShown(std::string_view text, size_t shown, bool isPassword) {
    const std::vector<size_t> starts = CharacterStarts(text);
    return isPassword ? starts[std::min(shown / Dot.size(), starts.size() - 1)] : shown;
}

size_t InputField::PlaceAt(glm::vec2 screenPlace) const {
    if (!label) return text.size();
    const glm::vec2 place = label->Object().transform.ToLocal(glm::vec3(screenPlace, 0));
    size_t nearest = 0;
    float distance = INFINITY;
    for (const Label::Caret& stop : label->Carets()) {
        // Height doesn't count, so a drag above or below the line still selects.
        const float way = std::abs(stop.place.x - place.x);
        if (way >= distance) continue;
        distance = way;
        nearest = stop.byte;
    }
    return FromShown(text, nearest, isPassword);
}

std::string InputField::WholeText() const { return std::string(text).insert(end, unfinished); }

void InputField::Show() {
    if (label) {
        std::string shown = WholeText();
        if (isPassword) {
            const int count = CountCharacters(shown);
            shown.clear();
            for (int i = 0; i < count; ++i) shown += Dot;
        }
        label->text = shown;
    }
    if (placeholder) placeholder->SetActive(text.empty() && unfinished.empty());
    if (focus) focus->SetActive(isTyping);
    if (caret) caret->Object().SetActive(isTyping);
    if (selection) selection->Object().SetActive(false);
    // A text that had moved along with its caret shows its beginning again.
    if (!isTyping && label) label->Object().GetRectangle()->anchoredPosition.x = 0;
}

void InputField::ShowCaret() {
    if (!label || !caret) return;
    const std::string whole = WholeText();
    // The caret stands behind the unfinished letters. Composing has removed any selection, so both
    // ends move alike.
    const size_t first = ToShown(whole, start + unfinished.size(), isPassword);
    const size_t last = ToShown(whole, end + unfinished.size(), isPassword);
    float from = 0, to = 0;
    for (const Label::Caret& stop : label->Carets()) {
        if (stop.byte <= first) from = stop.place.x;
        if (stop.byte <= last) to = stop.place.x;
    }
    // Unscaled time keeps it blinking when the game's time is slowed or stopped.
    blinking = std::fmod(blinking + Time().unscaledDelta, 1.0f);
    caret->anchoredPosition.x = to;
    caret->Object().SetActive(blinking < 0.6f);
    if (selection) {
        selection->Object().SetActive(start != end);
        selection->anchoredPosition.x = (from + to) / 2;
        selection->sizeDelta.x = std::abs(to - from);
    }
    Rectangle& line = *label->Object().GetRectangle();
    // The visible stretch in the label's own coordinates. With Min().x staying 0 and a width of
    // 200, a caret at 230 moves the line by -30; then the stretch is 30 to 230 and the line rests
    // until the caret leaves it.
    const float left = line.Min().x - line.anchoredPosition.x, right = left + line.Size().x;
    line.anchoredPosition.x += std::max(left - to, 0.0f) - std::max(to - right, 0.0f);
    const auto field = Object().GetRectangle()->WorldCorners();
    // Taken after the line has moved, so that it is where the caret now stands.
    const float x = label->Object().transform.ToWorld({to, 0, 0}).x;
    Devices::Current().ShowTypingAt({x, field[0].y}, field[1].y - field[0].y);
}

}  // namespace vorlan
