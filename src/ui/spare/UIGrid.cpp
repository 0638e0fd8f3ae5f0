/*
 * Builds a list by copying a template row under wrapper for each record and handing it texts, icon
 * and colour. The number of kept records picks the next colour, so Clear also starts the colours
 * afresh.
 */
#include "ui/spare/UIGrid.h"

#include "app/OptionalParts.h"
#include "engine/objects/AuthoredType.h"

#include <charconv>

namespace vorlan {

VORLAN_COMPONENT(UIGrid, Component, (wrapper, unEvenBackgroundColor, evenBackgroundColor, record), (Clear))
VORLAN_COMPONENT(UIGridRecord, Component, (name, value, icon, background, slider), ())

void UIGridRecord::Initialise(
    const std::string& newName, const std::string& newValue, Sprite* image, glm::vec4 colour) {
    SetText(name, newName);
    SetText(value, newValue);
    if (background) background->colour = colour;
    if (icon) icon->sprite = image;
    SetShown(icon, image != nullptr);
    int number = 0;
    const char* end = newValue.data() + newValue.size();
    // The whole text must parse: "12" moves the slider, while "12.5" stops at the dot. Parsing
    // empty text also stops at end, hence the extra check.
    const bool isWhole = std::from_chars(newValue.data(), end, number).ptr == end && !newValue.empty();
    if (slider && isWhole) slider->SetValue(float(number));
}

void UIGrid::Clear() {
    // This takes every child, so the template in record must lie outside wrapper.
    for (SceneObject* row : wrapper->Children()) Destroy(row);
    records.clear();
}

void UIGrid::CreateRecord(const std::string& key, const std::string& value, Sprite* image) {
    UIGridRecord& row = Instantiate(*record, wrapper.Get());
    row.Object().SetActive(true);
    row.Initialise(key, value, image, records.size() % 2 == 0 ? unEvenBackgroundColor : evenBackgroundColor);
    records.emplace_back(row);
}

}  // namespace vorlan
