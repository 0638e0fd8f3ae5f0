// What clients of the services between players may say, and what they may hear.

#include "programs/fuzz/Readers.h"
#include "services/VariantMessage.h"
#include "services/chat/ChatClient.h"
#include "services/chat/ChatService.h"
#include "services/rooms/RoomClient.h"
#include "services/rooms/RoomKeys.h"
#include "services/rooms/RoomService.h"
#include "services/rooms/SnapshotChunk.h"

#include <algorithm>
#include <cstdlib>
#include <deque>
#include <iterator>

namespace vorlan {
namespace {

using Phrases = std::vector<GameMessage>;

template <class Message>
GameMessage Ordered(const Message& message) {
    return {Channel::Ordered, WriteMessage(message)};
}

// One of each kind, and more telling ones.
template <class Message>
Phrases AllKinds(Phrases more) {
    // The given phrases come first and so keep the low indices by which Talk picks them; those of
    // OneOfEach follow.
    for (const Message& message : OneOfEach<Message>()) more.push_back(Ordered(message));
    return more;
}

// What was accepted must be written and read again without a loss.
template <class Message>
void CheckReading(const GameMessage& message) {
    // Bytes that can't be read are no failure. Fast messages are passed over too, since the
    // phrases put simulation bytes into them and not a Message.
    const std::optional<Message> known = ReadMessage<Message>(message.bytes);
    if (!known || message.channel == Channel::Fast) return;
    const std::vector<uint8_t> written = WriteMessage(*known);
    const std::optional<Message> again = ReadMessage<Message>(written);
    // Compares two writings, not a writing with the received bytes: the input may spell a message
    // otherwise than WriteMessage does, but once written it must stay the same.
    if (!again || WriteMessage(*again) != written) std::abort();
}

// Turns bytes into messages: a phrase with some of its bytes changed, or whatever follows.
class Talk {
public:
    // Keeps only views of both, so the bytes and the phrases must outlive the talk. The callers
    // pass static phrases.
    Talk(std::span<const uint8_t> itsBytes, const Phrases& itsPhrases) : bytes(itsBytes), phrases(itsPhrases) {}

    bool IsOver() const { return bytes.empty(); }
    // With ten phrases, {3, 1, 5, 128} gives phrase 3 with the top bit of its byte 5 flipped, and
    // {200, 2, 7, 8} gives the raw message {7, 8}. Each call uses up at least one byte while there
    // are some, so loops that ask IsOver come to an end.
    GameMessage Next() {
        const size_t kind = Take();
        if (kind >= phrases.size()) {
            const size_t length = std::min<size_t>(Take(), bytes.size());
            const std::span<const uint8_t> words = bytes.first(length);
            bytes = bytes.subspan(length);
            return {Channel::Ordered, {words.begin(), words.end()}};
        }
        GameMessage message = phrases[kind];
        // Zero to three changes. A count byte of 0, 4 or 8 leaves the phrase as it was, which lets
        // whole valid messages through.
        for (int changes = Take() % 4; changes > 0; --changes) {
            // The remainder needs a phrase of at least one byte. Since the place comes from one
            // byte, changes reach no further than index 255.
            const size_t place = Take() % message.bytes.size();
            message.bytes[place] ^= Take();
        }
        return message;
    }

private:
    uint8_t Take() {
        // Zeros stand for what is missing: a last lone byte 3 becomes phrase 3 unaltered, as its
        // number of changes is then 0.
        if (bytes.empty()) return 0;
        const uint8_t first = bytes[0];
        bytes = bytes.subspan(1);
        return first;
    }

