/*
 * Builds one triangle mesh from a recipe of parts. Each part is first made as bare points,
 * smoothing groups and triangles round its own origin, then scaled, spun, moved to its joint and,
 * if asked, mirrored. Normals are worked out only after that, from the final points, so uneven
 * scaling can't bend them. The triangles end up sorted so that shadow casting and outlining each
 * need just a leading stretch of the index list. BakeOpenness runs on a finished mesh, since it
 * reads the positions, normals, bones and indices.
 */
#include "programs/art/Shape.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <tuple>
#include <unordered_set>

namespace vorlan::art {
Part Ball(int bone, int colour, vec3 at, vec3 size, vec3 turn, float square) {
    Part p;
    p.bone = bone;
    p.colour = colour;
    p.at = at;
    p.size = size;
    p.turn = turn;
    p.square = square;
    return p;
}
// CutBox makes corners at 1 and -1, so size holds half the edge lengths. The bevel is in the same
// units as half.
Part Box(int bone, int colour, vec3 at, vec3 half, float bevel, vec3 turn) {
    Part p = Ball(bone, colour, at, half, turn);
    p.kind = Kind::Box;
    p.bevel = bevel;
    return p;
}
// Size stays 1, so the rings are given in final measures.
Part Loft(int bone, int colour, vec3 at, std::vector<Ring> rings, vec3 turn, float square) {
    Part p = Ball(bone, colour, at, vec3(1), turn, square);
    p.kind = Kind::Loft;
    p.rings = std::move(rings);
    return p;
}
Part Tube(int bone, int colour, vec3 at, std::vector<Ring> rings, vec3 turn) {
    // With sweep the rings stand across the path of their centres instead of lying level.
    Part p = Loft(bone, colour, at, std::move(rings), turn);
    p.sweep = true;
    p.around = 8;
    return p;
}
// The faces lie at .5 and -.5 before scaling, so thick is the whole thickness. The ridge counts in
// multiples of it: .5 lifts the middle to one full thickness from the centre plane.
Part Plate(int bone, int colour, vec3 at, std::vector<vec2> outline, float thick, float ridge, vec3 turn) {
    Part p = Ball(bone, colour, at, {1, 1, thick}, turn);
    p.kind = Kind::Plate;
    p.outline = std::move(outline);
    p.ridge = ridge;
    return p;
}

static float Power(float x, float e) { return std::copysign(std::pow(std::abs(x), e), x); }
// From 0 up to 1, and the same for the same point, so corners that share a place move together and
// no crack opens.
static float Noise(vec3 p) {
    float s = std::sin(glm::dot(p, vec3(12.9898f, 78.233f, 37.719f))) * 43758.5453f;
    return s - std::floor(s);
}

namespace {

// p and group run in parallel, tri points into both. Points with the same place and group get a
// common normal.
struct Raw {
    std::vector<vec3> p;
    std::vector<int> group;
    std::vector<std::array<int, 3>> tri;
};

}  // namespace

// Takes its own copy of the rings, because the caps are added to it. There must be at least one
// ring.
static void SkinRings(Raw& raw, std::vector<Ring> r, const Part& part) {
    // flat ends close with a hard edge: the ring is repeated, then shrinks to its centre
    auto close = [&](bool front) {
        // Has to be a copy: the inserts below move the elements.
        Ring e = front ? r.front() : r.back();
        // An end that already runs to a point needs no cap.
        if (e.rx < 1e-3f) return;
        Ring tip = e;
        tip.rx = tip.rz = 0;
        if (front) {
            r.insert(r.begin(), e);
            r.insert(r.begin(), tip);
        } else {
            r.push_back(e);
            r.push_back(tip);
        }
    };
    close(true);
    close(false);
    const int S = part.around;
    int group = 0, base = int(raw.p.size());
    // Rings may be listed upwards or downwards. Going down turns the second ring axis round as
    // well, which keeps the triangles facing outwards.
    float up = r.back().centre.y >= r.front().centre.y ? 1.f : -1.f;
    for (size_t k = 0; k < r.size(); ++k) {
        vec3 t(0, up, 0), side(1, 0, 0);
        if (part.sweep) {
            // Caps and repeated rings share a centre and would give no direction, so they are
            // stepped over. At the ends only one neighbour is left, in between the direction runs
            // from the one before to the one after.
            size_t from = k, to = k;  // nearest neighbours that lie elsewhere give the direction
            while (from > 0 && r[from].centre == r[k].centre) --from;
            while (to + 1 < r.size() && r[to].centre == r[k].centre) ++to;
            vec3 d = r[to].centre - r[from].centre;
            if (glm::length(d) > 1e-5f) t = glm::normalize(d);
            // The side axis must not run along the path, or nothing would be left of it after the
            // next line squares it up.
            if (std::abs(t.x) > .8f) side = vec3(0, 0, 1);
            side = glm::normalize(side - t * glm::dot(side, t));
        }
        vec3 other = glm::cross(side, t);
        // A repeated ring starts a new group and gets no wall to the one before, which makes the
        // hard edge. Only centre and rx are compared, rz is not.
        bool repeat = k && r[k].centre == r[k - 1].centre && r[k].rx == r[k - 1].rx;
        if (repeat) ++group;
        for (int s = 0; s < S; ++s) {
            // Half a step of offset: with 8 points the first is at 22.5 degrees, so flat sides,
            // not corners, face along the axes.
            float a = (float(s) + .5f) / float(S) * 6.2831853f;
            float x = Power(std::cos(a), part.square), z = Power(std::sin(a), part.square);
            raw.p.push_back(r[k].centre + side * (r[k].rx * x) + other * (r[k].rz * z) +
                            vec3(0, 0, part.curl * r[k].rx * r[k].rx * x * x));
            raw.group.push_back(group);
        }
        if (k && !repeat)
            for (int s = 0; s < S; ++s) {
                int n = (s + 1) % S, lo = base + int(k - 1) * S, hi = lo + S;
                // Where a ring has shrunk to a point, one triangle of each quad would have no area
                // and is left out.
                if (r[k - 1].rx > 1e-4f) raw.tri.push_back({lo + s, hi + s, lo + n});
                if (r[k].rx > 1e-4f) raw.tri.push_back({hi + s, hi + n, lo + n});
            }
    }
}
// Both faces are fans round the mean of the outline points, so each edge must be in plain view
// from there.
static void CutPlate(Raw& raw, const Part& part) {
    int n = int(part.outline.size());
    vec2 mid(0);
    for (auto& o : part.outline) mid += o / float(n);
    float area = 0;
    for (int k = 0; k < n; ++k) {
        vec2 a = part.outline[k], b = part.outline[(k + 1) % n];
        area += a.x * b.y - a.y * b.x;
    }
    // The outline may run either way round; a clockwise one is read backwards. With 4 points k = 0
    // to 4 gives 3, 2, 1, 0, 3, so k + 1 may reach n.
    auto at = [&](int k) { return part.outline[size_t(area > 0 ? k % n : (2 * n - 1 - k) % n)]; };
    for (float side : {1.f, -1.f}) {
        int c = int(raw.p.size());
        raw.p.push_back(vec3(mid, side * (.5f + part.ridge)));
        raw.group.push_back(side > 0 ? 1 : 2);
        for (int k = 0; k < n; ++k) {
            raw.p.push_back(vec3(at(k), side * .5f));
            raw.group.push_back(side > 0 ? 1 : 2);
        }
        for (int k = 0; k < n; ++k) {
            int a = c + 1 + k, b = c + 1 + (k + 1) % n;
            if (side > 0) raw.tri.push_back({c, a, b});
            else raw.tri.push_back({c, b, a});
        }
    }
    // The rim has its own points in group 3: a hard edge against both faces, but soft shading from
    // one wall to the next.
    for (int k = 0; k < n; ++k) {
        int b = int(raw.p.size());
        for (vec3 p : {vec3(at(k), .5f), vec3(at(k), -.5f), vec3(at(k + 1), -.5f), vec3(at(k + 1), .5f)}) {
            raw.p.push_back(p);
            raw.group.push_back(3);
        }
        raw.tri.push_back({b, b + 1, b + 2});
        raw.tri.push_back({b, b + 2, b + 3});
    }
}
static void CutBox(Raw& raw, const Part& part) {  // six faces, twelve cut edges, eight corners: 44 triangles
    vec3 in(1);
    // The box is scaled later, so the bevel is divided by the size here: .05 on a half edge of .2
    // leaves .75. The cap keeps at least a tenth of each face.
    for (int k = 0; k < 3; ++k) in[k] = 1 - std::min(part.bevel / part.size[k], .9f);
    // Each corner exists three times, once for the face across each axis. Axis 1 with signs 1, 0,
    // 1 is point 13.
    auto id = [](int axis, int sx, int sy, int sz) { return axis * 8 + sx * 4 + sy * 2 + sz; };
    for (int axis = 0; axis < 3; ++axis)
        for (int c = 0; c < 8; ++c) {
            vec3 s(c & 4 ? 1 : -1, c & 2 ? 1 : -1, c & 1 ? 1 : -1), p = s * in;
            p[axis] = s[axis];
            raw.p.push_back(p);
            raw.group.push_back(axis);
        }
    auto tri = [&](int a, int b, int c) {  // turned outwards whatever the order
        // Works because the box surrounds the origin: a normal that points against the corners'
        // sum looks inwards.
        vec3 n = glm::cross(raw.p[size_t(b)] - raw.p[size_t(a)], raw.p[size_t(c)] - raw.p[size_t(a)]);
        if (glm::dot(n, raw.p[size_t(a)] + raw.p[size_t(b)] + raw.p[size_t(c)]) < 0) std::swap(b, c);
        raw.tri.push_back({a, b, c});
    };
    // Counts the axes in a circle from the given one, so one piece of code serves all three
    // directions.
    auto corner = [&](int axis, int s0, int s1, int s2) {
        int s[3];
        s[axis] = s0;
        s[(axis + 1) % 3] = s1;
        s[(axis + 2) % 3] = s2;
        return std::array{s[0], s[1], s[2]};
    };
    auto at = [&](int axis, std::array<int, 3> s) { return id(axis, s[0], s[1], s[2]); };
    for (int x = 0; x < 3; ++x)
        for (int s = 0; s < 2; ++s) {
            int a = at(x, corner(x, s, 0, 0)), b = at(x, corner(x, s, 0, 1)), c = at(x, corner(x, s, 1, 0)),
                d = at(x, corner(x, s, 1, 1));
            tri(a, b, c);
            tri(b, c, d);
        }
    // Without a bevel the three copies of a corner coincide, and strips and corner triangles would
    // have no area.
    if (part.bevel <= 0) return;
    for (int x = 0; x < 3; ++x)
        for (int s = 0; s < 2; ++s)
            for (int t = 0; t < 2; ++t) {  // edges run along x
                int u = (x + 1) % 3, v = (x + 2) % 3;
                auto lo = corner(x, 0, s, t), hi = corner(x, 1, s, t);
                tri(at(u, lo), at(v, lo), at(u, hi));
                tri(at(v, lo), at(v, hi), at(u, hi));
            }
    for (int c = 0; c < 8; ++c) tri(c, 8 + c, 16 + c);
}
static std::vector<Ring> BallRings(const Part& part) {
    std::vector<Ring> r;
    for (int k = 0; k <= part.along; ++k) {
        // The poles are set to exactly 0. The rounding error of sin near pi would grow under a
        // small exponent, to nearly .008 at .3, and SkinRings would then take the pole for an open
        // end.
        float a = float(k) / float(part.along) * 3.14159265f,
              s = k == 0 || k == part.along ? 0 : Power(std::sin(a), part.square);
        r.push_back({{0, -Power(std::cos(a), part.square), 0}, s, s});
    }
    return r;
}
// Points count as one if they agree to about 1/4000, and with hardEdges also in group.
static std::vector<vec3> Normals(const Raw& raw, bool hardEdges) {
    using Key = std::tuple<int, int, int, int>;
    auto key = [&](int i) {
        vec3 q = glm::round(raw.p[size_t(i)] * 4000.f);
        return Key(hardEdges ? raw.group[size_t(i)] : 0, int(q.x), int(q.y), int(q.z));
    };
    std::map<Key, vec3> sum;
    for (auto& t : raw.tri) {
        // Left unnormalised on purpose of weighting: the length grows with the area, so large
        // triangles count for more.
        vec3 n = glm::cross(raw.p[size_t(t[1])] - raw.p[size_t(t[0])], raw.p[size_t(t[2])] - raw.p[size_t(t[0])]);
        for (int i : t) sum[key(i)] += n;
    }
    std::vector<vec3> out;
    for (int i = 0; i < int(raw.p.size()); ++i) {
        vec3 n = sum[key(i)];
        float l = glm::length(n);
        // Points that belong to no triangle with an area get a normal straight up, not a division
        // by zero.
        out.push_back(l > 1e-12f ? n / l : vec3(0, 1, 0));
    }
    return out;
}

// Starts with an outer point at angle 0 and alternates: 5 rays give 10 points, 36 degrees apart.
std::vector<vec2> Star(int rays, float inner, float outer) {
    std::vector<vec2> outline;
    for (int i = 0; i < 2 * rays; ++i) {
        const float angle = glm::radians(180 * float(i) / float(rays)), radius = i % 2 ? inner : outer;
        outline.push_back(vec2(std::cos(angle), std::sin(angle)) * radius);
    }
    return outline;
}

// Without joints all parts sit round the origin, but a part with a second bone needs them for its
// blend.
Mesh BuildMesh(const std::vector<Part>& recipe, const std::vector<vec3>& joints, MirrorBone mirror, float fineness) {
    Mesh m;
    std::vector<std::vector<uint32_t>> sorted(
        3);  // large parts cast shadows, small ones only have outlines, the smallest neither
    for (auto part : recipe) {
        // The lower limits keep coarse meshes solid: 8 around at a fineness of .5 would be 4 and
        // becomes 5.
        part.around = std::max(5, int(std::round(float(part.around) * fineness)));
        part.along = std::max(3, int(std::round(float(part.along) * fineness)));
        for (int pass = 0; pass <= int(part.both); ++pass) {
            Raw raw;
            if (part.kind == Kind::Plate) CutPlate(raw, part);
            else if (part.kind == Kind::Box) CutBox(raw, part);
            else SkinRings(raw, part.kind == Kind::Ball ? BallRings(part) : part.rings, part);
            vec3 turn = glm::radians(part.turn);
            // Turns about z first, then x, then y.
            mat3 spin(glm::angleAxis(turn.y, vec3(0, 1, 0)) * glm::angleAxis(turn.x, vec3(1, 0, 0)) *
                      glm::angleAxis(turn.z, vec3(0, 0, 1)));
            vec3 joint = joints.empty() ? vec3(0) : joints[size_t(part.bone)];
            for (auto& p : raw.p) {
                p = joint + part.at + spin * (p * part.size);
                // Comes before the mirroring, so both sides get the same dents. A point moves by
                // at most half of dents along each axis.
                if (part.dents > 0)
                    p += (vec3(Noise(glm::round(p * 50.f)), Noise(glm::round(p * 50.f) + 3.f),
                              Noise(glm::round(p * 50.f) + 7.f)) -
                             .5f) *
                         part.dents;
                // A bone with a partner is mirrored across x = 0, one that is its own partner
                // across its joint: with the joint at .1, .3 goes to -.1.
                if (pass) p.x = (mirror(part.bone) == part.bone ? 2 * joint.x : 0) - p.x;
            }
            // Mirroring turns the triangles inside out, swapping two corners turns them back.
            if (pass)
                for (auto& t : raw.tri) std::swap(t[1], t[2]);
            // Each triangle gets its own points and group, so dented parts are shaded in flat
            // facets.
            if (part.dents > 0) {
                Raw flat;
                for (auto& t : raw.tri) {
                    int b = int(flat.p.size());
                    for (int i : t) {
                        flat.p.push_back(raw.p[size_t(i)]);
                        flat.group.push_back(b);
                    }
                    flat.tri.push_back({b, b + 1, b + 2});
                }
                raw = std::move(flat);
            }
            // The hull normal ignores groups: points in one place are pushed the same way, so the
            // outline doesn't tear at hard edges.
            auto shading = Normals(raw, true), hull = Normals(raw, false);
            int bone = pass ? mirror(part.bone) : part.bone, bone2 = part.bone2 < 0 ? bone
                                                                     : pass         ? mirror(part.bone2)
                                                                                    : part.bone2;
            auto base = m.vertices.size();
            for (size_t i = 0; i < raw.p.size(); ++i) {
                float blend = 0;
                if (bone2 != bone) {
                    // The weight moves from bone to bone2 across a band of .15 in height, centred
                    // on the second joint. For a joint at .5 below the first, .575 gives 0, .5
                    // half and .425 all.
                    float bend = joints[size_t(bone2)].y, way = bend > joints[size_t(bone)].y ? 1.f : -1.f;
                    blend = glm::smoothstep(-.075f, .075f, (raw.p[i].y - bend) * way);
                }
                // A tint of 1 is stored as 128, so the byte is full just below 2.
                m.vertices.push_back(
                    {raw.p[i], shading[i], hull[i] * part.line, uint8_t(bone), uint8_t(bone2), uint8_t(blend * 255),
                        uint8_t(part.colour), 255, uint8_t(glm::clamp(part.tint * 128, 0.f, 255.f)), {}});
            }
            vec3 lo(1e9f), hi(-1e9f);
            for (auto& p : raw.p) {
                lo = glm::min(lo, p);
                hi = glm::max(hi, p);
            }
            // A part without a line goes last, however large it is.
            auto& list = sorted[part.line <= 0 ? 2 : glm::length(hi - lo) > .25f ? 0 : 1];
            for (auto& t : raw.tri)
                for (int i : t) list.push_back(uint32_t(base + size_t(i)));
        }
    }
    // Both counts start at index 0: lists of 300, 60 and 30 give casting 300 and outlined 360.
    for (int k = 0; k < 3; ++k) {
        m.indices.insert(m.indices.end(), sorted[size_t(k)].begin(), sorted[size_t(k)].end());
        if (k == 0) m.casting = m.indices.size();
        if (k == 1) m.outlined = m.indices.size();
    }
    return m;
}

// Marks the cells that the surface passes through, then sends rays from each vertex and darkens it
// by how many are stopped and how near.
void BakeOpenness(Mesh& m, float cell, float reach, float strength, LimbOfBone limbOf) {
    // The limb is part of the key, so a limb is shut in only by itself. Each coordinate has room
    // for 1024 cells, so points must stay within 512 cells of the origin.
    auto key = [&](const Vertex& of, vec3 p) {
        auto q = glm::ivec3(glm::floor(p / cell)) + 512;
        return ((int64_t(limbOf(of.bone)) * 1024 + q.x) * 1024 + q.y) * 1024 + q.z;
    };
    std::unordered_set<int64_t> solid;
    for (size_t i = 0; i < m.indices.size(); i += 3) {
        const Vertex& corner = m.vertices[m.indices[i]];
        vec3 a = corner.pos, b = m.vertices[m.indices[i + 1]].pos, c = m.vertices[m.indices[i + 2]].pos;
        // Keeps the samples closer than a cell along both edges: an edge of .1 with cells of .02
        // gets 8 steps of .0125.
        int n = 1 + int(std::max(glm::length(b - a), glm::length(c - a)) / cell * 1.5f);
        for (int u = 0; u <= n; ++u)
            for (int v = 0; u + v <= n; ++v)
                solid.insert(key(corner, a + (b - a) * (float(u) / float(n)) + (c - a) * (float(v) / float(n))));
    }
    for (auto& v : m.vertices) {
        float shut = 0;
        constexpr int Rays = 20;
        for (int r = 0; r < Rays; ++r) {
            float z = 1 - 2 * (float(r) + .5f) / Rays, a = float(r) * 2.399963f, s = std::sqrt(1 - z * z);
            // The normal outweighs the unit direction, so every ray leaves on the outer side and
            // the sum can't be zero.
            vec3 d = glm::normalize(vec3(std::cos(a) * s, std::sin(a) * s, z) + v.normal * 1.05f);
            // Starts some way off, so that the vertex's own surface doesn't stop the ray.
            for (float t = cell * 1.8f; t < reach; t += cell)
                if (solid.count(key(v, v.pos + v.normal * cell * .6f + d * t))) {
                    // Only the first hit counts, from nearly 1 close by down to .3 at full reach.
                    shut += 1 - t / reach * .7f;
                    break;
                }
        }
        // If all rays are stopped at half the reach, shut / Rays is .65; with strength 1 that
        // stores 89.
        v.open = uint8_t(255 * glm::clamp(1 - shut / Rays * strength, 0.f, 1.f));
    }
}
}  // namespace vorlan::art
