#pragma once

#include "net/HttpServer.h"

#include <fstream>
#include <memory>
#include <mutex>
#include <string>

namespace vorlan {

// The game's content for players who download it, from an archive beside this program.
class ContentArchive {
public:
    static constexpr const char* Path = "/content/";

    ContentArchive();

    // What the game is told about it, or an empty text without an archive.
    std::string Configuration() const;
    HttpAnswer Answer(const HttpRequest& request);

private:
    std::string name;
    std::ifstream file;  // opened at the start, and read when the first player asks for it
    std::once_flag isRead;
    std::shared_ptr<const std::string> archive;
    int32_t revision = 0;  // the same as of the content beside the program, so that all players of it meet
};

}  // namespace vorlan
