/*
 * Turns recipes into binary glTF files, and palettes into JSON. For a model, the parts are first
 * built into a mesh with baked shade, then a Writer collects skeleton, materials, clips and mesh
 * in one tinygltf model and saves it. The parts of that model refer to each other by index, so
 * order matters: joints must be the first nodes, and materials must follow the palette slots.
 * Fighters and costumes share the skinned path; scenery goes without a skeleton and is turned
 * round. Failures to write are thrown as exceptions.
 */
#include "programs/art/WriteModel.h"

#include "base/Files.h"

#include <tiny_gltf.h>

#include <algorithm>
#include <cstdio>
#include <cstring>
#include <stdexcept>

namespace vorlan::art {
namespace {

constexpr int Rate = 30;  // poses a second

// Indexed by joint number, so the order must be that of the enum Bone, followed by the joints that
// come after BoneCount. A bone inserted in the enum needs its name at the same place here.
const char* const BoneNames[] = {"Hips", "Chest", "Head", "ArmL", "ForearmL", "HandL", "ArmR", "ForearmR", "HandR",
    "ThighL", "ShinL", "FootL", "ThighR", "ShinR", "FootR", "Prop", "CapeTop", "CapeEnd", "WingL", "WingR", "Crest",
    "EyesOpen", "EyesShut", "MouthShut", "MouthOpen", "Whole", "Trunk"};
// Indexed by palette slot; used both as material names and as keys in the JSON palette.
const char* const ColourNames[] = {
    "Skin", "Blush", "Hair", "Cloth", "Cloth2", "Accent", "Metal", "Leather", "White", "Ink", "Glow", "Pale"};

// Collects one model. The lists in it only grow, so an index once handed out stays valid until
// Save.
class Writer {
public:
    // Creates the single buffer that Add appends to.
    Writer() { file.buffers.emplace_back(); }

    // Appends the values to the buffer and returns the index of their accessor. T must be packed
    // just as the two type codes say, since the bytes are copied as they are: a vec3 goes with
    // FLOAT and VEC3. The new accessor is the last in the list, and callers use that to add its
    // bounds.
    template <class T>
    int Add(const std::vector<T>& values, int componentType, int type, bool isNormalised = false, int target = 0) {
        std::vector<unsigned char>& bytes = file.buffers[0].data;
        // Rounds up to a multiple of 4, so 13 bytes become 16. glTF wants data aligned to the size
        // of its components, and byte or short lists may have ended anywhere.
        bytes.resize((bytes.size() + 3) / 4 * 4);
        tinygltf::BufferView view;
        view.buffer = 0;
        view.byteOffset = bytes.size();
        view.byteLength = values.size() * sizeof(T);
        view.target = target;
        bytes.resize(bytes.size() + view.byteLength);
        std::memcpy(bytes.data() + view.byteOffset, values.data(), view.byteLength);
        file.bufferViews.push_back(view);
        tinygltf::Accessor accessor;
        accessor.bufferView = int(file.bufferViews.size()) - 1;
        accessor.componentType = componentType;
        accessor.type = type;
        accessor.normalized = isNormalised;
        accessor.count = values.size();
        file.accessors.push_back(accessor);
        return int(file.accessors.size()) - 1;
    }

    int AddPlaces(const std::vector<vec3>& places) {  // a viewer needs to know how large the model is
        int index = Add(places, TINYGLTF_COMPONENT_TYPE_FLOAT, TINYGLTF_TYPE_VEC3, false, TINYGLTF_TARGET_ARRAY_BUFFER);
        vec3 low(1e9f), high(-1e9f);
        for (vec3 place : places) low = glm::min(low, place), high = glm::max(high, place);
        // back() is the accessor that Add has just made, so nothing else may be added in between.
        // An empty list would leave low above high; AddMesh skips empty colours before it gets
        // here.
        file.accessors.back().minValues = {low.x, low.y, low.z};
        file.accessors.back().maxValues = {high.x, high.y, high.z};
        return index;
    }

