#pragma once

#include "services/rooms/RoomMessages.h"
#include "services/rooms/SnapshotChunk.h"

#include <future>

namespace vorlan {

// Members of a room who wait for the frame of its match, until the referee has it.
class FrameRequests {
public:
    struct Answer {
        int Actor = 0;
        notice::ProcedureCalled Piece;
    };

    // Another member was asked.
    void Add(int caller, int asked, std::future<PackedFrame> frame);
    bool IsWaiting(int caller) const;
    std::vector<Answer> TakeAnswers();  // in the name of whoever was asked

private:
    struct Request {
        int Caller = 0, Asked = 0;
        std::future<PackedFrame> Frame;
    };
    std::vector<Request> requests;
};

}  // namespace vorlan
