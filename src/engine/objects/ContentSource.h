#pragma once

#include <filesystem>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace vorlan {

// Where content files come from: a folder with all below it, or a bundle, which is one file that holds as much.
class ContentSource {
public:
    virtual ~ContentSource() = default;
    virtual std::vector<std::string> Files() const = 0;  // by their paths inside, "ui/Card.template.json", sorted
    virtual std::optional<std::string> Read(const std::string& file) const = 0;  // on any thread
};

// Part of the engine. Content that is newer than the program may have fields that it doesn't know; elsewhere they are
// misspelt, and refused.
struct ContentAge {
    bool MayBeNewer = false;
};

std::unique_ptr<ContentSource> OpenContent(const std::filesystem::path& path);  // throws with the reason

// A bundle is a zip archive, so that any tool opens it. Its files are neither packed tighter nor dated: the same files
// give the same bytes. Throws with the reason when it can't be written.
struct BundledFile {
    std::string path;
    std::string bytes;
};
void WriteBundle(const std::filesystem::path& bundle, const std::vector<BundledFile>& files);

}  // namespace vorlan
