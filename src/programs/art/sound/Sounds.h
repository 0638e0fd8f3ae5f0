#pragma once

#include <filesystem>

namespace vorlan::art::sound {

void MakeSounds(const std::filesystem::path& folder);
void MakeMusic(const std::filesystem::path& folder);
void MakeVoices(const std::filesystem::path& folder);    // what the fighters let out
void MakeWeapons(const std::filesystem::path& folder);   // and strike with, and their steps
void MakeTricks(const std::filesystem::path& folder);    // and what each does that nobody else can
void MakeNames(const std::filesystem::path& folder);     // as the announcer calls them
void MakeRarities(const std::filesystem::path& folder);  // of what comes out of a chest
void MakeHowl(const std::filesystem::path& folder);

}  // namespace vorlan::art::sound
