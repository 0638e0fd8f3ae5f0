#pragma once

#include "app/VorlanManager.h"
#include "services/accounts/Records.h"

#include <string>
#include <vector>

namespace vorlan {

enum class TitleNewsContentCategories { News, Update, Balancing };
VORLAN_DESCRIBE_ENUM(TitleNewsContentCategories, News, Update, Balancing)

// The body of a piece of news as the service keeps it.
struct TitleNewsContent {
    std::string PublishStatus;  // the lowest environment that shows it: "Testing"; empty for none
    std::string Category;       // a name of TitleNewsContentCategories
    std::string Body;
    std::string ImageURL;
    std::string ClickURL;

    BuildEnvironment publishStatus() const;
};
VORLAN_DESCRIBE(TitleNewsContent, (), (PublishStatus, Category, Body, ImageURL, ClickURL))

struct TitleNewsArticle {
    std::string NewsId;
    UtcTime Timestamp{};
    std::string Title;
    TitleNewsContent Content;

    explicit TitleNewsArticle(const accounts::TitleNewsItem& item);  // throws for a body that isn't such a record
};

// What this player has read on this device.
struct TitleNewsReadArticle {
    static constexpr const char* Key = "ReadArticles";
    std::vector<std::string> ReadArticles;  // ids

    static TitleNewsReadArticle Load();
    void Save() const;
    bool Contains(const std::string& newsId) const;
};
VORLAN_DESCRIBE(TitleNewsReadArticle, (), (ReadArticles))

}  // namespace vorlan