    std::span<const uint8_t> bytes;
    const Phrases& phrases;
};

// After its opening one client says whatever it likes. Another one is answered all the same.
template <class Request>
void TalkTo(GameService& service, const Phrases& foolsOpening, const Phrases& othersOpening,
    const GameMessage& question, Talk talk) {
    int answers = 0;
    const int fool = service.Connect("fool", {[](GameMessage) {}, [] {}});
    const int other = service.Connect("other", {[&](GameMessage) { ++answers; }, [] {}});
    // The fool opens first because the other may build on it: in TalkToRooms the other joins the
    // room "den" that the fool has just created.
    for (const GameMessage& message : foolsOpening) service.Receive(fool, message, 0);
    for (const GameMessage& message : othersOpening) service.Receive(other, message, 0);
    double now = 0;
    while (!talk.IsOver()) {
        const GameMessage message = talk.Next();
        CheckReading<Request>(message);
        // A refusal ends the talk but is no failure, since the service may turn the fool away.
        // What counts is the other client afterwards.
        if (!service.Receive(fool, message, now)) break;
        // Each accepted message moves the clock by a tenth of a second, so that waiting times in
        // the service can run out during a long talk.
        service.Update(now += 0.1, {});
    }
    service.Disconnect(fool);
    // Taken after the fool has left, so that earlier notices, those of his leaving included, don't
    // pass for an answer. The answer must come from within Receive, as no Update follows.
    const int before = answers;
    if (!service.Receive(other, question, now) || answers == before) std::abort();
}

// A line on which the service says whatever it likes.
struct Wire : GameConnection {
    // What the client has yet to hear, oldest first. The line stays Open even when this is empty;
    // Receive then gives nothing, and what the client sends is dropped.
    std::deque<GameMessage> Messages;
    explicit Wire(const Phrases& opening) : Messages(opening.begin(), opening.end()) {}
    State CurrentState() const override { return State::Open; }
    void Send(GameMessage) override {}
    std::optional<GameMessage> Receive() override {
        if (Messages.empty()) return std::nullopt;
        GameMessage message = std::move(Messages.front());
        Messages.pop_front();
        return message;
    }
};

// Queues the whole talk before the client hears any of it, the opening first. Only the talk goes
// through CheckReading, and nothing here depends on what the client replies.
template <class Notice>
std::unique_ptr<Wire> Hear(const Phrases& opening, Talk talk) {
    auto wire = std::make_unique<Wire>(opening);
    while (!talk.IsOver()) {
        wire->Messages.push_back(talk.Next());
        CheckReading<Notice>(wire->Messages.back());
    }
    return wire;
}

// Ignores what it is told, so that a run tries the clients' own reading and bookkeeping.
struct Listener : RoomCallbacks, ChatCallbacks {
    void OnStatusUpdate(const std::string&, int, const std::string&) override {}
    void OnPrivateMessage(const chat::PrivateMessage&) override {}
    void OnBefriended(const std::string&) override {}
    virtual ~Listener() = default;
};

// Whom the service asks about the matches of strangers. They know no game.
struct Authorities : MatchRules, accounts::MatchRecords, accounts::RankedMatches {
    struct Match : JudgedMatch {
        Judgement PlayOn(const std::vector<sim::SimTickInput>&) override { return {}; }
        sim::SimSnapshot Frame() const override { return {1, {1, 2, 3}}; }
    };
    Referee TheReferee{[](const MatchOffer&) { return std::make_unique<Match>(); }, *this};

