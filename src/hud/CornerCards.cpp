/*
 * On phones this spreads the active children over two columns, one at each side of the parent, and
 * places them anew on each late frame; elsewhere it disables itself.
 */
#include "hud/CornerCards.h"

#include "engine/canvas/Layout.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/Rectangle.h"
#include "engine/objects/SceneObject.h"
#include "engine/platform/Platform.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(CornerCards, Component, (size, left, right, step), ())

void CornerCards::OnCreate() {
    SetEnabled(Platform::Current().isMobile);
    if (!IsEnabled()) return;
    for (SceneObject* card : Object().Children()) {
        if (auto* element = card->GetComponent<LayoutElement>()) element->ignoresLayout = true;
        card->transform.SetLocalScale(glm::vec3(size));
    }
}

void CornerCards::OnLateFrame() {
    std::vector<SceneObject*> cards = Object().Children();
    std::erase_if(cards, [](const SceneObject* card) { return !card->IsActive(); });
    const float end = Object().Parent()->GetRectangle()->Size().x / 2;
    // An odd card goes to the left: of five, three stand there and two at the right, each side
    // counting its rows from zero.
    const size_t atLeft = (cards.size() + 1) / 2;
    for (size_t i = 0; i < cards.size(); ++i) {
        Rectangle& place = *cards[i]->GetRectangle();
        // In a parent 1000 wide, a card of 100 at size 0.8 has a half of 40; with left 20 its x is
        // -440.
        const float half = place.sizeDelta.x * size / 2;
        const bool isLeft = i < atLeft;
        place.anchoredPosition = {
            isLeft ? half + left - end : end - right - half, -step * float(isLeft ? i : i - atLeft), 0};
    }
}

}  // namespace vorlan
