/*
 * Draws one picture of the engine each time its Drawing stage comes round, and between pictures
 * brings loaded textures and models to the graphics card in small helpings. Draw first readies
 * what the cameras share, then sends each camera through a target of its size, and last paints the
 * screen's canvases onto the window. Cameras of one size use the same target one after the other,
 * so a picture in it lasts only until the next of them begins. Both ways in are callbacks that the
 * constructor hands to the engine.
 */
#include "engine/drawing/Renderer.h"

#include "engine/drawing/Camera.h"
#include "engine/drawing/SceneCover.h"
#include "engine/drawing/SceneLight.h"
#include "engine/drawing/WeaponTrail.h"
#include "engine/drawing/Window.h"
#include "engine/objects/Engine.h"
#include "engine/platform/Platform.h"

#include <glm/gtc/matrix_transform.hpp>

#include <algorithm>
#include <chrono>

namespace vorlan {

// Made at the first call and kept from then on, so Draw can pass it by reference just like a light
// of the scene.
static const SceneLight& Daylight() {
    static const SceneLight light;  // for scenes without one
    return light;
}

// Needs a current context, since glGetString returns null without one and a string can't be made
// of that. Drivers that draw on the processor get 0 samples, as smooth edges cost them too much; a
// card that offers 8 gets 4, one that offers 2 keeps 2.
static int MostSamples() {
    const std::string card = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    const bool isSoftware = card.find("llvmpipe") != std::string::npos || card.find("softpipe") != std::string::npos;
    int most = 0;
    if (!isSoftware) glGetIntegerv(GL_MAX_SAMPLES, &most);
    return std::min(most, 4);
}

// Both callbacks hold a bare pointer to this renderer, so it must stay at its address for as long
// as they are set.
Renderer::Renderer(Engine& engine)
    : samples(MostSamples()), engine(engine), eachFrame(engine.At(FrameStage::Drawing).Add([this] { Draw(); })) {
    engine.assets.BringToScreen = [this] { return BringToScreen(); };
}

// The engine must still be alive here. If the function stayed behind, the assets would call into a
// renderer that is gone.
Renderer::~Renderer() { engine.assets.BringToScreen = nullptr; }

// Each call starts at the front of the list again and passes over what is already on the card, so
// no place in it has to be remembered, and assets may come and go between calls.
bool Renderer::BringToScreen() {
    using Clock = std::chrono::steady_clock;
    // Nothing is drawn while resting, so there is nothing to wait for.
    if (isResting) return true;
    glFinish();  // what is still being drawn isn't this one's work
    const Clock::time_point end = Clock::now() + timeToBring;
    for (const Asset* asset : engine.assets.Loaded()) {
        const auto* texture = dynamic_cast<const Texture*>(asset);
        const auto* model = dynamic_cast<const Model*>(asset);
        if (texture && !textures.Has(*texture)) textures.Bind(*texture);
        else if (model && !models.Has(*model)) models.BringToCard(*model);
        else continue;  // a slow device may need all of its time to look at them, and would never be done
        // The clock is looked at only after something was brought over. So each call gets at least
        // one asset across, even one that takes 20 ms of the 8, and repeated calls come to an end.
        if (Clock::now() >= end) return false;
    }
    return true;
}

Renderer::Detail Renderer::ChosenDetail() const {
    switch (Platform::Current().qualityLevel) {
        case QualityLevel::Low:
            // TargetOf multiplies both sides by it: a screen of 1920 by 1080 is drawn at 1280 by
            // 720, well under half the pixels.
            return {0, 2 / 3.0f};
        case QualityLevel::Medium:
            // Medium lowers the number and can't raise it: 4 samples become 2, and 0 stay 0.
            return {std::min(samples, 2), 1};
        case QualityLevel::High:
            return {samples, 1};
    }
    // Reached only by a value outside the three cases; it gets full size without samples.
    return {};
}

void Renderer::DropUnusedTargets() {
    constexpr int64_t Patience = 60;  // frames
    // A target last used in frame 100 is still there in frame 160 and goes in frame 161. Draw
    // calls this before the first camera, so none is dropped while it is being drawn into.
    std::erase_if(targets, [&](const auto& entry) { return entry.second.lastFrame + Patience < engine.time.frame; });
}

// Pictures inside a canvas are small anyway, and keep their size.
const DrawingTarget& Renderer::TargetOf(const Camera& camera) {
    const glm::ivec2 size(camera.PixelSize() * (camera.target ? 1 : detail.scale));
    auto kept = targets.find({size.x, size.y});
    // The key holds the size alone, so a target with another number of samples is replaced in its
    // place. A change of quality thus shows with the next picture.
    if (kept == targets.end() || kept->second.target.Samples() != detail.samples)
        kept = targets.insert_or_assign({size.x, size.y}, KeptTarget{DrawingTarget(size, detail.samples)}).first;
    // A new entry starts at frame 0. Without this line it would, once 60 frames have passed, be
    // dropped and made anew for every picture.
    kept->second.lastFrame = engine.time.frame;
    return kept->second.target;
}

// Those that draw into textures come first. Behind a closed cover nobody draws on the screen.
static std::vector<Camera*> CamerasInOrder(Engine& engine) {
    const bool isSceneCovered = std::ranges::any_of(engine.Running<SceneCover>(), &SceneCover::IsClosed);
    std::vector<Camera*> cameras;
    for (Camera* camera : engine.Running<Camera>()) {
        // What lies over the screen doesn't hide a texture, so cameras with a target go on
        // drawing.
        if (isSceneCovered && !camera->target) continue;
        // False sorts before true: a camera with a target and order 5 comes before one without a
        // target and order 0.
        auto isEarlier = [](const Camera* a, const Camera* b) {
            return std::pair(!a->target, a->order) < std::pair(!b->target, b->order);
        };
        // The upper bound puts a camera behind its equals, so those of the same order stay as the
        // engine lists them.
        cameras.insert(std::upper_bound(cameras.begin(), cameras.end(), camera, isEarlier), camera);
    }
    return cameras;
}

void Renderer::Draw() {
    if (isResting || !IsWindowSeen()) return;
    detail = ChosenDetail();
    DropUnusedTargets();
    textures.DropUnused();
    models.BeginFrame(engine);
    // Painted before the trails are added and before any camera draws, because DrawEffects reads
    // the finished world pictures once for each camera.
    canvases.Paint();
    for (const WeaponTrail* trail : engine.Running<WeaponTrail>())
        trail->AddTo(canvases.World(trail->Object()), canvases.glyphs.texture);

    const std::vector<Camera*> cameras = CamerasInOrder(engine);
    // Cameras without a target are sorted to the end, so the last one tells whether any draws on
    // the screen. If none does, the window has to be cleared here, or the canvases would be
    // painted over an old picture.
    if (cameras.empty() || cameras.back()->target) {  // nothing but canvases
        glBindFramebuffer(GL_FRAMEBUFFER, 0);
        glClearColor(0, 0, 0, 1);
        glClear(GL_COLOR_BUFFER_BIT);
    }
    for (const Camera* camera : cameras) {
        const SceneLight* light = SceneLight::For(*camera);
        DrawCamera(*camera, light ? *light : Daylight());
    }
    DrawScreenCanvases();
}

static void Clear(const Camera& camera, bool hasSky) {
    const glm::vec4 ground = camera.background;
    // Colour is stored multiplied by its opacity: an orange of 1, 0.5, 0 at half opacity is
    // cleared to 0.5, 0.25, 0, 0.5. The CUTOUT variant of FinishFragment divides by it again.
    glClearColor(ground.r * ground.a, ground.g * ground.a, ground.b * ground.a, ground.a);
    const bool keepsColour = hasSky || camera.clear == CameraClear::Nothing;
    glClear(GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT | (keepsColour ? 0 : GL_COLOR_BUFFER_BIT));
}

// The frame's numbers are written before anything is drawn, since the scene's shaders read them.
// All states are set anew for each camera, because DrawEffects and DrawScreenCanvases leave some
// of them changed.
void Renderer::DrawCamera(const Camera& camera, const SceneLight& light) {
    const DrawingTarget& target = TargetOf(camera);
    frame.Begin(engine, camera, light);
    models.Collect(engine, camera);

    target.Begin();
    glEnable(GL_DEPTH_TEST);
    // FullVertex puts the sky at depth 1, just what a cleared depth buffer holds by default. With
    // GL_LESS no pixel of it would pass.
    glDepthFunc(GL_LEQUAL);
    // Has to come before Clear, as glClear leaves the depth alone while its mask is off.
    glDepthMask(GL_TRUE);
    glEnable(GL_CULL_FACE);
    glDisable(GL_BLEND);
    const bool hasSky = camera.clear == CameraClear::Sky && light.sky;
    Clear(camera, hasSky);
    models.DrawScenery();
    if (hasSky) sky.Draw(camera, light, target.IsSmooth(), textures);  // fills what is left
    models.DrawFigures(light);
    DrawEffects(camera);
    finishing.Draw(target, camera, light, textures);
}

// And canvases that stand in the scene.
void Renderer::DrawEffects(const Camera& camera) {
    std::vector<EffectSprite> sprites;
    for (const ParticleSystem* system : engine.Running<ParticleSystem>())
        if (camera.layers.Contains(system->Object().layer)) system->AddTo(sprites);
    models.AddHalos(sprites, engine.time.elapsed);
    // Effects are still hidden by what stands before them but leave no depth, so a see-through
    // sprite can't cut holes into those drawn after it. Culling stays off until the next
    // DrawCamera turns it on.
    glDepthMask(GL_FALSE);
    glDisable(GL_CULL_FACE);
    glEnable(GL_BLEND);
    effects.Draw(sprites);
    for (const auto& [layer, picture] : canvases.world)
        if (camera.layers.bits >> layer & 1) canvasDrawing.Draw(picture, camera.ToClip(), textures);
    glDisable(GL_BLEND);
    glDepthMask(GL_TRUE);
}

void Renderer::DrawScreenCanvases() {
    const Screen& screen = engine.screen;
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    // The targets may have had other sizes, so the window's own is set again.
    glViewport(0, 0, screen.width, screen.height);
    glDisable(GL_DEPTH_TEST);
    // One unit is one pixel, counted from the lower left: on a screen 1920 wide, x = 960 lands in
    // the middle. Whatever lies within 1000 units before or behind the plane is kept.
    const glm::mat4 toClip = glm::ortho(0.0f, float(screen.width), 0.0f, float(screen.height), -1000.0f, 1000.0f);
    canvasDrawing.Draw(canvases.screen, toClip, textures);
}

}  // namespace vorlan
