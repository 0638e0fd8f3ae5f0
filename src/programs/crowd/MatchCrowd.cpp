#include "base/CommandLine.h"
#include "base/TemporaryFolder.h"
#include "programs/crowd/BadLine.h"
#include "programs/crowd/ServerProcess.h"

#include <fcntl.h>
#include <signal.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <cstdio>
#include <map>
#include <span>
#include <stdexcept>

extern char** environ;

namespace vorlan {
namespace {

using namespace std::chrono_literals;

// A player in a process of his own, who writes into a file what he saw.
class Player {
public:
    Player(std::string itsName, const BadLine& line, const std::filesystem::path& folder, std::string content)
        : log(folder / (itsName + std::to_string(++count))), name(std::move(itsName)) {
        const std::string program = std::filesystem::read_symlink("/proc/self/exe");
        std::string port = std::to_string(line.Port()), data = folder;
        char* const arguments[] = {const_cast<char*>(program.c_str()), const_cast<char*>("fighter"), name.data(),
            port.data(), data.data(), content.data(), nullptr};
        posix_spawn_file_actions_t actions;
        posix_spawn_file_actions_init(&actions);
        posix_spawn_file_actions_addopen(&actions, STDOUT_FILENO, log.c_str(), O_WRONLY | O_CREAT | O_TRUNC, 0600);
        const int error = posix_spawn(&process, program.c_str(), &actions, nullptr, arguments, environ);
        posix_spawn_file_actions_destroy(&actions);
        if (error != 0) throw std::runtime_error("a player can't be started");
    }
    ~Player() { Stop(SIGKILL); }
    Player(const Player&) = delete;
    Player& operator=(const Player&) = delete;

    void Stop(int signal) {
        if (process == 0) return;
        kill(process, signal);
        waitpid(process, nullptr, 0);
        process = 0;
    }
    void WaitUntilHeFights() const {
        const auto end = std::chrono::steady_clock::now() + 60s;
        while (std::filesystem::file_size(log) == 0 && std::chrono::steady_clock::now() < end)
            std::this_thread::sleep_for(100ms);
    }
    bool WaitForEnd(std::chrono::seconds longest) {
        const auto end = std::chrono::steady_clock::now() + longest;
        for (int status = 0; std::chrono::steady_clock::now() < end; std::this_thread::sleep_for(100ms)) {
            if (waitpid(process, &status, WNOHANG) != process) continue;
            process = 0;
            return WIFEXITED(status) && WEXITSTATUS(status) == 0;
        }
        return false;
    }

    const std::filesystem::path log;

private:
    static inline int count = 0;
    std::string name;
    pid_t process = 0;
};

struct Comparison {
    int Compared = 0;
    int FirstDifference = 0;  // the tick, 0 for none
    std::map<int, std::string> Known;

    void Add(const std::filesystem::path& log) {
        FILE* lines = std::fopen(log.c_str(), "r");
        int tick = 0;
        char checksum[32];
        while (lines && std::fscanf(lines, "%d %31s", &tick, checksum) == 2) {
            auto [known, isNew] = Known.insert({tick, checksum});
            if (isNew) continue;
            ++Compared;
            if (known->second != checksum && FirstDifference == 0) FirstDifference = tick;
        }
        if (lines) std::fclose(lines);
    }
};

}  // namespace

// Three begin, one leaves, another comes late, and one crashes and comes back.
bool PlayMatch(std::span<char*> options) {
    bool hasOtherContent = false;
    CommandLine words("");
    words.Flag("--other-content", hasOtherContent);
    words.Read(options);
    const TemporaryFolder folder;
    const ServerProcess server({"--data", folder.Path, "--workers", "1"});
    const BadLine line(server.Port(), {}),
        wireless(server.Port(), {.Delay = 0.02, .Jitter = 0, .Loss = 0, .Burst = 0.2});
    const auto come = [&](const char* name, const BadLine& by) {
        return Player(name, by, folder.Path, hasOtherContent ? "other" : "own");
    };
    Player a = come("a", line), b = come("b", line), c = come("c", wireless);
    for (const Player* player : {&a, &b, &c}) player->WaitUntilHeFights();
    std::this_thread::sleep_for(10s);
    Player late = come("d", line);
    late.WaitUntilHeFights();
    b.Stop(SIGTERM);
    c.Stop(SIGKILL);
    std::this_thread::sleep_for(3s);
    Player back = come("c", wireless);
    const bool allSawTheEnd = a.WaitForEnd(300s) && late.WaitForEnd(60s) && back.WaitForEnd(60s);

    Comparison comparison;
    for (const Player* player : {&a, &b, &c, &late, &back}) {
        const int before = comparison.Compared;
        comparison.Add(player->log);
        if (player != &a && comparison.Compared == before)
            std::fprintf(stderr, "%s saw nothing\n", player->log.c_str());
    }
    std::printf("{\"sawTheEnd\":%s,\"compared\":%d,\"firstDifference\":%d}\n", allSawTheEnd ? "true" : "false",
        comparison.Compared, comparison.FirstDifference);
    return allSawTheEnd && comparison.Compared > 0 && comparison.FirstDifference == 0;
}

}  // namespace vorlan
