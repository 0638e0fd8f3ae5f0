/*
 * Draws models and arenas without a display and writes them as PNG files into the content folder.
 * For a cut-out, Studio::Draw has a function build the same scene twice, on black and on white,
 * and WriteCutOut works out colour and opacity from the pair. Those functions put models into the
 * scene with Place and end with LookAt, which adds camera and light. Arenas fill their whole
 * picture, so DrawArena saves them directly with an engine of its own. The names on the command
 * line choose what is drawn.
 */
#include "base/CommandLine.h"
#include "base/Files.h"
#include "base/TemporaryFolder.h"
#include "engine/drawing/Animation.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Renderer.h"
#include "engine/drawing/SceneLight.h"
#include "engine/drawing/Window.h"
#include "engine/objects/Engine.h"
#include "engine/objects/SceneFile.h"
#include "engine/pictures/Texture.h"

#include <stb_image_write.h>

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <functional>

using namespace vorlan;

static constexpr const char* Help =
    R"(portraits CONTENT_FOLDER [FIGHTER|ARENA|items|gear|bot ...]   draws them for cards and menus, all of them without a list

Those are the head of every fighter, in each of his palettes, all of him as a sculpture, every item and piece of gear, and
every arena: content/portraits/thor_1.png, content/ui/things/sculpture_thor.png, content/ui/things/item_bomb.png,
content/gear/crown.png, content/arenas/ruin.png and their like. Run it again when models or palettes have changed, and pngquant on what it wrote: nobody sees a difference,
and players download a quarter of it.
)";

struct Scaled {
    const char* joint;
    float scale;
};
// Too small to be seen, but not zero, since a matrix with a scale of zero has no inverse.
constexpr float Hidden = 0.001f;

// Takes the first moment of the clip "Idle", which each model posed here must have, and then
// replaces the scale of the named joints. Names that a model lacks are passed over, so one list
// serves models with and without a cape. The renderer's earlier pose is lost.
static void Pose(ModelRenderer& renderer, std::initializer_list<Scaled> scaled) {
    const Model& model = *renderer.model;
    ModelPose pose(model.joints.size(), JointPose{.rotation = {0, 0, 0, 0}, .scale = glm::vec3(0)});
    model.FindClip("Idle")->Sample(0, pose);
    for (const auto& [name, scale] : scaled)
        if (int joint = model.FindJoint(name); joint >= 0) pose[size_t(joint)].scale = glm::vec3(scale);
    renderer.pose = pose;
}

// The turn is in degrees around the upright axis. Without a palette the model is left in its own
// colours. The renderer belongs to the scene, so the reference is good only until the scene is
// replaced.
static ModelRenderer& Place(const std::string& model, const Palette* palette, float turn) {
    SceneObject& object = NewObject(model);
    object.transform.SetLocalEuler({0, turn, 0});
    auto& renderer = object.AddComponent<ModelRenderer>();
    renderer.model = Engine::Current().assets.Load<Model>(model);
    renderer.castsShadow = false;
    if (palette) renderer.Wear(*palette);
    return renderer;
}

// The background is a grey from 0, black, to 1, white. Studio::Draw passes both ends in turn, and
// everything else here has to be the same both times.
static void LookAt(glm::vec3 from, glm::vec3 target, float fieldOfView, float background) {
    auto& camera = NewObject("Camera").AddComponent<Camera>();
    camera.Object().transform.SetPosition(from);
    camera.Object().transform.LookAt(target);
    camera.fieldOfView = fieldOfView;
    camera.clear = CameraClear::Colour;
    camera.background = glm::vec4(glm::vec3(background), 1);
    auto& light = NewObject("Light").AddComponent<SceneLight>();
    light.keyDirection = {-0.35f, 0.75f, -0.8f};
    light.hasFog = false;
    // WriteCutOut takes any difference from a pure ground for something solid. A corner darkened
    // from 255 to 200 on white would come out with an opacity of 55.
    light.vignette = 0;
}

// How high hair, helmet and feathers reach over the middle of the face.
static float TopOf(const ModelRenderer& renderer, int head) {
    const Model& model = *renderer.model;
    // Leads from the model's space into the head joint's own, and from there to where the pose has
    // put that joint.
    const glm::mat4 place = model.JointPlaces(renderer.pose)[size_t(head)] * model.joints[size_t(head)].fromModel;
    // Only vertices whose first joint is the head count, so raised shoulders or a cape don't widen
    // the picture.
    float top = 0;
    for (const ModelVertex& vertex : model.vertices)
        if (vertex.joints[0] == head) top = std::max(top, (place * glm::vec4(vertex.position, 1)).y);
    // The face is taken to be 0.25 above the joint, as in ShowHead. With the top at 2.6 and the
    // joint at 1.7, 0.65 remains.
    return top - model.JointPlaces(renderer.pose)[size_t(head)][3].y - 0.25f;
}

