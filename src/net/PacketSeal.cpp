/*
 * Encrypts and authenticates messages with ChaCha20-Poly1305. A packet is the message's number in
 * 4 bytes, then the sealed bytes. `Close` numbers and seals; `Open` at the other end unseals, and
 * then has `Seen::Take` judge the number. Both ends need the same key and challenge, and opposite
 * `End`s.
 */
#include "net/PacketSeal.h"

#include <sodium.h>

#include <algorithm>
#include <stdexcept>

namespace vorlan {

constexpr size_t NumberBytes = 4;
constexpr size_t SealBytes = crypto_aead_chacha20poly1305_ietf_ABYTES;
using Nonce = std::array<uint8_t, crypto_aead_chacha20poly1305_ietf_NPUBBYTES>;

// A nonce must not repeat under one key. With the channel in front, each channel can count for
// itself. The lowest byte comes first: 258 becomes 2, 1, 0, 0.
static Nonce NonceOf(Channel channel, uint32_t number) {
    Nonce nonce{uint8_t(channel)};
    for (size_t i = 0; i < NumberBytes; ++i) nonce[i + 1] = uint8_t(number >> (8 * i));
    return nonce;
}

static std::array<uint8_t, 32> KeyFor(PacketSeal::End sender, const ConnectionKey& key, const Challenge& challenge) {
    std::array<uint8_t, 33> text{};
    std::ranges::copy(challenge, text.begin());
    // Gives each direction its own key. Otherwise both ends would use the same nonces under the
    // same key.
    text.back() = uint8_t(sender);
    std::array<uint8_t, 32> derived;
    crypto_generichash(derived.data(), derived.size(), text.data(), text.size(), key.data(), key.size());
    return derived;
}

PacketSeal::PacketSeal(const ConnectionKey& key, const Challenge& challenge, End end)
    : sendKey(KeyFor(end, key, challenge)),
      receiveKey(KeyFor(end == End::Client ? End::Server : End::Client, key, challenge)) {}

Challenge PacketSeal::NewChallenge() {
    // May be called again and again; it's negative only on failure.
    if (sodium_init() < 0) throw std::runtime_error("There are no random numbers.");
    Challenge challenge;
    randombytes_buf(challenge.data(), challenge.size());
    return challenge;
}

std::vector<uint8_t> PacketSeal::Close(const GameMessage& message) {
    const uint32_t number = ++sent[size_t(message.channel)];
    const Nonce nonce = NonceOf(message.channel, number);
    std::vector<uint8_t> packet(NumberBytes + message.bytes.size() + SealBytes);
    // The number travels in the open, the channel not at all: `Open` is told it, and with a wrong
    // one the nonce doesn't fit.
    std::copy_n(nonce.begin() + 1, NumberBytes, packet.begin());
    crypto_aead_chacha20poly1305_ietf_encrypt(packet.data() + NumberBytes, nullptr, message.bytes.data(),
        message.bytes.size(), nullptr, 0, nullptr, nonce.data(), sendKey.data());
    return packet;
}

std::optional<std::vector<uint8_t>> PacketSeal::Open(Channel channel, std::span<const uint8_t> packet) {
    // Keeps the subtraction below from wrapping. An empty message makes exactly this size.
    if (packet.size() < NumberBytes + SealBytes) return std::nullopt;
    uint32_t number = 0;
    for (size_t i = 0; i < NumberBytes; ++i) number |= uint32_t(packet[i]) << (8 * i);
    const Nonce nonce = NonceOf(channel, number);
    const std::span<const uint8_t> sealed = packet.subspan(NumberBytes);
    std::vector<uint8_t> bytes(sealed.size() - SealBytes);
    const int result = crypto_aead_chacha20poly1305_ietf_decrypt(
        bytes.data(), nullptr, nullptr, sealed.data(), sealed.size(), nullptr, 0, nonce.data(), receiveKey.data());
    // The number counts only after decryption has succeeded. Otherwise a forged one could push
    // `Newest` ahead and shut out real packets.
    if (result != 0 || !seen[size_t(channel)].Take(number, channel == Channel::Ordered)) return std::nullopt;
    return bytes;
}

bool PacketSeal::Seen::Take(uint32_t number, bool inOrder) {
    if (inOrder) return number == Newest + 1 && ++Newest;
    // Bit 0 of `Before` stands for `Newest - 1`, bit 1 for the one before. When 13 follows 10, the
    // bits move up by 3 and bit 2 is set for 10.
    if (number > Newest) {
        const uint32_t step = number - Newest;
        Before = step >= 64 ? 0 : (Before << step) | (uint64_t(1) << (step - 1));
        Newest = number;
        return true;
    }
    const uint32_t age = Newest - number;
    // It's the newest once more, or too old for the 64 bits to tell.
    if (age == 0 || age > 64) return false;
    const uint64_t bit = uint64_t(1) << (age - 1);
    return !(Before & bit) && (Before |= bit);
}

}  // namespace vorlan
