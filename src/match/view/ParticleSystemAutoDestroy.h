#pragma once

#include "engine/drawing/Particles.h"
#include "engine/sound/AudioSource.h"

#include <vector>

namespace vorlan {

// Ends an effect when its particles and sounds have finished, or after a time: back to its pool, or else for good.
class ParticleSystemAutoDestroy : public Component {
public:
    bool stopParticleFirst = false;  // a second before the time is over
    float disableAfter = 0;          // seconds; 0 waits until all have finished
    int delayFrames = 0;             // before it looks for the first time
    float delaySeconds = 0;
    bool destroyOnEnd = true;  // else it is only deactivated
    std::vector<Ref<ParticleSystem>> paricleSystems;
    std::vector<Ref<AudioSource>> audioSources;
    bool forceStop = false;  // whatever still plays

    bool AllParticlesStopped() const;
    bool AllAudioStopped() const;
    void HideOrDestroySceneObject();

private:
    void OnEnable() override;
    Routine CRCheckAndDestroySources();
    Routine CRCheckAndDisableTime();
};

class TimedRemoval : public Component {
public:
    float DestroyTime = 1;  // seconds from its start

private:
    void OnStart() override { StartRoutine(CRRemove()); }
    Routine CRRemove();
};

}  // namespace vorlan
