/*
 * Runs http requests without blocking, on libcurl's multi interface. Head, Get and Post let
 * Transfer::Start set up a handle, and the constructor adds it to the Connections of the thread.
 * Nothing moves by itself: a call of IsDone drives all requests that share those Connections,
 * hands the ended ones to Finish, and lets the asked one look for silence. A request that hears
 * nothing is sent again, up to two times, before it is left to curl's own time limits.
 */
#include "net/WebRequest.h"

#include "net/LineTrouble.h"
#include "net/Route.h"

#include <curl/curl.h>

#include <algorithm>
#include <stdexcept>

namespace vorlan {
namespace {

template <auto Close>
struct Closer {
    void operator()(auto* handle) const { Close(handle); }
};

}  // namespace

static constexpr const char* KeyMark = "#sha256//";
static constexpr std::chrono::milliseconds MostTimeAtOnce{4};

// All requests of a thread share their connections, so the next one to the same server needs no new handshake.
struct WebRequest::Connections {
    std::unique_ptr<CURLM, Closer<curl_multi_cleanup>> All{curl_multi_init()};
    Route LastWay;                         // on which an answer came
    std::chrono::microseconds LastWait{};  // for one

    // One set for each thread, as a multi handle must not be used by two threads at once; a
    // request therefore stays on the thread that began it. When the device has moved, new requests
    // get a new set, while the old one lives until its last Transfer lets go. A new set has an
    // empty LastWay, which never counts as over.
    static std::shared_ptr<Connections> Current() {
        static const CURLcode ready = curl_global_init(CURL_GLOBAL_DEFAULT);
        if (ready != CURLE_OK) throw std::runtime_error(curl_easy_strerror(ready));
        thread_local std::shared_ptr<Connections> current;
        if (!current || current->LastWay.IsOver()) current = std::make_shared<Connections>();
        return current;
    }
};

struct WebRequest::Transfer {
    // Declared first and so destroyed last: the multi handle has to outlive the easy handle that
    // was added to it.
    const std::shared_ptr<Connections> Shared = Connections::Current();
    std::unique_ptr<CURL, Closer<curl_easy_cleanup>> Handle;
    std::unique_ptr<curl_slist, Closer<curl_slist_free_all>> Headers;
    std::string Sent;
    size_t MaxBytes = 0;
    WebResponse Response;
    bool IsDone = false;
    std::chrono::seconds SilenceTime{};
    std::chrono::steady_clock::time_point Begun = std::chrono::steady_clock::now();  // to go this way
    int Ways = 1;                                                                    // it has gone, as nobody answers
    bool IsOnItsWay = false;                                                         // for good
    char Reason[CURL_ERROR_SIZE] = "";

    ~Transfer() {
        if (!IsDone) curl_multi_remove_handle(Shared->All.get(), Handle.get());
    }

    // An answer of exactly MaxBytes still passes. The first piece that would go beyond is dropped
    // whole, and curl takes the 0 for a failed write.
    static size_t Receive(const char* bytes, size_t size, size_t count, void* context) {
        auto& transfer = *static_cast<Transfer*>(context);
        if (transfer.Response.Body.size() + size * count > transfer.MaxBytes) return 0;  // ends the transfer
        transfer.Response.Body.append(bytes, size * count);
        return size * count;
    }

    std::chrono::microseconds TimeToAnswer() const {
        curl_off_t firstByte = 0;
        curl_easy_getinfo(Handle.get(), CURLINFO_STARTTRANSFER_TIME_T, &firstByte);
        return std::chrono::microseconds(firstByte);
    }

    // Gives up a way on which no first byte comes in time. Later ways get more time: if the last
    // answer took 3 s and twice that is the larger value, the limits are 6, 12 and 18 s. A freshly
    // made connection is kept, since then the server is merely slow to answer.
    void WatchForSilence() {
        using namespace std::chrono;
        const auto patience =
            Ways * std::max<microseconds>(seconds(LineTrouble::SecondsOfPatience), 2 * Shared->LastWait);
        if (IsOnItsWay || TimeToAnswer().count() > 0 || steady_clock::now() - Begun < patience) return;
        ++LineTrouble::Count;
        if (Shared->LastWay.IsOver()) return Finish(CURLE_OPERATION_TIMEDOUT);
        IsOnItsWay = HasNewConnection() || Ways == 3;
        if (IsOnItsWay) curl_easy_setopt(Handle.get(), CURLOPT_CONNECTTIMEOUT, long(SilenceTime.count()));
        else GoAnotherWay(patience);
    }

    // For a reused connection curl reports no time to connect, so a positive one means that this
    // request has made its own.
    bool HasNewConnection() const {
        curl_off_t connected = 0;
        curl_easy_getinfo(Handle.get(), CURLINFO_CONNECT_TIME_T, &connected);
        return connected > 0;
    }

