#pragma once

#include <filesystem>

namespace vorlan {

// A new folder of nobody else's, which is gone at the end.
class TemporaryFolder {
public:
    explicit TemporaryFolder(const std::filesystem::path& place = std::filesystem::temp_directory_path());
    ~TemporaryFolder();
    TemporaryFolder(const TemporaryFolder&) = delete;
    TemporaryFolder& operator=(const TemporaryFolder&) = delete;

    const std::filesystem::path Path;
};

}  // namespace vorlan
