#pragma once

#include "hud/LessonPlate.h"

namespace vorlan {

// What one may tell somebody who fights, the most urgent last.
enum class Urgency {
    General,  // how to win, and what there is to see
    AtHand,   // what he can do here and now
    Saving,   // what keeps him from being lost
};

// Of all that has something to say in a match, only the most urgent is shown. Of two alike, the first ends. What
// is general waits until there is room for it that hides nobody.
class Hints : public Component {
public:
    void Ask(LessonPlate& plate, Urgency urgency);  // in each frame in which it is to be shown
    bool IsShown(const LessonPlate& plate) const { return shown.Get() == &plate; }

private:
    void OnLateFrame() override;

    Ref<LessonPlate> shown, next;
    Urgency urgency = Urgency::General;  // of the next
};

}  // namespace vorlan
