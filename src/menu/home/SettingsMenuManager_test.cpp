/*
 * Checks that the language list leaves out what is switched off, and that a choice is still
 * matched to the right language when the list has a gap.
 */
#include "menu/home/SettingsMenuManager.h"

#include "app/FramerateManager.h"
#include "app/LocalizationManager.h"
#include "app/VorlanManager.h"
#include "engine/objects/Engine.h"

#include <gtest/gtest.h>

namespace vorlan {
namespace {

TEST(SettingsMenuManagerTest, OffersNoLanguageThatContentHasSwitchedOff) {
    Engine engine;
    engine.assets.Open(VORLAN_CONTENT);
    SceneObject& root = NewObject("Vorlan");
    root.AddComponent<VorlanManager>();
    root.AddComponent<AudioManager>();
    root.AddComponent<FramerateManager>();
    auto& texts = root.AddComponent<LocalizationManager>();
    // The flag in the middle tells whether a language is offered, so French drops out.
    texts.languages = {{"English", {"English", true, "en"}}, {"French", {"Français", false, "fr"}},
        {"German", {"Deutsch", true, "de"}}};
    SceneObject& page = NewObject("Settings");
    auto& choice = page.AddComponent<Dropdown>();
    auto& settings = page.AddComponent<SettingsMenuManager>();
    // The other parts stay unset, which OnStart and OnFrame allow.
    settings.languageDropDown = choice;
    engine.Step();
    ASSERT_EQ(choice.options.size(), 2u);
    EXPECT_EQ(choice.options[1].text, "Deutsch");
    // Option 1 is German, though French stands second in the full list.
    settings.OnLanguageChanged(1);
    EXPECT_EQ(texts.PlayerLanguage(), "German");
}

}  // namespace
}  // namespace vorlan
