#include "menu/notices/TitleNewsArticle.h"

#include "base/ToEnum.h"
#include "engine/platform/Preferences.h"

#include <algorithm>

namespace vorlan {

BuildEnvironment TitleNewsContent::publishStatus() const {
    return ToEnum<BuildEnvironment>(PublishStatus).value_or(BuildEnvironment::None);
}

TitleNewsArticle::TitleNewsArticle(const accounts::TitleNewsItem& item)
    : NewsId(item.NewsId), Timestamp(item.Timestamp), Title(item.Title) {
    ReadJson(JsonPlace(ParseJson("news " + NewsId, item.Body)), Content);
}

TitleNewsReadArticle TitleNewsReadArticle::Load() {
    TitleNewsReadArticle read;
    try {
        const std::string text = Preferences::Current().GetString(Key, "{}");
        ReadJson(JsonPlace(ParseJson(Key, text)), read);
    } catch (const JsonError& error) { LogWarning("What was read is forgotten: {0}", error.what()); }
    return read;
}

void TitleNewsReadArticle::Save() const {
    Preferences::Current().SetString(Key, boost::json::serialize(WriteJson(*this)));
}

bool TitleNewsReadArticle::Contains(const std::string& newsId) const {
    return std::ranges::count(ReadArticles, newsId) > 0;
}

}  // namespace vorlan
