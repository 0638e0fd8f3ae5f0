/*
 * Runs one player's game as a process steered by a referee at the other end of a pipe. The
 * referee's packets carry network messages, turns or both. Messages go into the inbox of their
 * line, where the game picks them up through its usual connection interface. A turn presses
 * buttons, steps the engine once and sends back exactly one answer about where the player is and
 * what looked wrong. Time advances only by the seconds a turn brings, and the random sources are
 * seeded, so that a round can be repeated.
 */
#include "programs/meet/Client.h"

#include "app/VorlanManager.h"
#include "engine/platform/Preferences.h"
#include "match/flow/GameManager.h"
#include "match/flow/MatchManager.h"
#include "player/account/PlayFabAccount.h"
#include "player/rooms/PhotonExtensionMethods.h"
#include "player/rooms/RealtimeServices.h"
#include "programs/meet/Friend.h"
#include "programs/meet/Past.h"
#include "programs/meet/Witness.h"

#include <sodium/randombytes.h>

#include <cstdio>
#include <deque>

namespace vorlan {
namespace {

// Shared by the connection that the game owns and the list in LiveAsClient, so messages for a line
// still find it after the game has dropped the connection.
struct Line {
    int32_t Number = 0;
    std::deque<GameMessage> Inbox;
    bool IsLost = false;
};

// Holds the pipe by reference, so the pipe must outlive every connection.
class RefereeConnection : public GameConnection {
public:
    RefereeConnection(const Pipe& itsReferee, std::shared_ptr<Line> itsLine)
        : referee(itsReferee), line(std::move(itsLine)) {}
    ~RefereeConnection() override {
        // A line message without content means hanging up. LiveAsClient reads it the same way in
        // the other direction. On a lost line nothing more is sent.
        if (!line->IsLost) referee.Send(LineMessage{line->Number, {}});
    }
    State CurrentState() const override { return line->IsLost ? State::Lost : State::Open; }
    void Send(GameMessage message) override {
        if (!line->IsLost) referee.Send(LineMessage{line->Number, std::move(message)});
    }
    std::optional<GameMessage> Receive() override {
        // Doesn't ask whether the line is lost, so messages that came before the loss can still be
        // read.
        if (line->Inbox.empty()) return std::nullopt;
        GameMessage message = std::move(line->Inbox.front());
        line->Inbox.pop_front();
        return message;
    }

private:
    const Pipe& referee;
    std::shared_ptr<Line> line;
};

}  // namespace

void DrawRepeatably(unsigned seed) {
    // Static, because libsodium keeps the pointer to the source, and because lambdas without
    // captures are needed to fill its function pointers. Calling again reseeds the same generator.
    static std::mt19937 numbers;
    numbers.seed(seed);
    // The members left null are optional in libsodium, which then uses its own way to draw within
    // a bound.
    static randombytes_implementation source{};
    source.implementation_name = [] { return "repeatable"; };
    source.random = [] { return uint32_t(numbers()); };
    source.buf = [](void* buffer, size_t size) {
        for (size_t i = 0; i < size; ++i) static_cast<uint8_t*>(buffer)[i] = uint8_t(numbers());
    };
    randombytes_set_implementation(&source);
}

// False while the button can't be reached.
static bool Press(Wish wish) {
    // Only leaving works outside the menu. Looking for friends presses nothing here and only
    // reports that the menu is there, whereupon LiveAsClient makes the Friend. Leaving counts as
    // granted even if there is neither an arena nor a search to leave.
    MatchManager& match = *MatchManager::Instance();
    const bool isInMenu = VorlanManager::Instance()->InMenuScene() && !match.IsLeaving();
    if (wish != Wish::Leave && !isInMenu) return false;
    if (wish == Wish::QuickMatch) match.JoinOrCreateQuickMatch();
    if (wish == Wish::RankedMatch) match.JoinOrCreateRankedMatch();
    if (wish != Wish::Leave) return true;
    if (GameManager* arena = GameManager::Instance()) arena->LeaveMatch();
    else if (match.IsMatchMaking()) match.OnCancelSearching();
    return true;
}

static Answer LookAround() {
    const MatchManager& match = *MatchManager::Instance();
    Answer answer;
    const bool isInMenu = VorlanManager::Instance()->InMenuScene(), isPlaying = GameManager::SimRunning();
    // Searching is tested first, so it wins over the menu. In between, as in a room before its
    // match or while the menu and the simulation overlap, no place is set and the default stays.
    if (match.IsMatchMaking()) answer.Place = Whereabouts::Searching;
    else if (isInMenu && !isPlaying && !PhotonExtensionMethods::Realtime().InRoom()) answer.Place = Whereabouts::Menu;
    else if (!isInMenu && isPlaying) answer.Place = Whereabouts::Match;
    if (answer.Place != Whereabouts::Match) return answer;
    const sim::Frame& frame = *GameManager::CurrentFrame();
    std::string fighters;
    // Equal configs in equal order give equal text, so clients that see the same fighters answer
    // with the same hash. A different order would change it.
    for (const sim::Character& character : frame.GetAllCharacters())
        fighters += boost::json::serialize(WriteJson(frame.GetPlayerConfig(character)));
    answer.Tick = frame.Number;
    answer.Room = std::hash<std::string>()(match.roomName);
    answer.Fighters = std::hash<std::string>()(fighters);
    answer.IsHimself =
        PhotonExtensionMethods::IsSpectator(PhotonExtensionMethods::Realtime().LocalPlayer()) || FightsAsChosen();
    return answer;
}

// For whoever reads the log of a round.
static void TellWhereabouts() {
    const MatchManager& match = *MatchManager::Instance();
    // Null outside a room. The log then shows a dash, a master of 0 and no members.
    const Room* room = PhotonExtensionMethods::Realtime().CurrentRoom();
    std::string members;
    for (const RoomMember& member : room ? room->Players : std::vector<RoomMember>()) {
        const bool isLoaded = PhotonExtensionMethods::IsSceneLoaded(member.Properties);
        members += " " + PhotonExtensionMethods::GetPlayerName(member) + (isLoaded ? " (loaded)" : "");
    }
    LogInfo("in {0}, tick {1}, searching {2}, main match {3}, room {4} led by {5}:{6}",
        Engine::Current().ActiveScene().name, GameManager::SimRunning() ? GameManager::CurrentFrame()->Number : -1,
        match.IsMatchMaking(), match.MainGameStarted(), room ? room->Name.substr(0, 6) : "-",
        room ? room->MasterActor : 0, members);
}

void LiveAsClient(Engine& engine, const Pipe& referee, const std::string& userId, unsigned seed, bool isHeard) {
    SetLogSink([&, start = engine.time.unscaledElapsed](LogLevel level, std::string_view text) {
        const bool isFault = level == LogLevel::Fault;  // much else goes wrong here on purpose
        if (isHeard || isFault)
            std::fprintf(stderr, "%5.2f %s: %s\n", engine.time.unscaledElapsed - start, userId.c_str(),
                std::string(text).c_str());
        // Ends the process at once with a failure code and without running destructors, so a fault
        // can't be hidden by what the game does next. Its text is printed even if this client
        // isn't heard.
        if (isFault) _exit(1);
    });
    // The engine and libsodium draw from separate generators, so both need the seed.
    engine.random.seed(seed);
    DrawRepeatably(seed);
    PlayFabAccount::Instance().PlayFabId = userId;
    Preferences::Current().SetString(VorlanManager::PLAYER_NAME_PREF_KEY, userId);
    // A line's number is its index here. Lost lines therefore stay in the list, or later ones
    // would get the wrong messages.
    std::vector<std::shared_ptr<Line>> lines;
    RealtimeServices::OpenLine = [&](GameServiceNumber service, CloudRegionCode) {
        auto line = std::make_shared<Line>(Line{int32_t(lines.size())});
        // Only lines to rooms are listed. Any other is lost from the start and sends nothing, not
        // even when destroyed, so it does no harm that the next listed line gets the same number.
        if (service == GameServiceNumber::Rooms) lines.push_back(line);
        else line->IsLost = true;  // nobody chats here
        return std::make_unique<RefereeConnection>(referee, std::move(line));
    };
    std::optional<Friend> guest;  // of friends, if he looks for them
    Witness witness;
    Wish wish = Wish::Nothing;  // not yet granted
    while (auto packet = referee.Receive()) {
        if (packet->Message) {
            // A number that was never given out throws here.
            Line& line = *lines.at(size_t(packet->Message->Line));
            if (packet->Message->Message) line.Inbox.push_back(std::move(*packet->Message->Message));
            else line.IsLost = true;
        }
        // Packets that only bring a message wait in the inbox until a turn comes, and get no
        // answer.
        if (!packet->NextTurn) continue;
        if (packet->NextTurn->IsCutOff)
            for (const auto& line : lines) line->IsLost = true;
        // A wish stays until Press grants it, and is tried again each turn. A new one replaces it,
        // while Nothing leaves it pending.
        if (packet->NextTurn->Pressed != Wish::Nothing) wish = packet->NextTurn->Pressed;
        // Press can't leave a room of friends in the menu, as no search is running there. The
        // guest does that himself once he has given up.
        if (wish == Wish::Leave && guest) guest->hasGivenUp = true;
        if (Press(wish)) {
            // Starts afresh if there was a guest before, so his timers and his giving up are
            // forgotten.
            if (wish == Wish::Friends) guest.emplace();
            wish = Wish::Nothing;
        }
        if (guest) guest->LiveOn(packet->NextTurn->Seconds);
        if (MatchManager::Instance()->RejoinRoomFound()) MatchManager::Instance()->RejoinLastMatch();
        // Buttons are pressed before the step, and the witness looks after it, so the answer shows
        // what this turn's presses led to.
        engine.Step(packet->NextTurn->Seconds);
        if (isHeard && engine.time.frame % 30 == 0) TellWhereabouts();
        witness.Look(packet->NextTurn->Seconds);
        Answer answer = LookAround();
        if (guest && !guest->hasGivenUp) answer.IdleTime = guest->IdleTime();
        // Copying adds no terminator and leaves the last byte of the array alone. A longer
        // complaint is cut.
        witness.Complaint().copy(answer.Complaint, sizeof answer.Complaint - 1);
        referee.Send(answer);
    }
}

}  // namespace vorlan
