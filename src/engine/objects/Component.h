#pragma once

#include "engine/objects/Ref.h"
#include "engine/objects/Routine.h"

#include <concepts>
#include <cstddef>
#include <cstdint>
#include <limits>
#include <vector>

namespace vorlan {

class Collider;
class DeveloperGui;
class SceneObject;
struct FrameTime;

// A piece of behaviour on an object of a scene. The engine calls its hooks in this order:
//
//   OnCreate      once, when the object becomes active for the first time; of a whole scene before anything else
//   OnEnable      whenever object and component have both become active, before SetActive returns
//   OnStart       once, before the first OnFrame
//   OnFrame, OnLateFrame   each rendered frame
//   OnDisable     whenever one of the two is no longer active
//   OnDestroy     once, at the end of the frame in which it was destroyed
//
// Hooks may activate, move, create and destroy whatever they like, their own object included. An exception ends only
// the hook that threw it and is logged.
//
// What a scene file may set and bind stands once, in the component's source file:
//
//   VORLAN_COMPONENT(Spinner, Component, (speed, axis), (Stop))
class Component : public Referable {
public:
    ~Component() override = default;

    SceneObject& Object() const { return *object; }
    bool IsEnabled() const { return enabled; }
    void SetEnabled(bool value);
    bool IsActiveAndEnabled() const;
    bool IsDoomed() const;  // alone or with an object above it: gone at the end of the frame

    // The same component as one of its other classes, or none. Like dynamic_cast, but quick: the answer is the same for all
    // components of a class.
    template <class T>
    T* As();

    // Runs the routine up to its first wait before it returns, and then once a frame. It ends with the component and
    // whenever the object is deactivated, for good; disabling the component alone doesn't end it.
    RoutineHandle StartRoutine(Routine routine);
    // For a lambda that is a routine: keeps what it captured as long as the routine runs.
    template <std::invocable Function>
    RoutineHandle StartRoutine(Function function);
    void StopRoutine(RoutineHandle& routine);  // the handle is empty afterwards
    void StopAllRoutines();

protected:
    virtual void OnCreate() {}
    virtual void OnEnable() {}
    virtual void OnStart() {}
    virtual void OnFrame() {}
    virtual void OnLateFrame() {}
    virtual void OnDisable() {}
    virtual void OnDestroy() {}
    virtual void OnPause(bool) {}  // the application went to the background or came back
    virtual void OnQuit() {}
    virtual void OnTriggerEnter(Collider&) {}  // that came into a trigger on this object
    virtual void OnGui(DeveloperGui&) {}       // for windows that only developers see

    const FrameTime& Time() const;

private:
    void SetKind();  // once it is complete

    friend class SceneObject;
    friend void Destroy(Component* component);
    friend class Engine;
    friend class DeveloperGui;
    friend class TriggerContacts;

    static const bool isKnown;  // to content files, with "enabled"

    SceneObject* object = nullptr;
    uint32_t kind = 0;  // each class has another; 0 until it belongs to an object
    bool enabled = true;
    bool isCreated = false;  // OnCreate was called
    bool isRunning = false;  // between OnEnable and OnDisable
    bool isStarted = false;
    bool isListed = false;   // in the engine's list of what it steps
    bool isIndexed = false;  // and in that of its kind
    bool isDoomed = false;   // will be gone at the end of the frame
    bool isDying = false;    // is being removed right now
};

template <class T>
T* Component::As() {
    constexpr ptrdiff_t Unknown = std::numeric_limits<ptrdiff_t>::max(), None = Unknown - 1;
    if (kind == 0) return dynamic_cast<T*>(this);
    static std::vector<ptrdiff_t> ways;  // from a component to its part of class T, by kind
    if (kind >= ways.size()) ways.resize(kind + 64, Unknown);
    ptrdiff_t& way = ways[kind];
    if (way == Unknown) {
        T* found = dynamic_cast<T*>(this);
        way = found ? reinterpret_cast<char*>(found) - reinterpret_cast<char*>(this) : None;
    }
    return way == None ? nullptr : reinterpret_cast<T*>(reinterpret_cast<char*>(this) + way);
}

template <std::invocable Function>
RoutineHandle Component::StartRoutine(Function function) {
    auto kept = std::make_shared<Function>(std::move(function));
    return StartRoutine((*kept)().Keeping(kept));
}

}  // namespace vorlan
