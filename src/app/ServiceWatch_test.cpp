/*
 * Runs ServiceWatch against a small HTTP server on the loopback interface whose answer is a 404,
 * and expects even that to count as a way to the service. The first test steps engine and server
 * in one loop, so that lateness is measured in the game's time. The second serves from a thread of
 * its own while the engine steps, so that answers land at arbitrary moments.
 */
#include "app/ServiceWatch.h"

#include "engine/objects/Engine.h"

#include <gtest/gtest.h>
#include <boost/asio.hpp>

#include <thread>

namespace vorlan {
namespace {

using boost::asio::ip::tcp;

// Answers each question so many seconds of the game after it has come.
struct SlowServer {
    boost::asio::io_context network;
    tcp::acceptor acceptor{network, {boost::asio::ip::address_v4::loopback(), 0}};
    std::vector<std::pair<tcp::socket, double>> waiting;

    std::string Address() const { return "http://127.0.0.1:" + std::to_string(acceptor.local_endpoint().port()); }
    void Update(double now, double delay) {
        // Without this, accept would wait for a connection and hold up the loop that also steps
        // the engine.
        acceptor.non_blocking(true);
        boost::system::error_code error;
        for (tcp::socket next(network); !acceptor.accept(next, error); next = tcp::socket(network))
            waiting.emplace_back(std::move(next), now);
        std::erase_if(waiting, [&](auto& each) {
            // Waits for the delay and for some bytes of the question: with a delay of 7, a
            // connection accepted at 3 gets nothing before 10.
            if (now < each.second + delay || each.first.available(error) == 0) return false;
            boost::asio::write(each.first, boost::asio::buffer(std::string("HTTP/1.0 404 No\r\n\r\n")), error);
            return true;
        });
    }
};

TEST(ServiceWatch, AnswersCountHoweverLateTheyCome) {
    Engine engine;
    SlowServer server;
    ServiceWatch& watch = ServiceWatch::Current();
    watch.Follow(server.Address());
    for (int step = 0; step < 1000 && !watch.HasWay(); ++step) {
        engine.Step(0.05f);
        server.Update(engine.time.unscaledElapsed, 7);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    EXPECT_TRUE(watch.HasWay());
}

// However little time lies between two looks, an answer can come just there.
TEST(ServiceWatch, AnswersCountWheneverTheyCome) {
    Engine engine;
    SlowServer server;
    ServiceWatch& watch = ServiceWatch::Current();
    // Declared after the server, so that it is stopped and joined before the server is destroyed,
    // also when the assertion below leaves the test early.
    std::jthread serving([&server](const std::stop_token& isOver) {
        while (!isOver.stop_requested()) server.Update(0, 0);
    });
    for (int start = 0; start < 300; ++start) {
        watch.Follow(server.Address());
        while (!watch.HasWay()) {
            engine.Step(0);  // nobody's patience ends
            ASSERT_FALSE(watch.IsCutOff()) << "at start " << start;
        }
    }
}

}  // namespace
}  // namespace vorlan