    // Adds one material for every slot, used or not, because AddMesh takes the slot as the
    // material index. Call it once for a model.
    void AddMaterials(const Palette& palette, const std::array<float, ColourCount>& wind = {}) {
        for (int i = 0; i < ColourCount; ++i) {
            const vec4 colour = palette[size_t(i)];
            tinygltf::Material material;
            material.name = ColourNames[i];
            material.pbrMetallicRoughness.baseColorFactor = {colour.r, colour.g, colour.b, 1};
            // The fourth number of a colour is no opacity but holds two things: up to 1 it is the
            // share of metal, above 1.5 the colour also glows. So .5 is half metal, and 2 is full
            // metal with a glow.
            material.pbrMetallicRoughness.metallicFactor = std::min(colour.a, 1.f);
            if (colour.a > 1.5f) material.emissiveFactor = {colour.r, colour.g, colour.b};
            // Slots without wind get no extras at all.
            if (const float moved = wind[size_t(i)]; moved > 0)
                material.extras = tinygltf::Value(tinygltf::Value::Object{{"wind", tinygltf::Value(double(moved))}});
            file.materials.push_back(material);
        }
    }

    // One primitive for each material; `turned` shows the back, since scenery is built facing the viewer.
    int AddMesh(const Mesh& mesh, bool isTurned) {
        tinygltf::Mesh result;
        for (int slot = 0; slot < ColourCount; ++slot) {
            std::vector<vec3> places, normals;
            std::vector<std::array<uint8_t, 4>> colours, joints, weights;
            std::vector<uint16_t> indices;
            // Maps a vertex of the whole mesh to its number within this colour, -1 while unseen.
            // Corners 7, 9, 7 become 0, 1, 0, so shared vertices are stored once.
            std::vector<int> numbers(mesh.vertices.size(), -1);
            for (size_t i = 0; i < mesh.indices.size(); ++i) {
                const uint32_t corner = mesh.indices[i];
                const Vertex& vertex = mesh.vertices[corner];
                // Corners are picked one at a time, so all three corners of a triangle must have
                // the same colour, or the index list would fall out of step.
                if (vertex.colour != slot) continue;
                if (numbers[corner] < 0) {
                    numbers[corner] = int(places.size());
                    // Negating both x and z is half a turn about the upright axis, not a mirror
                    // image, so triangles keep their winding.
                    const vec3 turn(isTurned ? -1 : 1, 1, isTurned ? -1 : 1);
                    places.push_back(vertex.pos * turn);
                    normals.push_back(vertex.normal * turn);
                    // COLOR_0 carries no colour but four measures for drawing: openness, tint,
                    // outline width and whether the vertex throws a shadow. The width is the
                    // length of hull, cut to 0..1 and scaled to a byte.
                    const auto line = uint8_t(glm::clamp(glm::length(vertex.hull), 0.f, 1.f) * 255);
                    // Casting indices come first, so a vertex used by both kinds of triangle is
                    // met as a casting one and keeps 255.
                    colours.push_back({vertex.open, vertex.tint, line, uint8_t(i < mesh.casting ? 255 : 0)});
                    joints.push_back({vertex.bone, vertex.bone2, 0, 0});
                    // The two weights add up to 255, which is 1 once normalised: a blend of 64
                    // leaves 191 for the first bone.
                    weights.push_back({uint8_t(255 - vertex.blend), vertex.blend, 0, 0});
                }
                indices.push_back(uint16_t(numbers[corner]));
            }
            if (indices.empty()) continue;
            // Indices have 16 bits. The numbers stored above may already have wrapped when this is
            // reached, but the exception drops them.
            if (places.size() > 65535) throw std::runtime_error("too many vertices of one colour");
            tinygltf::Primitive primitive;
            primitive.mode = TINYGLTF_MODE_TRIANGLES;
            primitive.material = slot;
            constexpr int Array = TINYGLTF_TARGET_ARRAY_BUFFER, Byte = TINYGLTF_COMPONENT_TYPE_UNSIGNED_BYTE;
            primitive.attributes["POSITION"] = AddPlaces(places);
            primitive.attributes["NORMAL"] =
                Add(normals, TINYGLTF_COMPONENT_TYPE_FLOAT, TINYGLTF_TYPE_VEC3, false, Array);
            primitive.attributes["COLOR_0"] = Add(colours, Byte, TINYGLTF_TYPE_VEC4, true, Array);
            // Turned meshes are scenery and have no skin for these attributes to refer to.
            if (!isTurned) {
                primitive.attributes["JOINTS_0"] = Add(joints, Byte, TINYGLTF_TYPE_VEC4, false, Array);
                primitive.attributes["WEIGHTS_0"] = Add(weights, Byte, TINYGLTF_TYPE_VEC4, true, Array);
            }
            primitive.indices = Add(indices, TINYGLTF_COMPONENT_TYPE_UNSIGNED_SHORT, TINYGLTF_TYPE_SCALAR, false,
                TINYGLTF_TARGET_ELEMENT_ARRAY_BUFFER);
            result.primitives.push_back(primitive);
        }
        file.meshes.push_back(result);
        return int(file.meshes.size()) - 1;
    }

