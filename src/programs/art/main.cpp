// Makes the models, skies and sounds that ship with the game, by recipe: art CONTENT_FOLDER. With names behind it, it
// makes only those fighters and creatures. An artist may replace each of
// them.
#include "engine/drawing/Window.h"
#include "engine/objects/Engine.h"
#include "programs/art/Arenas.h"
#include "programs/art/Clips.h"
#include "programs/art/Fighters.h"
#include "programs/art/Things.h"
#include "programs/art/Sky.h"
#include "programs/art/Sounds.h"
#include "programs/art/WriteModel.h"

#include <algorithm>
#include <cstdio>

using namespace vorlan;

struct Figure {
    int who;
    const char *states, *name;
};
constexpr Figure Figures[] = {
    {art::Spartacus, "fighters/spartacus.json", "spartacus"},
    {art::Thor, "fighters/thor.json", "thor"},
    {art::Anubis, "fighters/anubis.json", "anubis"},
    {art::Cupid, "fighters/cupid.json", "cupid"},
    {art::SmallCreature, "creatures/small.json", "small_creature"},
    {art::LargeCreature, "creatures/large.json", "large_creature"},
    {art::WukongJunior, "fighters/wukongjunior.json", "wukongjunior"},
    {art::Djinn, "fighters/djinn.json", "djinn"},
    {art::Amaterasu, "fighters/amaterasu.json", "amaterasu"},
    {art::Fenrir, "fighters/fenrir.json", "fenrir"},
    {art::Imoogi, "fighters/imoogi.json", "imoogi"},
    {art::Tonatiuh, "fighters/tonatiuh.json", "tonatiuh"},
    {art::Athena, "fighters/athena.json", "athena"},
    {art::Raijin, "fighters/raijin.json", "raijin"},
    {art::Fujin, "fighters/fujin.json", "fujin"},
    {art::ImoogiDragon, "fighters/imoogidragon.json", "imoogidragon"},
    {art::Owl, "creatures/owl.json", "owl"},
};

static void MakeFigure(const std::filesystem::path& content, const Figure& figure) {
    const auto& [who, states, name] = figure;
    std::vector<art::Clip> clips = art::MakeClips(who, content / states, content / "fighters/common.json");
    art::WriteFighter(who, clips, .66f, content / "models/fighters" / (std::string(name) + ".glb"));
    int number = 0;
    for (const art::Palette& palette : art::PalettesOf(who)) {
        const std::string file = std::string(name) + "_" + std::to_string(++number) + ".asset.json";
        art::WritePalette(palette, content / "models/palettes" / file);
    }
    for (const art::Costume& costume : art::CostumesOf(who)) {
        const std::string model = std::string(name) + "_" + costume.name;
        const std::string clipsOf = std::string("models/fighters/") + name;
        art::WriteCostume(who, costume, .66f, clipsOf, content / "models/fighters" / (model + ".glb"));
    }
    std::erase_if(clips, [](const art::Clip& clip) { return clip.name != "Idle" && clip.name != "Victory"; });
    art::WriteFighter(who, clips, 1.15f, content / "models/portraits" / (std::string(name) + ".glb"));
}

int main(int argc, char** argv) try {
    const std::filesystem::path content = argc > 1 ? argv[1] : "content";
    Engine engine;
    Window window(engine, {.isOffscreen = true});
    const std::vector<std::string> wanted(argv + std::min(argc, 2), argv + argc);
    for (const Figure& figure : Figures)
        if (wanted.empty() || std::ranges::count(wanted, figure.name) > 0) MakeFigure(content, figure);
    if (!wanted.empty()) return 0;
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
