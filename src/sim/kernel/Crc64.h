#pragma once

#include <cstdint>
#include <span>

namespace vorlan::sim {

// A 64-bit CRC with the Jones polynomial, reflected, from 0 and without final inversion.
uint64_t Crc64(std::span<const uint8_t> bytes);

template <class T>
uint64_t Crc64OfMemory(const T& plain) {
    return Crc64({reinterpret_cast<const uint8_t*>(&plain), sizeof(T)});
}

}  // namespace vorlan::sim
