#include "hud/MatchExit.h"

#include "app/LocalizationManager.h"
#include "app/Numbers.h"
#include "app/OptionalParts.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "match/flow/GameManager.h"
#include "match/flow/MatchManager.h"
#include "player/rooms/PhotonExtensionMethods.h"

namespace vorlan {

VORLAN_COMPONENT(MatchExit, Component, (leaveText, question, title, text, answer, stay), (OnLeaveClick, OnGiveUpClick))

// Whoever leaves his lessons loses nothing.
void MatchExit::OnEnable() {
    SetShown(question, false);
    if (!GameManager::SimRunning()) return;
    const bool isLesson = GameManager::CurrentRuntimeConfig().GameConfig.TutorialEnabled();
    SetKey(leaveText, isLesson ? "match.pause.skip_lessons" : "match.pause.leave");
}

// While he reads the match may end with his line, or make room for the next one. What he has read holds until then.
static bool IsInMatch() {
    const MatchManager* match = MatchManager::Instance();
    return GameManager::SimRunning() && !(match && match->IsLeaving());
}

// Nobody waits for whoever is out or gives up a ranked match, nor for who leaves his own bots alone.
static bool MayComeBack() {
    return !MatchManager::Instance()->IsRankedMatch() && !GameManager::AllLocalCharactersDead() &&
           (MatchManager::IsQuickMatchRoom() || PhotonExtensionMethods::GetPlayablePlayerCount() > 1);
}

static std::string WayBack() {
    return LocalizationManager::FormatLocalizedValue(
        "match.leave.way_back", {LocalizationManager::GetLocalizedValue("menu.home.reconnect")});
}

static std::string WhatGivingUpCosts() {
    const MatchManager& match = *MatchManager::Instance();
    const std::string cost = LocalizationManager::GetLocalizedValue("match.give_up.cost");
    const int before = MatchManager::PlayerElo(), after = match.RatingAfter(false);
    if (!match.RankedEloGrant() || after >= before) return cost;
    return cost + "\n" +
           LocalizationManager::FormatLocalizedValue("match.give_up.rating", {InThousands(before), InThousands(after)});
}

static std::string WhatLeavingCosts() { return MayComeBack() ? WayBack() : WhatGivingUpCosts(); }

// Whoever has found strangers takes the bots among them for people, also in the rematch.
static bool HasCompany() {
    const MatchManager* match = MatchManager::Instance();
    const Room* room = PhotonExtensionMethods::Realtime().CurrentRoom();
    const bool isRematch = room && PhotonExtensionMethods::GetRoomType(room) == RoomTypes::CustomRoom &&
                           PhotonExtensionMethods::GetNextRoomName(room).empty();
    return match && (match->MainGameStarted() || isRematch || PhotonExtensionMethods::GetPlayablePlayerCount() > 1);
}

// Who leaves others loses at least what the match would bring, which shouldn't happen by a slip of the thumb. Whoever only
// watches loses nothing.
void MatchExit::OnLeaveClick() {
    elsewhere = {};
    if (question && HasCompany() && GameManager::GetLocalPlayer()) Ask();
    else OnGiveUpClick();
}

// That press may have been meant for the fight, so whoever has only bots against him is asked as well.
void MatchExit::LeaveTo(std::function<void()> goal, std::string why, std::function<bool()> isOpen) {
    elsewhere = {std::move(goal), std::move(why), std::move(isOpen)};
    if (GameManager::GetLocalPlayer()) Ask();
    else OnGiveUpClick();
}

void MatchExit::Ask() {
    ShowWhatItCosts();
    question->SetActive(true);
}

void MatchExit::TellNobodyIsThere() {
    VorlanManager::Instance()->ShowToast("toasts.room.closed", true, {}, ToastLocation::Top);
}

// While he reads the fight goes on.
void MatchExit::OnFrame() {
    if (!question || !question->IsActive() || !IsInMatch()) return;
    if (!elsewhere || elsewhere->isOpen()) return ShowWhatItCosts();
    elsewhere.reset();
    stay->Click();
    TellNobodyIsThere();
}

// He may fall for the last time meanwhile, and then the same button does more.
void MatchExit::ShowWhatItCosts() {
    const bool givesUp = HasCompany() && !MayComeBack();
    SetKey(title, givesUp ? "match.give_up.title" : "match.leave.title");
    SetKey(answer, givesUp ? "match.give_up.answer" : "match.leave.answer");
    const std::string cost = elsewhere && !HasCompany() ? elsewhere->why : WhatLeavingCosts();
    if (std::exchange(text->text, cost) != cost) HaveJustAppeared(*question);
}

void MatchExit::OnGiveUpClick() {
    MatchManager* match = MatchManager::Instance();
    if (match && IsInMatch() && !MayComeBack()) match->ForgetWayBack();
    const std::optional<Elsewhere> goal = std::exchange(elsewhere, {});
    Object().SetActive(false);
    if (!goal) return GameManager::Instance()->LeaveMatch();
    VorlanManager::IsPaused = false;
    goal->go();
}

}  // namespace vorlan
