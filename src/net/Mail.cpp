/*
 * Writes plain text letters and hands them to a mail server with libcurl. `SendMail` has
 * `WriteLetter` put the whole letter together first, then blocks while libcurl fetches it piece by
 * piece through a callback.
 */
#include "net/Mail.h"

#include "base/Log.h"

#include <curl/curl.h>
#include <sodium.h>

#include <cstring>
#include <ctime>
#include <string_view>

namespace vorlan {

std::string WriteLetter(
    const std::string& from, const std::string& to, const std::string& subject, const std::string& text, UtcTime now) {
    const time_t seconds = std::chrono::system_clock::to_time_t(now);
    tm utc{};
    char date[40];
    std::strftime(date, sizeof date, "%a, %d %b %Y %H:%M:%S +0000", gmtime_r(&seconds, &utc));
    // The random number tells letters apart that are written at the same time.
    const std::string name =
        std::to_string(now.time_since_epoch().count()) + "." + std::to_string(randombytes_random());
    // Without an "@", `find` gives `npos`, and adding 1 wraps to 0: all of `from` is used then.
    const std::string home = from.substr(from.find('@') + 1);
    return "Date: " + std::string(date) + "\r\nMessage-ID: <" + name + "@" + home + ">\r\nFrom: Vorlan <" + from +
           ">\r\nTo: <" + to + ">\r\nSubject: " + subject +
           "\r\nMIME-Version: 1.0\r\nContent-Type: text/plain; charset=utf-8\r\n\r\n" + text + "\r\n";
}

bool SendMail(const MailServer& server, const std::string& to, const std::string& subject, const std::string& text) {
    const UtcTime now = std::chrono::floor<std::chrono::milliseconds>(std::chrono::system_clock::now());
    const std::string letter = WriteLetter(server.From, to, subject, text, now);
    std::string_view rest = letter;
    // The "+" makes a plain function pointer of it, which a variadic function like
    // `curl_easy_setopt` needs. Returning 0, once nothing is left, ends the letter.
    const auto read = +[](char* buffer, size_t size, size_t count, void* context) -> size_t {
        auto& left = *static_cast<std::string_view*>(context);
        const size_t taken = left.copy(buffer, size * count);
        left.remove_prefix(taken);
        return taken;
    };
    CURL* handle = curl_easy_init();
    curl_slist* recipients = curl_slist_append(nullptr, ("<" + to + ">").c_str());
    curl_easy_setopt(handle, CURLOPT_URL, server.Address.c_str());
    // Without TLS the transfer fails, rather than sending password and letter in the open.
    curl_easy_setopt(handle, CURLOPT_USE_SSL, long(CURLUSESSL_ALL));
    if (!server.Password.empty()) curl_easy_setopt(handle, CURLOPT_PASSWORD, server.Password.c_str());
    curl_easy_setopt(handle, CURLOPT_MAIL_FROM, ("<" + server.From + ">").c_str());
    // libcurl copies the strings it's given, so temporaries will do, but not this list or `rest`:
    // both have to last until `curl_easy_perform` is done.
    curl_easy_setopt(handle, CURLOPT_MAIL_RCPT, recipients);
    curl_easy_setopt(handle, CURLOPT_READFUNCTION, read);
    curl_easy_setopt(handle, CURLOPT_READDATA, &rest);
    curl_easy_setopt(handle, CURLOPT_UPLOAD, 1L);
    curl_easy_setopt(handle, CURLOPT_TIMEOUT, 8L);
    // Keeps libcurl from using signals for its timeouts, which would disturb other threads.
    curl_easy_setopt(handle, CURLOPT_NOSIGNAL, 1L);
    const CURLcode result = curl_easy_perform(handle);
    curl_slist_free_all(recipients);
    curl_easy_cleanup(handle);
    if (result != CURLE_OK) LogWarning("The mail server took no letter: {0}", curl_easy_strerror(result));
    return result == CURLE_OK;
}

}  // namespace vorlan
