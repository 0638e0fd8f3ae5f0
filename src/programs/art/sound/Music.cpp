/*
 * Turns melodies written as text into finished recordings. A part holds tune, answer and harmony
 * as scale steps, and a piece says which scale, instruments, drums and order of parts to play them
 * with, so that the same theme serves every place. A band is made for one recording: it walks
 * through the parts, turns signs into times and steps into notes, and adds each tone to one of two
 * mixes, a roomy and a close one. Saving joins the two, so it comes last.
 */
#include "programs/art/sound/Instruments.h"
#include "programs/art/sound/Sounds.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <string>
#include <string_view>
#include <vector>

namespace vorlan::art::sound {
namespace {

// All music is one theme. Eight signs are a bar: the steps of a scale (1 to 9, then a, b, c), - holds, . rests.
// The answer fills the gaps of the tune. Two signs of the harmony are a bar.
struct Part {
    // The harmony decides how long a part is: each of its signs covers four signs of the tune. A
    // tune longer than that would look for a chord beyond the end. An empty answer is simply
    // silent.
    std::string_view tune, answer, harmony;
};
// Eight bars make 64 signs and 16 chords. The harmony's first line reads 11, 66, 25, 55: the third
// bar is the first one to change its chord halfway.
constexpr Part Theme{
    "1--56-5-"
    "3-----.."
    "2--35-3-"
    "2-----.."
    "1--56-8-"
    "6---5-.."
    "3--53-2-"
    "1-----..",
    "........"
    "..3-5-6-"
    "........"
    "..5-7-9-"
    "........"
    "....8-a-"
    "........"
    "..5-3-5-",
    "11662555"
    "11411511"};
constexpr Part Middle{
    "8--89-8-"
    "7-5-3-.."
    "6--67-6-"
    "5-3-1-.."
    "4--45-6-"
    "8-6-8-9-"
    "a---9-8-"
    "9-----..",
    "........"
    "....5-7-"
    "........"
    "....3-5-"
    "........"
    "........"
    "........"
    "..7-9-b-",
    "44332211"
    "22441555"};
constexpr Part Storm{// the theme's leap, lower each time
    "6--ab-a-"
    "8-----.."
    "4--89-8-"
    "6-----.."
    "2--67-6-"
    "4---5-6-"
    "7-5-7-9-"
    "8-7-5-..",
    "........"
    "..a-8-6-"
    "........"
    "..8-6-4-"
    "........"
    "........"
    "........"
    "......5-",
    "66664444"
    "22225555"};

// Only two bars, hence four chords. The roll of drums counts on eight bars, so it doesn't belong
// to this part or the next.
constexpr Part Fanfare{
    "1--56-8-"
    "a-98----",
    "", "1451"};
constexpr Part Opening{
    "1--56-5-"
    "3-------",
    "", "1151"};

struct Drums {
    float low, high, ring;              // pitches in Hz, seconds
    std::string_view calm, full, busy;  // sixteenths of a bar: O o drums, x X rattles, c wood or metal, @ all together
};

struct Piece {
    std::string_view name;
    float root, tempo, lilt;  // lilt: how late every second sign comes, in signs
    std::array<float, 7> scale;
    std::string_view harmony;  // what each of the seven chords becomes in this scale
    std::array<int, 3> chord;  // steps that sound together
    Instrument lead, second, pad;
    Body strings, bells;
    std::string_view bass;  // eight signs of a bar: steps above the chord's root
    Drums drums;
    bool isFight;  // has a second layer
    // Eight bars each: the part's letter, then who plays. m tune, M tune on the second instrument, t a voice below it,
    // a answer, p pad, s broken chords, r short repeated chords, b bass, d calm drums, D full drums, f roll at the end,
    // + an octave higher, v with grace notes.
    std::vector<std::string_view> form;
};

// Multiples of the lowest pitch, from low to high. They aren't whole numbers, which makes wood and
// metal out of what would be a string. Bodies only point at these arrays, so the arrays must
// outlive them.
constexpr float Metal[] = {1, 2.76f, 5.4f, 8.9f}, Rosewood[] = {1, 3.93f, 9.2f},
                Gong[] = {1, 1.48f, 2.02f, 2.74f, 3.6f, 4.4f, 5.9f};

constexpr Instrument Brass{
    .level = 0.62f, .attack = 0.035f, .bright = 3.2f, .bloom = 5, .vibrato = 0.12f, .scoop = 0.5f};
constexpr Instrument Horn{
    .level = 0.85f, .attack = 0.07f, .release = 0.25f, .bright = 1.7f, .bloom = 2.2f, .vibrato = 0.08f, .scoop = 0.4f};
constexpr Instrument Strings{
    .level = 0.5f, .attack = 0.12f, .release = 0.35f, .bright = 3.5f, .vibrato = 0.14f, .detune = 0.007f};
constexpr Instrument Choir{
    .level = 0.7f, .attack = 0.25f, .release = 0.5f, .bright = 1.8f, .vibrato = 0.2f, .breath = 0.1f, .detune = 0.008f};
constexpr Instrument Flute{.level = 0.9f,
    .attack = 0.05f,
    .bright = 3,
    .bloom = 2,
    .vibrato = 0.3f,
    .breath = 0.35f,
    .roundness = 0.85f,
    .detune = 0.001f,
    .scoop = 0.8f};
constexpr Instrument Reed{.level = 0.95f,
    .attack = 0.04f,
    .bright = 5,
    .bloom = 1,
    .vibrato = 0.25f,
    .roundness = 0.25f,
    .detune = 0.001f,
    .scoop = 0.6f};
constexpr Body Harp{.level = 0.5f, .seconds = 1.6f, .bright = 0.62f},
    Zither{.level = 0.45f, .seconds = 1.3f, .bright = 0.78f};
constexpr Body Lute{.level = 0.5f, .seconds = 0.8f, .bright = 0.72f},
    Low{.level = 0.9f, .seconds = 1.1f, .bright = 0.5f};
constexpr Body Marimba{.level = 0.6f, .seconds = 0.6f, .bright = 0.3f, .partials = Rosewood};
constexpr Body Chimes{.level = 0.3f, .seconds = 1.8f, .bright = 0.45f, .partials = Metal};

Tone Drum(float pitch, float seconds) {
    Tone drum(seconds);
    // Place runs from 0 to 1, so place times seconds is the time, and a long drum drops as fast as
    // a short one. The pitch starts at 3.5 times its final value, like a skin that was hit hard.
    drum.Sine([=](float place) { return pitch * (1 + 2.5f * std::exp(-place * seconds * 70)); }).Noise(0.25f);
    return drum.LowPass([=](float place) { return pitch * (4 + 30 * std::exp(-place * seconds * 60)); })
        .Shape(0.001f, 3.5f)
        .Drive(1.8f);
}
Tone Rattle(float seconds) { return Tone(seconds).Noise().HighPass(5200).Shape(0.001f, 5); }

// Steps count from zero: 1 is 0, 8 is 7 (the octave), 9 is 8 and a is 9. Rests and holds must be
// sorted out before.
int StepOf(char sign) { return sign >= 'a' ? sign - 'a' + 9 : sign - '1'; }

class Band {
public:
    // A sign is half a beat, 0.25 seconds at a tempo of 120. The members' order matters: the
    // room's length needs the sign, and the near mix is made from the room while that is still
    // empty, so both are equally long. The piece is only referred to and has to outlive the band.
    Band(const Piece& piece, const std::filesystem::path& name, int bars)
        : piece(piece),
          sign(std::round(30 / piece.tempo * Frequency) / Frequency),
          room(name, sign * 8.0 * bars),
          near(room) {}

