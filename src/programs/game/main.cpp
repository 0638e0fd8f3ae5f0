/*
 * Starts the game from its command line and runs it to its end. The options are read and checked
 * first, then they fill the match request and set up engine, platform, services and window, in
 * this order. After that a recorded match, an arena or the splash screen is opened, and one of
 * three loops steps the engine: for the gallery, for a number of frames, or until somebody quits.
 * Whatever throws on the way ends in one place, which logs it and returns 1.
 */
#include "app/AssetBundleManager.h"
#include "app/EngineDB.h"
#include "base/CommandLine.h"
#include "base/Log.h"
#include "engine/drawing/MainLoop.h"
#include "engine/drawing/Renderer.h"
#include "engine/drawing/Window.h"
#include "engine/objects/Engine.h"
#include "engine/objects/SceneLoad.h"
#include "engine/platform/Platform.h"
#include "engine/sound/Sound.h"
#include "match/flow/GameManager.h"
#include "match/flow/LocalMatch.h"
#include "match/flow/MatchRecorder.h"
#include "match/flow/RecordedMatch.h"
#include "menu/notices/ScheduledNotifications.h"
#include "player/ads/AdvertisementManager.h"
#include "programs/game/Gallery.h"
#include "programs/game/Services.h"
#include "programs/game/Start.h"
#include "programs/game/Steering.h"

#include <chrono>
#include <cstdio>
#include <optional>
#include <sstream>
#include <stdexcept>
#include <string>
#include <thread>

using namespace vorlan;

// Handed to CommandLine in ReadOptions, where each option named here also has its reader; a new
// one needs both. Some work only together: --controller counts with --steered, --screenshot and
// --film with --frames.
static constexpr const char* Help = R"(Opens the menu, or an arena and lets you fight.

  --arena NAME        ruin, shrine, fang or lake, at once
  --fighter NAME      Spartacus, Thor, WukongJunior and so on, as in content/fighters; none leaves it to bots
  --against A,B,C     who else fights there; three of them at most
  --bots DIFFICULTY   easy, normal, skilled or hard
  --mode NAME         lives, time, survival or tutorial
  --teams N           deals the fighters to N teams in turn; without it each fights alone
  --debug NAME        shows the body and the state of this fighter in an arena, and logs what he does
  --record FILE       keeps the match that is played, and the next ones in FILE-2 and so on
  --replay FILE       shows a match that was kept
  --size WIDTHxHEIGHT of the window, in place of the whole screen. F11 changes between the two
  --notch PIXELS      keeps clear of so many at the left, as on phones
  --platform NAME     behaves as on Android, iOS, Windows or Linux
  --server ADDRESS    plays with everybody who uses this server, at the address that it has printed
  --data FOLDER       keeps everything there instead of where this system wants it
  --download          gets the content from the server although it lies beside the program
  --steered           does what the standard input says, as tools/journey writes it; without a display
  --controller        has a game controller, and does with it what can be done with it
  --no-tutorial NAME  has the lessons and the first questions behind him, and is called so
  --development       shows what only developers need
  --videos            has rewarded videos, with a panel in place of each
  --offscreen         draws without a display, as fast as it can
  --frames N          ends after so many frames and tells how many a second there were
  --screenshot FILE   saves the last frame as PNG
  --film FOLDER       saves every sixth of these frames
  --gallery FOLDER    lets bots fight and saves pictures of ten moments, on the ruin if no arena is named
)";

// An empty text or a 0 means that the option was not given, and main chooses its way by that.
struct Options {
    // `against` names four although three fight beside a player, because his own fighter is passed
    // over in AskForMatch.
    std::string arena, fighter = "Spartacus", against = "Spartacus,Thor,Anubis,Cupid", bots = "normal", mode = "lives",
                       debug, screenshot, film, gallery, platform, data, server, player, record, replay;
    bool isOffscreen = false, isSteered = false, isDownloading = false, hasController = false, isDevelopment = false,
         isInWindow = false;
    int frames = 0, teams = 0, width = 1280, height = 720, notch = 0;
};

// For "1280x720" the x is found at 4, so the width is read from "1280" and the height from what
// follows at 5. Giving a size also means a window in place of the whole screen.
static void ReadSize(std::string_view text, Options& options) {
    const size_t by = text.find('x');
    if (by == text.npos) throw std::invalid_argument("--size is written like 1280x720");
    options.width = CommandLine::ReadNumber("--size", text.substr(0, by), 1, 16384);
    options.height = CommandLine::ReadNumber("--size", text.substr(by + 1), 1, 16384);
    options.isInWindow = true;
}

static std::string ReadPlatform(std::string_view name) {
    // The name has to match to the letter; "ios" is refused.
    for (const char* known : {"Android", "iOS", "Windows", "Linux"})
        if (name == known) return known;
    throw std::invalid_argument("--platform is Android, iOS, Windows or Linux");
}

