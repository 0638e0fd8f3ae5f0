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
#include <vector>

namespace vorlan::accounts {

static std::string ToHex(const uint8_t* bytes, size_t size) {
    std::string text(2 * size + 1, '\0');
    sodium_bin2hex(text.data(), text.size(), bytes, size);
    text.pop_back();
    return text;
}

namespace {

// Of each address one password is hashed at a time, and whoever has waited for longest since his last one goes first. None
// may take more than half of the places that others leave. So nobody keeps the others out.
class Turn {
public:
    explicit Turn(const std::string& itsAddress) : address(itsAddress) {
        std::unique_lock lock(mutex);
        const int own = count.contains(address) ? count[address] : 0, left = MostAtOnce - (all - own);
        if (all >= MostAtOnce || own >= std::max(1, left / 2))
            throw Error{ErrorCode::TooManyCalls, "Too many log in at once"};
        ++all;
        ++count[address];
        queue.push_back(this);
        freed.wait(lock, [this] { return hashing.size() < MostHashing && Next() == this; });
        std::erase(queue, this);
        hashing.insert(address);
        freed.notify_all();
    }
    ~Turn() {
        {
            std::lock_guard lock(mutex);
            hashing.erase(address);
            --all;
            served[address] = ++lastServed;
            if (--count[address] == 0) count.erase(address), served.erase(address);
        }
        freed.notify_all();
    }

private:
    static const Turn* Next() {
        const Turn* next = nullptr;
        for (const Turn* turn : queue)
            if (!hashing.contains(turn->address) && (!next || served[turn->address] < served[next->address]))
                next = turn;
        return next;
    }

    static constexpr int MostAtOnce = 8;
    static constexpr size_t MostHashing = 2;
    static inline std::mutex mutex;
    static inline std::condition_variable freed;
    static inline int all = 0;
    static inline std::map<std::string, int> count;  // of them by address
    static inline std::vector<const Turn*> queue;    // in the order of their arrival
    static inline std::set<std::string> hashing;
    static inline std::map<std::string, int64_t> served;  // of those with more than one here, when they were last
    static inline int64_t lastServed = 0;

    const std::string address;
};

}  // namespace

std::string RandomText() {
    uint8_t bytes[16];
    randombytes_buf(bytes, sizeof bytes);
    return ToHex(bytes, sizeof bytes);
}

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
    if (crypto_pwhash_str(hash, password.data(), password.size(), operations, memory) != 0) throw std::bad_alloc();
    return hash;
}

bool IsPassword(const std::string& password, const std::string& hash, const std::string& address) {
    const Turn turn(address);
    return crypto_pwhash_str_verify(hash.c_str(), password.data(), password.size()) == 0;
}

}  // namespace vorlan::accounts
