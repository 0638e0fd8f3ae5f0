#include "services/accounts/Secrets.h"

#include "services/accounts/Error.h"

#include <sodium.h>

#include <atomic>
#include <new>
#include <semaphore>

namespace vorlan::accounts {

static std::string ToHex(const uint8_t* bytes, size_t size) {
    std::string text(2 * size + 1, '\0');
    sodium_bin2hex(text.data(), text.size(), bytes, size);
    text.pop_back();
    return text;
}

namespace {

class Turn {
public:
    Turn() {
        if (++waiting > MostWaiting) {
            --waiting;
            throw Error{ErrorCode::TooManyCalls, "Too many log in at once"};
        }
        free.acquire();
    }
    ~Turn() {
        free.release();
        --waiting;
    }

private:
    static constexpr int MostWaiting = 8;
    static inline std::atomic<int> waiting = 0;
    static inline std::counting_semaphore<2> free{2};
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

std::string HashPassword(const std::string& password) {
    const Turn turn;
    char hash[crypto_pwhash_STRBYTES];
    if (crypto_pwhash_str(hash, password.data(), password.size(), crypto_pwhash_OPSLIMIT_INTERACTIVE,
            crypto_pwhash_MEMLIMIT_INTERACTIVE) != 0)
        throw std::bad_alloc();
    return hash;
}

bool IsPassword(const std::string& password, const std::string& hash) {
    const Turn turn;
    return crypto_pwhash_str_verify(hash.c_str(), password.data(), password.size()) == 0;
}

}  // namespace vorlan::accounts
