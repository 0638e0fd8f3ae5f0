// Lets players look for matches, again and again, and says whether anyone is stuck:
//
//     meet [ROUNDS] [FIRST]
//
// The number of a round decides everything in it, so that one with trouble can be played again. A single round is played
// with the logs of all players.

#include "app/EngineDB.h"
#include "app/TutorialProgress.h"
#include "base/Log.h"
#include "engine/objects/SceneLoad.h"
#include "engine/platform/Platform.h"
#include "player/account/PlayFabManager.h"
#include "programs/meet/Round.h"
#include "services/accounts/Accounts.h"

#include <cstdio>
#include <filesystem>
#include <stdexcept>

using namespace vorlan;

namespace {

// The accounts answer while the game starts. Afterwards its copies are on their own.
struct FirstAnswers : accounts::AccountsTransport {
    static inline std::unique_ptr<accounts::Accounts> Service;

    void Send(accounts::CallMessage call) override {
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

}  // namespace

static void StartGame(Engine& engine) {
    Platform::Current().contentFolder = VORLAN_CONTENT;
    engine.assets.Open(VORLAN_CONTENT);
    const auto folder = std::filesystem::temp_directory_path() / ("meet " + accounts::AccountsClient::NewRequestId());
    std::filesystem::create_directory(folder);
    const Clock clock;
    FirstAnswers::Service = std::make_unique<accounts::Accounts>(
        accounts::AccountsSettings{.Database = folder / "accounts.sqlite", .Content = VORLAN_CONTENT "/services"},
        clock);
    PlayFabManager::OpenService = [] { return std::make_unique<FirstAnswers>(); };
    TutorialProgress::TutorialEnabled.Set(false);
    EngineDB::Init();
    LoadSceneAsync("Menu");
    for (int frame = 0; frame < 900; ++frame) engine.Step();
    FirstAnswers::Service.reset();
    std::filesystem::remove_all(folder);
    if (!PlayFabManager::Instance()->FullyLoggedIn()) throw std::runtime_error("the game doesn't get ready");
}

int main(int argc, char** argv) try {
    const int rounds = argc > 1 ? std::atoi(argv[1]) : 30;
    const unsigned first = argc > 2 ? unsigned(std::atoi(argv[2])) : 1;
    SetLogSink([](LogLevel, std::string_view) {});
    Engine engine;
    StartGame(engine);
    if (rounds == 1) SetLogSink({});  // the service's
    constexpr Wish Wishes[] = {Wish::QuickMatch, Wish::RankedMatch, Wish::Friends};
    int troubles = 0, fighting = 0, resting = 0, matches = 0;
    for (unsigned number = first; number < first + unsigned(rounds); ++number) {
        Round round(engine, number, Wishes[number % std::size(Wishes)]);
        round.IsHeard = rounds == 1;
        const std::string trouble = round.Play();
        fighting += round.Fighting;
        resting += round.Resting;
        matches += round.Matches;
        if (trouble.empty()) continue;
        ++troubles;
        std::printf("round %u:%s\n", number, trouble.c_str());
        std::fflush(stdout);
    }
    std::printf("%d rounds, %d with somebody stuck; %d players fight in %d matches, %d are in the menu\n", rounds,
        troubles, fighting, matches, resting);
    return troubles > 0;
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