    // Must run before any other node is added: children, skin and animation channels all use the
    // joint number as the node index.
    void AddSkeleton(const Fighter& fighter) {  // nodes 0.. are the joints
        const std::vector<vec3>& joints = fighter.joints;
        const auto rest = JointsOf(fighter, Pose{});
        tinygltf::Skin skin;
        std::vector<mat4> inverse;
        for (int joint = 0; joint < JointCount; ++joint) {
            tinygltf::Node node;
            node.name = BoneNames[joint];
            SetPlace(node, rest[size_t(joint)]);
            for (int child = 0; child < JointCount; ++child)
                if (ParentOfJoint(child) == joint) node.children.push_back(child);
            file.nodes.push_back(node);
            skin.joints.push_back(joint);
            // Takes a vertex from model space to the space of its joint: with a joint at (0, 1,
            // 0), a vertex at (0, 1.2, 0) becomes (0, .2, 0). Joints from BoneCount on have no
            // entry in the fighter's list and get the identity.
            inverse.push_back(joint < BoneCount ? glm::translate(mat4(1), -joints[size_t(joint)]) : mat4(1));
        }
        skin.inverseBindMatrices = Add(inverse, TINYGLTF_COMPONENT_TYPE_FLOAT, TINYGLTF_TYPE_MAT4);
        skin.skeleton = Whole;
        file.skins.push_back(skin);
    }

