/*
 * Makes a folder with a fresh name inside a given place, and removes it with its contents when the
 * object ends.
 */
#include "base/TemporaryFolder.h"

#include <cstdlib>
#include <stdexcept>

namespace vorlan {

static std::filesystem::path Make(const std::filesystem::path& place) {
    // mkdtemp writes the name it chose over the X's, so the string must be changeable.
    std::string name = place / "vorlan.XXXXXX";
    if (!mkdtemp(name.data())) throw std::runtime_error("there can be no folder in " + place.string());
    return name;
}

TemporaryFolder::TemporaryFolder(const std::filesystem::path& place) : Path(Make(place)) {}

TemporaryFolder::~TemporaryFolder() {
    // A destructor must not throw, so a folder that can't be removed stays.
    std::error_code ignored;
    std::filesystem::remove_all(Path, ignored);
}

}  // namespace vorlan
