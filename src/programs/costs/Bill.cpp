#include "programs/costs/Bill.h"

#include <malloc.h>

#include <algorithm>
#include <map>

namespace vorlan {
namespace {

constexpr double SecondsToForget = 300;  // whom a host has put out, and whatever else
constexpr double SecondsBetweenLooks = 0.1, SecondsBetweenTicks = 1 / 120.0;
constexpr double SecondsBetweenOthers = 0.25;

struct Record {
    std::vector<double> Looks;  // how long each look of the service after itself took, with the longest call before it
    double SentBytes = 0, PreparedBytes = 0, KeptBytes = 0;
    double Guests = 0;
    bool HasMatch = false, IsAnswered = false;
};

}  // namespace

static double BytesInUse() {
    const auto memory = mallinfo2();
    return double(memory.uordblks + memory.hblkhd);
}

// As often as he may. Long words take long to write, so he says them several times.
static void Speak(Stage& stage, Stage::Guest& guest, const Phrase& phrase) {
    constexpr size_t Long = 1000;
    for (GameMessage words; stage.MaySay(guest, phrase.IsOfMatch ? Channel::Fast : Channel::Ordered);) {
        if (words.bytes.size() < Long) words = phrase.Next(stage, guest);
        stage.Say(guest, words);
    }
}

// Without a phrase everybody is quiet.
static Record Play(const Scene& scene, const Situation& situation, const Phrase* phrase, double seconds) {
    scene.Around->Pass(SecondsToForget);
    const double before = BytesInUse();
    Stage stage(*scene.Service, scene.Farewell, scene.Around->Now());
    Stage::Guest& speaker = situation.Prepare(stage);
    const double prepared = BytesInUse(), end = stage.Now() + seconds;
    const size_t sentBefore = stage.SentBytes() + scene.Around->SentBytes();
    Record record{.PreparedBytes = prepared - before, .Guests = double(stage.Guests().size())};
    stage.IsAnybodyAnswered = false;
    for (double heardOthers = 0; stage.Now() < end;) {
        if (phrase) Speak(stage, speaker, *phrase);
        if (phrase && phrase->IsOfMatch && stage.Now() > heardOthers + SecondsBetweenOthers) {
            heardOthers = stage.Now();
            for (Stage::Guest& guest : stage.Guests()) stage.Say(guest, phrase->Next(stage, guest));
        }
        record.Looks.push_back(stage.Pass(stage.IsHurried() ? SecondsBetweenTicks : SecondsBetweenLooks));
    }
    record.SentBytes = double(stage.SentBytes() + scene.Around->SentBytes() - sentBefore);
    record.KeptBytes = BytesInUse() - prepared;
    record.HasMatch = stage.MatchBegan > 0;
    record.IsAnswered = stage.IsAnybodyAnswered;
    scene.Around->Pass(stage.Now() - scene.Around->Now());
    return record;
}

// This machine's, beside the one whose milliseconds the limits are.
static double Slowness() {
    constexpr double SecondsThere = 0.00025;
    const std::map<int, std::string> table = [] {
        std::map<int, std::string> texts;
        for (int i = 0; i < 10'000; ++i) texts[i] = std::string(100, 'x');
        return texts;
    }();
    double fastest = 1;
    for (int i = 0; i < 20; ++i) {
        const double before = ThreadSeconds();
        const std::map<int, std::string> copy = table;
        fastest = std::min(fastest, ThreadSeconds() - before);
    }
    return std::max(1.0, fastest / SecondsThere);
}

// The machine is busy with something else now and then, but not every time in the same moment.
static double LongestLook(std::vector<double> looks, const std::function<Record()>& playAgain) {
    constexpr int MostAttempts = 5;
    constexpr double Suspicious = 0.003;
    for (int attempt = 1; std::ranges::max(looks) > Suspicious; ++attempt) {
        if (attempt == MostAttempts) return std::ranges::max(looks) / Slowness();
        const std::vector<double> again = playAgain().Looks;
        looks.resize(std::min(looks.size(), again.size()));
        for (size_t i = 0; i < looks.size(); ++i) looks[i] = std::min(looks[i], again[i]);
    }
    return std::ranges::max(looks);
}

std::vector<Bill> Charge(const Scene& scene, const Situation& situation, double seconds) {
    const auto play = [&](const Phrase* phrase) { return Play(scene, situation, phrase, seconds); };
    const Record quiet = play(nullptr);
    std::vector<Bill> bills;
    for (const Phrase& phrase : scene.Phrases) {
        const bool changesNothing = !situation.Kinds.empty() && !situation.Kinds.contains(phrase.Kind);
        if (changesNothing || (phrase.IsOfMatch && !quiet.HasMatch)) {
            bills.emplace_back();
            continue;
        }
        const Record record = play(&phrase);
        // A match goes on for all who are in it. All else is the speaker's doing.
        const double sent = phrase.IsOfMatch ? record.SentBytes / record.Guests : record.SentBytes - quiet.SentBytes;
        const double kept = phrase.IsOfMatch ? record.KeptBytes / record.Guests : record.KeptBytes - quiet.KeptBytes;
        const double longest = LongestLook(record.Looks, [&] { return play(&phrase); });
        bills.push_back({longest * 1e3, std::max(0.0, sent / seconds / 1e3),
            std::max(0.0, (record.PreparedBytes / record.Guests + kept) / 1e6), record.IsAnswered});
    }
    return bills;
}

}  // namespace vorlan
