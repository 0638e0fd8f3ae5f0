/*
 * Decides at the start of a game whether it is recorded, and writes the recording to a file when
 * the game is destroyed or the program quits. A single object, kept across scenes, holds the path
 * and the count that gives later matches their own names.
 */
#include "match/flow/MatchRecorder.h"

#include "engine/objects/AuthoredType.h"
#include "match/flow/MatchManager.h"
#include "match/flow/RecordedMatch.h"

namespace vorlan {

VORLAN_COMPONENT(MatchRecorder, SimCallbacks, (), ())

void MatchRecorder::KeepIn(const std::filesystem::path& file) {
    SceneObject& object = NewObject("MatchRecorder");
    KeepAcrossScenes(object);
    object.AddComponent<MatchRecorder>().first = file;
}

void MatchRecorder::OnGameStart(sim::SimGame& game) {
    const SimStartParameters& parameters = SimRunner::Default()->Parameters();
    const bool isWaiting = MatchManager::IsMatchManagerControlledRoom() && !parameters.IsShared();
    const bool isLesson = parameters.RuntimeConfig.GameConfig.TutorialEnabled();
    if (!isWaiting && !isLesson && !parameters.Replay) game.Record();
}

void MatchRecorder::OnGameDestroyed(sim::SimGame& game) {
    // While quitting, OnQuit does the keeping; otherwise the same match could be written twice.
    if (!Engine::Current().IsQuitting()) Keep(game.Recording());
}

void MatchRecorder::OnQuit() {
    if (const SimRunner* runner = SimRunner::Default()) Keep(runner->Game()->Recording());
}

void MatchRecorder::Keep(const sim::SimReplay& match) {
    // Games that weren't recorded end here too, and use up no number.
    if (match.Ticks.empty()) return;
    std::filesystem::path file = first;
    // From "duel.rec" the second match makes "duel-2.rec". A failed save counts as well.
    if (++kept > 1)
        file.replace_filename(Format("{0}-{1}{2}", {first.stem().string(), kept, first.extension().string()}));
    if (SaveMatch(file, match)) LogInfo("The match is kept in {0}", file.string());
    else LogError("The match can't be kept in {0}", file.string());
}

}  // namespace vorlan
