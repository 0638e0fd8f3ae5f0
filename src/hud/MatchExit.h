#pragma once

#include "app/LocalizedText.h"
#include "ui/VorlanButton.h"

#include <functional>
#include <optional>

namespace vorlan {

// The way out of a match that isn't over. Whoever means to leave others is asked first.
class MatchExit : public Component {
public:
    Ref<LocalizedText> leaveText;  // what leads there
    Ref<SceneObject> question;
    Ref<LocalizedText> title;
    Ref<Label> text;  // whether he can come back, and what it costs
    Ref<LocalizedText> answer;
    Ref<VorlanButton> stay;

    void OnLeaveClick();
    void OnGiveUpClick();
    // Somewhere else than to the menu. He is asked as long as that is open.
    void LeaveTo(std::function<void()> goal, std::string why, std::function<bool()> isOpen);
    static void TellNobodyIsThere();

private:
    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override { elsewhere = {}; }
    void Ask();
    void ShowWhatItCosts();

    struct Elsewhere {
        std::function<void()> go;  // instead of to the menu
        std::string why;
        std::function<bool()> isOpen;
    };
    std::optional<Elsewhere> elsewhere;
};

}  // namespace vorlan
