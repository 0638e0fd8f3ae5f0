/*
 * Packs values of up to 64 bits at a running bit position and unpacks them again. Writer and
 * reader must make the same calls with the same widths in the same order, as nothing marks where a
 * value ends. Both move eight bytes at once and treat a ninth apart. After a failed read later
 * ones give zeros, so a caller may check once at the end.
 */
#include "sim/kernel/SimBitStream.h"

#include <algorithm>
#include <bit>
#include <cstring>

namespace vorlan::sim {

static_assert(std::endian::native == std::endian::little, "the stream moves whole words of memory");

namespace {

// A value of up to 64 bits that starts within a byte may touch nine of them.
constexpr size_t Slack = 16;

}  // namespace

static constexpr uint64_t LowBits(int bits) { return bits >= 64 ? ~uint64_t(0) : (uint64_t(1) << bits) - 1; }

SimBitStream SimBitStream::ForWriting(size_t expectedBytes) {
    SimBitStream stream;
    stream.writing = true;
    stream.written.resize(expectedBytes + Slack);
    return stream;
}

SimBitStream::SimBitStream(std::span<const uint8_t> source) : bytes(source) {}

std::vector<uint8_t> SimBitStream::TakeBytes() {
    written.resize(BytesUsed());
    position = 0;
    return std::move(written);
}

void SimBitStream::Write(uint64_t value, int bits) {
    size_t byte = position / 8;
    int shift = int(position % 8);
    // Growth adds zeroed bytes, which the OR below relies on, and leaves room for the whole word
    // and its ninth byte.
    if (byte + Slack > written.size()) written.resize(std::max(written.size() * 2, byte + 2 * Slack));
    value &= LowBits(bits);
    uint64_t word;
    std::memcpy(&word, &written[byte], sizeof word);
    word |= value << shift;
    std::memcpy(&written[byte], &word, sizeof word);
    // At shift 5 the top 5 bits of a 64-bit value do not fit the word: value >> 59.
    if (shift + bits > 64) written[byte + 8] = uint8_t(value >> (64 - shift));
    position += size_t(bits);
}

uint64_t SimBitStream::Read(int bits) {
    if (failed || size_t(bits) > BitsLeft()) {
        failed = true;
        return 0;
    }
    size_t byte = position / 8;
    int shift = int(position % 8);
    uint64_t word = 0;
    // Near the end fewer than eight bytes remain; the rest of the word stays zero.
    std::memcpy(&word, &bytes[byte], std::min(sizeof word, bytes.size() - byte));
    word >>= shift;
    if (shift + bits > 64) word |= uint64_t(bytes[byte + 8]) << (64 - shift);
    position += size_t(bits);
    return word & LowBits(bits);
}

void SimBitStream::SerializeBytes(std::span<uint8_t> all) {
    while (!all.empty()) {
        uint64_t word = 0;
        const size_t count = std::min(sizeof word, all.size());
        std::memcpy(&word, all.data(), count);
        if (writing) Write(word, int(count) * 8);
        else word = Read(int(count) * 8);
        std::memcpy(all.data(), &word, count);
        all = all.subspan(count);
    }
}

int32_t SimBitStream::SerializeLength(size_t length, size_t leastBitsEach) {
    if (writing) {
        Write(length, 32);
        return int32_t(length);
    }
    auto count = Read(32);
    // Dividing cannot overflow as multiplying could: with 40 bits left and 8 a piece, a count of 5
    // passes and 6 fails.
    if (count > BitsLeft() / std::max<size_t>(leastBitsEach, 1)) failed = true;
    return failed ? 0 : int32_t(count);
}

}  // namespace vorlan::sim
