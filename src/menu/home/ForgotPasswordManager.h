#pragma once

#include "app/DebuggableComponent.h"
#include "engine/controls/InputField.h"

namespace vorlan {

// Sends a letter with the way to a new password.
class ForgotPasswordManager : public DebuggableComponent {
public:
    Ref<InputField> emailAddress;
    std::string emptyFieldText;  // a text's key

    void OnSendPasswordReset();

private:
    void OnDisable() override { emailAddress->SetText("", false); }
};

}  // namespace vorlan
