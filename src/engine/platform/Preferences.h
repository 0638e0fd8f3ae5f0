#pragma once

#include "base/Listeners.h"
#include "base/TaskThread.h"

#include <atomic>
#include <filesystem>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <variant>

namespace vorlan {

class Engine;

// Small values that the game remembers on this device. They are written half a second after a change, and at once when
// the game is paused or ends, or later if that fails. Without a file they last as long as the engine.
class Preferences {
public:
    explicit Preferences(Engine& engine);
    ~Preferences() { SaveChanges(); }
    static Preferences& Current();

    void Open(std::filesystem::path file);   // an unreadable one is put aside, not overwritten
    bool Save();                             // at once, for what must not be lost; a slow disk holds up the game
    void SaveThisFrame() { SaveWithin(0); }  // the same at its end, while the game goes on, as in a match

    bool HasKey(std::string_view key) const { return values.contains(key); }
    std::string GetString(std::string_view key, std::string otherwise = "") const;
    int GetInt(std::string_view key, int otherwise = 0) const;
    float GetFloat(std::string_view key, float otherwise = 0) const;
    void SetString(std::string_view key, std::string value) { Set(key, std::move(value)); }
    void SetInt(std::string_view key, int value) { Set(key, value); }
    void SetFloat(std::string_view key, float value) { Set(key, value); }
    void DeleteKey(std::string_view key);
    void Rename(std::string_view key, std::string_view newKey);  // in place of what had that name

private:
    using Value = std::variant<std::string, int, float>;
    void Set(std::string_view key, Value value);
    void SaveWithin(double seconds);
    std::future<bool> SaveBeside();
    void SaveChanges() {
        if (saveAt || hasFailed) Save();
    }

    Engine& engine;
    Subscription eachFrame;
    Subscription whenPaused;
    std::filesystem::path file;
    std::map<std::string, Value, std::less<>> values;
    std::optional<double> saveAt;         // while there is something to write
    std::atomic<bool> hasFailed = false;  // to write it the last time
    TaskThread writer;                    // the last member, so that all is written in the end
};

}  // namespace vorlan
