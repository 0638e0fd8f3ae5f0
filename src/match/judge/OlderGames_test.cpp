// What games and servers say to each other, as older_games.txt keeps it.

#include "base/Files.h"
#include "services/VariantMessage.h"
#include "services/chat/ChatMessages.h"
#include "services/rooms/RoomMessages.h"
#include "services/rooms/SnapshotChunk.h"
#include "sim/frame/RuntimeConfig.h"
#include "sim/kernel/SimRelayMessages.h"

#include <gtest/gtest.h>
#include <boost/algorithm/hex.hpp>
#include <boost/type_index.hpp>

#include <cstring>
#include <map>
#include <numeric>
#include <sstream>

using namespace vorlan;

namespace {

using Bytes = std::vector<uint8_t>;

// One kind of message: its key in older_games.txt, its bytes as they are written now, and a check
// whether given bytes can still be read.
struct Message {
    std::string Name;
    Bytes Today;
    std::function<bool(const Bytes&)> IsUnderstood;
};

// Each text is the name of its field, and each number is made from it, so that no two change places unnoticed.
template <class T>
void Fill(T& value, std::string_view name = "") {
    // The letters' codes are added up and the last two digits kept: "Tick" gives 84 + 105 + 99 +
    // 107 = 395, hence 95. Below 100, the number fits even into a single byte.
    const int number = std::accumulate(name.begin(), name.end(), 0) % 100;
    // The order of the cases matters: Bytes would also pass as a list with emplace_back, and so
    // comes before it. Other lists get one element, filled under the list's own name, and records
    // are filled field by field.
    if constexpr (std::is_base_of_v<std::string, T>) value = std::string(name);
    else if constexpr (std::is_same_v<T, Bytes>) value.assign(name.begin(), name.end());
    else if constexpr (std::is_same_v<T, PropertyTable>)
        value = {{"a", {}}, {"b", 1}, {"c", int64_t(2)}, {"d", 3.5}, {"e", true}, {"f", "four"}};
    else if constexpr (requires { value.emplace_back(); }) Fill(value.emplace_back(), name);
    else if constexpr (DescribedRecord<T>)
        ForEachField(value, [](std::string_view field, auto& inner) { Fill(inner, field); });
    else if constexpr (std::is_same_v<T, bool>) value = number % 2 == 0;
    else value = T(number);
}

// The name without its leading namespace is the key in older_games.txt. Renaming a record
// therefore parts it from its older versions.
template <class Record>
std::string NameOf(const Record&) {
    return boost::typeindex::type_id<Record>().pretty_name().substr(std::strlen("vorlan::"));
}

// For a record that is sent by itself and not as one of a variant. Understanding means that
// reading succeeds; the values aren't compared.
template <class Record>
Message Alone(const Record& record) {
    const auto isUnderstood = [](const Bytes& bytes) {
        Record read;
        return sim::FromBytes(bytes, read);
    };
    return {NameOf(record), sim::ToBytes(record), isUnderstood};
}

template <class Record>
Message Alone() {
    Record record;
    Fill(record);
    return Alone(record);
}

// Adds a message for each alternative of the variant. It is written and read as the whole variant,
// not as the bare record, so that the way to tell the alternatives apart is kept as well.
template <class Variant>
void AddEach(std::vector<Message>& messages) {
    const auto isUnderstood = [](const Bytes& bytes) { return ReadMessage<Variant>(bytes).has_value(); };
    for (Variant& message : OneOfEach<Variant>()) {
        std::visit([](auto& record) { Fill(record); }, message);
        const std::string name = std::visit([](const auto& record) { return NameOf(record); }, message);
        messages.push_back({name, WriteMessage(message), isUnderstood});
    }
}

std::vector<Message> AllMessages() {
    const sim::Input input{.Directional = {1, -2}, .Jump = true, .Defend = true, .Grab = true};
    // ReadInput gives no sign of failure, so the input is written again and must yield the same
    // bytes.
    const auto isInput = [](const Bytes& bytes) { return sim::WriteInput(sim::ReadInput(bytes)) == bytes; };
    // From here the numbers run from 1 in the seat to 20 in the relay message without repeating,
    // so that two fields that change places change the bytes.
    const sim::SimSeatInput seat{sim::SimInputFlags::Repeatable, {1, 2}, {3, 4}};
    const sim::SimClientMessage client{.SentTime = 5,
        .ReceivedTick = 6,
        .FirstTick = 7,
        .Inputs = {seat},
        .PayloadNumber = 8,
        .Payload = seat,
        .Checksum = {9, 10},
        .IsPaused = true};
    const sim::SimRelayMessage relay{.SentTime = 11,
        .ArrivedTime = 12,
        .PayloadNumber = 13,
        .DumpTick = 14,
        .OldestTick = 15,
        .Agreed = {16, 17},
        .MayPause = true,
        .Closed = {{{18, {seat}}}},
        .Packs = {{{19, 20}}}};
    std::vector<Message> all{{NameOf(input), sim::WriteInput(input), isInput}, Alone(client), Alone(relay),
        Alone<sim::RuntimeConfig>(), Alone<sim::RuntimePlayer>(), Alone<SnapshotChunk>()};
    AddEach<RoomRequest>(all);
    AddEach<RoomNotice>(all);
    AddEach<chat::Request>(all);
    AddEach<chat::Notice>(all);
    return all;
}

// Each line holds a name, a space and the bytes in hex, so "Name 0aff" adds the bytes 10 and 255
// to the versions of "Name". Lines of one name keep their order, the newest last. Empty lines and
// those with # are skipped, and a file that can't be read throws.
std::map<std::string, std::vector<Bytes>> ReadVersions() {
    std::map<std::string, std::vector<Bytes>> versions;
    std::istringstream lines(ReadTextFile(VORLAN_OLDER_GAMES).value());
    for (std::string line; std::getline(lines, line);) {
        const size_t end = line.find(' ');
        if (line.empty() || line[0] == '#') continue;
        boost::algorithm::unhex(line.substr(end + 1), std::back_inserter(versions[line.substr(0, end)].emplace_back()));
    }
    return versions;
}

// The last byte of the older message may have had free bits.
bool Continues(const Bytes& message, const Bytes& older) {
    // A message may only grow at its end: the bytes before the older one's last must be equal, and
    // in that last byte no set bit may be lost. An older 5 may become 13, which still has the bits
    // 4 and 1, but not 9, which lacks the 4. The older message must have at least one byte.
    const size_t whole = older.size() - 1;
    return message.size() > whole && std::equal(older.begin(), older.end() - 1, message.begin()) &&
           (message[whole] & older[whole]) == older[whole];
}

TEST(OlderGames, AreUnderstoodAndUnderstand) {
    std::map<std::string, std::vector<Bytes>> versions = ReadVersions();
    for (const Message& message : AllMessages()) {
        // The versions are copied because their entry is erased next. What remains after the loop
        // has no message today, and a name may come up only once, as it would find nothing the
        // second time.
        const std::vector<Bytes> said = versions[message.Name];
        versions.erase(message.Name);
        std::string today = message.Name + " ";
        boost::algorithm::hex_lower(message.Today, std::back_inserter(today));
        // Today's bytes must be the last version kept. When a format grows, the printed line is
        // added below the older ones, which stay so that they are still checked.
        EXPECT_TRUE(!said.empty() && said.back() == message.Today) << "New, and to be added:\n" << today;
        for (const Bytes& older : said) {
            EXPECT_TRUE(message.IsUnderstood(older)) << "Older games aren't understood: " << message.Name;
            EXPECT_TRUE(Continues(message.Today, older)) << "Older games don't understand: " << message.Name;
        }
    }
    for (const auto& [name, said] : versions) ADD_FAILURE() << "Only older games know " << name;
}

}  // namespace
