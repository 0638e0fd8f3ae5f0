#pragma once

#include "engine/objects/Ref.h"

#include <coroutine>
#include <exception>
#include <memory>
#include <optional>
#include <utility>
#include <vector>

namespace vorlan {

class Component;
class Wait;
class RoutineHandle;
struct RoutineRun;

// A function that goes on over many frames:
//
//     Routine Door::CROpen() {
//         sound->Play();
//         co_await Seconds(0.5f);
//         co_await Until([this] { return guard->HasLeft(); });
//         co_await CRSwing();            // another routine, started on the same component and ended with this one
//         Object().SetActive(false);     // ends this routine at its next wait
//     }
//
// Component::StartRoutine runs it. One that belongs to a component also ends when that component is destroyed,
// whoever started it.
class [[nodiscard]] Routine {
public:
    struct promise_type;
    using Frame = std::coroutine_handle<promise_type>;

    Routine(Routine&& other) noexcept : frame(std::exchange(other.frame, nullptr)), kept(std::move(other.kept)) {}
    Routine& operator=(Routine&&) = delete;
    ~Routine() {
        if (frame) frame.destroy();
    }

    Routine Keeping(std::shared_ptr<void> value) && {
        kept = std::move(value);
        return std::move(*this);
    }

private:
    friend class Routines;
    explicit Routine(Frame frame) : frame(frame) {}

    Frame frame;
    std::shared_ptr<void> kept;  // outlives the frame
};

// Knows what became of a routine, and may be awaited by others.
class RoutineHandle {
public:
    RoutineHandle() = default;
    explicit RoutineHandle(std::shared_ptr<RoutineRun> run) : run(std::move(run)) {}

    explicit operator bool() const { return run != nullptr; }
    bool IsRunning() const { return run && !IsDone(); }
    bool IsDone() const;  // also after a failure or a stop
    bool HasFailed() const;
    void Stop();

private:
    std::shared_ptr<RoutineRun> run;
};

enum class WaitEnds { InLaterFrame, InAnyFrame, AfterDrawing };

// Something a routine can wait for. It lives in the routine's own frame meanwhile and is asked once a rendered frame.
class Wait {
public:
    virtual ~Wait() = default;
    virtual bool IsOver() = 0;
    virtual WaitEnds Ends() const { return WaitEnds::InLaterFrame; }

    bool await_ready() const { return false; }
    void await_suspend(Routine::Frame frame);
    void await_resume() const {}
};

class NextFrame : public Wait {
public:
    bool IsOver() override { return true; }
};

// Scaled time. Zero or less goes on in the next frame.
class Seconds : public Wait {
public:
    explicit Seconds(float seconds);
    bool IsOver() override;

private:
    double end;
};

class RealSeconds : public Wait {
public:
    explicit RealSeconds(float seconds);
    bool IsOver() override;

private:
    double end;
};

// Goes on in the first frame whose number exceeds the current one by more than `count`.
class WaitForFrames : public Wait {
public:
    explicit WaitForFrames(int count);
    bool IsOver() override;

private:
    int64_t last;
};

// Goes on after everything is drawn.
class EndOfFrame : public Wait {
public:
    bool IsOver() override { return true; }
    WaitEnds Ends() const override { return WaitEnds::AfterDrawing; }
};

template <class Condition>
class Until : public Wait {
public:
    explicit Until(Condition condition) : condition(std::move(condition)) {}
    bool IsOver() override { return condition(); }

private:
    Condition condition;
};

// A wait for something with an end of its own: goes on at once if that has ended already, and else in the very frame
// in which it ends.
class WaitForRoutine : public Wait {
public:
    explicit WaitForRoutine(RoutineHandle routine) : routine(std::move(routine)) {}
    explicit WaitForRoutine(Routine child) : child(std::move(child)) {}
    ~WaitForRoutine() override {
        if (child) routine.Stop();  // the one that waits was stopped
    }
    bool IsOver() override { return !routine.IsRunning(); }
    WaitEnds Ends() const override { return WaitEnds::InAnyFrame; }
    bool await_suspend(Routine::Frame frame);

private:
    RoutineHandle routine;
    std::optional<Routine> child;
};

struct Routine::promise_type {
    promise_type() = default;
    template <class First, class... Others>
    explicit promise_type(First& first, Others&...) {
        if constexpr (std::is_base_of_v<Component, First>) self = const_cast<std::remove_const_t<First>*>(&first);
    }

    Routine get_return_object() { return Routine(Frame::from_promise(*this)); }
    std::suspend_always initial_suspend() noexcept { return {}; }
    std::suspend_always final_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception() { error = std::current_exception(); }

    template <std::derived_from<Wait> W>
    W&& await_transform(W&& wait) {
        return std::move(wait);
    }
    WaitForRoutine await_transform(RoutineHandle routine) { return WaitForRoutine(std::move(routine)); }
    WaitForRoutine await_transform(Routine&& child) { return WaitForRoutine(std::move(child)); }
    template <class Operation>  // whatever can tell when it is done, by pointer or reference
        requires requires(Operation operation) { operation->IsDone(); }
    auto await_transform(Operation operation) {
        return Until([operation = std::move(operation)] { return operation->IsDone(); });
    }

    Ref<Component> self;
    RoutineRun* run = nullptr;
    std::exception_ptr error;
};

// All routines of an engine.
class Routines {
public:
    ~Routines();
    RoutineHandle Start(Component& host, Routine routine);
    void StopAllOf(const Component& component);
    void Resume(bool atEndOfFrame);

private:
    friend class WaitForRoutine;
    void Step(RoutineRun& run);

    std::vector<std::shared_ptr<RoutineRun>> runs;
    int64_t pass = 0;
};

}  // namespace vorlan
