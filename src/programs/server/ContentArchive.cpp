/*
 * Serves one zip file from the program's own folder over HTTP and describes it in a JSON
 * configuration. The constructor opens the file, and the first matching request reads it into
 * memory, which later answers share.
 */
#include "programs/server/ContentArchive.h"

#include "base/Files.h"

#include <boost/json.hpp>

namespace vorlan {

static constexpr const char* GameVersion = "1.0.0";  // that the content is for, as the game's Platform has it

ContentArchive::ContentArchive() : name("StandaloneLinux64.zip") {
    // Found through the running program, so the working folder doesn't matter.
    const std::filesystem::path folder = std::filesystem::read_symlink("/proc/self/exe").parent_path();
    file.open(folder / name, std::ios::binary);
    // A missing or unreadable number gives revision 0.
    revision = std::atoi(ReadTextFile(folder / "content/revision.txt").value_or("0").c_str());
}

std::string ContentArchive::Configuration() const {
    if (!file.is_open()) return "";
    boost::json::array environments;
    for (const char* environment : {"Development", "Production"}) {
        environments.push_back({{"Env", environment}, {"Path", std::string(Path) + "{0}/{1}/{2}/{3}"},
            {"Revisions", {{{"Version", GameVersion}, {"RevisionNumber", revision}}}}});
    }
    return serialize(boost::json::object{{"Config", environments}});
}

HttpAnswer ContentArchive::Answer(const HttpRequest& request) {
    if (!file.is_open() || !request.Path.ends_with("/" + name)) return {404, "", "text/plain"};
    // Requests that come at once wait here for a single read, and none sees a half-filled archive.
    std::call_once(isRead, [this] {
        std::string bytes(size_t(file.seekg(0, std::ios::end).tellg()), '\0');
        file.seekg(0).read(bytes.data(), std::streamsize(bytes.size()));
        archive = std::make_shared<const std::string>(std::move(bytes));
    });
    return {200, "", "application/zip", archive};
}

}  // namespace vorlan
