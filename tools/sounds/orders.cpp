/*
 * Collects clip orders from a folder of texts and describes a broken text instead of stopping at
 * it. ReadAll takes the band first, since tunes are read against it, then passes each file through
 * Read to the member for its kind, which hands its orders to Add. An order renders nothing yet:
 * its closure holds copies of what it needs, so it can run after the reader is gone.
 */
#include "tools/sounds/orders.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/base/files.h"

namespace ember {
namespace {

namespace fs = std::filesystem;

class OrderReader {
 public:
  OrderReader(const fs::path& soundfont, std::vector<std::string>& faults) : soundfont_(soundfont), faults_(faults) {}

  std::vector<ClipOrder> ReadAll(const fs::path& folder) {
    Read(folder / "band.txt", &OrderReader::SetBand);
    ReadEach(folder / "music", ".tune", &OrderReader::AddPiece);
    ReadEach(folder / "effects", ".fx", &OrderReader::AddEffects);
    ReadEach(folder / "effects", ".tune", &OrderReader::AddSections);
    ReadEach(folder / "motifs", ".tune", &OrderReader::AddSections);
    return std::move(orders_);
  }

 private:
  using Reading = void (OrderReader::*)(const fs::path& file, const std::string& text);

  void Read(const fs::path& file, Reading reading) {
    try {
      const std::optional<std::string> text = ReadFile(file);
      if (!text) throw TextFault{1, "cannot be read"};
      (this->*reading)(file, *text);
    } catch (const TextFault& fault) {
      faults_.push_back(DescribeFault(file, fault));
    }
  }

  void SetBand(const fs::path&, const std::string& text) {
    band_ = ReadBand(text);
    // Only the soundfont's file name counts, so moving it to another folder leaves the source the
    // same.
    bandText_ = text + soundfont_.filename().string();
  }

  void ReadEach(const fs::path& folder, std::string_view extension, Reading reading) {
    // A broken band leaves `band_` empty. It is then described once, and not again through each
    // tune, while the .fx files are still read.
    if (extension == ".tune" && band_.empty()) return;
    for (const fs::path& file : FilesBelow(folder, extension)) Read(file, reading);
  }

  void Add(ClipOrder order) {
    // The first clip of a name stays, so the order of reading in ReadAll decides which one is
    // kept.
    const auto earlier = std::ranges::find(orders_, order.name, &ClipOrder::name);
    if (earlier == orders_.end()) return orders_.push_back(std::move(order));
    const std::string reason = fmt::format("'{}' is already in {}", order.name, earlier->file.filename().string());
    faults_.push_back(DescribeFault(order.file, {order.line, reason}));
  }

  void AddPiece(const fs::path& file, const std::string& text) {
    if (!IsName(file.stem().string())) throw TextFault{1, "a file's name has letters, digits and '_' only"};
    const Tune tune = ReadTune(text, band_);
    if (soundfont_.empty()) return;
    Add({file.stem().string(), tune.once ? ClipKind::MusicOnce : ClipKind::Music, file, 1, bandText_ + text, false,
         [tune, soundfont = soundfont_] { return RenderPiece(tune, soundfont); }});
  }

  void AddSections(const fs::path& file, const std::string& text) {
    const Tune tune = ReadTune(text, band_);
    if (soundfont_.empty()) return;
    // Looks only at the folder directly above the file, not at those further up.
    const bool mustDiffer = file.parent_path().filename() == "effects";
    for (const Section& section : tune.sections) {
      // A section carries the text of its whole file, so a change to one section changes the
      // source of its neighbours too.
      Add({section.name, ClipKind::Effect, file, section.line, bandText_ + text, mustDiffer,
           [section, band = tune.band, soundfont = soundfont_] { return RenderMotif(section, band, soundfont); }});
    }
  }

  void AddEffects(const fs::path& file, const std::string& text) {
    std::vector<TextFault> faults;
    // Faults are collected here and not thrown, so the sound effects of a partly broken file are
    // still ordered.
    for (const Effect& effect : ReadEffects(text, faults)) {
      Add({effect.name, effect.duck > 0 ? ClipKind::Fanfare : ClipKind::Effect, file, effect.line, effect.text, true,
           [effect] { return RenderEffect(effect); }});
    }
    for (const TextFault& fault : faults) faults_.push_back(DescribeFault(file, fault));
  }

  fs::path soundfont_;
  std::vector<std::string>& faults_;
  Band band_;
  std::string bandText_;
  std::vector<ClipOrder> orders_;
};

}  // namespace

std::string DescribeFault(const fs::path& file, const TextFault& fault) {
  return fmt::format("{}:{}: {}", file.string(), fault.line, fault.reason);
}

std::vector<ClipOrder> ReadOrders(const fs::path& folder, const fs::path& soundfont, std::vector<std::string>& faults) {
  return OrderReader(soundfont, faults).ReadAll(folder);
}

}  // namespace ember
