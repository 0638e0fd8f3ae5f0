/*
 * Draws the models that a camera sees, with the data of each model in its own block of one shared
 * uniform buffer. BeginFrame resets the marks of the last frame, then Collect describes the
 * visible models, lists them as scenery or figures and uploads their blocks. DrawScenery,
 * DrawFigures and AddHalos read those lists, so they show what was collected last. Meshes go to
 * the card on first use and are kept under the address of their model.
 */
#include "engine/drawing/ModelDrawing.h"

#include "engine/drawing/Camera.h"
#include "engine/drawing/SceneFrame.h"
#include "engine/drawing/SceneLight.h"
#include "engine/drawing/Shaders.h"
#include "engine/objects/Engine.h"

#include <glm/gtc/matrix_transform.hpp>
#define GLM_ENABLE_EXPERIMENTAL
#include <glm/gtx/component_wise.hpp>

#include <algorithm>
#include <cstddef>
#include <tuple>

namespace vorlan {
namespace {

constexpr size_t MostBodies = 96;  // in one picture

// As the shaders declare it.
struct BodyBlock {
    // Three rows of four numbers for each joint: the fourth row of such a matrix is constant, so
    // SetJoints leaves it out.
    glm::mat3x4 joints[Model::MostJoints];
    glm::vec4 palette[Model::MostMaterials];
    glm::vec4 flash, ground, fade;
    glm::vec4 wind[Model::MostMaterials / 4];
    glm::vec4 border;
};
// 40 joints of 48 bytes, 16 colours, three vectors, four of wind and the border make 2304 bytes,
// which is 9 * 256. Block 2 therefore begins at byte 4608. Other limits or new fields may need
// padding to keep this true.
static_assert(sizeof(BodyBlock) % 256 == 0);  // where blocks have to begin

}  // namespace

static void SetJoints(BodyBlock& body, const ModelRenderer& renderer) {
    const Model& model = *renderer.model;
    const glm::mat4 place = glm::scale(glm::mat4(1), TowardsViewer) * renderer.ModelToWorld();
    auto set = [&](size_t i, const glm::mat4& matrix) { body.joints[i] = glm::mat3x4(glm::transpose(matrix)); };
    // A model without joints is placed by entry 0 alone, and the loop below has nothing to do.
    if (model.joints.empty()) set(0, place);
    std::vector<glm::mat4> joints = model.JointPlaces(renderer.pose);
    // The places are chained already, so hiding or growing a joint changes the vertices bound to
    // it and leaves its child joints as they are. The zero matrix draws a hidden joint's vertices
    // together into one point, where their triangles cover nothing.
    for (size_t i = 0; i < joints.size(); ++i) {
        const bool isHidden = renderer.hiddenJoints.contains(model.joints[i].name);
        if (model.joints[i].name == renderer.grownJoint) joints[i] = glm::scale(joints[i], glm::vec3(renderer.growth));
        set(i, isHidden ? glm::mat4(0) : place * joints[i] * model.joints[i].fromModel);
    }
}

static void SetMaterials(BodyBlock& body, ModelRenderer& renderer) {
    const auto& materials = renderer.Materials();
    float opacity = 1;
    // Covers stand behind the model's own materials in the list, so this bound leaves them out of
    // the palette. They reach the shader through Cover.
    for (size_t i = 0; i < std::min({renderer.model->materials.size(), materials.size(), Model::MostMaterials}); ++i) {
        if (!materials[i]) continue;
        const glm::vec4 colour = materials[i]->Colour("_Color"), tint = materials[i]->Colour("_TintColor");
        // The tint's alpha says how far it replaces the colour: at 0.25, a red of 1 under a black
        // tint becomes 0.75. The fourth number is gloss and stays untinted.
        body.palette[i] = glm::vec4(glm::mix(glm::vec3(colour), glm::vec3(tint), tint.a), colour.a);
        // The most transparent material decides for the whole body: 1 and 0.4 give 0.4.
        opacity = std::min(opacity, materials[i]->Float("_Alpha"));
        // Four materials share a vector: number 6 is found in wind[1][2].
        if (renderer.isScenery) body.wind[i / 4][int(i % 4)] = materials[i]->Float("_Wind");
    }
    body.fade = {opacity, 1, 0, 0};
    if (renderer.isScenery) return;
    // Figures use the first wind vector for the height at which they are cut, with y = 1 as the
    // sign that Collect looks for. Scenery has to return before this, or its wind would be
    // overwritten.
    for (const auto& material : materials)  // also those that cover it
        if (material && material->HasProperty("_YPosition")) body.wind[0] = {material->Float("_YPosition"), 1, 0, 0};
}

static BodyBlock Describe(ModelRenderer& renderer) {
    BodyBlock body{};
    SetJoints(body, renderer);
    SetMaterials(body, renderer);
    body.flash = renderer.Cover();
    body.ground = renderer.floor;
    if (const auto* plane = renderer.Object().GetComponentInParents<DrawingPlane>()) {
        constexpr float Depth = 1 / 16.0f, Behind = 0.1f;
        // SetMaterials has put the opacity in x, so just the other three are replaced. Depth
        // shrinks to a sixteenth round the plane: with nearness 1 and the plane at z = 2, fade.z
        // is -0.875. By the sum in Collect, an object at z = 2 then gets -1, and one at z = 3 gets
        // -1.0625.
        body.fade.y = Depth;
        body.fade.z = plane->nearness - plane->Object().transform.Position().z * (1 - Depth);
        body.fade.w = plane->nearness - Behind;
        body.border = plane->border;
    }
    // For scenery the same vector carries the clearing, in place of a border from a plane.
    if (renderer.isScenery) body.border = {renderer.clearing, 0, 0};
    return body;
}

ModelDrawing::ModelDrawing() {
    using namespace shaders;
    sceneryProgram = MakeSceneProgram("", SolidVertex, SolidFragment);
    clearedProgram = MakeSceneProgram("#define CLEARING\n", SolidVertex, SolidFragment);
    figurePrograms = MakeFigurePrograms("#define FIGURE\n");
    blocks = gl::MakeBuffer(GL_UNIFORM_BUFFER, sizeof(BodyBlock) * MostBodies, nullptr, GL_DYNAMIC_DRAW);
}

std::vector<gl::Program> ModelDrawing::MakeFigurePrograms(const std::string& defines) {
    std::vector<gl::Program> programs;
    // The order is that of Pass, whose value is the index in DrawPass. The last entry sets two
    // defines, as the border is an outline of another kind.
    for (const char* pass : {"SHADOW", "BODY", "OUTLINE", "OUTLINE\n#define BORDER"})
        programs.push_back(
            MakeSceneProgram(defines + "#define " + pass + "\n", shaders::SolidVertex, shaders::SolidFragment));
    return programs;
}

const ModelDrawing::Mesh& ModelDrawing::MeshOf(const Model& model) {
    using Vertex = ModelVertex;
    Mesh& mesh = meshes[&model];
    // A new entry has an empty reference and is filled below. So is an old one whose model is
    // gone, when a new model happens to have the same address.
    if (mesh.model == &model) return mesh;
    mesh.model = const_cast<Model*>(&model);
    // The vertex array comes first, as OpenGL records the index buffer and the attributes in the
    // one that is bound.
    mesh.vertexArray = gl::MakeVertexArray();
    mesh.vertices =
        gl::MakeBuffer(GL_ARRAY_BUFFER, model.vertices.size() * sizeof(Vertex), model.vertices.data(), GL_STATIC_DRAW);
    mesh.indices = gl::MakeBuffer(
        GL_ELEMENT_ARRAY_BUFFER, model.indices.size() * sizeof(uint32_t), model.indices.data(), GL_STATIC_DRAW);
    // Attribute 3 reads four bytes from `joints` on: both joints, the second share and the slot,
    // as whole numbers. Attribute 4 reads `open` and `tint` as 0 to 1. Both rely on the order of
    // fields in ModelVertex.
    gl::DescribeVertices({{0, 3, GL_FLOAT, sizeof(Vertex), offsetof(Vertex, position)},
        {1, 3, GL_FLOAT, sizeof(Vertex), offsetof(Vertex, normal)},
        {2, 3, GL_FLOAT, sizeof(Vertex), offsetof(Vertex, hull)},
        {3, 4, GL_UNSIGNED_BYTE, sizeof(Vertex), offsetof(Vertex, joints), gl::Attribute::Whole},
        {4, 2, GL_UNSIGNED_BYTE, sizeof(Vertex), offsetof(Vertex, open), gl::Attribute::Normalised}});
    return mesh;
}

void ModelDrawing::BeginFrame(Engine& engine) {
    std::erase_if(meshes, [](const auto& entry) { return !entry.second.model; });
    // Cleared here and not in Collect, so that the marks of several cameras add up within a frame.
    for (ModelRenderer* renderer : engine.Running<ModelRenderer>()) renderer->wasDrawn = false;
}

void ModelDrawing::Collect(Engine& engine, const Camera& camera) {
    std::vector<BodyBlock> described;
    auto collect = [&](bool isScenery, std::vector<Body>& list) {
        list.clear();
        for (ModelRenderer* renderer : engine.Running<ModelRenderer>()) {
            const bool isSeen = renderer->IsActiveAndEnabled() && renderer->isScenery == isScenery && renderer->model &&
                                camera.layers.Contains(renderer->Object().layer);
            // The limit counts scenery and figures together. Scenery is collected first, so
            // figures are the ones left out when there are too many.
            if (!isSeen || described.size() == MostBodies) continue;
            // The reference serves for this round of the loop: the next block may move them all. A
            // Body therefore keeps the number of its block, which stays right after sorting, too.
            const BodyBlock& block = described.emplace_back(Describe(*renderer));
            // A negative determinant means that the triangles turn the other way round, which
            // DrawBody has to tell OpenGL.
            const bool isMirrored = glm::determinant(glm::mat3(renderer->ModelToWorld())) < 0;
            const bool isFading = block.fade.x < 1;
            const float nearness =
                isFading ? block.fade.z - renderer->Object().transform.Position().z * block.fade.y : 0;
            const bool hasBorder = !isScenery && block.border.a > 0;
            const bool isCut = !isScenery && block.wind[0].y > 0;
            if (isCut && cutPrograms.empty()) cutPrograms = MakeFigurePrograms("#define FIGURE\n#define CUT\n");
            // Pointers to entries of an unordered_map outlive the insertion of others, so meshes
            // made later in this loop don't disturb this one.
            list.push_back({renderer, &MeshOf(*renderer->model), described.size() - 1, isMirrored, isFading, nearness,
                hasBorder, isCut});
            renderer->wasDrawn = true;
        }
    };
    collect(true, scenery);
    collect(false, figures);
    // What can be seen through comes last, the nearest on top.
    std::ranges::sort(
        figures, {}, [](const Body& body) { return std::tuple(body.isFading, body.nearness, body.number); });
    glBindBuffer(GL_UNIFORM_BUFFER, blocks);
    glBufferSubData(GL_UNIFORM_BUFFER, 0, GLsizeiptr(described.size() * sizeof(BodyBlock)), described.data());
}

void ModelDrawing::DrawBody(const Body& body, size_t indexCount) const {
    glBindBufferRange(
        GL_UNIFORM_BUFFER, BodyBinding, blocks, GLintptr(body.number * sizeof(BodyBlock)), sizeof(BodyBlock));
    glFrontFace(body.isMirrored ? GL_CW : GL_CCW);
    glBindVertexArray(body.mesh->vertexArray);
    glDrawElements(GL_TRIANGLES, GLsizei(indexCount), GL_UNSIGNED_INT, nullptr);
}

void ModelDrawing::DrawScenery() {
    for (const Body& body : scenery) {
        glUseProgram(body.renderer->clearing.y > 0 ? clearedProgram : sceneryProgram);
        DrawBody(body, body.renderer->model->indices.size());
    }
    glFrontFace(GL_CCW);
}

void ModelDrawing::DrawPass(Pass pass, std::span<const Body> bodies) const {
    for (const Body& body : bodies) {
        const Model& model = *body.renderer->model;
        size_t count = model.indices.size();
        if (pass == Pass::Shadow) count = body.renderer->castsShadow ? model.castingCount : 0;
        if (pass == Pass::Outline) count = body.renderer->hasOutline ? model.outlinedCount : 0;
        if (pass == Pass::Border) count = body.hasBorder ? model.outlinedCount : 0;
        if (count == 0) continue;
        glUseProgram((body.isCut ? cutPrograms : figurePrograms)[size_t(pass)]);
        // With blending switched off after a fading figure, the shadows of those behind it in the
        // list would come out solid.
        const bool fades = body.isFading && pass != Pass::Shadow;  // shadows are blended in any case
        if (fades) {
            glEnable(GL_BLEND);
            glDepthMask(GL_FALSE);  // it hides nothing: neither names nor effects
        }
        DrawBody(body, count);
        if (fades) {
            glDisable(GL_BLEND);
            glDepthMask(GL_TRUE);
        }
    }
    glFrontFace(GL_CCW);
}

void ModelDrawing::DrawShadows() const {
    glEnable(GL_STENCIL_TEST);  // keeps overlapping parts of a shadow from darkening twice
    // A pixel passes while its stencil is 0 and is then counted up to 1, so a second triangle
    // fails there, even one of another figure. The stencil has to be zero before this.
    glStencilFunc(GL_EQUAL, 0, 255);
    glStencilOp(GL_KEEP, GL_KEEP, GL_INCR);
    glEnable(GL_BLEND);
    glDepthMask(GL_FALSE);
    glDisable(GL_CULL_FACE);
    DrawPass(Pass::Shadow, figures);
    glDisable(GL_STENCIL_TEST);
    glDisable(GL_BLEND);
    glDepthMask(GL_TRUE);
    glEnable(GL_CULL_FACE);
}

void ModelDrawing::DrawFigures(const SceneLight& light) {
    if (figures.empty()) return;
    // Serves the shadows as well as the fading figures, so it is set before both. Alpha adds up as
    // coverage: 0.5 over 0.5 gives 0.75.
    glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    if (light.shadowStrength > 0) DrawShadows();
    // Sorting put false before true, so the first fading figure splits the list. The solid ones go
    // through their three passes before the others are blended over them.
    const auto fading = std::ranges::find(figures, true, &Body::isFading);
    for (const std::span<const Body> bodies : {std::span(figures.begin(), fading), std::span(fading, figures.end())})
        for (Pass pass : {Pass::Body, Pass::Outline, Pass::Border}) DrawPass(pass, bodies);
}

void ModelDrawing::AddHalos(std::vector<EffectSprite>& sprites, double time) const {
    constexpr float Spread = 4, Strength = 0.5f, Flicker = 0.06f;
    for (const Body& body : scenery) {
        const glm::mat4 place = body.renderer->ModelToWorld();
        for (const ModelLamp& lamp : body.renderer->model->lamps) {
            EffectSprite halo{};
            halo.position = glm::vec3(place * glm::vec4((lamp.low + lamp.high) / 2.0f, 1));
            halo.position.z -= (lamp.high.z - lamp.low.z) / 2 + 0.2f;  // before it, or it would hide its own light
            // Half the longest side of the box, times four: a lamp 2 units high gets a halo that
            // reaches 4 units from its middle.
            halo.halfSize = glm::vec2(glm::compMax(lamp.high - lamp.low) / 2 * Spread);
            halo.shape = float(EffectShape::Glow);
            // Swings between 0.44 and 0.56, a little more than once a second. The place shifts the
            // rhythm, so that lamps side by side don't flicker as one.
            const float strength = Strength + Flicker * float(std::sin(time * 7 + halo.position.x * 3));
            halo.colour = glm::vec4(lamp.colour, strength);
            sprites.push_back(halo);
        }
    }
}

}  // namespace vorlan
