#pragma once

#include "base/Json.h"
#include "sim/kernel/AssetLinks.h"
#include "sim/kernel/KernelJson.h"
#include "sim/kernel/RecordShape.h"
#include "sim/kernel/SimAssetDB.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace vorlan::sim {

// What can be done with an asset of which only the type's name is known.
struct SimAssetType {
    std::string Name;
    uint64_t Shape;  // of its fields, see RecordShape
    std::unique_ptr<SimAsset> (*Create)();
    void (*ReadFields)(const JsonPlace&, SimAsset&);  // throws JsonError
    void (*Serialize)(SimBitStream&, SimAsset&);
    // Finds what its links name. The GUIDs of those that find no asset of their type are added to `broken`.
    void (*ResolveLinks)(const SimAsset&, std::vector<std::string>* broken);
    void (*VisitLinks)(const SimAsset&, const std::function<void(const std::string& guid)>& visit);
};

// Every library of the simulation adds its types once, in its Register function.
class SimAssetTypes {
public:
    // `Fields` is the base that has all of its fields, for types of which there are many without any of their own.
    template <class T, class Fields = T>
    static void Add(std::string name);

    static const SimAssetType* Find(std::string_view name);
    static const SimAssetType* Of(const SimAsset& asset);

private:
    static void Add(const std::type_info& type, SimAssetType entry);
};

template <class T, class Fields>
void SimAssetTypes::Add(std::string name) {
    Add(typeid(T),
        {.Name = std::move(name),
            .Shape = RecordShape<Fields>,
            .Create = []() -> std::unique_ptr<SimAsset> { return std::make_unique<T>(); },
            .ReadFields = [](const JsonPlace& place, SimAsset& asset) { ReadJson(place, static_cast<Fields&>(asset)); },
            .Serialize = [](SimBitStream& stream,
                             SimAsset& asset) { sim::Serialize(stream, static_cast<Fields&>(asset)); },
            .ResolveLinks =
                [](const SimAsset& asset, std::vector<std::string>* broken) {
                    VisitLinks(static_cast<const Fields&>(asset), [&](const auto& link) {
                        if (!link.Resolve() && broken) broken->push_back(link.Guid);
                    });
                },
            .VisitLinks =
                [](const SimAsset& asset, const std::function<void(const std::string&)>& visit) {
                    sim::VisitLinks(static_cast<const Fields&>(asset), [&](const auto& link) { visit(link.Guid); });
                }});
}

}  // namespace vorlan::sim
