#pragma once

#include "net/TlsKey.h"

#include <chrono>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>

namespace vorlan {

struct HttpRequest {
    std::string Method;
    std::string Path;  // with what follows a "?"
    std::string Body;
    std::string Address;                         // of whoever asks
    std::map<std::string, std::string> Headers;  // names in lower case
};

struct HttpAnswer {
    int Status = 200;
    std::string Body;
    std::string ContentType = "application/json";
    std::shared_ptr<const std::string> File;  // in place of the body: large, the same for all, and never copied
};

struct HttpServerOptions {
    uint16_t Port = 0;  // 0 takes a free one
    TlsKey Key;
    std::chrono::milliseconds RequestTime{10'000};  // in which a request has to arrive
    int Workers = 32;                               // requests that are answered at the same time
    int ConnectionsPerAddress = 200;
    double RequestsAtOncePerAddress = 200;  // and then as many a second as `RequestsPerSecondPerAddress`
    double RequestsPerSecondPerAddress = 50;
};

// Answers requests over https. What a client sends too slowly or too much of is refused before anybody reads it, and a
// connection that has nothing more to say is closed.
class HttpServer {
public:
    // `answer` is called on several threads at once, and may take its time.
    HttpServer(const HttpServerOptions& options, std::function<HttpAnswer(const HttpRequest&)> answer);
    ~HttpServer();  // finishes what has been asked

    uint16_t Port() const;

private:
    struct Listener;
    std::unique_ptr<Listener> listener;
};

}  // namespace vorlan
