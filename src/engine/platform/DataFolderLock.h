#pragma once

#include <boost/interprocess/sync/file_lock.hpp>

#include <filesystem>

namespace vorlan {

// Keeps a folder for this process alone, so that two games don't overwrite each other's settings. It is free again when
// the process ends, however that happens.
class DataFolderLock {
public:
    // Throws when another game has it, or it can't be written.
    explicit DataFolderLock(const std::filesystem::path& folder);

private:
    boost::interprocess::file_lock lock;
};

}  // namespace vorlan
