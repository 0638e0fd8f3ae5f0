/*
 * Turns the bytes of a .glb or .gltf asset into a Model. ReadModel lets tinygltf parse them, with
 * files beside the asset fetched through its ContentSource, and ModelReader builds the result in a
 * fixed order. Materials come first, because vertices clamp their slot to the number of them;
 * joints come next, because vertices and clips look them up. Triangles are gathered in three lists
 * and joined into one run of indices, from which the outline hulls are smoothed. Input that can't
 * be used ends in an exception, not in half a model.
 */
#include "engine/drawing/Model.h"
#include "engine/objects/AssetLibrary.h"
#include "engine/objects/ContentSource.h"

#include <tiny_gltf.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <limits>
#include <map>
#include <stdexcept>
#include <tuple>

namespace vorlan {

// In glTF x points to the left of whoever looks along z, in our world to the right: all is mirrored on its way in.
static glm::vec3 Mirrored(glm::vec3 place) { return {-place.x, place.y, place.z}; }
// Mirroring x keeps the sense of a turn about x and reverses those about y and z: 90 degrees about
// y become -90. The constructor takes w first.
static glm::quat Mirrored(glm::quat turn) { return {turn.w, turn.x, -turn.y, -turn.z}; }
// The mirror is its own inverse. The right one takes a mirrored point back to glTF's space, the
// matrix moves it there, and the left one mirrors the result again.
static glm::mat4 Mirrored(const glm::mat4& matrix) {
    glm::mat4 mirror(1);
    mirror[0][0] = -1;
    return mirror * matrix * mirror;
}

namespace {

// Numbers of an accessor, whatever type they are stored in. All places are checked against the file's size.
class Numbers {
public:
    // A negative index, glTF's "not there" in tinygltf, leaves this empty with a Count of 0, so
    // callers can ask for optional data without a check of their own. Other bad indices throw from
    // at().
    Numbers(const tinygltf::Model& file, int index) {
        if (index < 0) return;
        const tinygltf::Accessor& accessor = file.accessors.at(size_t(index));
        if (accessor.sparse.isSparse || accessor.bufferView < 0)
            throw std::runtime_error("sparse accessors aren't supported");
        const tinygltf::BufferView& view = file.bufferViews.at(size_t(accessor.bufferView));
        const std::vector<unsigned char>& bytes = file.buffers.at(size_t(view.buffer)).data;
        width = size_t(tinygltf::GetNumComponentsInType(uint32_t(accessor.type)));
        size_t size = size_t(tinygltf::GetComponentSizeInBytes(uint32_t(accessor.componentType)));
        // A stride of 0 means that elements lie side by side: three floats then take 12 bytes.
        size_t stride = view.byteStride ? view.byteStride : width * size;
        size_t start = view.byteOffset + accessor.byteOffset;
        // The last element needs only its own bytes, not a full stride, as interleaved data may
        // end right after it. Four elements of three floats with a stride of 16 need 16 * 3 + 12 =
        // 60 bytes from the start. A count beyond the buffer's size is turned down before it is
        // multiplied.
        if (accessor.count &&
            (accessor.count > bytes.size() || start + stride * (accessor.count - 1) + width * size > bytes.size())) {
            throw std::runtime_error("an accessor reaches beyond its buffer");
        }
        values.reserve(accessor.count * width);
        for (size_t i = 0; i < accessor.count; ++i) {
            for (size_t k = 0; k < width; ++k) {
                values.push_back(
                    Read(bytes.data() + start + i * stride + k * size, accessor.componentType, accessor.normalized));
            }
        }
    }

