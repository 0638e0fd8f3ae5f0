#pragma once

#include "net/Mail.h"
#include "services/rooms/Regions.h"

#include <cstdint>
#include <filesystem>
#include <map>
#include <string>
#include <thread>
#include <vector>

namespace vorlan {

struct ServerOptions {
    std::filesystem::path Data;  // everything that is kept lies in there
    std::filesystem::path Content = VORLAN_CONTENT;
    uint16_t Port = 7350;
    std::string Database;  // a PostgreSQL address; empty for a file in the data folder
    std::string Address;   // under which browsers find this server
    MailServer Mail;
    double NewAccounts = 200;
    double Requests = 500;
    int64_t DaysKept = 30;
    std::vector<CloudRegionCode> Regions{CloudRegionCode::eu};  // whose players meet here
    std::vector<RegionAddress> Elsewhere;                       // where those of others do
    int Workers = int(std::thread::hardware_concurrency());     // for them
    std::string FeedbackBoard;  // where reports of players are posted; holds a key, so it is a secret
    std::map<std::string, std::string> FeedbackLists;  // the ids of its lists by their names
    bool IsForTests = false;
    bool BeginsSeason = false;  // and ends
};

ServerOptions ReadServerOptions(int argc, char** argv);  // --help ends the program

}  // namespace vorlan
