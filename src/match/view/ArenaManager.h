#pragma once

#include "base/Listeners.h"
#include "engine/drawing/ModelRenderer.h"
#include "engine/sound/SoundEventEmitter.h"
#include "match/flow/SimCallbacks.h"

#include <glm/glm.hpp>

#include <string>
#include <vector>

namespace vorlan {

// What the match switches in its arena: the music, and how everything looks at the end.
class ArenaManager : public SimCallbacks {
public:
    static ArenaManager* Instance() { return instance.Get(); }

    Ref<SoundEventEmitter> bankAudioManager;         // the music
    Ref<SoundEventEmitter> bankEndGameAudioManager;  // what follows it
    Ref<SoundEventEmitter> bankResultsAudioManager;  // and what is heard after that
    std::string ground = "stone";                    // as steps on it are called in the sound banks
    glm::vec3 onGameEndedCameraPosition{0, 3, -20};
    glm::vec3 gameEndedCharacterScaling{1};
    std::vector<Ref<SceneObject>> onGameEndedObjectsToHide;
    Ref<ModelRenderer> scenery;
    glm::vec2 winnersClearing{0};  // in it: no platform hangs over him and the results

    void EndGame();
    void ShowWinner();

    void OnGameStart(sim::SimGame&) override { BeginGame(); }
    void OnGameStartFromSnapshot(sim::SimGame&, int) override { BeginGame(); }

private:
    void OnCreate() override { instance = this; }
    void OnStart() override;
    void OnFrame() override;
    void BeginGame();  // also after an earlier one

    static inline Ref<ArenaManager> instance;

    Subscription gameEnded;
    bool hasEnded = false;
    float hurry = 0;  // how much is heard of the music's second layer
};

}  // namespace vorlan