// From the front, a little turned, and without what the hands hold: it would cover the face.
static void ShowHead(const std::string& model, const Palette* palette, float background) {
    ModelRenderer& renderer = Place(model, palette, model.find("anubis") == model.npos ? 180.0f : 160.0f);
    const float drums = model.find("raijin") == model.npos ? 1 : 0.72f;  // all of them fit into the picture
    // Pose stores a whole new pose, so it has to come before the arms are turned below. Their
    // rotation there is the identity, which takes back what the clip did to them.
    Pose(renderer, {{"Prop", Hidden}, {"HandL", Hidden}, {"CapeTop", drums}});
    // Arms hang out of the picture, or one sees their stumps.
    for (const char* joint : {"ArmL", "ForearmL", "ArmR", "ForearmR"})
        renderer.pose[size_t(renderer.model->FindJoint(joint))].rotation = {1, 0, 0, 0};
    const int head = renderer.model->FindJoint("Head");
    const glm::vec3 face =
        glm::vec3(renderer.ModelToWorld() * renderer.model->JointPlaces(renderer.pose)[size_t(head)][3]) +
        glm::vec3(0, 0.25f, 0);
    // At a distance of 6, 11.6 degrees show about 0.61 above and below the face. A head that
    // reaches higher than 0.6 widens the view in proportion: 0.9 gives 17.4 degrees. A lower one
    // never narrows it.
    LookAt(face + glm::vec3(0, 0.05f, -6), face, 11.6f * std::max(1.0f, TopOf(renderer, head) / 0.6f), background);
}

static void TurnToStone(Palette& stone, const Palette& palette) {
    for (const auto& [name, colour] : palette.colours) {
        // The weights add up to 1, so black becomes 0.62 and white 1, while pure red gives 0.734.
        // Dark colours stay apart from light ones, but none gets darker than stone.
        const float light = 0.62f + 0.38f * glm::dot(glm::vec3(colour), glm::vec3(0.3f, 0.59f, 0.11f));
        stone.colours[name] = glm::vec4(light * glm::vec3(1, 0.94f, 0.82f), 0);
    }
    // These two are set after the loop, because it has already written a stone colour for them if
    // the palette has such names.
    stone.colours["Accent"] = {1, 0.77f, 0.24f, 0.7f};
    stone.colours["Ink"] = {0.42f, 0.36f, 0.34f, 0};
}

static void ShowSculpture(const std::string& fighter, const Palette& palette, float background) {
    Palette stone;
    TurnToStone(stone, palette);
    // The list is empty, so a sculpture keeps what the hands hold, unlike a head.
    Pose(Place("models/portraits/" + fighter, &stone, 158), {});
    Place("models/things/plinth", nullptr, 0);
    const glm::vec3 middle(0, 0.95f, 0);
    // From 16 away, 10.8 degrees take in about 3 units, enough for a figure and its plinth around
    // the middle.
    LookAt(middle + glm::vec3(0, 1.7f, -16), middle, 10.8f, background);
}

static void ShowItem(const std::string& name, float background) {
    Place("models/things/" + name, nullptr, 25);
    const glm::vec3 middle(0, 0.03f, 0);
    // 8 degrees at a distance of 6 show about 0.84 units, and the view doesn't adapt to the model
    // as it does for gear.
    LookAt(middle + glm::vec3(0, 0.05f, -6), middle, 8, background);
}

// From where a piece of gear looks best.
struct GearView {
    const char* name;
    // In degrees around the upright axis.
    float turn;
    // Counted from the middle of the piece. The camera still looks at that middle, so a greater
    // height shows more of the top.
    float height = 0.2f;  // of the viewer
    // Long things are laid aslant, which lets them fill a square better.
    bool liesAcross = false;
};
constexpr GearView GearViews[] = {{"crown", 200, 0.9f}, {"horns", 20, 0.9f}, {"flowers", 200, 0.9f},
    {"sunglasses", 20, 0.9f}, {"golden_spear", 25, 0.2f, true}, {"frost_hammer", 25, 0.2f, true},
    {"bamboo", 25, 0.2f, true}, {"night_mirror", 60, 0.2f, true}, {"paper_wings", 0}, {"turtle_shell", 200},
    {"banner", 20}};

