#pragma once

#include "sim/frame/Frame.h"

#include <functional>
#include <string>
#include <vector>

namespace vorlan {

// The moments of a match worth a picture, each taken once. Those of the fight keep some seconds apart, so that each shows
// another scene.
class Gallery {
public:
    Gallery();
    // The names of the moments that this frame of the match shows and nobody has had yet.
    std::vector<std::string> Take(const sim::Frame& frame);
    bool IsComplete() const { return moments.empty(); }

private:
    struct Moment {
        std::string name;
        std::function<bool(const sim::Frame&)> isNow;
        bool isOfTheFight = true;
        int delay = 0;        // frames from its beginning to the picture
        int framesLeft = -1;  // once it has begun
    };
    std::vector<Moment> moments;
    int pause = 0;  // frames until the next one of the fight may begin
};

}  // namespace vorlan
