#pragma once

#include <cstdint>
#include <thread>

namespace vorlan {

// Stands between clients and a server, and treats their packets as badly as the internet does.
class BadLine {
public:
    struct Quality {
        double Delay = 0.05;   // one way, in seconds
        double Jitter = 0.03;  // at most that much on top; packets overtake each other
        double Loss = 0.05;
        double Burst = 0;  // as wireless lines do it: delivers only that often, and then everything at once
    };
    BadLine(uint16_t serverPort, Quality quality);
    uint16_t Port() const { return port; }  // where clients find the server now

private:
    void Carry(const std::stop_token& stop, uint16_t serverPort, Quality quality);

    int listener = -1;
    uint16_t port = 0;
    std::jthread thread;
};

}  // namespace vorlan
