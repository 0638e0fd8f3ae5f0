/*
 * Opens the SDL window with its OpenGL context, shows each finished frame and can write one to a
 * PNG file. The engine's screen holds the wanted size and mode: Present swaps the buffers, then
 * brings the window in line with them. Only a change of mode works the other way and writes the
 * window's size back to the engine.
 */
#include "engine/drawing/Window.h"

#include "base/Files.h"
#include "base/Log.h"
#include "engine/drawing/Gl.h"
#include "engine/objects/Engine.h"
#include "engine/pictures/Texture.h"

#include <SDL.h>
#include <stb_image_write.h>

#include <fstream>
#include <stdexcept>
#include <string_view>
#include <vector>

namespace vorlan {

Window::Window(Engine& engine, const Options& options) : engine(engine) {
    // SDL picks its driver when video starts, so the hint has to come first.
    if (options.isOffscreen) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO | SDL_INIT_GAMECONTROLLER) != 0) throw std::runtime_error(SDL_GetError());
    // SDL would rather play on unseen than fail.
    const std::string_view driver = SDL_GetCurrentVideoDriver();
    const bool isUnseen = driver == "offscreen" || driver == "dummy";
    // Whoever names a driver in the environment may have an unseen one.
    if (isUnseen && !options.isOffscreen && !SDL_getenv("SDL_VIDEODRIVER")) throw std::runtime_error("no display");
    // These count only for windows and contexts made afterwards.
    SDL_GL_SetAttribute(
        SDL_GL_CONTEXT_PROFILE_MASK, options.usesGles ? SDL_GL_CONTEXT_PROFILE_ES : SDL_GL_CONTEXT_PROFILE_CORE);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, options.usesGles ? 0 : 3);
    window = SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
        engine.screen.width, engine.screen.height, SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE);
    if (window) FollowMode();
    context = window ? SDL_GL_CreateContext(window) : nullptr;
    if (!context) {
        // Taken before the window is destroyed, since later SDL calls may replace the text. A
        // constructor that throws gets no destructor call, so the window is destroyed here.
        std::string reason = SDL_GetError();
        if (window) SDL_DestroyWindow(window);
        throw std::runtime_error("no window with OpenGL 3.3: " + reason);
    }
    if (!options.icon.empty()) ShowIcon(options.icon);
    SDL_GL_SetSwapInterval(options.isOffscreen ? 0 : 1);
    SDL_StopTextInput();  // until somebody types
    Texture::AreSeen = !options.isOffscreen;
}

Window::~Window() {
    SDL_GL_DeleteContext(context);
    SDL_DestroyWindow(window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO | SDL_INIT_GAMECONTROLLER);
}

// Without one it can be played all the same.
void Window::ShowIcon(const std::filesystem::path& file) try {
    const std::unique_ptr<Texture> picture = DecodeTexture(ReadBinaryFile(file).value());
    // The surface only borrows the pixels, so `picture` has to outlive it.
    SDL_Surface* icon = SDL_CreateRGBSurfaceWithFormatFrom(
        picture->Pixels().data(), picture->width, picture->height, 32, picture->width * 4, SDL_PIXELFORMAT_RGBA32);
    SDL_SetWindowIcon(window, icon);
    SDL_FreeSurface(icon);
} catch (const std::exception& error) { LogError("The window has no icon: {0}: {1}", file.string(), error.what()); }

void Window::FollowMode() {
    if (isFullScreen == engine.screen.isFullScreen) return;
    isFullScreen = engine.screen.isFullScreen;
    // Asked before the switch, as the flag may not survive it.
    if (isFullScreen) wasMaximized = (SDL_GetWindowFlags(window) & SDL_WINDOW_MAXIMIZED) != 0;
    SDL_SetWindowFullscreen(window, isFullScreen ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
    if (!isFullScreen && wasMaximized) SDL_MaximizeWindow(window);
    // The desktop decides how large a full screen is. With its size taken over here, Present finds
    // nothing to correct after a switch.
    SDL_GetWindowSize(window, &engine.screen.width, &engine.screen.height);
}

void Window::Present() {
    SDL_GL_SwapWindow(window);
    FollowMode();
    int width = 0, height = 0;
    SDL_GetWindowSize(window, &width, &height);
    if (!isFullScreen && (width != engine.screen.width || height != engine.screen.height))
        SDL_SetWindowSize(window, engine.screen.width, engine.screen.height);
}

bool IsWindowSeen() {
    return (SDL_GetWindowFlags(SDL_GL_GetCurrentWindow()) & (SDL_WINDOW_MINIMIZED | SDL_WINDOW_HIDDEN)) == 0;
}

bool Window::SavePicture(const std::filesystem::path& png) const {
    const int width = engine.screen.width, height = engine.screen.height;
    std::vector<uint8_t> pixels(size_t(width) * size_t(height) * 4);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    // Drawing leaves any alpha behind; the saved picture is to be opaque.
    for (size_t i = 3; i < pixels.size(); i += 4) pixels[i] = 255;
    // OpenGL gives the lowest row first, PNG wants the highest.
    stbi_flip_vertically_on_write(1);
    std::ofstream file(png, std::ios::binary);  // the library wouldn't notice a full disk
    const auto write = +[](void* to, void* bytes, int count) {
        static_cast<std::ofstream*>(to)->write(static_cast<const char*>(bytes), count);
    };
    stbi_write_png_to_func(write, &file, width, height, 4, pixels.data(), width * 4);
    // A stream stays failed after its first error, so this also tells of a file that didn't open.
    return bool(file.flush());
}

}  // namespace vorlan
