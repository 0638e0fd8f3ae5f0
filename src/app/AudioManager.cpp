/*
 * Keeps the player's volumes and passes them on to the controls of the sound banks. Volumes()
 * reads them from the preferences on first use, and every change goes through SetVolumes, which
 * stores them and updates the controls. Sources outside the banks ask SourceVolume instead.
 */
#include "app/AudioManager.h"

#include "app/LocalizationManager.h"
#include "engine/objects/AuthoredType.h"
#include "engine/platform/Platform.h"
#include "engine/platform/StoredRecord.h"
#include "engine/sound/SoundBank.h"

namespace vorlan {

VORLAN_COMPONENT(AudioManager, DebuggableComponent, (defaultVolume, BankAudio), ())

static std::string DeviceLanguage() {
    const LocalizationManager* texts = LocalizationManager::Instance();
    return texts ? texts->SystemLanguage() : Platform::Current().language;
}

const VolumeConfiguration& AudioManager::Volumes() {
    if (!volumeConfiguration) {
        const float volume = defaultVolume;
        // Defaults are stored at once, too, so a later change of defaultVolume doesn't reach a
        // device that already has a record.
        SetVolumes(ReadCopy<VolumeConfiguration>(VOLUME_PREFS)
                .value_or(VolumeConfiguration{volume, volume, volume, volume, DeviceLanguage()}));
    }
    return *volumeConfiguration;
}

void AudioManager::SetVolumes(VolumeConfiguration volumes) {
    WriteCopy(VOLUME_PREFS, volumes);
    // Must come before UpdateBankVolume, which reads the volumes through Volumes(): if they were
    // still unset, the two could call each other endlessly.
    volumeConfiguration = std::move(volumes);
    UpdateBankVolume();
}

float AudioManager::GetVolume(AudioTypes type) {
    const VolumeConfiguration& volumes = Volumes();
    switch (type) {
        case AudioTypes::Music:
            return volumes.musicVolume;
        case AudioTypes::Voices:
            return volumes.voicesVolume;
        case AudioTypes::SFX:
            return volumes.sfxVolume;
        case AudioTypes::Master:
            return volumes.masterVolume;
    }
    return defaultVolume;
}

void AudioManager::UpdateBankVolume() {
    const SoundBanks& banks = SoundBanks::Current();
    if (!banks.AreLoaded()) return;
    for (const AudioBankTypes& each : BankAudio) {
        VolumeControl control = banks.Control(each.Vca);
        const bool isHeard =
            !isMusicAlone || each.LinkedAudio == AudioTypes::Music || each.LinkedAudio == AudioTypes::Master;
        // Silencing touches only the control, not the player's setting, so HearOnlyMusic(false)
        // brings the old volume back.
        if (control.IsValid()) control.SetVolume(isHeard ? GetVolume(each.LinkedAudio) : 0);
        else ::vorlan::LogError("there is no volume control {0}", each.Vca);
    }
}

void AudioManager::HearOnlyMusic(bool isAlone) {
    isMusicAlone = isAlone;
    UpdateBankVolume();
}

float AudioManager::SourceVolume(AudioTypes type) {
    AudioManager* manager = Instance();
    // Both volumes multiply: 0.5 for the type and 0.4 for the master give 0.2. HearOnlyMusic has
    // no effect here.
    return manager ? manager->GetVolume(type) * manager->GetVolume(AudioTypes::Master) : 1;
}

}  // namespace vorlan
