#pragma once

#include "engine/objects/AssetLibrary.h"
#include "engine/objects/Authored.h"

#include <string>

namespace vorlan {

// Names an asset that is large, or in a bundle that may be closed. It is loaded when somebody wants to see it, and anew
// after its bundle was closed meanwhile; a Ref would load it together with whoever names it, and stay absent afterwards.
template <std::derived_from<Asset> T>
struct AssetOnDemand {
    std::string Name;

    T* Get() const { return Name.empty() ? nullptr : AssetLibrary::Current().Load<T>(Name); }
};

template <class T>
struct JsonFormat<AssetOnDemand<T>> {
    static void Read(const JsonPlace& place, AssetOnDemand<T>& value) { value.Name = place.Text(); }
    static boost::json::value Write(const AssetOnDemand<T>& value) { return boost::json::value(value.Name); }
};

}  // namespace vorlan
