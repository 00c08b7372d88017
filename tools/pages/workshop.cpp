/*
 * Collects orders by atlas and, in Finish, brings the made folder up to date with them. Plan gives
 * each atlas a stamp over all that shapes it; atlases whose index carries that stamp and whose
 * pages exist are skipped. For the others the missing drawings are painted into a cache, then each
 * atlas is packed from it and its index written. Last, files that no current atlas needs are swept
 * away. Jobs and painted sprites point into the collected orders, which must therefore stay
 * unchanged while Finish runs.
 */
#include "tools/pages/workshop.h"

#include <fmt/format.h>

#include <algorithm>
#include <atomic>
#include <cmath>
#include <set>

#include "engine/base/folder_lock.h"
#include "engine/base/share_work.h"
#include "engine/draw/page_file.h"
#include "tools/pages/packer.h"

namespace ember {
namespace {

namespace fs = std::filesystem;

using Orders = std::map<std::string, SpriteOrder>;

// Painted sprites by the key of their drawing, each a page file of one level.
class PaintCache {
 public:
  explicit PaintCache(fs::path folder) : folder_(std::move(folder)) { fs::create_directories(folder_); }

  fs::path FileOf(uint64_t key) const { return folder_ / fmt::format("{:016x}.paint", key); }

  void Paint(uint64_t key, const Drawing& drawing) const {
    Bitmap bitmap = Rasterise(drawing);
    WritePage(FileOf(key), std::array{PagePixels{bitmap.width, bitmap.height, std::move(bitmap.pixels)}});
  }

  // An entry that yields no pixels is no error: the drawing is simply painted again for this
  // atlas.
  Bitmap Take(uint64_t key, const Drawing& drawing) const {
    Bitmap kept = ReadBitmap(FileOf(key));
    return kept.pixels.empty() ? Rasterise(drawing) : kept;
  }

