#include "engine/drawing/Renderer.h"

#include "engine/drawing/Camera.h"
#include "engine/drawing/SceneCover.h"
#include "engine/drawing/SceneLight.h"
#include "engine/drawing/Shaders.h"
#include "engine/drawing/WeaponTrail.h"
#include "engine/objects/Engine.h"
#include "engine/platform/Platform.h"

#include <glm/gtc/matrix_transform.hpp>
#define GLM_ENABLE_EXPERIMENTAL
#include <glm/gtx/component_wise.hpp>

#include <algorithm>
#include <chrono>
#include <cstddef>
#include <stdexcept>

namespace vorlan {
namespace {

constexpr size_t MostBodies = 96, MostSprites = 800;

// As the shaders declare them.
struct FrameBlock {
    glm::mat4 toClip;
    glm::vec4 eye, keyDirection, keyColour, shade, bounce, rimDirection, rimColour, haze, clock;
};
struct BodyBlock {
    glm::mat3x4 joints[Model::MostJoints];
    glm::vec4 palette[Model::MostMaterials];
    glm::vec4 flash, ground, fade;
    glm::vec4 wind[Model::MostMaterials / 4];
    glm::vec4 unused[1];  // blocks begin at multiples of 256 bytes
};
static_assert(sizeof(BodyBlock) % 256 == 0);

const glm::mat4 Mirror = glm::scale(glm::mat4(1), glm::vec3(1, 1, -1));  // shaders have z point at the viewer

}  // namespace

static glm::vec4 Direction(glm::vec3 direction) {
    return glm::vec4(glm::normalize(direction) * glm::vec3(1, 1, -1), 0);
}

static gl::Program MakeProgram(const std::string& defines, const char* vertexShader, const char* fragmentShader) {
    gl::Program program = gl::MakeProgram(defines + shaders::Blocks, vertexShader, fragmentShader);
    for (auto [name, place] : {std::pair("Frame", 0u), std::pair("Body", 1u)}) {
        GLuint block = glGetUniformBlockIndex(program, name);
        if (block != GL_INVALID_INDEX) glUniformBlockBinding(program, block, place);
    }
    return program;
}

static const SceneLight& Daylight() {
    static const SceneLight light;  // for scenes without one
    return light;
}

static BodyBlock Describe(ModelRenderer& renderer) {
    BodyBlock body{};
    const Model& model = *renderer.model;
    const glm::mat4 place = Mirror * renderer.ModelToWorld();
    auto setJoint = [&](size_t i, const glm::mat4& matrix) { body.joints[i] = glm::mat3x4(glm::transpose(matrix)); };
    if (model.joints.empty()) setJoint(0, place);
    std::vector<glm::mat4> joints = model.JointPlaces(renderer.pose);
    for (size_t i = 0; i < joints.size(); ++i) {
        const bool isHidden = model.joints[i].name == renderer.hiddenJoint;
        if (model.joints[i].name == renderer.grownJoint) joints[i] = glm::scale(joints[i], glm::vec3(renderer.growth));
        setJoint(i, isHidden ? glm::mat4(0) : place * joints[i] * model.joints[i].fromModel);
    }
    float opacity = 1;
    const auto& materials = renderer.Materials();
    for (size_t i = 0; i < std::min({model.materials.size(), materials.size(), Model::MostMaterials}); ++i) {
        if (!materials[i]) continue;
        glm::vec4 colour = materials[i]->Colour("_Color"), tint = materials[i]->Colour("_TintColor");
        body.palette[i] = glm::vec4(glm::mix(glm::vec3(colour), glm::vec3(tint), tint.a), colour.a);
        opacity = std::min(opacity, materials[i]->Float("_Alpha"));
        if (renderer.isScenery) body.wind[i / 4][int(i % 4)] = materials[i]->Float("_Wind");
    }
    body.flash = renderer.Cover();
    body.ground = renderer.floor;
    body.fade = {opacity, 1, 0, 0};
    if (const auto* plane = renderer.Object().GetComponentInParents<DrawingPlane>()) {
        constexpr float Depth = 1 / 16.0f;
        body.fade.y = Depth;
        body.fade.z = plane->nearness - plane->Object().transform.Position().z * (1 - Depth);
    }
    return body;
}

Renderer::Renderer(Engine& engine) : engine(engine), eachFrame(engine.At(FrameStage::Drawing).Add([this] { Draw(); })) {
    using namespace shaders;
    scenery = MakeProgram("", SolidVertex, SolidFragment);
    figure = MakeProgram("#define FIGURE\n", SolidVertex, SolidFragment);
    outline = MakeProgram("#define FIGURE\n#define OUTLINE\n", SolidVertex, SolidFragment);
    shadow = MakeProgram("#define FIGURE\n#define SHADOW\n", SolidVertex, SolidFragment);
    for (int i = 0; i < 2; ++i) sky[i] = MakeProgram(i ? "#define SMOOTH\n" : "", FullVertex, SkyFragment);
    for (int i = 0; i < 4; ++i) {
        std::string defines = std::string(i & 1 ? "#define SMOOTH\n" : "") + (i & 2 ? "#define CUTOUT\n" : "");
        finish[i] = MakeProgram(defines, FullVertex, FinishFragment);
    }
    for (size_t i = 0; i < size_t(EffectShape::Count); ++i)
        effects[i] = MakeProgram("#define SHAPE " + std::to_string(i) + "\n", EffectVertex, EffectFragment);
    const std::string card = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    const bool isSoftware = card.find("llvmpipe") != std::string::npos || card.find("softpipe") != std::string::npos;
    if (!isSoftware) glGetIntegerv(GL_MAX_SAMPLES, &samples);
    samples = std::min(samples, 4);
    nothing = gl::MakeVertexArray();
    effectVertexArray = gl::MakeVertexArray();
    effectBuffer = gl::MakeBuffer(GL_ARRAY_BUFFER, 0, nullptr, GL_STREAM_DRAW);
    for (GLuint i = 0; i < 3; ++i)
        gl::DescribeVertices({{i, 4, GL_FLOAT, sizeof(EffectSprite), i * sizeof(glm::vec4), gl::Attribute::Plain, 1}});
    frameBlock = gl::MakeBuffer(GL_UNIFORM_BUFFER, sizeof(FrameBlock), nullptr, GL_DYNAMIC_DRAW);
    bodyBlocks = gl::MakeBuffer(GL_UNIFORM_BUFFER, sizeof(BodyBlock) * MostBodies, nullptr, GL_DYNAMIC_DRAW);
    engine.assets.BringToScreen = [this] { return BringToScreen(); };
}

Renderer::~Renderer() { engine.assets.BringToScreen = nullptr; }

bool Renderer::BringToScreen() {
    using Clock = std::chrono::steady_clock;
    if (isResting) return true;
    glFinish();  // what is still being drawn isn't this one's work
    const Clock::time_point end = Clock::now() + std::chrono::milliseconds(8);
    for (const Asset* asset : engine.assets.Loaded()) {
        if (auto* texture = dynamic_cast<const Texture*>(asset)) textures.Bind(*texture);
        else if (auto* model = dynamic_cast<const Model*>(asset)) MeshOf(*model);
        if (Clock::now() > end) return false;
    }
    return true;
}

static gl::Framebuffer MakeFramebuffer() {  // and binds it
    GLuint name = 0;
    glGenFramebuffers(1, &name);
    glBindFramebuffer(GL_FRAMEBUFFER, name);
    return gl::Framebuffer(name);
}

Renderer::Target Renderer::MakeTarget(glm::ivec2 size) const {
    Target target;
    target.samples = detail.samples;
    target.picture = gl::MakeTexture(size.x, size.y, GL_RGBA, nullptr, false);
    auto attach = [&](GLenum place, GLenum format) {
        GLuint name = 0;
        glGenRenderbuffers(1, &name);
        glBindRenderbuffer(GL_RENDERBUFFER, name);
        glRenderbufferStorageMultisample(GL_RENDERBUFFER, detail.samples, format, size.x, size.y);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, place, GL_RENDERBUFFER, name);
        return gl::Renderbuffer(name);
    };
    target.seen = MakeFramebuffer();
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, target.picture, 0);
    if (detail.samples > 0) {
        target.drawn = MakeFramebuffer();
        target.colour = attach(GL_COLOR_ATTACHMENT0, GL_RGBA8);
    }
    target.depth = attach(GL_DEPTH_STENCIL_ATTACHMENT, GL_DEPTH24_STENCIL8);
    if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
        throw std::runtime_error("the graphics card can't draw into a texture");
    return target;
}

