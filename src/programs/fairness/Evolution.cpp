/*
 * Breeds habits of play by trying them in matches for as long as the time allows. FindBest keeps a
 * pool sorted by Worth; in each round a Breeder makes children, all of them play a few matches,
 * the promising ones more, and the best of old and new stay. Random numbers are drawn on one
 * thread, and only the matches run in parallel. The time is checked between rounds, so the same
 * seed may get through more of them on a faster machine.
 */
#include "Evolution.h"

#include "HabitPlayer.h"
#include "InParallel.h"
#include "Moves.h"

#include <algorithm>
#include <chrono>
#include <random>
#include <set>
#include <span>

namespace {

// Worth adds 4 matches and 1 win to the record: 10 wins and 10 lives in 13 matches give 12.2 / 17,
// or 0.72, while an untried habit has 0.25. A stall counts as half a win.
struct Tried {
    Habit What;
    Score Has;
    // Few matches prove little.
    double Worth() const { return (Has.Wins + 0.12 * Has.Lives + 0.5 * Has.Stalls + 1) / (Has.Matches + 4); }
};

// Tried habits, the best first.
using Pool = std::vector<Tried>;

constexpr size_t Parents = 12, Survivors = 60, Children = 48;

class Breeder {
public:
    Breeder(const Pool& pool, const Evolution& evolution, std::mt19937& random)
        : pool(pool), mostAnswers(evolution.MostAnswers), talent(evolution.Talent), random(random) {}

    bool IsSimpleEnough(const Habit& habit) const { return CountAnswersOf(habit) <= mostAnswers; }

    Habit MakeChild() {
        Habit child;
        // With up to 24 habits in the pool every child is invented, beyond that about one in ten.
        // Drawing repeats until a child is simple enough and not in the pool yet.
        do child = pool.size() > 2 * Parents && Draw(10) > 0 ? Change(Cross()) : Invent();
        while (!IsSimpleEnough(child) || std::ranges::count(pool, child, &Tried::What) > 0);
        return child;
    }

private:
    int Draw(size_t count) { return int(random() % count); }
    int DrawAnswer() { return Draw(size_t(CountAnswers())); }
    int DrawWalk() { return AnswerOf(Walks[size_t(Draw(std::size(Walks)))]); }
    const Habit& DrawParent() { return pool[size_t(Draw(Parents))].What; }

    // Close falls between 9 and 28 and Near 5 to 34 beyond it, so Near is always the greater.
    void DrawReach(Habit& habit) {
        habit.Close = 9 + Draw(20);
        habit.Near = habit.Close + 5 + Draw(30);
    }
    void DrawPause(Habit& habit) { habit.Pause = Draw(2) == 0 ? 0 : Draw(60); }
    void DrawOther(Habit& habit) { habit.Other = Draw(2) == 0 ? -1 : Draw(AllMoves.size()); }
    void DrawAscent(Habit& habit) {
        habit.GoesUp = Draw(2) == 0 ? Ascent::None : Ascent(Draw(vorlan::EnumEntries<Ascent>.size()));
        habit.Falls = habit.GoesUp == Ascent::None ? 0 : Draw(50);
    }
    void DrawPerch(Habit& habit) {
        habit.StaysOn = Draw(2) == 0 ? Perch::None : Perch(Draw(vorlan::EnumEntries<Perch>.size()));
    }

    Habit Invent() {
        Habit habit;
        if (Draw(2) == 0) {
            habit = AlwaysPressing(size_t(Draw(AllMoves.size())), 9 + Draw(40));
            std::ranges::replace(habit.Answers, AnswerOf(Manner::Approach), DrawWalk());
        } else {
            // The situations share a stock of answers as large as the limit, so the moves among
            // them can't exceed it. The stock must not be empty, since Draw divides by its size.
            std::vector<int> known(size_t(mostAnswers), 0);
            for (int& answer : known) answer = DrawAnswer();
            for (int& answer : habit.Answers) answer = Draw(3) == 0 ? DrawWalk() : known[size_t(Draw(known.size()))];
            DrawReach(habit);
        }
        habit.Talent = talent;
        habit.Leads = Draw(2) == 0;
        habit.Waits = Draw(2) == 0;
        DrawPause(habit);
        DrawOther(habit);
        DrawAscent(habit);
        habit.IsBlind = Draw(8) == 0;
        DrawPerch(habit);
        return habit;
    }

    Habit Cross() {
        Habit child = DrawParent();
        // Two of three children have a single parent; the others take about half of their answers
        // from a second draw and all else from the first.
        if (Draw(3) > 0) return child;
        const Habit& other = DrawParent();
        for (size_t i = 0; i < Habit::Situations; ++i)
            if (Draw(2) == 0) child.Answers[i] = other.Answers[i];
        return child;
    }

