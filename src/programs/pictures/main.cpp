/*
 * Draws a fixed set of scenes into an offscreen window and answers with its exit code whether they
 * still look like the stored pictures. Each scene passes through Draw, which loads it, steps it a
 * few frames and saves a file, and then through LooksTheSame, which counts the pixels that differ.
 * Low quality, bringing the assets to the card and a hidden window are tried after the list,
 * unless the run updates, measures or draws large. One engine and one window serve all scenes in
 * turn.
 */
#include "base/CommandLine.h"
#include "base/Files.h"
#include "engine/canvas/Image.h"
#include "engine/drawing/Animation.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/Renderer.h"
#include "engine/drawing/SceneLight.h"
#include "engine/drawing/Window.h"
#include "engine/objects/Engine.h"
#include "engine/objects/SceneFile.h"
#include "engine/pictures/Texture.h"
#include "engine/platform/Platform.h"

#include <SDL.h>

#include <chrono>
#include <cstdio>

using namespace vorlan;

static constexpr const char* Help =
    R"(pictures CONTENT_FOLDER PICTURE_FOLDER   draws scenes without a display and fails when one looks unlike its picture

  --update    stores the pictures anew
  --gles      draws them as phones do
  --large     draws them at 1280x720, for your own eyes
  --measure   tells how many frames a second 1280x720 takes
)";

static void Show(Engine& engine, const std::filesystem::path& scene) {
    // Seeded anew for each scene, so what is random in it doesn't depend on how many scenes were
    // drawn before.
    engine.random.seed(1);
    engine.ReplaceScene(ReadObjectTree(ParseJson(scene.filename().string(), ReadTextFile(scene).value())));
}

// Shows what the camera named "Portraits" sees in the image of that name.
static std::unique_ptr<RenderTexture> ConnectPortraits(Engine& engine) {
    // The search goes through the active scene, so Show has to come first. Most callers' scenes
    // may lack this camera; they get null and simply hold it.
    SceneObject* camera = engine.ActiveScene().Find("Portraits");
    if (!camera) return nullptr;
    // The caller keeps the texture until its last frame is drawn, since the camera draws into it
    // and the image shows it.
    auto texture = std::make_unique<RenderTexture>(512, 256);
    camera->GetComponent<Camera>()->target = *texture;
    engine.ActiveScene().Find("Canvas/Portraits")->GetComponent<RawImage>()->texture = *texture;
    return texture;
}

// Graphics cards differ a little at edges; a wrong colour, a missing thing or a moved one shows in many pixels.
static bool LooksTheSame(
    const std::filesystem::path& drawn, const std::filesystem::path& stored, double mostDifferent = 0.01) {
    auto read = [](const std::filesystem::path& file) { return DecodeTexture(ReadBinaryFile(file).value()); };
    auto a = read(drawn), b = read(stored);
    // Beyond this line one index serves both pictures.
    if (a->Pixels().size() != b->Pixels().size()) return false;
    size_t different = 0;
    for (size_t i = 0; i < a->Pixels().size(); i += 4) {
        // The channel that differs most decides, and alpha is left out. 100 against 141 in red
        // alone makes the pixel different; 100 against 140 does not.
        int most = 0;
        for (size_t k = 0; k < 3; ++k) most = std::max(most, std::abs(a->Pixels()[i + k] - b->Pixels()[i + k]));
        different += most > 40;
    }
    // Of the 230,400 pixels of a 640x360 picture, 2,303 may differ at the default limit; 2,304 are
    // exactly 1 % and fail.
    const double share = double(different) / double(a->Pixels().size() / 4);
    std::printf("%s: %.2f %% of it is different\n", stored.filename().c_str(), share * 100);
    return share < mostDifferent;
}

// Beside this program, where it stays to be looked at.
static std::filesystem::path DrawnFile(const std::string& name) {
    return Platform::Current().contentFolder.parent_path() / name;
}

static void Draw(
    Engine& engine, Window& window, const std::filesystem::path& scene, const std::filesystem::path& file) {
    Show(engine, scene);
    const std::unique_ptr<RenderTexture> portraits = ConnectPortraits(engine);
    // Five steps of 0.05 make a quarter of a second. Present comes between the steps but not after
    // the last, so the picture is saved before that frame is presented.
    for (int i = 0; i < 5; ++i) {  // far enough into a blow
        if (i > 0) window.Present();
        engine.Step(0.05f);
    }
    if (!window.SavePicture(file)) throw std::runtime_error("can't write " + file.string());
    window.Present();
}

