#pragma once

#include "app/LocalizedText.h"
#include "engine/drawing/SceneCover.h"

namespace vorlan {

// For whoever has lost his last life, or has come to watch, while others fight.
class OutNotice : public Component {
public:
    Ref<SceneObject> notice;
    Ref<LocalizedText> text;
    Ref<SceneObject> leaveOthers;  // who are people
    Ref<SceneObject> toResults;    // for whoever doesn't want to watch bots to the end
    Ref<Label> toResultsKey;
    Ref<SceneCover> cover;  // over the rest of their fight then
    Ref<Label> place;       // on it: how far he has come

    void OnToResultsClick();

private:
    void OnFrame() override;
    void OfferResults(bool isOffered);
};

}  // namespace vorlan
