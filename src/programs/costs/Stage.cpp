/*
 * Plays guests against a service by a clock set by hand, and weighs what they cause. Say lets Come
 * bring a guest in where needed, then goes through Call, which times the service and hangs up on
 * whoever it or his patience refuses. What the service sends meanwhile reaches the callback set up
 * in Come, which credits it by speaker and isAnybodyComing, so both must be set around the calls.
 */
#include "programs/costs/Stage.h"

#include <algorithm>
#include <ctime>
#include <utility>

namespace vorlan {

double ThreadSeconds() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
}

Stage::~Stage() {
    for (Guest& guest : guests) HangUp(guest);
}

Stage::Guest& Stage::Invite(std::string userId, std::vector<GameMessage> way) {
    Guest& guest = guests.emplace_back(Guest{std::move(userId), std::move(way)});
    Come(guest);
    return guest;
}

void Stage::Come(Guest& guest) {
    const bool isNew = !guest.Line;
    if (isNew) {
        if (!guest.Patience.Admits(now)) return;
        const auto hear = [this, &guest](const GameMessage& message) {
            if (!isAnybodyComing) sentBytes += message.bytes.size();
            IsAnybodyAnswered |= !isAnybodyComing;
            if (speaker && speaker != &guest) speaker->HeardBytes += message.bytes.size();
            if (message.channel == Channel::Fast) return;
            ++guest.Told[message.bytes[0]];
            if (message.bytes[0] == farewell) guest.IsOut = true;
        };
        guest.Line = service.Connect(guest.UserId, {hear, [&guest] { guest.Line.reset(); }});
    }
    guest.IsOut = false;
    isAnybodyComing = true;
    // A new line says the whole way; one that still stands has greeted already and starts at step
    // 1.
    for (size_t step = isNew ? 0 : 1; step < guest.Way.size() && guest.Line; ++step) Call(guest, guest.Way[step]);
    isAnybodyComing = false;
}

bool Stage::MaySay(const Guest& guest, Channel channel) const {
    // Asks a copy, so the guest's own patience stays as it was.
    Patience left = guest.Patience;
    return (guest.Line || left.Admits(now)) && left.Hears(channel, now) && left.Bears(guest.HeardBytes, now);
}

void Stage::Say(Guest& guest, const GameMessage& message) {
    if (!guest.Line || guest.IsOut) Come(guest);
    if (guest.Line) Call(guest, message);
    ++guest.Said;
}

void Stage::Call(Guest& guest, const GameMessage& message) {
    speaker = &guest;
    guest.HeardBytes = 0;
    const double before = ThreadSeconds();
    const bool isSound = guest.Patience.Hears(message.channel, now) && service.Receive(*guest.Line, message, now);
    longestCall = std::max(longestCall, ThreadSeconds() - before);
    speaker = nullptr;
    // A message that nobody else hears still weighs as much as its own bytes.
    guest.HeardBytes = std::max(guest.HeardBytes, message.bytes.size());
    if (!isSound || !guest.Patience.Bears(guest.HeardBytes, now)) HangUp(guest);
}

void Stage::HangUp(Guest& guest) {
    // The line is emptied before Disconnect runs, so whatever that calls back finds none.
    if (guest.Line) service.Disconnect(*std::exchange(guest.Line, {}));
}

double Stage::Pass(double seconds) {
    now += seconds;
    const double before = ThreadSeconds();
    isHurried = service.Update(now, {});
    return ThreadSeconds() - before + std::exchange(longestCall, 0);
}

}  // namespace vorlan
