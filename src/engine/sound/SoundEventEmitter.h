#pragma once

#include "engine/objects/Component.h"
#include "engine/sound/SoundBank.h"

#include <memory>
#include <string>

namespace vorlan {

// Plays an event where its object is.
class SoundEventEmitter : public Component {
public:
    std::string event;
    bool playsWhenEnabled = false;
    bool ringsOut = false;  // when its object has vanished already

    void Play();
    void Stop();
    bool HasValidInstance() const { return instance && instance->IsValid(); }
    bool IsPlaying() const { return instance && instance->IsPlaying(); }

private:
    void OnEnable() override;
    void OnDisable() override;

    std::shared_ptr<SoundEventInstance> instance;
};

}  // namespace vorlan
