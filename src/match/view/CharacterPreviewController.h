#pragma once

#include "engine/drawing/Particles.h"
#include "engine/drawing/SceneLight.h"
#include "engine/sound/SoundBank.h"
#include "match/view/CharacterPreview.h"
#include "match/view/CharacterPreviewUpdate.h"
#include "sim/frame/PlayerConfig.h"

#include <vector>

namespace vorlan {

// A place in a menu where a fighter stands, turning slowly. Whoever asks last is served: a request that is overtaken
// never shows its fighter.
class CharacterPreviewController : public DebuggableComponent {
public:
    Ref<SceneObject> characterWrapper;  // he is put below it; its parent turns
    Ref<SceneObject> shadow;            // below whoever stands there
    float rotationSpeed = 0;            // degrees a second
    float delayRotationInSeconds = 0;
    bool resetRotation = false;  // for each new fighter
    bool resetOnDisable = false;
    bool keepCurrentConfig = false;  // while nobody looks
    bool applyScaling = false;
    bool useSelectedCharacter = false;
    Ref<SceneLight> previewLight;                // glows in the colour of his look
    bool syncCharacterLayerWithPreview = false;  // he is seen by the cameras that see this object
    std::string audioEvent;                      // whenever a fighter appears
    bool dropsIn = false;                        // another fighter than before comes from above
    std::string greeting;                        // a state of his animator, with which he appears
    bool showMultipleCharacters = false;
    std::vector<Ref<ParticleSystem>> linkedPlatformParticles;
    bool useStaticCharacterPreview = false;
    CharacterPreviewUpdate staticCharacterPreview;  // shown from the start

    void UpdateCharacter(CharacterPreviewUpdate update, int delayInFrames);
    void UpdateCharacter(CharacterPreviewUpdate update, float delayInSeconds);
    void UpdateCharacterUsingPlayerConfig(const sim::PlayerConfig& player, int delayInFrames);
    void UpdateUsingSelectedCharacter();
    void UpdateColorPalette(int colorPalette, bool showLocked);
    void UpdateParticle(glm::vec4 particleColor);
    virtual void ResetPreview();

    float FullRotationInTime() const;  // in seconds, with the wait before
    bool IsEmpty() const { return spawnedCharacters.empty(); }
    bool IsLoading() const { return newestRequest.IsRunning(); }  // whom it was asked for last
    const CharacterConfig* CurrentConfig() const;                 // of whom it showed last
    bool Shows(const CharacterConfig& character) const;           // now

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override;

private:
    template <class Delay>
    Routine CRUpdate(CharacterPreviewUpdate update, Delay delay);
    Routine CRUpdateCharacterPreview(CharacterPreviewUpdate update);
    Routine CRUpdateCharacter(sim::Characters character, CharacterPreviewUpdate update, bool fullUpdate);
    CharacterPreview* SpawnCharacter(const CharacterConfig& config, const CharacterPreviewUpdate& update);
    void RemoveCharacters();
    void Face(bool away);

    RoutineHandle newestRequest;
    std::vector<Ref<CharacterPreview>> spawnedCharacters;
    Ref<CharacterConfig> currentConfig;
    float currentRotateDelay = 0;  // seconds since the last one appeared
    glm::quat startRotation{1, 0, 0, 0};
    glm::vec4 defaultColor{1};
};

}  // namespace vorlan
