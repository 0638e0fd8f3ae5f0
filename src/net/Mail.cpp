#include "net/Mail.h"

#include "base/Log.h"

#include <curl/curl.h>

#include <cstring>
#include <string_view>

namespace vorlan {

bool SendMail(const MailServer& server, const std::string& to, const std::string& subject, const std::string& text) {
    std::string letter = "From: Vorlan <" + server.From + ">\r\nTo: <" + to + ">\r\nSubject: " + subject +
                         "\r\nContent-Type: text/plain; charset=utf-8\r\n\r\n" + text + "\r\n";
    std::string_view rest = letter;
    const auto read = +[](char* buffer, size_t size, size_t count, void* context) -> size_t {
        auto& left = *static_cast<std::string_view*>(context);
        const size_t taken = left.copy(buffer, size * count);
        left.remove_prefix(taken);
        return taken;
    };
    CURL* handle = curl_easy_init();
    curl_slist* recipients = curl_slist_append(nullptr, ("<" + to + ">").c_str());
    curl_easy_setopt(handle, CURLOPT_URL, server.Address.c_str());
    curl_easy_setopt(handle, CURLOPT_USE_SSL, long(CURLUSESSL_ALL));
    if (!server.Password.empty()) curl_easy_setopt(handle, CURLOPT_PASSWORD, server.Password.c_str());
    curl_easy_setopt(handle, CURLOPT_MAIL_FROM, ("<" + server.From + ">").c_str());
    curl_easy_setopt(handle, CURLOPT_MAIL_RCPT, recipients);
    curl_easy_setopt(handle, CURLOPT_READFUNCTION, read);
    curl_easy_setopt(handle, CURLOPT_READDATA, &rest);
    curl_easy_setopt(handle, CURLOPT_UPLOAD, 1L);
    curl_easy_setopt(handle, CURLOPT_TIMEOUT, 8L);
    curl_easy_setopt(handle, CURLOPT_NOSIGNAL, 1L);
    const CURLcode result = curl_easy_perform(handle);
    curl_slist_free_all(recipients);
    curl_easy_cleanup(handle);
    if (result != CURLE_OK) LogWarning("The mail server took no letter: {0}", curl_easy_strerror(result));
    return result == CURLE_OK;
}

}  // namespace vorlan
