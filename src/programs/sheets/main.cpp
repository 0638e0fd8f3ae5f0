/*
 * Lays fighters, effects or gear out as a grid of cells and writes it to one or more pictures
 * through an offscreen window. `main` lets `ClipsOf`, `Effects` or `Gear` build the rows, whose
 * `show` functions fill one cell each when `ShowSheet` later calls them in a fresh scene. The
 * assets must be open before the rows are built, and the screen's size must be set before a sheet
 * is shown, since camera and titles are derived from it.
 */
#include "app/VorlanManager.h"
#include "base/CommandLine.h"
#include "engine/canvas/Label.h"
#include "engine/drawing/Animation.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Renderer.h"
#include "engine/drawing/Window.h"
#include "engine/objects/Engine.h"
#include "engine/objects/Rectangle.h"
#include "engine/objects/SceneFile.h"
#include "match/view/CharacterPreview.h"
#include "player/fighters/CharacterConfig.h"
#include "player/inventory/GearController.h"
#include "player/inventory/InventoryActiveGear.h"
#include "player/store/StoreManager.h"
#include "services/accounts/ServiceContent.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <functional>
#include <span>
#include <stdexcept>

using namespace vorlan;

static constexpr const char* Help =
    R"(Draws what fighters look like side by side, for whoever makes them: eight moments of each clip or effect, or each
fighter in everything that he can wear. Without names it draws all.

  sheets CONTENT_FOLDER PICTURE.png FIGHTER [CLIP...]
  sheets CONTENT_FOLDER PICTURE.png effects [EFFECT...]
  sheets CONTENT_FOLDER PICTURE.png gear [FIGHTER...]
)";

static constexpr int Columns = 8, MostRows = 7;
static constexpr float Width = 2.5f, Height = 2.9f;  // of a cell, in the world
static constexpr float EffectLength = 0.8f;          // seconds

// `show` is called once for each column, after the function that made the row has returned, so it
// must not capture that function's locals by reference.
struct Row {
    std::string title;
    std::function<void(int column, glm::vec3 place)> show;
};

// How many a unit of the world takes.
static float Pixels() { return float(Engine::Current().screen.width) / (Columns * Width); }

// The middle of a cell, with the middle of a full sheet at the origin: row 0, column 0 lies at
// (-8.75, 8.7) and row 6, column 7 at (8.75, -8.7). A sheet with fewer rows keeps these places,
// and the camera moves instead.
static glm::vec3 PlaceOf(int row, int column) {
    return {(float(column) - (Columns - 1) / 2.0f) * Width, ((MostRows - 1) / 2.0f - float(row)) * Height, 0};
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
    // The node stays at its own moment while the engine steps, so each column keeps a different
    // one.
    node->isPaused = true;
    auto& animator = object.AddComponent<Animator>();
    animator.graph.source = node;
    animator.graph.isPlaying = true;
}

static std::vector<Row> ClipsOf(const std::string& fighter) {
    auto* model = AssetLibrary::Current().Load<Model>("models/fighters/" + fighter);
    if (!model) throw std::runtime_error("there is no such fighter");
    std::vector<Row> rows;
    for (const auto& each : model->clips) {
        char length[32];
        std::snprintf(length, sizeof(length), "  %.2f s", double(each->length));
        rows.push_back({each->name + length, [model, clip = each.get()](int column, glm::vec3 place) {
                            // Dividing by 7 rather than 8 puts the first column at the start and
                            // the last at the very end: a clip of 1.4 s is shown at 0, 0.2, 0.4
                            // and so on up to 1.4 s.
                            ShowMoment(*model, *clip, place, clip->length * float(column) / (Columns - 1));
                        }});
    }
    return rows;
}

// The column is ignored here: every cell of a row starts the same effect, and the moments differ
// only because `ShowSheet` starts the columns one after another.
static std::vector<Row> Effects() {
    std::vector<Row> rows;
    for (const Template* effect : AssetLibrary::Current().LoadAll<Template>("effects"))
        rows.push_back({effect->name,
            [effect](int, glm::vec3 place) { Instantiate(*effect->object, place, glm::quat(1, 0, 0, 0)); }});
    return rows;
}

static void ShowWorn(const CharacterConfig& fighter, const CatalogItemWrapper& item, glm::vec3 place) {
    SceneObject& ground = NewObject(item.ItemId());
    ground.transform.SetPosition(place - glm::vec3(0, 1.2f, 0));
    SceneObject& wearer = Instantiate(*fighter.CharacterAssetConfig()->characterPreview.Get()->object, &ground);
    wearer.AddComponent<CharacterPreview>().Stand(false);
    InventoryActiveCharacterGear gear;
    // Just this one item is put into a new set of gear, so each cell shows a single piece.
    UpdateGear(gear, item.ItemId(), item.CustomData->ItemType(), 0);
    wearer.AddComponent<CharacterGearController>().Wear(
        fighter.characterName, gear.HeadGearItemId, gear.WeaponItemId, gear.BackItemId);
}

