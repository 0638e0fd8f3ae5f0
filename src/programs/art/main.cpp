// Makes the models, skies and sounds that ship with the game, by recipe: art CONTENT_FOLDER. An artist may replace each of
// them.
#include "engine/drawing/Window.h"
#include "engine/objects/Engine.h"
#include "programs/art/Arenas.h"
#include "programs/art/Things.h"
#include "programs/art/Sky.h"
#include "programs/art/Sounds.h"
#include "programs/art/WriteModel.h"

#include <cstdio>

using namespace vorlan;

static void MakeFigure(const std::filesystem::path& content, int who, const char* states, const char* name) {
    std::vector<art::Clip> clips = art::MakeClips(who, content / states, content / "fighters/common.json");
    art::WriteFighter(who, clips, .66f, content / "models/fighters" / (std::string(name) + ".glb"));
    for (size_t i = 0; i < 2; ++i) {
        const std::string file = std::string(name) + "_" + std::to_string(i + 1) + ".asset.json";
        art::WritePalette(art::GetFighter(who).palettes[i], content / "models/palettes" / file);
    }
    std::erase_if(clips, [](const art::Clip& clip) { return clip.name != "Idle" && clip.name != "Victory"; });
    art::WriteFighter(who, clips, 1.15f, content / "models/portraits" / (std::string(name) + ".glb"));
}

int main(int argc, char** argv) try {
    const std::filesystem::path content = argc > 1 ? argv[1] : "content";
    Engine engine;
    Window window(engine, {.isOffscreen = true});
    MakeFigure(content, art::Spartacus, "fighters/spartacus.json", "spartacus");
    MakeFigure(content, art::Thor, "fighters/thor.json", "thor");
    MakeFigure(content, art::Anubis, "fighters/anubis.json", "anubis");
    MakeFigure(content, art::Cupid, "fighters/cupid.json", "cupid");
    MakeFigure(content, art::SmallCreature, "creatures/small.json", "small_creature");
    MakeFigure(content, art::LargeCreature, "creatures/large.json", "large_creature");
    for (const art::Thing& thing : art::MakeThings()) {
        art::WriteScenery(thing.parts, thing.palette, content / "models/things" / (std::string(thing.name) + ".glb"));
    }
    for (const art::Thing& gear : art::MakeGear()) {
        art::WriteScenery(gear.parts, gear.palette, content / "models/gear" / (std::string(gear.name) + ".glb"));
    }
    for (const art::Arena& arena : art::MakeArenas(content / "arenas")) {
        const auto file = content / "models/arenas" / (std::string(arena.name) + ".glb");
        art::WriteScenery(arena.parts, arena.palette, file, arena.wind);
        const std::string sky = (content / "models/arenas" / arena.name).string();
        art::PaintSky(arena.sky, sky + "_sky.jpg");
        if (arena.hasLightning) art::PaintSky(arena.sky, sky + "_struck_sky.jpg", true);
    }
    art::MakeSounds(content / "sounds");
    art::MakeMusic(content / "music");
    art::MakeVoices(content / "sounds/voices");
    art::MakeWeapons(content / "sounds/weapons");
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