    Habit Change(Habit habit) {
        for (int changes = 1 + Draw(2); changes > 0; --changes) {
            int& answer = habit.Answers[size_t(Draw(Habit::Situations))];
            switch (Draw(17)) {
                case 0:
                    DrawReach(habit);
                    break;
                case 1:
                    habit.Leads = !habit.Leads;
                    break;
                case 2:
                    habit.Waits = !habit.Waits;
                    break;
                case 3:
                    DrawPause(habit);
                    break;
                case 4:
                    DrawOther(habit);
                    break;
                case 5:
                    habit.Meanwhile = Manner(Draw(vorlan::EnumEntries<Manner>.size()));
                    break;
                case 6:
                    DrawAscent(habit);
                    break;
                case 7:
                    habit.IsBlind = !habit.IsBlind;
                    break;
                case 8:  // wherever he does that
                    // int() makes a copy. The answer lies in the array being replaced, and a
                    // reference to it would change its value as soon as its own place is
                    // overwritten.
                    std::ranges::replace(habit.Answers, int(answer), DrawAnswer());
                    break;
                case 9:
                    DrawPerch(habit);
                    break;
                default:
                    // Cases 10 to 16 come here, so 7 of 17 changes concern one answer. Copying
                    // that of another situation brings in no new move.
                    answer = Draw(2) == 0 ? DrawAnswer() : habit.Answers[size_t(Draw(Habit::Situations))];
            }
        }
        return habit;
    }

    static constexpr Manner Walks[] = {Manner::Approach, Manner::Stand, Manner::StepBack, Manner::ToMiddle};

    static int CountAnswersOf(const Habit& habit) {
        std::set<int> answers(habit.Answers.begin(), habit.Answers.end());
        if (habit.Other >= 0) answers.insert(habit.Other);
        if (habit.GoesUp == Ascent::Rise) answers.insert(int(&FindMove("SpecialUp") - AllMoves.data()));
        if (habit.Waits || habit.Pause > 0) answers.insert(AnswerOf(habit.Meanwhile));
        // Erased last, so that walking is free wherever it was chosen: moves 3 and 7 with Approach
        // count as 2.
        for (Manner walk : Walks) answers.erase(AnswerOf(walk));
        return int(answers.size());
    }

    const Pool& pool;
    const int mostAnswers;
    const vorlan::sim::TalentTreeGroupType talent;
    std::mt19937& random;
};

// With each move by itself, on the ground and on platforms
std::vector<Habit> WithSingleMoves(std::vector<Habit> habits) {
    constexpr int Near = 20, Anywhere = 1000;
    for (const auto& [perch, name] : vorlan::EnumEntries<Perch>)
        for (size_t move = 0; move < AllMoves.size(); ++move) {
            habits.push_back(AlwaysPressing(move, perch == Perch::None ? Near : Anywhere));
            habits.back().StaysOn = perch;
        }
    return habits;
}

}  // namespace

std::vector<Habit> Evolution::FindBest(size_t count) const {
    constexpr int Round = 13, MoreRounds = 5;
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(Seconds);
    std::mt19937 random(Seed);
    Pool pool;
    // So many rounds of each, all at once
    auto play = [&](std::span<Tried> habits, size_t rounds) {
        std::vector<int> first(habits.size() * rounds);
        // Blocks start at multiples of 13 from 0 to 507, so two of them are either the same or
        // apart. They are drawn before the threads start, which keeps the generator out of those.
        for (int& number : first) number = Round * int(random() % 40);
        const auto scores = InParallel(first.size(), Threads, [&](size_t i) {
            return Play({Fighters, Difficulty, Round, first[i], {}, Arenas}, habits[i / rounds].What);
        });
        for (size_t i = 0; i < scores.size(); ++i) habits[i / rounds].Has += scores[i];
    };
    do {
        Breeder breeder(pool, *this, random);
        Pool children;
        if (pool.empty())
            for (Habit habit : WithSingleMoves(Known)) {
                habit.Talent = Talent;
                if (breeder.IsSimpleEnough(habit)) children.push_back({habit, {}});
            }
        for (size_t i = 0; i < Children; ++i) children.push_back({breeder.MakeChild(), {}});
        play(children, 1);
        std::ranges::sort(children, std::greater(), &Tried::Worth);
        // The bar is 95% of the twelfth best, taken in the first round from the children
        // themselves. Whoever passes it plays 5 more blocks, 78 matches in all, so that luck in 13
        // isn't enough.
        const double bar = 0.95 * (pool.empty() ? children : pool)[Parents - 1].Worth();
        const auto weak = std::ranges::find_if(children, [&](const Tried& child) { return child.Worth() <= bar; });
        play({children.begin(), weak}, MoreRounds);
        pool.insert(pool.end(), children.begin(), children.end());
        // Sorted anew, since the further matches have changed what the children are worth.
        std::ranges::sort(pool, std::greater(), &Tried::Worth);
        if (pool.size() > Survivors) pool.resize(Survivors);
    } while (std::chrono::steady_clock::now() < end);

    std::vector<Habit> best;
    for (size_t i = 0; i < std::min(count, pool.size()); ++i) best.push_back(pool[i].What);
    return best;
}
