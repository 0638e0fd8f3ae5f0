/*
 * Times the fixed-point maths, ray casts and a physics step of the simulation. The maths and the
 * rays walk through the same list of made-up vectors, and the physics step takes its bodies'
 * positions from it. Rays and bodies meet the same small arena.
 */
#include "sim/kernel/SimPhysics2D.h"
#include "sim/kernel/SimRNG.h"

#include <benchmark/benchmark.h>

#include <array>
#include <memory>
#include <vector>

namespace vorlan::sim {

static std::array<FixedVector2, 256> RandomVectors() {
    // A fresh generator on every call, so all benchmarks and repeated runs work on the same
    // numbers.
    SimRNG rng{};
    std::array<FixedVector2, 256> vectors;
    for (FixedVector2& vector : vectors) vector = {rng.NextFixed(-20, 20), rng.NextFixed(-20, 20)};
    return vectors;
}

// The function is a template argument and not a pointer, so the compiler can inline it and the
// loop doesn't measure an indirect call.
template <auto Function>
static void Maths(benchmark::State& state) {
    auto vectors = RandomVectors();
    size_t i = 0;
    for (auto _ : state) benchmark::DoNotOptimize(Function(vectors[i++ % 256]));
}
BENCHMARK(Maths<[](FixedVector2 v) { return v.X * v.Y; }>)->Name("Multiply");
BENCHMARK(Maths<[](FixedVector2 v) { return v.X / v.Y; }>)->Name("Divide");
BENCHMARK(Maths<[](FixedVector2 v) { return v.Magnitude(); }>)->Name("Magnitude");
BENCHMARK(Maths<[](FixedVector2 v) { return FixedMath::Sin(v.X); }>)->Name("Sin");
BENCHMARK(Maths<[](FixedVector2 v) { return FixedMath::Atan2(v.Y, v.X); }>)->Name("Atan2");

static std::vector<SimStaticCollider> Arena() {
    std::vector<SimStaticCollider> colliders(8);
    colliders[0] = {.Position = {0, -1}, .Extents = {11, 1}, .Degrees = 0};
    // Six blocks in a row, three units apart, with centres from -7 to 8.
    for (int i = 1; i < 7; ++i) colliders[size_t(i)] = {.Position = {i * 3 - 10, 2}, .Extents = {1, 1}, .Degrees = 0};
    colliders[7] = {.Position = {}, .Extents = {}, .Degrees = 0, .Points = {{8, 0}, {11, 0}, {11, 2}}};
    // Comes last, when position, extents and points are all set.
    for (SimStaticCollider& collider : colliders) collider.Prepare();
    return colliders;
}

static void RayCastArena(benchmark::State& state) {
    auto colliders = Arena();
    auto vectors = RandomVectors();
    size_t i = 0;
    for (auto _ : state) {
        // Halving brings the origins from within 20 of the middle to within 10, over the arena's
        // width; all rays point down.
        SimPhysics2D::Ray ray{vectors[i++ % 256] / 2, {0, -1}, 1};
        SimPhysics2D::RayHit hit{};
        for (const SimStaticCollider& collider : colliders)
            benchmark::DoNotOptimize(SimPhysics2D::RayCast(ray, collider, hit));
    }
}
BENCHMARK(RayCastArena);

static void PhysicsStep116(benchmark::State& state) {
    auto colliders = Arena();
    auto vectors = RandomVectors();
    // Sized once and never grown, because the entries keep pointers into both lists.
    std::vector<SimTransform2D> transforms(SimPhysics2D::MaxBodies);
    std::vector<SimDynamicBody> bodies(SimPhysics2D::MaxBodies);
    std::vector<SimPhysics2D::BodyEntry> entries;
    for (size_t i = 0; i < bodies.size(); ++i) {
        // The vectors are 256, so MaxBodies must not be larger.
        transforms[i] = {vectors[i], 0};
        bodies[i].Initialise(SimShapeConfig::Box({0.4_fp, 0.9_fp}), 1);
        // Bodies 0, 5, 10 and so on are solid, the other four of each five are triggers. Set after
        // Initialise, so that it has the last word.
        bodies[i].IsTrigger = i % 5 != 0;
        entries.push_back({&transforms[i], &bodies[i]});
    }
    auto contacts = std::make_unique<SimPhysics2D::Contacts>();
    // Nothing is put back between steps: each one goes on from where the last left the bodies.
    for (auto _ : state) SimPhysics2D::Step(entries, colliders, Fixed::FromRaw(1092), *contacts);
}
BENCHMARK(PhysicsStep116);
}  // namespace vorlan::sim
