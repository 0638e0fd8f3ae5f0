#pragma once

#include "app/ToastContainer.h"
#include "ui/VorlanButton.h"

namespace vorlan {

// One short message over whatever is on the screen.
class ToastController : public Component {
public:
    Ref<Label> header;
    Ref<Label> message;
    Ref<VorlanButton> button;               // the whole toast
    Ref<SceneObject> edge;                  // shows that a press leads somewhere
    Ref<SceneObject> guard;                 // keeps the place of a question free of other controls, and a moment longer
    Ref<Rectangle> texts;                   // makes way for the next two
    Ref<Rectangle> answer;                  // what to press
    Ref<Label> answerKey;                   // the controller's button for it
    Ref<SceneObject> answerIcon, talkIcon;  // a tick, or where there is nothing to refuse, what a press leads to
    Ref<SceneObject> answerWord, talkWord;  // the same beside a controller's button
    Ref<VorlanButton> refuseButton;
    Ref<Label> refuseKey;
    float flatHeight = 0;       // of one line that asks for nothing
    float seconds = 3;          // until it leaves
    float secondsToAnswer = 6;  // the same for one that asks to be pressed
    bool isCovered = false;     // by a newer one

    void Fill(Toast toast);
    void ShowKeys(
        const std::string& toAnswer, const std::string& toRefuse);  // a controller's buttons, if there are any
    void TakeKeys(bool areTaken);
    bool Asks() const { return bool(content.onClick); }
    bool AwaitsAnswer() const { return bool(content.onRefuse); }  // yes or no
    bool MayBeRefused() const { return refuseButton && refuseButton->IsInteractable(); }
    void DestroyToast() { Destroy(&Object()); }

private:
    void OnStart() override;

    void MakeWayFor(Rectangle& button);
    void MakeRoomBelowHeader();
    bool IsOver() const;
    void Leave();

    Toast content;
    Subscription clicked, refused;
    float timeSeen = 0;
};

// While it is shown, messages stand where its rectangle is, clear of what there is to read.
class ToastPlace : public Component {};

// The messages at the border of the screen, the oldest first.
class ToastWrapper : public ToastContainer {
public:
    int totalAmountOfToastPossible = 0;  // more push out the oldest; 0 for no limit
    Ref<ToastController> toastMessage;   // copied for each
    glm::vec2 margin{0};                 // to the right and upper border of the screen; where balances are, over those
    bool isPile = false;                 // the newest lies on the others, which look out above it
    float belowHeader = 0;               // so far down are those in a menu that ask for nothing
    bool staysBelow = false;             // at the lower border, where it is placed

    void ShowMessage(Toast toast) override;
    void Clear() override;

private:
    void OnFrame() override;
    void Pile();
    void Align();
    void HearAnswer(ToastController& newest);
    void KeepClear();

    std::vector<Ref<ToastController>> toasts;
};

}  // namespace vorlan
