#pragma once

#include "base/Listeners.h"
#include "engine/canvas/Canvas.h"
#include "engine/drawing/CanvasDrawing.h"
#include "engine/drawing/DrawingTarget.h"
#include "engine/drawing/EffectDrawing.h"
#include "engine/drawing/FinishingPass.h"
#include "engine/drawing/ModelDrawing.h"
#include "engine/drawing/SceneFrame.h"
#include "engine/drawing/SkyDrawing.h"

#include <chrono>
#include <map>

namespace vorlan {

// Draws every frame of an engine into the current window: all cameras in their order, canvases on top.
class Renderer {
public:
    explicit Renderer(Engine& engine);  // needs an OpenGL context
    ~Renderer();

    bool isResting = false;                    // draws nothing while nobody looks
    std::chrono::milliseconds timeToBring{8};  // of a frame, for what is loaded and isn't on the graphics card yet
    int samples = 0;  // of each pixel, for smooth edges; none at first where there is no graphics card

private:
    struct Detail {  // what the player's choice of quality leaves
        int samples = 0;
        float scale = 1;  // of a picture's sides
    };
    struct KeptTarget {
        DrawingTarget target;
        int64_t lastFrame = 0;
    };

    bool BringToScreen();  // what is loaded; whether all of it is there
    void Draw();
    Detail ChosenDetail() const;
    void DropUnusedTargets();
    const DrawingTarget& TargetOf(const Camera& camera);
    void DrawCamera(const Camera& camera, const SceneLight& light);
    void DrawEffects(const Camera& camera);
    void DrawScreenCanvases();

    Engine& engine;
    Subscription eachFrame;
    Detail detail;
    std::map<std::pair<int, int>, KeptTarget> targets;  // by size
    SceneFrame frame;
    ModelDrawing models;
    SkyDrawing sky;
    EffectDrawing effects;
    FinishingPass finishing;
    CanvasPictures canvases;
    CanvasDrawing canvasDrawing;
    TextureStore textures;
};

}  // namespace vorlan
