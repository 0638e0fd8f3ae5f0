#pragma once

#include "engine/canvas/Label.h"
#include "match/flow/SimCallbacks.h"
#include "sim/frame/AbstractGameType.h"

namespace vorlan {

// A match of lives shows its clock only when it matters, one against time always.
class MatchClock : public SimCallbacks {
public:
    Ref<SceneObject> timer;
    Ref<Label> timerText;
    int timeToChangeText = 10;  // seconds left
    glm::vec4 timeToChangeColor{1, 0.4f, 0.25f, 1};

    void ShowTimer(const sim::GameState& state, const sim::AbstractGameType& type, bool isInfinite);

    void OnGameStart(sim::SimGame&) override { SetColour(usualColour); }
    void OnGameStartFromSnapshot(sim::SimGame&, int) override { SetColour(usualColour); }

private:
    void OnCreate() override;
    void OnFrame() override;
    void SetColour(glm::vec4 colour);

    glm::vec4 usualColour{1};
};

}  // namespace vorlan
