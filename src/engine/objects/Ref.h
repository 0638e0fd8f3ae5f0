#pragma once

#include <cstdint>
#include <stdexcept>
#include <type_traits>

namespace vorlan {

// What a weak reference can name: an object of a scene, a component, an asset. Main thread only.
class Referable {
public:
    Referable();
    virtual ~Referable();
    Referable(const Referable&) = delete;
    Referable& operator=(const Referable&) = delete;

private:
    friend class AnyRef;
    uint32_t slot;
};

class AnyRef {
public:
    AnyRef() = default;
    explicit AnyRef(const Referable* target);
    Referable* Find() const;

private:
    uint32_t slot = 0;
    uint32_t generation = 0;  // no target ever has generation 0
};

struct AbsentReference : std::logic_error {
    AbsentReference() : std::logic_error("used a reference to something that is absent") {}
};

// A weak reference: reads as absent as soon as its target is destroyed. Whoever keeps an object, a component or an
// asset beyond the current frame or across a wait keeps it this way, never as a pointer.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* target) : any(target) {}
    Ref(T& target) : any(&target) {}
    template <class Derived>
        requires(!std::is_same_v<T, Derived> && std::is_convertible_v<Derived*, T*>)
    Ref(const Ref<Derived>& other) : any(other.Get()) {}

    T* Get() const { return static_cast<T*>(any.Find()); }
    explicit operator bool() const { return any.Find(); }
    T* operator->() const { return &**this; }
    T& operator*() const {
        T* target = Get();
        if (!target) throw AbsentReference();
        return *target;
    }

    friend bool operator==(const Ref& a, const Ref& b) { return a.any.Find() == b.any.Find(); }
    friend bool operator==(const Ref& a, const T* b) { return a.Get() == b; }

private:
    AnyRef any;
};

}  // namespace vorlan
