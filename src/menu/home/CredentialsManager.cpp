/*
 * Runs the account popup: registering, logging in and out, and linking other services. Creating an
 * account, logging in and logging out first ask IsWaiting(), then raise isAsking and lower it in
 * the answer, so that one of them runs at a time. Answers to the first two go through AfterLogin
 * or OnFailure, while the logout handles its own. UpdateFields chooses between the log-in form,
 * the form for a new account and the view of whoever has a name, and runs again when the account's
 * details arrive.
 */
#include "menu/home/CredentialsManager.h"

#include "app/OptionalParts.h"
#include "app/Text.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "engine/platform/StoredRecord.h"
#include "menu/account/PlayerProfileManager.h"
#include "menu/home/InitialStartupManager.h"
#include "services/accounts/Rules.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(CredentialsManager, Component,
    (debug, startupManager, loginField, passwordField, createEmailField, createUsernameField, createPasswordField,
        createRetypePasswordField, facebookLinkButton, googleLinkButton, facebookLinkedImage, googleLinkedImage,
        loggedInWrapper, accountUserName, notLoggedInWrapper, reason, createForm, lossWarning, waiting, close,
        invalidInputText, accountNotFoundText, invalidUsernameOrPasswordText, passwordDontMatchText, emailInvalidText,
        usernameNotAvailableText, emailAddressNotAvailableText, invalidUsernameText, passwordInvalidText),
    (OnCreateAccount, OnLogin, OnLoginAnyway, OnFacebookClicked, OnGoogleClicked, OnLogoutClicked, UpdateFields))

void CredentialsManager::OnCreate() {
    const PlayFabManager& backend = *PlayFabManager::Instance();
    SetShown(facebookLinkButton, backend.facebookManager.provider != nullptr);
    SetShown(googleLinkButton, backend.googleManager.provider != nullptr);
}

void CredentialsManager::OnStart() {
    accountKnown = PlayFabManager::Instance()->OnAccountInfoRetrieved.Add([this] { OnAccountKnown(); });
}

// The profile may be open behind this popup.
void CredentialsManager::OnAccountKnown() {
    UpdateFields();
    if (PlayerProfileManager* profile = PlayerProfileManager::Instance()) profile->OnScreenEnabled();
}

void CredentialsManager::OnEnable() {
    SetShown(createForm, false);
    UpdateFields();
}

// What the answer shows may stand where the player is just pressing once more.
bool CredentialsManager::IsWaiting() const {
    constexpr double SecondsToNotice = 0.5;
    // OnFrame renews lastAsked on each frame of a request, so this counts from the last of them:
    // after a request last seen at 10.0 seconds, presses are refused until 10.5. At -1 nothing has
    // been asked yet.
    const bool isAnswerNew = lastAsked >= 0 && Time().unscaledElapsed < lastAsked + SecondsToNotice;
    // Someone who is logged in but whose AccountInfo hasn't come counts as waiting too, as his
    // name isn't known yet.
    return isAsking || isAnswerNew ||
           (PlayFabManager::Instance()->LoggedIn() && !PlayFabAccount::Instance().AccountInfo);
}

void CredentialsManager::OnFrame() {
    if (isAsking) lastAsked = Time().unscaledElapsed;
    SetShown(waiting, IsWaiting());
    if (close) close->takesKeys = !IsWaiting();
    if (facebookLinkedImage) facebookLinkedImage->SetEnabled(IsFacebookLinked());
    if (googleLinkedImage) googleLinkedImage->SetEnabled(IsGoogleLinked());
}

// OnDisable calls this, so no password stays behind in the fields of a closed popup; a log-in that
// succeeds calls it too.
void CredentialsManager::EmptyFields() {
    for (const auto& field : {loginField, passwordField, createEmailField, createUsernameField, createPasswordField,
             createRetypePasswordField})
        if (field) field->SetText("", false);
}

void CredentialsManager::UpdateFields() {
    const PlayFabAccount& account = PlayFabAccount::Instance();
    const bool hasName = account.UsernameLinked();
    // This comes before isRegistering is read, so that a finished registration no longer counts as
    // one.
    if (hasName) SetShown(createForm, false);
    const bool isRegistering = createForm && createForm->IsActive();
    for (const Ref<SceneObject>& object : notLoggedInWrapper) object->SetActive(!hasName && !isRegistering);
    for (const Ref<SceneObject>& object : loggedInWrapper) object->SetActive(hasName);
    SetShown(reason, !hasName);
    const std::string player = VorlanManager::PlayerName();
    // The suggestion is written while the form is closed. Once it is open, a later call leaves
    // alone what the player has typed.
    if (createUsernameField && !isRegistering)
        createUsernameField->SetText(accounts::IsUsername(player) ? player : "", false);
    if (hasName) accountUserName->text = account.AccountInfo->Username;
}

void CredentialsManager::Tell(const std::string& key) {
    VorlanManager::Instance()->ShowToast(key, true, {}, ToastLocation::Bottom);
}

static bool IsAnyEmpty(std::initializer_list<std::string> answers) {
    return std::ranges::any_of(answers, &std::string::empty);
}

