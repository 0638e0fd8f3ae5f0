#pragma once

#include "engine/objects/Engine.h"

#include <glm/glm.hpp>

#include <algorithm>
#include <utility>
#include <vector>

namespace vorlan {

// Waits until something holds on the finished screen, or until patience is at its end. That counts by the game's frames, so
// that on a busy machine it lasts for longer.
template <class Condition>
class Soon : public Wait {
public:
    Soon(float patience, Condition condition) : condition(std::move(condition)), patience(patience) {}
    bool IsOver() override {
        constexpr float LongestFrame = 0.05f;
        patience -= std::min(Engine::Current().time.unscaledDelta, LongestFrame);
        return condition() || patience < 0;
    }
    WaitEnds Ends() const override { return WaitEnds::AfterDrawing; }

private:
    Condition condition;
    float patience;  // seconds
};

// Holds once it has been told the same for a while. What slides in may stand still for a frame or two before it does.
class Stillness {
public:
    bool IsStill(const std::vector<glm::vec2>& now) {
        frames = now == last ? frames + 1 : 0;
        last = now;
        return frames >= 4;
    }

private:
    int frames = 0;
    std::vector<glm::vec2> last;
};

}  // namespace vorlan
