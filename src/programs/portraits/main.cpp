// Draws the head of every fighter, in each of his palettes, and every item, for cards and menus:
//
//     portraits CONTENT_FOLDER
//
// writes content/portraits/thor_1.png, content/ui/things/item_bomb.png and their like. Run it again when models or
// palettes have changed.
#include "base/Files.h"
#include "engine/drawing/Animation.h"
#include "engine/drawing/Renderer.h"
#include "engine/drawing/Window.h"
#include "engine/objects/Engine.h"
#include "engine/pictures/Texture.h"

#include <stb_image_write.h>

#include <cstdio>

using namespace vorlan;

static constexpr int Size = 256;

// From the front, a little turned, and without what the hands hold: it would cover the face.
static void Pose(ModelRenderer& renderer) {
    const Model& model = *renderer.model;
    ModelPose pose(model.joints.size(), JointPose{.rotation = {0, 0, 0, 0}, .scale = glm::vec3(0)});
    model.FindClip("Idle")->Sample(0, pose);
    for (const char* hidden : {"Prop", "HandL"})
        if (int joint = model.FindJoint(hidden); joint >= 0) pose[size_t(joint)].scale = glm::vec3(0.001f);
    renderer.pose = pose;
}

static void Shoot(glm::vec3 middle, float fieldOfView, glm::vec4 background) {
    auto& camera = NewObject("Camera").AddComponent<Camera>();
    camera.Object().transform.SetPosition(middle + glm::vec3(0, 0.05f, -6));
    camera.Object().transform.LookAt(middle);
    camera.fieldOfView = fieldOfView;
    camera.clear = CameraClear::Colour;
    camera.background = background;
    auto& light = NewObject("Light").AddComponent<SceneLight>();
    light.keyDirection = {-0.35f, 0.75f, -0.8f};
    light.hasFog = false;
    light.vignette = 0;
}

static void ShowItem(Engine& engine, const std::string& name, glm::vec4 background) {
    engine.ReplaceScenes(std::make_unique<SceneObject>("Picture"));
    SceneObject& item = NewObject(name);
    item.transform.SetLocalEuler({0, 25, 0});
    auto& renderer = item.AddComponent<ModelRenderer>();
    renderer.model = engine.assets.Load<Model>("models/things/" + name);
    renderer.castsShadow = false;
    Shoot({0, 0.03f, 0}, 8, background);
}

static void ShowFighter(Engine& engine, const std::string& name, const Palette& palette, glm::vec4 background) {
    engine.ReplaceScenes(std::make_unique<SceneObject>("Portrait"));
    SceneObject& fighter = NewObject(name);
    fighter.transform.SetLocalEuler({0, name == "anubis" ? 160.0f : 180.0f, 0});
    auto& renderer = fighter.AddComponent<ModelRenderer>();
    renderer.model = engine.assets.Load<Model>("models/portraits/" + name);
    renderer.castsShadow = false;
    renderer.Wear(palette);
    Pose(renderer);
    const int head = renderer.model->FindJoint("Head");
    const glm::vec3 face =
        glm::vec3(renderer.ModelToWorld() * renderer.model->JointPlaces(renderer.pose)[size_t(head)][3]) +
        glm::vec3(0, 0.25f, 0);
    Shoot(face, 11.6f, background);
}

// What shows on black and on white alike is solid, what changes with them lets them through.
static void WriteCutOut(const Texture& onBlack, const Texture& onWhite, const std::filesystem::path& file) {
    std::vector<uint8_t> pixels(onBlack.pixels.size());
    for (size_t i = 0; i < pixels.size(); i += 4) {
        int through = 0;
        for (size_t k = 0; k < 3; ++k) through = std::max(through, onWhite.pixels[i + k] - onBlack.pixels[i + k]);
        const int opacity = std::clamp(255 - through, 0, 255);
        for (size_t k = 0; k < 3 && opacity > 0; ++k)
            pixels[i + k] = uint8_t(std::min(onBlack.pixels[i + k] * 255 / opacity, 255));
        pixels[i + 3] = uint8_t(opacity);
    }
    std::filesystem::create_directories(file.parent_path());
    stbi_flip_vertically_on_write(0);
    if (!stbi_write_png(file.c_str(), onBlack.width, onBlack.height, 4, pixels.data(), onBlack.width * 4))
        throw std::runtime_error("can't write " + file.string());
}

int main(int argc, char** argv) try {
    if (argc != 2) throw std::runtime_error("usage: portraits CONTENT_FOLDER");
    const std::filesystem::path content = argv[1], drawn = std::filesystem::temp_directory_path() / "portrait.png";
    Engine engine;
    engine.screen = {Size, Size};
    engine.assets.Open(content);
    Window window(engine, {.isOffscreen = true});
    Renderer renderer(engine);
    renderer.samples = 4;
    auto draw = [&](const std::function<void(glm::vec4)>& show, const std::filesystem::path& file) {
        auto shoot = [&](float background) {
            show(glm::vec4(glm::vec3(background), 1));
            engine.Step(0);
            if (!window.SavePicture(drawn)) throw std::runtime_error("can't write " + drawn.string());
            window.Present();
            return DecodeTexture(ReadBinaryFile(drawn).value());
        };
        WriteCutOut(*shoot(0), *shoot(1), file);
        std::printf("%s\n", file.c_str());
    };
    for (const Palette* palette : engine.assets.LoadAll<Palette>("models/palettes")) {
        const std::string name = palette->name.substr(palette->name.rfind('/') + 1);
        draw([&](glm::vec4 ground) { ShowFighter(engine, name.substr(0, name.rfind('_')), *palette, ground); },
            content / "portraits" / (name + ".png"));
    }
    for (const std::string name : {"blaster", "bomb", "heart"})
        draw([&](glm::vec4 ground) { ShowItem(engine, name, ground); },
            content / "ui/things" / ("item_" + name + ".png"));
    return 0;
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
