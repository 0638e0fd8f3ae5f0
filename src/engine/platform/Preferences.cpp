/*
 * Keeps values in a map and writes all of them as one JSON object. A change only sets saveAt; the
 * listener at the end of a frame notices when that time has come and hands a finished text to the
 * writer thread, so the map itself stays with the game's thread. The writer reports back through
 * hasFailed, which the same listener turns into a later attempt. Open comes first, since without a
 * path a save counts as done and writes nothing.
 */
#include "engine/platform/Preferences.h"

#include "base/Files.h"
#include "base/Json.h"
#include "base/Log.h"
#include "engine/objects/Engine.h"

#include <algorithm>

namespace vorlan {

static constexpr double Patience = 0.5;  // seconds, so that a slider that is being moved is written once

Preferences::Preferences(Engine& engine) : engine(engine) {
    eachFrame = engine.At(FrameStage::EndOfFrame).Add([this] {
        constexpr double TimeToMakeRoom = 10;  // on a full disk, say
        // exchange clears the failure as it is taken up, so one failure sets one new attempt. A
        // change in the meantime brings that attempt forward.
        if (hasFailed.exchange(false)) SaveWithin(TimeToMakeRoom);
        if (saveAt && this->engine.time.unscaledElapsed >= *saveAt) SaveBeside();
    });
    whenPaused = engine.Paused.Add([this](bool) { SaveChanges(); });
}

Preferences& Preferences::Current() { return Engine::Current().Part<Preferences>(); }

void Preferences::Open(std::filesystem::path path) {
    file = std::move(path);
    // What was held before is dropped together with its pending write, so it can't end up in the
    // new file.
    values.clear();
    saveAt.reset();
    auto text = ReadTextFile(file);
    if (!text) return;
    try {
        JsonDocument document = ParseJson(file.filename().string(), std::move(*text));
        JsonPlace place(document);
        for (const auto& [key, value] : place.Object())
            if (value.is_string()) values[std::string(key)] = std::string(value.get_string());
            else if (value.is_int64()) values[std::string(key)] = int(value.get_int64());
            else values[std::string(key)] = float(place.At(key).Number());
    } catch (const JsonError& error) {
        // Entries read before the error go too, so a broken file gives no values rather than some.
        values.clear();
        std::filesystem::path aside = file;
        aside += ".broken";
        std::error_code renamed;
        std::filesystem::rename(file, aside, renamed);
        LogError("The preferences can't be read and are kept as {0}: {1}", aside.string(), error.what());
    }
}

void Preferences::Set(std::string_view key, Value value) {
    auto held = values.find(key);
    // An equal value of the same type costs no write; 1 and 1.0f count as different.
    if (held != values.end() && held->second == value) return;
    values.insert_or_assign(std::string(key), std::move(value));
    SaveWithin(Patience);
}

void Preferences::SaveWithin(double seconds) {
    const double latest = engine.time.unscaledElapsed + seconds;
    // The earlier time wins. A change at 2.0 s sets 2.5; another at 2.3 would give 2.8 and leaves
    // 2.5, so steady changes can't put off the write for ever.
    saveAt = std::min(saveAt.value_or(latest), latest);
}

std::future<bool> Preferences::SaveBeside() {
    saveAt.reset();
    boost::json::object object;
    for (const auto& [key, value] : values) std::visit([&](const auto& held) { object[key] = held; }, value);
    // file and text are copies, so Set and Open may go on while the writer works.
    return writer.Do([this, file = file, text = serialize(object)] {
        const bool isKept = file.empty() || WriteFile(file, text);
        if (!isKept) LogError("The preferences can't be saved as {0}", file.string());
        hasFailed = !isKept;
        return isKept;
    });
}

bool Preferences::Save() { return SaveBeside().get(); }

std::string Preferences::GetString(std::string_view key, std::string otherwise) const {
    auto found = values.find(key);
    auto* text = found == values.end() ? nullptr : std::get_if<std::string>(&found->second);
    return text ? *text : otherwise;
}

int Preferences::GetInt(std::string_view key, int otherwise) const {
    auto found = values.find(key);
    auto* number = found == values.end() ? nullptr : std::get_if<int>(&found->second);
    return number ? *number : otherwise;
}

float Preferences::GetFloat(std::string_view key, float otherwise) const {
    auto found = values.find(key);
    if (found == values.end()) return otherwise;
    if (auto* whole = std::get_if<int>(&found->second)) return float(*whole);  // "1.0" may have been saved as 1
    auto* number = std::get_if<float>(&found->second);
    return number ? *number : otherwise;
}

void Preferences::Rename(std::string_view key, std::string_view newKey) {
    DeleteKey(newKey);
    const auto found = values.find(key);
    if (found == values.end()) return;
    Set(newKey, Value(found->second));
    DeleteKey(key);
}

void Preferences::DeleteKey(std::string_view key) {
    auto found = values.find(key);
    if (found == values.end()) return;
    values.erase(found);
    SaveWithin(Patience);
}

}  // namespace vorlan
