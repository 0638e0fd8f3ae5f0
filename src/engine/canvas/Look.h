#pragma once

#include <cstddef>
#include <cstdint>
#include <cstring>
#include <string>
#include <type_traits>

namespace vorlan {

// One number for all that a picture depends on. As long as it stays the same, the picture needs no painting.
class Look {
public:
    template <class... Values>
    Look& Add(const Values&... values) {
        (AddOne(values), ...);
        return *this;
    }
    uint64_t Value() const { return value; }

private:
    template <class Value>
    void AddOne(const Value& added) {
        static_assert(std::is_trivially_copyable_v<Value>);
        AddBytes(&added, sizeof(added));
    }
    void AddOne(const std::string& text) {
        AddOne(text.size());
        AddBytes(text.data(), text.size());
    }
    void AddBytes(const void* bytes, size_t count) {
        for (size_t i = 0; i < count; i += 8) {
            uint64_t word = 0;
            std::memcpy(&word, static_cast<const char*>(bytes) + i, count - i < 8 ? count - i : 8);
            value = (value ^ word) * 0x9e3779b97f4a7c15u;
            value ^= value >> 29;
        }
    }

    uint64_t value = 0x2545f4914f6cdd1d;
};

}  // namespace vorlan
