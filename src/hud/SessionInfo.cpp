/*
 * Polls the running game for its ping and the room for its spectators, and shows both. The parts
 * are set first and the object around them last, since it is shown only if one of them is active.
 * Pings go through a queue, so that the number and its colour follow an average instead of
 * jumping.
 */
#include "hud/SessionInfo.h"

#include "app/OptionalParts.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/FrameTime.h"
#include "match/flow/GameManager.h"
#include "match/flow/MatchManager.h"
#include "player/rooms/PhotonExtensionMethods.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace vorlan {

VORLAN_COMPONENT(SessionInfo, Component,
    (sessionInfo, pingWrapper, pingText, secondsToHoldPing, pingColorChanger, slowLine, spectatorsWrapper,
        spectatorsAmountText, spectatorsText),
    ())

void SessionInfo::OnFrame() {
    if (GameManager::SimRunning()) ShowLine();
    ShowSpectators();
    const GameManager* match = GameManager::Instance();
    // Once the game has ended, the surrounding object stays as it was.
    if (match && match->gameEnded) return;
    auto isShown = [](const Ref<SceneObject>& object) { return object && object->IsActive(); };
    SetShown(sessionInfo, isShown(spectatorsWrapper) || isShown(pingWrapper));
}

void SessionInfo::ShowLine() {
    SetShown(pingWrapper, VorlanManager::onlineMode);
    ShowPing(GameManager::Game()->Ping(), Time().delta);
    SetShown(slowLine, GameManager::Game()->IsLineTooSlow());
}

void SessionInfo::ShowPing(int ping, float secondsSinceLast) {
    pingStats.push_back(ping);
    // Seconds become a number of samples: 3 seconds at 1/60 second a frame keep 180. If no time
    // has passed, none is dropped for age, and the minimum of 1 keeps the division below from
    // meeting an empty queue.
    const double framesToHold =
        secondsSinceLast > 0 ? std::nearbyint(secondsToHoldPing / secondsSinceLast) : double(pingStats.size());
    while (double(pingStats.size()) > std::max(framesToHold, 1.0)) pingStats.pop_front();
    const int average = std::accumulate(pingStats.begin(), pingStats.end(), 0) / int(pingStats.size());
    SetText(pingText, std::to_string(average));
    if (pingColorChanger) pingColorChanger->UpdateColor(average);
}

void SessionInfo::ShowSpectators() {
    const int count = PhotonExtensionMethods::GetSpectatorsAmount(PhotonExtensionMethods::Realtime().CurrentRoom());
    const MatchManager* match = MatchManager::Instance();
    SetShown(spectatorsWrapper, count > 0 && match && match->GameRunning());
    SetText(spectatorsAmountText, std::to_string(count));
    SetKey(spectatorsText, count == 1 ? "match.one_watching" : "match.watching");
}

}  // namespace vorlan
