#pragma once

#include "sim/kernel/SimAsset.h"

#include <array>
#include <atomic>
#include <cstdint>
#include <memory>
#include <string_view>
#include <typeinfo>
#include <vector>

namespace vorlan::sim {

// A dynamic_cast that seldom has to compare names: nearly all that are asked for are of one type, T or derived from it.
template <class T>
const T* AssetCast(const SimAsset* asset) {
    static std::atomic<const std::type_info*> usual = &typeid(T);
    if (!asset) return nullptr;
    const std::type_info* type = &typeid(*asset);
    if (type == usual.load(std::memory_order_relaxed)) return static_cast<const T*>(asset);
    const T* found = dynamic_cast<const T*>(asset);
    if (found) usual.store(type, std::memory_order_relaxed);
    return found;
}

// All assets of the simulation, found by number or by GUID. Clients that hold the same assets give them the same
// numbers, since they are numbered in the order of their GUIDs.
class SimAssetDB {
public:
    // Numbers the assets from 1, finds their links and calls their `Loaded`. Replaces what was there before.
    static void Init(std::vector<std::unique_ptr<SimAsset>> assets);
    static void Dispose();

    static const SimAsset* FindAsset(int32_t id);
    static const SimAsset* FindAsset(std::string_view guid);

    // None as well when the asset is of another type.
    template <class T>
    static const T* Find(int32_t id) {
        return AssetCast<T>(FindAsset(id));
    }
    template <class T>
    static const T* Find(std::string_view guid) {
        return AssetCast<T>(FindAsset(guid));
    }
    template <class T>
    static std::vector<const T*> FindAll() {
        std::vector<const T*> found;
        for (int32_t id = 1; id <= Count(); ++id)
            if (const T* asset = Find<T>(id)) found.push_back(asset);
        return found;
    }

    static int32_t Count();
    static uint32_t Generation();  // changes with every Init and Dispose
    // The same for clients whose matches run alike.
    static uint64_t ContentHash();
};

// Names an asset inside the frame.
template <class T>
struct AssetRef {
    int32_t _id;

    AssetRef() = default;
    constexpr explicit AssetRef(int32_t id) : _id(id) {}
    AssetRef(const T* asset) : _id(asset ? asset->Id : 0) {}

    static constexpr AssetRef None() { return AssetRef(0); }

    const T* Asset() const { return SimAssetDB::Find<T>(_id); }
    void Set(const T* asset) { _id = asset ? asset->Id : 0; }
    constexpr bool IsNone() const { return _id == 0; }
    friend constexpr bool operator==(AssetRef a, AssetRef b) { return a._id == b._id; }

    BOOST_DESCRIBE_CLASS(AssetRef, (), (_id), (), ())
};

// Names an asset inside other assets and match records. The search is done once, when the assets are loaded.
template <class T>
struct AssetLink {
    std::string Guid;

    AssetLink() = default;
    AssetLink(std::string guid) : Guid(std::move(guid)) {}
    AssetLink(const char* guid) : Guid(guid) {}
    AssetLink(const T* asset) : Guid(asset ? asset->Guid : std::string()) {}

    const T* Instance() const { return generation == SimAssetDB::Generation() ? found : SimAssetDB::Find<T>(Guid); }
    const T* operator->() const { return Instance(); }
    const T& operator*() const { return *Instance(); }  // where content must have one
    // The asset's number, where its header isn't known. None of it may be of another type.
    AssetRef<T> Ref() const {
        const SimAsset* asset = SimAssetDB::FindAsset(Guid);
        return AssetRef<T>(asset ? asset->Id : 0);
    }
    bool IsNone() const { return Guid.empty(); }
    bool Resolve() const {  // false when it names what isn't there
        found = SimAssetDB::Find<T>(Guid);
        generation = SimAssetDB::Generation();
        return found || IsNone();
    }
    friend bool operator==(const AssetLink& a, const AssetLink& b) { return a.Guid == b.Guid; }

    BOOST_DESCRIBE_CLASS(AssetLink, (), (Guid), (), ())

private:
    mutable const T* found = nullptr;
    mutable uint32_t generation = 0;
};

template <class T>
inline constexpr bool IsAssetLink = false;
template <class T>
inline constexpr bool IsAssetLink<AssetLink<T>> = true;

}  // namespace vorlan::sim
