// Feeds mutated bytes to everything that reads what other clients send. The first byte chooses the reader.

#include "programs/fuzz/Readers.h"

#include <cstddef>
#include <cstdint>
#include <span>

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    if (size == 0) return 0;
    const auto& readers = vorlan::FuzzReaders();
    readers[data[0] % readers.size()](std::span(data + 1, size - 1));
    return 0;
}
