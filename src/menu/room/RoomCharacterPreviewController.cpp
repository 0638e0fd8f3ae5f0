/*
 * Extends the character preview with a particle effect for readiness, which SyncReadyParticle
 * switches and a reset of the preview always hides.
 */
#include "menu/room/RoomCharacterPreviewController.h"

#include "app/OptionalParts.h"
#include "engine/objects/AuthoredType.h"

namespace vorlan {

VORLAN_COMPONENT(RoomCharacterPreviewController, CharacterPreviewController, (readyParticle), ())

void RoomCharacterPreviewController::SyncReadyParticle(bool isReady) { SetShown(readyParticle, isReady); }

void RoomCharacterPreviewController::ResetPreview() {
    CharacterPreviewController::ResetPreview();
    SyncReadyParticle(false);
}

}  // namespace vorlan
