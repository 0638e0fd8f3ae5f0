/*
 * Fills a list with copies of an authored article. A feed with showsAll asks TitleNewsManager for
 * the news whenever it is enabled and marks them as read; another one shows what its owner passes
 * to ShowFeed.
 */
#include "menu/notices/TitleNewsFeedManager.h"

#include "app/OptionalParts.h"
#include "engine/objects/AuthoredType.h"
#include "player/account/PlayFabManager.h"
#include "ui/EventSelector.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(TitleNewsFeedManager, Component,
    (debug, maxArticlesToShow, showsAll, noArticles, noLine, wrapper, article, looks), ())

void TitleNewsFeedManager::OnEnable() {
    if (!showsAll) return;
    TitleNewsManager::Instance()->CacheTitleNews(
        [self = Ref(this)](const auto& articles) {
            if (!self || !self->IsActiveAndEnabled()) return;  // they may come much later
            self->ShowFeed(articles);
            TitleNewsManager::Instance()->MarkAsRead(articles);
        },
        false);
}

void TitleNewsFeedManager::OnFrame() {
    // News from an earlier fetch can be shown without a line, so the hint needs both: nothing
    // known and nobody logged in.
    SetShown(noLine, !TitleNewsManager::KnowsNews() && !PlayFabManager::Instance()->LoggedIn());
}

void TitleNewsFeedManager::ShowFeed(const TitleNewsManager::Articles& articles) {
    // The old rows go first, so ShowFeed can be called again and again without doubling them.
    for (SceneObject* old : wrapper->Children()) Destroy(old);
    SetShown(noArticles, articles.empty());
    const size_t count = std::min(articles.size(), size_t(maxArticlesToShow));
    for (size_t i = 0; i < count; ++i) {
        NewsFeedArticle& shown = Instantiate(*article, wrapper.Get());
        shown.Object().SetActive(true);
        shown.Initialise(articles[i]);
        // The looks repeat: with two of them the first, third and fifth article share one.
        if (shown.poster && !looks.empty()) shown.poster->look = looks[i % looks.size()];
        auto* selector = Object().GetComponent<EventSelector>();
        if (i == 0 && showsAll && selector) selector->BeginWith(*shown.Stop());
    }
}

}  // namespace vorlan
