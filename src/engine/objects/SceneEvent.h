#pragma once

#include "base/Listeners.h"
#include "engine/objects/Authored.h"

#include <optional>
#include <string>
#include <variant>
#include <vector>

namespace vorlan {

// What a widget hands on with its event.
using EventValue = std::variant<std::monostate, bool, int, float, std::string>;

template <>
struct JsonFormat<EventValue> {
    static void Read(const JsonPlace& place, EventValue& value);
    static boost::json::value Write(const EventValue& value);
};

// The value as a parameter of type T; numbers convert into each other. Throws when it doesn't fit.
template <class T>
T FromEventValue(const EventValue& value) {
    return std::visit(
        [](const auto& held) -> T {
            using Held = std::decay_t<decltype(held)>;
            if constexpr (std::is_same_v<Held, T>) return held;
            else if constexpr (std::is_arithmetic_v<Held> && std::is_arithmetic_v<T>) return T(held);
            else if constexpr (std::is_same_v<Held, int> && std::is_enum_v<T>) return T(held);
            else throw std::invalid_argument("the event's value doesn't fit the operation");
        },
        value);
}

template <class T, class Class, class Result>
void CallWithEventValue(T& target, Result (Class::*method)(), const EventValue&) {
    (target.*method)();
}
template <class T, class Class, class Result, class Parameter>
void CallWithEventValue(T& target, Result (Class::*method)(Parameter), const EventValue& value) {
    (target.*method)(FromEventValue<std::decay_t<Parameter>>(value));
}

// One authored line of an event: {"object": "Menu/Manager", "call": "OnReloadScene"}. The operation belongs to the
// first component of the object that has one of that name, or is "SetActive" of the object itself.
struct EventBinding {
    Ref<SceneObject> object;
    std::string call;
    std::optional<EventValue> with;  // in place of the widget's own value

    void Call(const EventValue& value) const;
};
VORLAN_DESCRIBE(EventBinding, (), (object, call, with))

// Something a component tells others about, as a field that scene files may bind to operations and code may listen to:
//
//     SceneEvent<> onClick;
//     SceneEvent<float> onValueChanged;
template <class... Argument>
    requires(sizeof...(Argument) <= 1)
class SceneEvent {
public:
    std::vector<EventBinding> bindings;

    SceneEvent() = default;
    SceneEvent(const SceneEvent& other) : bindings(other.bindings) {}  // who listens in code stays with the original
    SceneEvent& operator=(const SceneEvent& other) {
        bindings = other.bindings;
        return *this;
    }

    [[nodiscard]] Subscription Add(std::function<void(Argument...)> function) {
        return listeners.Add(std::move(function));
    }
    void Invoke(Argument... argument) {
        EventValue value;
        if constexpr (sizeof...(Argument) == 1) value = EventValue(argument...);
        for (const EventBinding& binding : std::vector(bindings)) binding.Call(value);
        listeners.Call(argument...);
    }

    void FollowCopies(const CopyMap& copies) { vorlan::FollowCopies(bindings, copies); }

private:
    Listeners<Argument...> listeners;
};

void ReadEventBindings(const JsonPlace& place, std::vector<EventBinding>& bindings);

template <class... Argument>
struct JsonFormat<SceneEvent<Argument...>> {
    static void Read(const JsonPlace& place, SceneEvent<Argument...>& event) {
        ReadEventBindings(place, event.bindings);
    }
    static boost::json::value Write(const SceneEvent<Argument...>& event) { return WriteJson(event.bindings); }
};

}  // namespace vorlan
