#pragma once

#include "app/LocalizedText.h"
#include "hud/ColorChanger.h"

#include <deque>

namespace vorlan {

// How good the line is, and how many watch.
class SessionInfo : public Component {
public:
    Ref<SceneObject> sessionInfo;  // around all others
    Ref<SceneObject> pingWrapper;
    Ref<Label> pingText;
    float secondsToHoldPing = 3;  // over which it is averaged
    Ref<ColorChanger> pingColorChanger;
    Ref<SceneObject> slowLine;  // warns that presses come late
    Ref<SceneObject> spectatorsWrapper;
    Ref<Label> spectatorsAmountText;
    Ref<LocalizedText> spectatorsText;  // what so many do

    void ShowPing(int ping, float secondsSinceLast);  // averaged

private:
    void OnFrame() override;
    void ShowLine();
    void ShowSpectators();

    std::deque<int> pingStats;
};

}  // namespace vorlan
