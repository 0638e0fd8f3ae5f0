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
    Ref<LocalizedText> toResultsText;
    Ref<Label> toResultsKey;
    Ref<SceneCover> cover;  // over the rest of their fight then
    Ref<Label> place;       // on it: how far he has come
    Ref<LocalizedText> about;

    void OnToResultsClick();
    // Bots whom he takes for people can't have come to an end so soon: he goes on without them, and doesn't learn it.
    bool HasGoneOn() const { return hasGoneOn; }

private:
    void OnFrame() override;
    void OfferResults(bool isOffered);

    bool hasGoneOn = false;
};

}  // namespace vorlan
