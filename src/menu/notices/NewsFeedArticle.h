#pragma once

#include "app/DebuggableComponent.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "menu/notices/TitleNewsArticle.h"
#include "ui/Poster.h"
#include "ui/VorlanButton.h"

namespace vorlan {

class NewsFeedArticle : public DebuggableComponent {
public:
    Ref<Label> header;
    Ref<Label> text;
    Ref<VorlanButton> button;  // opens its link, if it has one
    Ref<Image> image;
    Ref<Poster> poster;  // behind it
    Ref<SceneObject> loadingSpinner;

    void Initialise(const TitleNewsArticle& article);
    Selectable* Stop() const;  // for whoever comes by keys: the way to its link, else the card itself
};

}  // namespace vorlan
