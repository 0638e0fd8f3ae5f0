#include "Habit.h"

#include "Moves.h"

#include "base/CommandLine.h"

#include <algorithm>
#include <ranges>

using namespace vorlan;

int AnswerOf(Manner manner) { return int(AllMoves.size()) + int(manner); }
int CountAnswers() { return int(AllMoves.size() + EnumEntries<Manner>.size()); }

static std::string NameOf(int answer) {
    const size_t move = size_t(answer);
    return move < AllMoves.size() ? AllMoves[move].Name : std::string(EnumName(Manner(move - AllMoves.size())));
}

std::string Habit::Name() const {
    std::string name;
    for (const auto& [situation, text] : EnumEntries<Situation>)
        name += std::string(text) + ": " + NameOf(Answers[size_t(situation)]) + ", ";
    auto units = [](int tenths) { return std::to_string(tenths / 10) + "." + std::to_string(tenths % 10); };
    return name + "close up to " + units(Close) + ", near up to " + units(Near) + (Leads ? ", leads" : "");
}

std::string Habit::Code() const {
    std::string code;
    for (int answer : Answers) code += std::to_string(answer) + ",";
    return code + std::to_string(Close) + "," + std::to_string(Near) + "," + std::to_string(int(Leads));
}

Habit Habit::Decode(std::string_view code) {
    std::vector<std::string_view> parts;
    for (const auto part : std::views::split(code, ',')) parts.emplace_back(part.begin(), part.end());
    if (parts.size() != Situations + 3)
        throw std::invalid_argument(
            "a habit has " + std::to_string(Situations + 3) + " numbers, as `search` prints them");
    auto read = [&](size_t at, int most) { return CommandLine::ReadNumber("a habit", parts[at], 0, most); };
    Habit habit;
    for (size_t i = 0; i < Situations; ++i) habit.Answers[i] = read(i, CountAnswers() - 1);
    habit.Close = read(Situations, 1000);
    habit.Near = read(Situations + 1, 1000);
    habit.Leads = read(Situations + 2, 1) == 1;
    return habit;
}

Habit AlwaysPressing(size_t move, int reach) {
    Habit habit{.Close = reach, .Near = reach};
    habit.Answers.fill(int(move));
    for (Situation situation : {Situation::Outside, Situation::OnLedge}) habit[situation] = AnswerOf(Manner::Stand);
    for (Situation situation : {Situation::Near, Situation::Far, Situation::Invulnerable})
        habit[situation] = AnswerOf(Manner::Approach);
    if (AllMoves[move].Height < 2) habit[Situation::Above] = AnswerOf(Manner::Approach);
    return habit;
}

std::vector<Habit> KnownHabits() {
    constexpr const char* Codes[] = {"15,15,2,2,2,2,2,14,14,14,30,40,1",  // runs up and smashes forward
        "15,15,14,11,11,11,11,11,11,14,15,40,1",                          // always comes from the air
        "15,15,14,6,6,6,6,14,14,14,30,40,1",                              // always charges
        "0,0,14,0,0,0,0,14,14,14,28,40,1",                                // jabs, also at whoever climbs up
        "15,15,3,3,3,3,3,15,15,14,15,40,1",                               // waits and smashes upwards
        "7,7,7,7,7,7,7,7,7,7,25,35,1"};                                   // does nothing but rise
    std::vector<Habit> habits;
    for (const char* code : Codes) habits.push_back(Habit::Decode(code));
    return habits;
}
