#include "programs/meet/Client.h"

#include "app/VorlanManager.h"
#include "backend/PlayFabAccount.h"
#include "engine/platform/Preferences.h"
#include "match/flow/GameManager.h"
#include "match/flow/MatchManager.h"
#include "rooms/properties/PhotonExtensionMethods.h"
#include "rooms/properties/RealtimeServices.h"

#include <deque>

namespace vorlan {
namespace {

struct Line {
    std::deque<GameMessage> Inbox;
    bool IsCut = false;
};

class RefereeConnection : public GameConnection {
public:
    RefereeConnection(const Pipe& itsReferee, std::shared_ptr<Line> itsLine)
        : referee(itsReferee), line(std::move(itsLine)) {}
    State CurrentState() const override { return line->IsCut ? State::Lost : State::Open; }
    void Send(GameMessage message) override {
        if (!line->IsCut) referee.Send(message);
    }
    std::optional<GameMessage> Receive() override {
        if (line->Inbox.empty()) return std::nullopt;
        GameMessage message = std::move(line->Inbox.front());
        line->Inbox.pop_front();
        return message;
    }

private:
    const Pipe& referee;
    std::shared_ptr<Line> line;
};

void Press(Wish wish) {
    MatchManager& match = *MatchManager::Instance();
    if (wish == Wish::QuickMatch) match.JoinOrCreateQuickMatch();
    if (wish == Wish::RankedMatch) match.JoinOrCreateRankedMatch();
    if (wish == Wish::Cancel && match.isMatchMaking) match.OnCancelSearching();
}

Answer LookAround() {
    const MatchManager& match = *MatchManager::Instance();
    Answer answer;
    const bool isInMenu = VorlanManager::Instance()->InMenuScene();
    if (match.isMatchMaking) answer.Place = Whereabouts::Searching;
    else if (isInMenu && !PhotonExtensionMethods::Realtime().InRoom()) answer.Place = Whereabouts::Menu;
    else if (GameManager::SimRunning()) answer.Place = Whereabouts::Match;
    if (answer.Place != Whereabouts::Match) return answer;
    const sim::Frame& frame = *GameManager::CurrentFrame();
    std::string fighters;
    for (const sim::Character& character : frame.GetAllCharacters()) {
        const sim::PlayerConfig& config = frame.GetPlayerConfig(character);
        fighters += config.Character + "/" + config.UserName + "/" + std::to_string(config.TeamId) + " ";
    }
    answer.Tick = frame.Number;
    answer.Room = std::hash<std::string>()(match.roomName);
    answer.Fighters = std::hash<std::string>()(fighters);
    return answer;
}

}  // namespace

void LiveAsClient(Engine& engine, const Pipe& referee, const std::string& userId, unsigned seed) {
    engine.random.seed(seed);
    PlayFabAccount::Instance().PlayFabId = userId;
    Preferences::Current().SetString(VorlanManager::PLAYER_NAME_PREF_KEY, userId);
    auto line = std::make_shared<Line>();
    RealtimeServices::OpenLine = [&](GameServiceNumber, CloudRegionCode) {
        line = std::make_shared<Line>();
        return std::make_unique<RefereeConnection>(referee, line);
    };
    while (auto packet = referee.Receive()) {
        if (packet->Message) line->Inbox.push_back(std::move(*packet->Message));
        if (!packet->NextTurn) continue;
        if (packet->NextTurn->IsCutOff) line->IsCut = true;
        Press(packet->NextTurn->Pressed);
        engine.Step(packet->NextTurn->Seconds);
        referee.Send(LookAround());
    }
}

}  // namespace vorlan
