#include "app/AudioManager.h"

#include "app/LocalizationManager.h"
#include "base/Json.h"
#include "engine/objects/AuthoredType.h"
#include "engine/platform/Platform.h"
#include "engine/platform/Preferences.h"
#include "engine/sound/SoundBank.h"

namespace vorlan {

VORLAN_COMPONENT(AudioManager, DebuggableComponent, (defaultVolume, BankAudio), ())

static std::optional<VolumeConfiguration> Stored() {
    if (!Preferences::Current().HasKey(AudioManager::VOLUME_PREFS)) return {};
    try {
        VolumeConfiguration volumes;
        const JsonDocument document =
            ParseJson(AudioManager::VOLUME_PREFS, Preferences::Current().GetString(AudioManager::VOLUME_PREFS));
        ReadJson(JsonPlace(document), volumes);
        return volumes;
    } catch (const JsonError& error) {
        LogWarning("the volumes start anew: {0}", error.what());
        return {};
    }
}

static std::string DeviceLanguage() {
    const LocalizationManager* texts = LocalizationManager::Instance();
    return texts ? texts->SystemLanguage() : Platform::Current().language;
}

const VolumeConfiguration& AudioManager::Volumes() {
    if (!volumeConfiguration) {
        const float volume = defaultVolume;
        SetVolumes(Stored().value_or(VolumeConfiguration{volume, volume, volume, volume, DeviceLanguage()}));
    }
    return *volumeConfiguration;
}

void AudioManager::SetVolumes(VolumeConfiguration volumes) {
    Preferences::Current().SetString(VOLUME_PREFS, boost::json::serialize(WriteJson(volumes)));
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
        if (control.IsValid()) control.SetVolume(GetVolume(each.LinkedAudio));
        else ::vorlan::LogError("there is no volume control {0}", each.Vca);
    }
}

float AudioManager::SourceVolume(AudioTypes type) {
    AudioManager* manager = Instance();
    return manager ? manager->GetVolume(type) * manager->GetVolume(AudioTypes::Master) : 1;
}

}  // namespace vorlan
