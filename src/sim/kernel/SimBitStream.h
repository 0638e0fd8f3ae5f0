#pragma once

#include <cstdint>
#include <span>
#include <vector>

namespace vorlan::sim {

// Bits one after another without gaps, each byte filled from its lowest bit up. The same calls write and read.
//
// A reader takes bytes from outside: reading past their end gives zeros and marks the stream as failed, for good.
class SimBitStream {
public:
    static SimBitStream ForWriting(size_t expectedBytes = 0);
    explicit SimBitStream(std::span<const uint8_t> bytes);  // reads; the bytes must outlive the stream

    bool Writing() const { return writing; }
    bool Reading() const { return !writing; }
    bool Failed() const { return failed; }
    void Fail() { failed = true; }  // what was read makes no sense

    size_t BitsLeft() const { return writing ? SIZE_MAX : bytes.size() * 8 - position; }
    size_t BytesUsed() const { return (position + 7) / 8; }
    std::vector<uint8_t> TakeBytes();  // what was written

    void Write(uint64_t value, int bits);
    uint64_t Read(int bits);
    void SerializeBytes(std::span<uint8_t> all);

    // The length of what follows, refused when the stream cannot hold that many pieces.
    int32_t SerializeLength(size_t length, size_t leastBitsEach);

private:
    SimBitStream() = default;

    std::vector<uint8_t> written;
    std::span<const uint8_t> bytes;
    size_t position = 0;  // in bits
    bool writing = false;
    bool failed = false;
};

}  // namespace vorlan::sim