 private:
  fs::path folder_;
};

struct AtlasJob {
  fs::path indexFile;
  uint64_t stamp = Hash("atlas 3");    // counts up with each change of the packing
  std::vector<PaintedSprite> sprites;  // without their bitmaps
};

// Orders come sorted by name, so the stamp does not depend on the order in which files were read.
// The place in the source is left out of it: a sprite that only moves to another line causes no
// new packing.
AtlasJob Plan(const fs::path& indexFile, const Orders& orders) {
  AtlasJob job;
  job.indexFile = indexFile;
  for (const auto& [name, order] : orders) {
    const uint64_t key = job.sprites.emplace_back(PaintedSprite{&order, KeyOf(order.drawing), {}}).key;
    // The previous stamp goes in as the second argument, which chains the sprites into one value.
    // A new field of SpriteOrder that affects packing has to be added here, or a change to it goes
    // unnoticed.
    job.stamp = Hash(fmt::format("{} {} {} {} {} {};", name, key, order.trim, fmt::join(order.slice, " "),
                                 fmt::join(order.out, " "), order.page),
                     job.stamp);
  }
  return job;
}

// The page files are checked as well, because a matching index is of no use once one of its pages
// has been deleted.
bool IsMade(const AtlasJob& job, const fs::path& folder) {
  const std::optional<AtlasIndex> index = ReadAtlasIndex(job.indexFile);
  return index && index->stamp == job.stamp &&
         std::ranges::all_of(index->pages, [&](const PageEntry& page) { return fs::exists(folder / page.file); });
}

// A box of 64 by 64 at density 2 counts 128 * 128 = 16384 pixels, the measure of work for sorting
// and progress.
int64_t PixelsOf(const Drawing& drawing) {
  return std::llround(drawing.box.width * drawing.box.height * drawing.density * drawing.density);
}

// The largest first, so that no core is left alone with one at the end.
std::vector<const PaintedSprite*> Unpainted(const std::vector<AtlasJob>& jobs, const PaintCache& cache) {
  std::set<uint64_t> seen;
  std::vector<const PaintedSprite*> unpainted;
  for (const AtlasJob& job : jobs) {
    for (const PaintedSprite& sprite : job.sprites) {
      // Equal drawings share a key, also across atlases. Listing each key once saves work and
      // keeps two cores from writing the same file. The pointers lead into the jobs, whose sprites
      // must stay where they are until painting ends.
      if (seen.insert(sprite.key).second && !fs::exists(cache.FileOf(sprite.key))) unpainted.push_back(&sprite);
    }
  }
  std::ranges::sort(unpainted, std::greater(),
                    [](const PaintedSprite* sprite) { return PixelsOf(sprite->order->drawing); });
  return unpainted;
}

// What takes minutes tells each percent in ninja's way, for ./play.
void PaintAll(const std::vector<const PaintedSprite*>& sprites, const PaintCache& cache) {
  constexpr size_t kMany = 100;
  int64_t all = 0;
  for (const PaintedSprite* sprite : sprites) all += PixelsOf(sprite->order->drawing);
  std::atomic<int64_t> done = 0;
  // Never divides by 0 for want of sprites, as the work below is then not called.
  const auto percentOf = [&](int64_t pixels) { return pixels * 100 / all; };
  ShareWorkOnAllCores(sprites.size(), [&](size_t i) {
    const Drawing& drawing = sprites[i]->order->drawing;
    cache.Paint(sprites[i]->key, drawing);
    // Both values come from one atomic step, so each crossing of a percent belongs to a single
    // core. Of 200 pixels, going from 3 to 5 passes from 1 to 2 percent and prints; going from 4
    // to 5 stays at 2 and is silent.
    const int64_t before = done.fetch_add(PixelsOf(drawing)), after = before + PixelsOf(drawing);
    if (sprites.size() < kMany || percentOf(after) == percentOf(before)) return;
    fmt::print(stderr, "[{}/100] Painting\n", percentOf(after));
  });
}

void AddPageFiles(const fs::path& indexFile, const fs::path& folder, std::set<fs::path>& files) {
  const AtlasIndex index = ReadAtlasIndex(indexFile).value_or(AtlasIndex{});
  for (const PageEntry& page : index.pages) files.insert(folder / page.file);
}

// Whatever is not wanted, also what an interrupted maker left unfinished.
void Sweep(const fs::path& folder, const std::set<fs::path>& wanted) {
  // Collected first and removed afterwards, since deleting files during the walk may disturb the
  // iterator.
  std::vector<fs::path> unwanted;
  for (const fs::directory_entry& entry : fs::recursive_directory_iterator(folder)) {
    if (entry.is_regular_file() && !wanted.contains(entry.path())) unwanted.push_back(entry.path());
  }
  for (const fs::path& file : unwanted) fs::remove(file);
}

}  // namespace

Workshop::Workshop(fs::path madeFolder) : madeFolder_(std::move(madeFolder)) {}

void Workshop::Add(const std::string& atlas, SpriteOrder order) {
  Orders& orders = atlases_[atlas];
  if (const auto known = orders.find(order.name); known != orders.end()) {
    // The first sprite of a name stays and the later one is dropped, with both places in the
    // message.
    return Report(fmt::format("{}: {}/{} is already drawn in {}", order.where, atlas, order.name, known->second.where));
  }
  // Copied beforehand, because the order that holds the name is moved from in the same call.
  const std::string name = order.name;
  orders.emplace(name, std::move(order));
}

// Looks up with find, as the index operator would create an empty atlas that Finish would then
// handle like a real one.
bool Workshop::Has(const std::string& atlas, const std::string& name) const {
  const auto found = atlases_.find(atlas);
  return found != atlases_.end() && found->second.contains(name);
}

void Workshop::Report(const std::string& problem) {
  // A broken symbol is met once for each sprite that uses it.
  if (std::ranges::count(problems_, problem) > 0) return;
  fmt::print(stderr, "{}\n", problem);
  problems_.push_back(problem);
}

Workshop::Result Workshop::Finish() {
  const fs::path folder = madeFolder_ / "pages";
  fs::create_directories(folder);
  // Taken before anything is read, so that no second maker changes the cache or an index between
  // the checks and the writing.
  const FolderLock oneMakerAtATime(folder, FolderLock::Way::WaitAlone);
  const PaintCache cache(folder / "cache");
  std::set<fs::path> wanted;
  std::vector<AtlasJob> jobs;
  for (const auto& [atlas, orders] : atlases_) {
    AtlasJob job = Plan(AtlasIndexPath(folder, atlas), orders);
    wanted.insert(job.indexFile);
    // Noted for finished atlases too; otherwise the sweep would delete their paintings and a small
    // change would mean painting all their sprites again.
    for (const PaintedSprite& sprite : job.sprites) wanted.insert(cache.FileOf(sprite.key));
    if (!IsMade(job, folder)) jobs.push_back(std::move(job));
  }
  const std::vector<const PaintedSprite*> unpainted = Unpainted(jobs, cache);
  PaintAll(unpainted, cache);
  ShareWorkOnAllCores(jobs.size(), [&](size_t i) {
    // Works on a copy, so the bitmaps belong to this one atlas and are handed on to the packer.
    AtlasJob job = jobs[i];
    for (PaintedSprite& sprite : job.sprites) sprite.bitmap = cache.Take(sprite.key, sprite.order->drawing);
    AtlasIndex index = PackAtlas(std::move(job.sprites), folder);
    index.stamp = job.stamp;
    // The index comes last: if the work stops earlier, the new stamp is not on disk and the next
    // run packs this atlas again.
    WriteAtlasIndex(job.indexFile, index);
  });
  // Only now do the indexes name the new pages. Pages of unchanged atlases are added as well, so
  // the sweep spares them.
  for (const auto& [atlas, orders] : atlases_) AddPageFiles(AtlasIndexPath(folder, atlas), folder, wanted);
  // A running game may still ask for a page of the index that it read before.
  if (const FolderLock noGameRuns(madeFolder_, FolderLock::Way::TryAlone); noGameRuns.IsHeld()) Sweep(folder, wanted);
  return {static_cast<int>(unpainted.size()), static_cast<int>(jobs.size())};
}

}  // namespace ember
