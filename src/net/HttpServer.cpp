/*
 * Serves https with coroutines on two network threads, while a pool of workers does the answering.
 * `Accept` starts a `Serve` for each connection, which repeats `ServeOne` after the TLS handshake:
 * wait for bytes, `Read` a request, ask `requests` whether the address has any left, let a worker
 * call `answer`, and write the result with `Answer`. Each connection has a strand of its own; what
 * connections count together is atomic or behind a lock. Deadlines on the stream end whatever
 * stalls, and `Serve` then gives the connection's place back.
 */
#include "net/HttpServer.h"

#include "base/Outlive.h"
#include "net/Limit.h"
#include "net/LongestPacket.h"

#include <boost/asio.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/ssl.hpp>

#include <atomic>
#include <mutex>
#include <sstream>
#include <thread>
#include <vector>

namespace vorlan {
namespace {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = boost::beast::http;
using asio::ip::tcp;
using Stream = beast::ssl_stream<beast::tcp_stream>;
using Parser = http::request_parser<http::string_body>;

// The first bounds a request's body, the second each single read and each piece of an answer.
constexpr size_t MostBytes = 1 << 20, MostBytesAtOnce = 1 << 14;
constexpr size_t BytesOfRequest = 1 << 14;  // a longer one counts as several, since it takes as long to answer
// How long a connection may stay open without the first byte of a request.
constexpr auto QuietTime = std::chrono::seconds(15);
constexpr std::chrono::milliseconds FilePause = std::chrono::seconds(60);  // as long as the game waits for its content

}  // namespace

// A home on today's net has more addresses than anybody can count. They all begin alike, and are one to every limit.
static std::string HomeOf(const asio::ip::address& address) {
    // A socket for both families reports IPv4 clients as mapped IPv6 addresses. These all share
    // their first 8 bytes, so cutting them off below would turn all of IPv4 into one home.
    if (!address.is_v6() || address.to_v6().is_v4_mapped()) return address.to_string();
    asio::ip::address_v6::bytes_type bytes = address.to_v6().to_bytes();
    std::fill(bytes.begin() + 8, bytes.end(), uint8_t(0));
    return asio::ip::address_v6(bytes).to_string();
}

struct HttpServer::Listener {
    // The order matters: `Listen` may throw, and no thread may be running then, since the
    // destructor that joins them wouldn't be called. At 50 requests a second each one costs 1000 /
    // 50 = 20 ms; the `max` keeps rates above 1000 from costing nothing.
    Listener(const HttpServerOptions& options, std::function<HttpAnswer(const HttpRequest&)> answer)
        : options(options),
          answer(std::move(answer)),
          requests(options.RequestsAtOncePerAddress,
              std::chrono::milliseconds(std::max<int64_t>(1, int64_t(1000 / options.RequestsPerSecondPerAddress)))),
          workers(size_t(options.Workers)) {
        Listen();
        security.use_certificate_chain(asio::buffer(options.Key.Certificate));
        security.use_private_key(asio::buffer(options.Key.PrivateKey), asio::ssl::context::pem);
        // Only queued here, and run by the threads below. Its pending accept also keeps `run` from
        // returning for lack of work.
        asio::co_spawn(network, Accept(), asio::detached);
        for (int i = 0; i < 2; ++i) threads.emplace_back([this] { network.run(); });
    }

    ~Listener() {
        isClosing = true;
        // Cancels the pending accept, which `Accept` takes as its end.
        asio::post(network, [this] { acceptor.close(); });
        // Connections end with the request that they are at; the quiet ones wait for nothing.
        for (auto end = std::chrono::steady_clock::now() + options.RequestTime;
            running > 0 && std::chrono::steady_clock::now() < end;)
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        // Quiet connections are still waiting, so `run` wouldn't return by itself.
        network.stop();
        for (std::thread& thread : threads) thread.join();
        // Waits even for an answer that has outlasted the time above, because the worker still
        // uses `answer` and a request in a suspended coroutine.
        workers.join();
    }

    // At all addresses. Some machines have those of IPv6 turned off, and some want them to have ports of their own.
    void Listen() {
        boost::system::error_code hasNone;
        acceptor.open(tcp::v6(), hasNone);
        if (hasNone) acceptor.open(tcp::v4());
        else acceptor.set_option(asio::ip::v6_only(false));
        // Has to come before `bind`. Otherwise a restarted server may find its port held by old
        // connections that are still winding down.
        acceptor.set_option(tcp::acceptor::reuse_address(true));
        // 1000 - 40 = 960 bytes. Set before `listen`, as both sides tell their sizes in the TCP
        // handshake, which is over when `Accept` gets the socket.
        const int mostAtOnce = LongestPacket - 40;  // both ways; the heads of IP and TCP take the rest
        setsockopt(acceptor.native_handle(), IPPROTO_TCP, TCP_MAXSEG, &mostAtOnce, sizeof mostAtOnce);
        boost::system::error_code error;
        acceptor.bind({hasNone ? tcp::v4() : tcp::v6(), options.Port}, error);
        if (error)
            throw std::runtime_error(
                "TCP port " + std::to_string(options.Port) + " can't be opened: " + error.message());
        acceptor.listen();
    }

