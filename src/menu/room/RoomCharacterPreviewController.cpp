#include "menu/room/RoomCharacterPreviewController.h"

#include "engine/objects/AuthoredType.h"

namespace vorlan {

VORLAN_COMPONENT(RoomCharacterPreviewController, CharacterPreviewController, (readyParticle), ())

void RoomCharacterPreviewController::SyncReadyParticle(bool isReady) {
    if (readyParticle) readyParticle->Object().SetActive(isReady);
}

void RoomCharacterPreviewController::ResetPreview() {
    CharacterPreviewController::ResetPreview();
    SyncReadyParticle(false);
}

}  // namespace vorlan
