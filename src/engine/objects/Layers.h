#pragma once

#include <cstdint>
#include <initializer_list>
#include <string_view>

namespace vorlan {

// One of up to 32 named groups of objects, for cameras and searches. A name gets its number when it is first used.
class Layer {
public:
    Layer() = default;  // "Default"
    Layer(std::string_view name);
    static std::string_view NameOf(int index);  // empty when no layer has that number
    std::string_view Name() const { return NameOf(index); }
    int Index() const { return index; }

    friend bool operator==(Layer, Layer) = default;

private:
    uint8_t index = 0;
};

struct LayerMask {
    uint32_t bits = ~0u;

    static LayerMask Of(std::initializer_list<std::string_view> names) {
        LayerMask mask{0};
        for (std::string_view name : names) mask.bits |= 1u << Layer(name).Index();
        return mask;
    }
    bool Contains(Layer layer) const { return bits >> layer.Index() & 1; }
};

}  // namespace vorlan
