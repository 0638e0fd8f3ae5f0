/*
 * Turns a feedback report into a JSON card and posts it to a board over HTTP. The returned
 * function copies address and lists, picks the list, builds the text with TextOf and blocks its
 * thread until the answer is there. True means posted, false means refused, and an exception means
 * the board is away.
 */
#include "services/accounts/CardBoard.h"

#include "base/Log.h"
#include "net/WebRequest.h"

#include <chrono>
#include <stdexcept>
#include <thread>

namespace vorlan::accounts {

// Sections by their order, each with its title above.
static std::string TextOf(const SendFeedbackRequest& report) {
    std::multimap<int32_t, std::string> sections;
    for (const FeedbackSection& section : report.Sections) {
        // A multimap keeps sections of equal order, in the sequence they came in.
        std::string& text = sections.emplace(section.Order, "**" + section.Title + "**\n")->second;
        for (const std::string& line : section.Lines) text += line + "\n";
    }
    std::string text;
    for (const auto& [order, section] : sections) text += section;
    return text;
}

FeedbackBoard CardBoard(const std::string& address, const std::map<std::string, std::string>& lists) {
    if (address.empty()) return {};
    return [address, lists](const SendFeedbackRequest& report) {
        const auto list = lists.find(report.ListId);
        if (!lists.empty() && list == lists.end()) return false;
        // Here `list` is valid whenever `lists` isn't empty, as the line above has returned
        // otherwise.
        const std::string& id = lists.empty() ? report.ListId : list->second;
        const boost::json::object card{{"name", report.Title}, {"desc", TextOf(report)}, {"idList", id}};
        // Over an old connection it might go out twice, if the board is slow.
        WebRequest post = WebRequest::Post(
            address, serialize(card), {.Headers = {"Content-Type: application/json"}, .IsFirstContact = true});
        while (!post.IsDone()) std::this_thread::sleep_for(std::chrono::milliseconds(10));
        const int status = post.Response().Status;
        // No answer, 429 and 5xx throw, while a refusal such as 401 gives false.
        if (status == 0 || status == 429 || status >= 500) throw std::runtime_error("the board for feedback is away");
        if (!post.Response().IsOk()) LogWarning("The board took no report: it said {0}", status);
        return post.Response().IsOk();
    };
}

}  // namespace vorlan::accounts
