#include "sim/kernel/Crc64.h"

#include <array>
#include <cstring>

namespace vorlan::sim {
namespace {

using Table = std::array<uint64_t, 256>;

// Table n tells what a byte does to the result when n more bytes follow it, so that eight go in one step.
constexpr std::array<Table, 8> Tables = [] {
    std::array<Table, 8> tables{};
    for (uint64_t byte = 0; byte < 256; ++byte) {
        uint64_t crc = byte;
        for (int bit = 0; bit < 8; ++bit) crc = crc >> 1 ^ (crc & 1 ? 0x95AC9329AC4BC9B5 : 0);
        tables[0][byte] = crc;
    }
    for (size_t n = 1; n < 8; ++n)
        for (size_t byte = 0; byte < 256; ++byte) {
            uint64_t before = tables[n - 1][byte];
            tables[n][byte] = before >> 8 ^ tables[0][before & 0xFF];
        }
    return tables;
}();

constexpr uint64_t Step(const std::array<Table, 8>& tables, uint64_t word) {
    uint64_t crc = 0;
    for (size_t i = 0; i < 8; ++i) crc ^= tables[7 - i][word >> (8 * i) & 0xFF];
    return crc;
}

// Frames hold long stretches of zeros. These tables tell what becomes of a result when so many follow.
constexpr size_t StretchSize = 512;
constexpr std::array<Table, 8> StretchTables = [] {
    std::array<Table, 8> tables{};
    for (size_t bit = 0; bit < 64; ++bit) {
        uint64_t crc = uint64_t(1) << bit;
        for (size_t i = 0; i < StretchSize; i += 8) crc = Step(Tables, crc);
        for (size_t byte = 0; byte < 256; ++byte)
            if (byte >> bit % 8 & 1) tables[7 - bit / 8][byte] ^= crc;
    }
    return tables;
}();

}  // namespace

static uint64_t AddWords(uint64_t crc, std::span<const uint8_t> bytes) {
    for (size_t i = 0; i + 8 <= bytes.size(); i += 8) {
        uint64_t word;
        std::memcpy(&word, &bytes[i], 8);
        crc = Step(Tables, crc ^ word);
    }
    return crc;
}

uint64_t Crc64(std::span<const uint8_t> bytes) {
    static constexpr std::array<uint8_t, StretchSize> Zeros{};
    uint64_t crc = 0;
    for (; bytes.size() >= StretchSize; bytes = bytes.subspan(StretchSize)) {
        const bool isZero = std::memcmp(bytes.data(), Zeros.data(), StretchSize) == 0;
        crc = isZero ? Step(StretchTables, crc) : AddWords(crc, bytes.first(StretchSize));
    }
    crc = AddWords(crc, bytes);
    for (uint8_t byte : bytes.last(bytes.size() % 8)) crc = Tables[0][(crc ^ byte) & 0xFF] ^ crc >> 8;
    return crc;
}

}  // namespace vorlan::sim