static void Measure(Engine& engine, Window& window, const std::filesystem::path& scene) {
    Show(engine, scene);
    const std::unique_ptr<RenderTexture> portraits = ConnectPortraits(engine);
    // One frame goes by before the clock starts, so that what only the first frame has to do isn't
    // measured.
    engine.Step();
    window.Present();
    constexpr int Frames = 300;
    const auto start = std::chrono::steady_clock::now();
    for (int i = 0; i < Frames; ++i) {
        engine.Step();
        window.Present();
    }
    const std::chrono::duration<double> time = std::chrono::steady_clock::now() - start;
    // The first stem() makes "ruin.scene" of "ruin.scene.json", the second "ruin". 300 frames in
    // 2.5 seconds print as 120.0.
    std::printf("%s: %.1f frames a second\n", scene.stem().stem().c_str(), Frames / time.count());
}

// Whether all that is loaded comes to the graphics card some time, though a frame has time for one thing only.
static bool BringsAll(Engine& engine, Renderer& renderer) {
    // Without any time to spend, the renderer is at its slowest in bringing things, which is the
    // case to be tried.
    renderer.timeToBring = {};
    engine.assets.LoadAll<Model>("models/fighters");
    size_t frames = 0;
    while (!engine.assets.IsReadyToDraw() && frames <= engine.assets.Loaded().size()) ++frames;
    std::printf("All is on the card after %zu frames\n", frames);
    // Zero frames fail too: then nothing had to wait and nothing was tried. With 40 assets loaded
    // the loop gives up at 41.
    return frames > 0 && frames <= engine.assets.Loaded().size();
}

int main(int argc, char** argv) try {
    bool updates = false, usesGles = false, isLarge = false, measures = false;
    CommandLine line(Help);
    line.Flag("--update", updates);
    line.Flag("--gles", usesGles);
    line.Flag("--large", isLarge);
    line.Flag("--measure", measures);
    const std::vector<std::string> folders = line.Read(argc, argv, 2, 2);
    const std::filesystem::path folder = folders[1];
    Engine engine;
    // The size is set before the window is made from the engine.
    if (!measures && !isLarge) engine.screen = {640, 360};
    engine.assets.Open(folders[0]);
    auto sand = std::make_unique<Material>();  // that somebody stands in; the game has nobody who does
    sand->floats = {{"_Alpha", 0.0f}, {"_YPosition", 0.0f}};
    engine.assets.Add("pictures/sand", std::move(sand));
    Window window(engine, {.isOffscreen = true, .usesGles = usesGles});
    Renderer renderer(engine);
    if (isLarge) renderer.samples = 4;
    const std::string ending = usesGles ? "_gles.png" : isLarge ? "_large.png" : "_drawn.png";
    bool isGood = true;
    for (const char* name : {"ruin", "shrine", "portraits", "pieces", "sand"}) {
        const std::filesystem::path scene = folder / (std::string(name) + ".scene.json");
        const std::filesystem::path stored = folder / (std::string(name) + ".png");
        // An update draws straight over the stored picture, so there is nothing left to compare.
        const std::filesystem::path drawn = updates ? stored : DrawnFile(name + ending);
        if (measures) {
            Measure(engine, window, scene);
            continue;
        }
        Draw(engine, window, scene, drawn);
        if (isLarge) std::printf("%s\n", drawn.c_str());
        else if (!updates) isGood &= LooksTheSame(drawn, stored);
    }
    if (updates || measures || isLarge) return 0;

    // Low quality is coarser, but nothing is missing.
    Platform::Current().qualityLevel = QualityLevel::Low;
    Draw(engine, window, folder / "ruin.scene.json", DrawnFile("low" + ending));
    // A tenth of the pixels may differ here, ten times the usual share.
    isGood &= LooksTheSame(DrawnFile("low" + ending), folder / "ruin.png", 0.1);

    isGood &= BringsAll(engine, renderer);

    // Whoever has minimised the game wants his machine for something else.
    SDL_HideWindow(SDL_GL_GetCurrentWindow());
    Draw(engine, window, folder / "shrine.scene.json", DrawnFile("hidden" + ending));
    // The check is turned round: a hidden window has to leave a picture that does not look like
    // the stored one.
    isGood &= !LooksTheSame(DrawnFile("hidden" + ending), folder / "shrine.png");
    return isGood ? 0 : 1;
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
