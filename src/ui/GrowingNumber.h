#pragma once

#include "engine/canvas/Label.h"

namespace vorlan {

// A number that counts up to its new value, and says how much has come.
class GrowingNumber : public Component {
public:
    Ref<Label> number;
    Ref<Label> gain;
    float delay = 0;  // seconds, like the others
    float duration = 0.6f;
    float gainDuration = 0;  // until the gain goes; without one it stays

    void Show(int value);
    void Grow(int from, int to);

private:
    Routine CRGrow(int from, int to);

    RoutineHandle growing;
};

}  // namespace vorlan
