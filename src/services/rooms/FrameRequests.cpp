#include "services/rooms/FrameRequests.h"

#include <algorithm>

namespace vorlan {

void FrameRequests::Add(int caller, int asked, std::future<PackedFrame> frame) {
    requests.push_back({caller, asked, std::move(frame)});
}

bool FrameRequests::IsWaiting(int caller) const { return std::ranges::count(requests, caller, &Request::Caller) > 0; }

std::vector<FrameRequests::Answer> FrameRequests::TakeAnswers() {
    std::vector<Answer> answers;
    std::erase_if(requests, [&](Request& request) {
        if (request.Frame.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return false;
        for (std::vector<uint8_t>& message : request.Frame.get())
            answers.push_back({request.Caller, {request.Asked, SnapshotChunk::Call, std::move(message)}});
        return true;
    });
    return answers;
}

}  // namespace vorlan
