// Makes the models, skies and sounds that ship with the game, by recipe: art CONTENT_FOLDER. An artist may replace each of them.
#include "engine/drawing/Window.h"
#include "engine/objects/Engine.h"
#include "programs/art/Arenas.h"
#include "programs/art/Sky.h"
#include "programs/art/Sounds.h"
#include "programs/art/WriteModel.h"

#include <algorithm>
#include <cstdio>

using namespace vorlan;

static std::string Lower(std::string text) {
    std::transform(text.begin(), text.end(), text.begin(), [](char c) { return char(std::tolower(c)); });
    return text;
}

int main(int argc, char** argv) try {
    const std::filesystem::path content = argc > 1 ? argv[1] : "content";
    Engine engine;
    Window window(engine, {.isOffscreen = true});
    for (int who = 0; who < art::FighterCount; ++who) {
        const std::string name = Lower(art::GetFighter(who).name);
        std::vector<art::Clip> clips = art::MakeClips(who, content / "fighters");
        art::WriteFighter(who, clips, .66f, content / "models/fighters" / (name + ".glb"));
        std::erase_if(clips, [](const art::Clip& clip) { return clip.name != "Idle" && clip.name != "Victory"; });
        art::WriteFighter(who, clips, 1.15f, content / "models/portraits" / (name + ".glb"));
    }
    for (int i = 0; i < art::ArenaCount; ++i) {
        const art::Arena& arena = art::GetArena(i);
        art::WriteScenery(arena.parts, arena.palette, content / "models/arenas" / (std::string(arena.name) + ".glb"));
        art::PaintSky(arena.sky, content / "models/arenas" / (std::string(arena.name) + "_sky.jpg"));
    }
    art::MakeSounds(content / "sounds");
    art::MakeMusic(content / "music");
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
