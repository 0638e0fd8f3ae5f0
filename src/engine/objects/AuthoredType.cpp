/*
 * Keeps the list of described classes and uses an entry's fields to read, write and copy objects
 * of its class. Entries come in through Add, which the macros of the header call while static
 * variables are initialised. Lookups go by name or by an object's dynamic class. Whatever concerns
 * inherited fields and operations climbs through Base until a level has no described base.
 */
#include "engine/objects/AuthoredType.h"

#include <deque>

namespace vorlan {

// A static inside a function is built at its first use, so Add works from the initialisers of
// other source files in whatever order they run. Growing a deque at its end leaves its elements in
// place, so the pointers that Find gives out stay valid.
static std::deque<AuthoredType>& Types() {
    static std::deque<AuthoredType> types;
    return types;
}

namespace AuthoredTypes {

bool Add(AuthoredType type) {
    if (Find(type.name)) throw std::logic_error("two classes are called " + std::string(type.name));
    Types().push_back(std::move(type));
    return true;
}

const AuthoredType* Find(std::string_view name) {
    for (const AuthoredType& type : Types())
        if (type.name == name) return &type;
    return nullptr;
}

static const AuthoredType* Find(std::type_index type) {
    static std::unordered_map<std::type_index, const AuthoredType*> found;  // filled as far as anybody asked
    // A class that isn't found stays as null and is searched for again next time, so one that is
    // added later is still found.
    auto [entry, isNew] = found.try_emplace(type, nullptr);
    for (const AuthoredType& known : Types()) {
        if (entry->second) break;
        if (known.type == type) entry->second = &known;
    }
    return entry->second;
}

const AuthoredType* Find(const Referable& owner) { return Find(std::type_index(typeid(owner))); }

const AuthoredType& Of(const Referable& owner) {
    if (const AuthoredType* type = Find(owner)) return *type;
    throw std::logic_error(std::string("no VORLAN_COMPONENT or VORLAN_ASSET for ") + typeid(owner).name());
}

std::string NameOf(const Referable& owner) {
    const AuthoredType* type = Find(owner);
    return type ? std::string(type->name) : typeid(owner).name();
}

}  // namespace AuthoredTypes

const AuthoredType* AuthoredType::Base() const { return AuthoredTypes::Find(base); }

const AuthoredOperation* AuthoredType::FindOperation(std::string_view wanted) const {
    // The class itself comes before its bases, so its own operation hides an inherited one of the
    // same name.
    for (const AuthoredType* level = this; level; level = level->Base()) {
        for (const AuthoredOperation& operation : level->operations)
            if (operation.name == wanted) return &operation;
    }
    return nullptr;
}

static const AuthoredField* FindField(const AuthoredType& type, std::string_view name) {
    for (const AuthoredType* level = &type; level; level = level->Base()) {
        for (const AuthoredField& field : level->fields)
            if (field.name == name) return &field;
    }
    return nullptr;
}

void AuthoredType::Read(const JsonPlace& place, Referable& owner) const {
    // Fields that the file doesn't mention keep the value they have.
    for (const auto& entry : place.Object()) {
        if (entry.key() == "type") continue;
        const AuthoredField* field = FindField(*this, entry.key());
        if (!field) place.At(entry.key()).Fail(std::string(name) + " has no such field");
        field->read(place.At(entry.key()), field->of(owner));
    }
}

static const void* ValueOf(const AuthoredField& field, const Referable& owner) {
    return field.of(const_cast<Referable&>(owner));
}

boost::json::object AuthoredType::Write(const Referable& owner) const {
    // The topmost base puts "type" into the empty object, and each class below replaces its value
    // in place. With the header's Spinner, Component writes "type" and "enabled", then Spinner
    // changes "type" to its own name and appends "speed" and "axis".
    boost::json::object object = Base() ? Base()->Write(owner) : boost::json::object();
    object["type"] = name;
    for (const AuthoredField& field : fields) object[field.name] = field.write(ValueOf(field, owner));
    return object;
}

// Both objects must be of this class or derived from it, since the fields are reached by an
// unchecked cast.
void AuthoredType::Copy(const Referable& from, Referable& to, const CopyMap& copies) const {
    if (const AuthoredType* inherited = Base()) inherited->Copy(from, to, copies);
    for (const AuthoredField& field : fields) field.copy(ValueOf(field, from), field.of(to), copies);
}

}  // namespace vorlan
