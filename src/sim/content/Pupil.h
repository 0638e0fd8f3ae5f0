#pragma once

#include "sim/frame/Frame.h"

namespace vorlan::sim {

// Somebody who does what each lesson of the tutorial asks for, with the buttons that it lets him use.
class Pupil {
public:
    explicit Pupil(const Frame& frame);

    Input Answer() const;

private:
    const TutorialInfo& Lessons() const { return frame.Global().TutorialInfo; }
    bool Taps(int ticks) const { return frame.Number % ticks < 4; }  // once in so many
    Input GoTo(FixedVector2 place) const;
    Input RiseTo(FixedVector2 place) const;
    Input Strike(SimButton Input::* button, Fixed reach) const;
    Input Practise(TutorialActionTypes action) const;

    const Frame& frame;
    const Character* self = nullptr;  // none until he has chosen a fighter
};

}  // namespace vorlan::sim
