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

namespace vorlan::accounts {

static std::string ToHex(const uint8_t* bytes, size_t size) {
    std::string text(2 * size + 1, '\0');
    sodium_bin2hex(text.data(), text.size(), bytes, size);
    text.pop_back();
    return text;
}

namespace {

// Of each address one password is hashed at a time, and none may take more than half of the places that others leave, so
// that nobody keeps the others out.
class Turn {
public:
    explicit Turn(const std::string& address) : address(address) {
        std::unique_lock lock(mutex);
        const int own = ofAddress.contains(address) ? ofAddress[address] : 0, left = MostWaiting - (waiting - own);
        if (waiting >= MostWaiting || own >= std::max(1, left / 2))
            throw Error{ErrorCode::TooManyCalls, "Too many log in at once"};
        ++waiting;
        ++ofAddress[address];
        freed.wait(lock, [&] { return hashing.size() < MostHashing && !hashing.contains(address); });
        hashing.insert(address);
    }
    ~Turn() {
        {
            std::lock_guard lock(mutex);
            hashing.erase(address);
            --waiting;
            if (--ofAddress[address] == 0) ofAddress.erase(address);
        }
        freed.notify_all();
    }

private:
    static constexpr int MostWaiting = 8;
    static constexpr size_t MostHashing = 2;
    static inline std::mutex mutex;
    static inline std::condition_variable freed;
    static inline int waiting = 0;
    static inline std::map<std::string, int> ofAddress;
    static inline std::set<std::string> hashing;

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
