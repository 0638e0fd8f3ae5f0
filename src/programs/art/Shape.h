#pragma once

#include <glm/glm.hpp>
#include <glm/gtc/matrix_transform.hpp>
#include <glm/gtc/quaternion.hpp>

#include <cstdint>
#include <vector>

// Turns recipes (lists of parts) into meshes. A part is a ball, a box, a loft (rings along a path) or a plate (a cut-out
// with thickness).
namespace vorlan::art {
using glm::mat3, glm::mat4, glm::quat, glm::vec2, glm::vec3, glm::vec4;

struct Vertex {
    vec3 pos, normal, hull;              // hull: normal without hard edges, pushes the outline outwards
    uint8_t bone, bone2, blend, colour;  // blend: share of bone2, 0..255; colour: palette slot
    uint8_t open, tint, pad[2];          // open: baked openness to the sky; tint: brightness, 128 is neutral
};
struct Mesh {
    std::vector<Vertex> vertices;
    std::vector<uint32_t> indices;
    size_t casting = 0, outlined = 0;  // the first indices throw shadows, the first indices have an outline
};

struct Ring {
    vec3 centre;
    float rx, rz;
};
enum class Kind { Ball, Box, Loft, Plate };
struct Part {
    Kind kind = Kind::Ball;
    int colour = 0, bone = 0, bone2 = -1;  // vertices past the joint of bone2 follow bone2
    vec3 at{0}, size{1}, turn{0};          // from the bone's joint; turn in degrees
    float square = 1;                      // 1 round, .3 a box with soft edges
    int around = 12, along = 8;            // segments
    std::vector<Ring> rings;
    bool sweep = false;  // sweep: rings stand across the path, else they lie flat
    float curl = 0;      // bends the sides of a flat loft forward, for capes
    std::vector<vec2> outline;
    float ridge = 0;     // plate: size.z is the thickness, ridge lifts the middle
    float bevel = .03f;  // box: width of the cut edge
    bool both = false;   // repeat on the other side of the body
    float tint = 1;      // brightness
    float dents = 0;     // rock: pushed about and drawn with flat triangles
    float line = 1;      // outline width, 0 for small things inside a face

    // a recipe names the shape first, then what is special about it
    Part Segments(int around_, int along_) const {
        Part p = *this;
        p.around = around_;
        p.along = along_;
        return p;
    }
    Part Mirrored() const {
        Part p = *this;
        p.both = true;
        return p;
    }
    Part Line(float width) const {
        Part p = *this;
        p.line = width;
        return p;
    }
    Part Bending(int lowerBone) const {
        Part p = *this;
        p.bone2 = lowerBone;
        return p;
    }
    Part Tinted(float brightness) const {
        Part p = *this;
        p.tint = brightness;
        return p;
    }
    Part Curled(float depth) const {
        Part p = *this;
        p.curl = depth;
        return p;
    }
    Part Dented(float depth) const {
        Part p = *this;
        p.dents = depth;
        return p;
    }
};
Part Ball(int bone, int colour, vec3 at, vec3 size, vec3 turn = vec3(0), float square = 1);
Part Box(int bone, int colour, vec3 at, vec3 half, float bevel = .03f, vec3 turn = vec3(0));
Part Loft(int bone, int colour, vec3 at, std::vector<Ring> rings, vec3 turn = vec3(0), float square = 1);
Part Tube(int bone, int colour, vec3 at, std::vector<Ring> rings, vec3 turn = vec3(0));
Part Plate(int bone, int colour, vec3 at, std::vector<vec2> outline, float thick, float ridge = 0, vec3 turn = vec3(0));
std::vector<vec2> Star(int rays, float inner, float outer);  // an outline for a plate

using MirrorBone = int (*)(int);
// fineness scales the segments of every part: 1 for close views, less for fighters seen small.
Mesh BuildMesh(const std::vector<Part>& recipe, const std::vector<vec3>& joints, MirrorBone mirror, float fineness = 1);
// Soft dark creases, computed once. Limbs that swing free darken only themselves: a raised arm would keep the shade of
// the hip that it hung beside.
using LimbOfBone = int (*)(int);
void BakeOpenness(Mesh& m, float cell, float reach, float strength, LimbOfBone limbOf);
}  // namespace vorlan::art
