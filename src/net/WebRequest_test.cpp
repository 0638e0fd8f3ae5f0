/*
 * Checks that a request gets its answer although the connection kept from the one before has gone
 * silent. Forgetful serves from a thread of its own on the loopback address, and the test polls as
 * a game's frames would.
 */
#include "net/WebRequest.h"

#include <gtest/gtest.h>

#include <boost/asio.hpp>

#include <thread>

namespace vorlan {
namespace {

namespace asio = boost::asio;
using asio::ip::tcp;

// Answers once on each connection, and then hears nothing there, as when a line has died.
class Forgetful {
public:
    Forgetful() {
        thread = std::jthread([this] {
            // Holds the answered sockets open, so that the client sees silence and not a closed
            // connection.
            std::vector<tcp::socket> silent;
            for (boost::system::error_code error; !error;) {
                tcp::socket& guest = silent.emplace_back(network);
                std::string request;
                acceptor.accept(guest, error);
                if (!error) asio::read_until(guest, asio::dynamic_buffer(request), "\r\n\r\n", error);
                if (!error) asio::write(guest, asio::buffer(Answer), error);
            }
        });
    }
    // Wakes the blocked accept with an error, which ends the loop. The thread is the last member,
    // so it is joined before the acceptor and network go.
    ~Forgetful() { shutdown(acceptor.native_handle(), SHUT_RDWR); }
    std::string Address() const { return "http://127.0.0.1:" + std::to_string(acceptor.local_endpoint().port()); }

private:
    static constexpr std::string_view Answer = "HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n";
    asio::io_context network;
    // Port 0 lets the system pick a free one.
    tcp::acceptor acceptor{network, {asio::ip::address_v4::loopback(), 0}};
    std::jthread thread;
};

TEST(WebRequest, LeavesAConnectionThatHasDied) {
    const Forgetful server;
    for (int visit = 0; visit < 2; ++visit) {
        WebRequest request = WebRequest::Post(server.Address(), "{}");
        while (!request.IsDone()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        EXPECT_EQ(request.Response().Status, 200) << request.Response().Error;
    }
}

}  // namespace
}  // namespace vorlan