    asio::awaitable<void> Accept() {
        while (!isClosing) {
            // The strand keeps the steps of one connection from running on both network threads at
            // once.
            auto [error, socket] =
                co_await acceptor.async_accept(asio::make_strand(network), asio::as_tuple(asio::use_awaitable));
            if (error == asio::error::operation_aborted) co_return;
            if (error) {  // no file handles left, say: others will close theirs
                asio::steady_timer pause(network, std::chrono::milliseconds(100));
                co_await pause.async_wait(asio::as_tuple(asio::use_awaitable));
                continue;
            }
            // Fetched before the call, since arguments are evaluated in no fixed order and the
            // socket might have been moved away already.
            const auto executor = socket.get_executor();
            asio::co_spawn(executor, Serve(std::move(socket)), asio::detached);
        }
    }

    // Once `Enter` has said yes, every way out has to pass `Leave`, or the address would slowly
    // use up its connections. That's why exceptions end in here.
    asio::awaitable<void> Serve(tcp::socket socket) {
        boost::system::error_code error;
        socket.set_option(tcp::no_delay(true), error);
        const tcp::endpoint peer = socket.remote_endpoint(error);
        const std::string address = HomeOf(peer.address());
        if (error || !Enter(address)) co_return;
        Stream stream(beast::tcp_stream(std::move(socket)), security);
        try {
            beast::get_lowest_layer(stream).expires_after(options.RequestTime);
            co_await stream.async_handshake(asio::ssl::stream_base::server, asio::use_awaitable);
            // Outlives the single request: what a client sends ahead of its next one stays here
            // for the next `ServeOne`.
            beast::flat_buffer buffer;
            while (!isClosing && co_await ServeOne(stream, buffer, address)) {}
        } catch (const std::exception&) {}  // gone, too slow, or no client at all
        Leave(address);
    }

    // Beast's own ways to read and write a message take a minute to compile.
    asio::awaitable<boost::system::error_code> Read(Stream& stream, beast::flat_buffer& buffer, Parser& parser) {
        // Lets one `put` go on from the head into the body instead of stopping between them.
        parser.eager(true);
        for (;;) {
            boost::system::error_code error;
            // Parses before it reads, as the buffer may already hold a whole request. What the
            // parser can't use yet stays in the buffer and is offered again with more behind it.
            buffer.consume(parser.put(buffer.data(), error));
            if (parser.is_done() || (error && error != http::error::need_more)) co_return error;
            const auto [failure, count] =
                co_await stream.async_read_some(buffer.prepare(MostBytesAtOnce), asio::as_tuple(asio::use_awaitable));
            if (failure) co_return failure;
            buffer.commit(count);
        }
    }

    // Returns whether the client may go on.
    asio::awaitable<bool> ServeOne(Stream& stream, beast::flat_buffer& buffer, const std::string& address) {
        if (buffer.size() == 0) {
            beast::get_lowest_layer(stream).expires_after(QuietTime);
            // Throws when the client hangs up or stays quiet too long, which ends the loop in
            // `Serve`.
            buffer.commit(co_await stream.async_read_some(buffer.prepare(MostBytesAtOnce), asio::use_awaitable));
        }
        // Set once for the whole request and not renewed in `Read`, so sending a byte now and then
        // gains no time.
        beast::get_lowest_layer(stream).expires_after(options.RequestTime);
        Parser parser;
        parser.body_limit(MostBytes);
        const boost::system::error_code error = co_await Read(stream, buffer, parser);
        // The rest of the body may still be on its way and would be taken for the next request, so
        // the connection can't go on.
        if (error == http::error::body_limit) co_return co_await Answer(stream, {413, "", "text/plain"}, false);
        if (error) co_return false;

        const auto message = parser.release();
        HttpRequest request{
            std::string(message.method_string()), std::string(message.target()), message.body(), address};
        for (const auto& field : message) {
            std::string name(field.name_string());
            // `tolower` is undefined for negative values, which a plain `char` may have. If a name
            // comes twice, the last value stays.
            for (char& letter : name) letter = char(std::tolower(static_cast<unsigned char>(letter)));
            request.Headers[name] = std::string(field.value());
        }
        const auto now = std::chrono::floor<std::chrono::milliseconds>(std::chrono::system_clock::now());
        // A body of 40,000 bytes costs 1 + 40,000 / 16,384 = 3, and the longest one 65. Asked
        // before a worker is taken, so a refusal is cheap, and the connection may stay.
        if (!requests.Take(address, now, 1 + int64_t(request.Body.size() / BytesOfRequest)))
            co_return co_await Answer(stream, {429, "", "text/plain"}, message.keep_alive());

        // Counts requests from here until their answer is written, also when writing throws. The
        // destructor of `Listener` waits for them.
        struct Busy {
            std::atomic<int>& count;
            explicit Busy(std::atomic<int>& count) : count(count) { ++count; }
            ~Busy() { --count; }
        };
        const Busy busy(running);
        // `answer` may block, and on the network threads two slow ones would halt every
        // connection. The references hold, as this coroutine sleeps until the worker is done.
        HttpAnswer result = co_await asio::co_spawn(
            workers, [&]() -> asio::awaitable<HttpAnswer> { co_return AnswerFor(request); }, asio::use_awaitable);
        co_return co_await Answer(
            stream, std::move(result), message.keep_alive(), message.method() != http::verb::head);
    }