// Pictures inside a canvas are small anyway.
glm::ivec2 Renderer::SizeOf(const Camera& camera) const {
    return camera.target ? glm::ivec2(camera.PixelSize()) : glm::ivec2(camera.PixelSize() * detail.scale);
}

Renderer::Target& Renderer::TargetOf(const Camera& camera) {
    const glm::ivec2 size = SizeOf(camera);
    Target& target = targets[{size.x, size.y}];
    if (!target.picture || target.samples != detail.samples) target = MakeTarget(size);
    target.lastFrame = engine.time.frame;
    return target;
}

const Renderer::Mesh& Renderer::MeshOf(const Model& model) {
    Mesh& mesh = meshes[&model];
    if (mesh.model == &model) return mesh;
    using Vertex = ModelVertex;
    mesh.model = const_cast<Model*>(&model);
    mesh.vertexArray = gl::MakeVertexArray();
    mesh.vertices =
        gl::MakeBuffer(GL_ARRAY_BUFFER, model.vertices.size() * sizeof(Vertex), model.vertices.data(), GL_STATIC_DRAW);
    mesh.indices = gl::MakeBuffer(
        GL_ELEMENT_ARRAY_BUFFER, model.indices.size() * sizeof(uint32_t), model.indices.data(), GL_STATIC_DRAW);
    gl::DescribeVertices({{0, 3, GL_FLOAT, sizeof(Vertex), offsetof(Vertex, position)},
        {1, 3, GL_FLOAT, sizeof(Vertex), offsetof(Vertex, normal)},
        {2, 3, GL_FLOAT, sizeof(Vertex), offsetof(Vertex, hull)},
        {3, 4, GL_UNSIGNED_BYTE, sizeof(Vertex), offsetof(Vertex, joints), gl::Attribute::Whole},
        {4, 2, GL_UNSIGNED_BYTE, sizeof(Vertex), offsetof(Vertex, open), gl::Attribute::Normalised}});
    return mesh;
}

