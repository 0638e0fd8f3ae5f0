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

}  // namespace

uint64_t Crc64(std::span<const uint8_t> bytes) {
    uint64_t crc = 0;
    while (bytes.size() >= 8) {
        uint64_t word;
        std::memcpy(&word, bytes.data(), 8);
        word ^= crc;
        crc = 0;
        for (size_t i = 0; i < 8; ++i) crc ^= Tables[7 - i][word >> (8 * i) & 0xFF];
        bytes = bytes.subspan(8);
    }
    for (uint8_t byte : bytes) crc = Tables[0][(crc ^ byte) & 0xFF] ^ crc >> 8;
    return crc;
}

}  // namespace vorlan::sim
