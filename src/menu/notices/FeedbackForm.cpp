/*
 * Collects what a player writes into a report of titled sections and sends it through the account
 * service. The form closes and thanks him at once, without waiting for an answer; if the report is
 * refused, the callback brings the form back with his words in it.
 */
#include "menu/notices/FeedbackForm.h"

#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "player/account/PlayFabManager.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(FeedbackForm, Component, (debug, category, lists, text, toastMessage), (OnSend))

FeedbackSection& FeedbackReport::Section(const std::string& name, int order) {
    // An existing section keeps its order, and `order` counts only for a new one. The returned
    // reference points into a vector, so finish with it before asking for another section, which
    // may move them all.
    const auto found = std::ranges::find(Sections, name, &FeedbackSection::Title);
    return found != Sections.end() ? *found : Sections.emplace_back(FeedbackSection{name, order, {}});
}

void FeedbackReport::Send(std::function<void()> onRefusal) const {
    PlayFabManager::Client().Call(
        static_cast<const accounts::SendFeedbackRequest&>(*this), {},
        [onRefusal](const accounts::Error&) {
            if (onRefusal) onRefusal();
        },
        accounts::Delivery::Kept());
}

void FeedbackForm::OnSend() {
    if (text->text.empty()) return;
    if (!VorlanManager::HasInternet()) return VorlanManager::Instance()->noInternetPopup->SetActive(true);
    // `lists` needs an entry for each choice of the dropdown, in the same order, as `at` throws
    // beyond its end.
    FeedbackReport report{{.Title = "Feedback", .ListId = lists.at(size_t(category->value))}};
    report.Section("Player", 0).Lines.push_back("PlayFabId: " + PlayFabAccount::Instance().PlayFabId);
    report.Section("Suggestions", 1).Lines.push_back(text->text);
    // The words are copied here because the field is emptied below, and the form is checked in the
    // callback because it may be gone by then.
    report.Send([form = Ref<FeedbackForm>(*this), words = text->text] {
        if (!form) return;
        form->text->SetText(words);
        form->Object().SetActive(true);
        VorlanManager::Instance()->unknownErrorPopup->SetActive(true);
    });
    Object().SetActive(false);
    text->SetText("");
    VorlanManager::Instance()->ShowToast(toastMessage, true, {}, ToastLocation::Top);
}

}  // namespace vorlan