    size_t Count() const { return width ? values.size() / width : 0; }
    size_t Width() const { return width; }
    // Only the end of all values is checked. A part beyond the width gives a number of the next
    // element, so Width must be asked first where it may vary, as ReadTriangles does.
    float At(size_t element, size_t part = 0) const { return values.at(element * width + part); }
    glm::vec3 Vector(size_t element) const { return {At(element), At(element, 1), At(element, 2)}; }

private:
    template <class T>
    static float As(const unsigned char* bytes, bool isNormalised) {
        T value;
        // The bytes may lie at any address, and reading a T through a cast pointer would need an
        // aligned one.
        std::memcpy(&value, bytes, sizeof(T));
        // A normalised byte of 255 becomes 1 and one of 51 becomes 0.2.
        return isNormalised ? float(value) / float(std::numeric_limits<T>::max()) : float(value);
    }
    static float Read(const unsigned char* bytes, int type, bool isNormalised) {
        switch (type) {
            case TINYGLTF_COMPONENT_TYPE_FLOAT:
                return As<float>(bytes, false);
            case TINYGLTF_COMPONENT_TYPE_UNSIGNED_BYTE:
                return As<uint8_t>(bytes, isNormalised);
            case TINYGLTF_COMPONENT_TYPE_UNSIGNED_SHORT:
                return As<uint16_t>(bytes, isNormalised);
            case TINYGLTF_COMPONENT_TYPE_BYTE:
                return As<int8_t>(bytes, isNormalised);
            case TINYGLTF_COMPONENT_TYPE_SHORT:
                return As<int16_t>(bytes, isNormalised);
            case TINYGLTF_COMPONENT_TYPE_UNSIGNED_INT: {
                uint32_t value;
                std::memcpy(&value, bytes, sizeof(value));
                // A float holds whole numbers exactly only up to 2^24. Beyond that 16777217 would
                // turn into 16777216, and a triangle would silently get another corner.
                if (value > 1u << 24) throw std::runtime_error("more vertices than expected");
                return float(value);
            }
            default:
                throw std::runtime_error("unknown kind of numbers");
        }
    }

    std::vector<float> values;
    size_t width = 0;
};

// Good for one Read, which moves the model out. It keeps only a reference to the file, which must
// outlive it.
class ModelReader {
public:
    explicit ModelReader(const tinygltf::Model& file) : file(file) {}

    std::unique_ptr<Model> Read() {
        ReadMaterials();
        ReadJoints();
        for (size_t i = 0; i < file.nodes.size(); ++i) {
            const tinygltf::Node& node = file.nodes[i];
            if (node.mesh < 0) continue;
            // A skinned mesh is placed by its joints, so its node's own place is left out. Other
            // vertices are moved to their final place here, once.
            glm::mat4 place = node.skin >= 0 ? glm::mat4(1) : PlaceOf(int(i));
            for (const tinygltf::Primitive& primitive : file.meshes.at(size_t(node.mesh)).primitives)
                ReadPrimitive(primitive, place);
        }
        // Both counts run from the start of the indices: 300 that cast and 60 that only have an
        // outline give 300 and 360. So what casts is a front part of what is outlined, and the
        // order of these inserts must stay.
        model->indices = shadowCasters;
        model->castingCount = uint32_t(model->indices.size());
        model->indices.insert(model->indices.end(), outlined.begin(), outlined.end());
        model->outlinedCount = uint32_t(model->indices.size());
        model->indices.insert(model->indices.end(), others.begin(), others.end());
        // Needs the joined indices and the line widths that ReadVertices left in the hulls.
        SmoothHulls();
        FindLamps();
        for (const tinygltf::Animation& animation : file.animations) ReadClip(animation);
        const tinygltf::Value& extras = file.asset.extras;
        if (extras.Has("clipsOf") && extras.Get("clipsOf").IsString())
            model->clipsOf = extras.Get("clipsOf").Get<std::string>();
        return std::move(model);
    }

private:
    static JointPose PoseOf(const tinygltf::Node& node) {
        JointPose pose;
        // A matrix can't be blended as a pose can, so a node must give its parts. Those it leaves
        // out keep the defaults of JointPose.
        if (node.matrix.size() == 16)
            throw std::runtime_error("node " + node.name + " has a matrix, not place, turn and size");
        const auto &t = node.translation, &r = node.rotation, &s = node.scale;
        if (t.size() == 3) pose.position = Mirrored(glm::vec3(t[0], t[1], t[2]));
        // glTF stores x, y, z, w, while glm's constructor wants w first. Scale below isn't
        // mirrored, since sizes along the axes are the same on both sides.
        if (r.size() == 4) pose.rotation = Mirrored(glm::quat(float(r[3]), float(r[0]), float(r[1]), float(r[2])));
        if (s.size() == 3) pose.scale = glm::vec3(s[0], s[1], s[2]);
        return pose;
    }

