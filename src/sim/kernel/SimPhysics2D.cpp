/*
 * Casts rays at shapes, tests shapes for overlap and steps the bodies. The public functions choose
 * a helper by shape: upright boxes are clipped axis by axis, polygons edge by edge, and circles go
 * by distance. `Step` moves all active bodies before it looks for overlaps, so contacts tell of
 * final positions. Borders count differently in the two kinds of test: a ray that just touches one
 * hits, while shapes that only share one don't overlap. Polygons have to be convex, with their
 * points counterclockwise and a normal for each edge at the index of its first point.
 */
#include "sim/kernel/SimPhysics2D.h"

namespace vorlan::sim::SimPhysics2D {
namespace {

using Wide = __int128;

struct Bounds {
    FixedVector2 Min;
    FixedVector2 Max;
};

}  // namespace

static FixedVector2 HalfSize(const SimShapeConfig& shape) {
    return shape.ShapeType == SimShapeType::Circle ? FixedVector2{shape.CircleRadius, shape.CircleRadius}
                                                   : shape.BoxExtents;
}

static Bounds BoundsOf(FixedVector2 position, const SimShapeConfig& shape) {
    FixedVector2 half = HalfSize(shape);
    return {position - half, position + half};
}

static bool Overlaps(const Bounds& a, const Bounds& b) {
    return a.Min.X < b.Max.X && b.Min.X < a.Max.X && a.Min.Y < b.Max.Y && b.Min.Y < a.Max.Y;
}

// Quick refusal by the box around the ray.
static bool Reaches(const Ray& ray, const Bounds& bounds) {
    FixedVector2 end = ray.Origin + ray.Direction * ray.Length;
    return FixedMath::Min(ray.Origin.X, end.X) <= bounds.Max.X && FixedMath::Max(ray.Origin.X, end.X) >= bounds.Min.X &&
           FixedMath::Min(ray.Origin.Y, end.Y) <= bounds.Max.Y && FixedMath::Max(ray.Origin.Y, end.Y) >= bounds.Min.Y;
}

static RayHit HitAt(const Ray& ray, Fixed distance, FixedVector2 normal) {
    // The ray starts inside or on the border, so no side was entered and the normal simply faces
    // back along the ray. That is why callers may leave their `normal` unset in this case.
    if (distance <= 0) return {0, ray.Origin, -ray.Direction};
    return {distance, ray.Origin + ray.Direction * distance, normal};
}

static bool RayCastBox(const Ray& ray, const Bounds& box, RayHit& hit) {
    if (!Reaches(ray, box)) return false;
    Fixed enter = 0, leave = ray.Length;
    FixedVector2 normal{};
    // Narrows the stretch from `enter` to `leave` to the part of the ray between two parallel
    // sides. A ray from Y = 3 straight down at a box from -2 to 0 gets `first` = 3 and `last` = 5,
    // so with length 4 it is inside from 3 to 4 and hits at 3.
    auto clip = [&](Fixed origin, Fixed direction, Fixed min, Fixed max, FixedVector2 axis) {
        // A ray parallel to these sides would divide by 0. It either runs between them all the way
        // or misses.
        if (direction == 0) return origin >= min && origin <= max;
        bool forward = direction > 0;
        Fixed first = ((forward ? min : max) - origin) / direction;
        Fixed last = ((forward ? max : min) - origin) / direction;
        if (first > enter) {
            enter = first;
            normal = forward ? -axis : axis;
        }
        leave = FixedMath::Min(leave, last);
        return enter <= leave;
    };
    if (!clip(ray.Origin.X, ray.Direction.X, box.Min.X, box.Max.X, FixedVector2::Right())) return false;
    if (!clip(ray.Origin.Y, ray.Direction.Y, box.Min.Y, box.Max.Y, FixedVector2::Up())) return false;
    hit = HitAt(ray, enter, normal);
    return true;
}

// Multiplies the raw numbers in 128 bits and doesn't scale back, so the result has twice the
// fraction bits of a `Fixed` and small values keep their sign.
static Wide Cross(FixedVector2 a, FixedVector2 b) { return Wide(a.X.raw) * b.Y.raw - Wide(a.Y.raw) * b.X.raw; }

static bool RayCastPolygon(const Ray& ray, const SimStaticCollider& collider, RayHit& hit) {
    if (!Reaches(ray, {collider.Min, collider.Max})) return false;
    Fixed enter = 0, leave = ray.Length;
    FixedVector2 normal{};
    for (size_t i = 0; i < collider.Points.size(); ++i) {
        FixedVector2 corner = collider.Points[i];
        FixedVector2 edge = collider.Points[(i + 1) % collider.Points.size()] - corner;
        Wide outside = Cross(ray.Origin - corner, edge);  // above 0 on the outer side of the edge
        Wide inward = -Cross(ray.Direction, edge);        // above 0 when the ray crosses it inward
        // Parallel to the edge: from the outer side the ray can never get in, and from the inner
        // side this edge sets no limit.
        if (inward == 0) {
            if (outside > 0) return false;
            continue;
        }
        // Both products have the same scale, so the shift gives the quotient its fraction bits,
        // and the edge's length cancels out. For a ray from (1, 5) straight down at the edge from
        // (4, 2) to (0, 0), `outside` is 18 and `inward` is 4, which makes 4.5.
        Fixed distance = Fixed::FromRaw(int64_t((outside << Fixed::FractionBits) / inward));
        if (inward > 0) {
            if (distance <= enter) continue;
            enter = distance;
            normal = collider.Normals[i];
        } else {
            // The ray goes out through this edge. If it started beyond it, `distance` is negative
            // and the check below ends in a miss.
            leave = FixedMath::Min(leave, distance);
        }
        if (enter > leave) return false;
    }
    hit = HitAt(ray, enter, normal);
    return true;
}

static bool RayCastCircle(const Ray& ray, FixedVector2 centre, Fixed radius, RayHit& hit) {
    if (!Reaches(ray, {centre - FixedVector2{radius, radius}, centre + FixedVector2{radius, radius}})) return false;
    FixedVector2 toCentre = centre - ray.Origin;
    if (toCentre.Magnitude() <= radius) {
        hit = HitAt(ray, 0, {});
        return true;
    }
    Fixed along = FixedVector2::Dot(toCentre, ray.Direction);
    Fixed aside = (toCentre - ray.Direction * along).Magnitude();
    // The origin is outside by now, so a centre behind it means a miss. Refusing a large `aside`
    // here also keeps the root below from getting a negative number.
    if (along < 0 || aside > radius) return false;
    // Goes back from the point nearest to the centre by half the chord. With radius 1, `along` 3
    // and `aside` 0.6 that is 3 - 0.8 = 2.2.
    Fixed distance = along - FixedMath::Sqrt(radius * radius - aside * aside);
    if (distance > ray.Length) return false;
    hit = HitAt(ray, distance, (ray.Origin + ray.Direction * distance - centre).Normalized());
    return true;
}

static bool CircleOverlapsBox(FixedVector2 centre, Fixed radius, const Bounds& box) {
    // The point of the box nearest to the centre; for a centre inside the box it is the centre
    // itself, at distance 0.
    FixedVector2 nearest{
        FixedMath::Clamp(centre.X, box.Min.X, box.Max.X), FixedMath::Clamp(centre.Y, box.Min.Y, box.Max.Y)};
    return FixedVector2::Distance(centre, nearest) < radius;
}

// The separating axes of a turned shape against an upright box or a circle.
static bool OverlapsPolygon(FixedVector2 position, const SimShapeConfig& shape, const SimStaticCollider& collider) {
    // Only the polygon's own normals are tried here. The upright axes are covered by the bounding
    // boxes that `Overlap` compares first, so that check is more than a shortcut.
    for (size_t i = 0; i < collider.Points.size(); ++i) {
        FixedVector2 normal = collider.Normals[i];
        // How far the shape extends along the normal. A box with half sizes (0.5, 1) and the
        // normal (-0.6, 0.8) give 0.3 + 0.8 = 1.1.
        Fixed reach = shape.ShapeType == SimShapeType::Circle
                          ? shape.CircleRadius
                          : FixedVector2::Dot(FixedVector2::Abs(normal), shape.BoxExtents);
        if (FixedVector2::Dot(position - collider.Points[i], normal) >= reach) return false;
    }
    return true;
}

static bool IsSolidFor(const SimStaticCollider& collider, FixedVector2 move) {
    if (collider.IsTrigger) return false;
    // `Move` passes one axis at a time, with Y = 0 for the sideways part, so a platform never
    // stops a body from the side.
    return collider.Layer == SimLayer::Ground || (collider.Layer == SimLayer::Platform && move.Y < 0);
}

// The highest or lowest border of the collider above or below the range `from` to `to` of the other axis.
template <auto Along, auto Across>
static Fixed BorderWithin(const SimStaticCollider& collider, Fixed from, Fixed to, bool upper) {
    bool found = false;
    Fixed best = 0;
    auto consider = [&](Fixed value) {
        if (!found || (upper ? value > best : value < best)) best = value;
        found = true;
    };
    // The extreme lies either at a corner within the range or where an edge crosses one of its
    // ends. For a ramp from (0, 0) to (4, 2) and the range 1 to 3, the upper border is 1.5, from
    // the crossing at 3.
    for (size_t i = 0; i < collider.Points.size(); ++i) {
        FixedVector2 a = collider.Points[i], b = collider.Points[(i + 1) % collider.Points.size()];
        if (a.*Across >= from && a.*Across <= to) consider(a.*Along);
        for (Fixed line : {from, to}) {
            // Skips edges that don't cross the line, among them those parallel to it, so the
            // division below never gets a 0.
            if ((a.*Across < line) == (b.*Across < line)) continue;
            consider(a.*Along + (b.*Along - a.*Along) * (line - a.*Across) / (b.*Across - a.*Across));
        }
    }
    return best;
}

// Moves a solid body along one axis, up to the first collider in its way. One it is already inside of doesn't hold it.
template <auto Along, auto Across>
static void MoveSolid(const BodyEntry& entry, std::span<const SimStaticCollider> colliders, FixedVector2 move) {
    if (move.*Along == 0) return;
    bool forward = move.*Along > 0;
    FixedVector2& position = entry.Transform->Position;
    Fixed half = HalfSize(entry.Body->Shape).*Along;
    Fixed target = position.*Along + move.*Along;
    for (const SimStaticCollider& collider : colliders) {
        if (!IsSolidFor(collider, move)) continue;
        Bounds body = BoundsOf(position, entry.Body->Shape);
        // Sharing only a border doesn't count, so a body that rests on the floor can slide along
        // it without being stopped by it.
        if (body.Max.*Across <= collider.Min.*Across || body.Min.*Across >= collider.Max.*Across) continue;
        Fixed border = BorderWithin<Along, Across>(collider, FixedMath::Max(body.Min.*Across, collider.Min.*Across),
            FixedMath::Min(body.Max.*Across, collider.Max.*Across), !forward);
        Fixed stop = forward ? border - half : border + half;
        // Being exactly at `stop` counts as before it, so a resting body is held again in the next
        // step.
        bool wasBefore = forward ? position.*Along <= stop : position.*Along >= stop;
        bool isBeyond = forward ? target > stop : target < stop;
        if (!wasBefore || !isBeyond) continue;
        // Later colliders are compared with the shortened target, so the nearest stop wins in
        // whatever order they come. A body with half size 0.5 that falls from 3.65 towards 3.55
        // over a top at 3.1 ends at 3.6.
        target = stop;
        entry.Body->Velocity.*Along = 0;
    }
    position.*Along = target;
}

static void Move(const BodyEntry& entry, std::span<const SimStaticCollider> colliders, Fixed deltaTime) {
    FixedVector2 move = entry.Body->Velocity * deltaTime;
    if (entry.Body->IsTrigger) {
        entry.Transform->Position += move;
    } else {
        // X goes first and is written to the transform, so the Y move meets the colliders under
        // the new X. `move` was taken before either call may set a velocity to 0.
        MoveSolid<&FixedVector2::X, &FixedVector2::Y>(entry, colliders, {move.X, 0});
        MoveSolid<&FixedVector2::Y, &FixedVector2::X>(entry, colliders, {0, move.Y});
    }
    if (!entry.Body->Material.RotationFreeze) entry.Transform->Rotation += entry.Body->AngularVelocity * deltaTime;
}

bool RayCast(const Ray& ray, const SimStaticCollider& collider, RayHit& hit) {
    return collider.IsUprightBox ? RayCastBox(ray, {collider.Min, collider.Max}, hit)
                                 : RayCastPolygon(ray, collider, hit);
}

bool RayCast(const Ray& ray, const SimTransform2D& transform, const SimDynamicBody& body, RayHit& hit) {
    if (body.Shape.ShapeType == SimShapeType::Circle)
        return RayCastCircle(ray, transform.Position, body.Shape.CircleRadius, hit);
    return RayCastBox(ray, BoundsOf(transform.Position, body.Shape), hit);
}

bool Overlap(FixedVector2 position, const SimShapeConfig& shape, const SimStaticCollider& collider) {
    if (!Overlaps(BoundsOf(position, shape), {collider.Min, collider.Max})) return false;
    if (!collider.IsUprightBox) return OverlapsPolygon(position, shape, collider);
    return shape.ShapeType != SimShapeType::Circle ||
           CircleOverlapsBox(position, shape.CircleRadius, {collider.Min, collider.Max});
}

bool Overlap(
    FixedVector2 position, const SimShapeConfig& shape, FixedVector2 otherPosition, const SimShapeConfig& otherShape) {
    Bounds bounds = BoundsOf(position, shape), otherBounds = BoundsOf(otherPosition, otherShape);
    if (!Overlaps(bounds, otherBounds)) return false;
    bool isCircle = shape.ShapeType == SimShapeType::Circle,
         isOtherCircle = otherShape.ShapeType == SimShapeType::Circle;
    if (isCircle && isOtherCircle)
        return FixedVector2::Distance(position, otherPosition) < shape.CircleRadius + otherShape.CircleRadius;
    if (isCircle) return CircleOverlapsBox(position, shape.CircleRadius, otherBounds);
    if (isOtherCircle) return CircleOverlapsBox(otherPosition, otherShape.CircleRadius, bounds);
    // Both are upright boxes, for which the bounds are the exact shape.
    return true;
}

void Step(std::span<const BodyEntry> bodies, std::span<const SimStaticCollider> colliders, Fixed deltaTime,
    Contacts& contacts) {
    contacts.DynamicCount = contacts.StaticCount = 0;
    for (const BodyEntry& entry : bodies)
        if (entry.Body->IsActive()) Move(entry, colliders, deltaTime);

    // Both arrays are filled without a check, so there may be at most `MaxBodies` active bodies.
    std::array<Bounds, MaxBodies> bounds;
    std::array<uint16_t, MaxBodies> active;
    size_t count = 0;
    for (size_t i = 0; i < bodies.size(); ++i) {
        if (!bodies[i].Body->IsActive()) continue;
        // Keeps the index within `bodies`, inactive ones included, since that is what the contact
        // pairs refer to.
        active[count] = uint16_t(i);
        bounds[count++] = BoundsOf(bodies[i].Transform->Position, bodies[i].Body->Shape);
    }
    for (size_t a = 0; a < count; ++a) {
        const BodyEntry& first = bodies[active[a]];
        // Starting after `a` lists each pair once, with the lower index first. 116 bodies make at
        // most 116 * 115 / 2 = 6670 pairs, which is the size of `DynamicPairs`.
        for (size_t b = a + 1; b < count; ++b) {
            if (!Overlaps(bounds[a], bounds[b])) continue;
            const BodyEntry& second = bodies[active[b]];
            if (Overlap(first.Transform->Position, first.Body->Shape, second.Transform->Position, second.Body->Shape))
                contacts.DynamicPairs[size_t(contacts.DynamicCount++)] = {active[a], active[b]};
        }
        // Static contacts can outnumber their array, so the list ends at `MaxStaticContacts` and
        // later ones are left out.
        for (size_t c = 0; c < colliders.size() && contacts.StaticCount < MaxStaticContacts; ++c)
            if (Overlap(first.Transform->Position, first.Body->Shape, colliders[c]))
                contacts.StaticPairs[size_t(contacts.StaticCount++)] = {active[a], uint16_t(c)};
    }
}

}  // namespace vorlan::sim::SimPhysics2D
