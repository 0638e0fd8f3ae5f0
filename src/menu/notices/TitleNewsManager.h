/*
 * Declares the component that holds the news for all feeds and the popup for unread ones. The
 * fetched articles are shared by static members, while the waiting callers and the unread list
 * belong to the component.
 */
#pragma once

#include "app/DebuggableComponent.h"
#include "menu/notices/TitleNewsArticle.h"
#include "ui/HomePopups.h"

#include <functional>
#include <optional>

namespace vorlan {

class TitleNewsFeedManager;

// Fetches the news and shows those that the player hasn't read yet, once he is in the main menu.
class TitleNewsManager : public DebuggableComponent, public HomePopup {
public:
    using Articles = std::vector<TitleNewsArticle>;  // the newest first

    static TitleNewsManager* Instance() { return instance.Get(); }

    int titleNewsCount = 10;
    Ref<SceneObject> unreadNewsFeedPopup;
    Ref<TitleNewsFeedManager> unreadNewsFeed;

    // False until a first answer has been kept. An answer without articles makes it true as well.
    static bool KnowsNews() { return cachedArticles.has_value(); }
    void CacheTitleNews(std::function<void(const Articles&)> onSuccess, bool force);
    void MarkAsRead(const Articles& articles);

private:
    void OnCreate() override;
    void OnStart() override;
    bool IsDue() const override;
    void OpenOnHome() override;
    bool ComesUnasked() const override { return true; }
    void FindUnread(const Articles& articles);
    void Keep(const std::vector<accounts::TitleNewsItem>& items);

    static inline Ref<TitleNewsManager> instance;
    // Static, so it outlives the component, and the next one can answer without a fetch. Empty
    // means that nothing was fetched yet, not that there are no news.
    static inline std::optional<Articles> cachedArticles;
    std::vector<std::function<void(const Articles&)>> awaiting;
    Articles unreadArticles;
    Subscription loggedIn;
};

}  // namespace vorlan
