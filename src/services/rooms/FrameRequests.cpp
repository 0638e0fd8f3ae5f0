/*
 * Gets the frame of a running match to those who wait for it: the referee's if his future brings
 * one, otherwise what another member tells. Add and Hear take down what comes in, and Update does
 * the rest: it first drops stale testimonies, then serves each request or asks a witness for it,
 * and returns the calls to send. A request finds its testimony by the witness's number, so many
 * can wait for one.
 */
#include "services/rooms/FrameRequests.h"

#include "base/TaskThread.h"

#include <algorithm>

namespace vorlan {
namespace {

constexpr double Patience = 3;      // seconds with whoever says nothing
constexpr double LongestTale = 10;  // that a member is at a frame. No game waits for longer than 15
constexpr size_t MostPieces = 50;   // of it
constexpr int Everybody = 0;        // among callers

}  // namespace

void FrameRequests::Add(int caller, int asked, std::shared_future<PackedFrame> frame, double now) {
    const auto known = std::ranges::find(requests, caller, &Request::Caller);
    // Who asks again while he waits keeps his first future, time and witness. Only the number
    // under which he gets the answer changes.
    if (known == requests.end()) requests.push_back({caller, asked, std::move(frame), now});
    else known->Asked = asked;
}

void FrameRequests::Forget(int member) {
    std::erase_if(requests, [=](const Request& request) { return request.Caller == member; });
    // Requests that were waiting for him find no testimony in the next Update and ask another. The
    // spent pairs stay, for a caller who comes back under the same number.
    for (Request& request : requests) std::erase(request.Witnesses, member);
    testimonies.erase(member);
}

void FrameRequests::Hear(int member, const std::vector<uint8_t>& piece, double now) {
    const auto found = testimonies.find(member);
    if (found == testimonies.end() || found->second.IsWhole) return;  // nobody has asked him
    found->second.HeardTime = now;
    if (found->second.Add(piece)) return;
    testimonies.erase(found);
    PutLast(member, Everybody);
}

void FrameRequests::PutLast(int witness, int caller) {
    std::erase(spent, std::pair(witness, caller));
    spent.emplace_back(witness, caller);
}

bool FrameRequests::Testimony::Add(const std::vector<uint8_t>& piece) {
    const std::optional<SnapshotChunk> chunk = ReadSnapshotChunk(piece);
    if (!chunk || (!Pieces.empty() && chunk->Tick != Tick)) return false;
    Pieces.push_back(piece);
    Tick = chunk->Tick;
    Size += chunk->Data.size();
    IsWhole = chunk->Last && Size == size_t(chunk->TotalSize);
    // A last piece that leaves the sum short, or 50 pieces without a last one, make the whole
    // testimony unfit.
    return IsWhole || (!chunk->Last && Pieces.size() < MostPieces);
}

std::vector<FrameRequests::Call> FrameRequests::Update(double now, const std::vector<int>& witnesses) {
    std::vector<Call> calls;
    std::erase_if(testimonies, [&](const auto& each) {
        const Testimony& told = each.second;
        // A witness asked at 100 loses his turn after 103 if he is silent, and after 110 if he
        // sends a piece every second. A whole testimony stays for 3 s after its last piece, to
        // serve those who ask meanwhile.
        const bool isInVain = !told.IsWhole && now > std::min(told.HeardTime + Patience, told.AskedTime + LongestTale);
        if (isInVain) PutLast(each.first, Everybody);
        return isInVain || now > told.HeardTime + Patience;
    });
    std::erase_if(requests, [&](Request& request) {
        const PackedFrame* frame = FrameFor(request, now, witnesses, calls);
        if (!frame) return false;
        for (const std::vector<uint8_t>& piece : *frame)
            calls.push_back({request.Caller, {request.Asked, SnapshotChunk::Call, piece}});
        return true;
    });
    return calls;
}

const PackedFrame* FrameRequests::FrameFor(
    Request& request, double now, const std::vector<int>& witnesses, std::vector<Call>& calls) {
    const bool isAnswered = HasAnswer(request.Frame);
    // Looked at first in each Update, so a late referee still wins over a witness already asked.
    if (isAnswered && !request.Frame.get().empty()) return &request.Frame.get();
    const bool isOnItsWay = request.Frame.valid() && !isAnswered && now <= request.Time + Patience;
    if (isOnItsWay) return nullptr;
    if (!testimonies.contains(request.Witness)) AskNext(request, now, witnesses, calls);
    const auto told = testimonies.find(request.Witness);
    if (told == testimonies.end() || !told->second.IsWhole) return nullptr;
    PutLast(request.Witness, request.Caller);
    return &told->second.Pieces;
}

// His own game comes last: it may still know the match if only his line was lost.
void FrameRequests::AskNext(Request& request, double now, const std::vector<int>& witnesses, std::vector<Call>& calls) {
    std::vector<int>& next = request.Witnesses;
    if (next.empty()) {
        next = witnesses;
        std::vector<int> last;
        for (const auto& [witness, caller] : spent)
            if (caller == Everybody || caller == request.Caller) last.push_back(witness);
        last.push_back(request.Caller);
        // With witnesses 1, 2, 9, caller 9 and 1 spent, last is 1, 9: the list becomes 2, 9, 1 and
        // then 2, 1, 9.
        for (const int each : last)
            if (const auto found = std::ranges::find(next, each); found != next.end())
                std::rotate(found, found + 1, next.end());
    }
    if (next.empty()) return;
    request.Witness = next.front();
    next.erase(next.begin());
    // Where another request has already asked this witness, nothing is inserted and no second call
    // goes out.
    if (testimonies.try_emplace(request.Witness, Testimony{.AskedTime = now, .HeardTime = now}).second)
        calls.push_back({request.Witness, {request.Caller, SnapshotChunk::AskCall, {}}});
}

}  // namespace vorlan
