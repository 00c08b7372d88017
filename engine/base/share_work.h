#pragma once

#include <algorithm>
#include <atomic>
#include <future>
#include <thread>
#include <vector>

namespace ember {

// Calls `work(i)` for each i below `count`, on this thread and up to `helpers` more. Throws what a call threw.
template <class Work>
void ShareWork(size_t count, size_t helpers, const Work& work) {
  std::atomic<size_t> next = 0;
  const auto doRest = [&] {
    for (size_t i = next++; i < count; i = next++) work(i);
  };
  std::vector<std::future<void>> helping(helpers);
  for (std::future<void>& helper : helping) helper = std::async(std::launch::async, doRest);
  doRest();
  for (std::future<void>& helper : helping) helper.get();
}

// For long work, which may take some 150 MB a thread: therefore at most eight.
template <class Work>
void ShareWorkOnAllCores(size_t count, const Work& work) {
  ShareWork(count, std::clamp(std::thread::hardware_concurrency(), 1u, 8u) - 1, work);
}

}  // namespace ember