Renderer::Detail Renderer::ChosenDetail() const {
    switch (Platform::Current().qualityLevel) {
        case QualityLevel::Low:
            return {0, 2 / 3.0f};
        case QualityLevel::Medium:
            return {std::min(samples, 2), 1};
        case QualityLevel::High:
            return {samples, 1};
    }
    return {};
}

void Renderer::DropUnused() {
    constexpr int64_t Patience = 60;  // frames
    std::erase_if(meshes, [](const auto& entry) { return !entry.second.model; });
    std::erase_if(targets, [&](const auto& entry) { return entry.second.lastFrame + Patience < engine.time.frame; });
    textures.DropUnused();
}

// Those that draw into textures come first. Behind a closed cover nobody draws on the screen.
static std::vector<Camera*> CamerasInOrder(Engine& engine) {
    const bool isSceneCovered = std::ranges::any_of(engine.Running<SceneCover>(), &SceneCover::IsClosed);
    std::vector<Camera*> cameras;
    for (Camera* camera : engine.Running<Camera>()) {
        if (isSceneCovered && !camera->target) continue;
        auto isEarlier = [](const Camera* a, const Camera* b) {
            return std::pair(!a->target, a->order) < std::pair(!b->target, b->order);
        };
        cameras.insert(std::upper_bound(cameras.begin(), cameras.end(), camera, isEarlier), camera);
    }
    return cameras;
}

void Renderer::Draw() {
    if (isResting) return;
    detail = ChosenDetail();
    DropUnused();
    canvases.Paint();
    for (const WeaponTrail* trail : engine.Running<WeaponTrail>())
        trail->AddTo(canvases.World(trail->Object()), canvases.glyphs.texture);
    for (ModelRenderer* renderer : engine.Running<ModelRenderer>()) renderer->wasDrawn = false;

    const std::vector<Camera*> cameras = CamerasInOrder(engine);
    if (cameras.empty() || cameras.back()->target) {  // nothing but canvases
        glBindFramebuffer(GL_FRAMEBUFFER, 0);
        glClearColor(0, 0, 0, 1);
        glClear(GL_COLOR_BUFFER_BIT);
    }
    for (const Camera* camera : cameras) {
        const SceneLight* light = SceneLight::For(*camera);
        DrawCamera(*camera, light ? *light : Daylight());
    }

    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glViewport(0, 0, engine.screen.width, engine.screen.height);
    glDisable(GL_DEPTH_TEST);
    glm::mat4 toClip =
        glm::ortho(0.0f, float(engine.screen.width), 0.0f, float(engine.screen.height), -1000.0f, 1000.0f);
    canvasDrawing.Draw(canvases.screen, toClip, textures);
}

