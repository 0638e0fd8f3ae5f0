/*
 * Runs coroutines step by step, each from one wait to the next. Start runs a routine up to its
 * first wait, and Resume later asks each wait whether it is over and steps those that may go on. A
 * wait lives in the frame of its routine, so the run's pointer to it is good only while that frame
 * exists. Stopping frees the frame at once, except for a routine that is on the stack, which Step
 * frees when control comes back.
 */
#include "engine/objects/Routine.h"

#include "base/Log.h"
#include "engine/objects/Engine.h"
#include "engine/objects/SceneObject.h"

#include <algorithm>

namespace vorlan {

struct RoutineRun {
    Routine::Frame frame;
    std::shared_ptr<void> kept;
    Ref<Component> host;
    Wait* wait = nullptr;
    int64_t pass = 0;         // of all routines, the last one it was stepped in
    int64_t frameNumber = 0;  // the same for rendered frames
    bool isStepping = false;  // on the stack right now: its frame may not be freed yet
    bool isStopped = false;
    bool hasFailed = false;

    bool IsDone() const { return isStopped || !frame; }

    void Free() {
        if (!frame || isStepping) return;
        wait = nullptr;
        // The frame is forgotten before it is destroyed, because destructors in it may call Stop
        // on this run again. What `kept` holds goes last, as the frame may still use it.
        std::exchange(frame, nullptr).destroy();
        kept = nullptr;
    }

    void Stop() {
        isStopped = true;
        Free();
    }

    void Fail(const std::exception_ptr& error) {
        hasFailed = true;
        std::string name = host ? host->Object().Path() : "a destroyed object";
        try {
            std::rethrow_exception(error);
        } catch (const std::exception& exception) {
            LogFault("A routine of {0} failed: {1}", name, exception.what());
        } catch (...) { LogFault("A routine of {0} failed.", name); }
    }
};

bool RoutineHandle::IsDone() const { return run && run->IsDone(); }
bool RoutineHandle::HasFailed() const { return run && run->hasFailed; }

void RoutineHandle::Stop() {
    if (run) run->Stop();
}

void Wait::await_suspend(Routine::Frame frame) { frame.promise().run->wait = this; }

bool WaitForRoutine::await_suspend(Routine::Frame frame) {
    RoutineRun& run = *frame.promise().run;
    if (!run.isStopped && child) routine = Engine::Current().routines.Start(*run.host, std::move(*child));
    // Returning false goes on without suspending. A stopped routine must suspend instead, so that
    // Step gets control back and frees it; its child is never started.
    if (!run.isStopped && !routine.IsRunning()) return false;
    run.wait = this;
    return true;
}

static const FrameTime& Now() { return Engine::Current().time; }

Seconds::Seconds(float seconds) : end(Now().elapsed + seconds) {}
bool Seconds::IsOver() { return Now().elapsed >= end; }

RealSeconds::RealSeconds(float seconds) : end(Now().unscaledElapsed + seconds) {}
bool RealSeconds::IsOver() { return Now().unscaledElapsed >= end; }

WaitForFrames::WaitForFrames(int count) : last(Now().frame + count) {}
// Three frames asked for in frame 10 end in frame 14.
bool WaitForFrames::IsOver() { return Now().frame > last; }

Routines::~Routines() {
    for (size_t i = 0; i < runs.size(); ++i) std::shared_ptr(runs[i])->Stop();
}

RoutineHandle Routines::Start(Component& host, Routine routine) {
    auto run = std::make_shared<RoutineRun>();
    run->host = host;
    run->frame = std::exchange(routine.frame, nullptr);
    run->kept = std::move(routine.kept);
    run->frame.promise().run = run.get();
    if (!host.Object().IsActiveInHierarchy()) {
        LogWarning("{0} is not active and can't start a routine.", host.Object().Path());
        run->Stop();
        return RoutineHandle(run);
    }
    // Listed before its first step, so that StopAllOf finds it even during that step.
    runs.push_back(run);
    Step(*run);
    return RoutineHandle(run);
}

void Routines::StopAllOf(const Component& component) {
    for (size_t i = 0; i < runs.size(); ++i) {
        std::shared_ptr<RoutineRun> run = runs[i];
        // A finished run may have no frame left, and so no promise to look at below.
        if (run->IsDone()) continue;
        if (run->host == &component || run->frame.promise().self == &component) run->Stop();
    }
}

void Routines::Step(RoutineRun& run) {
    // Marks the run as served, so that a routine started or stepped during Resume isn't stepped
    // twice in one pass.
    run.pass = pass;
    run.frameNumber = Now().frame;
    run.wait = nullptr;
    run.isStepping = true;
    run.frame.resume();
    run.isStepping = false;
    if (run.frame.done()) {
        if (run.frame.promise().error) run.Fail(run.frame.promise().error);
        run.Free();
    } else if (run.isStopped) {
        run.Free();
    }
}

void Routines::Resume(bool atEndOfFrame) {
    ++pass;
    bool hasEnded = true;
    while (hasEnded) {  // once more for those that waited for one that ended
        hasEnded = false;
        for (size_t i = 0; i < runs.size(); ++i) {
            // A step may start routines and so move the list's storage: hence the index and the
            // shared copy.
            std::shared_ptr<RoutineRun> run = runs[i];
            if (run->IsDone() || run->isStepping || run->pass == pass) continue;
            WaitEnds ends = run->wait->Ends();
            if ((ends == WaitEnds::AfterDrawing) != atEndOfFrame) continue;
            if (ends == WaitEnds::InLaterFrame && run->frameNumber == Now().frame) continue;
            try {
                if (!run->wait->IsOver()) continue;
            } catch (...) {
                run->Fail(std::current_exception());
                // Counts as an end, so those that wait for this routine go on.
                run->Stop();
            }
            if (!run->IsDone()) Step(*run);
            hasEnded |= run->IsDone();
        }
    }
    std::erase_if(runs, [](const auto& run) { return run->IsDone() && !run->isStepping; });
}

}  // namespace vorlan
