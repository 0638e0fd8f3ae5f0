#include "services/accounts/HttpAccounts.h"

#include "base/Log.h"
#include "services/accounts/AccountsFixture.h"

#include <boost/asio.hpp>
#include <boost/asio/ssl.hpp>

#include <sys/socket.h>
#include <sys/syscall.h>

#include <atomic>
#include <thread>

static std::atomic<bool> isIpv6Off = false;

extern "C" int socket(int domain, int type, int protocol) noexcept {
    if (domain != AF_INET6 || !isIpv6Off) return int(syscall(SYS_socket, domain, type, protocol));
    errno = EAFNOSUPPORT;
    return -1;
}

namespace vorlan::accounts {
namespace {

using namespace std::chrono_literals;

class HttpAccountsTest : public AccountsFixture {
protected:
    HttpServer server{
        {.Key = LoadTlsKey(folder)}, [this](const HttpRequest& request) { return AnswerCall(*accounts, request); }};
    const TlsKey key = LoadTlsKey(folder);
    const std::string address = "https://localhost:" + std::to_string(server.Port()) + "/#" + key.Fingerprint;

    static WebResponse Finish(WebRequest request) {
        while (!request.IsDone()) std::this_thread::sleep_for(1ms);
        return request.Response();
    }
};

TEST_F(HttpAccountsTest, AClientPlaysOverTheNetAsItDoesInsideTheGame) {
    AccountsClient client(std::make_unique<HttpAccounts>(address), "VORLAN", "device of Nika");
    std::string name;
    client.Call(LoginWithCustomIDRequest{client.DeviceUniqueIdentifier, true}, [&](const auto&) {
        client.Call(UpdateUserTitleDisplayNameRequest{"Nika"});
        client.Call(GetAccountInfoRequest(),
            [&](const GetAccountInfoResult& result) { name = result.AccountInfo.TitleInfo.DisplayName; });
    });
    const auto end = std::chrono::steady_clock::now() + 20s;
    while (name.empty() && std::chrono::steady_clock::now() < end) {
        client.Update();
        std::this_thread::sleep_for(1ms);
    }
    EXPECT_EQ(name, "Nika");
}

TEST_F(HttpAccountsTest, ANewcomerHearsWhyHeHasToWait) {
    settings.NewAccountsAtOnce = 0;
    Restart();
    const LoginWithCustomIDRequest logIn{"device of Nika", true};
    HttpAccounts line(address);
    line.Send({.Number = 1, .Operation = "LoginWithCustomID", .Body = ToJsonText(logIn)});
    std::optional<AnswerMessage> answer;
    while (!(answer = line.Receive())) std::this_thread::sleep_for(1ms);
    EXPECT_EQ(answer->Error.Code, ErrorCode::TooManyNewAccounts);
    const WebResponse raw =
        Finish(WebRequest::Post(WithPath(address, "/accounts/LoginWithCustomID"), ToJsonText(logIn)));
    EXPECT_EQ(raw.Status, 429) << "what older games go by";
}

TEST_F(HttpAccountsTest, AnotherServersKeyIsRefused) {
    const std::string other =
        address.substr(0, address.find('#')) + "#sha256//AAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAA=";
    EXPECT_EQ(Finish(WebRequest::Post(WithPath(other, "/accounts/GetTitleData"), "{}")).Status, 0);
    EXPECT_EQ(Finish(WebRequest::Post(WithPath(address, "/accounts/GetTitleData"), "{}")).Status, 401);
}

TEST_F(HttpAccountsTest, ServesWhereIpv6IsTurnedOff) {
    isIpv6Off = true;
    const HttpServer older({.Key = key}, [](const HttpRequest&) { return HttpAnswer{200, "here"}; });
    EXPECT_EQ(
        Finish(WebRequest::Get("https://127.0.0.1:" + std::to_string(older.Port()) + "/#" + key.Fingerprint)).Body,
        "here");
    isIpv6Off = false;
}

TEST_F(HttpAccountsTest, WhoSaysNothingIsSentAway) {
    const HttpServer hasty({.Key = key, .RequestTime = 200ms}, [](const HttpRequest&) { return HttpAnswer(); });
    boost::asio::io_context network;
    boost::asio::ip::tcp::socket socket(network);
    socket.connect({boost::asio::ip::address_v6::loopback(), hasty.Port()});
    socket.write_some(boost::asio::buffer("\x16", 1));
    char byte;
    boost::system::error_code error;
    socket.read_some(boost::asio::buffer(&byte, 1), error);
    EXPECT_TRUE(error);
}

TEST_F(HttpAccountsTest, AFaultEndsOneAnswerAndIsLogged) {
    const LogCapture log;
    const HttpServer faulty({.Key = key}, [](const HttpRequest&) -> HttpAnswer { throw std::out_of_range("map::at"); });
    const std::string place = "https://localhost:" + std::to_string(faulty.Port()) + "/#" + key.Fingerprint;
    for (int i = 0; i < 2; ++i) EXPECT_EQ(Finish(WebRequest::Post(place, "{}")).Status, 500);
    EXPECT_THAT(log.errors, testing::HasSubstr("map::at"));
}

namespace asio = boost::asio;

// A connection whose pace the test decides.
struct PacedClient {
    asio::io_context Network;
    asio::ssl::context Security{asio::ssl::context::tls_client};
    asio::ssl::stream<asio::ip::tcp::socket> Stream{Network, Security};

