#pragma once

namespace vorlan {

// Wakes a thread that waits for its network when another one has something for it to send.
class Bell {
public:
    Bell();
    ~Bell();
    Bell(const Bell&) = delete;
    Bell& operator=(const Bell&) = delete;

    void Ring();
    // Until the socket has heard something, the bell has rung since the last time, or so much time has passed.
    void Wait(int socket, int milliseconds);

private:
    int event;
};

}  // namespace vorlan
