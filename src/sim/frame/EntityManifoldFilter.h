#pragma once

namespace vorlan::sim {

class Frame;
struct SimDynamicCollisionInfo;
struct SimStaticCollisionInfo;

// Says which contacts count. A system that derives from it, too, is asked about each of them, and nobody hears of those
// that it refuses. Only the first of several is asked.
struct EntityManifoldFilter {
    virtual ~EntityManifoldFilter() = default;
    virtual bool Accepts(const Frame&, const SimDynamicCollisionInfo&) const { return true; }
    virtual bool AcceptsArena(const Frame&, const SimStaticCollisionInfo&) const { return true; }
};

}  // namespace vorlan::sim