    void PlayPart(int start, std::string_view players) {
        // In the same order as the letters in the next line. A letter that isn't among them would
        // index past the end.
        constexpr std::array Parts{&Theme, &Middle, &Storm, &Fanfare, &Opening};
        const Part& part = *Parts[std::string_view("ABCFO").find(players[0])];
        const int halves = int(part.harmony.size());
        // The search skips the first sign, which names the part and not a player.
        auto plays = [&](char player) { return players.find(player, 1) != players.npos; };
        const int octave = plays('+') ? 7 : 0;
        if (plays('m')) Tune(start, part.tune, piece.lead, octave, 0.62f, 0, plays('v'));
        if (plays('M')) Tune(start, part.tune, piece.second, octave, 0.62f, 0.1f, plays('v'));
        if (plays('t')) Below(start, part, octave);
        // The answer takes whichever instrument the tune leaves free.
        if (plays('a')) Tune(start, part.answer, plays('M') ? piece.lead : piece.second, octave, 0.42f, -0.45f);
        for (int half = 0; half < halves; ++half) Chord(start, part, half, players);
        for (int bar = 0; bar < halves / 2; ++bar) {
            const std::string_view pattern = plays('D') ? piece.drums.full : piece.drums.calm;
            if (!plays('D') && !plays('d')) continue;
            Beat(start + bar * 8, pattern.substr(0, 8));
            // Every fourth bar ends with the second half of the busy pattern, as a fill. This is
            // why patterns need all sixteen signs.
            Beat(start + bar * 8 + 4, (bar % 4 == 3 ? piece.drums.busy : pattern).substr(8));
        }
        if (plays('f'))
            for (int i = 0; i < 8; ++i)
                near.Add(Drum(piece.drums.low * (1 + 0.12f * float(i)), 0.3f), At(start + 60) + sign * 0.5f * float(i),
                    0.08f + 0.03f * float(i));
    }