    // The old connection may have died, or the address that was drawn. Of the time to connect the first address gets half, so
    // the second way leads to the next one soon, and the third is for slow lines.
    void GoAnotherWay(std::chrono::microseconds patience) {
        using namespace std::chrono;
        Begun = steady_clock::now();
        // After a patience of 6 s the second way may take 13 s to connect, one more than the 12 s
        // for which it is watched.
        const auto longest = ++Ways == 2 ? ceil<seconds>(2 * patience) + seconds(1) : SilenceTime;
        curl_multi_remove_handle(Shared->All.get(), Handle.get());  // which ends its connection
        curl_easy_setopt(Handle.get(), CURLOPT_CONNECTTIMEOUT, long(longest.count()));
        curl_multi_add_handle(Shared->All.get(), Handle.get());
    }

    // Takes over the result once, from curl or from WatchForSilence. Status stays 0 on a failure,
    // even if a status line had come. The handle leaves the multi handle here, and IsDone keeps
    // the destructor from removing it again.
    void Finish(CURLcode result) {
        long status = 0;
        curl_off_t length = -1;
        const char *type = nullptr, *there = nullptr;
        curl_easy_getinfo(Handle.get(), CURLINFO_RESPONSE_CODE, &status);
        curl_easy_getinfo(Handle.get(), CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &length);
        curl_easy_getinfo(Handle.get(), CURLINFO_CONTENT_TYPE, &type);
        Response.ContentLength = length;
        if (type) Response.ContentType = type;
        if (result == CURLE_OK) {
            Response.Status = int(status);
            Shared->LastWait = TimeToAnswer();
            curl_easy_getinfo(Handle.get(), CURLINFO_PRIMARY_IP, &there);
            // What came just before the device moved says nothing about its new place.
            if (!Shared->LastWay.IsOver()) Shared->LastWay = Route::To(there);
        } else {
            // Reason stays empty when curl had no details to write, as when WatchForSilence ends
            // the request.
            Response.Error = *Reason ? Reason : curl_easy_strerror(result);
            ++LineTrouble::Count;
        }
        curl_multi_remove_handle(Shared->All.get(), Handle.get());
        IsDone = true;
    }

