#pragma once

#include "engine/canvas/Image.h"
#include "engine/controls/InputField.h"
#include "player/account/PlayFabManager.h"

namespace vorlan {

class InitialStartupManager;

// The way into the player's account from another device: a name and a password, or another service that knows him.
class CredentialsManager : public DebuggableComponent {
public:
    Ref<InitialStartupManager> startupManager;  // hears of a log-in during the first questions
    Ref<InputField> loginField, passwordField;
    Ref<InputField> createEmailField, createUsernameField, createPasswordField, createRetypePasswordField;
    Ref<SceneObject> facebookLinkButton, googleLinkButton;  // where the platform has the service
    Ref<Image> facebookLinkedImage, googleLinkedImage;      // shown once the account is linked
    std::vector<Ref<SceneObject>> loggedInWrapper;
    Ref<Label> accountUserName;
    std::vector<Ref<SceneObject>> notLoggedInWrapper;
    Ref<SceneObject> reason;       // why he should have an account; for those who have none
    Ref<SceneObject> createForm;   // opens in place of the log-in form, and closes with it
    Ref<SceneObject> lossWarning;  // asks before an account is left that nobody could come back to
    Ref<SceneObject> waiting;      // shown until the service has answered
    Ref<Selectable> close;         // which keys don't come upon meanwhile; "Cancel" does the same

    // What to tell, as keys of texts
    std::string invalidInputText, accountNotFoundText, invalidUsernameOrPasswordText, passwordDontMatchText,
        emailInvalidText, usernameNotAvailableText, emailAddressNotAvailableText, invalidUsernameText,
        passwordInvalidText;

    void OnCreateAccount();
    void OnLogin();  // after the warning where one is due
    void OnLoginAnyway();
    void OnFacebookClicked() { OnProviderClicked(PlayFabManager::Instance()->facebookManager, IsFacebookLinked()); }
    void OnGoogleClicked() { OnProviderClicked(PlayFabManager::Instance()->googleManager, IsGoogleLinked()); }
    void OnLogoutClicked();
    void UpdateFields();

private:
    void OnCreate() override;
    void OnStart() override;
    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override { EmptyFields(); }
    static bool IsFacebookLinked() { return PlayFabAccount::Instance().FacebookLinked(); }
    static bool IsGoogleLinked() { return PlayFabAccount::Instance().GoogleLinked(); }
    static void OnProviderClicked(PlayFabAuthManager& provider, bool isLinked);
    void OnAccountKnown();
    static void Tell(const std::string& key);
    void EmptyFields();
    bool IsWaiting() const;         // one request at a time: pressed twice, the second would say that the name is taken
    void AfterLogin(bool hasName);  // whoever has just registered is still asked what he is called
    void OnFailure(const accounts::Error& error);

    bool isAsking = false;
    double lastAsked = -1;  // seconds on the engine's clock
    Subscription accountKnown;
};

}  // namespace vorlan
