/*
 * Sorts quads into batches in two steps. Add gathers a run until the state changes or a quad lies
 * apart; EndRun then moves the run into a batch and notes in covers_ where it lies, so that later
 * runs land above it. Take must close the last run before it hands out the batches and starts the
 * count anew.
 */
#include "engine/draw/batches.h"

#include <algorithm>
#include <ranges>
#include <utility>

namespace ember {
namespace {

constexpr float kGapInRun = 8;  // pixels
constexpr size_t kMostCovers = 256;

}  // namespace

void Batches::Add(const CallState& state, const Box& bounds, std::span<const SDL_Vertex> vertices) {
  if (state != run_.state || !bounds.Grown(kGapInRun).Overlaps(runBounds_)) EndRun();
  run_.state = state;
  run_.vertices.insert(run_.vertices.end(), vertices.begin(), vertices.end());
  runBounds_ = runBounds_.Joined(bounds);
}

std::span<const Batches::Batch> Batches::Take() {
  EndRun();
  covers_.clear();
  topmostForgotten_ = 0;
  return std::span(batches_).first(std::exchange(count_, 0));
}

void Batches::EndRun() {
  if (run_.vertices.empty()) return;
  // The batch found may itself be joined, as vertices put at its end are drawn after those already
  // in it.
  int index = TopmostUnder(runBounds_);
  while (index < count_ && batches_[index].state != run_.state) ++index;
  if (index == count_) Begin(run_.state);
  std::vector<SDL_Vertex>& vertices = batches_[index].vertices;
  vertices.insert(vertices.end(), run_.vertices.begin(), run_.vertices.end());
  run_.vertices.clear();

  covers_.push_back({std::exchange(runBounds_, {}), index, count_ - 1});
  // A few more calls cost less than comparing each of thousands of runs with all the others.
  if (covers_.size() < kMostCovers) return;
  // Runs no longer remembered count as lying under everything, so later runs go into the last
  // batch or a new one.
  topmostForgotten_ = count_ - 1;
  covers_.clear();
}

int Batches::TopmostUnder(const Box& bounds) const {
  int topmost = topmostForgotten_;
  for (const Cover& cover : covers_ | std::views::reverse) {
    // Going back, topmostSoFar never rises, so no earlier cover can lift the result any more.
    if (cover.topmostSoFar <= topmost) break;
    if (cover.bounds.Overlaps(bounds)) topmost = std::max(topmost, cover.batch);
  }
  return topmost;
}

void Batches::Begin(const CallState& state) {
  if (count_ == std::ssize(batches_)) batches_.emplace_back();
  Batch& batch = batches_[count_++];
  batch.state = state;
  batch.vertices.clear();
}

}  // namespace ember
