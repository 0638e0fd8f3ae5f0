#pragma once

#include "match/view/CharacterPreviewController.h"

namespace vorlan {

// The fighter in a place of a room. While he is ready, everybody sees it.
class RoomCharacterPreviewController : public CharacterPreviewController {
public:
    Ref<ParticleSystem> readyParticle;

    void SyncReadyParticle(bool isReady);
    void ResetPreview() override;
};

}  // namespace vorlan
