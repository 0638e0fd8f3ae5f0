/*
 * Sends what the player typed as a report in named sections, written as JSON into a custom event.
 * OnSend does nothing on empty text; otherwise it sends, empties the field, closes the form and
 * shows a toast.
 */
#include "ui/menu/notices/FeedbackForm.h"

#include "app/VorlanManager.h"
#include "backend/PlayFabManager.h"
#include "engine/objects/AuthoredType.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(FeedbackForm, Component, (debug, category, text, toastMessage), (OnSend))

FeedbackSection& FeedbackReport::Section(const std::string& name, int order) {
    // The order counts only when the section is made. A returned reference may dangle once a later
    // call adds another section, as the vector can move.
    const auto found = std::ranges::find(sections, name, &FeedbackSection::title);
    return found != sections.end() ? *found : sections.emplace_back(FeedbackSection{name, order, {}});
}

void FeedbackReport::Send() const { PlayFabManager::Instance()->SendCustomEvent("feedback", WriteJson(*this)); }

void FeedbackForm::OnSend() {
    if (text->text.empty()) return;
    FeedbackReport report{.title = "Feedback", .listId = category->options.at(size_t(category->value)).text};
    report.Section("Player", 0).lines.push_back("PlayFabId: " + PlayFabAccount::Instance().PlayFabId);
    report.Section("Suggestions", 1).lines.push_back(text->text);
    report.Send();
    text->SetText("");
    Object().SetActive(false);
    VorlanManager::Instance()->ShowToast(toastMessage, true, {}, ToastLocation::Top);
}

}  // namespace vorlan