void Renderer::DrawCamera(const Camera& camera, const SceneLight& light) {
    const glm::ivec2 size = SizeOf(camera);
    const Target& target = TargetOf(camera);
    SetFrame(camera, light);
    CollectFigures(camera);

    glBindFramebuffer(GL_FRAMEBUFFER, target.samples > 0 ? target.drawn : target.seen);
    glViewport(0, 0, size.x, size.y);
    glEnable(GL_DEPTH_TEST);
    glDepthFunc(GL_LEQUAL);
    glDepthMask(GL_TRUE);
    glEnable(GL_CULL_FACE);
    glDisable(GL_BLEND);
    const bool hasSky = camera.clear == CameraClear::Sky && light.sky;
    const glm::vec4 ground = camera.background;
    glClearColor(ground.r * ground.a, ground.g * ground.a, ground.b * ground.a, ground.a);
    const bool keepsColour = hasSky || camera.clear == CameraClear::Nothing;
    glClear(GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT | (keepsColour ? 0 : GL_COLOR_BUFFER_BIT));
    DrawScenery();
    if (hasSky) DrawSky(camera, light);  // fills what is left
    DrawFigures(light);
    DrawEffects(camera);
    if (target.samples > 0) {
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, target.seen);
        glBlitFramebuffer(0, 0, size.x, size.y, 0, 0, size.x, size.y, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    }
    Finish(camera, light, target.picture);
}

void Renderer::SetFrame(const Camera& camera, const SceneLight& light) {
    const glm::vec3 eye = camera.Object().transform.Position() * glm::vec3(1, 1, -1);
    const float spread = std::tan(glm::radians(camera.fieldOfView) / 2) * 2;  // height in view at a distance of 1
    const float inView = spread * std::abs(eye.z);
    const float part = camera.PixelSize().y / float(engine.screen.height);  // of the screen's height
    FrameBlock frame{};
    frame.toClip = camera.ToClip() * Mirror;
    // Lines grow a little when near, and are as wide in a picture on the screen as beside it.
    frame.eye = glm::vec4(eye, spread * glm::clamp(15.5f / inView, 1.9f, 3.0f) / (720 * part));
    frame.keyDirection = Direction(light.keyDirection);
    frame.keyColour = glm::vec4(glm::vec3(light.colour), light.shadowStrength);
    frame.shade = glm::vec4(light.shade, 0);
    frame.bounce = glm::vec4(light.bounce, 0);
    frame.rimDirection = Direction(light.rimDirection);
    frame.rimColour = glm::vec4(light.rimColour, light.rimStrength + light.lightning);
    frame.haze = glm::vec4(light.fogColour, light.hasFog ? light.fogDensity : 0);
    frame.clock = {float(engine.time.elapsed), light.lightning, 0, 0};
    glBindBuffer(GL_UNIFORM_BUFFER, frameBlock);
    glBufferSubData(GL_UNIFORM_BUFFER, 0, sizeof(frame), &frame);
    glBindBufferBase(GL_UNIFORM_BUFFER, 0, frameBlock);
}

void Renderer::CollectFigures(const Camera& camera) {
    figures.clear();
    sceneryFigures.clear();
    std::vector<BodyBlock> bodies;
    auto collect = [&](bool isScenery, std::vector<Figure>& list) {
        for (ModelRenderer* renderer : engine.Running<ModelRenderer>()) {
            bool isSeen = renderer->IsActiveAndEnabled() && renderer->isScenery == isScenery && renderer->model &&
                          camera.layers.Contains(renderer->Object().layer);
            if (!isSeen || bodies.size() == MostBodies) continue;
            bodies.push_back(Describe(*renderer));
            bool isMirrored = glm::determinant(glm::mat3(renderer->ModelToWorld())) < 0;
            list.push_back({renderer, &MeshOf(*renderer->model), isMirrored, bodies.back().fade.x < 1});
            renderer->wasDrawn = true;
        }
    };
    collect(true, sceneryFigures);
    collect(false, figures);
    glBindBuffer(GL_UNIFORM_BUFFER, bodyBlocks);
    glBufferSubData(GL_UNIFORM_BUFFER, 0, GLsizeiptr(bodies.size() * sizeof(BodyBlock)), bodies.data());
}