    // glTF nodes name only their children, so the parent is found by searching; -1 stands for a
    // root.
    int ParentOf(int node) const {
        for (size_t i = 0; i < file.nodes.size(); ++i) {
            const auto& children = file.nodes[i].children;
            if (std::find(children.begin(), children.end(), node) != children.end()) return int(i);
        }
        return -1;
    }

    glm::mat4 PlaceOf(int node) const {
        glm::mat4 place(1);
        size_t steps = 0;
        for (; node >= 0; node = ParentOf(node)) {
            place = PoseOf(file.nodes[size_t(node)]).Matrix() * place;
            // A chain without a circle can't have more steps than there are nodes. Without this
            // check a circle would loop forever.
            if (++steps > file.nodes.size()) throw std::runtime_error("the nodes hang on themselves");
        }
        return place;
    }

    void ReadMaterials() {
        for (const tinygltf::Material& material : file.materials) {
            const auto& colour = material.pbrMetallicRoughness.baseColorFactor;
            const auto& glow = material.emissiveFactor;
            float gloss = float(material.pbrMetallicRoughness.metallicFactor);
            // The fourth part of a material's colour holds gloss, not opacity. Any glow replaces
            // the metallic factor by 2, and FindLamps knows lamps by it.
            if (std::any_of(glow.begin(), glow.end(), [](double part) { return part > 0; })) gloss = 2;
            const tinygltf::Value& wind = material.extras.Has("wind") ? material.extras.Get("wind") : tinygltf::Value();
            const float moved = wind.IsNumber() ? std::clamp(float(wind.GetNumberAsDouble()), 0.0f, 1.0f) : 0;
            model->materials.push_back({material.name, {colour.at(0), colour.at(1), colour.at(2), gloss}, moved});
        }
        // With at least one material, the highest slot in ReadVertices is never -1.
        if (model->materials.empty()) model->materials.push_back({"Plain", glm::vec4(1, 1, 1, 0)});
        if (model->materials.size() > Model::MostMaterials) throw std::runtime_error("more than 16 materials");
    }

    // The first skin's joints, parents first, in an order of our own.
    void ReadJoints() {
        if (file.skins.empty()) return;
        const tinygltf::Skin& skin = file.skins[0];
        if (skin.joints.size() > Model::MostJoints) throw std::runtime_error("more than 40 joints");
        Numbers inverse(file, skin.inverseBindMatrices);
        std::vector<int> left = skin.joints;
        // Goes over the waiting joints until none is left, taking those whose parent no longer
        // waits. With joints 5 and 3, where 3 is the parent of 5, the first pass skips 5 and takes
        // 3, the second takes 5. So a parent's number is known before its children need it. A pass
        // that takes nothing means a circle.
        while (!left.empty()) {
            size_t before = left.size();
            for (size_t i = 0; i < left.size();) {
                int parent = ParentOf(left[i]);
                bool isWaiting = std::find(left.begin(), left.end(), parent) != left.end();
                if (isWaiting) {
                    ++i;
                    continue;
                }
                // The place in the skin's own list, by which the inverse matrices and the vertices
                // count. Our order may differ, hence two maps: by node for parents and clips, by
                // this number for vertices.
                auto number = size_t(std::find(skin.joints.begin(), skin.joints.end(), left[i]) - skin.joints.begin());
                const tinygltf::Node& node = file.nodes.at(size_t(left[i]));
                // A parent outside the skin isn't in the map, so the joint becomes a root with -1.
                ModelJoint joint{node.name, parent < 0 || !jointOfNode.contains(parent) ? -1 : jointOfNode[parent],
                    PoseOf(node), glm::mat4(1)};
                if (inverse.Count() > number) {
                    // Both sides store columns one after another: k = 12 is column 3, row 0, the x
                    // of the shift. A skin without these matrices keeps the identity.
                    for (int k = 0; k < 16; ++k) joint.fromModel[k / 4][k % 4] = inverse.At(number, size_t(k));
                    joint.fromModel = Mirrored(joint.fromModel);
                }
                jointOfNode[left[i]] = int(model->joints.size());
                jointOfNumber[int(number)] = int(model->joints.size());
                model->joints.push_back(std::move(joint));
                // The next joint slides into this place, so i doesn't move on.
                left.erase(left.begin() + ptrdiff_t(i));
            }
            if (left.size() == before) throw std::runtime_error("the joints hang on themselves");
        }
    }

