// Feeds mutated bytes to everything that reads what other clients send. The first byte chooses the reader.

#include "base/Log.h"
#include "programs/fuzz/Readers.h"

#include <cstddef>
#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <span>

// What the services have outlived is a fault all the same.
extern "C" int LLVMFuzzerInitialize(int*, char***) {
    vorlan::SetLogSink([](vorlan::LogLevel level, std::string_view message) {
        if (level != vorlan::LogLevel::Fault) return;
        std::fprintf(stderr, "%.*s\n", int(message.size()), message.data());
        std::abort();
    });
    return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    if (size == 0) return 0;
    const auto& readers = vorlan::FuzzReaders();
    readers[data[0] % readers.size()](std::span(data + 1, size - 1));
    return 0;
}
