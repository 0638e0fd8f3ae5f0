#pragma once

#include "base/Log.h"

#include <exception>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

namespace vorlan {

// Keeps a function subscribed as long as it lives.
class Subscription {
public:
    Subscription() = default;
    explicit Subscription(std::shared_ptr<bool> alive) : alive(std::move(alive)) {}
    Subscription(Subscription&& other) noexcept : alive(std::move(other.alive)) {}
    Subscription& operator=(Subscription&& other) noexcept {
        if (this != &other) Cancel();
        alive = std::move(other.alive);
        return *this;
    }
    ~Subscription() { Cancel(); }

    void Cancel() {
        if (alive) *alive = false;
        alive = nullptr;
    }

private:
    std::shared_ptr<bool> alive;
};

// Functions to call when something happens, in the order in which they came. Any of them may subscribe others or
// leave while it is being called. One that throws is logged and keeps nobody else from hearing.
template <class... Arguments>
class Listeners {
public:
    [[nodiscard]] Subscription Add(std::function<void(Arguments...)> function) {
        std::erase_if(entries, [this](const auto& entry) { return callsRunning == 0 && !*entry->alive; });
        entries.push_back(std::make_shared<Entry>(std::make_shared<bool>(true), std::move(function)));
        return Subscription(entries.back()->alive);
    }

    void Call(Arguments... arguments) {
        struct Running {
            int& count;
            explicit Running(int& count) : count(++count) {}
            ~Running() { --count; }
        } running(callsRunning);
        for (size_t i = 0, count = entries.size(); i < count; ++i) {
            std::shared_ptr<Entry> entry = entries[i];  // the list may move while it runs
            if (!*entry->alive) continue;
            try {
                entry->function(arguments...);
            } catch (const std::exception& error) { LogFault("A listener failed: {0}", error.what()); }
        }
    }

private:
    struct Entry {
        std::shared_ptr<bool> alive;
        std::function<void(Arguments...)> function;
    };
    std::vector<std::shared_ptr<Entry>> entries;
    int callsRunning = 0;
};

}  // namespace vorlan