void CredentialsManager::OnCreateAccount() {
    if (IsWaiting()) return;
    // Blanks are cut from the address and the name, but a password is sent as typed, since blanks
    // may belong to it.
    const std::string email = WithoutBlanks(createEmailField->text), name = WithoutBlanks(createUsernameField->text);
    const std::string &password = createPasswordField->text, &again = createRetypePasswordField->text;
    if (IsAnyEmpty({email, name, password, again})) return Tell(invalidInputText);
    if (password != again) return Tell(passwordDontMatchText);
    // Raised before the call, so that an answer which comes at once can lower it again.
    isAsking = true;
    PlayFabManager::Instance()->CreateAccount(
        email, name, password,
        [self = Ref(this)](bool) {
            // The popup may be gone when the answer comes, and then there is nothing left to
            // update.
            if (self) self->AfterLogin(false);
        },
        [self = Ref(this)](const accounts::Error& error) {
            if (self) self->OnFailure(error);
        });
}

// Nobody has fought, earned or bought anything with it, or found friends.
static bool IsUntouched(const PlayFabAccount& account) {
    // Whatever is unknown counts as touched, so that the player is warned too often rather than
    // too seldom: a missing or unreadable STARTING_BALANCES gives false, and so does data that
    // hasn't come yet. If accounts start with 100 of a currency, one that still has 100, no
    // friends, no matches and at most one item is untouched, and one with 90 isn't.
    const PlayFabManager& backend = *PlayFabManager::Instance();
    const std::string* text = backend.TitleData("STARTING_BALANCES");
    const auto start = text ? ReadStored<std::map<std::string, int>>("STARTING_BALANCES", *text) : std::nullopt;
    if (!start || account.Balance != start || !backend.HasNoFriends()) return false;
    const PlayerTitleDataStatistics& matches = account.TitleData.RankedStatistics;
    const bool hasFought = matches.MP > 0 || (matches.Values && matches.Values->Online + matches.Values->Offline > 0);
    const bool isKnown = account.TitleData.dataRetrieved && account.InventoryRetrieved;
    return isKnown && !hasFought && account.Inventory().ItemInstances.size() <= 1;
}

// Whoever has neither a name nor another service to come back by would lose what he has.
void CredentialsManager::OnLogin() {
    if (IsWaiting()) return;
    if (IsAnyEmpty({WithoutBlanks(loginField->text), passwordField->text})) return Tell(invalidInputText);
    const PlayFabAccount& account = PlayFabAccount::Instance();
    const bool isSafe =
        account.UsernameLinked() || account.FacebookLinked() || account.GoogleLinked() || IsUntouched(account);
    const bool isNew = startupManager && startupManager->isInitialStartup;
    if (isSafe || isNew) OnLoginAnyway();
    else lossWarning->SetActive(true);
}

void CredentialsManager::OnLoginAnyway() {
    // This can be called without OnLogin, so it asks for itself. OnLogin hasn't raised isAsking by
    // then, so its own call gets through.
    if (IsWaiting()) return;
    isAsking = true;
    PlayFabManager::Instance()->LoginUsingAccount(
        WithoutBlanks(loginField->text), passwordField->text,
        [self = Ref(this)] {
            PlayFabManager::Instance()->LinkWithCustomId(true);  // from now on this device belongs to that account
            // The link above belongs to the device and not to the popup, so it is made even when
            // the popup has gone.
            if (!self) return;
            self->EmptyFields();
            self->AfterLogin(true);
        },
        [self = Ref(this)](const accounts::Error& error) {
            if (self) self->OnFailure(error);
        });
}

void CredentialsManager::AfterLogin(bool hasName) {
    isAsking = false;
    if (startupManager && startupManager->isInitialStartup) startupManager->OnAfterLogin(hasName);
    UpdateFields();
}

void CredentialsManager::OnFailure(const accounts::Error& error) {
    isAsking = false;
    using enum accounts::ErrorCode;
    const std::pair<accounts::ErrorCode, std::string> texts[] = {{AccountNotFound, accountNotFoundText},
        {InvalidUsernameOrPassword, invalidUsernameOrPasswordText}, {InvalidEmailAddress, emailInvalidText},
        {EmailAddressNotAvailable, emailAddressNotAvailableText}, {InvalidUsername, invalidUsernameText},
        {InvalidPassword, passwordInvalidText}, {UsernameNotAvailable, usernameNotAvailableText},
        {Unavailable, "messages.unreachable.text"}, {TooManyNewAccounts, "messages.newcomers.text"}};
    // The table's texts are keys to be translated, while a code that isn't in it shows the
    // service's own message. The fields are left as they are, so the player can correct what he
    // typed.
    const auto known = std::ranges::find(texts, error.Code, &std::pair<accounts::ErrorCode, std::string>::first);
    if (known != std::end(texts)) Tell(known->second);
    else VorlanManager::Instance()->ShowToast(error.Message, false, {}, ToastLocation::Bottom);
    ::vorlan::LogError("Error while logging in: {0}", error.GenerateErrorReport());
}

void CredentialsManager::OnProviderClicked(PlayFabAuthManager& provider, bool isLinked) {
    // The same button links and unlinks, by the state at the moment of the press.
    if (isLinked) provider.UnlinkAccount();
    else provider.Login();
}

void CredentialsManager::OnLogoutClicked() {
    if (IsWaiting()) return;
    isAsking = true;
    PlayFabManager::Instance()->Logout([self = Ref(this)](bool hasSucceeded) {
        if (!self) return;
        // This is lowered after a failure too, or the popup would go on waiting; the view changes
        // after a success alone.
        self->isAsking = false;
        if (hasSucceeded) self->UpdateFields();
    });
}

}  // namespace vorlan
