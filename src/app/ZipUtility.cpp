/*
 * Unpacks a zip archive held in memory, spread over frames so that a large one doesn't stall the
 * game. OpenArchive turns the bytes into a libzip handle, PlaceOf settles each entry's target, and
 * the routine writes one slice, then waits for the next frame. Failures are thrown.
 */
#include "app/ZipUtility.h"

#include "base/Log.h"

#include <zip.h>

#include <algorithm>
#include <fstream>
#include <memory>
#include <stdexcept>
#include <vector>

namespace vorlan::ZipUtility {
namespace {

using Archive = std::unique_ptr<zip_t, decltype(&zip_discard)>;
using Entry = std::unique_ptr<zip_file_t, decltype(&zip_fclose)>;

}  // namespace

// The archive reads from the given bytes without copying them, so they must outlive it. The
// routine holds them as a parameter by value, which lives as long as the routine does.
static Archive OpenArchive(const std::string& bytes) {
    zip_error_t error;
    zip_error_init(&error);
    zip_source_t* source = zip_source_buffer_create(bytes.data(), bytes.size(), 0, &error);
    zip_t* archive = source ? zip_open_from_source(source, ZIP_RDONLY, &error) : nullptr;
    // An opened archive takes over the source; after a failed opening it still has to be freed
    // here.
    if (source && !archive) zip_source_free(source);
    const std::string reason = zip_error_strerror(&error);
    zip_error_fini(&error);
    if (!archive) throw std::runtime_error(reason);
    return Archive(archive, &zip_discard);
}

// Where an entry goes, or nothing for one that points out of the folder.
static std::filesystem::path PlaceOf(std::string name, const std::filesystem::path& folder) {
    std::ranges::replace(name, '\\', '/');
    // Normalising first lets "a/../b.txt" through as "b.txt", while "a/../../b.txt" becomes
    // "../b.txt" and is refused.
    const std::filesystem::path inside = std::filesystem::path(name).lexically_normal();
    const bool isInside = !inside.empty() && inside.is_relative() && *inside.begin() != "..";
    return isInside ? folder / inside : std::filesystem::path();
}

Routine ExtractZipFile(std::string bytes, std::filesystem::path folder, size_t bytesPerFrame) {
    std::filesystem::create_directories(folder);
    const Archive archive = OpenArchive(bytes);
    std::vector<char> slice(bytesPerFrame);
    for (zip_int64_t i = 0; i < zip_get_num_entries(archive.get(), 0); ++i) {
        zip_stat_t entry;
        if (zip_stat_index(archive.get(), zip_uint64_t(i), 0, &entry) != 0) throw std::runtime_error("damaged archive");
        const std::filesystem::path place = PlaceOf(entry.name, folder);
        if (place.empty()) {
            LogWarning("The archive's entry {0} points out of its folder and is left out", entry.name);
            continue;
        }
        // A path that ends in a slash names a folder, so there is nothing to write.
        if (!place.has_filename()) {
            std::filesystem::create_directories(place);
            continue;
        }
        std::filesystem::create_directories(place.parent_path());
        std::ofstream file(place, std::ios::binary | std::ios::trunc);
        const Entry opened(zip_fopen_index(archive.get(), zip_uint64_t(i), 0), &zip_fclose);
        if (!opened) throw std::runtime_error(zip_strerror(archive.get()));
        for (zip_uint64_t left = entry.size; left > 0;) {
            const zip_int64_t read = zip_fread(opened.get(), slice.data(), std::min<zip_uint64_t>(slice.size(), left));
            if (read <= 0) throw std::runtime_error(Format("{0} is damaged", {entry.name}));
            // Flushing every slice brings a full disk to light here, before the data is counted as
            // written.
            if (!file.write(slice.data(), read).flush())
                throw std::runtime_error(Format("{0} can't be written", {place.string()}));
            left -= zip_uint64_t(read);
            co_await NextFrame();
        }
        // One more read has to find the end. Further bytes mean a wrong size, and a negative
        // result an error such as a failed checksum, which libzip reports at the end of the data.
        if (zip_fread(opened.get(), slice.data(), 1) != 0)
            throw std::runtime_error(Format("{0} is damaged", {entry.name}));
    }
}

}  // namespace vorlan::ZipUtility