    // A second layer over any harmony: drums, and the theme's first notes again and again over the root.
    void PlayHurry() {
        // An octave down, unless the piece is low already: a root of 2 becomes -10, while -12
        // stays.
        const float down = piece.root < -6 ? 0 : 12;
        for (int bar = 0; bar < 8; ++bar) {
            Beat(bar * 8, piece.drums.busy);
            for (int i = 0; i < 16; ++i) {
                const char step = "1151161511518151"[i];
                near.Add(Hold({.level = 0.5f, .attack = 0.006f, .release = 0.05f, .fade = 9, .bright = 5, .bloom = 4},
                             Note(StepOf(step)) - down, sign * 0.4f),
                    At(bar * 8) + sign * 0.5f * float(i), i % 4 ? 0.16f : 0.3f, i % 2 ? 0.5f : -0.5f);
            }
            // One call of the brass a bar, on the root, and on the fifth in every fourth bar.
            room.Add(Hold(Brass, Note(bar % 4 == 3 ? 4 : 0) - down, sign * 2), At(bar * 8), 0.2f);
        }
    }

    void Save(float loudness) {
        // Each mix gets its own echo before they are joined. The other way round, bass and drums
        // would blur in the long echo of the room.
        room.Echo(0.9f, 1.1f);
        near.Echo(0.16f, 0.5f);
        room.Add(near);
        room.SaveAt(loudness);
    }

private:
    float Note(int step) const {
        // Rounds down for negative steps too, so that the index stays within 0 to 6: step -1 is
        // the seventh note an octave lower, -7 the root an octave lower, and -8 begins the second
        // octave down.
        const int octave = step >= 0 ? step / 7 : -((6 - step) / 7);
        return piece.root + piece.scale[size_t(step - octave * 7)] + 12 * float(octave);
    }
    // Only odd signs are late. With a lilt of 0.33, sign 1 comes at 1.33 and sign 2 at 2 again, so
    // a lilt never adds up.
    float At(int place) const { return sign * (float(place) + (place % 2 ? piece.lilt : 0)); }
    int ChordAt(const Part& part, int half) const {
        // Two lookups: the part names a chord, and the piece says what it becomes. Where the
        // piece's harmony is 1734567, a 2 in the part is played as 7, which is step 6.
        return StepOf(piece.harmony[size_t(StepOf(part.harmony[size_t(half)]))]);
    }

