#pragma once

#include "base/Json.h"
#include "sim/kernel/KernelJson.h"
#include "sim/kernel/Serialize.h"
#include "sim/kernel/SimAssetDB.h"

#include <functional>
#include <memory>
#include <string>

namespace vorlan::sim {

// What can be done with an asset of which only the type's name is known.
struct SimAssetType {
    std::string Name;
    std::function<std::unique_ptr<SimAsset>()> Create;
    std::function<void(const JsonPlace&, SimAsset&)> ReadFields;  // throws JsonError
    std::function<void(SimBitStream&, SimAsset&)> Serialize;
    std::function<void(SimAsset&)> ResolveLinks;
    // Calls the function with the GUID of every link that finds no asset of its type.
    std::function<void(const SimAsset&, const std::function<void(const std::string&)>&)> ForEachBrokenLink;
};

// Every library of the simulation adds its types once, in its Register function.
class SimAssetTypes {
public:
    template <class T>
    static void Add(std::string name);

    static const SimAssetType* Find(std::string_view name);
    static const SimAssetType* Of(const SimAsset& asset);

private:
    static void Add(const std::type_info& type, SimAssetType entry);
};

template <class T>
void SimAssetTypes::Add(std::string name) {
    Add(typeid(T),
        {.Name = std::move(name),
            .Create = [] { return std::make_unique<T>(); },
            .ReadFields = [](const JsonPlace& place, SimAsset& asset) { ReadJson(place, static_cast<T&>(asset)); },
            .Serialize = [](SimBitStream& stream, SimAsset& asset) { sim::Serialize(stream, static_cast<T&>(asset)); },
            .ResolveLinks = [](SimAsset& asset) { sim::ResolveLinks(static_cast<T&>(asset)); },
            .ForEachBrokenLink =
                [](const SimAsset& asset, const std::function<void(const std::string&)>& report) {
                    ForEachLink(static_cast<const T&>(asset), [&](const auto& link) {
                        if (!link.IsNone() && !link.Instance()) report(link.Guid);
                    });
                }});
}

}  // namespace vorlan::sim