    explicit PacedClient(uint16_t port) {
        Stream.lowest_layer().open(asio::ip::tcp::v6());
        Stream.lowest_layer().set_option(asio::socket_base::receive_buffer_size(1 << 16));  // the rest stays there
        Stream.lowest_layer().connect({asio::ip::address_v6::loopback(), port});
        Stream.handshake(asio::ssl::stream_base::client);
    }
};

// Sends a request byte by byte, and returns what comes back, if the server waits for it.
std::string Drip(uint16_t port, const std::string& text, std::chrono::milliseconds pause) try {
    PacedClient client(port);
    boost::system::error_code error;
    for (const char& byte : text) {
        if (asio::write(client.Stream, asio::buffer(&byte, 1), error); error) return "";
        std::this_thread::sleep_for(pause);
    }
    std::string answer(64, '\0');
    answer.resize(client.Stream.read_some(asio::buffer(answer), error));
    return answer;
} catch (const boost::system::system_error&) { return ""; }

TEST_F(HttpAccountsTest, ABodyMayComeByteByByteButNotForever) {
    const std::string body = R"({"CustomId":"a device","CreateAccount":true})";
    const std::string request =
        "POST /accounts/LoginWithCustomID HTTP/1.1\r\nHost: here\r\nContent-Length: " + std::to_string(body.size()) +
        "\r\n\r\n" + body;
    EXPECT_THAT(Drip(server.Port(), request, 0ms), testing::StartsWith("HTTP/1.1 200"));
    const HttpServer hasty({.Key = key, .RequestTime = 300ms}, [](const HttpRequest&) { return HttpAnswer(); });
    EXPECT_EQ(Drip(hasty.Port(), request, 10ms), "");
}

// It is slow for longer than any request may take, however fast this machine is, and then takes the rest.
TEST_F(HttpAccountsTest, ASlowLineGetsTheWholeOfALargeAnswer) {
    constexpr size_t size = 16 << 20;
    constexpr auto patience = 4s;
    const HttpServer hasty({.Key = key, .RequestTime = patience},
        [](const HttpRequest&) { return HttpAnswer{200, std::string(size, 'x'), "application/zip"}; });
    PacedClient client(hasty.Port());
    asio::write(client.Stream, asio::buffer(std::string("GET / HTTP/1.1\r\nHost: here\r\n\r\n")));
    const auto slowUntil = std::chrono::steady_clock::now() + patience + 1s;
    std::string part(1 << 16, '\0');
    boost::system::error_code error;
    size_t received = 0;
    while (received < size && !error) {
        received += asio::read(client.Stream, asio::buffer(part), error);
        if (std::chrono::steady_clock::now() < slowUntil) std::this_thread::sleep_for(50ms);
    }
    EXPECT_GE(received, size);
}

TEST_F(HttpAccountsTest, WhatIsTooLargeIsRefusedUnread) {
    EXPECT_NE(
        Finish(WebRequest::Post(WithPath(address, "/accounts/GetTitleData"), std::string(5 << 20, ' '))).Status, 200);
}

}  // namespace
}  // namespace vorlan::accounts
