#pragma once

#include "engine/controls/EventReceivers.h"
#include "engine/objects/Component.h"

#include <glm/glm.hpp>

namespace vorlan {

class Rectangle;

// Shows a part of something larger, which players drag, flick or turn the wheel over.
class ScrollView : public Component, public DragReceiver, public ScrollReceiver {
public:
    bool horizontal = false;
    bool vertical = true;
    Ref<Rectangle> content;
    Ref<Rectangle> viewport;  // with a mask; without one the view's own rectangle

    // 0 shows the left or lower end of the content, 1 the right or upper one.
    glm::vec2 NormalizedPosition() const;
    void SetNormalizedPosition(glm::vec2 position);
    // Scrolls just as far as it takes, and by `margin` beyond, gently: the higher `pull`, the sooner it is there.
    void Reveal(const Rectangle& target, float margin, float pull);
    const Rectangle& Viewport() const;
    glm::vec2 Offset() const;  // how much of the content is hidden at the left and at the top

private:
    static constexpr float Pull = 14;

    void OnLateFrame() override;
    bool OnBeginDrag(const Drag& drag) override;
    void OnDrag(const Drag& drag) override;
    void OnEndDrag(const Drag& drag) override;
    void OnScroll(glm::vec2 lines) override;

    glm::vec2 Hidden() const;  // how much longer the content is than what shows it
    void SetOffset(glm::vec2 offset);
    float Scale() const;

    glm::vec2 speed{0};  // units a second after it was let go
    glm::vec2 goal{0};
    float pull = Pull;  // towards it
    bool isDragged = false;
    bool hasGoal = false;
};

}  // namespace vorlan
