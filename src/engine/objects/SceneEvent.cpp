/*
 * Carries events from scene files to the operations they name. Bindings are checked when they are
 * read, so a wrong name is reported at its place in the file. Each call then looks its receiver up
 * anew, because objects may have gone or changed since.
 */
#include "engine/objects/SceneEvent.h"

#include "base/Log.h"
#include "engine/objects/AuthoredType.h"

namespace vorlan {

void JsonFormat<EventValue>::Read(const JsonPlace& place, EventValue& value) {
    const boost::json::value& json = place.Value();
    if (json.is_bool()) value = json.get_bool();
    else if (json.is_int64()) value = int(json.get_int64());
    else if (json.is_double()) value = float(json.get_double());
    else value = std::string(place.Text());
}

boost::json::value JsonFormat<EventValue>::Write(const EventValue& value) {
    return std::visit(
        [](const auto& held) -> boost::json::value {
            if constexpr (std::is_same_v<std::decay_t<decltype(held)>, std::monostate>) return nullptr;
            else return WriteJson(held);
        },
        value);
}

// The first component in order wins; those without an authored type are passed over. Gives two
// null pointers when none fits.
static std::pair<Component*, const AuthoredOperation*> FindReceiver(const SceneObject& object, std::string_view call) {
    for (const auto& component : object.Components()) {
        const AuthoredType* type = AuthoredTypes::Find(*component);
        const AuthoredOperation* operation = type ? type->FindOperation(call) : nullptr;
        if (operation) return {component.get(), operation};
    }
    return {};
}

void EventBinding::Call(const EventValue& value) const {
    if (!object) return;
    try {
        const EventValue& handed = with ? *with : value;
        // Comes before the search, so a component's operation of the same name is never reached.
        if (call == "SetActive") return object->SetActive(FromEventValue<bool>(handed));
        auto [component, operation] = FindReceiver(*object, call);
        if (operation) operation->call(*component, handed);
    } catch (const std::exception& error) {
        // Asked again, since the operation may have destroyed the object before it threw.
        LogFault("{0} of {1} failed: {2}", call, object ? object->Path() : "a destroyed object", error.what());
    }
}

void ReadEventBindings(const JsonPlace& place, std::vector<EventBinding>& bindings) {
    ReadJson(place, bindings);
    for (size_t i = 0; i < bindings.size(); ++i) {
        const EventBinding& binding = bindings[i];
        // Must come first, as the next check looks into the object.
        if (!binding.object) place.At(i).At("object").Fail("nobody to call");
        if (binding.call != "SetActive" && !FindReceiver(*binding.object, binding.call).second)
            place.At(i).At("call").Fail("\"" + binding.object->name + "\" has no operation of that name");
    }
}

}  // namespace vorlan
