/*
 * Times copying a simulation frame, its checksum and its way to bytes and back, beside a bare
 * memcpy as the yardstick.
 */
#include "sim/frame/Frame.h"

#include <benchmark/benchmark.h>

#include <cstring>

namespace vorlan::sim {

static std::shared_ptr<SimFrameContext> Context() {
    auto context = std::make_shared<SimFrameContext>();
    context->BlackboardDataSize = 256;
    context->BlackboardByteSize = 32;
    return context;
}

// What FrameCopy is measured against.
static void PlainCopy(benchmark::State& state) {
    // As many bytes as the globals and entities take, without what else a frame may hold.
    std::vector<uint8_t> from(sizeof(Globals) + sizeof(Entities)), to(from.size());
    for (auto _ : state) {
        benchmark::DoNotOptimize(from.data());
        std::memcpy(to.data(), from.data(), from.size());
        benchmark::DoNotOptimize(to.data());
        // Makes the compiler treat the written bytes as read, or it could drop the copy.
        benchmark::ClobberMemory();
    }
}
BENCHMARK(PlainCopy);

static void FrameCopy(benchmark::State& state) {
    Frame from(Context()), to(Context());
    for (auto _ : state) {
        to.CopyFrom(from);
        benchmark::ClobberMemory();
    }
}
BENCHMARK(FrameCopy);

static void FrameChecksum(benchmark::State& state) {
    Frame frame(Context());
    for (auto _ : state) benchmark::DoNotOptimize(frame.CalculateChecksum());
}
BENCHMARK(FrameChecksum);

static void FrameToBytesAndBack(benchmark::State& state) {
    Frame frame(Context());
    // The frame is loaded from its own bytes, so each round begins with what the last one
    // restored.
    for (auto _ : state)
        if (!frame.Deserialize(frame.Serialize())) state.SkipWithError("the frame refuses its own bytes");
}
BENCHMARK(FrameToBytesAndBack);
}  // namespace vorlan::sim
