#pragma once

#include "base/Log.h"
#include "engine/objects/Component.h"

namespace vorlan {

// Base of the game's components. Each object may be told to say what it does; whoever must be heard in any case uses the
// log itself.
class DebuggableComponent : public Component {
public:
    bool debug = false;

protected:
    void Log(std::string_view message) const { Write(LogLevel::Info, message); }
    void LogWarning(std::string_view message) const { Write(LogLevel::Warning, message); }
    void LogError(std::string_view message) const { Write(LogLevel::Error, message); }

    template <class... Arguments>
    void LogFormat(std::string_view format, const Arguments&... arguments) const {
        if (debug) Write(LogLevel::Info, Format(format, {arguments...}));
    }
    template <class... Arguments>
    void LogWarningFormat(std::string_view format, const Arguments&... arguments) const {
        if (debug) Write(LogLevel::Warning, Format(format, {arguments...}));
    }
    template <class... Arguments>
    void LogErrorFormat(std::string_view format, const Arguments&... arguments) const {
        if (debug) Write(LogLevel::Error, Format(format, {arguments...}));
    }

private:
    void Write(LogLevel level, std::string_view message) const {
        if (debug) ::vorlan::Log(level, message);
    }
};

}  // namespace vorlan
