#pragma once

namespace vorlan::sim {

class Frame;

// A part of the rules that runs once a tick. Systems hold no data: everything lies in the frame.
//
// A system hears a signal by having a function of the signal's name, see Signals.h:
//     void OnHit(Frame& frame, AttackInfo attackInfo, Character& character, Attack& attack);
struct SimSystemBase {
    virtual ~SimSystemBase() = default;
    virtual bool StartEnabled() const { return true; }
    virtual void OnInit(Frame&) {}  // at the start of a match, whether enabled or not
    virtual void OnEnabled(Frame&) {}
    virtual void OnDisabled(Frame&) {}
    virtual void Update(Frame&) {}
};

}  // namespace vorlan::sim