    // Samples the clip at a fixed rate and stores the poses of every joint against one shared list
    // of times.
    void AddClip(const Fighter& fighter, const Clip& clip) {
        // One more than the steps, so that both ends are included. A clip of .51 seconds gives
        // ceil(15.3) + 1 = 17 poses, and the last time is cut from .533 to .51, exactly the end.
        const auto count = size_t(std::ceil(clip.Length() * Rate)) + 1;
        std::vector<float> times;
        std::vector<std::array<JointTurn, JointCount>> poses;
        for (size_t i = 0; i < count; ++i) {
            times.push_back(std::min(float(i) / Rate, clip.Length()));
            poses.push_back(JointsOf(fighter, clip.Sample(times.back())));
        }
        tinygltf::Animation animation;
        animation.name = clip.name;
        const int input = Add(times, TINYGLTF_COMPONENT_TYPE_FLOAT, TINYGLTF_TYPE_SCALAR);
        // Players read the length of a clip from these bounds. They must be set before the next
        // Add.
        file.accessors.back().minValues = {times.front()};
        file.accessors.back().maxValues = {times.back()};
        const auto rest = JointsOf(fighter, Pose{});
        auto addChannel = [&](int joint, const char* path, const auto& values, int type) {
            tinygltf::AnimationSampler sampler;
            sampler.input = input;
            sampler.output = Add(values, TINYGLTF_COMPONENT_TYPE_FLOAT, type);
            sampler.interpolation = "LINEAR";
            tinygltf::AnimationChannel channel;
            // Taken before the push, so it is the index that the new sampler will get.
            channel.sampler = int(animation.samplers.size());
            channel.target_node = joint;
            channel.target_path = path;
            animation.samplers.push_back(sampler);
            animation.channels.push_back(channel);
        };
        for (int joint = 0; joint < JointCount; ++joint) {
            std::vector<vec3> places, scales;
            std::vector<vec4> turns;
            bool moves = false, grows = false;  // most joints only turn
            for (const auto& pose : poses) {
                const JointTurn& each = pose[size_t(joint)];
                places.push_back(each.position);
                scales.push_back(each.scale);
                turns.emplace_back(each.rotation.x, each.rotation.y, each.rotation.z, each.rotation.w);
                // One pose away from rest is enough to keep the whole track. Without a track, the
                // joint holds the rest values that AddSkeleton gave its node.
                moves |= glm::distance(each.position, rest[size_t(joint)].position) > 1e-4f;
                grows |= glm::distance(each.scale, rest[size_t(joint)].scale) > 1e-4f;
            }
            addChannel(joint, "rotation", turns, TINYGLTF_TYPE_VEC4);
            if (moves) addChannel(joint, "translation", places, TINYGLTF_TYPE_VEC3);
            if (grows) addChannel(joint, "scale", scales, TINYGLTF_TYPE_VEC3);
        }
        file.animations.push_back(animation);
    }

    // Names the model whose clips fit this one, instead of storing them again.
    void TakeClipsOf(const std::string& model) {
        file.asset.extras = tinygltf::Value(tinygltf::Value::Object{{"clipsOf", tinygltf::Value(model)}});
    }

    // Puts the mesh in a node of its own at the end of the list and makes it a root of the scene
    // beside the others. A skin of -1 means none.
    void AddFigure(int mesh, int skin, std::vector<int> others) {
        tinygltf::Node node;
        node.name = "Figure";
        node.mesh = mesh;
        node.skin = skin;
        file.nodes.push_back(node);
        others.push_back(int(file.nodes.size()) - 1);
        tinygltf::Scene scene;
        scene.nodes = others;
        file.scenes.push_back(scene);
        file.defaultScene = 0;
    }

    void Save(const std::filesystem::path& path) {
        file.asset.version = "2.0";
        file.asset.generator = "Vorlan art";
        std::filesystem::create_directories(path.parent_path());
        // The flags embed images and buffers, leave out pretty printing and choose the binary
        // form, so all ends up in one file.
        if (!tinygltf::TinyGLTF().WriteGltfSceneToFile(&file, path.string(), true, true, false, true))
            throw std::runtime_error("can't write " + path.string());
    }

private:
    static void SetPlace(tinygltf::Node& node, const JointTurn& turn) {
        node.translation = {turn.position.x, turn.position.y, turn.position.z};
        // glTF wants x, y, z, w, with w last.
        node.rotation = {turn.rotation.x, turn.rotation.y, turn.rotation.z, turn.rotation.w};
        node.scale = {turn.scale.x, turn.scale.y, turn.scale.z};
    }

