/*
 * Keeps the local picture of a custom room: its settings, who sits at which place, and the
 * countdown to the match. Everybody rebuilds it in Refresh from the properties of the room and its
 * members. The master alone changes the room: he edits his copy of the settings, and Update
 * publishes it once a frame; he also gives seats and settles characters for the others. Guests
 * write wishes into their own properties and see the result when it comes back.
 */
#include "menu/room/CustomRoom.h"

#include "player/rooms/PhotonExtensionMethods.h"
#include "sim/rules/Matchmaking.h"

#include <algorithm>

namespace vorlan {

using namespace PhotonExtensionMethods;

// The client may be in a room already, so the picture is made at once and doesn't wait for news.
CustomRoom::CustomRoom(RoomClient& itsClient) : client(itsClient), news(client.Add(*this)) { Refresh(); }

bool CustomRoom::IsInside() const {
    return client.InRoom() && GetRoomType(client.CurrentRoom()) == RoomTypes::CustomRoom;
}

void CustomRoom::Update(double seconds) {
    // Counted outside a room too, since the limit on answers is measured by it.
    time += seconds;
    if (!IsInside()) return;
    // Guests are answered before the settings are published, so what the answers change goes out
    // in the same frame. After the start the answers go on, but nothing is published or counted
    // down any more.
    AnswerGuests();
    if (IsStarted(client.CurrentRoom())) return;
    if (hasUnpublished) Publish();
    CountDown(seconds);
}

// --- What everybody sees ---

void CustomRoom::OnJoinedRoom() {
    // A wish from the last room must not be repeated in this one.
    wantedCharacter.clear();
    if (!IsInside()) return;
    // The settings have to be read first, as OpenFirstPlaces adds to the places that are open
    // already. For guests ChangeSettings does nothing.
    TakeSettings();
    ChangeSettings([this](RoomProperties& changed) { OpenFirstPlaces(changed); });
    Refresh();
}

// Before anybody is given a place there have to be some.
void CustomRoom::OpenFirstPlaces(RoomProperties& rules) const {
    // Opens the lowest closed places until there are enough. If two are wanted and place 1 is
    // open, place 0 is added and the loop ends.
    for (int place = 0; place < maxAllowedPlayers && int(rules.playerSpots.size()) < onCreateDefaultPlayers; ++place)
        if (std::ranges::count(rules.playerSpots, place) == 0) rules.playerSpots.push_back(place);
}

void CustomRoom::OnLeftRoom() {
    players.clear();
    settings = {};
    hasUnpublished = false;
    countdown.reset();
    Changed.Call();
}

void CustomRoom::Refresh() {
    if (!IsInside()) return;
    // What the master is about to publish is newer than the room's table.
    if (!hasUnpublished || !client.IsMasterClient()) TakeSettings();
    // Needs the settings from above, for a seat exists only at an open place.
    SeatEverybody();
    // Remembered so that AskAgain can tell whether this wish was fulfilled after it has vanished
    // from the properties.
    if (const auto* asked = FindProperty<std::string>(client.LocalPlayer().Properties, PlayerKeys::CharacterRequest))
        wantedCharacter = *asked;
    // The master sees to himself at once; the others wait for the limit in AnswerGuests.
    if (client.IsMasterClient()) {
        GiveSeat(client.LocalPlayer());
        SettleCharacter(client.LocalPlayer());
    }
    // Set for guests as well; AnswerGuests takes it back from whoever isn't master.
    hasToAnswer = true;
    AnswerGuests();
    AskAgain();
    Changed.Call();
}

void CustomRoom::TakeSettings() {
    hasUnpublished = false;
    // A room without readable settings gets the default ones. Places out of range are dropped here
    // together with their bots, so the code below can rely on the range.
    settings = GetRoomProperties(client.CurrentRoom()->Properties).value_or(RoomProperties());
    auto isNoPlace = [this](int place) { return place < 0 || place >= maxAllowedPlayers; };
    std::erase_if(settings.playerSpots, isNoPlace);
    if (settings.playerSpots.empty()) OpenFirstPlaces(settings);  // its host has gone before he could
    std::erase_if(settings.roomAISpots, [&](const RoomAISpot& spot) { return isNoPlace(spot.roomIndex); });
}

// Of two with the same place the one who came first has it, and people come before bots.
void CustomRoom::SeatEverybody() {
    players.clear();
    // Inserting leaves a place that is taken as it is, and that decides who keeps it. A bot who
    // loses his place this way stays in the settings and returns when it is free.
    for (const RoomMember& member : client.CurrentRoom()->Players)
        if (std::optional<RoomPlayer> seat = SeatOf(member)) players.insert({seat->roomIndex, *seat});
    for (const RoomAISpot& spot : settings.roomAISpots)
        if (IsOpen(spot.roomIndex)) players.insert({spot.roomIndex, SeatOf(spot)});
    DressApart();
}

// Two with the same fighter look as different here as they will in the arena.
void CustomRoom::DressApart() {
    std::vector<sim::PlayerConfig> people, bots;
    // Whoever has no character yet is left out and keeps his colours.
    for (const auto& [place, player] : players)
        if (player.HasCharacter())
            (player.IsAI() ? bots : people)
                .push_back({.Character = player.characterRequest.Character,
                    .ColorPaletteIndex = player.colorPaletteIndex,
                    .IndexInRoom = place,
                    .SkinIndex = player.skinIndex});
    for (const auto [place, colours] : sim::ColoursInMatch(std::move(people), std::move(bots)))
        players.at(place).colorPaletteIndex = colours;
}

static bool IsFighter(const RoomCharacterRequest& request) {
    const std::optional<sim::Characters> character = sim::FindCharacters(request.Character);
    // An unknown name and Random both count as no fighter yet.
    return character && *character != sim::Characters::Random;
}

std::optional<RoomPlayer> CustomRoom::SeatOf(const RoomMember& member) const {
    const int32_t* place = FindProperty<int32_t>(member.Properties, PlayerKeys::RoomIndex);
    // A member without a place, one who watches, and one whose place has been closed get no seat.
    // For the last the master finds a new one in GiveSeat.
    if (!place || IsSpectator(member) || !IsOpen(*place)) return std::nullopt;
    RoomPlayer seat{.roomIndex = *place, .teamId = GetTeamId(member), .player = member.ActorNumber};
    // A team outside the range falls back to the one with the number of the place.
    if (seat.teamId < 0 || seat.teamId >= maxAllowedPlayers) seat.teamId = seat.roomIndex;
    seat.isReady = TryGetProperty<bool>(member.Properties, PlayerKeys::Ready).value_or(false);
    seat.colorPaletteIndex = std::max(0, GetColorPaletteIndex(member));
    seat.skinIndex = GetSkinIndex(member);
    const auto request = GetCharacterConfig(member.Properties);
    // Without a proper fighter the seat stays, but HasCharacter keeps its owner from getting
    // ready.
    if (request && IsFighter(*request)) seat.characterRequest = *request;
    return seat;
}

RoomPlayer CustomRoom::SeatOf(const RoomAISpot& spot) const {
    RoomPlayer seat{.roomIndex = spot.roomIndex, .teamId = spot.teamId};
    if (seat.teamId < 0 || seat.teamId >= maxAllowedPlayers) seat.teamId = seat.roomIndex;
    seat.colorPaletteIndex = std::max(0, spot.colorPaletteIndex);
    seat.skinIndex = spot.skinIndex;
    if (IsFighter(spot.characterRequest)) seat.characterRequest = spot.characterRequest;
    // Nobody presses ready for a bot; having a fighter is enough.
    seat.isReady = seat.HasCharacter();
    return seat;
}

const RoomPlayer* CustomRoom::Find(int place) const {
    auto found = players.find(place);
    return found == players.end() ? nullptr : &found->second;
}

const RoomPlayer* CustomRoom::LocalPlayer() const {
    const int local = client.LocalPlayer().ActorNumber;
    auto found = std::ranges::find_if(players, [=](const auto& entry) { return entry.second.player == local; });
    // The actor number 0 belongs to nobody in a room, so it finds no seat.
    return found == players.end() || local == 0 ? nullptr : &found->second;
}

int CustomRoom::PeopleSitting() const {
    return int(std::ranges::count_if(players, [](const auto& entry) { return !entry.second.IsAI(); }));
}

bool CustomRoom::IsOpen(int place) const { return std::ranges::count(settings.playerSpots, place) > 0; }

std::vector<int> CustomRoom::FreePlaces() const {
    std::vector<int> free;
    // In rising order, which is why GiveSeat hands out the lowest place first.
    for (int place = 0; place < maxAllowedPlayers; ++place)
        if (IsOpen(place) && !players.contains(place)) free.push_back(place);
    return free;
}

// A room grows with its friends until its host is ready.
std::vector<int> CustomRoom::PlacesForFriends() const {
    std::vector<int> places = FreePlaces();
    // Closed places come after the free ones, so a caller who takes the first opens a new one only
    // if he must. With 2 free and 1 closed the result is 2, 1.
    for (int place = 0; place < maxAllowedPlayers && IsSettingUp(); ++place)
        if (!IsOpen(place)) places.push_back(place);
    return places;
}

// Whoever leads may have come back just now, and has no seat yet.
bool CustomRoom::IsSettingUp() const {
    const RoomMember* master =
        IsInside() ? client.CurrentRoom()->FindPlayer(client.CurrentRoom()->MasterActor) : nullptr;
    // Follows master without a check, so the test for null has to stay in front of it in the
    // return below.
    const auto isReady = [=](const auto& entry) {
        return entry.second.player == master->ActorNumber && entry.second.isReady;
    };
    return master && !IsSpectator(*master) && std::ranges::none_of(players, isReady);
}

bool CustomRoom::IsHost() const {
    // The host is found by his user id in the room's data, the master by the connection. They can
    // differ after the host has lost his line.
    return IsInside() && GetHostPlayerId(*client.CurrentRoom()) == GetUserId(client.LocalPlayer());
}

bool CustomRoom::CanChange(const RoomPlayer& player) const {
    // A bot belongs to whoever is master now; a person is changed by himself alone, not even by
    // the master.
    return player.IsAI() ? client.IsMasterClient() : player.player == client.LocalPlayer().ActorNumber;
}

// --- What the master does for all ---

// They may change something all the time, and the service would hang up on whoever answers each of them at once.
void CustomRoom::AnswerGuests() {
    hasToAnswer &= client.IsMasterClient();
    // With no answer left the flag stays set, and a later frame tries again. So many changes in a
    // short time end in one round.
    if (!hasToAnswer || !answers.IsAnyLeft(time)) return;
    answers.Take(time);
    // Cleared before the round, so that news arriving through it can ask for another.
    hasToAnswer = false;
    LeadRoom();
}

void CustomRoom::LeadRoom() {
    SitDown();
    ShowToOthers();
    // Walks over a copy, since the calls inside change members and the list belongs to the client.
    for (const RoomMember& member : std::vector(client.CurrentRoom()->Players)) {
        GiveSeat(member);
        SettleCharacter(member);
    }
    // A seat that somebody has left would keep all waiting. The next time he gets ready it is closed.
    if (const RoomPlayer* local = LocalPlayer(); local && local->isReady && !IsFull()) SetReady(false);
    TellOccupants();
    // The number of people is part of the settings. It is only marked here, and Publish writes it.
    if (settings.PlayablePlayersCount != PeopleSitting()) hasUnpublished = true;
}

// Who only watches leads nobody who fights. So there is nobody left to watch.
void CustomRoom::SitDown() {
    // Without expected players nobody is left to fight, and before the start the one who watches
    // can still take a seat.
    const bool isAbandoned = !IsStarted(client.CurrentRoom()) && GetExpectedPlayers(client.CurrentRoom()).empty();
    if (IsSpectator(client.LocalPlayer()) && isAbandoned)
        client.SetLocalProperties({{PlayerKeys::Spectator, {}}, {PlayerKeys::Initial, {}}});
}

// Whoever led the room before may have hidden it.
void CustomRoom::ShowToOthers() {
    if (client.OfflineMode()) return;
    // Sent only where something differs, as this runs in every round.
    if (!client.CurrentRoom()->Visible) client.SetVisible(true);
    if (IsPrivate(*client.CurrentRoom())) client.SetRoomProperties({{RoomKeys::Private, 0}});
}

// Everybody begins in the team of his own seat.
int CustomRoom::TeamAt(int place) const {
    const RoomPlayer* player = Find(place);
    return player ? player->teamId : place;
}

bool CustomRoom::HasSeat(const RoomMember& member) const {
    return std::ranges::any_of(players, [&](const auto& entry) { return entry.second.player == member.ActorNumber; });
}

void CustomRoom::GiveSeat(const RoomMember& member) {
    if (IsSpectator(member) || hasUnpublished || HasSeat(member)) return;  // places may be about to open
    // MakeRoom changes the settings, so the member has to wait. Publishing them leads to Refresh
    // and another round, which finds the place free.
    if (FreePlaces().empty() && MakeRoom()) return;
    if (FreePlaces().empty()) {
        // No place can be made, so somebody has to watch. If that is the newcomer himself, no
        // place becomes free and the next check ends it. If it is somebody seated, his place goes
        // to the newcomer.
        client.SetPlayerProperties(
            WhoWatchesFor(member).ActorNumber, {{PlayerKeys::Spectator, true}, {PlayerKeys::Initial, true}});
        SeatEverybody();
    }
    const std::vector<int> free = FreePlaces();
    if (free.empty()) return;
    const int place = free.front();
    client.SetPlayerProperties(member.ActorNumber, {{PlayerKeys::RoomIndex, place}, {PlayerKeys::TeamId, place}});
    // Seated anew after each gift, so the next member in the same round doesn't get this place
    // too.
    SeatEverybody();
}

// Whoever finds no place, unless it is his own room: others may have come while he had lost his line.
const RoomMember& CustomRoom::WhoWatchesFor(const RoomMember& member) const {
    if (!IsHost() || member.ActorNumber != client.LocalPlayer().ActorNumber) return member;
    std::vector<const RoomMember*> others = client.OtherPlayers();
    std::erase_if(others, [this](const RoomMember* other) { return !HasSeat(*other); });
    // Of those who have a seat the last in the client's list gives way. With no such other the
    // host himself has to watch.
    return others.empty() ? member : *others.back();
}

// Where all places are taken a bot gives way to a friend.
bool CustomRoom::MakeRoom() {
    // Once the master is ready, the room neither grows nor loses bots for newcomers.
    if (!IsSettingUp()) return false;
    const std::vector<int> places = PlacesForFriends();
    // GiveSeat comes here with no free place, so an entry is a closed one to open. Without one,
    // all are open and taken, and a bot has to go.
    if (places.empty()) return DismissBot();
    OpenPlace(places.front());
    return true;
}

bool CustomRoom::DismissBot() {
    const auto bot = std::ranges::find_if(players, [](const auto& entry) { return entry.second.IsAI(); });
    if (bot == players.end()) return false;
    RemoveBot(bot->first);
    return true;
}

void CustomRoom::ExpectFriends(int count) {
    if (!client.IsMasterClient() || !IsSettingUp()) return;
    // One bot goes for a call, however many are missing: with 3 friends and 2 places as well as
    // with 5 and 2.
    if (count > int(PlacesForFriends().size())) DismissBot();
}

void CustomRoom::SettleCharacter(const RoomMember& member) {
    const auto* request = FindProperty<std::string>(member.Properties, PlayerKeys::CharacterRequest);
    if (!request) return;
    // The wish is removed in the same call that settles it, so it isn't settled again in the next
    // round. A wish that came in between may be lost with it, which AskAgain makes good.
    client.SetPlayerProperties(
        member.ActorNumber, {{PlayerKeys::Character, *request}, {PlayerKeys::CharacterRequest, {}}});
    SeatEverybody();
}

// For the list of rooms.
void CustomRoom::TellOccupants() {
    std::string text;
    for (int place = 0; place < maxAllowedPlayers; ++place) {
        // Closed places are skipped but keep their numbers. With a person at 0, 1 closed, a bot at
        // 2 and 3 free, the lines are 1 with his name, 3 with AI and 4 with a dash.
        if (!IsOpen(place)) continue;
        const RoomPlayer* player = Find(place);
        const RoomMember* member = player ? client.CurrentRoom()->FindPlayer(player->player) : nullptr;
        const std::string name = !player ? "-" : member ? GetPlayerName(*member) : "AI";
        text += (text.empty() ? "" : "\n") + Format("{0}. {1}", {place + 1, name});
    }
    const auto* known = FindProperty<std::string>(client.CurrentRoom()->Properties, RoomKeys::Occupants);
    // An unchanged text isn't sent, as this runs in every round.
    if (!known || *known != text) client.SetRoomProperties({{RoomKeys::Occupants, text}});
}

// The one way for the master to edit the settings. The change shows here at once and is marked,
// which keeps Refresh from overwriting it with the room's older table until Publish has sent it.
void CustomRoom::ChangeSettings(const std::function<void(RoomProperties&)>& change) {
    if (!IsInside() || !client.IsMasterClient()) return;
    change(settings);
    hasUnpublished = true;
    SeatEverybody();
    Changed.Call();
}

// Teams stay as they were chosen. For all against all the master and his bots are back in their own ones; guests go there
// themselves.
void CustomRoom::ChangeGameType(GameTypes gameType) {
    // ChangeSettings would refuse a guest anyway, but the team change below would still reach his
    // own properties.
    if (!client.IsMasterClient()) return;
    ChangeSettings([=](RoomProperties& changed) {
        changed.GameType = gameType;
        if (gameType != GameTypes::FreeForAll) return;
        for (RoomAISpot& spot : changed.roomAISpots) spot.teamId = spot.roomIndex;
    });
    const RoomPlayer* local = LocalPlayer();
    if (local && gameType == GameTypes::FreeForAll) ChangeTeamId(local->roomIndex, local->roomIndex);
}

// All changes of a frame are one for the others.
void CustomRoom::Publish() {
    hasUnpublished = false;
    // Whoever lost the lead between the change and this frame drops his changes and takes the
    // room's table again.
    if (!client.IsMasterClient()) return Refresh();
    settings.PlayablePlayersCount = PeopleSitting();
    // The table goes out as a whole, not as single changes, so two masters writing at once would
    // replace each other's.
    client.SetRoomProperties({{RoomKeys::Settings, AsJson(settings)}});
    Refresh();
}

void CustomRoom::AddBot(int place, RoomCharacterRequest request) {
    // Places that are closed or taken are refused, so whoever wants a bot at a closed place opens
    // it first.
    if (players.contains(place) || !IsOpen(place)) return;
    ChangeSettings([&](RoomProperties& changed) {
        std::erase_if(changed.roomAISpots, [=](const RoomAISpot& spot) { return spot.roomIndex == place; });
        RoomAISpot spot{.roomIndex = place, .teamId = place, .characterRequest = std::move(request)};
        changed.roomAISpots.push_back(std::move(spot));
    });
}

void CustomRoom::RemoveBot(int place) {
    ChangeSettings([=](RoomProperties& changed) {
        std::erase_if(changed.roomAISpots, [=](const RoomAISpot& spot) { return spot.roomIndex == place; });
    });
}

void CustomRoom::OpenPlace(int place) {
    // A place listed twice would make the room seem larger to PossibleTeams, which counts the
    // entries.
    if (IsOpen(place) || place < 0 || place >= maxAllowedPlayers) return;
    ChangeSettings([=](RoomProperties& changed) { changed.playerSpots.push_back(place); });
}

void CustomRoom::ClosePlace(int place) {
    const RoomPlayer* player = Find(place);
    // A place isn't closed under a person. A bot leaves together with it, else he would return
    // when it opens again.
    if (player && !player->IsAI()) return;
    ChangeSettings([=](RoomProperties& changed) {
        std::erase(changed.playerSpots, place);
        std::erase_if(changed.roomAISpots, [=](const RoomAISpot& spot) { return spot.roomIndex == place; });
    });
}

void CustomRoom::Kick(int place) {
    const RoomPlayer* player = Find(place);
    const RoomMember* member = player && IsInside() ? client.CurrentRoom()->FindPlayer(player->player) : nullptr;
    // Goes by host, not by master. For a bot no member is found, so nothing happens; RemoveBot is
    // for those.
    if (!member || !IsHost()) return;
    const RoomMessage message{.Header = "Room", .Message = "You have been kicked from the room"};
    // The message goes first, since after the connection is closed it could no longer reach him.
    client.SetPlayerProperties(member->ActorNumber, {{PlayerKeys::Message, AsJson(message)}});
    client.CloseConnection(member->ActorNumber);
}

// --- What each may choose ---

void CustomRoom::SelectCharacter(int place, const RoomCharacterRequest& request, sim::NullableInt skinIndex) {
    const RoomPlayer* player = Find(place);
    if (!player || !CanChange(*player)) return;
    // A person, the master included, puts down a wish that the master settles later. A bot has no
    // properties of his own, so his choice goes straight into the settings.
    if (!player->IsAI()) {
        return client.SetLocalProperties({{PlayerKeys::CharacterRequest, AsJson(request)},
            {PlayerKeys::ColorPalette, request.Gear.ColorPaletteIndex}, {PlayerKeys::SkinIndex, AsJson(skinIndex)}});
    }
    ChangeSettings([&](RoomProperties& changed) {
        for (RoomAISpot& spot : changed.roomAISpots) {
            if (spot.roomIndex != place) continue;
            spot.characterRequest = request;
            spot.colorPaletteIndex = request.Gear.ColorPaletteIndex;
            spot.skinIndex = skinIndex;
        }
    });
}

// The master may have settled an older choice while this one was on its way, and thrown this one away with it.
void CustomRoom::AskAgain() {
    const RoomMember& local = client.LocalPlayer();
    const auto* settled = FindProperty<std::string>(local.Properties, PlayerKeys::Character);
    const bool isAsked = local.Properties.contains(PlayerKeys::CharacterRequest);
    // While a wish is still on its way there is nothing to compare. Say A was asked for, then B,
    // and the master settled A and removed the wish: A isn't B, so B is asked for again. Once B is
    // settled the wish is forgotten.
    if (wantedCharacter.empty() || isAsked || !settled) return;
    if (*settled == wantedCharacter) wantedCharacter.clear();
    else client.SetLocalProperties({{PlayerKeys::CharacterRequest, wantedCharacter}});
}

std::vector<int> CustomRoom::PossibleTeams(int place) const {
    std::vector<int> teams;
    // Begins with the team after the place's own number and ends with that one: with four places,
    // place 1 gets 2, 3, 0, 1.
    for (int step = 1; step <= maxAllowedPlayers; ++step) {
        const int team = (place + step) % maxAllowedPlayers;
        auto isInTeam = [=](const auto& entry) { return entry.second.teamId == team; };
        // One open place has to remain for an opponent. With four open places a team of two is
        // offered, one of three isn't. The player himself counts in the team he is in.
        if (std::ranges::count_if(players, isInTeam) < int(settings.playerSpots.size()) - 1) teams.push_back(team);
    }
    return teams;
}

bool CustomRoom::MayChangeTeam(int place) const {
    const RoomPlayer* player = Find(place);
    if (!player) return false;
    auto isTeammate = [=](const auto& entry) { return entry.first != place && entry.second.teamId == player->teamId; };
    // Without teams a change is allowed only to leave a team shared with somebody, as may remain
    // after the game type was changed.
    return settings.GameType == GameTypes::Teams || std::ranges::any_of(players, isTeammate);
}

void CustomRoom::ChangeTeamId(int place, int teamId) {
    const RoomPlayer* player = Find(place);
    if (!player || !CanChange(*player)) return;
    if (!player->IsAI()) return client.SetLocalProperties({{PlayerKeys::TeamId, teamId}});
    ChangeSettings([=](RoomProperties& changed) {
        for (RoomAISpot& spot : changed.roomAISpots)
            if (spot.roomIndex == place) spot.teamId = teamId;
    });
}

// --- From ready to the start ---

bool CustomRoom::HasOpponent() const {
    const RoomPlayer* local = LocalPlayer();
    // Follows local without a check, so the return below tests it first.
    auto isOpponent = [=](const auto& entry) { return entry.second.teamId != local->teamId; };
    return local && std::ranges::any_of(players, isOpponent);
}

bool CustomRoom::MayBeReady() const {
    const RoomPlayer* local = LocalPlayer();
    if (!local || !local->HasCharacter() || !HasOpponent()) return false;
    auto isReadyBot = [](const auto& entry) { return !entry.second.IsAI() || entry.second.isReady; };
    // A guest can be ready while bots still lack a fighter. The master can't, as choosing for them
    // is up to him.
    return !client.IsMasterClient() || std::ranges::all_of(players, isReadyBot);
}

void CustomRoom::SetReady(bool isReady) {
    if (!IsInside() || (isReady && !MayBeReady())) return;
    // Getting ready closes what is free, which works for the master alone. Taking it back doesn't
    // open the places again.
    if (isReady)
        for (int place : FreePlaces()) ClosePlace(place);
    client.SetLocalProperties({{PlayerKeys::Ready, isReady}});
}

bool CustomRoom::EverybodyIsReady() const {
    auto isReady = [](const auto& entry) { return entry.second.isReady; };
    const auto playing = std::ranges::count_if(
        client.CurrentRoom()->Players, [](const RoomMember& member) { return !IsSpectator(member); });
    // Somebody who has just come and has no seat yet isn't among players. Comparing the numbers
    // keeps the match from starting without him.
    return !players.empty() && std::ranges::all_of(players, isReady) && PeopleSitting() == playing;
}

// The host may have come back while the others were told to begin without him.
bool CustomRoom::HasBegun() const { return IsStarted(client.CurrentRoom()) && client.IsSettled(RoomKeys::Start); }

// Each counts for himself; whoever is master when it is over begins the match.
void CustomRoom::CountDown(double seconds) {
    // If somebody leaves or is no longer ready, the count is dropped and later begins from the
    // full time.
    if (!IsFull() || !EverybodyIsReady()) countdown.reset();
    else if (!countdown) countdown = totalCountdown - client.Ping() / 2000;  // on slow lines whole seconds less
    else *countdown -= seconds;
    if (!client.IsMasterClient()) return;
    // The count stays at or below zero until the client reports the room as closed, so nobody
    // slips in at the start.
    if (countdown && *countdown <= 0 && client.IsClosed()) BeginMatch();
    // Closed as soon as the count runs and open again when it is dropped. Offline it stays closed.
    const bool shouldBeOpen = !countdown && !client.OfflineMode();
    if (client.CurrentRoom()->Open != shouldBeOpen) client.SetOpen(shouldBeOpen);
}

// Nobody fights as somebody whom he no longer wants to be.
void CustomRoom::BeginMatch() {
    // Wishes still waiting for the limit are settled now, without regard to it, as the match takes
    // the characters that are settled.
    if (std::exchange(hasToAnswer, false)) LeadRoom();
    // If that round changed the settings, the start waits. Update publishes them first, and
    // CountDown comes here again if all are still ready.
    if (!hasUnpublished) client.SetRoomProperties({{RoomKeys::Start, true}});
}

}  // namespace vorlan
