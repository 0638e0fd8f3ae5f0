#include "services/accounts/HttpAccounts.h"

#include "services/accounts/AccountsFixture.h"

#include <boost/asio.hpp>

#include <thread>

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

TEST_F(HttpAccountsTest, AnotherServersKeyIsRefused) {
    const std::string other =
        address.substr(0, address.find('#')) + "#sha256//AAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAA=";
    EXPECT_EQ(Finish(WebRequest::Post(WithPath(other, "/accounts/GetTitleData"), "{}")).Status, 0);
    EXPECT_EQ(Finish(WebRequest::Post(WithPath(address, "/accounts/GetTitleData"), "{}")).Status, 401);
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

TEST_F(HttpAccountsTest, WhatIsTooLargeIsRefusedUnread) {
    EXPECT_NE(
        Finish(WebRequest::Post(WithPath(address, "/accounts/GetTitleData"), std::string(5 << 20, ' '))).Status, 200);
}

}  // namespace
}  // namespace vorlan::accounts
