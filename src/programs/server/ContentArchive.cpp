#include "programs/server/ContentArchive.h"

#include "base/Files.h"

#include <boost/json.hpp>

namespace vorlan {

static constexpr const char* GameVersion = "1.0.0";  // that the content is for, as the game's Platform has it

ContentArchive::ContentArchive() : name("StandaloneLinux64.zip") {
    const std::filesystem::path file = std::filesystem::read_symlink("/proc/self/exe").parent_path() / name;
    std::optional<std::string> bytes = ReadTextFile(file);
    if (!bytes) return;
    archive = std::make_shared<const std::string>(std::move(*bytes));
    revision = std::atoi(ReadTextFile(file.parent_path() / "content/revision.txt").value_or("0").c_str());
}

std::string ContentArchive::Configuration() const {
    if (!archive) return "";
    boost::json::array environments;
    for (const char* environment : {"Development", "Production"}) {
        environments.push_back({{"Env", environment}, {"Path", std::string(Path) + "{0}/{1}/{2}/{3}"},
            {"Revisions", {{{"Version", GameVersion}, {"RevisionNumber", revision}}}}});
    }
    return serialize(boost::json::object{{"Config", environments}});
}

HttpAnswer ContentArchive::Answer(const HttpRequest& request) const {
    const bool isKnown = archive && request.Path.ends_with("/" + name);
    return isKnown ? HttpAnswer{200, "", "application/zip", archive} : HttpAnswer{404, "", "text/plain"};
}

}  // namespace vorlan
