#pragma once

#include "base/Describe.h"
#include "engine/objects/Component.h"
#include "engine/sound/SoundBank.h"

#include <string>

namespace vorlan {

// A parameter that the sounds of all banks hear.
struct BankGlobalParameter {
    std::string parameter;

    void UpdateParameter(float value) const { SoundBanks::Current().SetGlobalParameter(parameter, value); }
};
VORLAN_DESCRIBE(BankGlobalParameter, (), (parameter))

// What the sounds of a match know about it.
class BankAudioManager : public Component {
public:
    static BankAudioManager* Instance() { return instance.Get(); }

    BankGlobalParameter healthPercentageParameter;  // the local player's damage
    BankGlobalParameter hurryParameter;             // 1 when the match is about to be decided

private:
    void OnCreate() override { instance = this; }

    static inline Ref<BankAudioManager> instance;
};

}  // namespace vorlan
