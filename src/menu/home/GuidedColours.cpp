/*
 * Recolours the pictures and texts under a control while a guide is at work, and undoes it
 * afterwards. The first unusual look collects them, each later one works from their own colours
 * and not from the dimmed ones, and a usual look gives these back and forgets the items.
 */
#include "menu/home/GuidedColours.h"

#include "engine/objects/SceneObject.h"

namespace vorlan {

template <class Element>
static void Collect(const SceneObject& base, std::vector<TutorialSelectableItem<Element>>& items) {
    for (Element* element : base.GetComponentsInChildren<Element>(true))
        items.push_back({element, element->colour, element->colour});
}

// What nobody sees, as the ground that takes the presses of a chest, stays unseen.
template <class Element, class Colouring>
static void Colour(std::vector<TutorialSelectableItem<Element>>& items, Colouring colouring) {
    for (TutorialSelectableItem<Element>& each : items) {
        if (!each.item) continue;
        glm::vec4& colour = each.item->colour;
        // A dimmed item that someone has since turned red takes red as its own colour, and is
        // dimmed from that.
        if (colour != each.shownColor) each.enabledColor = colour;
        colour = each.shownColor = each.enabledColor.a > 0 ? colouring(each.enabledColor) : each.enabledColor;
    }
}

void GuidedColours::Show(const SceneObject& base, const Look& look) {
    if (look.IsUsual()) return GiveBack();
    if (childImages.empty() && childTexts.empty()) {
        Collect(base, childImages);
        Collect(base, childTexts);
    }
    auto withAlpha = [](glm::vec4 own, std::optional<float> alpha) {
        return glm::vec4(glm::vec3(own), alpha.value_or(own.a));
    };
    Colour(childImages, [&](glm::vec4 own) { return look.imageColour.value_or(withAlpha(own, look.imageAlpha)); });
    Colour(childTexts, [&](glm::vec4 own) { return withAlpha(own, look.textAlpha); });
}

void GuidedColours::GiveBack() {
    auto own = [](glm::vec4 colour) { return colour; };
    Colour(childImages, own);
    Colour(childTexts, own);
    // Emptied so that the next Show collects afresh, with children added meanwhile.
    childImages.clear();
    childTexts.clear();
}

}  // namespace vorlan
