#pragma once

#include "app/DebuggableComponent.h"
#include "base/Json.h"
#include "engine/controls/Dropdown.h"
#include "engine/controls/InputField.h"

#include <string>
#include <vector>

namespace vorlan {

struct FeedbackSection {
    std::string title;
    int order = 0;
    std::vector<std::string> lines;
};
VORLAN_DESCRIBE(FeedbackSection, (), (title, order, lines))

// What a player has to say about the game. The service passes it on.
struct FeedbackReport {
    std::string title;
    std::string listId;
    std::vector<FeedbackSection> sections;

    FeedbackSection& Section(const std::string& name, int order);  // made when it is missing
    void Send() const;
};
VORLAN_DESCRIBE(FeedbackReport, (), (title, listId, sections))

// What is it about, what is there to say, send.
class FeedbackForm : public DebuggableComponent {
public:
    Ref<Dropdown> category;
    Ref<InputField> text;
    std::string toastMessage;  // the text's key

    void OnSend();
};

}  // namespace vorlan
