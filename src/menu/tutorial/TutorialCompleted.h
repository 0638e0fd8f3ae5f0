#pragma once

#include "app/LocalizedText.h"
#include "match/view/CharacterPreviewController.h"

namespace vorlan {

// The party at the end of the tutorial, which tells how much silver that has brought, and what the fighter has learned.
class TutorialCompleted : public DebuggableComponent {
public:
    Ref<LocalizedText> balloonText;  // with "{0}" for the amount
    Ref<LocalizedText> header;
    Ref<Label> experience;
    Ref<SceneObject> experienceWrapper;
    Ref<CharacterPreviewController> fighter;  // who cheers if he has won

private:
    void OnCreate() override;
    void OnEnable() override;

    Subscription localized;
};

}  // namespace vorlan
