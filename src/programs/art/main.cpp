/*
 * Makes the game's content by recipe: it reads a folder and names from the command line, opens an
 * engine with an off-screen window, then hands each figure, thing, sound and arena to a writer
 * with a path under that folder. Without names everything is made, with names only what matches.
 * An exception from a recipe or writer ends the run with its message and exit code 1, and nothing
 * here removes the files written before it.
 */
#include "base/CommandLine.h"
#include "engine/drawing/Window.h"
#include "engine/objects/Engine.h"
#include "programs/art/Arenas.h"
#include "programs/art/Clips.h"
#include "programs/art/Fighters.h"
#include "programs/art/Icon.h"
#include "programs/art/Sky.h"
#include "programs/art/Things.h"
#include "programs/art/WriteModel.h"
#include "programs/art/sound/Sounds.h"

#include <algorithm>
#include <cstdio>

using namespace vorlan;

static constexpr const char* Help =
    R"(art [CONTENT_FOLDER [NAME...]]   makes the models, skies and sounds that ship with the game, by recipe

With names it makes only those fighters, creatures and arenas, "gear", "things", "icon", "sounds", "names" or
"rarities". An artist may replace each of them.
)";

// Each comes twice: for matches, where many are small, and for menus, which show one from near.
static void MakeFigure(const std::filesystem::path& content, const art::Fighter& fighter) {
    constexpr float FromFar = .66f, FromNear = 1.15f;
    const std::string& name = fighter.name;
    const std::filesystem::path far = content / "models/fighters", near = content / "models/portraits";
    // Only the far model is given clips. The near one goes through the costume writer with an
    // empty costume.
    art::WriteFighter(fighter, art::MakeClips(fighter, content), FromFar, far / (name + ".glb"));
    art::WriteCostume(fighter, {}, FromNear, near / (name + ".glb"));
    int number = 0;
    for (const art::Palette& palette : art::PalettesOf(fighter)) {
        // Numbers start at one and are just places in the list, so a palette put in the middle
        // renames those after it.
        const std::string file = name + "_" + std::to_string(++number) + ".asset.json";
        art::WritePalette(palette, content / "models/palettes" / file);
    }
    for (const art::Costume& costume : art::CostumesOf(fighter)) {
        const std::string file = name + "_" + costume.name + ".glb";
        art::WriteCostume(fighter, costume, FromFar, far / file);
        art::WriteCostume(fighter, costume, FromNear, near / file);
    }
}

int main(int argc, char** argv) try {
    std::vector<std::string> wanted = CommandLine(Help).Read(argc, argv, 0, 100);
    // The first word is always the folder: "art gear" would write everything into a folder named
    // gear.
    const std::filesystem::path content = wanted.empty() ? "content" : wanted.front();
    // Once the folder is gone, an empty list means that nothing was named.
    if (!wanted.empty()) wanted.erase(wanted.begin());
    // The window is given the engine, so the engine is made before it and destroyed after it.
    Engine engine;
    Window window(engine, {.isOffscreen = true});
    auto isWanted = [&](const std::string& name) { return wanted.empty() || std::ranges::count(wanted, name) > 0; };
    for (const art::Fighter& fighter : art::AllFighters())
        if (isWanted(fighter.name)) MakeFigure(content, fighter);
    if (isWanted("gear"))
        for (const art::Thing& gear : art::MakeGear())
            art::WriteScenery(gear.parts, gear.palette, content / "models/gear" / (std::string(gear.name) + ".glb"));
    if (isWanted("icon")) art::PaintIcon(content / "icon.png");
    if (isWanted("names")) art::sound::MakeNames(content / "sounds/voices");
    if (isWanted("rarities")) art::sound::MakeRarities(content / "sounds");
    if (isWanted("sounds")) art::sound::MakeSounds(content / "sounds");
    if (isWanted("things"))
        for (const art::Thing& thing : art::MakeThings())
            art::WriteScenery(
                thing.parts, thing.palette, content / "models/things" / (std::string(thing.name) + ".glb"));
    // The recipes of all arenas run before the first name is compared, even if none is wanted.
    for (const art::Arena& arena : art::MakeArenas(content / "arenas")) {
        if (!isWanted(arena.name)) continue;
        const auto file = content / "models/arenas" / (std::string(arena.name) + ".glb");
        art::WriteScenery(arena.parts, arena.palette, file, arena.wind);
        const std::string sky = (content / "models/arenas" / arena.name).string();
        art::PaintSky(arena.sky, sky + "_sky.jpg");
        if (arena.hasLightning) art::PaintSky(arena.sky, sky + "_struck_sky.jpg", true);
    }
    // What follows has no name to ask for and comes only with a full run. The end of main returns
    // 0 as well.
    if (!wanted.empty()) return 0;
    art::sound::MakeMusic(content / "music");
    art::sound::MakeVoices(content / "sounds/voices");
    art::sound::MakeWeapons(content / "sounds/weapons");
    art::sound::MakeTricks(content / "sounds/tricks");
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
