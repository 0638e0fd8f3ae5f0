#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <future>
#include <memory>
#include <mutex>
#include <thread>

namespace vorlan {

template <class Future>
bool HasAnswer(const Future& future) {
    return future.valid() && future.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
}

// Does one task after the other on a thread of its own. It ends when all of them are done.
class TaskThread {
public:
    TaskThread() : worker([this] { Work(); }) {}
    ~TaskThread() {
        Add({});
        worker.join();
    }

    // Then whoever asks for a task does it himself: programs that must see the same every time wait for no thread.
    static inline bool DoesAllAtOnce = false;

    // What the task returns or throws is found in the future.
    template <class Task>
    auto Do(Task task) {
        auto job = std::make_shared<std::packaged_task<std::invoke_result_t<Task&>()>>(std::move(task));
        auto result = job->get_future();
        Add([job] { (*job)(); });
        return result;
    }

private:
    void Add(std::function<void()> task) {
        if (DoesAllAtOnce && task) return task();
        {
            std::lock_guard lock(mutex);
            tasks.push_back(std::move(task));
        }
        tasksCame.notify_one();
    }

    void Work() {
        while (const std::function<void()> task = Next()) task();
    }

    std::function<void()> Next() {
        std::unique_lock lock(mutex);
        tasksCame.wait(lock, [this] { return !tasks.empty(); });
        std::function<void()> task = std::move(tasks.front());
        tasks.pop_front();
        return task;
    }

    std::mutex mutex;
    std::condition_variable tasksCame;
    std::deque<std::function<void()>> tasks;  // an empty one is the last
    std::thread worker;
};

}  // namespace vorlan
