#pragma once

#include <iterator>

namespace vorlan {

// Looks at two entries whenever another one may be added, in turn, so that a table forgets what is old and nobody ever waits
// until all of it has been gone through.
template <class Map, class Condition>
void EraseGradually(Map& map, typename Map::iterator& next, Condition isOld) {
    for (int i = 0; i < 2 && !map.empty(); ++i) {
        if (next == map.end()) next = map.begin();
        next = isOld(*next) ? map.erase(next) : std::next(next);
    }
}

}  // namespace vorlan
