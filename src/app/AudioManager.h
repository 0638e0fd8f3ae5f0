#pragma once

#include "app/AudioTypes.h"
#include "app/InstanceComponent.h"

#include <optional>
#include <string>
#include <vector>

namespace vorlan {

// What a player has set, from 0 to 1. Kept on the device together with his language.
struct VolumeConfiguration {
    float masterVolume = 0;
    float musicVolume = 0;
    float voicesVolume = 0;
    float sfxVolume = 0;
    std::string language;
};
VORLAN_DESCRIBE(VolumeConfiguration, (), (masterVolume, musicVolume, voicesVolume, sfxVolume, language))

// A volume control of the sound banks that follows one of the player's.
struct AudioBankTypes {
    AudioTypes LinkedAudio = AudioTypes::Music;
    std::string Vca = "vca:/VCA_";
};
VORLAN_DESCRIBE(AudioBankTypes, (), (LinkedAudio, Vca))

class AudioManager : public InstanceComponent<AudioManager> {
public:
    static constexpr const char* VOLUME_PREFS = "Volume";

    float defaultVolume = 0.2f;  // until the player has set one
    std::vector<AudioBankTypes> BankAudio;

    const VolumeConfiguration& Volumes();
    void SetVolumes(VolumeConfiguration volumes);  // stores them, too
    float GetVolume(AudioTypes type);
    void UpdateBankVolume();  // whenever a bank was loaded
    void HearOnlyMusic(bool isAlone);

    // How loud a source plays that belongs to no bank. Without a manager everything is at full volume.
    static float SourceVolume(AudioTypes type);

private:
    void OnStart() override { UpdateBankVolume(); }

    std::optional<VolumeConfiguration> volumeConfiguration;
    bool isMusicAlone = false;
};

}  // namespace vorlan
