/*
 * Offers content files by relative path, from a folder or from a zip archive, and writes such
 * archives. OpenContent chooses the kind by whether the path is a directory. Both kinds list their
 * files in sorted order. An archive that can't be opened or written throws, while a file that
 * can't be read from an archive comes back as an empty optional.
 */
#include "engine/objects/ContentSource.h"

#include "base/Files.h"

#include <zip.h>

#include <algorithm>
#include <map>
#include <mutex>
#include <stdexcept>

namespace vorlan {
namespace {

class ContentFolder : public ContentSource {
public:
    explicit ContentFolder(std::filesystem::path folder) : folder(std::move(folder)) {}

    std::vector<std::string> Files() const override {
        std::vector<std::string> files;
        // Directories are walked in no particular order, hence the sorting. The generic form has
        // forward slashes on every platform, like the names in an archive.
        for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
            if (entry.is_regular_file()) files.push_back(entry.path().lexically_relative(folder).generic_string());
        std::ranges::sort(files);
        return files;
    }
    // Models name the files beside them. Nobody reads the rest of the device that way.
    std::optional<std::string> Read(const std::string& file) const override {
        // Normalising first brings leading steps upwards to the front: "a/../../b" becomes "../b"
        // and is refused, while "models/../textures/x" becomes "textures/x" and is read.
        const std::filesystem::path path = std::filesystem::path(file).lexically_normal();
        if (path.empty() || path.is_absolute() || *path.begin() == "..") return {};
        return ReadTextFile(folder / path);
    }

private:
    std::filesystem::path folder;
};

using Archive = std::unique_ptr<zip_t, decltype(&zip_discard)>;

Archive OpenArchive(const std::filesystem::path& path, int flags) {
    int code = 0;
    Archive archive(zip_open(path.c_str(), flags, &code), &zip_discard);
    if (archive) return archive;
    zip_error_t error;
    zip_error_init_with_code(&error, code);
    // The text belongs to the error, so it is copied before zip_error_fini frees it.
    std::string reason = zip_error_strerror(&error);
    zip_error_fini(&error);
    throw std::runtime_error(reason);
}

class Bundle : public ContentSource {
public:
    explicit Bundle(const std::filesystem::path& path) : archive(OpenArchive(path, ZIP_RDONLY)) {
        for (zip_int64_t i = 0; i < zip_get_num_entries(archive.get(), 0); ++i) {
            zip_stat_t entry;
            // If a name occurs twice, the later entry replaces the earlier one.
            if (zip_stat_index(archive.get(), zip_uint64_t(i), 0, &entry) == 0) entries[entry.name] = entry;
        }
    }

    std::vector<std::string> Files() const override {
        std::vector<std::string> files;
        for (const auto& [name, entry] : entries) files.push_back(name);
        return files;
    }
    std::optional<std::string> Read(const std::string& file) const override {
        auto found = entries.find(file);
        if (found == entries.end()) return {};
        // One archive handle mustn't be used by two threads at once. The map needs no lock, as it
        // doesn't change after the constructor.
        const std::scoped_lock lock(mutex);
        zip_file_t* opened = zip_fopen_index(archive.get(), found->second.index, 0);
        if (!opened) return {};
        std::string bytes(found->second.size, '\0');
        // A failed or short read gives no result instead of part of a file.
        const bool isWhole = zip_fread(opened, bytes.data(), bytes.size()) == zip_int64_t(bytes.size());
        zip_fclose(opened);
        return isWhole ? std::optional(std::move(bytes)) : std::nullopt;
    }

private:
    Archive archive;
    mutable std::mutex mutex;  // of the archive
    std::map<std::string, zip_stat_t> entries;
};

}  // namespace

std::unique_ptr<ContentSource> OpenContent(const std::filesystem::path& path) {
    if (std::filesystem::is_directory(path)) return std::make_unique<ContentFolder>(path);
    return std::make_unique<Bundle>(path);
}

void WriteBundle(const std::filesystem::path& path, const std::vector<BundledFile>& files) {
    std::filesystem::create_directories(path.parent_path());
    Archive archive = OpenArchive(path, ZIP_CREATE | ZIP_TRUNCATE);
    auto check = [&](bool isGood) {
        if (!isGood) throw std::runtime_error(zip_strerror(archive.get()));
    };
    for (const BundledFile& file : files) {
        // The bytes aren't copied here but read by zip_close, so the caller's files must stay
        // unchanged until then.
        zip_source_t* bytes = zip_source_buffer(archive.get(), file.bytes.data(), file.bytes.size(), 0);
        check(bytes);
        const zip_int64_t index = zip_file_add(archive.get(), file.path.c_str(), bytes, ZIP_FL_ENC_UTF_8);
        // The archive takes over the source only when adding succeeds; otherwise it is still ours
        // to free.
        if (index < 0) zip_source_free(bytes);
        check(index >= 0);
        // Day 1 in the lowest five bits and month 1 above them make 33. With the same date on all
        // entries, the time of writing doesn't show in the bundle.
        constexpr uint16_t FirstDay = 1 << 5 | 1;  // of the archive's calendar
        check(zip_set_file_compression(archive.get(), zip_uint64_t(index), ZIP_CM_STORE, 0) == 0);
        check(zip_file_set_dostime(archive.get(), zip_uint64_t(index), 0, FirstDay, 0) == 0);
    }
    // This is where the file gets written. On failure the handle stays valid, so its error can be
    // read and the deleter discards it. On success it is already freed, and release keeps the
    // deleter from touching it again.
    check(zip_close(archive.get()) == 0);
    archive.release();
}

}  // namespace vorlan
