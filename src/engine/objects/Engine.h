#pragma once

#include "base/Listeners.h"
#include "engine/objects/AssetLibrary.h"
#include "engine/objects/FrameTime.h"
#include "engine/objects/Routine.h"
#include "engine/objects/SceneObject.h"
#include "engine/objects/Screen.h"

#include <array>
#include <map>
#include <memory>
#include <random>
#include <string>
#include <typeindex>
#include <utility>
#include <vector>

namespace vorlan {

// What happens in a rendered frame, in this order. The engine does its own part of a stage first, then whatever others
// have put there: devices and connections, the simulation, tweens, animation, layout and drawing.
enum class FrameStage {
    Scenes,      // a loaded scene takes the place of the old one
    Notices,     // devices, connections
    Simulation,  // ticks and their events
    ViewUpdate,
    Start,      // OnStart
    FrameStep,  // OnFrame
    Routines,
    Tweens,
    LateStep,  // OnStart of what has appeared since, OnLateFrame
    Animation,
    Layout,
    Drawing,
    EndOfFrame,  // routines that waited for the drawing
    Removal,     // of all that was destroyed
    Count
};

// The scene with all its objects, and the clock they live by. A window or a test steps it, frame by frame. There is one
// at a time.
class Engine {
public:
    Engine();
    ~Engine();
    static Engine& Current();

    // What belongs to an engine beside its scenes, one of each type: devices, sound, preferences. Made when first used,
    // or with the engine for types that take part in every frame and say so with AddPart.
    template <class T>
    T& Part();
    template <class T>
    static bool AddPart() {
        return AddPart([](Engine& engine) { engine.Part<T>(); });
    }

    FrameTime time;
    Screen screen;
    AssetLibrary assets;
    std::mt19937 random;  // for what players see and hear; always the same until somebody seeds it
    Routines routines;

    // engine.At(FrameStage::Drawing).Add([] { ... })
    Listeners<>& At(FrameStage stage) { return stages[size_t(stage)]; }
    void Step(float seconds = 1.0f / 60);

    void Pause(bool paused);  // the application goes to the background or comes back
    Listeners<bool> Paused;
    void Quit();  // at the end of the frame
    bool IsQuitting() const { return isQuitting; }

    // For stages that have hooks of their own: calls one on all active components, or on those of one object. What one
    // of them throws is logged and ends only its own hook.
    using Hook = std::function<void(Component&)>;
    void CallForAll(const Hook& hook, const char* name);
    void CallForAll(const SceneObject& object, const Hook& hook, const char* name);

    // All enabled components of a type, in no order that lasts. It asks nobody else, unlike FindAll, and costs next to
    // nothing.
    template <class T>
    std::vector<T*> Running();

    // Scenes are objects without a parent. The active one takes what is made without a parent.
    SceneObject& ActiveScene() { return *scene; }
    std::array<SceneObject*, 2> Scenes() { return {scene.get(), kept.get()}; }
    // Removes all objects but the kept ones, then creates, enables and, in this frame, starts those of the new scene.
    void ReplaceScene(std::unique_ptr<SceneObject> next);
    // Puts a loose tree below a parent or at the top of the active scene.
    SceneObject& Adopt(std::unique_ptr<SceneObject> object, SceneObject* parent);

private:
    friend class Component;
    friend class SceneObject;
    friend void Destroy(SceneObject* object);
    friend void Destroy(Component* component);
    friend void KeepAcrossScenes(SceneObject& object);

    static bool AddPart(void (*begin)(Engine& engine));
    void UpdateLife(const SceneObject& object);
    void UpdateLife(const std::vector<Ref<Component>>& components);
    static void DropStopped(std::vector<Ref<Component>>& list, bool Component::* isOnIt);
    void CallStart();
    void CallFrameStep(void (Component::*hook)(), const char* name);
    void EndLife(SceneObject& object);  // the last hooks of all below it
    void EndLife(Component& component);
    void RemoveDoomed();

    std::map<std::type_index, std::shared_ptr<void>> parts;
    std::array<Listeners<>, size_t(FrameStage::Count)> stages;
    std::unique_ptr<SceneObject> scene;   // the active one
    std::unique_ptr<SceneObject> kept;    // holds what outlives it
    std::vector<Ref<Component>> running;  // in the order of their first OnEnable
    bool hasStopped = false;              // some of them
    struct Kind {
        std::vector<Ref<Component>> Running;
        bool HasStopped = false;  // some of them
    };
    std::vector<Kind> kinds;
    std::vector<Ref<Component>> toStart;
    std::vector<AnyRef> doomed;
    bool isQuitting = false;
};

template <class T>
T& Engine::Part() {
    if (auto found = parts.find(typeid(T)); found != parts.end()) return *static_cast<T*>(found->second.get());
    std::shared_ptr<T> made;
    if constexpr (std::is_constructible_v<T, Engine&>) made = std::make_shared<T>(*this);
    else made = std::make_shared<T>();
    parts.emplace(typeid(T), made);
    return *made;
}

template <class T>
std::vector<T*> Engine::Running() {
    std::vector<T*> all;
    for (Kind& kind : kinds) {
        if (std::exchange(kind.HasStopped, false)) DropStopped(kind.Running, &Component::isIndexed);
        if (kind.Running.empty() || !kind.Running.front()->template As<T>()) continue;
        for (const Ref<Component>& ref : kind.Running) all.push_back(ref->template As<T>());
    }
    return all;
}

// Components of a type in all scenes, in the order of their trees.
template <class T>
std::vector<T*> FindAll(bool withInactive = false) {
    std::vector<T*> all;
    for (SceneObject* scene : Engine::Current().Scenes()) {
        auto found = scene->GetComponentsInChildren<T>(withInactive);
        all.insert(all.end(), found.begin(), found.end());
    }
    return all;
}

template <class T>
T* FindFirst() {
    for (SceneObject* scene : Engine::Current().Scenes())
        if (T* found = scene->GetComponentInChildren<T>()) return found;
    return nullptr;
}

}  // namespace vorlan