static void ShowGear(const GearView& view, float background) {
    ModelRenderer& renderer = Place(std::string("models/gear/") + view.name, nullptr, view.turn);
    // This rotation replaces the one from Place, so the turn is in it once more. It works from
    // right to left: a quarter turn around x, the view's turn around y, and last 145 degrees
    // within the plane of the picture.
    if (view.liesAcross)
        renderer.Object().transform.SetRotation(glm::angleAxis(glm::radians(145.0f), glm::vec3(0, 0, 1)) *
                                                glm::angleAxis(glm::radians(view.turn), glm::vec3(0, 1, 0)) *
                                                glm::angleAxis(glm::radians(-90.0f), glm::vec3(1, 0, 0)));
    // The box starts inside out, so that the first vertex sets both corners. That holds for gear
    // within 9 units of the origin.
    glm::vec3 low(9), high(-9);
    for (const ModelVertex& vertex : renderer.model->vertices) {
        const glm::vec3 place(renderer.ModelToWorld() * glm::vec4(vertex.position, 1));
        low = glm::min(low, place), high = glm::max(high, place);
    }
    const glm::vec3 middle = (low + high) * 0.5f;
    // The longer of width and height counts, with 12 % added for a margin; depth plays no part.
    const float size = std::max(high.x - low.x, high.y - low.y) * 1.12f;
    // The angle follows from the size: a piece 1 unit wide has a size of 1.12 and gets about 10.5
    // degrees.
    LookAt(middle + glm::vec3(0, view.height, -6), middle, glm::degrees(2 * std::atan(size / 12.2f)), background);
}

struct ArenaView {
    const char* name;
    float fieldOfView = 25.5f;  // in which all of its ground fits
};
constexpr ArenaView ArenaViews[] = {{"ruin"}, {"shrine"}, {"fang"}, {"lake", 30}};

static void DrawArena(const std::filesystem::path& content, const ArenaView& view) {
    Engine engine;
    // The window is made from the engine, so its size has to be known by then.
    engine.screen = {426, 240};
    engine.assets.Open(content);
    Window window(engine, {.isOffscreen = true});
    Renderer renderer(engine);
    renderer.samples = 4;
    engine.ReplaceScene(std::make_unique<SceneObject>("Arena"));
    Instantiate(*engine.assets.Load<Template>(std::string("looks/") + view.name)->object);
    auto& camera = NewObject("Camera").AddComponent<Camera>();
    camera.Object().transform.SetPosition({0, 3.2f, -27});
    camera.Object().transform.LookAt({0, 2, 0});
    camera.fieldOfView = view.fieldOfView;
    camera.farPlane = 90;
    // A step of zero draws the arena without letting time pass in it.
    engine.Step(0);
    const std::filesystem::path file = content / "arenas" / (std::string(view.name) + ".png");
    if (!window.SavePicture(file)) throw std::runtime_error("can't write " + file.string());
    std::printf("%s\n", file.filename().c_str());
}

// What shows on black and on white alike is solid, what changes with them lets them through. Nothing is left around it
// when it is to be cropped.
static void WriteCutOut(
    const Texture& onBlack, const Texture& onWhite, const std::filesystem::path& file, bool isCropped) {
    std::vector<uint8_t> pixels(onBlack.Pixels().size());
    // The edges start crossed over, so the first visible pixel sets all four. Right and bottom lie
    // one past the last visible pixel.
    int left = onBlack.width, top = onBlack.height, right = 0, bottom = 0;
    for (size_t i = 0; i < pixels.size(); i += 4) {
        // A ground that shines through adds its own brightness on white and nothing on black. The
        // channel that gains most tells how much gets through.
        int through = 0;
        for (size_t k = 0; k < 3; ++k) through = std::max(through, onWhite.Pixels()[i + k] - onBlack.Pixels()[i + k]);
        const int opacity = std::clamp(255 - through, 0, 255);
        // On black a colour is already dimmed by its opacity, and the division undoes that. 60 on
        // black and 187 on white let 127 through, so opacity is 128 and the colour 60 * 255 / 128
        // = 119. Where opacity is 0, the colour stays 0 and nothing is divided.
        for (size_t k = 0; k < 3 && opacity > 0; ++k)
            pixels[i + k] = uint8_t(std::min(onBlack.Pixels()[i + k] * 255 / opacity, 255));
        pixels[i + 3] = uint8_t(opacity);
        // Nearly invisible pixels are written, but they don't widen the cropped picture.
        if (opacity <= 8) continue;
        const int x = int(i / 4) % onBlack.width, y = int(i / 4) / onBlack.width;
        left = std::min(left, x), right = std::max(right, x + 1);
        top = std::min(top, y), bottom = std::max(bottom, y + 1);
    }
    if (!isCropped) left = top = 0, right = onBlack.width, bottom = onBlack.height;
    std::filesystem::create_directories(file.parent_path());
    // The setting is global in stb_image_write, so it is made before each write.
    stbi_flip_vertically_on_write(0);
    // The rows stay as long as in the whole picture, and the stride in the call skips what was
    // cropped. In a picture 800 wide, left 100 and top 50 begin at byte (50 * 800 + 100) * 4 =
    // 160,400.
    const uint8_t* first = &pixels[size_t(top * onBlack.width + left) * 4];
    if (!stbi_write_png(file.c_str(), right - left, bottom - top, 4, first, onBlack.width * 4))
        throw std::runtime_error("can't write " + file.string());
    std::printf("%s\n", file.filename().c_str());
}