static void BindBody(const gl::Buffer& bodies, size_t number) {
    glBindBufferRange(GL_UNIFORM_BUFFER, 1, bodies, GLintptr(number * sizeof(BodyBlock)), sizeof(BodyBlock));
}

void Renderer::DrawScenery() {
    glUseProgram(scenery);
    for (size_t i = 0; i < sceneryFigures.size(); ++i) {
        BindBody(bodyBlocks, i);
        glFrontFace(sceneryFigures[i].isMirrored ? GL_CW : GL_CCW);
        glBindVertexArray(sceneryFigures[i].mesh->vertexArray);
        glDrawElements(
            GL_TRIANGLES, GLsizei(sceneryFigures[i].renderer->model->indices.size()), GL_UNSIGNED_INT, nullptr);
    }
    glFrontFace(GL_CCW);
}

void Renderer::DrawSky(const Camera& camera, const SceneLight& light) {
    // The painting follows the camera slowly, so that it seems far away.
    const glm::vec3 eye = camera.Object().transform.Position();
    const glm::vec3 ahead = camera.Object().transform.Forward();
    const float reach = std::abs(ahead.z) > 1e-3f ? std::abs(eye.z / ahead.z) : 0;
    const glm::vec2 centre = glm::vec2(eye) + glm::vec2(ahead) * reach;
    const float inView = std::tan(glm::radians(camera.fieldOfView) / 2) * 2 * std::abs(eye.z);
    const float zoom = glm::clamp(0.62f + 0.034f * inView, 0.70f, 0.98f);
    const Texture& painting = light.lightning > 0.2f && light.struckSky ? *light.struckSky : *light.sky;
    const glm::vec2 screen = camera.PixelSize();
    glm::vec2 part(zoom * screen.x / screen.y * float(painting.height) / float(painting.width), zoom);
    part *= std::min(1.0f, 0.98f / part.x);  // screens may be wider than the painting
    const glm::vec2 wanted(0.5f + centre.x * 0.012f, 0.5f + (centre.y - 1.5f) * 0.012f);
    const glm::vec2 corner = glm::clamp(wanted, part / 2.0f, 1.0f - part / 2.0f) - part / 2.0f;
    glActiveTexture(GL_TEXTURE0);
    textures.Bind(painting);
    const gl::Program& program = sky[detail.samples > 0];
    glUseProgram(program);
    glUniform4f(glGetUniformLocation(program, "window"), corner.x, corner.y, part.x, part.y);
    glBindVertexArray(nothing);
    glDrawArrays(GL_TRIANGLES, 0, 3);
}

void Renderer::DrawPass(Pass pass) {
    glUseProgram(pass == Pass::Shadow ? shadow : pass == Pass::Body ? figure : outline);
    for (size_t i = 0; i < figures.size(); ++i) {
        const Figure& each = figures[i];
        const Model& model = *each.renderer->model;
        size_t count = model.indices.size();
        if (pass == Pass::Shadow) count = each.renderer->castsShadow ? model.castingCount : 0;
        if (pass == Pass::Outline) count = each.renderer->hasOutline ? model.outlinedCount : 0;
        if (count == 0) continue;
        const bool fades = each.isFading && pass != Pass::Shadow;  // shadows are blended in any case
        BindBody(bodyBlocks, sceneryFigures.size() + i);
        glFrontFace(each.isMirrored ? GL_CW : GL_CCW);
        if (fades) glEnable(GL_BLEND);
        glBindVertexArray(each.mesh->vertexArray);
        glDrawElements(GL_TRIANGLES, GLsizei(count), GL_UNSIGNED_INT, nullptr);
        if (fades) glDisable(GL_BLEND);
    }
    glFrontFace(GL_CCW);
}

