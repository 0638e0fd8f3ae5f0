/*
 * Puts keys for letters or digits beside a text field while a controller is in use and the device
 * has no screen keyboard of its own. OnFrame decides alone when to open and close. Open builds the
 * rows from text, places the panel and selects a key; Close hands the selection back and destroys
 * the rows. In between, the keys change the field through Type and Erase, and ShowLetters keeps
 * their labels in step with isUpper.
 */
#include "ui/LetterPad.h"

#include "app/LocalizationManager.h"
#include "app/OptionalParts.h"
#include "app/Text.h"
#include "app/VorlanManager.h"
#include "engine/canvas/Layout.h"
#include "engine/canvas/Utf8.h"
#include "engine/controls/EventSystem.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/Rectangle.h"

#include <algorithm>
#include <sstream>
#include <utility>

namespace vorlan {

VORLAN_COMPONENT(LetterPad, Component, (ground, panel, row, letter, digit, shift, space, zero, erase, rows),
    (Type, Shift, Erase, Submit))
VORLAN_COMPONENT(LetterPadGround, Component, (pad), ())

void LetterPad::OnFrame() {
    const bool isNeeded = VorlanManager::LastActionWasController() && !Devices::HasScreenKeyboard();
    Selectable* selected = EventSystem::Current().Selected();
    const bool isHere = field && selected && selected->Object().IsInside(*ground);
    if (isHere && isNeeded && field->IsTyping()) return;
    if (ground->IsActive()) Close();
    // Asked anew, because Close may have moved the selection from a key back to the field.
    auto* typed = dynamic_cast<InputField*>(EventSystem::Current().Selected());
    if (isNeeded && typed && typed->IsTyping()) Open(*typed);
}

void LetterPad::Open(InputField& typed) {
    field = typed;
    typed.letters = ground;
    SetShown(shift, !typed.isNumber);
    SetShown(space, !typed.isNumber);
    SetShown(zero, typed.isNumber);
    std::istringstream lines(typed.isNumber ? "123 456 789" : LocalizationManager::GetLocalizedValue(rows));
    for (std::string line; lines >> line;) AddRow(line, typed.isNumber ? *digit : *letter);
    ShowLetters(typed.beginsWithCapital);  // what stands there already is selected, so the next letter is the first
    ground->SetActive(true);
    // PlaceBeside reads the panel's size, which the new rows have changed, so the layout has to be
    // done before it.
    RebuildLayout(panel->Object());
    PlaceBeside(typed);
    // The nine digits in three rows make 3 a row, so the key chosen is 1 * 3 + 1 = 4, the "5".
    // There must be at least one row to divide by.
    const size_t inRow = keys.size() / shownRows.size();
    keys[shownRows.size() / 2 * inRow + inRow / 2].button->Select();  // from the middle no way is long
}

void LetterPad::AddRow(const std::string& letters, const VorlanButton& key) {
    SceneObject& line = Instantiate(*row, row->Parent());
    // Puts the rows in their order before whatever else their parent holds.
    line.SetSiblingIndex(int(shownRows.size()));
    line.SetActive(true);
    shownRows.emplace_back(line);
    for (size_t place = 0; place < letters.size();) {
        const size_t first = place;
        // Goes on by a whole character, which in UTF-8 may take several bytes, so that an accented
        // letter isn't cut in two.
        NextCharacter(letters, place);
        const std::string text = letters.substr(first, place - first);
        VorlanButton& button = Instantiate(key, &line);
        button.Object().name = text;
        button.Object().SetActive(true);
        // Looks at isUpper when the key is pressed, so Shift needs no new listeners. The text is
        // copied, as the loop's own is gone by then.
        const auto type = [this, text] { Type(isUpper ? CapitalOf(text) : text); };
        keys.push_back({button, text, button.onClick.Add(type)});
    }
}

// Below the field where there is room for it, else above, and on the left of what the player answers.
void LetterPad::PlaceBeside(const InputField& typed) const {
    const Canvas& canvas = *Canvas::Of(Object());
    const auto screen = canvas.Object().GetRectangle()->WorldCorners();
    const auto of = typed.Object().GetRectangle()->WorldCorners();
    const float gap = 14 * canvas.Scale();
    // The right limit: the left side of what is to be read, or else of the screen's right border,
    // less a gap. In x it wins over the left border when there isn't room for both.
    const float end = (typed.toRead ? typed.toRead->WorldCorners()[0].x : screen[3].x) - gap;
    const glm::vec2 half = panel->Size() * canvas.Scale() / 2.0f;
    const bool fitsBelow = of[0].y - 2 * (half.y + gap) > screen[0].y;
    const float x = std::min(std::max((of[0].x + of[3].x) / 2, screen[0].x + half.x + gap), end - half.x);
    // Both are the panel's middle. With the field's bottom at 500, a gap of 14 and half a height
    // of 150, it fits below since 500 - 328 is above 0, and y is 336. Above the field, the
    // screen's top limits it.
    float y = fitsBelow ? of[0].y - gap - half.y : std::min(of[1].y + gap, screen[1].y - 2 * half.y) + half.y;
    if (typed.toRead) y = of[0].y + half.y;
    panel->Object().transform.SetPosition({x, y, 0});
}

// Whoever takes a keyboard goes on in the field.
void LetterPad::Close() {
    const Selectable* selected = EventSystem::Current().Selected();
    const bool isElsewhere = selected && !selected->Object().IsInside(*ground);
    // Emptied before the field is called, so that anything this sets off finds the pad without a
    // field.
    const Ref<InputField> typed = std::exchange(field, nullptr);
    if (typed) {
        if (isElsewhere) typed->Deactivate();
        else typed->Select();
        typed->letters = nullptr;
    }
    ground->SetActive(false);
    // The keys go before the rows that hold their buttons, and with them their listeners.
    keys.clear();
    for (const Ref<SceneObject>& line : std::exchange(shownRows, {})) Destroy(line.Get());
}

void LetterPad::Type(std::string typed) {
    if (field) field->Insert(typed);
    ShowLetters(false);
}

void LetterPad::Shift() { ShowLetters(!isUpper); }

void LetterPad::ShowLetters(bool inCapitals) {
    isUpper = inCapitals;
    for (const Key& key : keys)
        SetText(key.button->Object().GetComponentInChildren<Label>(true), isUpper ? CapitalOf(key.letter) : key.letter);
}

void LetterPad::Erase() {
    if (!field) return;
    field->Erase();
    // Once the field is empty again, the next letter is the first one and may need its capital.
    ShowLetters(field->beginsWithCapital && field->text.empty());
}

void LetterPad::GoBack() {
    if (!field) return;
    // Going back first erases what is typed, and gives the field up only when nothing is left in
    // it.
    if (field->text.empty()) field->GiveUp();
    else Erase();
}

void LetterPad::Submit() {
    if (!field) return;
    if (field->formButton) field->formButton->Select();  // which leaves the letters
    else field->Submit();
}

}  // namespace vorlan
