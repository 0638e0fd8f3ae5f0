#pragma once

#include "app/DebuggableComponent.h"
#include "engine/objects/Rectangle.h"
#include "ui/ScreenConfiguration.h"

namespace vorlan {

// What all pages of the menu have in common.
class ScreenAbstract : public DebuggableComponent {
public:
    ScreenConfiguration screenConfig;
    int onBackClickedAmount = 1;  // how many screens its own way back goes; below 1 counts as 1
    Ref<Rectangle> rectTransform;

    std::string HistoryName() const;
    bool NoInternetWhileRequired() const;

    void ShowScreen(int backClickedAmount);
    void OnBackClicked();

protected:
    void OnStart() override { rectTransform = Object().GetRectangle(); }
};

}  // namespace vorlan
