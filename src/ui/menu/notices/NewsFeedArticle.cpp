/*
 * Fills the view of one news article; the button and the image may be absent.
 */
#include "ui/menu/notices/NewsFeedArticle.h"

#include "engine/objects/AuthoredType.h"

namespace vorlan {

VORLAN_COMPONENT(NewsFeedArticle, Component, (debug, header, text, button, image, loadingSpinner), ())

void NewsFeedArticle::Initialise(const TitleNewsArticle& article) {
    // Markup is off so that tags in an article appear as plain characters.
    header->hasMarkup = text->hasMarkup = false;
    header->text = article.Title;
    text->text = article.Content.Body;
    if (button) button->url = article.Content.ClickURL;
    if (image) image->Object().SetActive(!article.Content.ImageURL.empty());
}

}  // namespace vorlan
