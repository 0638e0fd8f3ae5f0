#include "app/VorlanManager.h"

#include "app/StoredFlag.h"
#include "base/Log.h"
#include "engine/devices/InputMap.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/SceneObject.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(VorlanManager, Component, (cinematicMode, MenuConfig, debugConfig, teamConfiguration), ())

static constexpr StoredFlag UsesController{VorlanManager::CONTROLLER_SUPPORT_PREF_KEY};

void VorlanManager::OnCreate() {
    if (instance) return Destroy(&Object());  // the first one stays
    instance = *this;
    KeepAcrossScenes(Object());
}

TeamConfiguration VorlanManager::TeamConfigurationOf(int teamId) {
    if (!instance || instance->teamConfiguration.empty()) return {};
    return instance->teamConfiguration[size_t(std::max(teamId, 0)) % instance->teamConfiguration.size()];
}

std::shared_ptr<SoundEventInstance> VorlanManager::PlayAudio(std::string_view event, const Component* at) {
    try {
        return SoundBanks::Current().Play(event, at ? &at->Object() : nullptr);
    } catch (const UnknownSoundEvent& error) {
        LogWarning("{0}", error.what());
        return nullptr;
    }
}

void VorlanManager::PlayAudio(const AudioClip* clip, AudioTypes type) {
    if (clip) Sound::Current().Play(*clip, AudioManager::SourceVolume(type));
}

std::string VorlanManager::CamelCaseToWhiteSpaces(std::string_view text) {
    auto isUpper = [&](size_t i) { return i < text.size() && text[i] >= 'A' && text[i] <= 'Z'; };
    auto isLower = [&](size_t i) { return i < text.size() && text[i] >= 'a' && text[i] <= 'z'; };
    auto isLetter = [&](size_t i) { return isUpper(i) || isLower(i); };
    std::string spaced;
    for (size_t i = 0; i < text.size(); ++i) {
        const bool beginsWord = i > 0 && isUpper(i) && (!isUpper(i - 1) || isLower(i + 1));
        const bool endsLetters = i > 0 && isLetter(i - 1) && !isLetter(i);
        if (beginsWord || endsLetters) spaced += ' ';
        spaced += text[i];
    }
    if (isLower(0)) spaced[0] = char(spaced[0] - 'a' + 'A');
    return spaced;
}

bool VorlanManager::ControllerSupport() { return UsesController.Get(); }
void VorlanManager::UpdateControllerSupport(bool value) { UsesController.Set(value); }

bool VorlanManager::ControllerConnected() {
    InputMap& inputs = InputMap::Current();
    return ControllerSupport() && inputs.IsReady() && inputs.Player(0).JoystickCount() > 0;
}

void VorlanManager::UpdateGamepadInputSettings(bool inGame) {
    constexpr int PlayCategory = 0;
    InputMap& inputs = InputMap::Current();
    for (int i = 0; i < inputs.PlayerCount(); ++i) {
        for (JoystickMap& map : inputs.Player(i).joystickMaps) map.enabled = (map.category == PlayCategory) == inGame;
    }
}

}  // namespace vorlan
