// A long pseudo-random run through the kernel's numbers and physics. Every compiler and processor must print the
// same checksum, or players on different devices drift apart.

#include "sim/kernel/SimPhysics2D.h"
#include "sim/kernel/SimRNG.h"

#include <cstdio>
#include <memory>
#include <vector>

using namespace vorlan::sim;

static uint64_t checksum = 0;

// The multiplication after each XOR makes the order of values count as well as the values
// themselves, so moving one Add call changes the result.
static void Add(Fixed value) { checksum = (checksum ^ uint64_t(value.raw)) * 0x100000001B3u; }
static void Add(FixedVector2 value) { Add(value.X), Add(value.Y); }

// X and Y are drawn in statements of their own, which fixes which of them takes the earlier
// number. Swapping them would change all that follows.
static FixedVector2 RandomVector(SimRNG& rng, Fixed reach) {
    Fixed x = rng.NextFixed(-reach, reach);
    Fixed y = rng.NextFixed(-reach, reach);
    return {x, y};
}

static void RunMaths(SimRNG& rng) {
    for (int i = 0; i < 300'000; ++i) {
        FixedVector2 a = RandomVector(rng, 500), b = RandomVector(rng, 20);
        Add(a.X * b.Y);
        Add(a.X / b.Y);
        Add(FixedMath::Sqrt(FixedMath::Abs(a.X)));
        Add(FixedMath::Sin(a.Y));
        Add(FixedMath::Atan2(a.Y, a.X));
        Add(a.Normalized());
        Add(FixedVector2::Angle(a, b));
        Add(FixedVector2::Rotate(b, a.X));
        // This one goes through float on purpose: a compiler that fuses the multiplication and
        // addition into one step rounds differently, and the checksum shows it.
        Add(Fixed::FromFloat(a.X.ToFloat() * 0.3f + 1.7f));
    }
}

static void RunPhysics(SimRNG& rng) {
    std::vector<SimStaticCollider> colliders(4);
    colliders[0] = {.Position = {0, -1}, .Extents = {11, 1}, .Degrees = 0};
    colliders[1] = {.Position = {4, 3}, .Extents = {2, 0.2_fp}, .Degrees = 0, .Layer = SimLayer::Platform};
    colliders[2] = {.Position = {-4, 3}, .Extents = {2, 0.3_fp}, .Degrees = 20};
    colliders[3] = {.Position = {}, .Extents = {}, .Degrees = 0, .Points = {{8, 0}, {11, 0}, {11, 2}}};
    for (SimStaticCollider& collider : colliders) collider.Prepare();

    std::vector<SimTransform2D> transforms(60);
    std::vector<SimDynamicBody> bodies(60);
    std::vector<SimPhysics2D::BodyEntry> entries;
    // Of the 60 bodies every third is a circle, which makes 20 circles and 40 boxes, and the 30
    // with an even index are triggers. They start at heights from 4 to 24.
    for (size_t i = 0; i < bodies.size(); ++i) {
        transforms[i] = {RandomVector(rng, 10) + FixedVector2{0, 14}, 0};
        bodies[i].Initialise(i % 3 ? SimShapeConfig::Box({0.4_fp, 0.9_fp}) : SimShapeConfig::Circle(0.5_fp), 1);
        bodies[i].IsTrigger = i % 2 == 0;
        // The entries point into both vectors, which therefore must not grow from here on.
        entries.push_back({&transforms[i], &bodies[i]});
    }
    auto contacts = std::make_unique<SimPhysics2D::Contacts>();
    for (int tick = 0; tick < 5'000; ++tick) {
        for (SimDynamicBody& body : bodies)
            if (rng.NextInt(0, 30) == 0) body.Velocity = RandomVector(rng, 12);
        SimPhysics2D::Step(entries, colliders, Fixed::FromRaw(1092), *contacts);
        // Packs both counts into one number: 3 dynamic and 42 static contacts give 3042.
        Add(Fixed(contacts->DynamicCount * 1000 + contacts->StaticCount));
        SimPhysics2D::Ray ray{RandomVector(rng, 10), RandomVector(rng, 1).Normalized(), 12};
        for (const SimStaticCollider& collider : colliders) {
            SimPhysics2D::RayHit hit{};
            if (SimPhysics2D::RayCast(ray, collider, hit)) Add(hit.Point), Add(hit.Normal);
        }
    }
    for (const SimTransform2D& transform : transforms) Add(transform.Position);
}

int main() {
    SimRNG rng{};
    // Both runs draw from this one generator, so one more draw in RunMaths also changes where the
    // bodies in RunPhysics start.
    rng.Seed(20);
    RunMaths(rng);
    RunPhysics(rng);
    std::printf("checksum 0x%016llx\n", static_cast<unsigned long long>(checksum));
}