    template <class Do>
    static void EachNote(std::string_view tune, Do&& play) {
        for (size_t i = 0; i < tune.size(); ++i) {
            if (tune[i] == '-' || tune[i] == '.') continue;
            // A note lasts through its holds, until another note, a rest or the end. "1--56-5-"
            // gives lengths 3, 1, 2 and 2.
            const size_t end = std::min(tune.find_first_not_of('-', i + 1), tune.size());
            play(int(i), int(end - i), StepOf(tune[i]));
        }
    }
    void Tune(int start, std::string_view tune, const Instrument& instrument, int up, float level, float pan,
        bool hasGraces = false) {
        EachNote(tune, [&](int i, int length, int step) {
            const float accent = i % 8 == 0 ? 1.1f : i % 2 ? 0.85f : 1;
            // Measured between two places and not by counting signs, so that a note ends where the
            // next one begins even with a lilt. The short gap lets a repeated note be heard as a
            // new one.
            room.Add(Hold(instrument, Note(step + up), At(start + i + length) - At(start + i) - 0.02f), At(start + i),
                level * accent, pan);
            // A grace note is one step higher and comes just before its note. Short notes leave no
            // room for it, and before the very first one there is no time yet.
            if (hasGraces && length > 1 && start + i > 0)
                room.Add(Hold(instrument, Note(step + up + 1), 0.04f), At(start + i) - 0.07f, level * 0.5f, pan);
        });
    }
    void Below(int start, const Part& part, int up) {  // the chord's next note under the tune
        EachNote(part.tune, [&](int i, int length, int step) {
            const int chord = ChordAt(part, i / 4);
            // Starts a third below and goes down until the distance to the chord's root is 0, 2 or
            // 4 steps, within an octave. Over chord 1, tune note 5 gets the 3 below it. Tune note
            // 1 tries the 6 and ends on the 5. The 14 keeps the remainder from being negative.
            int below = step - 2;
            while ((below - chord + 14) % 7 % 2 || (below - chord + 14) % 7 == 6) --below;
            room.Add(Hold(piece.second, Note(below + up), sign * float(length) - 0.02f), At(start + i), 0.3f, 0.4f);
        });
    }
    void Chord(int start, const Part& part, int half, std::string_view players) {
        const int chord = ChordAt(part, half), at = start + half * 4;
        // Pads are held over the whole bar if both halves have the same chord, and otherwise start
        // anew in the middle. The first half is checked first, as nothing comes before half 0.
        const bool isNew = half % 2 == 0 || chord != ChordAt(part, half - 1);
        const int halves = half % 2 == 0 && chord == ChordAt(part, half + 1) ? 2 : 1;
        for (char player : players.substr(1)) {
            if (player == 'p' && isNew) {
                for (int voice : piece.chord) {  // all in the same octave, so that each moves little
                    const int step = (chord + voice) % 7;
                    room.Add(Hold(piece.pad, Note(step > 4 ? step - 7 : step), sign * 4 * float(halves) - 0.05f),
                        At(at), 0.2f, float(voice - 2) * 0.3f);
                }
            }
            for (int i = 0; i < 4; ++i) {
                const int place = half % 2 * 4 + i;
                if (player == 's') {
                    // Up and down the chord within a bar. Tones from 3 on are the chord again an
                    // octave higher: with a triad, 4 is its third plus seven steps.
                    const int tone = std::array{0, 2, 3, 4, 3, 2, 1, 2}[size_t(place)];
                    const int step = chord % 7 + piece.chord[size_t(tone % 3)] + tone / 3 * 7;
                    room.Add(Strike(piece.strings, Note(step)), At(at + i), i ? 0.18f : 0.25f, i % 2 ? 0.5f : -0.5f);
                }
                if (player == 'r' && "x.xxx.xx"[place] == 'x')
                    for (int voice : piece.chord)
                        room.Add(Strike(piece.bells, Note((chord + voice) % 7)), At(at + i), place % 4 ? 0.13f : 0.2f,
                            0.45f);
                if (player == 'b' && piece.bass[size_t(place)] != '.') {
                    int step = chord + StepOf(piece.bass[size_t(place)]);
                    // High chords are played below the root, so that the bass stays in one
                    // register.
                    if (chord > 3) step -= 7;
                    const float note = Note(step) - 24;
                    near.Add(Strike(Low, note + 12), At(at + i), 0.2f);
                    near.Add(Hold({.level = 0.8f,
                                      .attack = 0.01f,
                                      .release = 0.08f,
                                      .fade = 1.5f,
                                      .bright = 2.5f,
                                      .bloom = 4},
                                 note + (note < -30 ? 12 : 0), sign * 0.9f),
                        At(at + i), 0.26f);
                }
            }
        }
    }
    void Beat(int place, std::string_view pattern) {
        const Drums& drums = piece.drums;
        for (int i = 0; i < int(pattern.size()); ++i) {
            // The second sixteenth of a sign comes halfway to the next sign, wherever the lilt has
            // moved that. With 0.33, four of them fall at 0, 0.665, 1.33 and 1.665 signs. This
            // holds only if the pattern starts at an even place.
            const float at =
                At(place + i / 2) + (i % 2 ? sign * 0.5f * (1 + (i % 4 == 1 ? piece.lilt : -piece.lilt)) : 0);
            const float force = 1 + 0.15f * Chance();
            switch (pattern[size_t(i)]) {
                case '@':
                    near.Add(Strike({.level = 0.25f, .seconds = 3, .bright = 0.85f, .partials = Gong}, -14), at, 0.5f);
                    [[fallthrough]];
                case 'O':
                    near.Add(Drum(drums.low, drums.ring), at, 0.36f * force);
                    break;
                case 'o':
                    near.Add(Drum(drums.high, drums.ring * 0.6f), at, 0.24f * force, 0.3f);
                    break;
                case 'X':
                    near.Add(Rattle(0.2f), at, 0.15f * force, 0.35f);
                    break;
                case 'x':
                    near.Add(Rattle(0.07f), at, 0.1f * force, -0.35f);
                    break;
                case 'c':
                    near.Add(Strike({.level = 0.5f, .seconds = 0.12f, .bright = 0.5f, .partials = Rosewood}, 24), at,
                        0.25f * force, -0.2f);
                    break;
                default:
                    break;
            }
        }
    }

