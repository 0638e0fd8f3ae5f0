#pragma once

#include "engine/canvas/Image.h"
#include "engine/objects/Curve.h"

namespace vorlan {

// Something that runs along a curve once its object appears, forwards or back.
class CurveTween : public Component {
public:
    bool disableAfter = true;
    bool loop = false;
    vorlan::Curve Curve;  // from 0 to 1 over the time from 0 to 1
    float Duration = 1;
    float Delay = 0;

    void Play();
    void RewindToBeginning();
    virtual void ResetToBeginning() = 0;

protected:
    virtual void Apply(float value) = 0;
    virtual void OnFinished() {}

private:
    Routine CRRun(bool isBackwards);

    RoutineHandle running;
};

// Fades a group, or else colours an image.
class FadeTo : public CurveTween {
public:
    bool playOnEnable = true;
    bool destroyAfter = false;
    glm::vec4 From{1}, To{1};

    void ResetToBeginning() override;

private:
    void OnEnable() override;
    void Apply(float value) override;
    void OnFinished() override;

    Ref<Image> image;
    Ref<CanvasGroup> canvasGroup;
};

class ScaleTo : public CurveTween {
public:
    bool autoReset = true;
    glm::vec3 StartScaleBeforeDelay{1}, StartScale{1}, EndScale{1};

    void ResetToBeginning() override;

private:
    void OnEnable() override { Play(); }
    void OnDisable() override;
    void Apply(float value) override;
};

}  // namespace vorlan
