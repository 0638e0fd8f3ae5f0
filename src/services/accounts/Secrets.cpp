/*
 * Makes random texts, hashes random secrets quickly and passwords slowly. HashPassword and
 * IsPassword each hold a Turn while they work: its constructor waits in a queue shared by all
 * threads, and its destructor lets the next one in. One mutex guards all that turns share.
 */
#include "services/accounts/Secrets.h"

#include "services/accounts/Error.h"

#include <sodium.h>

#include <algorithm>
#include <atomic>
#include <condition_variable>
#include <map>
#include <mutex>
#include <new>
#include <set>
#include <tuple>
#include <vector>

namespace vorlan::accounts {

static std::string ToHex(const uint8_t* bytes, size_t size) {
    // One character more than the digits, for the zero that sodium_bin2hex writes at the end and
    // pop_back removes.
    std::string text(2 * size + 1, '\0');
    sodium_bin2hex(text.data(), text.size(), bytes, size);
    text.pop_back();
    return text;
}

namespace {

// Of each address one password is hashed at a time, and whoever was served longest ago goes first. When too many wait, the
// last of them has to come again. So nobody keeps others out, not even from many addresses.
class Turn {
public:
    explicit Turn(const std::string& itsAddress) : address(itsAddress) {
        std::unique_lock lock(mutex);
        arrival = ++lastArrival;
        queue.push_back(this);
        Sort();
        // The last by rank has to go, which may be one that came earlier than this one.
        if (queue.size() > MostWaiting) {
            queue.back()->isSentAway = true;
            queue.pop_back();
        }
        changed.notify_all();
        changed.wait(lock, [this] { return isSentAway || IsNext(); });
        // It has left the queue already and never entered `hashing`, so it doesn't matter that no
        // destructor runs after this.
        if (isSentAway) throw Error{ErrorCode::TooManyCalls, "Too many log in at once"};
        queue.erase(queue.begin());
        hashing.insert(address);
        served[address] = ++lastServed;
        // Keeps the map small. A forgotten address counts as 0, as if it had never been served.
        std::erase_if(served, [](const auto& each) { return each.second <= lastServed - TurnsRemembered; });
        Sort();
        // There may be room for a second one, which is at the front only now.
        changed.notify_all();
    }
    ~Turn() {
        const std::lock_guard lock(mutex);
        hashing.erase(address);
        Sort();
        changed.notify_all();
    }

private:
    bool IsNext() const { return queue.front() == this && hashing.size() < MostHashing && !hashing.contains(address); }
    // Nobody's second password goes before somebody else's first.
    static void Sort() {
        std::map<std::string, int> places;
        for (const std::string& each : hashing) ++places[each];
        // If A is hashing while A and B wait, B gets place 0 and A place 1, so B goes first.
        for (Turn* turn : queue) turn->rank = {places[turn->address]++, served[turn->address], turn->arrival};
        std::ranges::sort(queue, {}, &Turn::rank);
    }

    static constexpr size_t MostHashing = 2, MostWaiting = 6;
    static constexpr int64_t TurnsRemembered = 32;
    static inline std::mutex mutex;
    static inline std::condition_variable changed;
    static inline std::vector<Turn*> queue;  // in their order
    static inline std::set<std::string> hashing;
    static inline std::map<std::string, int64_t> served;  // the newest turns, by address
    static inline int64_t lastServed = 0, lastArrival = 0;

    const std::string address;
    int64_t arrival = 0;
    std::tuple<int, int64_t, int64_t> rank;
    bool isSentAway = false;
};

}  // namespace

std::string RandomText() {
    uint8_t bytes[16];
    randombytes_buf(bytes, sizeof bytes);
    return ToHex(bytes, sizeof bytes);
}

// Without salt, so the same secret gives the same text and can be looked up by it.
std::string HashOf(std::string_view secret) {
    uint8_t hash[crypto_generichash_BYTES];
    crypto_generichash(hash, sizeof hash, reinterpret_cast<const uint8_t*>(secret.data()), secret.size(), nullptr, 0);
    return ToHex(hash, sizeof hash);
}

static std::atomic<bool> hashesQuickly = false;

void HashPasswordsQuickly() { hashesQuickly = true; }

std::string HashPassword(const std::string& password, const std::string& address) {
    const Turn turn(address);
    char hash[crypto_pwhash_STRBYTES];
    const auto operations = hashesQuickly ? crypto_pwhash_OPSLIMIT_MIN : crypto_pwhash_OPSLIMIT_INTERACTIVE;
    const size_t memory = hashesQuickly ? crypto_pwhash_MEMLIMIT_MIN : crypto_pwhash_MEMLIMIT_INTERACTIVE;
    // The text holds its own salt and limits, so IsPassword can check hashes of either speed. It
    // fails when memory is short.
    if (crypto_pwhash_str(hash, password.data(), password.size(), operations, memory) != 0) throw std::bad_alloc();
    return hash;
}

bool IsPassword(const std::string& password, const std::string& hash, const std::string& address) {
    const Turn turn(address);
    return crypto_pwhash_str_verify(hash.c_str(), password.data(), password.size()) == 0;
}

}  // namespace vorlan::accounts
