// Draws eight moments of each clip or effect side by side, for whoever makes them:
//
//     sheets CONTENT_FOLDER PICTURE.png FIGHTER [CLIP ...]      all of the fighter's clips without a list
//     sheets CONTENT_FOLDER PICTURE.png effects [EFFECT ...]
#include "engine/canvas/Label.h"
#include "engine/drawing/Animation.h"
#include "engine/drawing/Renderer.h"
#include "engine/drawing/Window.h"
#include "engine/objects/Engine.h"
#include "engine/objects/Rectangle.h"
#include "engine/objects/SceneFile.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <stdexcept>

using namespace vorlan;

static constexpr int Moments = 8, MostRows = 7;
static constexpr float Width = 2.5f, Height = 2.9f;  // of a cell, in the world
static constexpr float Pixels = 64;                  // a unit of the world
static constexpr float EffectLength = 0.8f;          // seconds

struct Row {
    std::string title;
    const ModelClip* clip = nullptr;
    const SceneObject* effect = nullptr;
};

static glm::vec3 PlaceOf(int row, int moment) {
    return {(float(moment) - (Moments - 1) / 2.0f) * Width, ((MostRows - 1) / 2.0f - float(row)) * Height, 0};
}

static void ShowMoment(Model& model, const ModelClip& clip, glm::vec3 place, float seconds) {
    SceneObject& object = NewObject(clip.name);
    object.transform.SetPosition(place - glm::vec3(0, 0.8f, 0));
    object.transform.SetRotation(glm::angleAxis(glm::radians(90.0f), glm::vec3(0, 1, 0)));
    auto& renderer = object.AddComponent<ModelRenderer>();
    renderer.model = &model;
    renderer.turnsToViewer = 34;
    renderer.floor = {place.y - 0.8f, place.x - 1, place.x + 1, 1};
    auto node = std::make_shared<ClipNode>(clip);
    node->time = seconds;
    node->isPaused = true;
    auto& animator = object.AddComponent<Animator>();
    animator.graph.source = node;
    animator.graph.isPlaying = true;
}

static void ShowTitle(SceneObject& canvas, const std::string& title, int row) {
    SceneObject& object = NewObject(title, &canvas);
    auto& place = object.AddComponent<Rectangle>();
    place.anchorMin = place.anchorMax = place.pivot = {0, 1};
    place.sizeDelta = {400, 30};
    place.anchoredPosition = {10, -4 - float(row) * Height * Pixels, 0};
    object.AddComponent<Label>().text = title;
}

static void ShowSheet(Engine& engine, Model* model, const std::vector<Row>& rows) {
    engine.ReplaceScenes(std::make_unique<SceneObject>("Sheet"));
    auto& camera = NewObject("Camera").AddComponent<Camera>();
    const float height = float(engine.screen.height) / Pixels;
    camera.Object().transform.SetPosition({0, (MostRows * Height - height) / 2, -100});
    camera.fieldOfView = glm::degrees(2 * std::atan(height / 200));
    camera.farPlane = 200;
    camera.clear = CameraClear::Colour;
    camera.background = {0.35f, 0.42f, 0.66f, 1};
    SceneObject& canvas = NewObject("Canvas");
    canvas.AddComponent<Rectangle>();
    canvas.AddComponent<Canvas>().referenceSize = {engine.screen.width, engine.screen.height};
    for (size_t row = 0; row < rows.size(); ++row) ShowTitle(canvas, rows[row].title, int(row));
    for (int moment = Moments - 1; moment >= 0; --moment) {  // the latest one of an effect begins first
        for (size_t row = 0; row < rows.size(); ++row) {
            const glm::vec3 place = PlaceOf(int(row), moment);
            const float part = float(moment) / (Moments - 1);
            if (rows[row].clip) ShowMoment(*model, *rows[row].clip, place, rows[row].clip->length * part);
            if (rows[row].effect) Instantiate(*rows[row].effect, place, {1, 0, 0, 0});
        }
        engine.Step(rows[0].effect ? EffectLength / Moments : 0);
    }
}

int main(int argc, char** argv) try {
    if (argc < 4) throw std::runtime_error("usage: sheets CONTENT_FOLDER PICTURE.png FIGHTER|effects [NAME ...]");
    const std::string picture = argv[2], what = argv[3];
    Engine engine;
    engine.assets.Open(argv[1]);

    std::vector<Row> rows;
    Model* model = nullptr;
    if (what == "effects") {
        for (Template* effect : engine.assets.LoadAll<Template>("effects")) {
            rows.push_back({effect->name, nullptr, effect->object.get()});
        }
    } else {
        model = engine.assets.Load<Model>("models/fighters/" + what);
        if (!model) throw std::runtime_error("there is no such fighter");
        for (const auto& clip : model->clips) {
            char length[32];
            std::snprintf(length, sizeof(length), "  %.2f s", double(clip->length));
            rows.push_back({clip->name + length, clip.get()});
        }
    }
    std::erase_if(rows, [&](const Row& row) {
        auto isNamed = [&](const char* name) { return row.title.find(name) != std::string::npos; };
        return argc > 4 && std::none_of(argv + 4, argv + argc, isNamed);
    });
    if (rows.empty()) throw std::runtime_error("there is nothing of that name");
    const float height = float(std::min<size_t>(rows.size(), MostRows)) * Height;
    engine.screen = {int(Moments * Width * Pixels), int(height * Pixels)};
    Window window(engine, {.isOffscreen = true});
    Renderer renderer(engine);
    for (size_t first = 0; first < rows.size(); first += MostRows) {
        ShowSheet(
            engine, model, {rows.begin() + long(first), rows.begin() + long(std::min(first + MostRows, rows.size()))});
        std::string file = picture;
        if (first > 0) file.insert(picture.rfind('.'), "_" + std::to_string(first / MostRows + 1));
        if (!window.SavePicture(file)) throw std::runtime_error("can't write " + file);
        window.Present();
    }
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
