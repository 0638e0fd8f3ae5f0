#pragma once

#include <filesystem>
#include <string>

namespace vorlan {

// Takes the folder of the player's settings for this game alone and reads them. Without a name it is where this system
// wants it. Throws when another game has it.
void OpenData(const std::filesystem::path& folder);

// Somebody of this name has done the lessons and answered what a new player is asked.
void SkipFirstSteps(const std::string& name);

// Opens what is needed before there is any other content, and begins with the splash, which goes on to the menu.
void GoToSplash();

// Opens all content at once, for a scene that is tried alone.
void GoTo(const std::string& scene);

}  // namespace vorlan
