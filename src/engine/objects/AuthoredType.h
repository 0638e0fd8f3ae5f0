#pragma once

#include "engine/objects/Authored.h"
#include "engine/objects/SceneEvent.h"

#include <memory>
#include <string_view>
#include <typeindex>
#include <vector>

namespace vorlan {

// A field of a component or an asset that content files may set. What is done with it knows only the field's type, and
// is shared by all of that type.
struct AuthoredField {
    std::string_view name;
    void* (*of)(Referable& owner);
    void (*read)(const JsonPlace& place, void* field);
    boost::json::value (*write)(const void* field);
    void (*copy)(const void* from, void* to, const CopyMap& copies);

    template <class T, auto Member>
    static AuthoredField Of(std::string_view name) {
        using Field = std::remove_reference_t<decltype(std::declval<T&>().*Member)>;
        return {name, [](Referable& owner) -> void* { return &(static_cast<T&>(owner).*Member); }, ReadJsonAs<Field>,
            WriteJsonAs<Field>, CopyAs<Field>};
    }

private:
    template <class Field>
    static void CopyAs(const void* from, void* to, const CopyMap& copies) {
        Field& copy = *static_cast<Field*>(to);
        copy = *static_cast<const Field*>(from);
        FollowCopies(copy, copies);
    }
};

// An operation of a component that events in scene files may call.
struct AuthoredOperation {
    std::string_view name;
    void (*call)(Component& component, const EventValue& value);

    template <class T, auto Method>
    static AuthoredOperation Of(std::string_view name) {
        return {name, [](Component& component, const EventValue& value) {
                    CallWithEventValue(static_cast<T&>(component), Method, value);
                }};
    }
};

// What content files know about a class of components or assets.
struct AuthoredType {
    std::string_view name;
    std::type_index type;
    std::type_index base;
    std::unique_ptr<Referable> (*create)();  // none for a base that can't stand alone
    std::vector<AuthoredField> fields;       // its own, without those of its base
    std::vector<AuthoredOperation> operations;

    const AuthoredType* Base() const;
    const AuthoredOperation* FindOperation(std::string_view name) const;

    void Read(const JsonPlace& place, Referable& owner) const;  // an unknown key is an error, apart from "type"
    boost::json::object Write(const Referable& owner) const;    // all fields, "type" first
    void Copy(const Referable& from, Referable& to, const CopyMap& copies) const;
};

namespace AuthoredTypes {

bool Add(AuthoredType type);
const AuthoredType* Find(std::string_view name);
const AuthoredType* Find(const Referable& owner);
const AuthoredType& Of(const Referable& owner);  // throws when its class was never added
std::string NameOf(const Referable& owner);

template <class T>
std::unique_ptr<Referable> Create() {
    return std::make_unique<T>();
}
template <class T>
constexpr auto Creator() -> std::unique_ptr<Referable> (*)() {
    if constexpr (!std::is_default_constructible_v<T>) return nullptr;
    else return &Create<T>;
}

}  // namespace AuthoredTypes

#define VORLAN_AUTHORED_FIELD(Type, Name) ::vorlan::AuthoredField::Of<Type, &Type::Name>(#Name),
#define VORLAN_AUTHORED_OPERATION(Type, Name) ::vorlan::AuthoredOperation::Of<Type, &Type::Name>(#Name),
#define VORLAN_AUTHORED(Type, Base, Fields, Operations)                                                            \
    [[maybe_unused]] static const bool Type##IsKnown =                                                             \
        ::vorlan::AuthoredTypes::Add({#Type, typeid(Type), typeid(Base), ::vorlan::AuthoredTypes::Creator<Type>(), \
            {VORLAN_FOR_EACH(VORLAN_AUTHORED_FIELD, Type, VORLAN_PP_UNPACK Fields)},                               \
            {VORLAN_FOR_EACH(VORLAN_AUTHORED_OPERATION, Type, VORLAN_PP_UNPACK Operations)}});                     \
    static_assert(std::is_base_of_v<Base, Type>);

// These stand once in the source file of the class, in its namespace, and say what content files may set and bind:
//
//     VORLAN_COMPONENT(Spinner, Component, (speed, axis), (Stop))
//     VORLAN_ASSET(Curve, Asset, (keys))
//
// `Base` is Component, Asset or the nearest base that has such a line itself; its fields and operations are inherited.
// The library of the class has the word COMPONENTS in its CMakeLists.txt, else the linker leaves out what no code names.
#define VORLAN_COMPONENT(Type, Base, Fields, Operations)         \
    static_assert(std::is_base_of_v<::vorlan::Component, Base>); \
    VORLAN_AUTHORED(Type, Base, Fields, Operations)
#define VORLAN_ASSET(Type, Base, Fields)                     \
    static_assert(std::is_base_of_v<::vorlan::Asset, Base>); \
    VORLAN_AUTHORED(Type, Base, Fields, ())

}  // namespace vorlan
