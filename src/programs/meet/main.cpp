/*
 * Starts the game once, then plays each round in a forked copy of it and sums up the results.
 * StartGame logs in against an accounts service within the process, which is gone before the first
 * round. PlayAlone forks, Play runs the Round and prints its trouble, and the counts travel back
 * through shared memory. The exit code is 1 when any round had trouble.
 */
#include "app/EngineDB.h"
#include "app/TutorialProgress.h"
#include "base/CommandLine.h"
#include "base/Log.h"
#include "base/TaskThread.h"
#include "base/TemporaryFolder.h"
#include "engine/objects/SceneLoad.h"
#include "engine/platform/Platform.h"
#include "player/account/PlayFabManager.h"
#include "programs/meet/Client.h"
#include "programs/meet/Round.h"
#include "services/accounts/Accounts.h"

#include <sys/mman.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>
#include <filesystem>
#include <stdexcept>

using namespace vorlan;

static constexpr const char* Help =
    R"(meet [ROUNDS] [FIRST] [STEP]   lets players look for matches, again and again, and says whether anyone is stuck

The number of a round decides everything in it, so that one with trouble can be played again. A single round is played
with the logs of all players. Every twelfth is of one kind: from 9 or, with a cheat, 12 on they search for a quick match
at the same moment.
)";

namespace {

// The accounts answer while the game starts. Afterwards its copies are on their own.
struct FirstAnswers : accounts::AccountsTransport {
    static inline std::unique_ptr<accounts::Accounts> Service;

    void Send(accounts::CallMessage call) override {
        // A call is handled at once and its answer waits for Receive. Once the service is reset,
        // calls are dropped and nothing more is queued.
        if (Service) answers.push_back(Service->Handle(call));
    }
    std::optional<accounts::AnswerMessage> Receive() override {
        if (answers.empty()) return std::nullopt;
        accounts::AnswerMessage answer = std::move(answers.front());
        answers.pop_front();
        return answer;
    }

private:
    std::deque<accounts::AnswerMessage> answers;
};

struct Totals {
    int Troubles = 0, Fighting = 0, Resting = 0, Matches = 0, Judged = 0;
};

}  // namespace

static void StartGame(Engine& engine) {
    Platform::Current().contentFolder = VORLAN_CONTENT;
    engine.assets.Open(VORLAN_CONTENT);
    const TemporaryFolder folder;
    const Clock clock;
    FirstAnswers::Service = std::make_unique<accounts::Accounts>(
        accounts::AccountsSettings{.Database = folder.Path / "accounts.sqlite", .Content = VORLAN_CONTENT "/services"},
        clock);
    PlayFabManager::OpenService = [] { return std::make_unique<FirstAnswers>(); };
    TutorialProgress::TutorialEnabled.Set(false);
    EngineDB::Init();
    LoadSceneAsync("Menu");
    // The login needs frames to run through; if these 900 don't suffice, the check below ends the
    // program.
    for (int frame = 0; frame < 900; ++frame) engine.Step();
    // The service must go before this function returns, as the folder with its database and the
    // clock end there.
    FirstAnswers::Service.reset();
    if (!PlayFabManager::Instance()->FullyLoggedIn()) throw std::runtime_error("the game doesn't get ready");
}

static void Play(Engine& engine, unsigned number, bool isHeard, Totals& totals) {
    constexpr Wish Wishes[] = {Wish::QuickMatch, Wish::RankedMatch, Wish::Friends};
    // The kind repeats every 3 numbers, the cheat every 2 and the common moment every 4, together
    // every 12. Round 12 is a quick match (12 % 3 = 0) with a cheat (even) and presses close
    // together (12 % 4 < 2).
    Round round(engine, number, Wishes[number % std::size(Wishes)]);
    round.IsHeard = isHeard;
    const std::string trouble = round.Play();
    totals.Fighting += round.Fighting;
    totals.Resting += round.Resting;
    totals.Matches += round.Matches;
    totals.Judged += round.Judged;
    if (trouble.empty()) return;
    ++totals.Troubles;
    std::printf("round %u:%s\n", number, trouble.c_str());
    // PlayAlone leaves with _exit, which flushes nothing, so the line would be lost without this.
    std::fflush(stdout);
}

// In a process of its own, so that it doesn't begin with what another one has left.
static void PlayAlone(Engine& engine, unsigned number, bool isHeard, Totals& totals) {
    const pid_t process = fork();
    if (process == 0) {
        prctl(PR_SET_PDEATHSIG, SIGKILL);
        Play(engine, number, isHeard, totals);
        _exit(0);
    }
    int status = 0;
    waitpid(process, &status, 0);
    // The raw status is printed: an exception climbs to main's handler in the child, whose exit
    // code of 1 arrives here as 256.
    if (status == 0) return;
    ++totals.Troubles;
    std::printf("round %u: the service ended with %d\n", number, status);
    std::fflush(stdout);  // or the next round's process prints it again
}

int main(int argc, char** argv) try {
    const std::vector<std::string> numbers = CommandLine(Help).Read(argc, argv, 0, 3);
    auto number = [&](size_t at, int usual) {
        return at < numbers.size() ? CommandLine::ReadNumber("meet", numbers[at], 1, 1'000'000) : usual;
    };
    const int rounds = number(0, 30);
    const auto first = unsigned(number(1, 1)), step = unsigned(number(2, 1));
    SetLogSink([](LogLevel, std::string_view) {});
    DrawRepeatably(0);
    // A fork takes along just the thread that calls it, so work left to another thread would stand
    // still in the rounds.
    TaskThread::DoesAllAtOnce = true;
    Engine engine;
    StartGame(engine);
    if (rounds == 1) SetLogSink({});  // the service's
    // The rounds' processes add to these counts. In ordinary memory each would change a copy of
    // its own, and the sums here would stay 0.
    void* shared = mmap(nullptr, sizeof(Totals), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    if (shared == MAP_FAILED) throw std::runtime_error("no memory is left");
    auto& totals = *new (shared) Totals;
    // With 3 rounds from 12 in steps of 12, the rounds 12, 24 and 36 are played, all of one kind.
    for (int i = 0; i < rounds; ++i) PlayAlone(engine, first + unsigned(i) * step, rounds == 1, totals);
    std::printf(
        "%d rounds, %d with trouble; %d players fight in %d matches, %d are in the menu; %d have beaten the cheat\n",
        rounds, totals.Troubles, totals.Fighting, totals.Matches, totals.Resting, totals.Judged);
    return totals.Troubles > 0;
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
