#pragma once

#include "services/rooms/RoomMessages.h"
#include "services/rooms/SnapshotChunk.h"

#include <future>
#include <map>

namespace vorlan {

// Members of a room who wait for the frame of its running match. The referee tells it. Where he can't, or takes long, another
// member does, and the next one after some seconds without a piece of it.
class FrameRequests {
public:
    struct Call {
        int Actor = 0;  // who is called
        notice::ProcedureCalled What;
    };

    // The answer comes in the name of whoever was asked last. The frame is the referee's; no future of a match that he can't
    // follow.
    void Add(int caller, int asked, std::shared_future<PackedFrame> frame, double now);
    void Hear(int member, const std::vector<uint8_t>& piece, double now);
    void Forget(int member);  // he has left
    bool IsEmpty() const { return requests.empty() && testimonies.empty(); }

    // Now and then. Members are asked in that order; without any the referee alone is believed.
    std::vector<Call> Update(double now, const std::vector<int>& witnesses);

private:
    struct Request {
        int Caller = 0, Asked = 0;
        std::shared_future<PackedFrame> Frame;
        double Time = 0;
        int Witness = 0;               // who is to tell it, 0 for nobody yet
        std::vector<int> Witnesses{};  // the next ones
    };
    // What a member tells goes to all who wait for it, so that no game has to answer each of many.
    struct Testimony {
        double AskedTime = 0, HeardTime = 0;
        int32_t Tick = 0;
        size_t Size = 0;
        PackedFrame Pieces{};
        bool IsWhole = false;

        bool Add(const std::vector<uint8_t>& piece);  // false when it doesn't fit
    };

    void PutLast(int witness, int caller);
    const PackedFrame* FrameFor(
        Request& request, double now, const std::vector<int>& witnesses, std::vector<Call>& calls);
    void AskNext(Request& request, double now, const std::vector<int>& witnesses, std::vector<Call>& calls);

    std::vector<Request> requests;
    std::map<int, Testimony> testimonies;  // by member
    // Whom a caller asks after all others, the last one at the end: who has told him a frame, since it may have been false and
    // whoever can't play his leaves the room and comes back. For every caller, as 0, whoever was asked in vain.
    std::vector<std::pair<int, int>> spent;
};

}  // namespace vorlan
