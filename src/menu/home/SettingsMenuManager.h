#pragma once

#include "app/AudioManager.h"
#include "engine/controls/Dropdown.h"
#include "engine/controls/Slider.h"
#include "ui/DropdownButton.h"
#include "ui/VorlanToggle.h"

namespace vorlan {

// What players can set, in the menu and in a match. Each value belongs to somebody else; this shows it and hands on what is
// changed. Every part is optional.
class SettingsMenuManager : public DebuggableComponent {
public:
    Ref<Slider> masterVolumeSlider, musicVolumeSlider, voicesSlider, sfxSlider;  // 0 to 100
    Ref<DropdownButton> frameRateDropDown;                                       // in steps of 30 frames a second
    Ref<DropdownButton> qualityDropDown;
    Ref<VorlanToggle> controllerSupportToggle;
    Ref<VorlanToggle> debugAttackBoxesToggle;
    Ref<SceneObject> showAnimationDataWindowToggleWrapper;
    Ref<VorlanToggle> showAnimationDataWindowToggle;
    Ref<SceneObject> showBotThoughtsToggleWrapper;
    Ref<VorlanToggle> showBotThoughtsToggle;
    Ref<SceneObject> crossPlatformToggleWrapper;
    Ref<VorlanToggle> crossPlatformToggle;
    Ref<Dropdown> languageDropDown;
    Ref<SceneObject> mappingsButton;
    Ref<SceneObject> touchSizeButton;  // on phones
    Ref<SceneObject> aboutWindow;      // the key that changes between it and the whole screen, for whoever has keys
    Ref<SceneObject> exitButton, feedbackButton;  // not over a match
    Ref<SceneObject> feedbackForm;

    void OnMasterVolumeChanged() { ChangeVolume(&VolumeConfiguration::masterVolume, masterVolumeSlider); }
    void OnMusicVolumeChanged() { ChangeVolume(&VolumeConfiguration::musicVolume, musicVolumeSlider); }
    void OnVoicesVolumeChanged() { ChangeVolume(&VolumeConfiguration::voicesVolume, voicesSlider); }
    void OnSfxVolumeChanged() { ChangeVolume(&VolumeConfiguration::sfxVolume, sfxSlider); }
    void OnQualityChanged();
    void OnFrameRateChanged();
    void OnControllerSupportToggle();
    void OnDebugAttackBoxesToggle();
    void OnShowAnimationDataWindowToggle();
    void OnShowBotThoughtsToggle();
    void OnCrossPlatformToggle();
    void OnLanguageChanged(int option);
    void OnOpenFeedbackForm();
    void OnExit();

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    void ChangeVolume(float VolumeConfiguration::* volume, const Ref<Slider>& slider);
    void ShowVolumes();
    void ShowQualityLevels();
    void ShowLanguages();

    Subscription languageChanged;
};

}  // namespace vorlan
