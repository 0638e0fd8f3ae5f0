/*
 * Tests the account popup and the letter for a forgotten password against an account service that
 * the fixture provides. Letters aren't sent, but their addresses are kept, and a line whose loss
 * can be set stands between the game and the service. Answers take a while, so a test waits for
 * quiet before it reads a result.
 */
#include "engine/objects/SceneFile.h"
#include "menu/account/PlayerProfileManager.h"
#include "menu/home/CredentialsManager.h"
#include "menu/home/ForgotPasswordManager.h"
#include "player/account/GameFixture.h"
#include "services/accounts/AccountsFixture.h"

namespace vorlan {
namespace {

struct CredentialsTest : accounts::AccountsFixture {
    std::vector<std::string> letters;  // to whom they went
    accounts::LossyLine line{.service = accounts};
    GameFixture game{line, folder};

    CredentialsTest() {
        settings.Postman = [this](const std::string& to, const auto&, const auto&) {
            letters.push_back(to);
            return true;
        };
        Restart();
        game.WaitUntilQuiet();
    }
    template <class Form>
    Form& Open(const std::string& name) {
        SceneObject& popup = Instantiate(*game.engine.assets.Load<Template>(name)->object);
        popup.SetActive(true);
        // The step comes before a test types anything: UpdateFields may write a name into the form
        // on opening, which would replace the typed one.
        game.Step();
        return *popup.GetComponent<Form>();
    }
    static std::string Name() {
        // An account without a name gives an empty string, so the words mark the other case, that
        // no account details are known.
        const auto& info = PlayFabAccount::Instance().AccountInfo;
        return info ? info->Username : "nobody is here";
    }
};

// Phones' keyboards add one behind each word, and what is copied from elsewhere has some that nobody sees.
TEST_F(CredentialsTest, NoBlankLocksAPlayerOut) {
    // The last two are the no-break space and the zero-width space, which a trim of plain ASCII
    // blanks would leave in place.
    const std::string name = "Nika", mail = "nika@example.org", blanks = " \t\u00a0\u200b";
    auto& account = Open<CredentialsManager>("menu/Account");
    account.createUsernameField->text = name + " ";
    account.createEmailField->text = mail + blanks;
    // The blanks in the password are part of it, so the log-ins below type them as well.
    account.createPasswordField->text = account.createRetypePasswordField->text = " secret ";
    account.OnCreateAccount();
    game.WaitUntilQuiet();
    EXPECT_EQ(Name(), name);
    for (const std::string& way : {name + " ", blanks + mail + " "}) {
        account.OnLogoutClicked();
        game.WaitUntilQuiet();
        // A logout leaves the player on an account without a name, not on none.
        EXPECT_EQ(Name(), "");
        account.loginField->text = way;
        account.passwordField->text = " secret ";
        account.OnLogin();
        game.WaitUntilQuiet();
        EXPECT_EQ(Name(), name);
    }
    auto& forgotten = Open<ForgotPasswordManager>("menu/Forgotten");
    forgotten.emailAddress->text = mail + " ";
    forgotten.OnSendPasswordReset();
    game.WaitUntilQuiet();
    EXPECT_THAT(letters, testing::ElementsAre(mail));
}

TEST_F(CredentialsTest, TheProfileBehindShowsWhoeverIsHereNow) {
    game.engine.Adopt(ReadObjectTree(ParseJson("menu", R"({"name": "Menu", "components": [
            {"type": "Rectangle"}, {"type": "Canvas"}, {"type": "MenuManager", "managers": ["Profile"]}
        ], "children": [{"template": "menu/Profile"}]})")),
        nullptr);
    PlayerProfileManager& profile = *PlayerProfileManager::Instance();
    profile.ShowOwn();
    auto& account = Open<CredentialsManager>("menu/Account");
    for (const bool isLineBroken : {false, true}) {  // when he has left the one account, and isn't in the next yet
        const std::string before = PlayFabAccount::Instance().PlayFabId, name = isLineBroken ? "Nika" : "Mila";
        PlayFabManager::Instance()->CreateAccount(name + "@example.org", name, "secret", [](bool) {}, {});
        game.WaitUntilQuiet();
        account.OnLogoutClicked();
        game.Step();
        // The line breaks one step after the logout, so the second pass spends 3600 steps without
        // an answer before the loss goes back to 0 and the next account can be reached.
        line.lossPercent = isLineBroken ? 100 : 0;
        game.Step(60 * 60);
        line.lossPercent = 0;
        game.WaitUntilQuiet();
        EXPECT_NE(PlayFabAccount::Instance().PlayFabId, before);
        EXPECT_TRUE(profile.IsLocalPlayerProfile()) << isLineBroken;
    }
}

}  // namespace
}  // namespace vorlan
