#pragma once

#include "engine/canvas/Label.h"
#include "engine/canvas/Layout.h"
#include "engine/objects/SceneObject.h"

#include <string>
#include <vector>

namespace vorlan {

// Gives several elements the size of the largest.
class ElementSizeSyncer : public Component {
public:
    bool syncWidth = false;
    bool syncHeight = false;
    float staticHeight = 0;  // above 0 in place of the largest
    std::vector<Ref<LayoutElement>> elements;

private:
    void OnFrame() override;
};

// Lets other labels show the same text.
class TextHelper : public Component {
public:
    std::vector<Ref<Label>> elementsToSyncText;

private:
    void OnEnable() override;
    void OnDisable() override { changed.Cancel(); }

    Subscription changed;
};

// Stays only on some systems.
class PlatformDependent : public Component {
public:
    std::vector<std::string> platforms;  // "Android", "Linux"

private:
    void OnEnable() override;
};

// Is the canvas that VorlanManager::HideActiveCanvas hides, until the next one comes up.
class SetActiveCanvas : public Component {
public:
    void HideActiveCanvas();

private:
    void OnEnable() override { StartRoutine(CRUpdateActiveCanvas()); }
    Routine CRUpdateActiveCanvas();
};

class QuitOnEscapeOrBack : public Component {
    void OnFrame() override;
};

class DeleteOnStart : public Component {
    void OnStart() override { Destroy(&Object()); }
};

class quitButton : public Component {
public:
    void quit();
};

}  // namespace vorlan