    Numbers Attribute(const tinygltf::Primitive& primitive, const char* name) const {
        const auto found = primitive.attributes.find(name);
        // A missing attribute becomes an empty Numbers, which the callers notice by its Count or
        // Width.
        return Numbers(file, found == primitive.attributes.end() ? -1 : found->second);
    }

    void ReadPrimitive(const tinygltf::Primitive& primitive, const glm::mat4& place) {
        // A mode of -1 is one left out, for which glTF means triangles. Lines, points and strips
        // are passed over.
        if (primitive.mode != TINYGLTF_MODE_TRIANGLES && primitive.mode != -1) return;
        // Must be taken before ReadVertices appends, because a primitive's indices begin at 0.
        // ReadTriangles comes last, as it looks at the hulls of the new vertices.
        const auto base = uint32_t(model->vertices.size());
        const Numbers positions = Attribute(primitive, "POSITION"), colours = Attribute(primitive, "COLOR_0");
        ReadVertices(primitive, place, positions, colours);
        ReadTriangles(primitive, base, positions, colours);
    }

    void ReadVertices(const tinygltf::Primitive& primitive, const glm::mat4& place, const Numbers& positions,
        const Numbers& colours) {
        const Numbers normals = Attribute(primitive, "NORMAL");
        const Numbers joints = Attribute(primitive, "JOINTS_0"), weights = Attribute(primitive, "WEIGHTS_0");
        const glm::mat3 turn(place);
        for (size_t i = 0; i < positions.Count(); ++i) {
            ModelVertex vertex{};
            vertex.position = glm::vec3(place * glm::vec4(Mirrored(positions.Vector(i)), 1));
            vertex.normal =
                i < normals.Count() ? glm::normalize(turn * Mirrored(normals.Vector(i))) : glm::vec3(0, 1, 0);
            // A primitive without material has -1 and gets the first one.
            vertex.slot = uint8_t(std::clamp(primitive.material, 0, int(model->materials.size()) - 1));
            vertex.open = 255;
            vertex.tint = 128;
            float line = 1;
            // Vertex colours carry settings, not paint: red is `open`, green `tint`, blue the
            // width of the line, and the fourth part, read in ReadTriangles, whether it casts a
            // shadow. A green of 0.5 rounds to 128, the same as without colours.
            if (i < colours.Count()) {
                vertex.open = uint8_t(std::lround(colours.At(i) * 255));
                vertex.tint = uint8_t(std::lround(colours.At(i, 1) * 255));
                line = colours.At(i, 2);
            }
            vertex.hull = vertex.normal * line;  // for now; SmoothHulls takes its length only
            if (i < joints.Count() && i < weights.Count()) SetJoints(vertex, joints, weights, i);
            model->vertices.push_back(vertex);
        }
    }

    // Each goes where its first corner belongs. The primitive's own vertices begin at `base`.
    void ReadTriangles(
        const tinygltf::Primitive& primitive, uint32_t base, const Numbers& positions, const Numbers& colours) {
        const Numbers order(file, primitive.indices);
        const size_t count = primitive.indices < 0 ? positions.Count() : order.Count();
        // Written as i + 2 < count so that a count of 0 can't wrap around; one or two corners left
        // over at the end are dropped.
        for (size_t i = 0; i + 2 < count; i += 3) {
            uint32_t corners[3];
            for (size_t k = 0; k < 3; ++k) {
                auto corner = uint32_t(primitive.indices < 0 ? float(i + k) : order.At(i + k));
                if (corner >= positions.Count()) throw std::runtime_error("a triangle has a corner that doesn't exist");
                corners[k] = base + corner;
            }
            // The first corner decides for the whole triangle. Colours of three parts, or none,
            // mean that it casts.
            bool casts = colours.Width() < 4 || colours.At(corners[0] - base, 3) > 0.5f;
            // A line width of 0 left a hull without length. This is asked before casting, so such
            // triangles go to `others` either way.
            bool hasOutline = glm::length(model->vertices[corners[0]].hull) > 0.01f;
            auto& list = !hasOutline ? others : casts ? shadowCasters : outlined;
            list.insert(list.end(), corners, corners + 3);
        }
    }

