#pragma once

#include "app/LocalizedText.h"

#include <functional>

namespace vorlan {

// The way out of a match that isn't over. Whoever means to leave others is asked first.
class MatchExit : public Component {
public:
    Ref<LocalizedText> leaveText;  // what leads there
    Ref<SceneObject> question;
    Ref<LocalizedText> title;
    Ref<Label> text;  // whether he can come back, and what it costs
    Ref<LocalizedText> answer;

    void OnLeaveClick();
    void OnGiveUpClick();
    void LeaveTo(std::function<void()> goal, const std::string& why);  // somewhere else than to the menu

private:
    void OnEnable() override;
    void OnDisable() override { elsewhere = {}; }
    void Ask(const std::string& about);

    std::function<void()> elsewhere;  // where he goes instead of the menu
};

}  // namespace vorlan