    tinygltf::Model file;
};

// Groups bones for the baking of shade: both arms are 1, the prop is 2, and everything else, legs
// included, is 0 with the trunk.
int LimbOf(int bone) {
    const bool isArm = bone >= ArmL && bone <= HandR;
    return isArm ? 1 : bone == Prop ? 2 : 0;
}

// Helmets and hair lie so close to faces that their creases would hide what a fighter feels.
void LightenFace(Mesh& mesh) {
    constexpr float Left = .45f;  // of the dark
    for (Vertex& vertex : mesh.vertices) {
        const bool isOnHead = vertex.bone == Head || vertex.bone >= Crest;
        const bool isFace =
            vertex.colour == Skin || vertex.colour == Blush || vertex.colour == Hair || vertex.bone >= EyesOpen;
        // Works on the darkness, not the openness: 155 is 100 short of open, of which 45 remain,
        // giving 210.
        if (isOnHead && isFace) vertex.open = uint8_t(255 - float(255 - vertex.open) * Left);
    }
}

// LightenFace reads the openness that BakeOpenness writes, so it has to come last.
Mesh BuildFigure(const Fighter& fighter, const std::vector<Part>& parts, float fineness) {
    Mesh mesh = BuildMesh(parts, fighter.joints, MirrorOf, fineness);
    BakeOpenness(mesh, .035f, .34f, 1.5f, LimbOf);
    LightenFace(mesh);
    return mesh;
}

}  // namespace

// The skeleton goes first to claim the nodes from 0. Skin 0 is the one it adds, and Whole is the
// root of the joints.
void WriteFighter(
    const Fighter& fighter, const std::vector<Clip>& clips, float fineness, const std::filesystem::path& path) {
    const Mesh mesh = BuildFigure(fighter, fighter.parts, fineness);
    Writer writer;
    writer.AddSkeleton(fighter);
    writer.AddMaterials(fighter.palettes[0]);
    for (const Clip& clip : clips) writer.AddClip(fighter, clip);
    writer.AddFigure(writer.AddMesh(mesh, false), 0, {Whole});
    writer.Save(path);
}

// Builds the body again together with what is worn, so shade falls between them. The skeleton is
// made as for the fighter, which lets his clips drive the same nodes.
void WriteCostume(const Fighter& fighter, const Costume& costume, float fineness, const std::filesystem::path& path) {
    const Mesh mesh = BuildFigure(fighter, Join({fighter.parts, costume.worn}), fineness);
    Writer writer;
    writer.AddSkeleton(fighter);
    writer.AddMaterials(ChangedPaletteOf(fighter, costume.colours));
    writer.TakeClipsOf("models/fighters/" + fighter.name);
    writer.AddFigure(writer.AddMesh(mesh, false), 0, {Whole});
    writer.Save(path);
}

// Has no joints, so bones mirror to themselves and the skin is -1. Shade is baked about three
// times as coarse as on figures, with all parts counted as one limb.
void WriteScenery(const std::vector<Part>& parts, const Palette& palette, const std::filesystem::path& path,
    const std::array<float, ColourCount>& wind) {
    Mesh mesh = BuildMesh(parts, {}, [](int bone) { return bone; });
    BakeOpenness(mesh, .11f, 1.1f, 1.35f, [](int) { return 0; });
    Writer writer;
    writer.AddMaterials(palette, wind);
    writer.AddFigure(writer.AddMesh(mesh, true), -1, {});
    writer.Save(path);
}

void WritePalette(const Palette& palette, const std::filesystem::path& path) {
    std::string text = "{\"type\": \"Palette\", \"colours\": {";
    for (int i = 0; i < ColourCount; ++i) {
        const vec4 colour = palette[size_t(i)];
        char line[120];
        // The comma goes before every entry but the first, so none is left at the end, which JSON
        // forbids.
        std::snprintf(line, sizeof(line), "%s\n    \"%s\": [%.3f, %.3f, %.3f, %.1f]", i ? "," : "", ColourNames[i],
            colour.r, colour.g, colour.b, colour.a);
        text += line;
    }
    std::filesystem::create_directories(path.parent_path());
    if (!WriteFile(path, text + "\n}}\n")) throw std::runtime_error("can't write " + path.string());
}

}  // namespace vorlan::art
