/*
 * Fetches the title news, keeps the readable and published articles in a cache and pops up those
 * that the player hasn't read. After login ShowUnreadFeed asks CacheTitleNews, which answers from
 * the cache or lets Keep fill it first. UnreadArticles compares the cache with the stored list of
 * read ids, and closing the popup adds the rest to that list.
 */
#include "ui/menu/notices/TitleNewsManager.h"

#include "backend/PlayFabManager.h"
#include "engine/objects/AuthoredType.h"
#include "ui/MenuManager.h"
#include "ui/menu/notices/TitleNewsFeedManager.h"
#include "ui/menu/tutorial/TutorialManager.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(TitleNewsManager, Component, (debug, titleNewsCount, unreadNewsFeedPopup, unreadNewsFeed),
    (ShowUnreadFeed, OnCloseUnreadFeed))

void TitleNewsManager::OnCreate() { instance = this; }

void TitleNewsManager::OnStart() {
    loggedIn = PlayFabManager::Instance()->AttachOnFullyLoggedIn([this] { ShowUnreadFeed(); });
}

void TitleNewsManager::CacheTitleNews(std::function<void(const Articles&)> onSuccess, bool force) {
    // With a cache the callback runs before this method returns, otherwise only after the service
    // has answered. When the request fails it isn't called at all.
    if (!force && cachedArticles) return onSuccess(*cachedArticles);
    PlayFabManager::Client().Call(
        accounts::GetTitleNewsRequest{.Count = titleNewsCount},
        [self = Ref(this), onSuccess](const accounts::GetTitleNewsResult& result) {
            if (!self) return;
            self->Keep(result.News);
            if (cachedArticles) onSuccess(*cachedArticles);
        },
        [](const accounts::Error& error) {
            ::vorlan::LogError("Unable to retrieve the Title News, error: {0}", error.GenerateErrorReport());
        });
}

// One that can't be read spoils only itself.
void TitleNewsManager::Keep(const std::vector<accounts::TitleNewsItem>& items) {
    Articles articles;
    for (const accounts::TitleNewsItem& item : items) {
        try {
            TitleNewsArticle article(item);
            // An article stays only if its publish status is at least the value of the current
            // environment.
            if (article.Content.publishStatus() >= VorlanManager::Environment()) articles.push_back(std::move(article));
        } catch (const std::exception& error) {
            ::vorlan::LogError("The news {0} can't be read: {1}", item.NewsId, error.what());
        }
    }
    // Newest first, which is also the order of the unread feed.
    std::ranges::sort(articles, std::ranges::greater(), &TitleNewsArticle::Timestamp);
    // An empty list is cached as well, so having no news doesn't lead to a new request each time.
    cachedArticles = std::move(articles);
}

TitleNewsManager::Articles TitleNewsManager::UnreadArticles() const {
    const TitleNewsReadArticle read = TitleNewsReadArticle::Load();
    Articles unread = cachedArticles.value_or(Articles());
    std::erase_if(unread, [&](const TitleNewsArticle& article) { return read.Contains(article.NewsId); });
    return unread;
}

void TitleNewsManager::ShowUnreadFeed() {
    if (!unreadNewsFeedPopup || TutorialManager::IsFirstStartup.Get()) return;
    CacheTitleNews(
        [self = Ref(this)](const Articles&) {
            // No check of self is needed: CacheTitleNews calls back either at once or after it has
            // found this component still there.
            const Articles unread = self->UnreadArticles();
            // Asked only now, since the player may have left the main menu while the news was
            // loading.
            if (unread.empty() || !MenuManager::Instance()->InMainMenu()) return;
            self->unreadNewsFeedPopup->SetActive(true);
            self->unreadNewsFeed->ShowFeed(unread);
        },
        false);
}

// Whoever has closed it has seen them all, also those that found no room.
void TitleNewsManager::OnCloseUnreadFeed() {
    unreadNewsFeedPopup->SetActive(false);
    TitleNewsReadArticle read = TitleNewsReadArticle::Load();
    for (const TitleNewsArticle& article : UnreadArticles()) read.ReadArticles.push_back(article.NewsId);
    read.Save();
}

}  // namespace vorlan