    // The two joints that pull most.
    void SetJoints(ModelVertex& vertex, const Numbers& joints, const Numbers& weights, size_t i) {
        std::pair<float, int> pulls[4];
        for (size_t k = 0; k < 4; ++k) pulls[k] = {weights.At(i, k), int(joints.At(i, k))};
        // Sorts by weight, greatest first; the third and fourth are then left out. Weights of 0.5,
        // 0.3 and 0.2 keep the first two, and the second's share is 0.3 / 0.8 = 0.375, stored as
        // 96.
        std::sort(std::begin(pulls), std::end(pulls), std::greater<>());
        // The floor avoids a division by zero for a vertex whose weights are all 0.
        float both = std::max(pulls[0].first + pulls[1].first, 1e-6f);
        // Numbers that the skin doesn't have fall back to joint 0. Asking `contains` first keeps
        // [] from adding them to the map.
        for (int k : {0, 1})
            vertex.joints[k] = uint8_t(jointOfNumber.contains(pulls[k].second) ? jointOfNumber[pulls[k].second] : 0);
        vertex.secondShare = uint8_t(std::lround(pulls[1].first / both * 255));
    }

    // Faces count by their angle at a place, however large they are. Where they meet sharply, the hull reaches further:
    // so lines are as wide there as elsewhere.
    void SmoothHulls() {
        constexpr float Furthest = 1.7f;
        using Place = std::tuple<int, int, int>;
        std::map<Place, glm::vec4> sums;  // of normals and of angles
        auto placeOf = [](const ModelVertex& vertex) {
            // Vertices split for their normals or materials share a place but not an index.
            // Rounding to 1/4000 of a unit brings them together: x at 0.1 and at 0.10001 both give
            // 400.
            glm::ivec3 place(glm::round(vertex.position * 4000.0f));
            return Place(place.x, place.y, place.z);
        };
        for (size_t i = 0; i + 2 < model->indices.size(); i += 3) {
            const ModelVertex* corners[3];
            for (size_t k = 0; k < 3; ++k) corners[k] = &model->vertices[model->indices[i + k]];
            glm::vec3 normal =
                glm::cross(corners[1]->position - corners[0]->position, corners[2]->position - corners[0]->position);
            const float size = glm::length(normal);
            // Twice the triangle's area. One this thin has no usable normal, and dividing by its
            // size would spoil the sum for its neighbours.
            if (size < 1e-12f) continue;
            // The mirroring on the way in turns the corners' order around, so the vertices'
            // normals decide which side is out.
            if (glm::dot(normal, corners[0]->normal + corners[1]->normal + corners[2]->normal) < 0) normal = -normal;
            for (size_t k = 0; k < 3; ++k) {
                const glm::vec3 oneSide = corners[(k + 1) % 3]->position - corners[k]->position;
                const glm::vec3 otherSide = corners[(k + 2) % 3]->position - corners[k]->position;
                // The cross product is equally long at all three corners, so `size` serves each.
                // With a right angle the dot product is 0 and atan2 gives a quarter turn.
                const float angle = std::atan2(size, glm::dot(oneSide, otherSide));
                sums[placeOf(*corners[k])] += glm::vec4(normal / size, 1) * angle;
            }
        }
        for (ModelVertex& vertex : model->vertices) {
            const glm::vec4 sum = sums[placeOf(vertex)];
            const float length = glm::length(glm::vec3(sum));
            // Normals that cancel out, or a vertex of no counted triangle, give no direction; the
            // hull stays along the vertex's own normal.
            if (length < 1e-6f) continue;
            // On a flat surface the summed angles equal the sum's length and the factor is 1. At
            // an edge between two square faces it is 2 / sqrt(2), about 1.41; at a cube's corner 3
            // / sqrt(3), about 1.73, cut to 1.7. The cut keeps sharp tips from growing long
            // spikes. The old hull gives only its length, the width of the line.
            vertex.hull = glm::vec3(sum) / length * (std::min(sum.w / length, Furthest) * glm::length(vertex.hull));
        }
    }