static std::string ReadServer(std::string_view address) {
    // Looks at the beginning alone; whether a server answers there shows later.
    const bool isAddress = address.starts_with("https://") || address.starts_with("http://");
    if (!isAddress)
        throw std::invalid_argument("--server is an address like https://host:port/, as the server prints it");
    return std::string(address);
}

static Options ReadOptions(int argc, char** argv) {
    Options options;
    CommandLine line(Help);
    line.Text("--arena", options.arena);
    line.Text("--fighter", options.fighter);
    line.Text("--against", options.against);
    line.Text("--bots", options.bots);
    line.Text("--mode", options.mode);
    line.Number("--teams", options.teams);
    line.Text("--debug", options.debug);
    line.Text("--record", options.record);
    line.Text("--replay", options.replay);
    // The lambdas hold `options` by reference and write into it, so it has to outlive `line`.
    line.Value("--size", [&](std::string_view text) { ReadSize(text, options); });
    line.Number("--notch", options.notch);
    line.Value("--platform", [&](std::string_view text) { options.platform = ReadPlatform(text); });
    line.Value("--server", [&](std::string_view text) { options.server = ReadServer(text); });
    line.Text("--data", options.data);
    line.Flag("--download", options.isDownloading);
    line.Flag("--steered", options.isSteered);
    line.Flag("--controller", options.hasController);
    line.Text("--no-tutorial", options.player);
    line.Flag("--development", options.isDevelopment);
    // Goes straight into the manager's own switch and not through Options.
    line.Flag("--videos", AdvertisementManager::IsTest);
    line.Flag("--offscreen", options.isOffscreen);
    line.Number("--frames", options.frames);
    line.Text("--screenshot", options.screenshot);
    line.Text("--film", options.film);
    line.Text("--gallery", options.gallery);
    line.Read(argc, argv);
    // Has to come after Read. Without an arena main would open the splash screen, where no match
    // runs that the gallery could take pictures of.
    if (!options.gallery.empty() && options.arena.empty()) options.arena = "ruin";
    return options;
}

// Fills the request even when the menu opens. The arena falls back to the ruin here, but that
// opens nothing, since main looks at the option itself.
static void AskForMatch(const Options& options) {
    sim::MatchRequest& request = LocalMatch::Request;
    request.Arena = options.arena.empty() ? "ruin" : options.arena;
    request.Difficulty = options.bots;
    request.Mode = options.mode;
    request.Teams = options.teams;
    request.Debug = options.debug;
    request.Bots.clear();
    const bool isPlayed = options.fighter != "none";
    std::istringstream names(options.against);
    // With Spartacus as fighter the usual list leaves Thor, Anubis and Cupid. With "none" nobody
    // is passed over and all four come in. The limit of three keeps a place for the player, so
    // there are four fighters at most.
    for (std::string name; std::getline(names, name, ',');)
        if (name != options.fighter && request.Bots.size() < (isPlayed ? 3u : 4u)) request.Bots.push_back(name);
    request.Players.clear();
    // In a gallery nobody plays, so the chosen fighter joins the bots.
    if (isPlayed) (options.gallery.empty() ? request.Players : request.Bots).push_back(options.fighter);
}

// The arena would say so only in the log, and stay empty.
static void CheckMatch() {
    EngineDB::Init();
    // Called ahead of the arena so that an error thrown here reaches main and ends the program
    // with 1.
    sim::PrepareMatch(LocalMatch::Request);
}

// Returns the arena of the match.
static std::string TakeRecordedMatch(const std::filesystem::path& file) {
    // The match names its own scene through its map, so --arena is not asked when a match is
    // replayed.
    LocalMatch::Recorded = LoadMatch(file);
    return LocalMatch::Recorded->RuntimeConfig.Map->Scene;
}

static void Save(const Window& window, const std::filesystem::path& picture) {
    // Throws, so that a run whose picture is missing doesn't end as if all had gone well.
    if (!window.SavePicture(picture)) throw std::runtime_error("can't write " + picture.string());
}

static void DrawGallery(Engine& engine, Window& window, const std::string& folder) {
    std::filesystem::create_directories(folder);
    Gallery gallery;
    // 60 * 60 * 8 are 28800 frames of a sixtieth second, eight minutes of the game's time. If some
    // moment has not come by then, the gallery stays incomplete and no error is raised.
    for (int frame = 0; frame < 60 * 60 * 8 && !gallery.IsComplete() && !engine.IsQuitting(); ++frame) {
        engine.Step(1 / 60.0f);
        // CurrentFrame is dereferenced, so it is asked for only while the simulation runs.
        if (GameManager::SimRunning())
            for (const std::string& moment : gallery.Take(*GameManager::CurrentFrame()))
                Save(window, std::filesystem::path(folder) / (moment + ".png"));
        window.Present();
    }
}

