#pragma once

#include <stdexcept>

namespace vorlan {

// A pointer to something that may be gone: the match, the room. Whoever uses it without having asked gets an exception, which
// ends his hook and not the game.
template <class T>
class MayBeGone {
public:
    MayBeGone(T* target) : target(target) {}

    operator T*() const { return target; }
    T* operator->() const { return &**this; }
    T& operator*() const {
        if (!target) throw std::logic_error("used something that is gone");
        return *target;
    }

private:
    T* target;
};

}  // namespace vorlan
