/*
 * Makes the clips that the texts order and leaves alone those whose receipt still fits. Orders are
 * read first, then rendered or skipped in parallel; after that the clips are compared with one
 * another, the list is written and stale files are removed. The comparison and the list need the
 * outcomes of all orders, so they wait for the parallel part to end. Faults from these steps end
 * up in the report and in a file beside the clips.
 */
#include "tools/sounds/maker.h"

#include <fmt/format.h>

#include <algorithm>
#include <optional>
#include <set>
#include <sstream>

#include "engine/base/files.h"
#include "engine/base/hash.h"
#include "engine/base/share_work.h"
#include "tools/sounds/encode.h"
#include "tools/sounds/measure.h"
#include "tools/sounds/orders.h"

namespace ember {
namespace {

namespace fs = std::filesystem;

// Raise it with every change of the maker that changes what is heard or checked: all clips are then made again.
constexpr int kRecipe = 2;

// By name: the system's default font differs from machine to machine.
constexpr std::string_view kSoundfonts[] = {"/usr/share/sounds/sf2/FluidR3_GM.sf2",
                                            "/usr/share/sounds/sf3/FluidR3Mono_GM.sf3"};

struct Receipt {
  uint64_t hash = 0;
  SoundClip clip;
  // Kept so that a skipped clip can be compared with new ones without measuring it again. It stays
  // empty for clips that need not differ.
  SoundPrint print;
};

struct Outcome {
  // Also set for a clip with flaws, though no receipt is then written to disk: the clip is listed,
  // and made again next time.
  std::optional<Receipt> receipt;  // None: there is no clip.
  bool kept = false;
  std::vector<TextFault> faults;
};

std::string ReceiptName(const std::string& clip) { return clip + ".receipt"; }
uint64_t HashOf(const ClipOrder& order) { return Hash(fmt::format("{} {}", kRecipe, order.source)); }

void WriteReceipt(const fs::path& made, const Receipt& receipt) {
  std::ostringstream text;
  WriteClip(text, receipt.clip) << receipt.hash << ' ' << receipt.print.seconds;
  for (double band : receipt.print.bands) text << ' ' << band;
  WriteFile(made / ReceiptName(receipt.clip.name), text.str());
}

std::optional<Receipt> ValidReceipt(const fs::path& made, const ClipOrder& order) {
  std::istringstream text(ReadFile(made / ReceiptName(order.name)).value_or(""));
  Receipt receipt;
  ReadClip(text, receipt.clip);
  text >> receipt.hash >> receipt.print.seconds;
  for (double& band : receipt.print.bands) text >> band;
  // A failed stream stays failed, so this one test covers a missing, empty or shortened receipt.
  // The fields must be read in the order in which WriteReceipt puts them down.
  if (!text || receipt.hash != HashOf(order)) return std::nullopt;
  for (int i = 0; i < receipt.clip.variations; ++i) {
    if (!fs::exists(made / receipt.clip.FileName(i))) return std::nullopt;
  }
  return receipt;
}

Receipt Store(const fs::path& made, const ClipOrder& order, const RenderedClip& rendered) {
  SoundClip clip{order.name, order.kind, 0, static_cast<int>(rendered.variations.size())};
  // Goes before the first file is overwritten. If the run broke off halfway and the text were then
  // changed back, the old receipt would otherwise vouch for files made from the newer text.
  fs::remove(made / ReceiptName(order.name));
  for (int i = 0; i < clip.variations; ++i) {
    const Signal& signal = rendered.variations[i];
    clip.seconds = std::max(clip.seconds, SecondsOf(signal.size()));
    WriteFile(made / clip.FileName(i), clip.IsMusic()
                                           ? EncodeOgg(signal, SamplesIn(kLoopStartSeconds), rendered.loopSamples)
                                           : EncodeWav(signal));
  }
  const Receipt receipt{HashOf(order), clip, order.mustDiffer ? PrintOf(rendered.variations[0]) : SoundPrint{}};
  // Written last, when the files that it vouches for are in place.
  if (rendered.flaws.empty()) WriteReceipt(made, receipt);
  return receipt;
}

Outcome Fill(const fs::path& made, const ClipOrder& order) {
  if (const std::optional<Receipt> receipt = ValidReceipt(made, order)) return {receipt, true, {}};
  try {
    const RenderedClip rendered = order.render();
    return {Store(made, order, rendered), false, rendered.flaws};
  } catch (const TextFault& fault) {
    // Without a receipt the clip drops off the list, and Publish removes its earlier files.
    return {std::nullopt, false, {fault}};
  }
}

std::vector<Outcome> FillAll(const fs::path& made, const std::vector<ClipOrder>& orders) {
  std::vector<Outcome> outcomes(orders.size());
  // The vector has its full size beforehand and each task writes its own element, so no lock is
  // needed and the results keep the order of `orders`.
  ShareWorkOnAllCores(orders.size(), [&](size_t i) { outcomes[i] = Fill(made, orders[i]); });
  return outcomes;
}

void FindConfusable(const std::vector<ClipOrder>& orders, std::vector<Outcome>& outcomes) {
  const auto compared = [&](size_t i) { return orders[i].mustDiffer && outcomes[i].receipt; };
  for (size_t i = 0; i < orders.size(); ++i) {
    // Takes each pair once and blames the later order: of three, 1 meets 0, then 2 meets 0 and 1.
    // Receipts are left as they are, since likeness depends on two clips; it is found anew in
    // every run, for kept clips too.
    for (size_t k = 0; k < i; ++k) {
      if (!compared(i) || !compared(k) || !Confusable(outcomes[i].receipt->print, outcomes[k].receipt->print)) continue;
      const std::string reason =
          fmt::format("'{}' is too like '{}' in spectrum and length", orders[i].name, orders[k].name);
      outcomes[i].faults.push_back({orders[i].line, reason});
    }
  }
}

// Writes the list of clips, and removes the files of those that are no longer on it.
void Publish(const fs::path& made, const std::vector<Outcome>& outcomes) {
  std::ostringstream list;
  std::set<fs::path> wanted;
  for (const Outcome& outcome : outcomes) {
    if (!outcome.receipt) continue;
    const SoundClip& clip = outcome.receipt->clip;
    WriteClip(list, clip);
    wanted.insert(ReceiptName(clip.name));
    for (int i = 0; i < clip.variations; ++i) wanted.insert(clip.FileName(i));
  }
  // The list comes before the removals, so that a run stopped in between leaves files too many
  // rather than a list naming files that are gone.
  WriteFile(made / kClipListFile, list.str());
  for (std::string_view extension : {".ogg", ".wav", ".receipt"}) {
    for (const fs::path& file : FilesBelow(made, extension)) {
      if (!wanted.contains(file.filename())) fs::remove(file);
    }
  }
}

}  // namespace

SoundReport MakeSounds(const fs::path& texts, const fs::path& made, const fs::path& soundfont) {
  SoundReport report;
  fs::create_directories(made);
  const std::vector<ClipOrder> orders = ReadOrders(texts, soundfont, report.faults);
  std::vector<Outcome> outcomes = FillAll(made, orders);
  FindConfusable(orders, outcomes);
  Publish(made, outcomes);
  for (size_t i = 0; i < orders.size(); ++i) {
    if (outcomes[i].receipt) ++(outcomes[i].kept ? report.kept : report.made);
    for (const TextFault& fault : outcomes[i].faults) report.faults.push_back(DescribeFault(orders[i].file, fault));
  }
  // Written without faults too, so that those of the last run do not linger.
  WriteFile(made / kSoundFaultsFile, fmt::format("{}", fmt::join(report.faults, "\n")));
  return report;
}

fs::path FindSoundfont() {
  const auto* found = std::ranges::find_if(kSoundfonts, [](std::string_view file) { return fs::exists(file); });
  return found == std::end(kSoundfonts) ? fs::path() : *found;
}

}  // namespace ember
