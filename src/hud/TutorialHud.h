#pragma once

#include "hud/LessonAdvice.h"
#include "hud/LessonPlate.h"
#include "sim/records/TutorialInfo.h"

#include <string>

namespace vorlan {

// What the lessons of the tutorial say and ask for.
class TutorialHud : public Component {
public:
    Ref<SceneObject> TutorialChooseCharacter;
    Ref<LessonPlate> TutorialWalk;
    Ref<LessonPlate> TutorialJumpTwice;
    Ref<SceneObject> TutorialReadMessage;  // waits until the player goes on
    Ref<LessonPlate> TutorialExecuteAction;
    Ref<SceneObject> TutorialKnockoutBorders;  // marks where fighters are lost
    Ref<LessonPlate> TutorialKnockoutBot;
    Ref<Label> TutorialReadMessageText;
    Ref<LessonPlate> TutorialReadMessageSign;  // of the move that it speaks of, whose key the next lesson names
    Ref<LessonPlate> TutorialReadMessageContinue;
    float TutorialChooseCharacterTimer = 5.5f;  // seconds in which the fighters come in
    Ref<LessonPlate> tip;                       // in the first matches after the lessons
    Ref<Hints> hints;

    void OnChooseCharacter(std::string name);
    void OnContinueTutorial();

private:
    void OnFrame() override;
    void ShowChoice(bool isShown);
    void ListenToKeys();
    Ref<LessonPlate> PlateFor(const sim::Frame& frame) const;
    void TickOff(const sim::TutorialInfo& lessons);
    void Ask(const sim::Frame& frame, const Ref<LessonPlate>& plate);
    void ShowMessage(const sim::TutorialStepInfo& step);
    void GiveTips();
    void NoticeWayBack(const sim::Frame& frame, const sim::Character& player);

    bool characterChosen = false;
    struct Asked {
        Ref<LessonPlate> plate;
        int32_t step;
        LessonLine line;
    };
    Asked asked{};
    Ref<LessonPlate> ticked;
    float tickLeft = 0;  // seconds in which the player sees what he has done
    float readingFor = 0;
    LessonLine lastTip;
    float tipLeft = 0;      // seconds
    bool hasRisen = false;  // from a fall, and isn't back yet
};

}  // namespace vorlan
