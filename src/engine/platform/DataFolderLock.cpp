/*
 * Makes the folder if need be and holds a system lock on the file named lock in it as long as the
 * object lives.
 */
#include "engine/platform/DataFolderLock.h"

#include "base/Log.h"

#include <fstream>
#include <stdexcept>

namespace vorlan {

DataFolderLock::DataFolderLock(const std::filesystem::path& folder) {
    // Not looked at: a folder that couldn't be made shows when the file won't open.
    std::error_code error;
    std::filesystem::create_directories(folder, error);
    const std::filesystem::path file = folder / "lock";
    if (!std::ofstream(file, std::ios::app))  // there must be one to lock
        throw std::runtime_error(Format("Vorlan can't keep its settings in {0}.", {folder.string()}));
    lock = boost::interprocess::file_lock(file.c_str());
    if (!lock.try_lock())
        throw std::runtime_error(Format("Vorlan is running already, with its settings in {0}.", {folder.string()}));
}

}  // namespace vorlan
