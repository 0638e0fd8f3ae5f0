#pragma once

#include <filesystem>
#include <string>

struct SDL_Window;

namespace vorlan {

class Engine;

// What the game is seen in, with its OpenGL context. Offscreen it needs no display.
class Window {
public:
    struct Options {
        std::string title = "Vorlan";
        bool isOffscreen = false;
        bool usesGles = false;       // what phones have
        std::filesystem::path icon;  // a picture that desktops show for it
    };
    Window(Engine& engine, const Options& options);  // as large as the engine's screen; throws when there is no display
    ~Window();
    Window(const Window&) = delete;
    Window& operator=(const Window&) = delete;

    void Present();  // shows what was drawn, and follows the engine's screen if that was changed
    bool SavePicture(const std::filesystem::path& png) const;  // of what was drawn and not yet presented

private:
    void FollowMode();
    void ShowIcon(const std::filesystem::path& file);

    Engine& engine;
    SDL_Window* window = nullptr;
    void* context = nullptr;
    bool isFullScreen = false;
    bool wasMaximized = false;  // before it took the whole screen
};

// Whether the current one stands on a screen. The player may have minimised it, and the game goes on.
bool IsWindowSeen();

}  // namespace vorlan