static std::vector<Row> Gear(const std::string& content) {
    StoreManager::catalogData = CatalogData::CreateCatalog(accounts::ServiceContent(content + "/services").Catalog);
    auto& game = NewObject("Vorlan").AddComponent<VorlanManager>();
    for (CharacterConfig* fighter : AssetLibrary::Current().LoadAll<CharacterConfig>("characters"))
        game.characterConfig.emplace_back(fighter);
    std::vector<Row> rows;
    for (const CharacterConfig* fighter : VorlanManager::EnabledCharacters()) {
        std::vector<CatalogData::Item> worn;
        for (CatalogItemType type : {CatalogItemType::Head, CatalogItemType::Weapon, CatalogItemType::Back}) {
            for (const CatalogData::Item& item : StoreManager::catalogData.CatalogByItemType[type])
                if (item->CustomData->CanEquip(fighter->characterName)) worn.push_back(item);
        }
        // Cuts the list into rows of eight under the same title: 19 pieces give rows that start at
        // 0, 8 and 16, the last with three cells filled. A fighter without any piece gets no row.
        for (size_t first = 0; first < worn.size(); first += Columns)
            rows.push_back(
                {std::string(EnumName(fighter->characterName)), [fighter, worn, first](int column, glm::vec3 place) {
                     const size_t item = first + size_t(column);
                     if (item < worn.size()) ShowWorn(*fighter, *worn[item], place);
                 }});
    }
    return rows;
}

static void ShowTitle(SceneObject& canvas, const std::string& title, int row) {
    SceneObject& object = NewObject(title, &canvas);
    auto& place = object.AddComponent<Rectangle>();
    place.anchorMin = place.anchorMax = place.pivot = {0, 1};
    place.sizeDelta = {400, 30};
    // Counted in pixels down from the top left corner: at 64 pixels a unit, row 1 gets -4 - 2.9 *
    // 64 = -189.6.
    place.anchoredPosition = {10, -4 - float(row) * Height * Pixels(), 0};
    object.AddComponent<Label>().text = title;
}

static void ShowSheet(Engine& engine, const std::vector<Row>& rows, float pause) {
    engine.ReplaceScene(std::make_unique<SceneObject>("Sheet"));
    auto& camera = NewObject("Camera").AddComponent<Camera>();
    const float height = float(engine.screen.height) / Pixels();
    // The rows of a short sheet lie at the top of the full grid, so the camera rises to their
    // middle: two rows are 5.8 high, which gives (20.3 - 5.8) / 2 = 7.25, halfway between 8.7 and
    // 5.8.
    camera.Object().transform.SetPosition({0, (MostRows * Height - height) / 2, -100});
    // Half the height seen from 100 away has the tangent (height / 2) / 100, hence the 200.
    camera.fieldOfView = glm::degrees(2 * std::atan(height / 200));
    camera.farPlane = 200;
    camera.clear = CameraClear::Colour;
    camera.background = {0.35f, 0.42f, 0.66f, 1};
    SceneObject& canvas = NewObject("Canvas");
    canvas.AddComponent<Rectangle>();
    canvas.AddComponent<Canvas>().referenceSize = {engine.screen.width, engine.screen.height};
    for (size_t row = 0; row < rows.size(); ++row) ShowTitle(canvas, rows[row].title, int(row));
    for (int column = Columns - 1; column >= 0; --column) {  // the latest moment of an effect begins first
        for (size_t row = 0; row < rows.size(); ++row) rows[row].show(column, PlaceOf(int(row), column));
        // With effects the pause is 0.8 / 8 = 0.1 s, so at the end the last column has run for 0.8
        // s and the first for 0.1 s. For clips and gear it is 0.
        engine.Step(pause);
    }
    engine.Step(0);  // whoever came last has taken his pose
}

int main(int argc, char** argv) try {
    const std::vector<std::string> words = CommandLine(Help).Read(argc, argv, 3, 100);
    const std::string &content = words[0], &picture = words[1], &what = words[2];
    const std::span names = std::span(words).subspan(3);
    Engine engine;
    engine.assets.Open(content);

    const bool areEffects = what == "effects", isGear = what == "gear";
    std::vector<Row> rows = areEffects ? Effects() : isGear ? Gear(content) : ClipsOf(what);
    // A row stays if its title contains one of the names, so `Walk` also keeps `WalkBack`.
    // Comparing whole titles wouldn't do, as those of clips end in their length.
    std::erase_if(rows, [&](const Row& row) {
        auto isNamed = [&](const std::string& name) { return row.title.find(name) != std::string::npos; };
        return !names.empty() && std::ranges::none_of(names, isNamed);
    });
    if (rows.empty()) throw std::runtime_error("there is nothing of that name");
    // Seven or more rows of clips make 1280 by 1299 pixels. Each further sheet keeps that size, so
    // the last may end in empty space.
    const float height = float(std::min<size_t>(rows.size(), MostRows)) * Height;
    const float pixels = isGear ? 110 : 64;  // a unit of the world
    engine.screen = {int(Columns * Width * pixels), int(height * pixels)};
    Window window(engine, {.isOffscreen = true});
    Renderer renderer(engine);
    for (size_t first = 0; first < rows.size(); first += MostRows) {
        ShowSheet(engine, {rows.begin() + long(first), rows.begin() + long(std::min(first + MostRows, rows.size()))},
            areEffects ? EffectLength / Columns : 0);
        std::string file = picture;
        // Only later sheets get a number: 16 rows go to `a.png`, `a_2.png` and `a_3.png`.
        if (first > 0) file.insert(picture.rfind('.'), "_" + std::to_string(first / MostRows + 1));
        if (!window.SavePicture(file)) throw std::runtime_error("can't write " + file);
        window.Present();
    }
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