    sim::SimIdentity Identity() const override { return {}; }
    Correction CorrectionFor(const MatchOffer&, accounts::MatchRecord, const std::string&) const override {
        // Halves the record, so a correction yields a shorter one: nine bytes become four.
        return [](std::vector<uint8_t>& record) { record.resize(record.size() / 2); };
    }
    std::vector<uint8_t> StandInFor(const MatchOffer&, const Contestant&) const override { return {1, 2, 3}; }
    PropertyTable OpenRoom(bool) override { return {{RoomKeys::MaxPlayablePlayers, 2}}; }
    // TalkTo adds 0.1 seconds a message, so this wait takes some fifty messages.
    double SecondsUntilBots(const Contestant&) override { return 5; }
    PreparedMatch Prepare(const Room&, const std::vector<Contestant>& players) override {
        // Bots fill the match up to two: one player gets one bot, two players get none.
        return {.Offer = {.Session = {.PlayerCount = 2}, .BotCount = 2 - int(players.size())}};
    }
    accounts::MatchRecord RecordOf(const std::string&) override { return {}; }
    void NoteMatch(const std::string&) override {}
    void Begin(const std::string&, const std::vector<accounts::RankedPlayer>&) override {}
    void End(const std::string&, const std::vector<std::string>&, std::optional<int32_t>) override {}
};

const MatchOffer Offer{.Session = {.PlayerCount = 2}};
// In TalkToRooms both clients enter with this same member, so the service meets the name "fool"
// twice.
const RoomMember Somebody{1, "fool", {{"RoomIndex", 1}, {"Spectator", true}}};

}  // namespace

// Both are in a room and play.
void TalkToRooms(std::span<const uint8_t> bytes) {
    using namespace request;
    // The messages are static because the fuzzer calls this over and over; they are built once.
    // Their order matters, as the opening copies greeting, entry and table, and the phrases copy
    // from the opening.
    static const GameMessage greeting = Ordered(RoomRequest(Greet{})), entry = Ordered(RoomRequest(EnterMatch{}));
    static const PropertyTable table{{RoomKeys::Type, 2}, {RoomKeys::MaxPlayablePlayers, 4}, {RoomKeys::Start, true}};
    static const Phrases opening{greeting,
        Ordered(RoomRequest(CreateRoom{"den", {.Properties = table}, "", {Somebody}})),
        Ordered(RoomRequest(request::OfferMatch{Offer})), entry};
    static const Phrases phrases = AllKinds<RoomRequest>({opening[1], opening[2],
        {Channel::Fast, sim::ToBytes(sim::SimClientMessage{.PayloadNumber = 1})},
        Ordered(RoomRequest(request::SetProperties{0, table})), Ordered(RoomRequest(request::SetProperties{2, table})),
        Ordered(RoomRequest(
            JoinRandomRoom{{.Expected = {{RoomKeys::Type, 2}}, .Filter = "C0 = 2 AND ('a' != C5 OR C2 <= 9)"}})),
        Ordered(RoomRequest(CallProcedure{AllOthers, "ReceiveSnap", {1, 2, 3}}))});
    // A new service for each run, so that a failure depends on that run's bytes alone.
    RoomService service;
    TalkTo<RoomRequest>(service, opening, {greeting, Ordered(RoomRequest(JoinRoom{"den", {Somebody}})), entry},
        Ordered(RoomRequest(Ping{})), Talk(bytes, phrases));
}

// Both look for a match for ratings, which the service makes and judges.
void TalkToStrangers(std::span<const uint8_t> bytes) {
    using namespace request;
    // Shared by all runs and, being static, alive longer than the service that holds pointers to
    // it.
    static Authorities authorities;
    static const PropertyTable isRanked{{RoomKeys::Type, 3}};
    static const GameMessage greeting = Ordered(RoomRequest(Greet{})),
                             search = Ordered(RoomRequest(JoinRandomRoom{{.Expected = isRanked}, {Somebody}}));
    static const Phrases phrases = AllKinds<RoomRequest>({search,
        Ordered(RoomRequest(request::SetProperties{1, {{PlayerKeys::SceneLoaded, true}, {PlayerKeys::Character, ""}}})),
        {Channel::Fast, sim::ToBytes(sim::SimClientMessage{.PayloadNumber = 1, .Payload = {.Payload = {1, 2}}})},
        Ordered(RoomRequest(EnterMatch{"fighter"})),
        Ordered(RoomRequest(CallProcedure{AllOthers, SnapshotChunk::AskCall, {}}))});
    RoomService service({}, {.Rules = &authorities, .Accounts = &authorities, .Referee = &authorities.TheReferee});
    // The fool opens a room of the same Type 3 that the other then searches for, so the two can be
    // brought together before the talk begins.
    TalkTo<RoomRequest>(service, {greeting, Ordered(RoomRequest(CreateRoom{"den", {.Properties = isRanked}, "", {}}))},
        {greeting, search}, Ordered(RoomRequest(Ping{})), Talk(bytes, phrases));
}

void TalkToChat(std::span<const uint8_t> bytes) {
    using namespace chat;
    // TalkTo asks this of the other once the fool has gone, so it is the echo to the sender that
    // counts as the answer.
    static const GameMessage hello = Ordered(Request(SendPrivate{"fool", "hello"}));  // is heard by who says it, too
    // Both clients send this opening, so each also names itself as a friend.
    static const Phrases opening{Ordered(Request(Greet{})), Ordered(Request(AddFriends{{"other", "fool"}})),
        Ordered(Request(Subscribe{{"square"}, 10}))};
    static const Phrases phrases = AllKinds<Request>({opening[1], opening[2], Ordered(Request(SetPresence{5, "{}"})),
        hello, Ordered(Request(Publish{"square", "hello"}))});
    ChatService service({"square"}, [](const std::string& id) { return std::optional(id); });
    TalkTo<Request>(service, opening, opening, hello, Talk(bytes, phrases));
}

void HearRooms(std::span<const uint8_t> bytes) {
    using namespace notice;
    static const vorlan::Room room{{.Name = "den", .PlayerCount = 2}, {Somebody, {.ActorNumber = 2}}, 1};
    static const Phrases opening{Ordered(RoomNotice(Welcome{})), Ordered(RoomNotice(RoomEntered{room, 2, false}))};
    static const Phrases phrases = AllKinds<RoomNotice>({opening[1], Ordered(RoomNotice(PlayerLeft{1, 2})),
        Ordered(RoomNotice(PlayerEntered{Somebody})), Ordered(RoomNotice(notice::RoomList{{room}, true, false})),
        Ordered(RoomNotice(PropertiesChanged{1, 1, {{RoomKeys::Type, 2}, {RoomKeys::Arena, {}}}})),
        Ordered(RoomNotice(ProcedureCalled{1, "ReceiveSnap", {1, 2, 3}}))});
    // Each call of this function starts the talk again from the first byte, as Talk takes its own
    // view of them.
    RoomClient client([&](CloudRegionCode) { return Hear<RoomNotice>(opening, Talk(bytes, phrases)); });
    Listener listener;
    // Declared after the client and the listener, so it is destroyed before either of them.
    const Subscription news = client.Add(listener);
    client.Connect(CloudRegionCode::eu, "1");
    client.Update(1);
    // These calls act on whatever state the notices have left the client in, which may no longer
    // be a room.
    client.SetLocalProperties({{"Ready", true}});
    client.LeaveRoom();
    client.Update(2);
}

void HearChat(std::span<const uint8_t> bytes) {
    static const Phrases phrases = AllKinds<chat::Notice>({Ordered(chat::Notice(chat::PresenceChanged{"a", 6, "{}"})),
        Ordered(chat::Notice(chat::PrivateMessage{"a", "hello", "b:a"})),
        Ordered(chat::Notice(chat::Subscribed{{"square"}, {1}})),
        Ordered(chat::Notice(chat::PublicMessages{"square", {{"a", "Ann", "hello", "1"}}}))});
    Listener listener;
    ChatClient client(listener);
    // With no opening, the first notice that the client hears may already be a mutated one.
    client.Connect(Hear<chat::Notice>({}, Talk(bytes, phrases)), "1");
    client.Service();
}

}  // namespace vorlan
