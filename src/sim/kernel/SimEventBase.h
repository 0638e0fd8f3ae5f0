#pragma once

#include "base/Describe.h"

#include <cstdint>

namespace vorlan::sim {

class SimGame;

// News from a tick to the world outside. A frame keeps its events in a list; the session takes them from there,
// delivers them and gives them back to their pool.
struct SimEventBase {
    SimEventBase* Tail = nullptr;  // the event raised before this one
    int32_t Tick = 0;              // on which it was raised

    virtual ~SimEventBase() = default;
    virtual int32_t GetHashCode() const = 0;  // of its type and payload, to know it again after a rollback
    virtual bool Synced() const = 0;          // true: only from verified ticks. false: at once, from predicted ones too
    virtual int32_t Id() const = 0;
    virtual void Raise(SimGame* game) = 0;  // calls the subscribers
    virtual void Release() = 0;             // back to its pool
};
VORLAN_DESCRIBE(SimEventBase, (), ())

}  // namespace vorlan::sim
