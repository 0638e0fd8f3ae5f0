/*
 * Fetches the news after the login, keeps the readable ones for this environment, and works out
 * which of them the player hasn't read. Whoever asks through CacheTitleNews is answered from the
 * cache or waits in a list until an answer comes. The unread ones are opened on the home screen
 * when IsDue allows it, and count as read from then on.
 */
#include "menu/notices/TitleNewsManager.h"

#include "app/TutorialProgress.h"
#include "engine/objects/AuthoredType.h"
#include "menu/notices/TitleNewsFeedManager.h"
#include "player/account/PlayFabManager.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(TitleNewsManager, Component, (debug, titleNewsCount, unreadNewsFeedPopup, unreadNewsFeed), ())

void TitleNewsManager::OnCreate() { instance = this; }

void TitleNewsManager::OnStart() {
    loggedIn = PlayFabManager::Instance()->AttachOnFullyLoggedIn(
        [this] { CacheTitleNews([this](const Articles& articles) { FindUnread(articles); }, false); });
}

// Whoever asks while there is no line hears of them once there is one.
void TitleNewsManager::CacheTitleNews(std::function<void(const Articles&)> onSuccess, bool force) {
    // With a filled cache the caller is called back before this returns. Otherwise it may take
    // long, so he has to check whether he still exists.
    if (!force && cachedArticles) return onSuccess(*cachedArticles);
    awaiting.push_back(std::move(onSuccess));
    PlayFabManager::Instance()->GetTitleNews(titleNewsCount, [](const auto& items) {
        // The answer may come after the manager is gone, so it is looked up anew and not captured.
        if (!Instance()) return;
        Instance()->Keep(items);
        // The list is emptied before anybody is called, so a listener who asks again doesn't
        // change what is being walked through.
        for (const auto& hear : std::exchange(Instance()->awaiting, {})) hear(*cachedArticles);
    });
}

// One that can't be read spoils only itself.
void TitleNewsManager::Keep(const std::vector<accounts::TitleNewsItem>& items) {
    Articles articles;
    for (const accounts::TitleNewsItem& item : items) {
        try {
            TitleNewsArticle article(item);
            // An article stays if its status ranks at least as high as the environment that the
            // game runs in.
            if (article.Content.publishStatus() >= VorlanManager::Environment()) articles.push_back(std::move(article));
        } catch (const std::exception& error) {
            ::vorlan::LogError("The news {0} can't be read: {1}", item.NewsId, error.what());
        }
    }
    // ShowFeed cuts off the end of the list, so the newest have to be in front.
    std::ranges::sort(articles, std::ranges::greater(), &TitleNewsArticle::Timestamp);
    cachedArticles = std::move(articles);
}

void TitleNewsManager::FindUnread(const Articles& articles) {
    const TitleNewsReadArticle read = TitleNewsReadArticle::Load();
    unreadArticles = articles;
    std::erase_if(unreadArticles, [&](const TitleNewsArticle& article) { return read.Contains(article.NewsId); });
}

// Whoever has only just begun has seen enough that is new.
bool TitleNewsManager::IsDue() const {
    return !unreadArticles.empty() && !TutorialProgress::IsFirstStartup.Get() &&
           !VorlanManager::Instance()->FirstSession;
}

// All of them count as read then, also those that find no room.
void TitleNewsManager::OpenOnHome() {
    unreadNewsFeedPopup->SetActive(true);
    unreadNewsFeed->ShowFeed(unreadArticles);
    MarkAsRead(unreadArticles);
}

void TitleNewsManager::MarkAsRead(const Articles& articles) {
    // Read ids are added to the stored ones, and an id that is there already isn't added twice.
    TitleNewsReadArticle read = TitleNewsReadArticle::Load();
    for (const TitleNewsArticle& article : articles)
        if (!read.Contains(article.NewsId)) read.ReadArticles.push_back(article.NewsId);
    read.Save();
    // FindUnread overwrites unreadArticles, so it gets a copy. After OpenOnHome nothing is left in
    // it, and IsDue turns false.
    FindUnread(Articles(unreadArticles));
}

}  // namespace vorlan