    void FindLamps() {
        constexpr float Gap = 0.2f;  // between two that are lamps of their own
        for (const ModelVertex& vertex : model->vertices) {
            const glm::vec4 paint = model->materials[vertex.slot].colour;
            // Lets through the 2 that ReadMaterials gives to glowing materials.
            if (paint.a < 1.5f) continue;
            // A vertex joins the first box that it lies in or within Gap of, and the box grows to
            // hold it. Along x, vertices at 0, 0.15 and 0.3 become one lamp step by step; one at
            // 0.6 then starts another.
            auto isNear = [&](const ModelLamp& lamp) {
                return glm::all(glm::greaterThan(vertex.position, lamp.low - Gap)) &&
                       glm::all(glm::lessThan(vertex.position, lamp.high + Gap));
            };
            auto lamp = std::find_if(model->lamps.begin(), model->lamps.end(), isNear);
            if (lamp == model->lamps.end()) {
                model->lamps.push_back({vertex.position, vertex.position, glm::vec3(paint)});
            } else {
                lamp->low = glm::min(lamp->low, vertex.position);
                lamp->high = glm::max(lamp->high, vertex.position);
            }
        }
    }

    struct Channel {  // what moves one joint in one way
        size_t joint;
        std::string path;
        Numbers times, values;
        bool hasSteps;

        // Needs at least one key, which ReadChannel makes sure of.
        float End() const { return times.At(times.Count() - 1); }
    };

    Channel ReadChannel(const tinygltf::Animation& animation, const tinygltf::AnimationChannel& channel) const {
        const tinygltf::AnimationSampler& sampler = animation.samplers.at(size_t(channel.sampler));
        if (sampler.interpolation == "CUBICSPLINE")
            throw std::runtime_error("clip " + animation.name + " has splines; export it with sampling");
        // The lookup throws for a node that is no joint, so ReadClip sorts those channels out
        // beforehand.
        Channel read{size_t(jointOfNode.at(channel.target_node)), channel.target_path, Numbers(file, sampler.input),
            Numbers(file, sampler.output), sampler.interpolation == "STEP"};
        if (read.times.Count() == 0 || read.values.Count() < read.times.Count())
            throw std::runtime_error("clip " + animation.name + " lacks keys");
        return read;
    }

    void ReadClip(const tinygltf::Animation& animation) {
        auto clip = std::make_unique<ModelClip>();
        clip->name = animation.name;
        std::vector<Channel> channels;
        for (const tinygltf::AnimationChannel& channel : animation.channels)
            if (jointOfNode.contains(channel.target_node)) channels.push_back(ReadChannel(animation, channel));
        for (const Channel& channel : channels) clip->length = std::max(clip->length, channel.End());
        // Checked before the poses are made, since their number grows with the length.
        if (clip->length > 600) throw std::runtime_error("clip " + clip->name + " is too long");
        // One more than the steps, for the pose at time 0: half a second at 30 a second would make
        // 16. They begin as the rest pose, which joints without a channel keep.
        clip->poses.assign(size_t(std::ceil(clip->length * ModelClip::Rate)) + 1, model->RestPose());
        for (const Channel& channel : channels) SamplePoses(channel, *clip);
        model->clips.push_back(std::move(clip));
    }

    // Keys stand anywhere, poses at equal distances.
    static void SamplePoses(const Channel& channel, ModelClip& clip) {
        const Numbers& times = channel.times;
        // Time only grows from pose to pose, so the key never has to go back and one walk through
        // the keys is enough.
        size_t key = 0;
        for (size_t i = 0; i < clip.poses.size(); ++i) {
            const float time = std::min(float(i) / ModelClip::Rate, clip.length);
            while (key + 1 < times.Count() && times.At(key + 1) <= time) ++key;
            // Past the last key both are the same, the span is 0 and the last value holds. Before
            // the first key the clamp below gives 0, so the first value holds.
            const size_t next = std::min(key + 1, times.Count() - 1);
            const float span = times.At(next) - times.At(key);
            const bool isBetween = span > 0 && !channel.hasSteps;
            // Keys at 0 and 0.4 with a time of 0.1 give 0.25. For steps it stays 0, so a value
            // holds until the next key.
            const float part = isBetween ? std::clamp((time - times.At(key)) / span, 0.0f, 1.0f) : 0;
            SetKey(clip.poses[i][channel.joint], channel.path, channel.values, key, next, part);
        }
    }