// Draws square pictures of what `show` puts before the camera.
class Studio {
public:
    // Sized sets the screen while the window is being initialised. That works because members are
    // made in the order of their declaration: engine, folder, window, renderer. A window declared
    // before the engine would get one that doesn't exist yet.
    Studio(const std::filesystem::path& content, int size) : window(Sized(engine, size), {.isOffscreen = true}) {
        engine.assets.Open(content);
        renderer.samples = 4;
    }

    // `show` is called twice, with 0 for black and 1 for white, and must build the same thing each
    // time, since any other difference would pass for transparency.
    void Draw(const std::filesystem::path& file, bool isCropped, const std::function<void(float)>& show) {
        const std::filesystem::path drawn = folder.Path / "portrait.png";
        std::unique_ptr<Texture> grounds[2];
        for (int white = 0; white < 2; ++white) {
            // A new root removes the model, camera and light of the pass before.
            engine.ReplaceScene(std::make_unique<SceneObject>("Portrait"));
            show(float(white));
            engine.Step(0);
            if (!window.SavePicture(drawn)) throw std::runtime_error("can't write " + drawn.string());
            window.Present();
            // Decoded at once, because the second pass writes into the same file.
            grounds[white] = DecodeTexture(ReadBinaryFile(drawn).value());
        }
        WriteCutOut(*grounds[0], *grounds[1], file, isCropped);
    }

    Engine engine;

private:
    const TemporaryFolder folder;

    static Engine& Sized(Engine& engine, int size) {
        engine.screen = {size, size};
        return engine;
    }

    Window window;
    Renderer renderer{engine};
};

int main(int argc, char** argv) try {
    std::vector<std::string> wanted = CommandLine(Help).Read(argc, argv, 1, 100);
    const std::filesystem::path content = wanted.front();
    wanted.erase(wanted.begin());
    // An empty list wants everything.
    auto isWanted = [&](const char* kind) { return wanted.empty() || std::ranges::count(wanted, kind) > 0; };
    // A studio's size is fixed when it is made, so heads and sculptures each get one. It ends with
    // its pass, before the next engine is made, which matters as Place asks for the current
    // engine.
    for (bool isSculpture : {false, true}) {
        Studio studio(content, isSculpture ? 800 : 384);
        for (const Palette* palette : studio.engine.assets.LoadAll<Palette>("models/palettes")) {
            // "models/palettes/thor_1" gives the name "thor_1", and without its last part the
            // fighter "thor".
            const std::string name = palette->name.substr(palette->name.rfind('/') + 1);
            const std::string fighter = name.substr(0, name.rfind('_'));
            if (!wanted.empty() && std::ranges::count(wanted, fighter) == 0) continue;
            // Heads are drawn in every palette. A sculpture is made only from the one ending in
            // "_1", and only for fighters who have a character file.
            if (!isSculpture) {
                studio.Draw(content / "portraits" / (name + ".png"), false,
                    [&](float background) { ShowHead("models/portraits/" + fighter, palette, background); });
            } else if (name.ends_with("_1") &&
                       std::filesystem::exists(content / "characters" / (fighter + ".asset.json"))) {
                studio.Draw(content / "ui/things" / ("sculpture_" + fighter + ".png"), true,
                    [&](float background) { ShowSculpture(fighter, *palette, background); });
            }
        }
    }
    for (const ArenaView& view : ArenaViews)
        if (isWanted(view.name)) DrawArena(content, view);
    Studio studio(content, 384);  // costumes, items and gear
    for (const Model* model : studio.engine.assets.LoadAll<Model>("models/fighters")) {
        const std::string name = model->name.substr(model->name.rfind('/') + 1);
        // Models without an entry in clipsOf are left out. The others are drawn like heads, but
        // without a palette.
        if (model->clipsOf.empty() || (!wanted.empty() && std::ranges::count(wanted, name) == 0)) continue;
        studio.Draw(content / "portraits" / (name + ".png"), false,
            [&](float background) { ShowHead("models/portraits/" + name, nullptr, background); });
    }
    for (const std::string name : {"blaster", "bomb", "heart"}) {
        if (!isWanted("items")) break;
        studio.Draw(content / "ui/things" / ("item_" + name + ".png"), false,
            [&](float background) { ShowItem(name, background); });
    }
    if (isWanted("bot"))
        studio.Draw(content / "ui/things/bot.png", true, [](float background) { ShowItem("bot", background); });
    for (const GearView& view : GearViews) {
        if (!isWanted("gear")) break;
        studio.Draw(content / "gear" / (std::string(view.name) + ".png"), false,
            [&](float background) { ShowGear(view, background); });
    }
    return 0;
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
