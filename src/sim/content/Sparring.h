#pragma once

#include "sim/content/ShippedContent.h"
#include "sim/content/SparringMatch.h"

namespace vorlan::sim {

// For tests that press the buttons of two fighters.
class Sparring : public ShippedContent, protected SparringMatch {
protected:
    // Both wait on the deck, facing each other.
    void Stand(double one, double other) {
        Play(90, {});  // until nobody flies any more
        Place(0, {Fixed::FromFloat(float(one)), 0.95_fp}, 1);
        Place(1, {Fixed::FromFloat(float(other)), 0.95_fp}, -1);
        Play(20, {});
        ASSERT_EQ(State(), "Idle");
    }
};

}  // namespace vorlan::sim
