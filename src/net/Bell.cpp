/*
 * Wakes a polling thread through an eventfd, whose counter keeps a ring that comes before Wait.
 */
#include "net/Bell.h"

#include <poll.h>
#include <sys/eventfd.h>
#include <unistd.h>

#include <cerrno>
#include <system_error>

namespace vorlan {

Bell::Bell() : event(eventfd(0, EFD_NONBLOCK | EFD_CLOEXEC)) {
    if (event < 0) throw std::system_error(errno, std::generic_category(), "eventfd");
}

Bell::~Bell() { close(event); }

void Bell::Ring() { eventfd_write(event, 1); }

void Bell::Wait(int socket, int milliseconds) {
    pollfd both[]{{socket, POLLIN, 0}, {event, POLLIN, 0}};
    poll(both, 2, milliseconds);
    eventfd_t rings;
    // Takes all rings together, so several cause one waking. Without any it returns at once, as
    // the event doesn't block.
    eventfd_read(event, &rings);
}

}  // namespace vorlan
