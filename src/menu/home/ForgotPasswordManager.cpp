/*
 * Asks the backend to send a reset letter to the entered address, and closes the form only if that
 * has succeeded.
 */
#include "menu/home/ForgotPasswordManager.h"

#include "app/Text.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/SceneObject.h"
#include "player/account/PlayFabManager.h"

namespace vorlan {

VORLAN_COMPONENT(ForgotPasswordManager, Component, (debug, emailAddress, emptyFieldText), (OnSendPasswordReset))

void ForgotPasswordManager::OnSendPasswordReset() {
    const std::string address = WithoutBlanks(emailAddress->text);
    // An address of nothing but blanks ends here too, with a toast and no request.
    if (address.empty()) return VorlanManager::Instance()->ShowToast(emptyFieldText, true, {}, ToastLocation::Top);
    // The answer may come after the form is gone, so self is looked at first.
    PlayFabManager::Instance()->SendPasswordResetEmail(address, [self = Ref(this)](bool hasSucceeded) {
        if (self && hasSucceeded) self->Object().SetActive(false);
    });
}

}  // namespace vorlan