static void DrawFrames(Engine& engine, Window& window, const Options& options) {
    if (!options.film.empty()) std::filesystem::create_directories(options.film);
    // Frames are timed from here and not from the one before, so rounding doesn't add up: frame 1
    // is due after 16 ms, frame 2 after 33 and frame 60 after 1000.
    const auto start = std::chrono::steady_clock::now();
    int frame = 0;
    while (frame < options.frames && !engine.IsQuitting()) {
        // Counted before the step, so frames go from 1 to `options.frames`. Sixty of them give ten
        // pictures of a film, from 00006.png to 00060.png. If the engine quits early, the last
        // frame is not reached and no screenshot is saved.
        ++frame;
        engine.Step(1 / 60.0f);
        if (frame == options.frames && !options.screenshot.empty()) Save(window, options.screenshot);
        if (frame % 6 == 0 && !options.film.empty()) {
            char name[32];
            std::snprintf(name, sizeof(name), "%05d.png", frame);
            Save(window, std::filesystem::path(options.film) / name);
        }
        window.Present();
        // Whoever looks at a window lives by the clock, and what is read beside the game needs its time.
        if (!options.isOffscreen) std::this_thread::sleep_until(start + std::chrono::milliseconds(frame * 1000 / 60));
    }
    // Includes the time slept, so in a window this tells about 60 at best; the real speed shows
    // with --offscreen.
    const std::chrono::duration<double> time = std::chrono::steady_clock::now() - start;
    std::printf("%.1f frames a second\n", frame / time.count());
}

// The try spans the whole function, so bad options are caught as well. Engine, window and renderer
// are already destroyed when the handler logs the error.
int main(int argc, char** argv) try {
    const Options options = ReadOptions(argc, argv);
    AskForMatch(options);
    // Steering and the gallery imply it. DrawFrames asks the option itself, so a steered run with
    // --frames still keeps to the clock.
    const bool isOffscreen = options.isOffscreen || options.isSteered || !options.gallery.empty();
    Engine engine;
    // The window is made from the engine further down, so size and notch have to stand before
    // that.
    engine.screen.width = options.width;
    engine.screen.height = options.height;
    engine.screen.insets.left = options.notch;
    Platform& platform = Platform::Current();
    platform.isDevelopmentBuild = options.isDevelopment;
    if (!options.platform.empty()) platform.Imitate(options.platform);
    // Pictures look the same every time, whatever a player has set.
    if (!isOffscreen || !options.data.empty()) OpenData(options.data);
    // Three things speak against the whole screen, and one is enough: no display, a given size, or
    // a device that prefers a window.
    engine.screen.isFullScreen = !isOffscreen && !options.isInWindow && !Devices::PrefersWindow();
    if (!options.player.empty()) SkipFirstSteps(options.player);
    UseServices(options.server);
    // A steered run has no display, yet it runs at 60 frames a second and so is counted here with
    // those in a window.
    engine.assets.worksBeside = !isOffscreen || options.isSteered;
    if (!isOffscreen) Sound::Current().UseSoundCard();
    ScheduledNotifications::HasDesktop = !isOffscreen;
    AssetBundleManager::forceDownloadAssetsFromRemote = options.isDownloading;
    AssetBundleManager::server = options.server;
    Window window(engine, {.isOffscreen = isOffscreen, .icon = platform.contentFolder / "icon.png"});
    // Declared after engine and window, so it is destroyed before both. Steering gets the optional
    // itself and can fill it later, which is why it has to live as long as the loops below.
    std::optional<Renderer> renderer;
    if (!options.isSteered) renderer.emplace(engine);
    // Before any scene is opened, so that the first match is kept too.
    if (!options.record.empty()) MatchRecorder::KeepIn(options.record);
    // The first that is given wins: a recorded match, then an arena, then the menu by way of the
    // splash screen.
    if (!options.replay.empty()) {
        GoTo(TakeRecordedMatch(options.replay));
    } else if (!options.arena.empty()) {
        CheckMatch();
        GoTo(options.arena);
    } else {
        GoToSplash();
    }
    if (options.isSteered) {
        platform.targetFrameRate = 60;
        if (options.hasController) Hands::TakeController();
        Steering::Begin(engine, window, renderer);
    }

    // The gallery goes before --frames, which then has no say; it ends by itself when complete.
    if (!options.gallery.empty()) DrawGallery(engine, window, options.gallery);
    else if (options.frames > 0) DrawFrames(engine, window, options);
    else RunUntilQuit(engine, window);
    engine.Quit();  // also when its frames are over
    // The exit code is a part of the engine, so it is read while the engine still lives. What the
    // game has set there becomes the result of the program.
    return engine.Part<ExitCode>().Value;
} catch (const std::exception& error) {
    LogError("{0}", error.what());
    return 1;
}