    static void SetKey(
        JointPose& pose, const std::string& path, const Numbers& values, size_t a, size_t b, float part) {
        // Blends in glTF's space and mirrors the result, as PoseOf does for the rest pose. Other
        // paths, such as morph weights, change nothing.
        if (path == "rotation") {
            auto turn = [&](size_t i) {
                return glm::quat(values.At(i, 3), values.At(i), values.At(i, 1), values.At(i, 2));
            };
            pose.rotation = Mirrored(glm::normalize(glm::slerp(turn(a), turn(b), part)));
        } else if (path == "translation") {
            pose.position = Mirrored(glm::mix(values.Vector(a), values.Vector(b), part));
        } else if (path == "scale") {
            pose.scale = glm::mix(values.Vector(a), values.Vector(b), part);
        }
    }

    const tinygltf::Model& file;
    std::unique_ptr<Model> model = std::make_unique<Model>();
    std::map<int, int> jointOfNode;
    std::map<int, int> jointOfNumber;  // as vertices count them
    std::vector<uint32_t> shadowCasters, outlined, others;
};

std::unique_ptr<Asset> Load(const AssetFile& file) { return ReadModel(file); }
// These two exist for their initialisers, which register the loader when the program starts;
// nothing reads the values.
[[maybe_unused]] const bool readsBinary = AssetLibrary::AddLoader(".glb", Load, AssetLibrary::Thread::Any);
[[maybe_unused]] const bool readsText = AssetLibrary::AddLoader(".gltf", Load, AssetLibrary::Thread::Any);

}  // namespace

// The text form keeps its numbers in files beside it.
static tinygltf::FsCallbacks FilesOf(const ContentSource& source) {
    auto exists = [](const std::string& path, void* source) {
        return static_cast<const ContentSource*>(source)->Read(path).has_value();
    };
    auto stay = [](const std::string& path, void*) { return path; };
    auto read = [](std::vector<unsigned char>* bytes, std::string*, const std::string& path, void* source) {
        const std::optional<std::string> found = static_cast<const ContentSource*>(source)->Read(path);
        if (found) bytes->assign(found->begin(), found->end());
        return found.has_value();
    };
    // The callbacks are plain functions that can't capture, so the source travels as their user
    // data. That pointer isn't const, but they cast it back to const and only read. Writing gets
    // no callback, and the source must live until loading ends.
    return {exists, stay, read, nullptr, const_cast<ContentSource*>(&source)};
}

std::unique_ptr<Model> ReadModel(const AssetFile& asset) {
    tinygltf::TinyGLTF loader;
    // Pictures inside models aren't used: colours come from materials.
    loader.SetImageLoader([](tinygltf::Image*, int, std::string*, std::string*, int, int, const unsigned char*, int,
                              void*) { return true; },
        nullptr);
    loader.SetFsCallbacks(FilesOf(asset.source));
    // The files that a text asset names are looked up relative to this folder.
    const std::string folder = std::filesystem::path(asset.path).parent_path().generic_string();
    const auto size = unsigned(asset.bytes.size());
    tinygltf::Model file;
    std::string error, warning;
    // The first four bytes decide between the two forms, not the ending of the path.
    const bool isRead = asset.bytes.starts_with("glTF")
                            ? loader.LoadBinaryFromMemory(&file, &error, &warning,
                                  reinterpret_cast<const unsigned char*>(asset.bytes.data()), size, folder)
                            : loader.LoadASCIIFromString(&file, &error, &warning, asset.bytes.data(), size, folder);
    if (!isRead) throw std::runtime_error(error.empty() ? "no glTF 2.0 file" : error);
    // The reader points to the local `file`, so the model has to be finished before this returns.
    return ModelReader(file).Read();
}

}  // namespace vorlan
