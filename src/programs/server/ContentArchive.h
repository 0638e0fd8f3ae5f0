#pragma once

#include "net/HttpServer.h"

#include <memory>
#include <string>

namespace vorlan {

// The game's content for players who download it, from an archive beside this program.
class ContentArchive {
public:
    static constexpr const char* Path = "/content/";

    ContentArchive();

    // What the game is told about it, or an empty text without an archive.
    std::string Configuration() const;
    HttpAnswer Answer(const HttpRequest& request) const;

private:
    std::string name;
    std::shared_ptr<const std::string> archive;  // none without the file
    int32_t revision = 0;  // the same as of the content beside the program, so that all players of it meet
};

}  // namespace vorlan
