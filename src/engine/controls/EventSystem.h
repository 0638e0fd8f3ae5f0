#pragma once

#include "base/Listeners.h"
#include "engine/controls/EventReceivers.h"
#include "engine/controls/Selectable.h"

#include <vector>

namespace vorlan {

class CancelReceiver;
class Engine;

// Lets players work the controls on the screen's canvases: with the mouse, with all their fingers, or by keys and sticks,
// which move a selection and choose what it is on. One rule holds for all of them: what is hidden, masked or covered by
// something that catches pointers can't be reached.
class EventSystem {
public:
    explicit EventSystem(Engine& engine);
    static EventSystem& Current();

    bool enabled = true;
    bool followsKeys = true;  // else they move something else: a pointer

    Selectable* Selected() const { return selected.Get(); }
    void Select(Selectable* control);  // or none
    void SelectForNow(Selectable* control);
    bool IsSelectedForNow() const { return isForNow; }  // for want of a better one: the player hasn't chosen it
    bool ShowsSelection() const;                        // the player uses keys or a controller
    bool HasSelection() const;                          // that can be used, now or soon
    void Cancel();                                      // one step back, as by its button
    bool HasGoneBack() const;                           // somebody has heard Cancel in this frame
    CancelReceiver* CancelHearer() const;               // who would hear it now, if anybody does
    bool IsTooSoon(glm::vec2 place) const;              // to mean what has just come up there
    Selectable* Refused() const;                        // that was pressed in this frame although it can't be used now
    Ref<Selectable> first;                              // where keys begin when nothing is selected

    // What a pointer at that place of the screen, in pixels from its lower left corner, would touch or press.
    static SceneObject* ObjectAt(glm::vec2 place);
    static Selectable* ControlAt(glm::vec2 place);
    // The same for a finger, which needn't hit a small control exactly.
    static Selectable* ControlNear(glm::vec2 place);

    // Whether a player could press it now.
    static bool CanReach(const Selectable& control);
    // Whether keys may go there: also to what a scroll view hides for now.
    static bool CanSelect(const Selectable& control);
    // Whether something on a higher canvas, such as a message, lies there. Signs for the control then give way.
    static bool IsCovered(const Selectable& control, glm::vec2 place);
    // Where a key or a stick leads from it, or none.
    static Selectable* Neighbour(const Selectable& control, glm::vec2 way);

private:
    struct Pointer {
        int64_t finger;
        glm::vec2 start;
        glm::vec2 place;
        Ref<Selectable> pressed;
        Ref<SceneObject> touched;
        Ref<SceneObject> dragged;  // whose receiver hears of its way
        bool hasMoved = false;     // too far for a press
    };
    static glm::vec2 MiddleOf(const Selectable& control);  // on the screen

    void Update();
    void FollowMouse();
    void FollowWheel();
    void FollowTouches();
    void Press(int64_t finger, glm::vec2 place);
    void Move(Pointer& pointer, glm::vec2 place);
    void Release(const Pointer& pointer);
    void Refuse(Selectable* control);  // or none
    void BeginDrag(Pointer& pointer, const Drag& drag);
    void FollowKeys();
    void Submit();
    void Choose();  // what is selected
    void FollowStick(glm::vec2 stick);
    void MoveSelection(glm::vec2 way, bool isHeldOn);
    static bool AreInLine(const Selectable& control, const Selectable& other, glm::vec2 way);
    void KeepSelection();
    bool SelectAny();  // so that keys have somewhere to begin; false when there is a selection already

    Engine& engine;
    Subscription eachFrame;
    Ref<Selectable> selected;
    bool isForNow = false;
    bool hasShownSelection = false;  // in the last frame
    Ref<Selectable> hovered;
    std::vector<Pointer> pointers;
    Ref<Selectable> clicked;  // by the last pointer that let go
    glm::vec2 clickedAt{0};
    double clickedSince = -1;
    glm::vec2 lastPlace{-1};  // of the selection, on the screen
    double nextMove = 0;      // when a stick that is still held moves the selection again
    int64_t cancelled = -1;   // the last frame in which somebody heard Cancel
    Ref<Selectable> refused;
    int64_t refusedFrame = -1;
    double lastSelection = 0;  // when there was one that could be used
    glm::vec2 stickWay{0};     // where it is held, if anywhere
    Ref<Selectable> stickLedTo;
};

}  // namespace vorlan