    static std::unique_ptr<Transfer> Start(const std::string& address, const WebOptions& options) {
        auto transfer = std::make_unique<Transfer>();
        transfer->Handle.reset(curl_easy_init());
        transfer->MaxBytes = options.MaxBytes;
        transfer->SilenceTime = options.SilenceTime;
        for (const std::string& header : options.Headers)
            transfer->Headers.reset(curl_slist_append(transfer->Headers.release(), header.c_str()));
        CURL* handle = transfer->Handle.get();
        curl_easy_setopt(handle, CURLOPT_URL, address.c_str());
        curl_easy_setopt(handle, CURLOPT_PROTOCOLS_STR, "http,https");
        curl_easy_setopt(handle, CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
        curl_easy_setopt(handle, CURLOPT_FOLLOWLOCATION, 1L);
        curl_easy_setopt(handle, CURLOPT_MAXREDIRS, 5L);
        // Keeps curl from using signals for its time limits, which would disturb a program with
        // several threads.
        curl_easy_setopt(handle, CURLOPT_NOSIGNAL, 1L);
        curl_easy_setopt(handle, CURLOPT_CONNECTTIMEOUT, long(options.SilenceTime.count()));
        // Some of a server's addresses may be dead, and curl waits long for each. So not all requests begin with the same.
        curl_easy_setopt(handle, CURLOPT_DNS_SHUFFLE_ADDRESSES, 1L);
        // Without this a stored list would be used again, and with it the order drawn before.
        curl_easy_setopt(handle, CURLOPT_DNS_CACHE_TIMEOUT, 0L);
        curl_easy_setopt(handle, CURLOPT_FRESH_CONNECT, long(options.IsFirstContact));
        // Less than a byte per second for the whole SilenceTime ends the transfer. There is no
        // limit on its total time, so a long download may go on while bytes arrive.
        curl_easy_setopt(handle, CURLOPT_LOW_SPEED_LIMIT, 1L);
        curl_easy_setopt(handle, CURLOPT_LOW_SPEED_TIME, long(options.SilenceTime.count()));
        // Curl keeps only pointers to the headers, the buffer and the transfer. They stay valid
        // because the Transfer lives on the heap: moving a WebRequest moves just the pointer to
        // it.
        curl_easy_setopt(handle, CURLOPT_HTTPHEADER, transfer->Headers.get());
        curl_easy_setopt(handle, CURLOPT_ERRORBUFFER, transfer->Reason);
        curl_easy_setopt(handle, CURLOPT_WRITEFUNCTION, &Transfer::Receive);
        curl_easy_setopt(handle, CURLOPT_WRITEDATA, transfer.get());
        curl_easy_setopt(handle, CURLOPT_PRIVATE, transfer.get());
        // The prefix makes curl read the rest as an address or host name and not as the name of an
        // interface.
        if (!options.From.empty()) curl_easy_setopt(handle, CURLOPT_INTERFACE, ("host!" + options.From).c_str());
        // The pin starts after the '#', as curl wants "sha256//...". The checks of authority and
        // host name are off because a self-signed certificate would fail them; over https the
        // pinned key decides.
        if (const size_t pin = address.find(KeyMark); pin != std::string::npos) {
            curl_easy_setopt(handle, CURLOPT_PINNEDPUBLICKEY, address.c_str() + pin + 1);
            curl_easy_setopt(handle, CURLOPT_SSL_VERIFYPEER, 0L);
            curl_easy_setopt(handle, CURLOPT_SSL_VERIFYHOST, 0L);
        }
        return transfer;
    }
};

std::string WithPath(const std::string& serverAddress, const std::string& path) {
    const size_t key = std::min(serverAddress.find(KeyMark), serverAddress.size());
    const size_t host = serverAddress.find("//") + 2;
    return serverAddress.substr(0, std::min(serverAddress.find('/', host), key)) + path + serverAddress.substr(key);
}

// Added only now, so that what Head and Post set after Start is in place before the request
// begins.
WebRequest::WebRequest(std::unique_ptr<Transfer> started) : transfer(std::move(started)) {
    curl_multi_add_handle(transfer->Shared->All.get(), transfer->Handle.get());
}
// Defined here because Transfer is an incomplete type in the header.
WebRequest::WebRequest(WebRequest&&) noexcept = default;
WebRequest& WebRequest::operator=(WebRequest&&) noexcept = default;
WebRequest::~WebRequest() = default;

WebRequest WebRequest::Head(const std::string& address, const WebOptions& options) {
    auto transfer = Transfer::Start(address, options);
    curl_easy_setopt(transfer->Handle.get(), CURLOPT_NOBODY, 1L);
    return WebRequest(std::move(transfer));
}

WebRequest WebRequest::Get(const std::string& address, const WebOptions& options) {
    return WebRequest(Transfer::Start(address, options));
}

WebRequest WebRequest::Post(const std::string& address, std::string body, const WebOptions& options) {
    auto transfer = Transfer::Start(address, options);
    // Curl doesn't copy the body, so it must rest in the Transfer before its address is passed on.
    transfer->Sent = std::move(body);
    curl_easy_setopt(transfer->Handle.get(), CURLOPT_POSTFIELDS, transfer->Sent.data());
    curl_easy_setopt(transfer->Handle.get(), CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(transfer->Sent.size()));
    return WebRequest(std::move(transfer));
}

bool WebRequest::IsDone() {
    if (transfer->IsDone) return true;
    // One look takes in a few kilobytes, and a frame has time for many.
    using namespace std::chrono;
    CURLM* const connections = transfer->Shared->All.get();
    int running = 0, waiting = 0;
    const auto end = steady_clock::now() + MostTimeAtOnce;
    // Goes on while this request's body grows and time is left. Starting from npos gets the first
    // look past the comparison of sizes.
    for (size_t before = std::string::npos; before != transfer->Response.Body.size() && steady_clock::now() < end;) {
        before = transfer->Response.Body.size();
        curl_multi_perform(connections, &running);
    }
    while (const CURLMsg* message = curl_multi_info_read(connections, &waiting)) {
        if (message->msg != CURLMSG_DONE) continue;
        // Read before Finish, since removing the handle makes the message invalid. The finished
        // transfer may belong to another WebRequest of this thread.
        const CURLcode result = message->data.result;
        Transfer* finished = nullptr;
        curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &finished);
        finished->Finish(result);
    }
    if (!transfer->IsDone) transfer->WatchForSilence();
    return transfer->IsDone;
}

bool WebRequest::HasArrived() const { return transfer->HasNewConnection(); }

float WebRequest::Progress() const {
    if (transfer->IsDone) return 1;
    curl_off_t length = -1;
    curl_easy_getinfo(transfer->Handle.get(), CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &length);
    // With 512 of 2048 bytes this is 0.25. An unknown length is -1 and gives 0.
    return length > 0 ? std::min(1.0f, float(transfer->Response.Body.size()) / float(length)) : 0;
}

const WebResponse& WebRequest::Response() const { return transfer->Response; }

}  // namespace vorlan
