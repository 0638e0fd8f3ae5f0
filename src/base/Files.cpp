/*
 * Reads whole files into memory and replaces files by way of a second one beside them. WriteFile
 * writes the new content under another name, brings it to the disk and then renames it, and a
 * failure at one of these steps returns false with the old file still in place.
 */
#include "base/Files.h"

#include <fcntl.h>
#include <unistd.h>

#include <fstream>
#include <stdexcept>

namespace vorlan {

template <class Content>
static std::optional<Content> Read(const std::filesystem::path& path) {
    // Opened at its end, so that tellg gives the size.
    std::ifstream file(path, std::ios::binary | std::ios::ate);
    if (!file || std::filesystem::is_directory(path)) return std::nullopt;
    Content content;
    content.resize(size_t(file.tellg()));
    file.seekg(0);
    // An empty file succeeds with empty content. A file that gives fewer bytes than its size said
    // counts as unreadable.
    if (!file.read(reinterpret_cast<char*>(content.data()), std::streamsize(content.size()))) return std::nullopt;
    return content;
}

std::optional<std::string> ReadTextFile(const std::filesystem::path& path) { return Read<std::string>(path); }

std::optional<std::vector<uint8_t>> ReadBinaryFile(const std::filesystem::path& path) {
    return Read<std::vector<uint8_t>>(path);
}

std::optional<std::string> ReadTextFileIfThere(const std::filesystem::path& path) {
    auto text = ReadTextFile(path);
    std::error_code error;
    // Looks at a link itself and not at its target, so a link that leads nowhere throws instead of
    // passing for a missing file. The same goes for a path whose state can't be found out.
    if (!text && symlink_status(path, error).type() != std::filesystem::file_type::not_found)
        throw std::runtime_error(path.string() + " is there, but can't be read");
    return text;
}

// Otherwise the new name may reach the disk before what it stands for, and a power cut leaves an empty file.
static bool PutOnDisk(const std::filesystem::path& path) {
    const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    // When open has failed, the file is -1 and fsync fails as well, so one result covers both.
    const bool isDone = fsync(file) == 0;
    close(file);
    return isDone;
}

bool WriteFile(const std::filesystem::path& path, std::span<const uint8_t> bytes) {
    std::error_code error;
    // The error isn't looked at here, because without the directory the stream below fails anyway.
    if (path.has_parent_path()) std::filesystem::create_directories(path.parent_path(), error);
    // Stands in the same directory, "a.json.new" for "a.json", since a rename can't cross file
    // systems.
    auto unfinished = path;
    unfinished += ".new";
    {
        std::ofstream file(unfinished, std::ios::binary | std::ios::trunc);
        file.write(reinterpret_cast<const char*>(bytes.data()), std::streamsize(bytes.size()));
        // Closed by hand because the destructor would hide a failure of the last write, such as on
        // a full disk.
        file.close();
        if (!file) return false;
    }
    if (!PutOnDisk(unfinished)) return false;
    std::filesystem::rename(unfinished, path, error);
    return !error;
}

bool WriteFile(const std::filesystem::path& path, std::string_view text) {
    return WriteFile(path, std::span(reinterpret_cast<const uint8_t*>(text.data()), text.size()));
}

}  // namespace vorlan
