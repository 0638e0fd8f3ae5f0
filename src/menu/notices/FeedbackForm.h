#pragma once

#include "app/DebuggableComponent.h"
#include "engine/controls/Dropdown.h"
#include "engine/controls/InputField.h"
#include "services/accounts/Records.h"

#include <functional>
#include <string>
#include <vector>

namespace vorlan {

using accounts::FeedbackSection;

// What a player has to say about the game.
struct FeedbackReport : accounts::SendFeedbackRequest {
    FeedbackSection& Section(const std::string& name, int order);  // made when it is missing
    void Send(std::function<void()> onRefusal = {}) const;         // it arrives as soon as there is a line
};

// What is it about, what is there to say, send.
class FeedbackForm : public DebuggableComponent {
public:
    Ref<Dropdown> category;
    std::vector<std::string> lists;  // where a report of each category goes
    Ref<InputField> text;
    std::string toastMessage;  // the text's key

    void OnSend();
};

}  // namespace vorlan