void Renderer::DrawShadows() {
    glEnable(GL_STENCIL_TEST);  // keeps overlapping parts of a shadow from darkening twice
    glStencilFunc(GL_EQUAL, 0, 255);
    glStencilOp(GL_KEEP, GL_KEEP, GL_INCR);
    glEnable(GL_BLEND);
    glDepthMask(GL_FALSE);
    glDisable(GL_CULL_FACE);
    DrawPass(Pass::Shadow);
    glDisable(GL_STENCIL_TEST);
    glDisable(GL_BLEND);
    glDepthMask(GL_TRUE);
    glEnable(GL_CULL_FACE);
}

void Renderer::DrawFigures(const SceneLight& light) {
    if (figures.empty()) return;
    glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    if (light.shadowStrength > 0) DrawShadows();
    DrawPass(Pass::Body);
    DrawPass(Pass::Outline);
}

void Renderer::AddHalos() {
    constexpr float Spread = 4, Strength = 0.5f;
    for (const Figure& figure : sceneryFigures) {
        const glm::mat4 place = figure.renderer->ModelToWorld();
        for (const ModelLamp& lamp : figure.renderer->model->lamps) {
            EffectSprite halo{};
            halo.position = glm::vec3(place * glm::vec4((lamp.low + lamp.high) / 2.0f, 1));
            halo.position.z -= (lamp.high.z - lamp.low.z) / 2 + 0.2f;  // before it, or it would hide its own light
            halo.halfSize = glm::vec2(glm::compMax(lamp.high - lamp.low) / 2 * Spread);
            const float flicker = 0.06f * std::sin(float(engine.time.elapsed) * 7 + halo.position.x * 3);
            halo.shape = float(EffectShape::Glow);
            halo.colour = glm::vec4(lamp.colour, Strength + flicker);
            sprites.push_back(halo);
        }
    }
}

void Renderer::DrawEffects(const Camera& camera) {
    sprites.clear();
    for (const ParticleSystem* system : engine.Running<ParticleSystem>())
        if (camera.layers.Contains(system->Object().layer)) system->AddTo(sprites);
    AddHalos();
    for (EffectSprite& sprite : sprites) sprite.position.z = -sprite.position.z;
    glDepthMask(GL_FALSE);
    glDisable(GL_CULL_FACE);
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glBindVertexArray(effectVertexArray);
    glBindBuffer(GL_ARRAY_BUFFER, effectBuffer);
    std::vector<EffectSprite> some;
    for (size_t shape = 0; shape < size_t(EffectShape::Count) && !sprites.empty(); ++shape) {
        some.clear();
        for (const EffectSprite& sprite : sprites)
            if (size_t(sprite.shape) == shape && some.size() < MostSprites) some.push_back(sprite);
        if (some.empty()) continue;
        glUseProgram(effects[shape]);
        glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(some.size() * sizeof(EffectSprite)), some.data(), GL_STREAM_DRAW);
        glDrawArraysInstanced(GL_TRIANGLE_STRIP, 0, 4, GLsizei(some.size()));
    }
    for (const auto& [layer, picture] : canvases.world)
        if (camera.layers.bits >> layer & 1) canvasDrawing.Draw(picture, camera.ToClip(), textures);
    glDisable(GL_BLEND);
    glDepthMask(GL_TRUE);
}

void Renderer::Finish(const Camera& camera, const SceneLight& light, GLuint picture) {
    if (camera.target) {
        if (!output) output = MakeFramebuffer();
        glActiveTexture(GL_TEXTURE0);
        GLuint texture = textures.Bind(*camera.target);
        glBindFramebuffer(GL_FRAMEBUFFER, output);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0);
    } else {
        glBindFramebuffer(GL_FRAMEBUFFER, 0);
    }
    glViewport(0, 0, int(camera.PixelSize().x), int(camera.PixelSize().y));
    const gl::Program& program = finish[(detail.samples > 0 ? 1 : 0) + (camera.target ? 2 : 0)];
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_BLEND);
    glDisable(GL_CULL_FACE);
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, picture);
    glUseProgram(program);
    glUniform1f(glGetUniformLocation(program, "scale"), camera.target ? 1 : detail.scale);
    glUniform4f(glGetUniformLocation(program, "grade"), light.warmth, light.contrast, light.vignette, light.saturation);
    glBindVertexArray(nothing);
    glDrawArrays(GL_TRIANGLES, 0, 3);
}

}  // namespace vorlan
