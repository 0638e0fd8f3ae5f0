/*
 * Holds what components share: whether they are enabled, the number of their class, and the way to
 * the current engine for routines and time.
 */
#include "engine/objects/Component.h"

#include "engine/objects/AuthoredType.h"
#include "engine/objects/Engine.h"
#include "engine/objects/SceneObject.h"

#include <typeindex>
#include <unordered_map>

namespace vorlan {

// A static member may name the private field. As void is no described class, climbing through the
// bases ends here.
const bool Component::isKnown = AuthoredTypes::Add({"Component", typeid(Component), typeid(void), nullptr,
    {AuthoredField::Of<Component, &Component::enabled>("enabled")},
    {AuthoredOperation::Of<Component, &Component::SetEnabled>("SetEnabled")}});

void Component::SetKind() {
    static std::unordered_map<std::type_index, uint32_t> kinds;
    // Numbers start at 1, since 0 means that none was given yet; a class already in the map keeps
    // its number.
    kind = kinds.emplace(typeid(*this), uint32_t(kinds.size() + 1)).first->second;
}

void Component::SetEnabled(bool value) {
    if (enabled == value) return;
    enabled = value;
    // Without an object there is no life to update yet, so the flag alone changes.
    if (object) Engine::Current().UpdateLife({Ref<Component>(this)});
}

bool Component::IsActiveAndEnabled() const { return enabled && !isDying && object->IsActiveInHierarchy(); }

RoutineHandle Component::StartRoutine(Routine routine) {
    return Engine::Current().routines.Start(*this, std::move(routine));
}

// The handle is emptied first, so whatever Stop sets off already finds it empty.
void Component::StopRoutine(RoutineHandle& routine) { std::exchange(routine, {}).Stop(); }

void Component::StopAllRoutines() { Engine::Current().routines.StopAllOf(*this); }

const FrameTime& Component::Time() const { return Engine::Current().time; }

bool Component::IsDoomed() const {
    if (isDoomed) return true;
    for (const SceneObject* ancestor = object; ancestor; ancestor = ancestor->Parent())
        if (ancestor->isDoomed) return true;
    return false;
}

}  // namespace vorlan
