/*
 * Calls the hooks of components at set moments: when a tree becomes active, in the stages of a
 * frame, and before removal. UpdateLife compares components with the active flags around them and
 * calls what is due; it also fills running, kinds and toStart, from which later calls take whom to
 * ask. Destroyed objects wait in doomed until the Removal stage. Hooks may add, hide or destroy
 * objects, so the lists hold a Ref that is looked up anew, loops over lists that may grow go by
 * index, and flags change before their hook is called.
 */
#include "engine/objects/Engine.h"

#include "base/Outlive.h"
#include "engine/objects/AuthoredType.h"

#include <algorithm>

namespace vorlan {

static Engine* current = nullptr;

static std::vector<void (*)(Engine&)>& PartsOfEveryEngine() {
    static std::vector<void (*)(Engine&)> parts;
    return parts;
}

template <class Hook>
static void Guard(const Component& component, const char* name, Hook&& hook) {
    const auto what = [&] {
        return Format("{0} of {1} on {2}", {name, AuthoredTypes::NameOf(component), component.Object().Path()});
    };
    Outlive(what, hook);
}

// Inactive ones are included, for they may be due for OnDisable. The list is a copy, so hooks may
// change the tree while it is gone through.
static std::vector<Ref<Component>> ComponentsOf(const SceneObject& object) {
    std::vector<Ref<Component>> all;
    for (Component* component : object.GetComponentsInChildren<Component>(true)) all.emplace_back(component);
    return all;
}

Engine::Engine() {
    if (current) throw std::logic_error("there is an engine already");
    current = this;
    for (auto* place : {&scene, &kept}) {
        *place = std::make_unique<SceneObject>("");
        (*place)->isScene = true;
    }
    for (auto begin : PartsOfEveryEngine()) begin(*this);
}

bool Engine::AddPart(void (*begin)(Engine&)) {
    PartsOfEveryEngine().push_back(begin);
    return true;
}

Engine::~Engine() {
    // The last hooks run while scenes, parts and Current are all still there. The trees go before
    // the parts that their components may use.
    for (SceneObject* each : Scenes()) EndLife(*each);
    scene = nullptr;
    kept = nullptr;
    parts.clear();
    current = nullptr;
}

Engine& Engine::Current() {
    if (!current) throw std::logic_error("no engine is running");
    return *current;
}

void Engine::Step(float seconds) {
    time.Advance(seconds);
    for (int i = 0; i < int(FrameStage::Count); ++i) {
        auto stage = FrameStage(i);
        if (stage == FrameStage::Start) CallStart();
        if (stage == FrameStage::FrameStep) CallFrameStep(&Component::OnFrame, "OnFrame");
        if (stage == FrameStage::Routines) routines.Resume(false);
        // What FrameStep, Routines or Tweens enabled is started here, in time for OnLateFrame; its
        // first OnFrame comes in the next frame.
        if (stage == FrameStage::LateStep) {
            CallStart();
            CallFrameStep(&Component::OnLateFrame, "OnLateFrame");
        }
        if (stage == FrameStage::EndOfFrame) routines.Resume(true);
        if (stage == FrameStage::Removal) RemoveDoomed();
        At(stage).Call();
    }
}

void Engine::Pause(bool paused) {
    Paused.Call(paused);
    CallForAll([=](Component& component) { component.OnPause(paused); }, "OnPause");
}

void Engine::Quit() {
    if (std::exchange(isQuitting, true)) return;
    CallForAll([](Component& component) { component.OnQuit(); }, "OnQuit");
}

void Engine::ReplaceScene(std::unique_ptr<SceneObject> next) {
    EndLife(*scene);
    scene = std::move(next);
    scene->isScene = true;
    UpdateLife(*scene);
}

SceneObject& Engine::Adopt(std::unique_ptr<SceneObject> object, SceneObject* parent) {
    SceneObject& owner = parent ? *parent : ActiveScene();
    SceneObject& adopted = owner.Attach(std::move(object));
    UpdateLife(adopted);
    return adopted;
}

void Engine::UpdateLife(const SceneObject& object) { UpdateLife(ComponentsOf(object)); }

// Brings components in line with the active flags around them. Hooks may change those flags and call this again, so
// that each component is asked anew when its turn comes.
void Engine::UpdateLife(const std::vector<Ref<Component>>& components) {
    // Three passes over the whole list, so that all are disabled before the first is created, and
    // all created before the first is enabled: a and b give a create, b create, a enable, b
    // enable.
    for (const auto& ref : components) {
        Component* component = ref.Get();
        if (!component) continue;
        if (component->isRunning && !component->IsActiveAndEnabled()) {
            // Cleared before the hook, so that a nested call doesn't disable it again. It has run,
            // hence kinds has an entry for it.
            component->isRunning = false;
            hasStopped = kinds[component->kind].HasStopped = true;
            Guard(*component, "OnDisable", [&] { component->OnDisable(); });
        }
        // A component that is merely disabled keeps its routines; an inactive object ends them.
        if (!component->Object().IsActiveInHierarchy()) routines.StopAllOf(*component);
    }
    for (const auto& ref : components) {
        Component* component = ref.Get();
        if (!component || component->isCreated || !component->Object().IsActiveInHierarchy()) continue;
        component->isCreated = true;
        Guard(*component, "OnCreate", [&] { component->OnCreate(); });
    }
    for (const auto& ref : components) {
        Component* component = ref.Get();
        if (!component || !component->isCreated || component->isRunning || !component->IsActiveAndEnabled()) continue;
        component->isRunning = true;
        // A stopped component keeps its flags until DropStopped sweeps the list, so that one that
        // is disabled and enabled in between isn't entered twice.
        if (!std::exchange(component->isListed, true)) running.push_back(ref);
        if (!std::exchange(component->isIndexed, true)) {
            if (component->kind >= kinds.size()) kinds.resize(component->kind + 1);
            kinds[component->kind].Running.push_back(ref);
        }
        if (!component->isStarted) toStart.push_back(ref);
        Guard(*component, "OnEnable", [&] { component->OnEnable(); });
    }
}

void Engine::CallStart() {
    for (size_t i = 0; i < toStart.size(); ++i) {  // the list may grow meanwhile
        Component* component = toStart[i].Get();
        // One that isn't running now leaves the list all the same. UpdateLife enters it again when
        // it is next enabled, as isStarted is still false.
        if (!component || component->isStarted || !component->isRunning || component->IsDoomed()) continue;
        component->isStarted = true;
        Guard(*component, "OnStart", [&] { component->OnStart(); });
    }
    toStart.clear();
}

void Engine::DropStopped(std::vector<Ref<Component>>& list, bool Component::* isOnIt) {
    std::erase_if(list, [isOnIt](const Ref<Component>& ref) {
        // The flag tells UpdateLife whether to append. It is cleared together with the entry, so
        // that the component joins again, at the end, when it is enabled.
        Component* component = ref.Get();
        if (component && !component->isRunning) component->*isOnIt = false;
        return !component || !component->isRunning;
    });
}

void Engine::CallFrameStep(void (Component::*hook)(), const char* name) {
    // Sweeping waits for the start of a pass, so that no index shifts during the loop; whoever
    // stops meanwhile is skipped below. Doomed components still get their call.
    if (std::exchange(hasStopped, false)) DropStopped(running, &Component::isListed);
    for (size_t i = 0; i < running.size(); ++i) {
        Component* component = running[i].Get();
        if (!component || !component->isRunning || !component->isStarted) continue;
        Guard(*component, name, [&] { (component->*hook)(); });
    }
}

// Who is gone at the end of this frame may never have started, and hears nothing new.
static void Call(const Ref<Component>& component, const Engine::Hook& hook, const char* name) {
    const bool hears = component && component->IsActiveAndEnabled() && !component->IsDoomed();
    if (hears) Guard(*component, name, [&] { hook(*component); });
}

void Engine::CallForAll(const Hook& hook, const char* name) {
    // The copy of the Ref stays good when a hook enables something and running moves in memory.
    for (size_t i = 0; i < running.size(); ++i) Call(Ref(running[i]), hook, name);  // the list may grow meanwhile
}

void Engine::CallForAll(const SceneObject& object, const Hook& hook, const char* name) {
    std::vector<Ref<Component>> all;
    for (const auto& component : object.Components()) all.emplace_back(*component);
    for (const Ref<Component>& component : all) Call(component, hook, name);
}

void Engine::EndLife(SceneObject& object) {
    object.isDying = true;
    UpdateLife(object);
    for (const auto& component : ComponentsOf(object)) {
        const bool isStillInside = component && component->Object().IsInside(object);  // a hook may have saved it
        if (isStillInside) EndLife(*component);
    }
}

void Engine::EndLife(Component& component) {
    component.isDying = true;
    UpdateLife({Ref<Component>(component)});
    if (component.isCreated) Guard(component, "OnDestroy", [&] { component.OnDestroy(); });
    // Also needed when the component goes alone, as its object may stay active, and for routines
    // that the last hooks began.
    routines.StopAllOf(component);
}

void Engine::RemoveDoomed() {
    for (size_t i = 0; i < doomed.size(); ++i) {  // whatever these destroy in turn goes too
        Referable* target = doomed[i].Find();
        if (auto* object = dynamic_cast<SceneObject*>(target)) {
            EndLife(*object);
            object->Detach();
        } else if (auto* component = dynamic_cast<Component*>(target)) {
            EndLife(*component);
            component->Object().Drop(*component);
        }
    }
    doomed.clear();
}

}  // namespace vorlan
