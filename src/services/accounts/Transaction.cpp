/*
 * Draws evenly spread random numbers from libsodium.
 */
#include "services/accounts/Transaction.h"

#include <sodium.h>

namespace vorlan::accounts {

int32_t DrawNumber(int32_t from, int32_t to) { return from + int32_t(randombytes_uniform(uint32_t(to - from) + 1)); }

// A float holds 24 bits exactly, so 0 never hits and 1 always does.
bool DrawChance(float chance) { return float(randombytes_uniform(1 << 24)) < chance * float(1 << 24); }

}  // namespace vorlan::accounts
