#pragma once

#include "app/DebuggableComponent.h"
#include "menu/notices/NewsFeedArticle.h"
#include "menu/notices/TitleNewsManager.h"

namespace vorlan {

// A list of news, the newest first.
class TitleNewsFeedManager : public DebuggableComponent {
public:
    int maxArticlesToShow = 25;
    bool showsAll = true;  // whenever it opens, without being asked
    Ref<SceneObject> noArticles;
    Ref<SceneObject> noLine;   // by which they could come
    Ref<SceneObject> wrapper;  // the articles are put below it
    Ref<NewsFeedArticle> article;
    std::vector<std::string> looks;  // of their posters, in turn

    void ShowFeed(const TitleNewsManager::Articles& articles);

private:
    void OnEnable() override;
    void OnFrame() override;
};

}  // namespace vorlan
