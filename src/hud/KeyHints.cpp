/*
 * Shows a row of keys with their meanings before and early in a fight, and drops each one that the
 * player has used. Each frame first places the row, then counts time and learns only while the
 * fight runs, and at last writes the texts and decides whether the row is wanted. For a player who
 * knows the controls the time is already used up when the row is enabled. SeeThrough is told what
 * is wanted, and the row turns itself off once its time is over and its alpha is 0.
 */
#include "hud/KeyHints.h"

#include "app/ControlNames.h"
#include "app/LocalizationManager.h"
#include "app/OptionalParts.h"
#include "app/VorlanManager.h"
#include "engine/devices/InputMap.h"
#include "engine/objects/AssetLibrary.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/FrameTime.h"
#include "engine/objects/Rectangle.h"
#include "hud/SeeThrough.h"
#include "match/flow/GameManager.h"
#include "match/flow/MatchManager.h"

#include <algorithm>
#include <cmath>

namespace vorlan {

VORLAN_COMPONENT(KeyHintElement, Component, (key, meaning), ())
VORLAN_COMPONENT(KeyHints, Component, (element, hints, seconds), ())

void KeyHints::OnCreate() {
    // Hints and elements share their index, on which Learn and Describe rely.
    for (size_t i = 0; i < hints.size(); ++i) elements.emplace_back(Instantiate(*element, &Object()));
}

static bool IsUsed(const KeyHint& hint) {
    if (!InputMap::Current().IsReady()) return false;
    constexpr float Pushed = 0.5f;  // and not a worn stick that rests beside its middle
    const InputPlayer& player = InputMap::Current().Player(0);
    // An upwards hint needs the stick as well: the button alone, or with the stick at 0.3, teaches
    // nothing.
    const bool isPressed = player.WentDown(hint.action) && (!hint.isUpwards || player.Axis("Vertical") > Pushed);
    return isPressed || std::abs(player.Axis(hint.action)) > Pushed;
}

void KeyHints::Learn() {
    // Once known, a hint stays known, though the key is down for a moment only.
    for (size_t i = 0; i < hints.size(); ++i) elements[i]->isKnown |= IsUsed(hints[i]);
}

bool KeyHints::Describe(bool areShown) {
    bool isAnyLeft = false;
    for (size_t i = 0; i < hints.size(); ++i) {
        const std::string control = BoundControl(hints[i].action, hints[i].isUpwards ? Upwards : "");
        // A hint without a bound control is left out, since there would be no key to name.
        const bool isShown = areShown && !control.empty() && !elements[i]->isKnown;
        isAnyLeft |= isShown;
        SetShown(elements[i], isShown);
        SetText(elements[i]->key, control);
        SetText(elements[i]->meaning, LocalizationManager::GetLocalizedValue(hints[i].text));
    }
    return isAnyLeft;
}

// The sign that tells of the search for a match stands where the row would begin.
void KeyHints::StandBesideSearch() {
    constexpr float Distance = 14;
    const MatchManager* match = MatchManager::Instance();
    const Ref<PreGameHudController> search = match ? match->preGameHud : nullptr;
    const Rectangle& screen = *Object().Parent()->GetRectangle();
    Rectangle& row = *Object().GetRectangle();
    // The row goes back to the middle at full size first, so that it returns there when the search
    // is over.
    row.anchoredPosition.x = 0;
    Object().transform.SetLocalScale(glm::vec3(1));
    if (!search || !search->Object().IsActiveInHierarchy()) return;
    const auto whole = screen.WorldCorners();
    const float unit = (whole[2].x - whole[0].x) / screen.Size().x;
    const float end = (search->Object().GetRectangle()->WorldCorners()[2].x - (whole[0].x + whole[2].x) / 2) / unit;
    // On a screen 1000 wide, with the sign ending 150 right of the middle, 500 - 150 - 28 leaves
    // 322. A row of 400 shrinks to 0.805 and stands at 150 + 14 + 161 = 325, which ends it 14
    // before the screen's edge.
    const float room = screen.Size().x / 2 - end - 2 * Distance, size = std::min(room / row.Size().x, 1.0f);
    row.anchoredPosition.x = std::max(end + Distance + row.Size().x * size / 2, 0.0f);
    Object().transform.SetLocalScale(glm::vec3(size));
}

// In lessons each key has its own.
void KeyHints::OnFrame() {
    StandBesideSearch();
    const sim::Character* player = GameManager::GetLocalPlayer();
    const bool isNeeded = player && !player->CharacterInfo.GeneralInfo.IsDead &&
                          !GameManager::CurrentRuntimeConfig().GameConfig.TutorialEnabled() &&
                          GameManager::CurrentFrame()->Global().GameState.IsPlaying() &&
                          InputControlManager::GetInputType() != InputControlType::Touch;
    if (isNeeded && !VorlanManager::IsPaused &&
        GameManager::CurrentFrame()->Global().GameState.Phase == sim::GamePhase::Gameplay) {
        shownFor += Time().delta;
        Learn();
    }
    // Describe has to come first: behind the comparison it would no longer run once the time is
    // up, and the elements would keep their old state.
    Object().GetComponent<SeeThrough>()->isWanted = Describe(isNeeded) && shownFor < seconds;
    if (shownFor >= seconds && Object().GetComponent<CanvasGroup>()->alpha == 0) Object().SetActive(false);
}

}  // namespace vorlan
