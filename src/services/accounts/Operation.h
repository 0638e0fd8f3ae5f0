#pragma once

#include <algorithm>
#include <cstddef>

namespace vorlan::accounts {

enum class CallKind {
    LogIn,    // changes who the client is; needs no ticket
    Read,     // may be asked again at any time
    ReadOwn,  // tells of the player's own things: outdated once a change was under way meanwhile
    Change,   // happens once, however often it is sent, and in the order of asking
    Report,   // happens once, too, but changes nothing that is ever read. So nothing else waits for it
};

constexpr bool HappensOnce(CallKind kind) { return kind == CallKind::Change || kind == CallKind::Report; }

template <size_t Length>
struct OperationName {
    constexpr OperationName(const char (&text)[Length]) { std::copy_n(text, Length, characters); }
    char characters[Length];
};

template <OperationName Text, CallKind WhichKind, class Answer>
struct Operation {
    static constexpr const char* Name = Text.characters;
    static constexpr CallKind Kind = WhichKind;
    using Result = Answer;
};

}  // namespace vorlan::accounts
