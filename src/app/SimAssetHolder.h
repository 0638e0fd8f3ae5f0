#pragma once

namespace vorlan {

namespace sim {
struct SimAsset;
}  // namespace sim

// What the game around the match knows of one of the simulation's assets. Some have a holder of a type of their own, with
// names, pictures or work to do; see EngineDB::UseHolder.
class SimAssetHolder {
public:
    explicit SimAssetHolder(const sim::SimAsset& asset) : asset(asset) {}
    virtual ~SimAssetHolder() = default;

    const sim::SimAsset& SimAsset() const { return asset; }

private:
    const sim::SimAsset& asset;
};

}  // namespace vorlan
