/*
 * Fills the controls from the settings' owners at the start, and passes each change back through
 * the handler of its control. The conversions come in pairs that must stay the inverse of each
 * other: volumes in ShowVolumes and ChangeVolume, frame rates in OnStart and OnFrameRateChanged,
 * list positions in the Show and Changed methods for quality and language. What depends on the
 * device in use is checked again in every frame, the rest of the visibility once in OnStart.
 */
#include "menu/home/SettingsMenuManager.h"

#include "app/FramerateManager.h"
#include "app/LocalizationManager.h"
#include "app/OptionalParts.h"
#include "app/VorlanManager.h"
#include "engine/devices/Devices.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/Engine.h"
#include "engine/platform/Platform.h"
#include "match/view/BotThoughts.h"
#include "player/account/PlayFabManager.h"
#include "player/rooms/PhotonExtensionMethods.h"

namespace vorlan {

VORLAN_COMPONENT(SettingsMenuManager, Component,
    (debug, masterVolumeSlider, musicVolumeSlider, voicesSlider, sfxSlider, frameRateDropDown, qualityDropDown,
        controllerSupportToggle, debugAttackBoxesToggle, showAnimationDataWindowToggleWrapper,
        showAnimationDataWindowToggle, showBotThoughtsToggleWrapper, showBotThoughtsToggle, crossPlatformToggleWrapper,
        crossPlatformToggle, languageDropDown, mappingsButton, touchSizeButton, aboutWindow, exitButton, feedbackButton,
        feedbackForm),
    (OnMasterVolumeChanged, OnMusicVolumeChanged, OnVoicesVolumeChanged, OnSfxVolumeChanged, OnQualityChanged,
        OnFrameRateChanged, OnControllerSupportToggle, OnDebugAttackBoxesToggle, OnShowAnimationDataWindowToggle,
        OnShowBotThoughtsToggle, OnCrossPlatformToggle, OnLanguageChanged, OnOpenFeedbackForm, OnExit))

static constexpr int FrameRateStep = 30;

void SettingsMenuManager::OnStart() {
    // The names of the quality levels are translated, so their list is built again with each
    // change of language. The languages keep their own names and need no such thing.
    languageChanged = LocalizationManager::Instance()->AttachOnLanguageChanged([this](auto&) { ShowQualityLevels(); });
    ShowVolumes();
    ShowLanguages();
    const FramerateManager& frames = *FramerateManager::Instance();
    // A rate of 0 or less means that none has been chosen; the highest one stands in for it.
    const int frameRate = frames.FrameRate() > 0 ? frames.FrameRate() : frames.maxFrameRate;  // as the device wants it
    // Options count from 0 in steps of 30: 30 gives 0, 60 gives 1, 120 gives 3. The division drops
    // the rest, so 144 is shown as option 3 too.
    if (frameRateDropDown) frameRateDropDown->ShowValue(float(frameRate / FrameRateStep - 1));
    auto show = [](const Ref<VorlanToggle>& toggle, bool isOn) {
        if (toggle) toggle->SetIsOn(isOn, false);
    };
    show(controllerSupportToggle, VorlanManager::ControllerSupport());
    show(debugAttackBoxesToggle, DebugConfiguration::DebugAttackBoxes.Get());
    show(showAnimationDataWindowToggle, DebugConfiguration::AnimationDataWindow.Get());
    show(showBotThoughtsToggle, ShowBotThoughts.Get());
    SetShown(showBotThoughtsToggleWrapper, VorlanManager::Environment() == BuildEnvironment::Development);
    show(crossPlatformToggle, VorlanManager::CrossPlatformEnabled());
    if (showAnimationDataWindowToggleWrapper) {
        showAnimationDataWindowToggleWrapper->SetActive(VorlanManager::Environment() == BuildEnvironment::Development &&
                                                        VorlanManager::Platform() == app::Platform::Desktop);
    }
    // Hidden while he is in a room.
    if (crossPlatformToggleWrapper)
        crossPlatformToggleWrapper->SetActive(!PhotonExtensionMethods::Realtime().CurrentRoom());
    const bool isMobile = Platform::Current().isMobile, isInMenu = VorlanManager::Instance()->InMenuScene();
    SetShown(touchSizeButton, isMobile);
    SetShown(exitButton, isInMenu && !isMobile);
    SetShown(feedbackButton, isInMenu);
}

void SettingsMenuManager::OnFrame() {
    // Asked in every frame, since controllers come and go while the page is open.
    SetShown(mappingsButton, VorlanManager::InputConnected());
    // A controller can't switch itself off: nothing else might be there to switch it on again.
    const bool usesController = Devices::Current().LastUsed() == DeviceKind::Controller;
    if (controllerSupportToggle) controllerSupportToggle->interactable = !usesController;
    SetShown(aboutWindow, !Platform::Current().isMobile && !usesController);
}

void SettingsMenuManager::ShowVolumes() {
    const VolumeConfiguration& volumes = AudioManager::Instance()->Volumes();
    // The owner keeps fractions and the sliders show hundredths: 0.8 becomes 80. The pairs hold
    // references to the members, so a slider that isn't set is simply passed over below.
    const std::pair<const Ref<Slider>&, float> sliders[] = {{masterVolumeSlider, volumes.masterVolume},
        {musicVolumeSlider, volumes.musicVolume}, {voicesSlider, volumes.voicesVolume}, {sfxSlider, volumes.sfxVolume}};
    for (const auto& [slider, volume] : sliders)
        if (slider) slider->SetValue(volume * 100, false);
}

void SettingsMenuManager::ChangeVolume(float VolumeConfiguration::* volume, const Ref<Slider>& slider) {
    // Works on a copy of all volumes and hands it back whole, so the other three keep their
    // values. The member pointer says which one changes: a slider at 35 stores 0.35.
    VolumeConfiguration volumes = AudioManager::Instance()->Volumes();
    volumes.*volume = slider->value / 100;
    AudioManager::Instance()->SetVolumes(std::move(volumes));
}

void SettingsMenuManager::ShowQualityLevels() {
    if (!qualityDropDown) return;
    std::vector<std::string> names;
    // The order must be that of the enum's numbers, because the level itself serves as the
    // position in the list, here and in OnQualityChanged.
    for (QualityLevel level : {QualityLevel::Low, QualityLevel::Medium, QualityLevel::High})
        names.push_back(LocalizationManager::GetLocalizedValueWithPrefix("menu.settings.quality", EnumName(level)));
    qualityDropDown->SetOptions(names);
    // Shown again after the options were replaced, so that a change of language doesn't lose the
    // choice.
    qualityDropDown->ShowValue(float(int(Platform::Current().qualityLevel)));
}

// Each under its own name, so that whoever has lost his way finds back.
void SettingsMenuManager::ShowLanguages() {
    if (!languageDropDown) return;
    const LocalizationManager& texts = *LocalizationManager::Instance();
    std::vector<DropdownOption> options;
    int chosen = 0;
    for (const std::string& name : texts.OfferedLanguages()) {
        // The size before the push is the position this language will get: with English and German
        // on offer, German finds one entry and becomes 1. If the player's language isn't on offer,
        // the first one is shown.
        if (name == texts.PlayerLanguage()) chosen = int(options.size());
        options.push_back({texts.languages.at(name).languageText, {}});
    }
    languageDropDown->SetOptions(std::move(options));
    languageDropDown->SetValue(chosen, false);
}

void SettingsMenuManager::OnLanguageChanged(int option) {
    LocalizationManager& texts = *LocalizationManager::Instance();
    // The option counts within the offered languages, not within all of them, and relies on the
    // same order as in ShowLanguages. A number outside the list makes at() throw.
    texts.LoadLocalizedText(texts.OfferedLanguages().at(size_t(option)), true);
}

void SettingsMenuManager::OnOpenFeedbackForm() {
    // For a banned account the form stays closed.
    if (!PlayFabManager::Instance()->CheckAccountBanned()) feedbackForm->SetActive(true);
}

void SettingsMenuManager::OnExit() { Engine::Current().Quit(); }

void SettingsMenuManager::OnQualityChanged() {
    VorlanManager::UpdateQualitySettings(QualityLevel(int(qualityDropDown->Value)));
}

void SettingsMenuManager::OnFrameRateChanged() {
    // The way back from OnStart: option 0 sets 30, option 1 sets 60, option 3 sets 120.
    FramerateManager::Instance()->SetFrameRate((int(frameRateDropDown->Value) + 1) * FrameRateStep);
}

void SettingsMenuManager::OnControllerSupportToggle() {
    VorlanManager::UpdateControllerSupport(controllerSupportToggle->isOn);
}
void SettingsMenuManager::OnDebugAttackBoxesToggle() {
    DebugConfiguration::DebugAttackBoxes.Set(debugAttackBoxesToggle->isOn);
}
void SettingsMenuManager::OnShowBotThoughtsToggle() { ShowBotThoughts.Set(showBotThoughtsToggle->isOn); }
void SettingsMenuManager::OnShowAnimationDataWindowToggle() {
    DebugConfiguration::AnimationDataWindow.Set(showAnimationDataWindowToggle->isOn);
}
void SettingsMenuManager::OnCrossPlatformToggle() { VorlanManager::SetCrossPlatformEnabled(crossPlatformToggle->isOn); }

}  // namespace vorlan