    HttpAnswer AnswerFor(const HttpRequest& request) const {
        // The 500 stands unless `answer` returns something to replace it.
        HttpAnswer result{500, "", "text/plain"};
        Outlive("An answer", [&] { result = answer(request); });
        return result;
    }

    // As long as the client goes on taking it in, an answer may take any time: slow lines load the game's content, too.
    asio::awaitable<bool> Answer(Stream& stream, HttpAnswer answer, bool keepsOpen, bool hasBody = true) {
        // Only a view: the text stays in `answer`, which lives as long as this coroutine.
        std::string_view body = answer.File ? *answer.File : answer.Body;
        http::response<http::empty_body> response(http::status(answer.Status), 11);
        response.set(http::field::content_type, answer.ContentType);
        response.content_length(body.size());
        response.keep_alive(keepsOpen && !isClosing);
        std::ostringstream header;
        header << response.base();
        // After the length is set, because the answer to HEAD names the length of a body that it
        // leaves out.
        if (!hasBody) body = {};
        const auto patience = answer.File ? std::max(options.RequestTime, FilePause) : options.RequestTime;
        // Head and first piece go out together, so a short answer takes one write. A body of
        // 40,000 bytes goes as head + 16,384, then 16,384, then 7,232.
        const std::string beginning = header.str().append(body.substr(0, MostBytesAtOnce));
        for (std::string_view piece = beginning; !piece.empty(); piece = body.substr(0, MostBytesAtOnce)) {
            // Renewed for each piece: it limits how long a client may stall, not how long the
            // answer takes.
            beast::get_lowest_layer(stream).expires_after(patience);
            co_await asio::async_write(stream, asio::buffer(piece), asio::use_awaitable);
            body.remove_prefix(std::min(body.size(), MostBytesAtOnce));
        }
        if (response.keep_alive()) co_return true;
        // Says goodbye in TLS, still under the last deadline. A failure doesn't matter any more,
        // so it isn't thrown.
        co_await stream.async_shutdown(asio::as_tuple(asio::use_awaitable));
        co_return false;
    }

    bool Enter(const std::string& address) {
        std::lock_guard lock(mutex);
        int& open = connections[address];
        if (open >= options.ConnectionsPerAddress) return false;
        ++open;
        return true;
    }
    void Leave(const std::string& address) {
        std::lock_guard lock(mutex);
        // Erased at zero, so that the map doesn't grow with every address that ever came.
        if (--connections[address] == 0) connections.erase(address);
    }

    const HttpServerOptions options;
    const std::function<HttpAnswer(const HttpRequest&)> answer;
    Limit requests;
    std::mutex mutex;
    std::map<std::string, int> connections;
    std::atomic<bool> isClosing = false;
    // Declared before `network`: coroutines that are still suspended are destroyed with that one,
    // and their `Busy` counts down here.
    std::atomic<int> running = 0;
    asio::io_context network;
    asio::ssl::context security{asio::ssl::context::tls_server};
    asio::thread_pool workers;
    tcp::acceptor acceptor{network};
    std::vector<std::thread> threads;
};

HttpServer::HttpServer(const HttpServerOptions& options, std::function<HttpAnswer(const HttpRequest&)> answer)
    : listener(std::make_unique<Listener>(options, std::move(answer))) {}
// Here and not in the header, because `unique_ptr` can delete a `Listener` only where the type is
// complete.
HttpServer::~HttpServer() = default;
// Asks the socket, since the options still say 0 when the system has picked the port.
uint16_t HttpServer::Port() const { return listener->acceptor.local_endpoint().port(); }

}  // namespace vorlan
