/*
 * Keeps a recorded match in one file and makes it ready to be watched again. The file holds a
 * mark, a seal with length and checksum, and a body in which assets and replay lie compressed.
 * LoadMatch goes the same way back: it checks the seal, unpacks, puts the file's assets into
 * EngineDB and plays the whole match once unseen. Only if that yields the recorded checksums does
 * the caller get parameters; otherwise he gets an exception.
 */
#include "match/flow/RecordedMatch.h"

#include "app/EngineDB.h"
#include "base/Files.h"
#include "sim/content/ContentChecks.h"
#include "sim/content/SystemSetup.h"
#include "sim/frame/Frame.h"
#include "sim/kernel/AssetPack.h"
#include "sim/kernel/Crc64.h"

#include <zlib.h>

#include <algorithm>
#include <stdexcept>

namespace vorlan {
namespace {

// Kind is the Mark without its number, which tells two refusals apart: a file that begins with
// "Vorlan match 2" is of another version, one that begins otherwise is no match.
constexpr std::string_view Kind = "Vorlan match ", Mark = "Vorlan match 1\n";
constexpr const char *NoMatch = "it is no recorded match", *OtherVersion = "it comes from another version of the game";
constexpr size_t MostUnpacked = 256 << 20;  // of what is packed: some hours

// Follows the mark, and what it tells of follows it.
struct Seal {
    // Counts the bytes of the body alone. These two fields of eight bytes make up the 16 in
    // HeadSize, which has to grow with them.
    uint64_t Length = 0;
    uint64_t Checksum = 0;
};
VORLAN_DESCRIBE(Seal, (), (Length, Checksum))
constexpr size_t HeadSize = Mark.size() + 16;

struct PackedMatch {
    int32_t Size = 0;  // unpacked
    std::vector<uint8_t> Data;
};
VORLAN_DESCRIBE(PackedMatch, (), (Size, Data))

struct RecordedMatch {
    // The assets that were loaded at saving, so that the match is replayed with the values it was
    // saved with.
    std::vector<uint8_t> Assets;
    sim::SimReplay Replay;
};
VORLAN_DESCRIBE(RecordedMatch, (), (Assets, Replay))

}  // namespace

bool SaveMatch(const std::filesystem::path& file, const sim::SimReplay& match) {
    const std::vector<uint8_t> content = sim::ToBytes(RecordedMatch{sim::WriteLoadedAssets(), match});
    // Room for the worst case. compress then writes the real length into size, and the surplus is
    // cut off below.
    uLongf size = compressBound(content.size());
    PackedMatch packed{int32_t(content.size()), std::vector<uint8_t>(size)};
    if (content.size() > MostUnpacked || compress(packed.Data.data(), &size, content.data(), content.size()) != Z_OK)
        return false;
    packed.Data.resize(size);
    const std::vector<uint8_t> body = sim::ToBytes(packed);
    // Taken of the packed body, so damage shows before anything is unpacked.
    const std::vector<uint8_t> seal = sim::ToBytes(Seal{body.size(), sim::Crc64(body)});
    std::vector<uint8_t> bytes(Mark.begin(), Mark.end());
    bytes.insert(bytes.end(), seal.begin(), seal.end());
    bytes.insert(bytes.end(), body.begin(), body.end());
    return WriteFile(file, bytes);
}

// What is wrong with the file as a whole; nothing when it is as it was written.
static std::string FindDamage(std::span<const uint8_t> bytes) {
    const size_t known = std::min(Mark.size(), bytes.size());
    const std::string_view start(reinterpret_cast<const char*>(bytes.data()), known);
    if (start.empty() || !Mark.starts_with(start)) return start.starts_with(Kind) ? OtherVersion : NoMatch;
    Seal seal;
    // A file that ends within the mark passes the test above and fails here, as no seal can be
    // read. That comes first, so the subtraction is reached only when the head is complete and
    // can't wrap around.
    if (!sim::FromBytes(bytes.subspan(known), seal) || bytes.size() - HeadSize < seal.Length) return "it is cut off";
    const std::span<const uint8_t> body = bytes.subspan(HeadSize);
    return body.size() == seal.Length && sim::Crc64(body) == seal.Checksum ? "" : "it was changed";
}

static RecordedMatch Unpack(std::span<const uint8_t> body) {
    PackedMatch packed;
    RecordedMatch match;
    // Size comes from the file and decides how much memory is reserved below, so its limits are
    // tested first.
    if (!sim::FromBytes(body, packed) || packed.Size < 0 || size_t(packed.Size) > MostUnpacked)
        throw std::runtime_error("the packed match makes no sense");
    uLongf size = uLongf(packed.Size);
    std::vector<uint8_t> content(size);
    if (uncompress(content.data(), &size, packed.Data.data(), packed.Data.size()) != Z_OK ||
        !sim::FromBytes(std::span(content).first(size), match))
        throw std::runtime_error("the match makes no sense");
    return match;
}

// Somebody may have made the file by hand, so its values have to pass what those of authors do.
static bool TakeAssets(std::span<const uint8_t> pack) {
    EngineDB::AssetList assets = sim::ReadAssetPack(pack);
    const bool isSound = std::ranges::all_of(assets, [](const auto& asset) { return sim::FindFault(*asset).empty(); });
    // One faulty asset keeps the whole pack out. FindFaults then looks at the database with the
    // pack in it, so a false from there comes after the change.
    if (isSound) EngineDB::RemapDatabase(std::move(assets));
    return isSound && sim::FindFaults().empty();
}

// Whether this game comes to the same checksums. That takes a moment, and then nobody watches what has never happened.
static bool TurnsOutTheSame(const SimStartParameters& parameters) {
    const auto context = sim::SystemSetup::CreateFrameContext(parameters.RuntimeConfig, parameters.SessionConfig);
    sim::SimGameSetup setup;
    setup.Mode = parameters.Mode;
    setup.Session = parameters.SessionConfig;
    setup.NewFrame = [context] { return std::make_unique<sim::Frame>(context); };
    setup.RecordsChecksums = true;
    setup.LocalSeats = {};
    setup.Replay = parameters.Replay.get();
    sim::SimGame game(std::move(setup));
    while (!game.HasEnded()) game.Update(1);
    // Ticks and checksums must agree pair by pair, and a recording with more or fewer of them
    // fails too.
    return std::ranges::equal(game.Recording().Checksums, parameters.Replay->Checksums,
        [](const auto& one, const auto& other) { return one.Tick == other.Tick && one.Checksum == other.Checksum; });
}

static std::string SceneOf(const sim::RuntimeConfig& config) {
    const auto* map = sim::SimAssetDB::Find<sim::SimMapAsset>(config.Map.Guid);
    return map ? map->Scene : "";
}

static SimStartParameters Prepare(RecordedMatch match) {
    auto config = sim::RuntimeConfig::FromByteArray(match.Replay.RuntimeConfig);
    const std::string scene = config ? SceneOf(*config) : "";  // as this game has it: a file can't open others
    // The order matters: the scene is read from the game's own assets, then the pack is taken, and
    // the same map must still name that scene. An empty one ends it before the database is
    // touched.
    if (scene.empty() || !TakeAssets(match.Assets) || SceneOf(*config) != scene)
        throw std::runtime_error("the match needs what isn't there");
    SimStartParameters parameters;
    parameters.RuntimeConfig = std::move(*config);
    parameters.SessionConfig = match.Replay.Session;
    parameters.Mode = sim::SimGameMode::Replay;
    parameters.LocalSeats = {};
    // Moved only now, after the config and the session have been read from it.
    parameters.Replay = std::make_shared<const sim::SimReplay>(std::move(match.Replay));
    if (!TurnsOutTheSame(parameters)) throw std::runtime_error("the match turns out differently");
    return parameters;
}

SimStartParameters LoadMatch(const std::filesystem::path& file) {
    const auto refusal = [&](const std::string& reason) {
        return std::runtime_error(file.string() + " can't be watched: " + reason + ".");
    };
    std::error_code error;
    const uintmax_t size = std::filesystem::file_size(file, error);
    // Asked before reading, at 512 MiB. If the size can't be found out, the reading below decides.
    if (!error && size > 2 * MostUnpacked) throw refusal(NoMatch);  // memory may not have room for it
    const auto bytes = ReadBinaryFile(file);
    if (!bytes) throw refusal("there is no such file");
    const std::string damage = FindDamage(*bytes);
    if (!damage.empty()) throw refusal(damage);
    EngineDB::Init();
    try {
        return Prepare(Unpack(std::span(*bytes).subspan(HeadSize)));
    } catch (const std::exception&) {
        // The file's assets may be in the database by now, so it is set up again before the
        // refusal. Whatever went wrong while preparing, the player reads the same reason.
        EngineDB::Init(true);
        throw refusal(OtherVersion);
    }
}

}  // namespace vorlan
