/*
 * Opens a list of options above everything else on the canvas and takes over the chosen one. Open
 * lays a transparent ground over the canvas, copies the list onto it and has AddLine copy its
 * first button for each option. A click on a line closes the list and sets the value, while a
 * click on the ground or going back only closes it. `opened` is the ground, and it owns all that
 * was made, so Close needs to destroy only that.
 */
#include "engine/controls/Dropdown.h"

#include "engine/canvas/Image.h"
#include "engine/canvas/Layout.h"
#include "engine/controls/Button.h"
#include "engine/controls/EventReceivers.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/Rectangle.h"

#include <algorithm>

namespace vorlan {

// Lies over the whole canvas below an open list, so that a press beside it closes it.
class DropdownGround : public Selectable, public CancelReceiver {
public:
    Ref<Dropdown> dropdown;

private:
    void OnClick() override { OnCancel(); }
    void OnCancel() override {
        if (dropdown) dropdown->Close();
    }
};

VORLAN_COMPONENT(Dropdown, Selectable, (options, value, caption, list, onValueChanged), (Open, Close))
VORLAN_COMPONENT(DropdownGround, Selectable, (), ())

void Dropdown::SetOptions(std::vector<DropdownOption> newOptions) {
    options = std::move(newOptions);
    // The inner max keeps the upper bound from falling below the lower one when there are no
    // options; the value is then 0.
    value = std::clamp(value, 0, std::max(int(options.size()) - 1, 0));
    ShowCaption();
}

// Out of range means the nearest option. Listeners hear only of a value that differs from the one
// before, but the caption is written in any case.
void Dropdown::SetValue(int newValue, bool notifies) {
    if (options.empty()) return;
    newValue = std::clamp(newValue, 0, int(options.size()) - 1);
    const bool isNew = std::exchange(value, newValue) != newValue;
    ShowCaption();
    if (isNew && notifies) onValueChanged.Invoke(value);
}

void Dropdown::ShowCaption() {
    // As size_t a negative value becomes huge, so one comparison rules out both ends.
    if (caption && size_t(value) < options.size()) caption->text = options[size_t(value)].text;
}

void Dropdown::OnEnable() {
    Selectable::OnEnable();
    ShowCaption();
}

void Dropdown::OnDisable() {
    Selectable::OnDisable();
    Close();
}

void Dropdown::AddLine(const SceneObject& line, int index) {
    SceneObject& copy = Instantiate(line, line.Parent());
    copy.SetActive(true);
    constexpr float MostAtFullHeight = 8;  // more share what the screen has
    // With 10 options each line keeps 8 / 10 of its height, and together they are as tall as 8
    // full ones.
    if (auto* height = copy.GetComponent<LayoutElement>())
        height->preferredHeight *= std::min(1.0f, MostAtFullHeight / float(options.size()));
    const DropdownOption& option = options[size_t(index)];
    if (SceneObject* text = copy.Find("Text")) text->GetComponent<Label>()->text = option.text;
    if (SceneObject* icon = copy.Find("Icon")) {
        icon->GetComponent<Image>()->sprite = option.image;
        icon->SetActive(bool(option.image));
    }
    if (SceneObject* chosen = copy.Find("Chosen")) chosen->SetActive(index == value);
    auto* button = copy.GetComponent<Button>();
    if (!button) return;
    listening.push_back(button->onClick.Add([this, index] {
        Close();
        SetValue(index);
    }));
    // Keys start from the current option.
    if (index == value) button->Select();
}

void Dropdown::Open() {
    Canvas* canvas = Canvas::Of(Object());
    if (opened || !list || !canvas || options.empty()) return;
    SceneObject& ground = NewObject(Object().name + "List", &canvas->Object());
    ground.AddComponent<Rectangle>().Stretch();
    ground.AddComponent<Image>().colour = {0, 0, 0, 0};
    auto& closer = ground.AddComponent<DropdownGround>();
    // Keeps SelectAny from giving the selection to the ground.
    closer.takesKeys = false;
    closer.dropdown = *this;
    opened = ground;

    // Read from the original, since the copy gets another parent. With both anchors at one point
    // sizeDelta is the size itself, and the position is set last because anchors and size would
    // shift it.
    const glm::vec3 place = list->transform.Position();
    const glm::vec2 size = list->GetRectangle()->Size();
    SceneObject& shown = Instantiate(*list, &ground);
    Rectangle& rectangle = *shown.GetRectangle();
    rectangle.anchorMin = rectangle.anchorMax = {0.5f, 0.5f};
    rectangle.sizeDelta = size;
    shown.transform.SetPosition(place);
    shown.SetActive(true);
    const auto* line = shown.GetComponentInChildren<Button>(true);
    if (!line) return;
    SceneObject& original = line->Object();
    for (int i = 0; i < int(options.size()); ++i) AddLine(original, i);
    // Only after the copying, for which it is the model.
    original.SetActive(false);
    KeepOnScreen(shown);
}

// Opens upwards where there is no room below.
void Dropdown::KeepOnScreen(SceneObject& shown) const {
    // The corners are right only once the new lines have been laid out.
    RebuildLayout(shown);
    const Rectangle& own = *Object().GetRectangle();
    if (shown.GetRectangle()->WorldCorners()[0].y >= 0) return;
    Rectangle& rectangle = *shown.GetRectangle();
    // The list keeps its distance when it changes sides. If the control reaches from 100 to 140
    // and the list began at 95, its lower edge goes to 145. The pivot moves to that edge first, so
    // that the position means it.
    const float gap = own.WorldCorners()[0].y - rectangle.WorldCorners()[1].y;
    rectangle.pivot.y = 0;
    glm::vec3 place = shown.transform.Position();
    place.y = own.WorldCorners()[1].y + gap;
    shown.transform.SetPosition(place);
}

void Dropdown::Close() {
    if (!opened) return;
    listening.clear();
    opened->SetActive(false);
    Destroy(opened.Get());
    opened = nullptr;
    // Gives the selection back to the control that opened the list, unless that has been switched
    // off.
    if (IsActiveAndEnabled()) Select();
}

}  // namespace vorlan
