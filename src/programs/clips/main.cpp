// Draws the clips of a fighter side by side, for whoever makes them:
//
//     clips CONTENT_FOLDER FIGHTER PICTURE.png [CLIP ...]    eight moments of each clip, of all clips without a list
#include "engine/canvas/Label.h"
#include "engine/drawing/Animation.h"
#include "engine/drawing/Renderer.h"
#include "engine/drawing/Window.h"
#include "engine/objects/Engine.h"
#include "engine/objects/Rectangle.h"

#include <cmath>
#include <cstdio>
#include <stdexcept>

using namespace vorlan;

static constexpr int Moments = 8, RowsInPicture = 7;
static constexpr float Width = 2.5f, Height = 2.9f;  // of a cell, in the world

static void ShowMoment(Model& model, const ModelClip& clip, int row, int moment) {
    SceneObject& object = NewObject(clip.name);
    // The grid is centred on the origin: column 0 stands at -3.5 * 2.5 = -8.75, column 7 at 8.75.
    // Row 0 is on top at 3 * 2.9 - 0.8 = 7.9, where the 0.8 puts the model's origin below the
    // middle of its cell.
    const float left = (float(moment) - (Moments - 1) / 2.0f) * Width;
    object.transform.SetPosition({left, ((RowsInPicture - 1) / 2.0f - float(row)) * Height - 0.8f, 0});
    object.transform.SetRotation(glm::angleAxis(glm::radians(90.0f), glm::vec3(0, 1, 0)));
    auto& renderer = object.AddComponent<ModelRenderer>();
    renderer.model = &model;
    renderer.turnsToViewer = 34;
    renderer.floor = {object.transform.Position().y, left - 1, left + 1, 1};
    auto node = std::make_shared<ClipNode>(clip);
    // Dividing by Moments - 1 includes both ends: a clip of 1.4 s is shown at 0, 0.2, 0.4 and so
    // on up to 1.4 s. The node is paused so that the engine's step doesn't move it on.
    node->time = clip.length * float(moment) / (Moments - 1);
    node->isPaused = true;
    auto& animator = object.AddComponent<Animator>();
    animator.graph.source = node;
    animator.graph.isPlaying = true;
}

static void ShowName(SceneObject& canvas, const ModelClip& clip, int row) {
    SceneObject& object = NewObject(clip.name, &canvas);
    auto& place = object.AddComponent<Rectangle>();
    // Anchors and pivot share the top left corner, so offsets go down from there: on a screen 1299
    // high, row 1 starts at -4 - 185.6 = -189.6.
    place.anchorMin = place.anchorMax = place.pivot = {0, 1};
    place.sizeDelta = {400, 30};
    place.anchoredPosition = {10, -4 - float(row) * float(Engine::Current().screen.height) / RowsInPicture, 0};
    char text[64];
    std::snprintf(text, sizeof(text), "%s  %.2f s", clip.name.c_str(), double(clip.length));
    object.AddComponent<Label>().text = text;
}

int main(int argc, char** argv) try {
    if (argc < 4) throw std::runtime_error("usage: clips CONTENT_FOLDER FIGHTER PICTURE.png [CLIP ...]");
    Engine engine;
    // 64 pixels for a unit of the world make 1280 by 1299, so the picture has the proportions of
    // the grid.
    engine.screen = {int(Moments * Width * 64), int(RowsInPicture * Height * 64)};
    engine.assets.Open(argv[1]);
    Window window(engine, {.isOffscreen = true});
    Renderer renderer(engine);
    Model* model = engine.assets.Load<Model>("models/fighters/" + std::string(argv[2]));
    if (!model) throw std::runtime_error("there is no such fighter");

    std::vector<const ModelClip*> clips;
    for (const auto& clip : model->clips) {
        // Clips keep the model's order, whatever the order of the list. A name that fits none adds
        // nothing, and without any clip no picture is written.
        bool isWanted = argc == 4;
        for (int i = 4; i < argc; ++i) isWanted |= clip->name == argv[i];
        if (isWanted) clips.push_back(clip.get());
    }
    std::string picture = argv[3];
    for (size_t first = 0; first < clips.size(); first += RowsInPicture) {
        // Each page gets a new scene, or the clips of the page before would be drawn again.
        engine.ReplaceScenes(std::make_unique<SceneObject>("Clips"));
        auto& camera = NewObject("Camera").AddComponent<Camera>();
        camera.Object().transform.SetPosition({0, 0, -100});
        // Fits the grid's height at the camera's distance of 100: half of 20.3 over 100 is 0.1015,
        // which makes about 11.6 degrees. So narrow an angle hardly shows the outer cells aslant.
        camera.fieldOfView = glm::degrees(2 * std::atan(RowsInPicture * Height / 200));
        camera.farPlane = 200;
        camera.clear = CameraClear::Colour;
        camera.background = {0.35f, 0.42f, 0.66f, 1};
        SceneObject& canvas = NewObject("Canvas");
        canvas.AddComponent<Rectangle>();
        canvas.AddComponent<Canvas>().referenceSize = {engine.screen.width, engine.screen.height};
        for (size_t row = 0; row < std::min<size_t>(RowsInPicture, clips.size() - first); ++row) {
            const ModelClip& clip = *clips[first + row];
            for (int moment = 0; moment < Moments; ++moment) ShowMoment(*model, clip, int(row), moment);
            ShowName(canvas, clip, int(row));
        }
        engine.Step();
        std::string file = picture;
        // The first page keeps the given name; with first = 7 the next one becomes PICTURE_2.png.
        if (first > 0) file.insert(picture.rfind('.'), "_" + std::to_string(first / RowsInPicture + 1));
        if (!window.SavePicture(file)) throw std::runtime_error("can't write " + file);
        window.Present();
    }
} catch (const std::exception& error) {
    // The try block is the whole of main, so its engine and window are already destroyed here.
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
