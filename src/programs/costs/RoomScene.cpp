/*
 * Builds the scene in which Charge measures the room service: requests made as costly as they get,
 * the situations in which a speaker says them, and a crowd of rooms and watchers around him.
 * SetRooms takes the content hash from the service, prepares one large match, and hands both to
 * the phrases and situations. The situations are functions run later on a fresh stage: Meet brings
 * the guests in, TakePlaces and Fight lead them on into a match, and Play then writes the match's
 * own messages, which also serve as phrases.
 */
#include "base/Json.h"
#include "match/judge/ContentRules.h"
#include "player/rooms/RoomProperties.h"
#include "programs/costs/Scene.h"
#include "services/rooms/RoomKeys.h"
#include "services/rooms/RoomService.h"
#include "sim/content/MatchRequest.h"

#include <stdexcept>
#include <thread>

namespace vorlan {

using namespace request;

namespace {

// LargestMatch also takes Pests as the number of players in its session.
constexpr int RoomsAround = 300, WatchersAround = 50, Pests = 20;
constexpr int TicksPerSecond = 120;
constexpr int SecondsOfLongMatch = 300;  // the service keeps no more ticks

// Answers at once with empty records and keeps nothing, so that accounts and ranked matches add no
// work of their own to what is measured.
struct Books : accounts::MatchRecords, accounts::RankedMatches {
    accounts::MatchRecord RecordOf(const std::string&) override { return {}; }
    void NoteMatch(const std::string&) override {}
    void Begin(const std::string&, const std::vector<accounts::RankedPlayer>&) override {}
    void End(const std::string&, const std::vector<std::string>&, std::optional<int32_t>) override {}
};

// The real one has threads of his own.
struct IdleJudge : JudgedMatch {
    // Plays nothing on and shows the same tiny snapshot whenever it is asked.
    Judgement PlayOn(const std::vector<sim::SimTickInput>&) override { return {}; }
    sim::SimSnapshot Frame() const override { return {1, {1, 2, 3}}; }
};

// The order of the members matters: TheReferee is given TheBooks, and Rules reads Ranked through
// `this`. An object of this type therefore has to stay where it was made; a copy's Rules would
// still read the Ranked of the first.
struct Authorities {
    Books TheBooks;
    RankedConfig Ranked{.ReplaceWithBotsEnabled = true, .BotConfig = {{.MaxEloValue = 5000, .Difficulty = "hard"}}};
    ContentRules Rules{[this]() -> const RankedConfig& { return Ranked; }, 1};
    vorlan::Referee TheReferee{[](const MatchOffer&) { return std::make_unique<IdleJudge>(); }, TheBooks};
};

// Authorities comes first among the bases, so it is built before the RoomService that gets
// pointers into it, and destroyed after it.
struct Rooms : Authorities, RoomService {
    Rooms() : RoomService({}, {.Rules = &Rules, .Accounts = &TheBooks, .Referee = &TheReferee}) {}
};

using Steps = std::vector<RoomRequest>;
const RoomRequest Greeting = Greet{CloudRegionCode::eu, "1"};

}  // namespace

template <class Record>
static std::string AsText(const Record& record) {
    return boost::json::serialize(WriteJson(record));
}

// The position of the notice among the alternatives of the variant. Guest::Told is indexed with
// it, so a notice made with default values is enough to ask for its kind.
static uint8_t NumberOf(const RoomNotice& notice) { return uint8_t(notice.index()); }

// Repeat("x=x", 3) gives "x=x OR x=x OR x=x". The comparison is there at least once, even if
// `times` is 0 or less. 140 times "x=x" make 3 + 139 * 7 = 976 characters.
static std::string Repeat(const std::string& comparison, int times) {
    std::string filter = comparison;
    while (--times > 0) filter += " OR " + comparison;
    return filter;
}

// Copies the first bot until the configuration takes at least 60,000 bytes, not far below the
// 65,535 at which Largest stops. One bot has to be there from the start, since bots[0] is what
// gets copied.
static sim::MatchSetup LargestMatch() {
    sim::MatchSetup match = sim::PrepareMatch({.Players = {"Spartacus"}, .Bots = {"Thor"}});
    std::vector<sim::PlayerConfig>& bots = match.RuntimeConfig.GameConfig.Bots;
    while (match.RuntimeConfig.ToByteArray().size() < 60'000) bots.push_back(bots[0]);
    match.Session.PlayerCount = Pests;
    match.Session.TicksPerSecond = TicksPerSecond;
    return match;
}

// The first guest goes the host's way, the others the guests' way, each after a greeting. `count`
// must be at least 1, or there is no front to return.
static Stage::Guest& Meet(Stage& stage, int count, const Steps& hostsWay, const Steps& guestsWay) {
    for (int i = 0; i < count; ++i) {
        std::vector<GameMessage> way{Ordered(Greeting)};
        for (const RoomRequest& step : i == 0 ? hostsWay : guestsWay) way.push_back(Ordered(step));
        stage.Invite("pest " + std::to_string(i), std::move(way));
    }
    return stage.Guests().front();
}

// The host gives each one.
static void TakePlaces(Stage& stage) {
    // Actors are counted from 1 and places from 0, both in the order of arrival: the host is actor
    // 1 in place 0, the last of twenty guests actor 20 in place 19.
    for (int i = 0; i < int(stage.Guests().size()); ++i)
        stage.Say(
            stage.Guests().front(), Ordered(RoomRequest(request::SetProperties{i + 1, {{PlayerKeys::RoomIndex, i}}})));
}

// The host leads all who are there into a match.
static void Fight(Stage& stage, const sim::MatchSetup& match) {
    // The steps build on one another: places, offer, entering, then each player's record, and the
    // beginning of the match last. Expects the guests to be in one room already, with the host in
    // front.
    Stage::Guest& host = stage.Guests().front();
    TakePlaces(stage);
    stage.Say(host, Ordered(RoomRequest(request::OfferMatch{{match.RuntimeConfig.ToByteArray(), match.Session, 1}})));
    for (Stage::Guest& guest : stage.Guests()) stage.Say(guest, Ordered(RoomRequest(EnterMatch{})));
    // Their accounts are asked meanwhile, on another thread.
    const auto isIn = [](const Stage::Guest& guest) { return guest.Told[NumberOf(notice::MatchEntered{})] > 0; };
    constexpr int MostLooks = 60'000;
    // Sleeps in real time but passes none on the stage, so the wait doesn't show in the scene's
    // clock. After some 60,000 looks, a minute or more, it gives up with an exception instead of
    // hanging.
    for (int looks = 0; !std::ranges::all_of(stage.Guests(), isIn); ++looks) {
        if (looks > MostLooks) throw std::runtime_error("Somebody doesn't get into his match.");
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        stage.Pass(0);
    }
    const sim::SimClientMessage record{.PayloadNumber = 1, .Payload = {.Payload = match.PlayerPayload(0)}};
    for (Stage::Guest& guest : stage.Guests()) stage.Say(guest, {Channel::Fast, sim::ToBytes(record)});
    stage.Pass(0.01);
    // Play counts its ticks from here. A value above 0 also tells Charge that there is a match;
    // without it, phrases of a match get an empty bill.
    stage.MatchBegan = stage.Now();
}

// A match's own message, whose sender claims that so many of the newest ticks haven't arrived.
static GameMessage Play(const Stage& stage, int missedTicks) {
    // Two seconds into a match, 240 - 10 = 230 is the first tick sent. With 50 missed ticks the
    // sender claims to have received 180, with 2000 he claims 0, as neither number may fall below
    // the beginning.
    const int32_t closed = std::max(0, int32_t((stage.Now() - stage.MatchBegan) * TicksPerSecond) - 10);
    sim::SimClientMessage message{.SentTime = int32_t(stage.Now() * 1000),
        .ReceivedTick = std::max(0, closed - missedTicks),
        .FirstTick = closed,
        .Inputs = std::vector<sim::SimSeatInput>(sim::MaxTicksInMessage)};
    for (int32_t tick = closed; sim::SimSeatInput & input : message.Inputs) {
        // Change touches just what begins with '~', so the filling has to come first. The tick as
        // its number makes the inputs differ from one tick to the next.
        input.Input.assign(17, '~');
        Largest::Change(input.Input, tick++);
    }
    return {Channel::Fast, sim::ToBytes(message)};
}

// Each is said over and over.
static std::vector<Steps> PhrasesAbout(const Visitor& visitor, const MatchOffer& offer) {
    // One property as a long text: a list of 450 expected players, written as JSON.
    const std::string invited = AsText(std::vector<ExpectedPlayer>(450, {"a", "", 0}));
    const std::string longest = Repeat("x=x", 140);
    MatchOffer moment = offer;
    // Largest passes over a field of the name Start, so this one gets its 2.4 million bytes by
    // hand, cut into messages.
    moment.Start = ToMessages({1000, std::vector<uint8_t>(2'400'000)});
    // What is left empty here is for Largest to fill, while a filter of one space counts as given
    // and stays. Pairs such as creating and leaving a room undo each other, so they can be
    // repeated. "room 1" and "room 2" are among those of PutRoomsAround, and "den" is the room of
    // the situations.
    return {
        {JoinLobby{std::string(400, '~')}},
        {WatchRooms{true}, WatchRooms{false}},
        {ListRooms{.Filter = " "}},
        {ListRooms{.Filter = Repeat("C5=C5", 32)}},
        {ListRooms{.Filter = longest}},
        {CreateRoom{.Visitor = visitor}, LeaveRoom{}},
        {CreateRoom{.Options = {.Properties = {{RoomKeys::Type, 2}}}, .Visitor = visitor}, LeaveRoom{true}},
        {CreateRoom{.Name = "next", .Visitor = visitor}, LeaveRoom{}},
        {JoinRoom{.Name = "den", .Visitor = visitor}, LeaveRoom{}},
        {JoinRoom{.Name = "room 1", .Visitor = visitor}, JoinRoom{.Name = "room 2", .Visitor = visitor}},
        {JoinRandomRoom{.Wish = {.Filter = longest}, .Visitor = visitor}},
        {LeaveRoom{true}},
        {request::SetProperties{0}},
        {request::SetProperties{1}},
        {request::SetProperties{2}},
        {request::SetProperties{1, {{PlayerKeys::Invited, invited}}}},
        {SetMaster{2}},
        {CloseConnection{2}},
        {CallProcedure{AllOthers}},
        {CallProcedure{Master}},
        {CallProcedure{AllOthers, SnapshotChunk::AskCall, {1}}},
        {CallProcedure{AllOthers, SnapshotChunk::Call}},
        {request::OfferMatch{offer}},
        {request::OfferMatch{moment}, EnterMatch{}},
        {EnterMatch{}},
    };
}

// All but the first one and the last one bring as many accounts as one address gets at once.
static std::vector<Situation> SituationsOf(const Visitor& visitor, const sim::MatchSetup& match) {
    const PropertyTable listed{{RoomKeys::Name, std::string(3000, 'x')}};
    RoomRequest den = CreateRoom{"den", {.LobbyKeys = {RoomKeys::Name}, .Properties = listed}, "", visitor},
                join = JoinRoom{"den", visitor};
    // Serves just to enlarge the two requests, apart from the service that is measured.
    Rooms judge;
    Enlarge(den, judge, Greeting);
    Enlarge(join, judge, Greeting);
    // Has to follow Enlarge: the tables start out empty, and erasing the first entry needs one to
    // be there.
    for (PropertyTable* table :
        {&std::get<CreateRoom>(den).Visitor.Player.Properties, &std::get<JoinRoom>(join).Visitor.Player.Properties})
        table->erase(table->begin());  // makes room for his place
    const RoomRequest over = CreateRoom{
        "den", {.Properties = {{RoomKeys::NextRoomName, "next"}, {RoomKeys::RematchRoomName, "den+"}}}, "", visitor};
    const RoomRequest named =
        JoinRoom{"den", {{0, "", {{PlayerKeys::PlayerName, std::string(15'000, 'x')}}}, visitor.ContentHash}};
    const RoomRequest quick = CreateRoom{"den", {.Properties = {{RoomKeys::Type, 2}}}, "", visitor};
    const PropertyTable ready{
        {PlayerKeys::SceneLoaded, true}, {PlayerKeys::Character, AsText(RoomCharacterRequest{.Character = "Thor"})}};

    // Captures by value, here and below, because the situations are kept in the scene and run
    // after this function has returned.
    const auto meet = [=](Stage& stage) -> Stage::Guest& { return Meet(stage, Pests, {den, join}, {join}); };
    // The guest returned is the one who speaks. A third entry names the kinds of phrases worth
    // measuring there, and Charge leaves an empty bill for the others; without it no phrase is
    // left out for its kind.
    return {
        {"outside", [](Stage& stage) -> Stage::Guest& { return Meet(stage, 1, {}, {}); }},
        {"host", meet},
        {"guest", [=](Stage& stage) -> Stage::Guest& { return meet(stage), stage.Guests()[1]; }},
        {"after a match",
            [=](Stage& stage) -> Stage::Guest& {
                // The room already names its next room and its rematch, and each visitor brings a
                // name of 15,000 characters.
                Meet(stage, Pests, {over, named}, {named});
                TakePlaces(stage);
                return stage.Guests()[1];
            }},
        {"among strangers",
            [=](Stage& stage) -> Stage::Guest& {
                Stage::Guest& first = Meet(stage, 4, {quick, join}, {join});
                // Here each guest sets his own properties, with actors counted from 1 in the order
                // of arrival.
                for (int actor = 1; Stage::Guest & guest : stage.Guests())
                    stage.Say(guest, Ordered(RoomRequest(request::SetProperties{actor++, ready})));
                return first;
            }},
        {"in a match",
            [=](Stage& stage) -> Stage::Guest& {
                Stage::Guest& host = meet(stage);
                Fight(stage, match);
                return host;
            }},
        {"in a match of developers",
            [=](Stage& stage) -> Stage::Guest& {
                Stage::Guest& host = meet(stage);
                // Has to come before Fight, so that they count as developers when the match is
                // offered.
                for (int actor = 1; Stage::Guest & guest : stage.Guests())
                    stage.Say(
                        guest, Ordered(RoomRequest(request::SetProperties{actor++, {{PlayerKeys::Develops, true}}})));
                Fight(stage, match);
                return host;
            },
            {"OfferMatch"}},
        {"in a long match",
            [=](Stage& stage) -> Stage::Guest& {
                Stage::Guest& host = Meet(stage, 1, {den, join}, {});
                Fight(stage, match);
                // 900 messages, a third of a second or 40 ticks apart, fill the 300 seconds. By
                // then Play's first tick is near 36,000, so that even 2000 missed ticks lie within
                // the match.
                for (int i = 0; i < 3 * SecondsOfLongMatch; ++i) {
                    stage.Say(host, Play(stage, 0));
                    stage.Pass(1 / 3.);
                }
                stage.Pass(2);  // in which nobody is heard
                return host;
            },
            {"CallProcedure", "EnterMatch", "LeaveRoom", "SimClientMessage"}},
    };
}

// As much as a room may hold, and as a list may tell of it.
static void PutRoomsAround(Stage& stage, const Visitor& visitor) {
    // 16,000 characters for each room, of which the lobby's list shows the 3000 of name and arena.
    const PropertyTable table{{RoomKeys::Name, std::string(1000, 'x')}, {RoomKeys::Arena, std::string(2000, 'x')},
        {"x", std::string(13'000, 'x')}};
    const RoomOptions options{.LobbyKeys = {RoomKeys::Arena, RoomKeys::Name}, .Properties = table};
    for (int i = 0; i < RoomsAround; ++i) {
        const std::string number = std::to_string(i);
        const RoomRequest room = CreateRoom{"room " + number, options, "", visitor};
        stage.Invite("host " + number, {Ordered(Greeting), Ordered(room)});
    }
    // The watchers come last, when the rooms have already been asked for.
    for (int i = 0; i < WatchersAround; ++i)
        stage.Invite("watcher " + std::to_string(i), {Ordered(Greeting), Ordered(RoomRequest(WatchRooms{true}))});
}

Scene SetRooms() {
    auto service = std::make_unique<Rooms>();
    // Read before the service is moved into the scene, since the pointer is null afterwards.
    // Visitors carry the hash of the very rules the service judges by.
    const Visitor visitor{.ContentHash = service->Rules.Identity().Content};
    const sim::MatchSetup match = LargestMatch();
    Scene scene{std::move(service), NumberOf(notice::RoomLeft{}), SituationsOf(visitor, match)};
    scene.Add(PhrasesAbout(visitor, {match.RuntimeConfig.ToByteArray(), match.Session, 1}), Greeting, Rooms());
    // One sender who is a little behind and one who is far behind. The last value marks them as
    // phrases of a match, which go over the fast channel, and the kind has to be spelt as in the
    // list of the long match.
    for (const int ticks : {50, 2'000})
        scene.Phrases.push_back(
            {"SimClientMessage", [=](const Stage& stage, const Stage::Guest&) { return Play(stage, ticks); }, true});
    // The stage refers to the service, so it is made once the scene owns it.
    scene.Around = std::make_unique<Stage>(*scene.Service, std::nullopt, 0);
    PutRoomsAround(*scene.Around, visitor);
    return scene;
}

}  // namespace vorlan
