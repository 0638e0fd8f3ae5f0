#pragma once

#include "app/LocalizedText.h"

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

private:
    void OnEnable() override;
};

}  // namespace vorlan
