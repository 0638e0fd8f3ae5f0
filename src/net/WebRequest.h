#pragma once

#include <chrono>
#include <cstddef>
#include <memory>
#include <string>
#include <vector>

namespace vorlan {

struct WebResponse {
    int Status = 0;     // as 200 or 404; 0 when no whole answer came
    std::string Error;  // why not
    std::string Body;
    int64_t ContentLength = -1;  // what the server announced, if it did
    std::string ContentType;

    bool IsOk() const { return Status >= 200 && Status < 300; }
};

struct WebOptions {
    size_t MaxBytes = 16 << 20;            // a longer answer is cut off and fails
    std::chrono::seconds SilenceTime{10};  // so long without a byte, and it fails
    std::vector<std::string> Headers;      // "Name: value"
    std::string From;                      // one of this machine's addresses; without it, the system chooses
    bool IsFirstContact = false;           // over a new connection: an old one may not know yet that its line is gone
};

// The address of something else on the same server.
std::string WithPath(const std::string& serverAddress, const std::string& path);

// A request on its way over http or https. It goes on whenever somebody asks how it stands, which never waits: once a
// frame will do. Whoever destroys it calls it off.
//
// An address may end with "#sha256//" and the fingerprint of the server's key: then that key alone counts, and no
// authority has to know the server.
class WebRequest {
public:
    static WebRequest Head(const std::string& address, const WebOptions& options = {});
    static WebRequest Get(const std::string& address, const WebOptions& options = {});
    static WebRequest Post(const std::string& address, std::string body, const WebOptions& options = {});

    WebRequest(WebRequest&&) noexcept;
    WebRequest& operator=(WebRequest&&) noexcept;
    ~WebRequest();

    bool IsDone();
    bool HasArrived() const;  // there is a way to the server, however long it takes to answer
    float Progress() const;   // from 0 to 1; 0 while the length is unknown
    const WebResponse& Response() const;

private:
    struct Connections;
    struct Transfer;
    explicit WebRequest(std::unique_ptr<Transfer> transfer);

    std::unique_ptr<Transfer> transfer;
};

}  // namespace vorlan
