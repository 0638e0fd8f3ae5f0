#pragma once

#include <atomic>
#include <future>
#include <vector>

// Does all of it on so many threads, and gives the results in their order.
template <class Work>
auto InParallel(size_t count, int threads, Work work) {
    std::vector<decltype(work(size_t()))> results(count);
    std::atomic<size_t> next = 0;
    std::vector<std::future<void>> workers;
    for (int i = 0; i < threads; ++i)
        workers.push_back(std::async(std::launch::async, [&] {
            for (size_t at = next++; at < count; at = next++) results[at] = work(at);
        }));
    for (auto& worker : workers) worker.get();
    return results;
}
