#pragma once

#include "sim/frame/Frame.h"

#include <functional>
#include <string>
#include <vector>

namespace vorlan {

// The moments of a match worth a picture, each taken once, the first time it is seen.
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
        int framesLeft = -1;  // until the picture, once it has begun
        int delay = 0;
    };
    std::vector<Moment> moments;
};

}  // namespace vorlan
