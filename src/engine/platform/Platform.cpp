/*
 * Answers questions about the device through SDL and getifaddrs, and wraps the clipboard and the
 * opening of addresses. The constructor takes name, folders and language from SDL, and where SDL
 * has no folder or language to give, the fields keep their defaults. The clipboard functions
 * depend on SDL's video part and fall back on a text of the process's own.
 */
#include "engine/platform/Platform.h"

#include "engine/objects/Engine.h"

#include <SDL.h>
#include <ifaddrs.h>
#include <net/if.h>

#include <algorithm>

namespace vorlan {

Platform::Platform() {
    Imitate(SDL_GetPlatform());
    if (char* folder = SDL_GetBasePath()) {
        contentFolder = std::filesystem::path(folder) / "content";
        simulationPack = std::filesystem::path(folder) / "simulation.pack";
        SDL_free(folder);
    }
    // The list is in the user's order, so the first entry counts; one SDL_free releases all of it.
    if (SDL_Locale* locales = SDL_GetPreferredLocales()) {
        if (locales->language) language = locales->language;
        SDL_free(locales);
    }
}

void Platform::Imitate(std::string system) {
    name = std::move(system);
    isMobile = name == "Android" || name == "iOS";
}

Platform& Platform::Current() { return Engine::Current().Part<Platform>(); }

bool HasNetworkInterface() {
    ifaddrs* first = nullptr;
    if (getifaddrs(&first) != 0) return true;  // who knows
    bool isFound = false;
    // An interface has an entry for each of its addresses, and ifa_addr may be null.
    for (const ifaddrs* each = first; each; each = each->ifa_next) {
        const bool isUp = (each->ifa_flags & IFF_UP) && (each->ifa_flags & IFF_RUNNING);
        const int family = each->ifa_addr ? each->ifa_addr->sa_family : AF_UNSPEC;
        isFound |= isUp && !(each->ifa_flags & IFF_LOOPBACK) && (family == AF_INET || family == AF_INET6);
    }
    freeifaddrs(first);
    return isFound;
}

static std::string& OwnClipboard() {
    static std::string text;
    return text;
}

std::string ClipboardText() {
    if (!SDL_WasInit(SDL_INIT_VIDEO)) return OwnClipboard();
    char* text = SDL_GetClipboardText();
    std::string result = text;
    SDL_free(text);
    return result;
}

void SetClipboardText(const std::string& text) {
    OwnClipboard() = text;
    if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_SetClipboardText(text.c_str());
}

bool OpenUrl(const std::string& url) {
    constexpr std::string_view allowed[] = {"https://", "http://", "market://", "itms-apps://"};
    if (std::ranges::none_of(allowed, [&](std::string_view scheme) { return url.starts_with(scheme); })) return false;
    return SDL_OpenURL(url.c_str()) == 0;
}

}  // namespace vorlan
