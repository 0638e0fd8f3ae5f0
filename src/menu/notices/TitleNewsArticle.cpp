/*
 * Turns a piece of news from the service into an article by reading its body as JSON, and keeps
 * the ids of read articles as a record on the device.
 */
#include "menu/notices/TitleNewsArticle.h"

#include "base/ToEnum.h"
#include "engine/platform/StoredRecord.h"

#include <algorithm>

namespace vorlan {

BuildEnvironment TitleNewsContent::publishStatus() const {
    // A status that names no environment, an empty one too, becomes None.
    return ToEnum<BuildEnvironment>(PublishStatus).value_or(BuildEnvironment::None);
}

TitleNewsArticle::TitleNewsArticle(const accounts::TitleNewsItem& item)
    : NewsId(item.NewsId), Timestamp(item.Timestamp), Title(item.Title) {
    ReadJson(JsonPlace(ParseJson("news " + NewsId, item.Body)), Content);
}

TitleNewsReadArticle TitleNewsReadArticle::Load() {
    // Without a stored record nothing counts as read.
    return ReadCopy<TitleNewsReadArticle>(Key).value_or(TitleNewsReadArticle());
}

void TitleNewsReadArticle::Save() const { WriteCopy(Key, *this); }

bool TitleNewsReadArticle::Contains(const std::string& newsId) const {
    return std::ranges::count(ReadArticles, newsId) > 0;
}

}  // namespace vorlan
