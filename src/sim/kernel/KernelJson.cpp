/*
 * Reads the kernel's numbers, vectors, flags and layer masks from JSON. Each reader reports a
 * misfit through Fail at the place where it occurs, and the vectors hand their entries on to
 * ReadJson one by one.
 */
#include "sim/kernel/KernelJson.h"

#include <cmath>

namespace vorlan {

void JsonFormat<sim::Fixed>::Read(const JsonPlace& place, sim::Fixed& value) {
    double number = place.Number();
    // Written as a negation so that NaN is caught too. 1e14 times 65536 is about 6.6e18, still
    // within int64_t.
    if (!(std::abs(number) < 1e14)) place.Fail("too large a number");
    // Scaled in double precision, unlike FromFloat, and cut toward zero.
    value = sim::Fixed::FromRaw(int64_t(number * double(sim::Fixed::One)));
}

void JsonFormat<sim::FixedVector2>::Read(const JsonPlace& place, sim::FixedVector2& value) {
    if (place.Array().size() != 2) place.Fail("expected two numbers");
    ReadJson(place.At(0), value.X);
    ReadJson(place.At(1), value.Y);
}

void JsonFormat<sim::FixedVector3>::Read(const JsonPlace& place, sim::FixedVector3& value) {
    if (place.Array().size() != 3) place.Fail("expected three numbers");
    ReadJson(place.At(0), value.X);
    ReadJson(place.At(1), value.Y);
    ReadJson(place.At(2), value.Z);
}

void JsonFormat<sim::Bool32>::Read(const JsonPlace& place, sim::Bool32& value) {
    bool plain = value;
    ReadJson(place, plain);
    value = plain;
}

void JsonFormat<sim::UInt16>::Read(const JsonPlace& place, sim::UInt16& value) {
    uint32_t plain = 0;
    ReadJson(place, plain);
    if (plain > 0xFFFF) place.Fail("too large a number");
    value = int(plain);
}

void JsonFormat<sim::SimLayerMask>::Read(const JsonPlace& place, sim::SimLayerMask& value) {
    value = {};
    for (size_t i = 0; i < place.Array().size(); ++i) {
        JsonPlace name = place.At(i);
        int layer = sim::SimLayer::FromName(std::string_view(name.Text()));
        if (layer < 0) name.Fail("unknown layer");
        // Joined by OR, so a layer named twice counts once.
        value.Mask |= sim::SimLayerMask::Of({layer}).Mask;
    }
}

}  // namespace vorlan
