/*
 * Fills a news card from an article and decides what can be selected on it. With a link that is
 * the button, without one the card itself, and Initialise and Stop have to agree on this.
 */
#include "menu/notices/NewsFeedArticle.h"

#include "app/LocalizationManager.h"
#include "app/Text.h"
#include "engine/objects/AuthoredType.h"
#include "ui/SpritePicture.h"

namespace vorlan {

VORLAN_COMPONENT(NewsFeedArticle, Component, (debug, header, text, button, image, poster, loadingSpinner), ())

void NewsFeedArticle::Initialise(const TitleNewsArticle& article) {
    // Titles and bodies are shown as they are written, so that angle brackets in them don't act as
    // formatting.
    header->hasMarkup = text->hasMarkup = false;
    header->text = ToUpper(LocalizationManager::ReplaceTags(article.Title));
    text->text = LocalizationManager::ReplaceTags(article.Content.Body);
    button->url = article.Content.ClickURL;
    button->Object().SetActive(!button->url.empty());
    image->Object().SetActive(!article.Content.ImageURL.empty());
    SpritePicture::Show(*image, article.Content.ImageURL, loadingSpinner.Get());
    if (auto* card = Object().GetComponent<Selectable>()) card->interactable = button->url.empty();
}

Selectable* NewsFeedArticle::Stop() const {
    return button->url.empty() ? Object().GetComponent<Selectable>() : button.Get();
}

}  // namespace vorlan
