#pragma once

#include "app/VorlanManager.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/controls/Slider.h"
#include "player/rooms/RoomProperties.h"

namespace vorlan {

// The popup in which a host chooses how well the bots of his room fight.
class RoomDifficultiesManager : public Component {
public:
    Ref<Label> difficultyText;
    Ref<Image> difficultyIcon;
    Ref<Slider> difficultySlider;  // over the list of difficulties

    static std::string NameOf(const sim::BotDifficultyConfigurationLink& difficulty);

    void ShowPopup(const RoomProperties& properties);
    void OnValueChanged();

private:
    void Show(const BotDifficultyMenuConfig& difficulty);
};

}  // namespace vorlan
