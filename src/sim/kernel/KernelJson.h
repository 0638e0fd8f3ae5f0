/*
 * Specialises JsonFormat for the kernel's value types, so that they can be fields of whatever is
 * read from or written to JSON. Read fills a value from its place in a document, and Write gives
 * back a boost::json value. Fixed numbers go out as doubles, vectors as arrays of them, and an
 * asset link as its bare GUID.
 */
#pragma once

#include "base/Json.h"
#include "sim/kernel/FixedVector3.h"
#include "sim/kernel/Plain.h"
#include "sim/kernel/SimAssetDB.h"
#include "sim/kernel/SimLayerMask.h"

// How the simulation's values look in authored text: 0.25, [x, y], "guid of an asset", ["Ground", "Platform"].
namespace vorlan {

template <>
struct JsonFormat<sim::Fixed> {
    static void Read(const JsonPlace& place, sim::Fixed& value);
    // Gives the stored value, not the authored digits: 0.15 is held as raw 9830 of 65536 and comes
    // out as about 0.149994.
    static boost::json::value Write(sim::Fixed value) { return value.ToDouble(); }
};

template <>
struct JsonFormat<sim::FixedVector2> {
    static void Read(const JsonPlace& place, sim::FixedVector2& value);
    static boost::json::value Write(sim::FixedVector2 value) {
        return boost::json::array{value.X.ToDouble(), value.Y.ToDouble()};
    }
};

template <>
struct JsonFormat<sim::FixedVector3> {
    static void Read(const JsonPlace& place, sim::FixedVector3& value);
    static boost::json::value Write(sim::FixedVector3 value) {
        return boost::json::array{value.X.ToDouble(), value.Y.ToDouble(), value.Z.ToDouble()};
    }
};

template <>
struct JsonFormat<sim::Bool32> {
    static void Read(const JsonPlace& place, sim::Bool32& value);
    static boost::json::value Write(sim::Bool32 value) { return bool(value); }
};

template <>
struct JsonFormat<sim::UInt16> {
    static void Read(const JsonPlace& place, sim::UInt16& value);
    static boost::json::value Write(sim::UInt16 value) { return int(value); }
};

template <>
struct JsonFormat<sim::SimLayerMask> {
    static void Read(const JsonPlace& place, sim::SimLayerMask& value);
    static boost::json::value Write(sim::SimLayerMask value) { return value.Mask; }
};

template <class T>
struct JsonFormat<sim::AssetLink<T>> {
    static void Read(const JsonPlace& place, sim::AssetLink<T>& link) {
        // Null reads as an empty GUID, a link to nothing. The assignment builds a new link, so an
        // earlier search result is dropped and Instance searches again until Resolve is called.
        link = place.Value().is_null() ? std::string() : std::string(place.Text());
    }
    static boost::json::value Write(const sim::AssetLink<T>& link) { return boost::json::value(link.Guid); }
};

}  // namespace vorlan
