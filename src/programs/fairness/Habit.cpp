#include "Habit.h"

#include "Moves.h"

#include "base/CommandLine.h"

#include <algorithm>
#include <ranges>

using namespace vorlan;
using vorlan::sim::TalentTreeGroupType;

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
    name += "close up to " + units(Close) + ", near up to " + units(Near) + (Leads ? ", leads" : "");
    if (Other >= 0) name += ", in turn with " + NameOf(Other);
    if (GoesUp != Ascent::None)
        name += ", from above after a " + std::string(EnumName(GoesUp)) + " and " + std::to_string(Falls) + " ticks";
    if (IsBlind) name += ", never looks";
    if (StaysOn != Perch::None) name += ", stays on the " + std::string(EnumName(StaysOn)) + " platform";
    if (Pause > 0) name += ", pauses for " + std::to_string(Pause) + " ticks";
    if (Waits) name += ", waits for specials";
    if (Pause > 0 || Waits) name += " (" + std::string(EnumName(Meanwhile)) + ")";
    if (Talent != TalentTreeGroupType::None) name += ", has learned " + std::string(EnumName(Talent));
    return name;
}

// All that a habit consists of, each with its least and its greatest number.
template <class AnyHabit, class Visit>
static void VisitNumbers(AnyHabit& habit, Visit visit) {
    for (auto& answer : habit.Answers) visit(answer, 0, CountAnswers() - 1);
    visit(habit.Close, 0, 1000);
    visit(habit.Near, 0, 1000);
    visit(habit.Leads, 0, 1);
    visit(habit.Other, -1, int(AllMoves.size()) - 1);
    visit(habit.Pause, 0, 1000);
    visit(habit.Waits, 0, 1);
    visit(habit.Meanwhile, 0, int(EnumEntries<Manner>.size()) - 1);
    visit(habit.Talent, 0, int(EnumEntries<TalentTreeGroupType>.size()) - 1);
    visit(habit.GoesUp, 0, int(EnumEntries<Ascent>.size()) - 1);
    visit(habit.Falls, 0, 1000);
    visit(habit.IsBlind, 0, 1);
    visit(habit.StaysOn, 0, int(EnumEntries<Perch>.size()) - 1);
}

std::string Habit::Code() const {
    std::string code;
    VisitNumbers(
        *this, [&](auto number, int, int) { code += (code.empty() ? "" : ",") + std::to_string(int(number)); });
    return code;
}

Habit Habit::Decode(std::string_view code) {
    std::vector<std::string_view> parts;
    for (const auto part : std::views::split(code, ',')) parts.emplace_back(part.begin(), part.end());
    Habit habit;
    size_t count = 0;
    VisitNumbers(habit, [&](auto& number, int least, int most) {
        if (count++ >= parts.size()) return;
        number = std::decay_t<decltype(number)>(CommandLine::ReadNumber("a habit", parts[count - 1], least, most));
    });
    if (parts.size() < Habit::Situations || parts.size() > count)
        throw std::invalid_argument("a habit has " + std::to_string(count) + " numbers, as `search` prints them");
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
    constexpr const char* Codes[] = {"15,15,2,2,2,2,2,14,14,14,30,40,1,-1,0,0,1,0",  // runs up and smashes forward
        "15,15,14,11,11,11,11,11,11,14,15,40,1,-1,0,0,1,0",                          // always comes from the air
        "15,15,14,6,6,6,6,14,14,14,30,40,1,-1,0,0,1,0",                              // always charges
        "0,0,14,0,0,0,0,14,14,14,28,40,1,-1,0,0,1,0",                                // jabs, also at whoever climbs up
        "15,15,3,3,3,3,3,15,15,14,15,40,1,-1,0,0,1,0",                               // waits and smashes upwards
        "15,15,2,2,2,2,2,14,14,14,30,40,1,4,0,0,1,0",                                // smashes forward and down in turn
        "15,15,15,2,2,2,4,2,14,14,12,22,1,-1,0,0,1,0",    // smashes forward from afar, and down at who is near
        "15,15,5,5,5,5,5,5,5,14,30,70,1,-1,14,1,1,0",     // shoots, and waits a moment after each shot
        "15,15,5,5,5,5,5,5,5,14,30,70,1,-1,14,1,1,2",     // likewise, with all that he has learned for it
        "15,15,2,2,2,2,2,14,14,14,30,40,1,-1,0,0,1,3",    // smashes forward, with what he has learned for that
        "15,15,24,6,6,6,6,24,24,24,25,25,1,-1,0,1,1,3",   // charges at who comes to the middle, and nothing stops him
        "24,6,6,6,6,6,6,6,15,24,17,23,1,-1,0,1,9,0",      // charges at who comes, and rolls back until he can again
        "9,9,5,9,16,15,9,9,5,5,16,28,1,-1,0,1,1,0",       // shoots from far away and throws who comes near
        "7,7,7,7,7,7,7,7,7,7,25,35,1,-1,0,0,1,0",         // does nothing but rise
        "15,15,5,5,6,6,6,16,5,16,26,36,1,-1,0,1,2,0",     // shoots from afar, charges at who comes near and steps back
        "15,15,5,5,5,14,2,5,5,16,26,36,1,-1,0,0,10,0",    // shoots, and smashes who comes near
        "15,15,7,7,7,7,7,7,7,16,31,31,1,8,15,1,10,0",     // rises, and strikes on the way down
        "15,15,7,7,7,7,7,7,7,16,31,31,1,12,15,1,10,0",    // likewise, upwards
        "7,7,7,7,7,7,7,7,7,7,25,35,1,8,15,0,0,0,0,0,1",   // likewise downwards, and never looks
        "8,8,8,8,8,8,8,8,8,8,25,35,1,-1,0,0,0,0,2,15,1",  // the same a little later
        "15,15,7,7,7,7,7,7,16,16,31,31,0,8,0,0,10,0,0,0,1",  // the same at once
        "15,15,2,15,2,14,2,15,5,5,28,59,1,-1,0,0,11,0",      // waits halfway, smashes who comes and shoots who doesn't
        "15,2,16,2,2,16,2,16,15,16,15,43,1,-1,0,0,1,0,0,0,0,1",  // smashes who comes up to him on a low platform
        "15,15,3,3,3,3,3,15,15,15,20,40,1,-1,0,0,1,0,0,0,0,3",   // the same upwards, at the outermost one's end
        "15,14,14,14,9,14,9,17,14,15,12,20,0,-1,0,0,2,0"};       // comes behind his shield, and throws
    std::vector<Habit> habits;
    for (const char* code : Codes) habits.push_back(Habit::Decode(code));
    return habits;
}