    const Piece& piece;
    float sign;  // seconds, a whole number of samples: layers that start together stay together
    Mix room, near;
};

}  // namespace

static const std::vector<Piece>& Pieces() {
    constexpr std::array<float, 7> Bright{0, 2, 4, 5, 7, 9, 11}, Roman{0, 2, 4, 5, 7, 9, 10},
        Dark{0, 2, 3, 5, 7, 8, 10};
    // Five notes only: the third is played as a fourth.
    constexpr std::array<float, 7> Japan{0, 1, 5, 5, 7, 8, 10}, Korea{0, 2, 5, 5, 7, 9, 10};
    constexpr std::array Triad{0, 2, 4}, Open{0, 4, 4};
    // Built once and kept, so a band may refer to its pieces. The first and the last are also
    // picked by position, for the jingle and the victory: new ones belong in between.
    static const std::vector<Piece> pieces{
        {"menu", 5, 104, 0.12f, Bright, "1234567", Triad, Flute, Reed, Strings, Harp, Marimba, "1..51.5.",
            {70, 150, 0.3f, "O..x..x.o..x..x.", "O.xxo.x.O.xxo.xX", "O.xxo.x.O.ooo.oX"}, false,
            {"Asbd", "Amsbpd", "AMasbprd", "BmspbrDf", "Asbmt+rDp", "CMapsbd", "AmvtasbprDf"}},
        {"ruin", 2, 126, 0, Roman, "1254567", Triad, Brass, Reed, Strings, Lute, Harp, "1.15.185",
            {58, 98, 0.3f, "O..o..O.O..oo...", "O.xoX.O.O.xoo.oX", "O.ooOoo.O.ooOooo"}, true,
            {"AbrDf", "AmbprD", "AmatbpsDf", "BM+psd", "CmbprsD", "CM+tasf", "AmvtabprsDf"}},
        {"shrine", -3, 112, 0, Japan, "1244247", Open, Flute, Reed, Choir, Zither, Zither, "1...1.5.",
            {52, 110, 0.55f, "O.....o.c.....c.", "O..o..O.c.oo..oo", "OoooO.ooOoooOocc"}, true,
            {"Asd", "Am+vpsd", "AM+aspbDf", "Bm+psbd", "CM+asbrDf", "Am+vtasbpD", "Bspd"}},
        {"fang", -12, 96, 0, Dark, "1734567", Triad, Horn, Brass, Choir, Low, Chimes, "1.....1.",
            {44, 66, 0.6f, "O.........O.....", "O.....o.O..o....", "O.oOo.oOO.oOo.oo"}, true,
            {"Apd", "Ampdb", "CmapbDf", "AM+tpbD", "BmpdbrD"}},
        {"lake", -5, 92, 0.33f, Korea, "4254527", Triad, Flute, Reed, Strings, Zither, Harp, "1...5.1.",
            {64, 170, 0.4f, "O.....o...o.o...", "@...o.o.O...o.oo", "O.o.ooo.O.o.oooo"}, true,
            {"Asd", "Am+vpsd", "AM+apsbd", "Bm+psbDf", "Am+vtapsbD"}},
        {"results", 2, 108, 0, Bright, "1234567", Triad, Brass, Horn, Strings, Harp, Chimes, "1.5.1.5.",
            {62, 190, 0.35f, "O...o.o.O...o.oo", "O.xxo.xoO.xxooxX", "O.xxo.xoO.oooooX"}, false,
            {"AmtprbDf", "AMpsb", "Bmpsbd", "AmvtapsbrDf", "CMas", "AmtapsbrD"}}};
    return pieces;
}

void MakeMusic(const std::filesystem::path& folder) {
    for (const Piece& piece : Pieces()) {
        const std::string name(piece.name);
        // Each part gets eight bars, or 64 signs. Seven parts at a tempo of 104 last about 129
        // seconds.
        Band band(piece, folder / name, int(piece.form.size()) * 8);
        for (size_t i = 0; i < piece.form.size(); ++i) band.PlayPart(int(i) * 64, piece.form[i]);
        band.Save(-16);
        if (!piece.isFight) continue;
        // As long as one part and with the same length of a sign, so that it fits under any part
        // when repeated.
        Band hurry(piece, folder / (name + "_hurry"), 8);
        hurry.PlayHurry();
        hurry.Save(-20);
    }
    // The fanfare fills two of the four bars, and the rest is left for it to ring out.
    Band victory(Pieces().back(), folder / "victory", 4);
    victory.PlayPart(0, "Fmtpbd");
    victory.Save(-15);
    Piece start = Pieces().front();  // while the game loads
    // Set before the band is made, as that works out the length of a sign just once.
    start.tempo = 132;
    Band jingle(start, folder / "jingle", 3);
    jingle.PlayPart(0, "OMtpsb");
    jingle.Save(-17);
}

}  // namespace vorlan::art::sound
